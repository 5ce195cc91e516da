#include "tools/hru/HRUSet.h"

#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "proto/CommandState.h"
#include "proto/IduOrders.h"
#include "proto/ProtoParser.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"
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
    {ZtKind::Label, CHRUSet::kUnsettledTitle, Rect::At(12, 75, 126, 22), &ToolLook::kBand},
    {ZtKind::Label, 0, Rect::At(12, 99, 126, 18), &ToolLook::kSmallCaption, "TXT_SEARCH_IDU_CENTRAL_CONTROL_ADDRESS"},
    {ZtKind::Label, CHRUSet::kAllSet, Rect::At(12, 180, 126, 20), &ToolLook::kValue},
    {ZtKind::Button, CHRUSet::kSave, Rect::At(50, 316, 0, 0), &kSaveLook},
};

// 0: it has none, or has not told it.
int CentralAddress(int idu)
{
    return HasIduPower(idu) ? g_IduStatus[std::size_t(idu)].nCentral : 0;
}

// The numbers of its indoor units. Null: nobody knows them.
const std::array<int, 8>* ReportedOn(int unit, int pipe)
{
    const auto& reported = g_HRUTable[std::size_t(unit)].reported[pipe];
    return reported && !IsSilent(HruId(unit + 1)) ? &*reported : nullptr;
}

// "3 (address 1A), 4": the reported ones whose addresses are not entered. An empty field is the address 0.
std::string NameMissing(const std::array<int, 8>& reported, const std::vector<int>& entered)
{
    // One that has yet to tell its address may have any that no other has.
    auto unknown = std::ranges::count_if(entered, [](int address) {
        return address && IdusThat([address](int n) { return CentralAddress(n) == address; }).none();
    });
    std::string idus;
    for (const int idu : reported) {
        const bool told = HasIduPower(idu);
        const int address = CentralAddress(idu);
        if (idu == 0 || (told ? std::ranges::count(entered, address) : unknown--) > 0)
            continue;
        AddName(idus, std::to_string(idu));
        if (told)
            idus += " (" + GetText("TXT_HRU_ADDRESS") + Format(" %X)", unsigned(address));
    }
    return idus;
}

bool IsSettled(int idu)
{
    for (int unit = 0; unit < int(g_HRUTable.size()); ++unit) {
        for (const auto& pipe : g_HRUTable[std::size_t(unit)].aStoredIdu)
            if (std::ranges::count(pipe, CentralAddress(idu)))
                return true;
        for (int pipe = 0; pipe < int(std::size(g_HRUTable[0].reported)); ++pipe)
            if (const auto* const idus = ReportedOn(unit, pipe); idus && std::ranges::count(*idus, idu))
                return true;
    }
    return CentralAddress(idu) == 0;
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
        AddLabel(Rect::At(198, y - 1, 172, 20), ToolLook::kLeftCaption, kPipeNames[pipe]);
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

void CHRUSet::DropCommands()
{
    g_HruUnitRequest = 0;
    m_asked = {}; // by the next time he may have forgotten it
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
}

// What is typed stays with its unit.
void CHRUSet::ShowUnit()
{
    if (m_unit.GetTopIndex() == m_shownUnit)
        return;
    if (m_shownUnit >= 0 && !TakeEntries()) {
        m_unit.SetTopIndex(m_shownUnit);
        return;
    }
    m_shownUnit = m_unit.GetTopIndex();
    ShowEntries();
}

void CHRUSet::ShowEntries()
{
    HRU_RECORD& unit = g_HRUTable[std::size_t(m_shownUnit)];
    unit.isNew = false;
    int field = kAddress;
    for (const auto& pipe : unit.aSetIdu)
        for (const int address : pipe)
            m_sheet.Edit(field++).SetText(Format("%X", unsigned(address)));
    SetPipeBits(m_sheet, kPipe, unit.nSetPipes);
    SetPipeBits(m_sheet, kZoning, unit.nSetZoning);
    EnableAddresses();
}

// False when there is a typing error: it would go out as another address, or as none. An empty field is none, and so is
// an error in a grey one.
bool CHRUSet::TakeEntries()
{
    HRU_RECORD entered = g_HRUTable[std::size_t(m_shownUnit)];
    int field = kAddress;
    for (auto& pipe : entered.aSetIdu)
        for (int& address : pipe) {
            CZtEdit& edit = m_sheet.Edit(field++);
            const std::string text(Trim(edit.GetText()));
            const std::string digits = text.substr(text.starts_with("0x") || text.starts_with("0X") ? 2 : 0);
            address = ParseHex(text);
            if (digits.find_first_not_of("0123456789abcdefABCDEF") == digits.npos && unsigned(address) <= 0xFF)
                continue;
            address = 0;
            if (!edit.IsEnabled())
                continue;
            MessageBoxF("%s\n%s (0 ... FF)", GetText("TXT_ERROR_OVER_RANGE").c_str(), text.c_str());
            edit.SetFocus();
            return false;
        }
    entered.nSetPipes = PipeBits(m_sheet, kPipe);
    entered.nSetZoning = PipeBits(m_sheet, kZoning);
    g_HRUTable[std::size_t(m_shownUnit)] = entered;
    return true;
}

void CHRUSet::FollowUnits()
{
    if (g_HRUTable[std::size_t(m_shownUnit)].isNew) // a pipe search finds other pipes
        ShowEntries();
    bool allKnown = true; // else one that is not listed may have a pipe, or lack it
    for (int unit = 0; unit < m_unit.GetItemCount(); ++unit) {
        const bool there = unit < g_System.UnitOfHRU;
        m_unit.SetListActiveItem(unit, there);
        for (int pipe = 0; there && pipe < kPipes; ++pipe)
            allKnown &= ReportedOn(unit, pipe) != nullptr;
    }
    m_sheet.Label(kUnsettledTitle).SetText(GetText(allKnown ? "TXT_SEARCH_UNSETTLEDIDU" : "TXT_SEARCH_NOT_SENT"));

    int cells = 0;
    bool allTold = true;
    for (int n = 1; n <= std::min(g_System.UnitOfIDU, kIndoorUnits); ++n) {
        allTold &= HasIduPower(n);
        if (!IsSettled(n))
            m_sheet.Label(kUnsettled + cells++).SetText(Format("%X", unsigned(CentralAddress(n))));
    }
    m_sheet.Label(kAllSet).SetText(cells == 0 && allTold ? GetText("TXT_SEARCH_ALLSET") : "");
    while (cells < kIndoorUnits)
        m_sheet.Label(kUnsettled + cells++).SetText("");
}

// The page has all pipes of its unit, and what was set yesterday, or by somebody else, stands in no field. Of a unit
// that does not report its pipes nobody knows what it has, until it has got a page.
std::string CHRUSet::TakenOff()
{
    const HRU_RECORD& unit = g_HRUTable[std::size_t(m_shownUnit)];
    std::string lines;
    for (int pipe = 0; pipe < kPipes; ++pipe) {
        std::vector<int> entered;
        for (int place = 0; place < kPlaces; ++place)
            if (m_sheet.Edit(kAddress + kPlaces * pipe + place).IsEnabled())
                entered.push_back(unit.aSetIdu[pipe][place]);
        const auto* const reported = ReportedOn(m_shownUnit, pipe);
        const bool empty = std::ranges::count(entered, 0) == std::ssize(entered);
        const std::string idus = reported                 ? NameMissing(*reported, entered)
                                 : empty && !unit.hasPage ? GetText("TXT_HRU_NOT_REPORTED")
                                                          : "";
        if (!idus.empty())
            lines += "\n" + GetText(kPipeNames[pipe]) + ": " + idus;
    }
    return lines.empty() ? "" : "\n" + m_unit.GetSelString() + lines;
}

void CHRUSet::Save()
{
    if (!MayCommandOutdoorUnit())
        return;
    if (m_shownUnit >= g_System.UnitOfHRU)
        return TellText("TXT_FORCE_NO_HRU");
    if (!TakeEntries())
        return;
    const std::string takenOff = TakenOff();
    if (!takenOff.empty() && Change(m_asked, {m_shownUnit, g_HRUTable[std::size_t(m_shownUnit)], takenOff}))
        return MessageBoxF("%s%s", GetText("TXT_HRU_TAKES_OFF").c_str(), takenOff.c_str());
    m_asked = {};
    g_nHruSetIndex = m_shownUnit;
    g_Parser.Send(kSendMessage, kSendHruUnit);
}
