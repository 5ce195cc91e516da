#include "tools/info/GridWindow.h"

#include "common/Names.h"
#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "platform/ui/Application.h"
#include "proto/CommandState.h"
#include "proto/HelpPages.h"
#include "proto/ItemPlace.h"
#include "proto/Model.h"
#include "proto/UnitReports.h"
#include "tools/ToolLooks.h"

namespace
{
constexpr Rect kNarrow = {4, 32, 394, 602}, kWide = {6, 54, 618, 654};
const std::vector<const char*> kUnitHeadings = {"TXT_MENU4_2_ALARM", "TXT_HEADER_MASTER", "TXT_HEADER_SLAVE1",
                                                "TXT_HEADER_SLAVE2", "TXT_HEADER_SLAVE3"};

// clang-format off
//                             ground                   title                grid               rows, height, columns, widths
const GridForm kEmergency   = {IDB_DIALOG_EMER_CONTROL, "Emergency Control", kNarrow,           50, 30, 5,  {120, 62}, kUnitHeadings, "TXT_BTN_OK"};
const GridForm kNoise       = {IDB_DIALOG_NOISE_BG,     "Noise Info",        kNarrow,           50, 30, 5,  {120, 62}, kUnitHeadings, "TXT_BTN_OK"};
const GridForm kMisc        = {IDB_DIALOG_MISC_BG,      "Misc Info",         kNarrow,           50, 30, 5,  {120, 62}, kUnitHeadings, "TXT_BTN_UPDATE"};
const GridForm kFddInfo     = {IDB_DIALOG_FDDINFO_BG,   "FDD Info",          {4, 32, 406, 602}, 19, 30, 3,  {120, 244, 34},
                               {"TXT_FDD_INFO_LIST", "TXT_FDD_INFO_CONTENTS", "TXT_UNIT"}, "TXT_MENU2_3_MEASURE"};
const GridForm kSpecial     = {IDB_DIALOG_SPECIALIDU,   "TXT_SIDU",          kWide,             51, 18, 71, {103}};
const GridForm kHru         = {IDB_DIALOG_HRU,          "TXT_PIC_HRU",       kWide,             64, 18, 71, {103}};
const GridForm kCheckPoints = {IDB_DLG_DIAGNOSIS_BG,    "Diagnose",          {4, 32, 550, 380}, 50, 30, 3,  {160, 62, 300},
                               {"TXT_DIAGNOSE_TITLE_ITEM", "TXT_DIAGNOSE_TITLE_UNIT", "TXT_DIAGNOSE_TITLE_CHECKPOINT"}};
// clang-format on

const ZtCell kBodyCell = {"", 0x646464, Look::kValue}, kHeadCell = {"", 0x555555, Look::kLabel};
const ZtCell kSpecialBody = {"", 0x515151, 0xE6E6E6}, kSpecialHead = {"", 0xC9C9C9, 0x555555};

// Of the test run.
constexpr int kValueColumn = 1;
bool IsMass(const ITEM_MSG& item)
{
    constexpr int kRows[] = {3, 10, 11, 14};
    return item.nColumn == kValueColumn && std::ranges::count(kRows, item.nRow + 1);
}
} // namespace

void CGridWindow::Open(Window* owner)
{
    const bool unread = !IsShown() && !IsRead();
    if (unread)
        TellText("TXT_NOT_READ_FOR_MODEL");
    if (!unread || g_bPlayback) // a recording may hold the values all the same
        Toggle(owner);
}

void CGridWindow::OnCreate()
{
    const std::string_view title = m_form.title;
    SetGround(m_form.ground, title.starts_with("TXT_") ? GetText(title) : title, {kMinimise, kClose});
    std::vector<int> widths = m_form.widths;
    widths.resize(std::size_t(m_form.columns), m_form.widths.back());
    m_grid.Create(kGrid, this, m_form.place, m_form.rows, m_form.rowHeight, std::move(widths), ToolLook::kGrid);
    for (int row = 0; row < m_form.rows; ++row)
        for (int column = 0; column < m_form.columns; ++column)
            m_grid.SetCell(row, column, BlankCell(row, column));
    int column = 0;
    for (const char* heading : m_form.headings)
        m_grid.SetText(0, column++, GetText(heading));
    if (m_form.button)
        Add(ZtKind::Button, kButton, Rect::At(140, 612, 0, 0), ToolLook::kWideButton, m_form.button);
}

ZtCell CGridWindow::BlankCell(int row, int column) const
{
    return row == 0 || column == 0 ? kHeadCell : kBodyCell;
}

void CGridWindow::OnCommand(int number)
{
    if (number == kButton)
        OnButton();
    CToolDialog::OnCommand(number);
}

std::uint32_t CGridWindow::RouteItem(ITEM_MSG& item)
{
    constexpr int kStates[] = {IDB_DIALOG_EMERGE_VALUE_G, IDB_DIALOG_EMERGE_VALUE_B, IDB_DIALOG_EMERGE_VALUE_R};
    if (unsigned(item.nSubIndex) > 1)
        return item.SetFlags(kNoUnit);
    if (item.nKind == kOnOff) {
        const unsigned state = unsigned(item.GetLamp());
        m_grid.SetPicture(item.nRow + 1, item.nColumn, state < std::size(kStates) ? kStates[state] : 0);
    } else {
        m_grid.SetText(item.nRow + 1, item.nColumn, TextOf(item));
    }
    return item.SetFlags(0);
}

// ---- Emergency, noise, gas engines

CEmerControl::CEmerControl() : CGridWindow(kEmergency) {}
CNoiseInfoDlg::CNoiseInfoDlg() : CGridWindow(kNoise) {}
CMiscInfoDlg::CMiscInfoDlg() : CGridWindow(kMisc) {}

bool CEmerControl::IsRead() const
{
    return CurrentModel().ShowsOutdoorValues();
}

void CMiscInfoDlg::OnButton()
{
    AskEngine(g_MiscInfoRequest, int(Group::Miscellaneous));
}

void CMiscInfoDlg::OnShow(bool shown)
{
    CGridWindow::OnShow(shown);
    if (!shown)
        g_MiscInfoRequest = 0;
}

// ---- Test run

CFDDInfoDlg::CFDDInfoDlg() : CGridWindow(kFddInfo) {}

bool CFDDInfoDlg::IsRead() const
{
    return CurrentModel().Has(Feature::AnyAeris5 | Feature::Engine);
}

// Some rows are not meant for the engineer: they are written in the colour of their ground.
ZtCell CFDDInfoDlg::BlankCell(int row, int column) const
{
    constexpr int kLastShown = 10, kInitialMass = 14;
    const bool engineValue = column > 0 && CurrentModel().Has(Feature::Engine);
    ZtCell cell = CGridWindow::BlankCell(row, column);
    if (engineValue ? row >= 9 && row <= 12 : row > kLastShown && row != kInitialMass)
        cell.ink = cell.ground;
    return cell;
}

// Only this window knows what is a mass: units and recordings tell bare numbers, in kilograms.
std::uint32_t CFDDInfoDlg::RouteItem(ITEM_MSG& item)
{
    if (IsMass(item))
        m_grid.SetText(item.nRow + 1, item.nColumn + 1, item.text.empty() ? "" : GetUnitName(kMassUnit, g_Setup.Temp));
    return CGridWindow::RouteItem(item);
}

std::string CFDDInfoDlg::TextOf(const ITEM_MSG& item) const
{
    constexpr int kKeyRows[] = {1, 4, 6, 7, 8, 9};
    const int row = item.nRow + 1;
    if (item.nColumn == kValueColumn && std::ranges::count(kKeyRows, row) && !GetText(item.text).empty())
        return GetText(item.text);
    if (!IsMass(item) || item.text.empty())
        return item.GetText();
    if (item.text == "TXT_FDD_DEFAULT" || item.text == "-")
        return "-";
    const double mass = ParseReal(item.text);
    return Format("%.2f", g_Setup.Temp == 1 ? double(KgToLbs(float(mass))) : mass);
}

void CFDDInfoDlg::OnButton()
{
    const std::string path = GetTestRunGuidePath();
    if (path.empty()) // the engineer knows
        return;
    if (const std::string error = OpenDocument(path); !error.empty())
        TellText("TXT_HELP_ERR", error);
}

// ---- Special indoor units, heat-recovery units

CSpecialIDU::CSpecialIDU(Kind kind) : CGridWindow(kind == kHeatRecovery ? kHru : kSpecial) {}

ZtCell CSpecialIDU::BlankCell(int row, int) const
{
    return row == 0 ? kSpecialHead : kSpecialBody;
}

std::uint32_t CSpecialIDU::RouteItem(ITEM_MSG& item)
{
    constexpr int kHeadingFlag = 7, kLabelFlag = 1;
    if (unsigned(item.nRow) >= unsigned(m_form.rows))
        return item.SetFlags(kNoRow);
    if (unsigned(item.nColumn) >= unsigned(m_form.columns))
        return item.SetFlags(kNoColumn);
    const bool heading =
        item.nRow == 0 || item.nFlag == kHeadingFlag || (item.nKind == kTextKey && item.nFlag == kLabelFlag);
    ZtCell cell = heading ? kSpecialHead : kSpecialBody;
    cell.text = item.GetText();
    m_grid.SetCell(item.nRow, item.nColumn, std::move(cell));
    return item.SetFlags(0);
}

bool CHruList::IsRead() const
{
    return CurrentModel().ShowsOutdoorValues();
}

// ---- Check points

CRXCheckPoint::CRXCheckPoint() : CGridWindow(kCheckPoints) {}

void CRXCheckPoint::OnCreate()
{
    CGridWindow::OnCreate();
    AddLabel(Rect::At(200, 388, 340, 20),
             {.font = {Face::Sans, 9, 600}, .text = 0xE6E6E6, .align = kAlignRight | kAlignMiddle},
             "TXT_DIAGNOSE_POPUP_NOTE");
}

void CRXCheckPoint::OnShow(bool shown)
{
    constexpr int kRefreshTimer = 1, kPeriod = 500; // as often as the tables take their values
    CGridWindow::OnShow(shown);
    KillTimer(kRefreshTimer);
    if (!shown)
        return;
    SetTimer(kRefreshTimer, kPeriod);
    RefreshResults();
}

void CRXCheckPoint::RefreshResults()
{
    constexpr const char* kUnits[] = {"M", "S1", "S2", "S3"};
    constexpr const char* kPoints[] = {
        "TXT_HIGH_PRESSURE_TRACE",
        "TXT_LOW_PRESSURE_TRACE",
        "TXT_COMP_RATIO",
        "TXT_SC_EEV",
        "TXT_TYPE_SUCTION_SUPERHEAT_TEMP",
        "TXT_CONDENSING_TEMP",
        "TXT_EVAPORATING_TEMP",
        "TXT_TYPE_DISCHARGE_SUPERHEAT_TEMP",
        "TXT_INV1_DISCHARGE_TEMP",
        "TXT_TYPE_DISCHARGE_SUPERHEAT_TEMP2",
        "TXT_INV2_DISCHARGE_TEMP",
        "TXT_COMP_RATIO",
    };
    constexpr const char* kDiagnoses[] = {
        // from 1 on
        "TXT_CHECK_POINT_EEV_ERROR",
        "TXT_CHECK_POINT_REF_OVER_CHARGING",
        "TXT_CHECK_POINT_REF_LACK",
        "TXT_CHECK_POINT_REF_OVER",
        "TXT_CHECK_POINT_SHOWCASE_EXPANSION_BLOCK",
        "TXT_CHECK_POINT_SHOWCASE_EXPANSION_ERROR",
    };
    int row = 1;
    const auto addRow = [&](std::string_view point, std::string_view unit, std::string_view diagnosis) {
        m_grid.SetText(row, 0, point);
        m_grid.SetText(row, 1, unit);
        m_grid.SetText(row++, 2, diagnosis);
    };
    for (std::size_t unit = 0; unit < std::size(kUnits); ++unit)
        for (std::size_t point = 0; point < std::size(kPoints); ++point)
            if (const int code = g_CheckPointResult[unit][point]; code > 0 && !IsSilent(OduId(int(unit))))
                addRow(GetText(kPoints[point]), kUnits[unit],
                       GetText(code <= int(std::size(kDiagnoses)) ? kDiagnoses[code - 1] : ""));
    while (row < m_grid.Rows())
        addRow("", "", "");
}
