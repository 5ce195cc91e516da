#include "platform/core/Text.h"

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <climits>
#include <clocale>
#include <cstdint>
#include <cstdio>
#include <limits>

#include <iconv.h>
#include <locale.h>

namespace
{
constexpr char32_t kBroken = 0xFFFD;

bool IsBlank(char c)
{
    return c == ' ' || (c >= '\t' && c <= '\r');
}
bool IsDigit(char c)
{
    return c >= '0' && c <= '9';
}

char Lower(char c)
{
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c;
}

std::string_view WithoutBlanksBefore(std::string_view text)
{
    while (!text.empty() && IsBlank(text.front()))
        text.remove_prefix(1);
    return text;
}

// True for "-". The sign is taken off.
bool TakeSign(std::string_view& text)
{
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('+'))
        text.remove_prefix(1);
    return negative;
}

struct Char {
    char32_t code = kBroken;
    std::size_t bytes = 1;
};

// The character at the beginning of a text that is not empty. Every byte that belongs to none is one broken character.
Char FirstChar(std::string_view text)
{
    const auto lead = static_cast<unsigned char>(text[0]);
    if (lead < 0x80)
        return {lead, 1};
    const std::size_t bytes = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    if (lead < 0xC2 || lead > 0xF4 || text.size() < bytes)
        return {};
    char32_t code = lead & (0x7F >> bytes);
    for (std::size_t i = 1; i < bytes; ++i) {
        const auto next = static_cast<unsigned char>(text[i]);
        if ((next & 0xC0) != 0x80)
            return {};
        code = code << 6 | (next & 0x3F);
    }
    constexpr char32_t kLowest[] = {0, 0, 0x80, 0x800, 0x10000};
    if (code < kLowest[bytes] || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000))
        return {};
    return {code, bytes};
}

void AppendChar(std::string& text, char32_t code)
{
    if (code < 0x80) {
        text += static_cast<char>(code);
    } else if (code < 0x800) {
        text += static_cast<char>(0xC0 | code >> 6);
        text += static_cast<char>(0x80 | (code & 0x3F));
    } else if (code < 0x10000) {
        text += static_cast<char>(0xE0 | code >> 12);
        text += static_cast<char>(0x80 | (code >> 6 & 0x3F));
        text += static_cast<char>(0x80 | (code & 0x3F));
    } else {
        text += static_cast<char>(0xF0 | code >> 18);
        text += static_cast<char>(0x80 | (code >> 12 & 0x3F));
        text += static_cast<char>(0x80 | (code >> 6 & 0x3F));
        text += static_cast<char>(0x80 | (code & 0x3F));
    }
}

std::string FromUtf8(std::string_view bytes)
{
    std::string text;
    text.reserve(bytes.size());
    if (bytes.starts_with("\xEF\xBB\xBF"))
        bytes.remove_prefix(3);
    while (!bytes.empty()) {
        const Char c = FirstChar(bytes);
        AppendChar(text, c.code);
        bytes.remove_prefix(c.bytes);
    }
    return text;
}

std::string FromUtf16(std::string_view bytes)
{
    const bool highFirst = bytes.starts_with("\xFE\xFF");
    if (highFirst || bytes.starts_with("\xFF\xFE"))
        bytes.remove_prefix(2);
    const auto unit = [&](std::size_t at) -> char32_t {
        const auto a = static_cast<unsigned char>(bytes[at]), b = static_cast<unsigned char>(bytes[at + 1]);
        return highFirst ? a << 8 | b : b << 8 | a;
    };
    std::string text;
    std::size_t i = 0;
    for (; i + 1 < bytes.size(); i += 2) {
        char32_t code = unit(i);
        if (code >= 0xD800 && code < 0xE000) {
            const char32_t low = code < 0xDC00 && i + 3 < bytes.size() ? unit(i + 2) : 0;
            if (low >= 0xDC00 && low < 0xE000) {
                code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
                i += 2;
            } else {
                code = kBroken;
            }
        }
        AppendChar(text, code);
    }
    if (i < bytes.size())
        AppendChar(text, kBroken);
    return text;
}

std::string FromKorean949(std::string_view bytes)
{
    std::string text;
    const iconv_t converter = iconv_open("UTF-8", "CP949");
    const bool known = converter != reinterpret_cast<iconv_t>(-1);
    while (!bytes.empty()) {
        if (!known) { // a system without this table: what is plain stays readable
            AppendChar(text, static_cast<signed char>(bytes[0]) < 0 ? kBroken : bytes[0]);
            bytes.remove_prefix(1);
            continue;
        }
        char out[1024];
        char* in = const_cast<char*>(bytes.data());
        char* to = out;
        std::size_t left = bytes.size(), room = sizeof out;
        const bool done = iconv(converter, &in, &left, &to, &room) != static_cast<std::size_t>(-1);
        const int error = errno;
        text.append(out, to);
        bytes.remove_prefix(bytes.size() - left);
        if (!done && error != E2BIG) {
            AppendChar(text, kBroken);
            bytes.remove_prefix(1);
        }
    }
    if (known)
        iconv_close(converter);
    return text;
}
} // namespace

std::string Format(const char* format, ...)
{
    std::va_list values;
    va_start(values, format);
    std::string text = FormatV(format, values);
    va_end(values);
    return text;
}

std::string FormatV(const char* format, std::va_list values)
{
    // The toolkit sets the desktop's language for the whole program; numbers stay as they are in ours.
    static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
    const locale_t before = uselocale(plain);
    std::va_list again;
    va_copy(again, values);
    char small[256];
    const int length = std::vsnprintf(small, sizeof small, format, values);
    std::string text;
    if (length >= 0 && length < static_cast<int>(sizeof small)) {
        text.assign(small, length);
    } else if (length > 0) {
        text.resize(length);
        std::vsnprintf(text.data(), text.size() + 1, format, again);
    }
    va_end(again);
    uselocale(before);
    return text;
}

std::string FillNumber(std::string_view text, int number)
{
    std::string filled(text);
    if (const std::size_t at = filled.find("%d"); at != std::string::npos)
        filled.replace(at, 2, std::to_string(number));
    return filled;
}

int ParseInt(std::string_view text)
{
    text = WithoutBlanksBefore(text);
    const bool negative = TakeSign(text);
    std::int64_t value = 0;
    for (std::size_t i = 0; i < text.size() && IsDigit(text[i]) && value <= INT_MAX; ++i)
        value = value * 10 + (text[i] - '0');
    return static_cast<int>(std::clamp<std::int64_t>(negative ? -value : value, INT_MIN, INT_MAX));
}

double ParseReal(std::string_view text)
{
    text = WithoutBlanksBefore(text);
    const bool negative = TakeSign(text);
    const std::size_t first = text.starts_with('.') ? 1 : 0;
    if (text.size() <= first || !IsDigit(text[first])) // "inf" and "nan" would be numbers to from_chars
        return 0;
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error == std::errc::result_out_of_range) {
        // Too large or too small? The place of the first digit that counts, moved by the exponent, tells.
        const std::string_view number(text.data(), end);
        const std::size_t mark = number.find_first_of("eE");
        const std::string_view digits = number.substr(0, mark);
        const auto point = static_cast<std::int64_t>(std::min(digits.find('.'), digits.size()));
        const auto leading = static_cast<std::int64_t>(digits.find_first_not_of("0."));
        const int exponent = mark == number.npos ? 0 : ParseInt(number.substr(mark + 1));
        value = point - leading + exponent > 0 ? std::numeric_limits<double>::max() : 0;
    }
    return negative ? -value : value;
}

int ParseHex(std::string_view text)
{
    text = WithoutBlanksBefore(text);
    const bool negative = TakeSign(text);
    if (text.starts_with("0x") || text.starts_with("0X"))
        text.remove_prefix(2);
    std::uint32_t value = 0;
    const char* const end = text.data() + text.size();
    if (std::from_chars(text.data(), end, value, 16).ec == std::errc::result_out_of_range)
        return -1;
    return static_cast<int>(negative ? -value : value);
}

std::size_t CountChars(std::string_view text)
{
    std::size_t count = 0;
    for (; !text.empty(); ++count)
        text.remove_prefix(FirstChar(text).bytes);
    return count;
}

std::string_view FirstChars(std::string_view text, std::size_t n)
{
    std::size_t bytes = 0;
    for (; n > 0 && bytes < text.size(); --n)
        bytes += FirstChar(text.substr(bytes)).bytes;
    return text.substr(0, bytes);
}

std::string_view CutBytes(std::string_view text, std::size_t bytes)
{
    if (text.size() <= bytes)
        return text;
    for (std::size_t back = 1; back <= 3 && back <= bytes; ++back) {
        if (FirstChar(text.substr(bytes - back)).bytes > back)
            return text.substr(0, bytes - back);
    }
    return text.substr(0, bytes);
}

std::string ToUpper(std::string_view text)
{
    std::string upper(text);
    for (char& c : upper) {
        if (c >= 'a' && c <= 'z')
            c -= 'a' - 'A';
    }
    return upper;
}

std::string ToLower(std::string_view text)
{
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), Lower);
    return lower;
}

bool EqualNoCase(std::string_view a, std::string_view b)
{
    return std::ranges::equal(a, b, {}, Lower, Lower);
}

std::string_view Trim(std::string_view text)
{
    text = WithoutBlanksBefore(text);
    while (!text.empty() && IsBlank(text.back()))
        text.remove_suffix(1);
    return text;
}

void AddName(std::string& list, std::string_view name)
{
    list.append(list.empty() ? "" : ", ").append(name);
}

std::vector<std::string_view> Split(std::string_view text, char separator)
{
    std::vector<std::string_view> parts;
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}

void ReplaceAll(std::string& text, std::string_view what, std::string_view by)
{
    if (what.empty() || text.find(what) == text.npos)
        return;
    std::string result;
    std::size_t from = 0;
    for (std::size_t at; (at = text.find(what, from)) != text.npos; from = at + what.size())
        result.append(text, from, at - from).append(by);
    text = result.append(text, from);
}

std::string ToUtf8(std::string_view bytes, Encoding from)
{
    switch (from) {
    case Encoding::Utf8:
        return FromUtf8(bytes);
    case Encoding::Utf16:
        return FromUtf16(bytes);
    case Encoding::Korean949:
        return FromKorean949(bytes);
    case Encoding::Latin1:
        break;
    }
    std::string text;
    for (const char c : bytes)
        AppendChar(text, static_cast<unsigned char>(c));
    return text;
}
