#include "platform/core/Text.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <limits>

using namespace std::string_literals;

TEST(Text, NumbersKeepThePointWhateverTheLanguage)
{
    const TempFolder folder;
    const std::string make = "localedef -i de_DE -f UTF-8 '" + folder / "de_DE.UTF-8" + "'";
    ASSERT_EQ(std::system(make.c_str()), 0) << "needs the package locales";
    setenv("LOCPATH", folder.Path().c_str(), 1);
    ASSERT_TRUE(std::setlocale(LC_ALL, "de_DE.UTF-8"));
    char comma[8];
    std::snprintf(comma, sizeof comma, "%.1f", 0.5);
    EXPECT_STREQ(comma, "0,5");
    EXPECT_EQ(Format("%.2f|%G|%05.1f", 3.14159, 0.5, -2.25), "3.14|0.5|-02.2");
    EXPECT_EQ(ParseReal("2.5"), 2.5);
    std::snprintf(comma, sizeof comma, "%.1f", 0.5);
    EXPECT_STREQ(comma, "0,5") << "the language of others has changed";
    std::setlocale(LC_ALL, "C");
    unsetenv("LOCPATH");
}

TEST(Text, FormatHasNoLimitOfLength)
{
    for (const std::size_t length : {0, 1, 254, 255, 256, 257, 100000})
        EXPECT_EQ(Format("%s!%d", std::string(length, 'x').c_str(), 7), std::string(length, 'x') + "!7");
    EXPECT_EQ(Format("%2u%s %04X", 5u, "%d", 0xABu), " 5%d 00AB");
}

TEST(Text, FillNumberFillsNothingButItsMark)
{
    EXPECT_EQ(FillNumber("Graph %d of %s%n", 12), "Graph 12 of %s%n");
    EXPECT_EQ(FillNumber("%d and %d", -3), "-3 and %d");
    EXPECT_EQ(FillNumber("100%", 1), "100%");
    EXPECT_EQ(FillNumber("", 1), "");
}

TEST(Text, ParseInt)
{
    const struct {
        std::string_view text;
        int value;
    } cases[] = {{"", 0},
                 {"   ", 0},
                 {" \t42abc", 42},
                 {"-7", -7},
                 {"+7", 7},
                 {"+-7", 0},
                 {"- 7", 0},
                 {"abc1", 0},
                 {"007", 7},
                 {"1.9", 1},
                 {"2147483647", 2147483647},
                 {"2147483648", 2147483647},
                 {"-2147483648", -2147483647 - 1},
                 {"-99999999999999999999999", -2147483647 - 1},
                 {"99999999999999999999999", 2147483647},
                 {std::string_view("1\0002", 3), 1}};
    for (const auto& c : cases)
        EXPECT_EQ(ParseInt(c.text), c.value) << c.text;
    EXPECT_EQ(ParseInt(std::string_view("123456").substr(0, 3)), 123) << "reads past the end of a part";
}

TEST(Text, ParseReal)
{
    constexpr double kMost = std::numeric_limits<double>::max();
    const struct {
        std::string_view text;
        double value;
    } cases[] = {{"", 0},
                 {".", 0},
                 {"-", 0},
                 {" 12.5 bar", 12.5},
                 {"-.5", -0.5},
                 {"+5.", 5},
                 {"--5", 0},
                 {"1,5", 1},
                 {"1e3", 1000},
                 {"2e", 2},
                 {"inf", 0},
                 {"Info", 0},
                 {"-nan", 0},
                 {"0x10", 0},
                 {"1e999", kMost},
                 {"-1e999", -kMost},
                 {"1e-999", 0},
                 {"0.0001e999", kMost},
                 {"1e99999999999999999999", kMost},
                 {"1000e-999", 0}};
    for (const auto& c : cases)
        EXPECT_EQ(ParseReal(c.text), c.value) << c.text;
    EXPECT_EQ(ParseReal("0." + std::string(400, '0') + "1"), 0);
    EXPECT_EQ(ParseReal(std::string(400, '9')), kMost);
}

TEST(Text, ParseHex)
{
    const struct {
        std::string_view text;
        int value;
    } cases[] = {{"", 0},     {"1F", 31}, {" 0xfFg", 255},          {"0x", 0},        {"-10", -16},
                 {"0x-1", 0}, {"xyz", 0}, {"7FFFFFFF", 0x7FFFFFFF}, {"FFFFFFFF", -1}, {"1FFFFFFFFF", -1}};
    for (const auto& c : cases)
        EXPECT_EQ(ParseHex(c.text), c.value) << c.text;
}

TEST(Text, CharactersAreNotBytes)
{
    const struct {
        std::string_view text;
        std::size_t count;
        std::string_view firstTwo, threeBytes;
    } cases[] = {{"", 0, "", ""},
                 {"abcd", 4, "ab", "abc"},
                 {"a°C", 3, "a°", "a°"},
                 {"냉매온도", 4, "냉매", "냉"},
                 {"ab°", 3, "ab", "ab"},
                 {"😀😀", 2, "😀😀", ""},
                 {"\x80\x80\x80\x80", 4, "\x80\x80", "\x80\x80\x80"}, // broken: a byte is a character
                 {"a\xE2\x82", 3, "a\xE2", "a\xE2\x82"},
                 {"\xFF냉", 2, "\xFF냉", "\xFF"}};
    for (const auto& c : cases) {
        EXPECT_EQ(CountChars(c.text), c.count) << c.text;
        EXPECT_EQ(FirstChars(c.text, 2), c.firstTwo) << c.text;
        EXPECT_EQ(CutBytes(c.text, 3), c.threeBytes) << c.text;
        EXPECT_EQ(FirstChars(c.text, 100), c.text);
        EXPECT_EQ(CutBytes(c.text, 0), "");
    }
}

TEST(Text, OtherEncodingsAndBrokenOnes)
{
    const struct {
        Encoding from;
        std::string bytes, text;
    } cases[] = {{Encoding::Utf8, "\xEF\xBB\xBF°C", "°C"},
                 {Encoding::Utf8, "a\xC0\x80z", "a\uFFFD\uFFFDz"},                 // a zero in disguise
                 {Encoding::Utf8, "\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},           // half a surrogate pair
                 {Encoding::Utf8, "\xF5\x80\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"}, // past the last character
                 {Encoding::Utf8, "ok\xE2\x82", "ok\uFFFD\uFFFD"},
                 {Encoding::Utf16, "\xFF\xFEK\0\xB0\0"s, "K°"},
                 {Encoding::Utf16, "\xFE\xFF\0K\xCC\x45"s, "K책"},
                 {Encoding::Utf16, "K\0\x3D\xD8\0\xDE"s, "K😀"},
                 {Encoding::Utf16, "\x3D\xD8K\0\0\xDE!"s, "\uFFFDK\uFFFD\uFFFD"},
                 {Encoding::Korean949, "\xB3\xC3\xB8\xC5 5", "냉매 5"},
                 {Encoding::Korean949, "\x8C\x63", "똠"}, // only in the extension of the older table
                 {Encoding::Korean949, "a\xFF\xB3", "a\uFFFD\uFFFD"},
                 {Encoding::Korean949, "a\0b"s, "a\0b"s},
                 {Encoding::Latin1, "20\xB0\x43\xFF", "20°Cÿ"}};
    for (const auto& c : cases)
        EXPECT_EQ(ToUtf8(c.bytes, c.from), c.text);
    std::string longText, converted;
    for (int i = 0; i < 5000; ++i) {
        longText += "\xB3\xC3";
        converted += "냉";
    }
    EXPECT_EQ(ToUtf8(longText, Encoding::Korean949), converted);
}

TEST(Text, SmallHelpers)
{
    EXPECT_EQ(ToUpper("aZ냉é1"), "AZ냉é1");
    EXPECT_EQ(ToLower("AzÉ["), "azÉ[");
    EXPECT_TRUE(EqualNoCase("X_odu1.csv", "x_ODU1.CSV"));
    EXPECT_FALSE(EqualNoCase("[", "{"));
    EXPECT_FALSE(EqualNoCase("a", "ab"));
    EXPECT_EQ(Trim("\r\n a b\t "), "a b");
    EXPECT_EQ(Trim(" \t"), "");
    using Parts = std::vector<std::string_view>;
    EXPECT_EQ(Split("a,,b,", ','), (Parts{"a", "", "b", ""}));
    EXPECT_EQ(Split("", ','), Parts{""});
    std::string text = "aaa";
    ReplaceAll(text, "a", "aa");
    EXPECT_EQ(text, "aaaaaa");
    ReplaceAll(text, "", "x");
    EXPECT_EQ(text, "aaaaaa");
}
