#include "tools/hru/HRUSet.h"

#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "proto/CommandState.h"
#include "proto/IduOrders.h"
#include "proto/ProtoParser.h"
#include "proto/SystemState.h"
#include "tools/ToolLooks.h"

#include <algorithm>

namespace
{
constexpr int kPipes = 4, kPlaces = 8, kIndoorUnits = 64;

constexpr const char* kPipeNames[kPipes] = {"TXT_HRU_PIPE_CONNECT_IDU1", "TXT_HRU_PIPE_CONNECT_IDU2",
                                            "TXT_HRU_PIPE_CONNECT_IDU3", "TXT_HRU_PIPE_CONNECT_IDU4"};

constexpr ZtLook kSaveLook = ToolLook::Icon(IDB_DIALOG_HRUSET_SAVE);
constexpr ZtLook kUnitLook = DropListLook(IDB_DIALOG_HRUSET_COMBO);

constexpr ZtRow kControls[] = {
    {ZtKind::Label, 0, Rect::At(12, 75, 126, 22), &ToolLook::kBand, "TXT_SEARCH_UNSETTLEDIDU"},
    {ZtKind::Label, 0, Rect::At(12, 99, 126, 18), &ToolLook::kSmallCaption, "TXT_SEARCH_IDU_CENTRAL_CONTROL_ADDRESS"},
    {ZtKind::Label, CHRUSet::kAllSet, Rect::At(12, 180, 126, 20), &ToolLook::kValue},
    {ZtKind::Button, CHRUSet::kSave, Rect::At(50, 316, 0, 0), &kSaveLook},
};

bool IsSettled(int address)
{
    for (const HRU_RECORD& unit : g_HRUTable)
        for (const auto& pipe : unit.aStoredIdu)
            if (std::ranges::count(pipe, address))
                return true;
    return address == 0;
}

void SetPipeBits(ZtSheet& sheet, int firstBox, int bits)
{
    for (int pipe = 0; pipe < kPipes; ++pipe)
        sheet.Check(firstBox + pipe).SetCheck(bits >> (kPipes - 1 - pipe) & 1);
}
} // namespace

int PipeBits(ZtSheet& sheet, int firstBox)
{
    int bits = 0;
    for (int pipe = 0; pipe < kPipes; ++pipe)
        bits = bits << 1 | sheet.Check(firstBox + pipe).GetCheck();
    return bits;
}

void CHRUSet::OnCreate()
{
    SetGround(IDB_DIALOG_HRUSET_BG, "HRU Set", {kMinimise, kClose});
    m_unit.Create(kUnit, this, 12, 40, int(g_HRUTable.size()), -1, true, kUnitLook, kChoicesLook);
    for (int unit = 0; unit < m_unit.GetItemCount(); ++unit)
        m_unit.SetListString(unit, GetText("TXT_HRU_NUMBER") + std::to_string(unit + 1));
    m_unit.SetTopIndex(0);
    AddAll(kControls);
    for (int cell = 0; cell < kIndoorUnits; ++cell)
        Add(ZtKind::Label, kUnsettled + cell, Rect::At(15 + 20 * (cell % 6), 120 + 16 * (cell / 6), 20, 16),
            ToolLook::kSmallCaption);
    for (int pipe = 0; pipe < kPipes; ++pipe) {
        const int y = 60 + 83 * pipe;
        Add(ZtKind::Check, kPipe + pipe, Rect::At(171, y, 0, 0), ToolLook::kPipeBox);
        Add(ZtKind::Label, kPipeName + pipe, Rect::At(198, y - 1, 172, 20), ToolLook::kLeftCaption, kPipeNames[pipe]);
        AddLabel(Rect::At(362, y - 1, 50, 20), ToolLook::kCaption, "TXT_HRU_ZONNING_SET");
        Add(ZtKind::Check, kZoning + pipe, Rect::At(416, y + 1, 0, 0), ToolLook::kSwitch);
        for (int place = 0; place < kPlaces; ++place)
            Add(ZtKind::Edit, kAddress + kPlaces * pipe + place, Rect::At(171 + 35 * place, y + 33, 32, 24),
                ToolLook::kField);
    }
    ShowUnit();
}

void CHRUSet::OnCommand(int number)
{
    if (number == kSave)
        Save();
    else if (number == kUnit)
        ShowUnit();
    else if (number >= kPipe && number < kZoning + kPipes)
        EnableAddresses();
    CCommandDialog::OnCommand(number);
}

// A pipe serves one indoor unit, and up to eight when it is zoned.
void CHRUSet::EnableAddresses()
{
    for (int field = 0; field < kPipes * kPlaces; ++field) {
        const int pipe = field / kPlaces;
        const bool open = m_sheet.Check(kPipe + pipe).GetCheck() &&
                          (field % kPlaces == 0 || m_sheet.Check(kZoning + pipe).GetCheck());
        m_sheet.Edit(kAddress + field).Enable(open);
        m_sheet.Edit(kAddress + field).SetBkColor(open ? Look::kValue : Look::kDisabledGround);
    }
    ShowReportedIdus();
}

void CHRUSet::ShowUnit()
{
    if (m_unit.GetTopIndex() >= 0 && Change(m_shownUnit, m_unit.GetTopIndex()))
        ShowSaved();
}

void CHRUSet::ShowSaved()
{
    const HRU_RECORD& unit = g_HRUTable[std::size_t(m_shownUnit)];
    int field = kAddress;
    for (const auto& pipe : unit.aSetIdu)
        for (const int address : pipe)
            m_sheet.Edit(field++).SetText(Format("%X", unsigned(address)));
    m_savedPipes = unit.nSetPipes;
    SetPipeBits(m_sheet, kPipe, unit.nSetPipes);
    SetPipeBits(m_sheet, kZoning, unit.nSetZoning);
    EnableAddresses();
}

void CHRUSet::ShowUnsettledIdus()
{
    int cells = 0;
    bool allTold = true; // else one that is off, or has yet to report, may lack its pipe
    for (int n = 1; n <= std::min(g_System.UnitOfIDU, kIndoorUnits); ++n) {
        allTold &= HasIduPower(n);
        if (const int address = g_IduStatus[n].nCentral; !IsSettled(address))
            m_sheet.Label(kUnsettled + cells++).SetText(Format("%X", unsigned(address)));
    }
    m_sheet.Label(kAllSet).SetText(cells == 0 && allTold ? GetText("TXT_SEARCH_ALLSET") : "");
    while (cells < kIndoorUnits)
        m_sheet.Label(kUnsettled + cells++).SetText("");
}

// The page has all pipes of its unit, and what was set yesterday, or by somebody else, stands in no field: he must see
// what it would lose. Not every unit tells what it has.
void CHRUSet::ShowReportedIdus()
{
    const bool saves = m_shownUnit < g_System.UnitOfHRU && !g_Setup.bIduLink;
    for (int pipe = 0; pipe < kPipes; ++pipe) {
        const int before = g_HRUTable[std::size_t(m_shownUnit)].nReportedIdu[pipe];
        int after = 0;
        for (int field = kAddress + kPlaces * pipe, end = field + kPlaces; field < end; ++field)
            after += m_sheet.Edit(field).IsEnabled() && ParseHex(m_sheet.Edit(field).GetText()) != 0;
        const bool loses = before < 0 ? saves && after == 0 : after < before;
        const std::string had = before < 0 ? "?" : std::to_string(before);
        CZtStatic& name = m_sheet.Label(kPipeName + pipe);
        name.SetText(GetText(kPipeNames[pipe]) +
                     (loses ? " (" + GetText("TXT_HRU_SAVED") + Format(" %s → %d)", had.c_str(), after) : ""));
        name.SetTextColor(loses ? Look::kAlert : Look::kText);
    }
}

void CHRUSet::FollowUnits()
{
    if (m_savedPipes != g_HRUTable[std::size_t(m_shownUnit)].nSetPipes) // a pipe search has ended them
        ShowSaved();
    ShowUnsettledIdus(); // the list shrinks when the page has gone out
    ShowReportedIdus();
}

// A typing error would go out as another address, or as none. An empty field is none.
bool CHRUSet::CheckAddresses()
{
    for (int field = kAddress; field < kAddress + kPipes * kPlaces; ++field) {
        const std::string text(Trim(m_sheet.Edit(field).GetText()));
        const std::string digits = text.substr(text.starts_with("0x") || text.starts_with("0X") ? 2 : 0);
        if (digits.find_first_not_of("0123456789abcdefABCDEF") == digits.npos && unsigned(ParseHex(text)) <= 0xFF)
            continue;
        MessageBoxF("%s\n%s (0 ... FF)", GetText("TXT_ERROR_OVER_RANGE").c_str(), text.c_str());
        m_sheet.Edit(field).SetFocus();
        return false;
    }
    return true;
}

void CHRUSet::Save()
{
    if (!MayCommand() || !CheckAddresses())
        return;
    g_nHruSetIndex = m_shownUnit;
    HRU_RECORD& unit = g_HRUTable[std::size_t(m_shownUnit)];
    int field = kAddress;
    for (auto& pipe : unit.aSetIdu)
        for (int& address : pipe)
            address = ParseHex(m_sheet.Edit(field++).GetText());
    m_savedPipes = unit.nSetPipes = PipeBits(m_sheet, kPipe);
    unit.nSetZoning = PipeBits(m_sheet, kZoning);
    g_Parser.Send(kSendMessage, kSendHruUnit);
}
