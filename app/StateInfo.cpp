#include "app/StateInfo.h"

#include "common/Messages.h"
#include "common/TextTable.h"
#include "common/Version.h"
#include "platform/core/Text.h"
#include "proto/LinkState.h"
#include "res/Grids.h"
#include "res/Ids.h"
#include "ztlib/ZtDraw.h"

#include <algorithm>

namespace
{
constexpr int kBlinkTimer = 1234;
constexpr int kMostLines = 9; // the first six can be seen
constexpr Colour kText = 0x505050, kGood = 0x59DA50, kBroken = 0xFF6464;
constexpr Colour kFieldText = 0x797979, kAlertGround = 0xFF0000;

constexpr int kTwoLineHeight = 20;
constexpr Font kNarrowFont{Face::Latin, 7, 400};

constexpr ZtLook kHeading{.font = {Face::Sans, 10, 500}, .text = kText, .insets = {2, 0, 2, 0}};
constexpr ZtLook kCaption{.font = {Face::Sans, 10, 500}, .text = kText, .insets = {2, 0, 2, 0}, .align = kAlignMiddle};
constexpr ZtLook kField{
    .font = {Face::Latin, 8, 700}, .text = kFieldText, .ground = kWhite, .insets = {3, 0, 3, 0}, .align = kAlignMiddle};
constexpr ZtLook kTwoLines{.font = {Face::Latin, 7, 700},
                           .text = kFieldText,
                           .ground = kWhite,
                           .insets = {3, 0, 3, 0},
                           .align = kAlignMiddle | kAlignLines};
constexpr ZtLook kLine{.font = {Face::Sans, 11, 700}, .text = kText, .insets = {2, 0, 2, 0}, .align = kAlignMiddle};

constexpr ZtRow Caption(int n, Rect place, const char* text)
{
    return {ZtKind::Label, CStateInfo::kCaptions + n, place, place.Width() == 129 ? &kHeading : &kCaption, text};
}
constexpr ZtRow Field(int code)
{
    const Rect place = kStatusFields[std::size_t(code - 1)];
    return {ZtKind::Label, CStateInfo::kFields + code - 1, place,
            place.Height() == kTwoLineHeight ? &kTwoLines : &kField};
}
constexpr ZtRow Line(int n)
{
    return {ZtKind::Label, CStateInfo::kLines + n, Rect::At(6, 535 + 18 * n, 129, 18), &kLine};
}

// Captions, and the fields by the code of their item, in line with their caption.
constexpr ZtRow kLabels[] = {
    Caption(0, Rect::At(6, 8, 129, 21), "TXT_INFO_DRIVING_INFO"),
    Caption(1, Rect::At(8, 41, 57, 21), "TXT_INFO_DRIVING_MODE"),
    Field(1),
    Caption(2, Rect::At(8, 70, 57, 21), "TXT_INFO_MEASURE_TYPE"),
    Field(2),
    Caption(3, Rect::At(8, 101, 57, 21), "TXT_INFO_ERROR"),
    Field(3),

    Caption(4, Rect::At(6, 130, 129, 21), "TXT_INFO_PRODUCT_INFO"),
    Caption(5, Rect::At(8, 163, 39, 21), "TXT_INFO_PRODUCT_TYPE"),
    Field(4),
    Caption(6, Rect::At(8, 192, 39, 21), "TXT_INFO_VERSION"),
    Field(5),
    Caption(7, Rect::At(8, 225, 57, 21), "TXT_INFO_EXT_VERSION"),
    Field(6),
    Caption(8, Rect::At(8, 258, 39, 21), "TXT_INFO_EEPROM"),
    Field(7),
    Caption(9, Rect::At(8, 292, 57, 21), "TXT_INFO_COMP_VERSION"),
    Field(8),
    Caption(10, Rect::At(8, 325, 57, 21), "TXT_INFO_FAN_VERSION"),
    Field(9),

    Caption(11, Rect::At(6, 362, 129, 21), "TXT_INFO_SITE_INFO"),
    Caption(12, Rect::At(8, 392, 57, 21), "TXT_INFO_DISTRIBUTOR"),
    Field(10),
    Caption(13, Rect::At(8, 419, 57, 21), "TXT_INFO_INSTALLER"),
    Field(11),
    Caption(14, Rect::At(8, 446, 57, 21), "TXT_INFO_SITENAME"),
    Field(12),
    Caption(15, Rect::At(8, 473, 57, 21), "TXT_INFO_MODEL_INFO"),
    Field(13),

    Caption(16, Rect::At(6, 502, 129, 21), "TXT_INFO_STATUS"),
    Line(0),
    Line(1),
    Line(2),
    Line(3),
    Line(4),
    Line(5),
    Line(6),
    Caption(17, Rect::At(15, 620, 57, 21), kVersion),
};
constexpr int kModeItem = 1, kUnitsItem = 2, kErrorItem = 3, kTypeItem = 4, kFanItem = 9; // from 10 on: the site
constexpr int kLastItem = int(kStatusFields.size());
constexpr int kLastLine = 6;

// A single bad frame is nothing to worry about.
constexpr struct {
    int code;
    int errors; // shown from this number on
    const char* text;
} kLinkErrors[] = {
    {kBadLineFrame, 10, "TXT_INFO_CS_ERR"},     {kBadReply, 15, "TXT_INFO_PAGE_ERR"},
    {kBadChecksum, 10, "TXT_INFO_DATA_ERR"},    {kSuspended, 15, "TXT_INFO_COMM_WAIT"},
    {kNoPort, 1, "TXT_INFO_NO_PORT"},           {kPortInUse, 1, "TXT_INFO_PORT_IN_USE"},
    {kPortRefused, 1, "TXT_INFO_PORT_REFUSED"}, {kNoAnswer, 15, "TXT_INFO_COMM_ERR"}, // and any other code
};

constexpr struct {
    int category;
    const char* text;
} kStatusLines[] = {
    {kRecordingLine, "TXT_INFO_DATA_SAVE"},  {kPlaybackLine, "TXT_INFO_DATA_LOAD"}, {kFaultLine, "TXT_INFO_DATA_FDD"},
    {kControlLine, "TXT_INFO_DATA_CONTROL"}, {kStoppedLine, "TXT_INFO_COMM_STOP"},
};
} // namespace

void CStateInfo::OnCreate()
{
    SetBkImage(IDB_STATEINFO_BK);
    m_labels.Create(*this, kLabels, GetText);
    m_labels.Label(kLines).SetText(GetText("TXT_INFO_COMM_WAIT"));
    g_pStatus = this;
    SetTimer(kBlinkTimer, 700);
}

void CStateInfo::OnDestroy()
{
    g_pStatus = nullptr;
    m_labels.Destroy();
    m_lines.clear();
    m_nCommErrors = 0;
}

std::uint32_t CStateInfo::ShowInfoItem(ITEM_MSG& item)
{
    if (item.nGroup != 1)
        return item.SetFlags(kBadGroup);
    if (item.nSection != 6)
        return item.SetFlags(kWrongSection);
    if (item.nCode < 1 || item.nCode > kLastItem)
        return item.SetFlags(kNoRow);
    CZtStatic& field = m_labels.Label(kFields + item.nCode - 1);
    std::string text = item.GetText();
    if (item.nCode == kModeItem) {
        constexpr struct {
            const char* text;
            Colour colour;
        } kModes[] = {{"OFF", kBlack}, {"COOL", 0x0000FF}, {"HEAT", 0xFF0000}};
        if (text.empty()) { // a gap in a recording
            field.SetText("");
        } else if (const int mode = item.GetInt(); mode >= 0 && mode < int(std::size(kModes))) {
            field.SetText(kModes[mode].text);
            field.SetTextColor(kModes[mode].colour);
        }
    } else {
        if (item.nCode == kErrorItem && !text.empty()) {
            text.resize(text.find_last_not_of('-') + 1);
            g_nCurrentError = ParseInt(text);
        }
        const bool alert = item.nUnit == kAlert;
        field.SetBkColor(alert ? kAlertGround : kWhite);
        field.SetTextColor(alert ? kWhite : kFieldText);
        // Texts about the site are as long as the engineer likes.
        const Font font = field.Place().Height() == kTwoLineHeight ? kTwoLines.font : kField.font;
        const int room = field.Place().Width() - kField.insets.left - kField.insets.right;
        if (const std::size_t blank = text.rfind(' ');
            item.nCode == kTypeItem && blank != text.npos && MeasureText(text, font).width > room)
            text[blank] = '\n'; // the end of the name tells the variant
        field.SetFont(MeasureText(text, font).width <= room ? font : kNarrowFont);
        field.SetText(item.nCode > kFanItem && MeasureText(text, font).width > room
                          ? ZtShortenText(text, kNarrowFont, room)
                          : text);
    }
    return item.SetFlags(0);
}

void CStateInfo::ForgetUnit()
{
    for (int code = kModeItem; code <= kFanItem; ++code) {
        if (code == kUnitsItem)
            continue;
        CZtStatic& field = m_labels.Label(kFields + code - 1);
        field.SetText("");
        field.SetBkColor(kWhite);
    }
    g_nCurrentError = 0;
    if (!g_LinkAlive) {
        m_nCommErrors = 0;
        m_labels.Label(kLines).SetText(GetText("TXT_INFO_COMM_WAIT"));
    }
}

Param CStateInfo::OnMessage(int message, Param a, Param b)
{
    if (message != kNoticeMessage)
        return CZtDialog::OnMessage(message, a, b);
    if (a == 0)
        ShowLink(int(b));
    for (const auto& line : kStatusLines) {
        if (line.category == a)
            SetStatusLine(GetText(line.text), b != 0);
    }
    return 0;
}

void CStateInfo::ShowLink(int code)
{
    CZtStatic& line = m_labels.Label(kLines);
    if (code == kLinkAlive) {
        m_nCommErrors = 0;
        line.SetText(GetText("TXT_INFO_COMM_OK"));
        return;
    }
    ++m_nCommErrors;
    const auto* row = std::begin(kLinkErrors);
    while (row->code != code && row->code != kNoAnswer)
        ++row;
    if (m_nCommErrors >= row->errors)
        line.SetText(GetText(row->text));
    else if (code == kNoAnswer)
        line.SetText(GetText("TXT_INFO_COMM_WAIT")); // not yet an error, but no longer connected
    if (row->errors == 1)
        m_nCommErrors = 0; // with a port the unit gets its time to answer
}

// Each line that is switched off makes room for those below it.
void CStateInfo::SetStatusLine(const std::string& text, bool on)
{
    if (on && m_lines.size() < kMostLines)
        m_lines.push_back(text);
    else if (const auto line = std::ranges::find(m_lines, text); !on && line != m_lines.end())
        m_lines.erase(line);
    for (std::size_t n = 1; n <= kLastLine; ++n)
        m_labels.Label(kLines + int(n)).SetText(n <= m_lines.size() ? m_lines[n - 1] : "");
}

void CStateInfo::OnTimer(int id)
{
    if (id != kBlinkTimer)
        return;
    for (int n = 0; n <= kLastLine; ++n) {
        const Colour lit = n == 0 && !g_LinkAlive ? kBroken : kGood;
        m_labels.Label(kLines + n).SetTextColor(m_bBlinkOn ? kText : lit);
    }
    m_bBlinkOn = !m_bBlinkOn;
}

bool CStateInfo::OnPress(const Pointer& p)
{
    constexpr Rect kError = {70, 105, 129, 136};
    constexpr int kHelpAtError = 0x20003; // menu 2, item 3
    if (!kError.Has(p.at))
        return false;
    PostToView(kViewMenu, kHelpAtError);
    return true;
}
