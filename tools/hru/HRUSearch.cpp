#include "tools/hru/HRUSearch.h"

#include "common/TextTable.h"
#include "proto/CommandState.h"
#include "proto/IduOrders.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"
#include "tools/ToolLooks.h"
#include "tools/hru/HRUSet.h"

#include <algorithm>

namespace
{
using W = CHRUSearch;
constexpr int kUnits = 16, kPipes = 4, kMostFixed = 15;

constexpr ZtLook kStartLook = ToolLook::Icon(IDB_DIALOG_HRUSEARCH_DRIVE_ON);
constexpr ZtLook kDefaultLook = ToolLook::Icon(IDB_DIALOG_HRUSEARCH_DRIVE_RESET);

// clang-format off
constexpr ZtRow kControls[] = {
    {ZtKind::Label,  0,                Rect::At(476, 31, 130, 21),  &ToolLook::kBand,        "TXT_IDU_MODE"},
    {ZtKind::Label,  0,                Rect::At(476, 276, 130, 21), &ToolLook::kBand,        "TXT_HRU_ONLYIDU_SET"},
    {ZtKind::Label,  0,                Rect::At(484, 312, 72, 24),  &ToolLook::kLeftCaption, "TXT_HRU_ONLYCOOLIDU"},
    {ZtKind::Label,  W::kCoolOnly,     Rect::At(556, 312, 22, 24),  &ToolLook::kValue},
    {ZtKind::Button, W::kMoreCoolOnly, Rect::At(580, 312, 0, 0),    &ToolLook::kUp},
    {ZtKind::Button, W::kLessCoolOnly, Rect::At(580, 324, 0, 0),    &ToolLook::kDown},
    {ZtKind::Label,  0,                Rect::At(484, 348, 72, 24),  &ToolLook::kLeftCaption, "TXT_HRU_ONLYHEATIDU"},
    {ZtKind::Label,  W::kHeatOnly,     Rect::At(556, 348, 22, 24),  &ToolLook::kValue},
    {ZtKind::Button, W::kMoreHeatOnly, Rect::At(580, 348, 0, 0),    &ToolLook::kUp},
    {ZtKind::Button, W::kLessHeatOnly, Rect::At(580, 360, 0, 0),    &ToolLook::kDown},
    {ZtKind::Label,  0,                Rect::At(476, 389, 130, 21), &ToolLook::kBand,        "TXT_BTN_OPERATION"},
    {ZtKind::Label,  0,                Rect::At(482, 417, 60, 20),  &ToolLook::kCaption,     "TXT_BTN_START"},
    {ZtKind::Button, W::kStart,        Rect::At(487, 438, 0, 0),    &kStartLook},
    {ZtKind::Label,  0,                Rect::At(540, 417, 60, 20),  &ToolLook::kCaption,     "TXT_BTN_DEFAULT"},
    {ZtKind::Button, W::kDefault,      Rect::At(545, 438, 0, 0),    &kDefaultLook},
};

constexpr struct {
    int number, picture;
    const char* caption;
} kModes[] = {
    {W::kCool,      IDB_DIALOG_HRUSEARCH_MODE_COOL,   "TXT_HRU_MODECOOL"},
    {W::kHeat,      IDB_DIALOG_HRUSEARCH_MODE_HEAT,   "TXT_HRU_MODEHEAT"},
    {W::kBoth,      IDB_DIALOG_HRUSEARCH_MODE_MULTI,  "TXT_HRU_MODEMULTI"},
    {W::kAutomatic, IDB_DIALOG_HRUSEARCH_MODE_RANDOM, "TXT_HRU_MODERANDOM"},
};
// clang-format on

constexpr int kIcons[] = {IDB_DIALOG_HRUSEARCH_OPERATION_OFF, IDB_DIALOG_HRUSEARCH_OPERATION_COOL,
                          IDB_DIALOG_HRUSEARCH_OPERATION_HEAT, IDB_DIALOG_HRUSEARCH_OPERATION_MULTI};

// The system finds out anew which rooms hang on which pipe: what was set by hand does not hold any more.
void ForgetPipes()
{
    for (HRU_RECORD& unit : g_HRUTable)
        unit = {unit.nZoningBits, unit.nPipeCount, unit.nOperation};
}

void Step(int& count, bool up, int most)
{
    count = std::clamp(count + (up ? 1 : -1), 0, most);
}
} // namespace

CHRUSearch::Operation CHRUSearch::ChooseSearchMode()
{
    constexpr float kNoValue = 300;
    if (!CurrentModel().ShowsOutdoorValues()) // the outdoor air is not known
        return kOff;
    const int odus = std::clamp(g_System.UnitOfODU, 0, int(g_OduStatus.size()));
    double outdoors = 0, rooms = 0;
    int heard = 0, measured = 0;
    for (int n = 0; n < odus; ++n) {
        if (IsCurrent(OduId(n))) { // the record of a dead unit holds 220 degrees
            outdoors += g_OduStatus[n].fOutdoorAir;
            ++heard;
        }
    }
    if (heard == 0)
        return kOff;
    outdoors /= heard;
    for (int n = 1; n <= g_System.UnitOfIDU && n < int(g_IduStatus.size()); ++n) {
        if (const IDU_STATUS& unit = g_IduStatus[n]; IsIduHeard(n) && unit.fAir != kNoValue) {
            rooms += unit.fAir;
            ++measured;
        }
    }
    rooms /= std::max(measured, 1);

    if (rooms < 20 || rooms > 32)
        return kOff;
    if (outdoors >= 15 && outdoors <= 35)
        return rooms >= 25 ? kMixed : kHeating;
    return outdoors >= -15 && outdoors <= 15 ? kCooling : kOff;
}

void CHRUSearch::OnCreate()
{
    SetGround(IDB_DIALOG_HRUSEARCH_BG, "HRU Search", {kMinimise, kClose});
    for (int unit = 0; unit < kUnits; ++unit) {
        const Point corner = {14 + 114 * (unit % 4), 40 + 123 * (unit / 4)};
        const auto at = [&](int x, int y, int width = 0, int height = 0) {
            return Rect::At(corner.x + x, corner.y + y, width, height);
        };
        AddLabel(at(0, 0, 110, 20), ToolLook::kValue, GetText("TXT_HRU_NUMBER") + std::to_string(unit + 1));
        Add(ZtKind::Label, kIcon + unit, at(5, 25, 40, 35), {});
        AddLabel(at(50, 21, 54, 15), ToolLook::kSmallCaption, "TXT_HRU_SETPIPE");
        Add(ZtKind::Label, kPipeCount + unit, at(56, 38, 22, 22), ToolLook::kValue);
        Add(ZtKind::Button, kMorePipes + unit, at(82, 37), ToolLook::kUp);
        Add(ZtKind::Button, kLessPipes + unit, at(82, 49), ToolLook::kDown);
        AddLabel(at(2, 68, 42, 18), ToolLook::kSmallCaption, "TXT_HRU_ZONNING");
        AddLabel(at(42, 68, 30, 18), ToolLook::kSmallCaption, "TXT_HRU_MANUAL_AUTO");
        Add(ZtKind::Check, kAllZoned + unit, at(73, 69), ToolLook::kSwitch);
        for (int pipe = 0; pipe < kPipes; ++pipe)
            Add(ZtKind::Check, kZoneBox + kPipes * unit + pipe, at(9 + 25 * pipe, 94), ToolLook::kPipeBox);
    }
    int y = 63;
    for (const auto& mode : kModes) {
        Add(ZtKind::Button, mode.number, Rect::At(484, y, 0, 0), ToolLook::Icon(mode.picture, 3));
        AddLabel(Rect::At(539, y, 66, 48), ToolLook::kLeftCaption, mode.caption);
        y += 50;
    }
    AddAll(kControls);
    ResetDefaults();
}

void CHRUSearch::OnCommand(int number)
{
    if (number >= kCool && number <= kBoth) {
        SetOperation(Operation(kCooling + number - kCool));
    } else if (number == kAutomatic) {
        if (const Operation operation = ChooseSearchMode())
            SetOperation(operation);
        else
            TellText("TXT_SEARCH_UNKNOWN_MODE");
    } else if (number >= kMorePipes && number < kLessPipes + kUnits) {
        Step(g_HRUTable[std::size_t((number - kMorePipes) % kUnits)].nPipeCount, number < kLessPipes, kPipes);
    } else if (number == kMoreCoolOnly || number == kLessCoolOnly) {
        Step(g_nHruCoolOnly, number == kMoreCoolOnly, kMostFixed);
    } else if (number == kMoreHeatOnly || number == kLessHeatOnly) {
        Step(g_nHruHeatOnly, number == kMoreHeatOnly, kMostFixed);
    } else if ((number == kStart || number == kDefault) && MayCommandOutdoorUnit()) {
        if (number == kDefault)
            ResetDefaults();
        g_Parser.Send(kSendMessage, kSendHruSystem);
        if (g_HruSystemRequest && g_HRUTable[0].nOperation != kOff)
            ForgetPipes();
    }
    Refresh();
    CCommandDialog::OnCommand(number);
}

void CHRUSearch::SetOperation(Operation operation)
{
    for (int unit = 0; unit < std::min(g_System.UnitOfHRU, kUnits); ++unit)
        g_HRUTable[unit].nOperation = operation;
}

void CHRUSearch::ResetDefaults()
{
    for (int unit = 0; unit < kUnits; ++unit) {
        g_HRUTable[unit].nOperation = kOff;
        g_HRUTable[unit].nPipeCount = kPipes;
        g_HRUTable[unit].nZoningBits = 0;
        m_sheet.Check(kAllZoned + unit).SetCheck(false);
        for (int pipe = 0; pipe < kPipes; ++pipe)
            m_sheet.Check(kZoneBox + kPipes * unit + pipe).SetCheck(false);
    }
    g_nHruCoolOnly = g_nHruHeatOnly = 0;
}

// Brings the boxes in line with the counts of pipes, and the marks of the table with the boxes.
void CHRUSearch::Refresh()
{
    for (int unit = 0; unit < kUnits; ++unit) {
        HRU_RECORD& record = g_HRUTable[unit];
        const bool there = unit < g_System.UnitOfHRU, allZoned = m_sheet.Check(kAllZoned + unit).GetCheck();
        for (const int first : {kMorePipes, kLessPipes, kAllZoned})
            m_sheet.Any(first + unit)->Enable(there);
        for (int pipe = 0; pipe < kPipes; ++pipe) {
            CZtCheck& box = m_sheet.Check(kZoneBox + kPipes * unit + pipe);
            if (pipe >= record.nPipeCount)
                box.SetCheck(false);
            box.Enable(there && !allZoned && pipe < record.nPipeCount);
        }
        if (!allZoned)
            record.nZoningBits = PipeBits(m_sheet, kZoneBox + kPipes * unit);
        else if (record.nPipeCount > 0)
            record.nZoningBits = 0xF0 >> record.nPipeCount & 0x0F;
        m_sheet.Label(kIcon + unit).SetBkImage(kIcons[record.nOperation]);
        m_sheet.Label(kPipeCount + unit).SetText(there ? std::to_string(record.nPipeCount) : "");
    }
    m_sheet.Label(kCoolOnly).SetText(std::to_string(g_nHruCoolOnly));
    m_sheet.Label(kHeatOnly).SetText(std::to_string(g_nHruHeatOnly));
}
