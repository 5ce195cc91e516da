#pragma once

// Black-box records and report pages with another value in every byte, and what must come of them. The expectations
// lie in tests/controllers/expected:
//
//   blackbox-TYPE.csv   two downloads of records 0 to 3: in kPa and C, then in psi and F
//   report-FORM.txt     field|text in kPa and C|text in psi and F where it differs. TXT_ keys stand for their texts

#include "common/Settings.h"
#include "common/TextTable.h"
#include "platform/core/File.h"
#include "platform/core/Text.h"
#include "proto/TransferState.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace sample
{
using Bytes = std::vector<std::uint8_t>;
using Fields = std::array<std::string, 210>;

inline Bytes Frame(int length, int seed)
{
    Bytes bytes(length);
    for (int place = 0; place < length; ++place)
        bytes[place] = std::uint8_t(place * 37 + 11 + seed * 101);
    return bytes;
}

// Over four records no two bits of a byte behave alike.
inline Bytes RecordFrame(int length, int record, int part)
{
    constexpr std::uint8_t kFlipped[] = {0x00, 0xAA, 0xCC, 0xF0};
    Bytes bytes = Frame(length, part);
    for (std::uint8_t& byte : bytes)
        byte ^= kFlipped[record % 4];
    return bytes;
}

// A test run in heating without fault: too little refrigerant, abnormal outdoor valves, indoor units 1, 3 and 64.
inline Bytes ReportPage(int number)
{
    Bytes b = Frame(32, number);
    b[3] = std::uint8_t(number);
    if (number == 1)
        std::ranges::copy(Bytes{0x05, 0, 0, 0, 0, 0, 0, 0x80}, b.begin() + 4);
    if (number == 6)
        b[16] = 2, b[18] = 0xFF, b[20] = 0, b[21] = 2, b[22] = 1, b[23] = 0, b[26] = 0;
    return b;
}

inline void SetSiteTexts()
{
    g_Setup.Distributor = "Kim & Sons";
    g_Setup.Installer = "<b>Lee";
    g_Setup.ModelName = "%ITR_205";
    g_Setup.SiteName = "서울 타워";
}

inline std::string Expected(const std::string& name)
{
    return ReadWholeFile(SOURCE_DIR "/tests/controllers/expected/" + name).value();
}

// With the texts that are loaded.
inline Fields ExpectedFields(const std::string& form, bool imperial)
{
    Fields fields;
    const std::string file = Expected("report-" + form + ".txt");
    for (std::string_view line : Split(Trim(file), '\n')) {
        const auto parts = Split(line, '|');
        std::string text(imperial ? parts.back() : parts[1]);
        if (text.starts_with("TXT_")) {
            const std::string key = text.substr(0, text.find(' '));
            text.replace(0, key.size(), GetText(key));
        }
        fields.at(ParseInt(parts[0])) = text;
    }
    return fields;
}

// The shipped template with these texts for all its marks.
inline std::string ExpectedHtml(const std::string& templateName, const Fields& fields)
{
    std::string html = ReadWholeFile(SOURCE_DIR "/res/" + templateName).value();
    ReplaceAll(html, "\n", "\r\n");
    for (std::size_t at = html.size(); at > 0 && (at = html.rfind("%ITR_", at - 1)) != html.npos;) {
        const int field = ParseInt(html.substr(at + 5, 3));
        html.replace(at, 5 + std::to_string(field).size(), fields.at(field));
    }
    return html;
}

// The words between the tags, with one blank for all that parts them: what is left without style sheet and script.
inline std::string TextOfPage(std::string_view html)
{
    html = html.substr(0, html.find("<script>"));
    std::string text = " ";
    bool inTag = false;
    for (const char c : html.substr(html.find("<body>"))) {
        inTag |= c == '<';
        if (!inTag && std::uint8_t(c) > ' ')
            text += c;
        else if (text.back() != ' ')
            text += ' ';
        inTag &= c != '>';
    }
    return text;
}

// Those of temperature and pressure that a page names.
inline std::string UnitsOfMeasure(std::string_view html)
{
    std::string named;
    for (const std::string unit : {"°C", "°F", "kPa", "psi"})
        if (TextOfPage(html).find(unit) != std::string::npos)
            named += unit + " ";
    return named;
}
} // namespace sample
