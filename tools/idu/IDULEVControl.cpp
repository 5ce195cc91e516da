#include "tools/idu/IDULEVControl.h"

#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "proto/ForcedState.h"
#include "proto/IduOrders.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"
#include "tools/ToolLooks.h"

#include <algorithm>
#include <bitset>
#include <utility>

namespace
{
using W = CIDULEVControl;
using enum EevKind;
using namespace Type;

constexpr int kGroupSize = 8, kGroups = 8;
constexpr int kMostPulses = 2000, kLeastCorrection = -30;

int UnitCount()
{
    return std::clamp(g_System.UnitOfIDU, 0, W::kUnits);
}

bool IsServed(EevKind kind)
{
    const Controller* const controller = g_Parser.CurrentController();
    return controller && controller->Serves(kind);
}

// The groups that hold something of this kind, or still wait for the order before.
std::bitset<kGroups> OpenGroups(EevKind kind)
{
    std::bitset<kGroups> groups;
    for (std::size_t group = 0; group < kGroups; ++group)
        groups[group] = g_IduEevForced[int(kind)][group] ||
                        (EevRequest(kind) && std::ranges::count(g_IduEevOrders[int(kind)].table.aGroupCode, group));
    return groups;
}

IduUnits ForcedUnits(int kind)
{
    IduUnits units;
    for (int group = 0; group < kGroups; ++group)
        units |= IduUnits(g_IduEevForced[kind][group]) << group * kGroupSize;
    return units;
}

// Something of this kind is known to be forced, or may soon be.
bool IsForced(EevKind kind)
{
    return ForcedUnits(int(kind)).any() || (EevRequest(kind) && g_IduEevOrders[int(kind)].urgent);
}

IduUnits SelectedUnits(const IDU_EEV_TABLE& table)
{
    IduUnits units;
    for (std::size_t n = 0; n < units.size(); ++n)
        units[n] = table.aEntry[n].nSelect != 0;
    return units;
}

// What is forced as soon as the order before has gone out.
IduUnits HeldUnits(EevKind kind)
{
    return EevRequest(kind) ? SelectedUnits(g_IduEevOrders[int(kind)].table) : ForcedUnits(int(kind));
}

// Whoever orders a drain pump does not expect that the fan of another room is released, nor the other way round.
IduUnits AlsoReleased(EevKind kind, std::bitset<kGroups> groups)
{
    const EevKind other = InSameFrame(kind);
    if (other == kind)
        return {};
    IduUnits units = HeldUnits(other);
    for (std::size_t n = 0; n < units.size(); ++n)
        units[n] = units[n] && groups[n / kGroupSize];
    return units & ~SelectedUnits(g_IduEevTable);
}

// The table is all that the engineer wants of this kind: units that it does not select are released.
void HandOver(EevKind kind, std::bitset<kGroups> groups, bool pumpOn, bool urgent = true)
{
    groups |= OpenGroups(kind);
    auto& list = g_IduEevTable.aGroupCode;
    list.fill(kEndOfGroups);
    for (std::size_t group = 0, listed = 0; group < kGroups; ++group)
        if (groups[group])
            list[listed++] = std::uint8_t(group);
    if (kind == DrainPump)
        g_DrainPumpOn = pumpOn;
    RaiseEevRequest(kind, urgent);
}

// The system may have more units than were entered.
int LastUnit()
{
    int last = UnitCount();
    for (int n = last + 1; n <= W::kUnits; ++n)
        if (g_IduStatus[n].presence == IduPresence::There)
            last = n;
    return last;
}

std::bitset<kGroups> FirstGroups(int count)
{
    return (1u << std::clamp(count, 1, kGroups)) - 1;
}

std::bitset<kGroups> GroupsOf(int units)
{
    return FirstGroups((units + kGroupSize - 1) / kGroupSize);
}

constexpr struct {
    Rect place;
    const char* title;
} kPanels[] = {
    {{10, 500, 150, 596}, "EEV Ctrl"},
    {{156, 500, 296, 596}, "SC/SH Ctrl"},
    {{302, 500, 482, 596}, "ESP Ctrl"},
    {{488, 500, 670, 596}, "Set all Value"},
};

constexpr int kKindGroup = 1;
// clang-format off
constexpr ZtRow kControls[] = {
    {ZtKind::Check,  W::kKind + int(Original),   Rect::At(22, 532, 0, 0),    &ToolLook::kRadio,       "Original", kKindGroup},
    {ZtKind::Check,  W::kKind + int(Pulse),      Rect::At(22, 562, 0, 0),    &ToolLook::kRadio,       "1pulse", kKindGroup},
    {ZtKind::Check,  W::kKind + int(Correction), Rect::At(168, 532, 0, 0),   &ToolLook::kRadio,       "SC/SH TGT", kKindGroup},
    {ZtKind::Check,  W::kKind + int(FanSpeed),   Rect::At(314, 532, 0, 0),   &ToolLook::kRadio,       "RPM", kKindGroup},
    {ZtKind::Check,  W::kKind + int(DrainPump),  Rect::At(314, 562, 0, 0),   &ToolLook::kRadio,       "Drain Pump with RPM", kKindGroup},
    {ZtKind::Edit,   W::kAllValue,               Rect::At(504, 545, 72, 26), &ToolLook::kField},
    {ZtKind::Button, W::kSetAll,                 Rect::At(588, 544, 0, 0),   &ToolLook::kButton,      "SET"},
    {ZtKind::Button, W::kSelectAll,              Rect::At(10, 610, 0, 0),    &ToolLook::kLightButton, "Select All"},
    {ZtKind::Button, W::kUnselectAll,            Rect::At(118, 610, 0, 0),   &ToolLook::kLightButton, "Unselect All"},
    {ZtKind::Button, W::kExecute,                Rect::At(402, 609, 0, 0),   &ToolLook::kWideButton,  "Execute"},
    {ZtKind::Button, W::kCancel,                 Rect::At(540, 609, 0, 0),   &ToolLook::kWideButton,  "Cancel/Clear"},
};
// clang-format on
} // namespace

CIDULEVControl::Scale CIDULEVControl::ScaleOf(EevKind kind)
{
    constexpr int kSinglePulseTypes[] = {AerisIV,   AerisIV_HR, AerisIV_Plus, AerisS,      Aeris5,
                                         Aeris5_A,  Aeris5_H,   Aeris5_UXC,   Aeris5_HR,   Kesto5,
                                         Kesto5_HR, VantaJorin, VantaJorin_R, SystemBoiler};
    const bool gas = CurrentModel().Has(Feature::Engine);
    if (kind == Correction) // one byte: with a sign, or counted from -31
        return gas ? Scale{-127, 127} : Scale{kLeastCorrection, 224, 1, 31};
    const bool pulses =
        kind == Original ? gas : kind == Pulse && std::ranges::count(kSinglePulseTypes, g_Proto.nModelType);
    return {0, kMostPulses, pulses ? 1 : 10};
}

void CIDULEVControl::OnCreate()
{
    constexpr int kRows = 16, kDigits = 5;
    SetGround({680, 650}, GetText("TXT_PIC_IDULEVCONTROL"), {kMinimise, kClose});
    SetTitle("IDU Control");
    for (int index = 0; index < kUnits; ++index) {
        const int x = 10 + 166 * (index / kRows), y = 44 + 28 * (index % kRows);
        if (index % kRows == 0)
            AddPanel(Rect::At(x, 38, 162, 456));
        Add(ZtKind::Check, kBox + index, Rect::At(x + 7, y + 3, 0, 0), ToolLook::kCheck,
            Format("IDU #%02d", index + 1));
        Add(ZtKind::Edit, kValue + index, Rect::At(x + 86, y, 48, 24), ToolLook::kField);
        Add(ZtKind::Button, kMore + index, Rect::At(x + 135, y, 0, 0), ToolLook::kUp);
        Add(ZtKind::Button, kLess + index, Rect::At(x + 135, y + 12, 0, 0), ToolLook::kDown);
        m_sheet.Edit(kValue + index).LimitText(kDigits);
        m_sheet.Edit(kValue + index).SetDigitsOnly(true, true);
    }
    for (const auto& [place, title] : kPanels) {
        AddPanel(place);
        AddLabel({place.left, place.top, place.right, place.top + 21}, ToolLook::kOwnBand, title);
    }
    AddAll(kControls);
    m_sheet.Edit(kAllValue).LimitText(kDigits);
    m_sheet.Edit(kAllValue).SetDigitsOnly(true, true);
    m_sheet.Check(kKind + int(Original)).SetCheck(true);
    if (g_Proto.nModelType == VantaCDU) {
        m_sheet.Check(kKind + int(Correction)).SetAlign(kAlignLines);
        m_sheet.Check(kKind + int(Correction)).SetText("SC/SH \n보정치");
    }
}

void CIDULEVControl::DropCommands()
{
    for (int kind = 0; kind < kEevKinds; ++kind)
        EevRequest(EevKind(kind)) = 0;
    m_ownTicks = m_toldReleased = false; // by the next time he may have forgotten them
}

std::string CIDULEVControl::LeftForced() const
{
    std::string lines;
    for (int kind = 0; kind < kEevKinds; ++kind)
        if (const std::string units = ListIdus(ForcedUnits(kind) | HeldUnits(EevKind(kind))); !units.empty())
            lines += Format("%s%s: IDU %s", lines.empty() ? "" : "\n", kControls[kind].text, units.c_str());
    return lines;
}

void CIDULEVControl::FollowUnits()
{
    for (int kind = 0; kind < kEevKinds; ++kind)
        m_sheet.Check(kKind + kind).Enable(IsServed(EevKind(kind)));
    for (int index = 0; index < kUnits; ++index)
        m_sheet.Check(kBox + index).SetTextColorAll(index < UnitCount() ? ToolLook::kCheck.text : kDisabledText);
}

void CIDULEVControl::OnCommand(int number)
{
    constexpr int kStep = 10;
    m_ownTicks &= number < kKind || number >= kKind + kEevKinds;
    m_toldReleased &= number == kExecute;
    if (number == kSelectAll || number == kUnselectAll) {
        for (int index = 0; index < UnitCount(); ++index)
            m_sheet.Check(kBox + index).SetCheck(number == kSelectAll);
    } else if (number == kSetAll) {
        for (int index = 0; index < kUnits; ++index)
            if (IsSelected(index))
                m_sheet.Edit(kValue + index).SetText(m_sheet.Edit(kAllValue).GetText());
    } else if (number == kExecute) {
        Execute();
    } else if (number == kCancel) {
        CancelClear();
    } else if (number >= kMore && number < kLess + kUnits) {
        const bool more = number < kLess;
        const int index = number - (more ? kMore : kLess);
        const int value = std::clamp(Typed(index) + (more ? kStep : -kStep), kLeastCorrection, kMostPulses);
        m_sheet.Edit(kValue + index).SetText(std::to_string(value));
    }
    CCommandDialog::OnCommand(number);
}

EevKind CIDULEVControl::Kind()
{
    for (int kind = 0; kind < kEevKinds; ++kind)
        if (m_sheet.Check(kKind + kind).GetCheck())
            return EevKind(kind);
    return Original;
}

int CIDULEVControl::Typed(int index)
{
    return ParseInt(m_sheet.Edit(kValue + index).GetText());
}

bool CIDULEVControl::MaySend()
{
    if (!MayCommandOutdoorUnit())
        return false;
    if (!IsServed(Kind()))
        TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
    return IsServed(Kind());
}

void CIDULEVControl::Execute()
{
    const EevKind kind = Kind();
    if (!MaySend())
        return;
    const Scale scale = ScaleOf(kind);
    std::bitset<kGroups> groups;
    IduUnits wrong;
    bool anyOfSystem = false;
    for (int index = 0; index < kUnits; ++index) {
        // An empty field taken for 0 would shut a valve. What is not ticked may be the value of another kind.
        const bool typed = m_sheet.Edit(kValue + index).GetText().find_first_of("0123456789") != std::string::npos;
        const bool right = typed && Typed(index) >= scale.least && Typed(index) <= scale.most;
        g_IduEevTable.aEntry[index] = {IsSelected(index), (right ? Typed(index) : 0) / scale.divisor + scale.offset};
        if (IsSelected(index)) {
            if (!right && wrong.none())
                m_sheet.Edit(kValue + index).SetFocus();
            wrong[std::size_t(index)] = !right;
            groups.set(std::size_t(index / kGroupSize));
            anyOfSystem |= index < UnitCount();
        }
    }
    if (wrong.any()) {
        MessageBoxF("%s\n%s: %d ... %d", GetText("TXT_ERROR_OVER_RANGE").c_str(), NameIdus(wrong).c_str(), scale.least,
                    scale.most);
        return;
    }
    if (!anyOfSystem) { // releases all of this kind
        groups |= GroupsOf(UnitCount());
        if (InSameFrame(kind) != kind && OpenGroups(kind).any())
            groups &= ~OpenGroups(InSameFrame(kind)); // they hold none of it
    }
    if (const IduUnits released = AlsoReleased(kind, groups | OpenGroups(kind)); released.any()) {
        TellText("TXT_EEV_WOULD_RELEASE", NameIdus(released));
        return;
    }
    // In a new window, and since another kind was chosen, he may not have unticked them to release them.
    const IduUnits released = HeldUnits(kind) & ~SelectedUnits(g_IduEevTable);
    if (released.any() && !m_ownTicks && !std::exchange(m_toldReleased, true)) {
        TellText("TXT_EEV_RELEASES_TOO", NameIdus(released));
        return;
    }
    m_ownTicks = true;
    HandOver(kind, groups, true);
}

// A frame without a selected unit gives its group back to their own control. All kinds that the model has go out, for
// what is forced outlives the program that has forced it; first the chosen one, and those of which it is known.
void CIDULEVControl::CancelClear()
{
    if (!MaySend())
        return;
    for (int index = 0; index < kUnits; ++index) {
        g_IduEevTable.aEntry[index].nSelect = 0;
        m_sheet.Check(kBox + index).SetCheck(false);
    }
    HandOver(Kind(), FirstGroups(LastUnit() / kGroupSize + 1), false);
    for (int n = 0; n < kEevKinds; ++n) {
        const EevKind kind = EevKind(n);
        const bool known = IsForced(kind);
        const bool covered = kind == (Kind() == DrainPump ? FanSpeed : DrainPump); // one frame releases both
        if (kind != Kind() && IsServed(kind) && (known || !covered))
            HandOver(kind, GroupsOf(LastUnit()), false, known);
    }
}
