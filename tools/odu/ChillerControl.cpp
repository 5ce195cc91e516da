#include "tools/odu/ChillerControl.h"

#include "common/TextTable.h"
#include "controllers/families/ModbusController.h"
#include "platform/core/Text.h"
#include "proto/ForcedState.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"
#include "tools/ToolLooks.h"

#include <algorithm>
#include <utility>

namespace
{
constexpr int kPlacesOfGroup = 10;
constexpr int kMostTarget = 100, kSpinStep = 2;

constexpr int kMargin = 12, kLine = 30, kGroupWidth = 340, kNarrowest = 470, kButtonWidth = 130, kButtonHeight = 28;
constexpr ZtLook kTargetLook{.font = {Face::Sans, 10, 700},
                             .text = kBlack,
                             .textDisabled = kDisabledText,
                             .ground = Look::kValue,
                             .insets = {2, 2, 4, 2},
                             .align = kAlignRight,
                             .border = 1,
                             .borderColour = Look::kEdge};
constexpr ZtLook kReadingLook{.font = {Face::Sans, 11, 700}, .text = kBlack};
constexpr ZtLook kHeadLook{.font = {Face::Sans, 9, 700},
                           .text = kWhite,
                           .ground = Look::kButton,
                           .insets = {10, 0, 0, 0},
                           .align = kAlignMiddle};

CoilSteps* Steps()
{
    auto* const controller = dynamic_cast<ModbusController*>(g_Parser.CurrentController());
    return controller ? &controller->Steps() : nullptr;
}
} // namespace

bool CODUControlTurboChiller::ReportsPosition(int group) const
{
    // With one compressor the registers of the second hold other things.
    return group == 0 || g_Proto.nModelType == Type::Turbo2C;
}

bool CODUControlABSChiller::ReportsPosition(int) const
{
    return CurrentModel().protocol.kind == ProtocolKind::ABSChiller;
}

// ---- The controls

void CChillerControl::OnCreate()
{
    const int groups = int(m_groups.size()), rows = int(m_groups[0].actuators.size());
    const int width = std::max(kNarrowest, groups * (kGroupWidth + kMargin) + kMargin);
    const int top = kTop + kMargin + kLine + kMargin, foot = top + (rows + 2) * kLine + 4 + kMargin;
    CreateFrame(GetText("TXT_MENU7_3_ODUCTRL"), {width, foot + kButtonHeight + kMargin});

    AddPanel({kMargin, kTop + kMargin, width - kMargin, top - kMargin});
    AddLabel(Rect::At(kMargin + 10, kTop + kMargin + 5, 100, 20), ToolLook::kLeftCaption, "Control Unit");
    Add(ZtKind::Check, kMaster, Rect::At(kMargin + 110, kTop + kMargin + 7, 0, 0), ToolLook::kCheck, "M");

    const int pitch = (width - kMargin) / groups;
    for (int group = 0; group < groups; ++group)
        AddGroup(group, {kMargin + group * pitch, top, (group + 1) * pitch, foot - kMargin});

    const int exe = width - kMargin - kButtonWidth;
    Add(ZtKind::Button, kHelp, Rect::At(kMargin, foot, 0, 0), ToolLook::kButton, "Help");
    Add(ZtKind::Button, kClear, Rect::At(exe - kMargin - kButtonWidth, foot, 0, 0), ToolLook::kWideButton,
        "CLEAR (Auto)");
    Add(ZtKind::Button, kExe, Rect::At(exe, foot, 0, 0), ToolLook::kWideButton, "EXE (Manual)");
    Refresh();
}

void CChillerControl::AddGroup(int group, Rect place)
{
    const int left = place.left + 10, target = place.right - 170, reading = place.right - 76;
    int y = place.top + kLine;
    AddPanel(place);
    AddLabel({place.left, place.top, place.right, y - 4}, kHeadLook, m_groups[std::size_t(group)].caption);
    Add(ZtKind::Check, kPc + group, Rect::At(left, y + 7, 0, 0), ToolLook::kCheck, "PC");
    AddLabel(Rect::At(target, y + 5, 60, 20), ToolLook::kCaption, "TXT_COIL_TARGET");
    AddLabel(Rect::At(reading, y + 5, 66, 20), ToolLook::kCaption, "TXT_COIL_NOW");
    int at = group * kPlacesOfGroup;
    for (const CoilActuator& actuator : m_groups[std::size_t(group)].actuators) {
        y += kLine;
        Add(ZtKind::Check, kChoice + at, Rect::At(left + 20, y + 7, 0, 0), ToolLook::kCheck, actuator.name);
        if (actuator.IsPump()) {
            Add(ZtKind::Check, kTarget + at, Rect::At(target, y + 7, 0, 0), ToolLook::kCheck, "TXT_COIL_ON");
        } else {
            Add(ZtKind::Edit, kTarget + at, Rect::At(target, y + 3, 60, 24), kTargetLook);
            m_spins.emplace_back().CreateWindow(WindowKind::Child, this, Rect::At(target + 61, y + 3, 18, 24),
                                                kSpin + at);
            Add(ZtKind::Label, kReading + at, Rect::At(reading, y + 3, 66, 24), kReadingLook);
        }
        ++at;
    }
}

void CChillerControl::HelpSheet::OnCreate()
{
    constexpr int kWidth = 616, kTextLine = 24;
    constexpr ZtLook kTextLook{.font = {Face::Sans, 10, 400}, .text = Look::kText, .align = kAlignMiddle};
    const std::vector<std::string_view> lines = Split(GetText("TXT_COIL_HELP"), '\n');
    int y = kTitleHeight + kMargin;
    SetGround(Size{kWidth, y + int(lines.size()) * kTextLine + kMargin}, GetText("TXT_PIC_HELP"), {.minimise = 0});
    SetBkColor(Look::kPage);
    for (const std::string_view line : lines) {
        AddLabel({2 * kMargin, y, kWidth - kMargin, y + kTextLine}, kTextLook, line);
        y += kTextLine;
    }
}

const CoilActuator& CChillerControl::ActuatorAt(int place) const
{
    return m_groups[std::size_t(place / kPlacesOfGroup)].actuators[std::size_t(place % kPlacesOfGroup)];
}

std::vector<int> CChillerControl::Places() const
{
    std::vector<int> places;
    for (std::size_t group = 0; group < m_groups.size(); ++group)
        for (std::size_t row = 0; row < m_groups[group].actuators.size(); ++row)
            places.push_back(int(group * kPlacesOfGroup + row));
    return places;
}

// ---- What the engineer does

void CChillerControl::OnCommand(int number)
{
    if (number == kExe || number == kClear)
        Give(number == kExe);
    else if (number == kHelp)
        m_help.Toggle(this);
    else
        CBandDialog::OnCommand(number);
    if (number >= kChoice && number < kTarget)
        m_toldOff = false;
    // Each choice begins without a target: a 0, or that of yesterday, would move what he only wants to hold.
    if (number >= kChoice && number < kTarget && !ActuatorAt(number - kChoice).IsPump())
        m_sheet.Edit(number - kChoice + kTarget).SetText("");
    Refresh();
}

Param CChillerControl::OnMessage(int message, Param a, Param b)
{
    if (message != SpinButton::kTurned)
        return CBandDialog::OnMessage(message, a, b);
    CZtEdit& edit = m_sheet.Edit(int(a) - kSpin + kTarget);
    const std::string from =
        edit.GetText().empty() ? m_sheet.Label(int(a) - kSpin + kReading).GetText() : edit.GetText();
    const int before = std::clamp(ParseInt(from), 0, kMostTarget);
    if (from != "-") // nobody knows where it stands
        edit.SetText(std::to_string(std::clamp(before + int(b) * kSpinStep, 0, kMostTarget)));
    return 0;
}

void CChillerControl::OnShow(bool shown)
{
    CBandDialog::OnShow(shown);
    m_toldOff = false;
    if (shown)
        Refresh();
    else
        m_help.Show(false);
}

// Boxes keep their ticks while they are disabled, and then do not count.
std::optional<int> CChillerControl::Chosen()
{
    for (const int place : Places())
        if (Checked(kMaster) && Checked(kPc + place / kPlacesOfGroup) && Checked(kChoice + place))
            return place;
    return std::nullopt;
}

std::optional<int> CChillerControl::Target(int place)
{
    if (ActuatorAt(place).IsPump())
        return Checked(kTarget + place);
    const std::string text(Trim(m_sheet.Edit(kTarget + place).GetText()));
    // An empty field taken for 0 would shut a vane.
    if (text.empty() || text.size() > 3 || text.find_first_not_of("0123456789") != text.npos)
        return std::nullopt;
    const int target = ParseInt(text);
    return target <= kMostTarget ? std::optional(target) : std::nullopt;
}

void CChillerControl::Give(bool manual)
{
    if (!MayCommandOutdoorUnit())
        return;
    const std::optional<int> place = Chosen();
    const char* refusal = nullptr;
    if (!Steps())
        refusal = "TXT_NOT_SUPPORTED_FUCTION_ERR";
    else if (!place)
        refusal = "TXT_COIL_CHOOSE";
    else if (manual && !ActuatorAt(*place).IsPump() && !ReportsPosition(*place / kPlacesOfGroup))
        refusal = "TXT_COIL_NO_POSITION";
    else if (manual && !Target(*place)) // giving back needs none
        refusal = "TXT_ERROR_OVER_RANGE";
    if (!refusal) {
        const CoilActuator& actuator = ActuatorAt(*place);
        const int target = manual ? *Target(*place) : 0;
        // He may only have forgotten its box. Whoever unticks it later wants it off at once.
        const bool asks =
            manual && actuator.IsPump() && !target && !std::ranges::count(g_ManualActuators, actuator.name);
        if (asks && !std::exchange(m_toldOff, true)) {
            TellText("TXT_FORCE_SWITCHES_OFF", GetText(actuator.name));
            return;
        }
        m_toldOff &= manual; // what is given back may run again when he takes it over the next time
        Steps()->Start({&actuator, manual, target});
        return;
    }
    TellText(refusal);
    if (Steps())
        Steps()->BreakOffExe(); // he wants something else
}

std::string CChillerControl::LeftForced() const
{
    std::string names;
    for (const std::string& key : g_ManualActuators)
        AddName(names, GetText(key));
    return names;
}

void CChillerControl::StopSending()
{
    if (std::exchange(g_OduControlPending, 0))
        TellCutShort();
}

// ---- Showing the state

// One group and one of its actuators at a time: a tick disables the others.
void CChillerControl::Refresh()
{
    const std::optional<int> chosen = Chosen();
    const bool hasValues = Steps() && g_Parser.CurrentController()->HasValues() && !g_LinkDown && g_bDisplayRunning;
    for (const int place : Places()) {
        const int group = place / kPlacesOfGroup;
        const bool open = Checked(kMaster) && !Checked(kPc + 1 - group);
        m_sheet.Check(kPc + group).Enable(open);
        m_sheet.Check(kChoice + place).Enable(open && Checked(kPc + group) && chosen.value_or(place) == place);

        const CoilActuator& actuator = ActuatorAt(place);
        const bool reported = ReportsPosition(group);
        const bool wrong = !Target(place) && !m_sheet.Edit(kTarget + place).GetText().empty();
        const bool editable = (chosen == place && (reported || actuator.IsPump())) || wrong;
        m_sheet.Any(kTarget + place)->Enable(editable);
        if (actuator.IsPump())
            continue;
        Child(kSpin + place)->Enable(editable);
        CZtEdit& edit = m_sheet.Edit(kTarget + place);
        edit.SetBkColor(editable ? Look::kValue : Look::kPage);
        edit.SetBorder(1, wrong ? Look::kAlert : editable ? Look::kEdge : Look::kLine);
        m_sheet.Label(kReading + place)
            .SetText(reported && hasValues ? std::to_string(g_ChillerActuators[std::size_t(actuator.reading)]) : "-");
    }
    ShowOrder();
}

void CChillerControl::ShowOrder()
{
    using enum CoilSteps::State;
    // clang-format off
    constexpr struct {
        CoilSteps::State state;
        const char *word, *manual, *automatic;
    } kBands[] = {
        {Running,     "TXT_COIL_RUNNING", "TXT_COIL_RUNNING_HOW",  "TXT_COIL_RUNNING_HOW"},
        {Done,        "TXT_COIL_DONE",    "TXT_COIL_STAYS_MANUAL", "TXT_COIL_GIVEN_BACK"},
        {Stuck,       "TXT_COIL_STOPPED", "TXT_COIL_STUCK",        "TXT_COIL_STUCK"},
        {Unconfirmed, "TXT_COIL_STOPPED", "TXT_COIL_UNCONFIRMED",  "TXT_COIL_UNCONFIRMED"},
        {StillManual, "TXT_COIL_STOPPED", "TXT_COIL_STILL_MANUAL", "TXT_COIL_STILL_MANUAL"},
        {Blind,       "TXT_COIL_STOPPED", "TXT_COIL_BLIND",        "TXT_COIL_BLIND"},
        {Idle,        "TXT_COIL_STOPPED", "TXT_COIL_BROKEN_OFF",   "TXT_COIL_BROKEN_OFF"},
    };
    // clang-format on
    const CoilSteps* const steps = Steps();
    if (!steps || !steps->Order().actuator) {
        if (const std::string left = LeftForced(); !left.empty()) // since before a refresh or a playback
            SetBand(false, GetText("TXT_FORCE_ON"), left + ". " + GetText("TXT_COIL_STAYS_MANUAL"));
        else
            SetBand(false, GetText("TXT_COIL_READY"), GetText("TXT_COIL_CHOOSE"));
        return;
    }
    const CoilOrder& order = steps->Order();
    for (const auto& band : kBands) {
        const char* const how = steps->MoreFollow() ? "TXT_COIL_FOLLOWS" : order.manual ? band.manual : band.automatic;
        if (band.state == steps->Now())
            SetBand(band.state == Running, GetText(band.word), order.Describe() + " " + GetText(how));
    }
}
