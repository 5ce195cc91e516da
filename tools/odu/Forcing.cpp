#include "tools/odu/Forcing.h"

#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/ProtoParser.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"
#include "tools/ToolDialog.h"
#include "tools/odu/TemperatureControl.h"

#include <set>
#include <utility>

namespace
{
constexpr int kWatchTimer = 100, kWatchPeriod = 200;
constexpr int kHeating = 2;

// He has confirmed that there are no more units than were entered: when, in ms. It holds until the link is lost, for
// the next system may have more.
std::optional<std::int64_t> s_noMoreUnits;
const ResetWith kReset([] { s_noMoreUnits.reset(); });

void TellRange(const std::string& what, int least, int most)
{
    MessageBoxF("%s\n%s: %d ... %d", GetText("TXT_ERROR_OVER_RANGE").c_str(), what.c_str(), least, most);
}

// The record of a unit that has reported nothing holds zeros, that of a silent one what it reported last: they are no
// temperature to steer a compressor by.
bool IsTemperatureKnown()
{
    return !IsSilent(OduId(0)) && (g_OduStatus[0].nMode != 0 || g_OduStatus[0].fOutdoorAir != 0);
}

void MarkForcedValues(const FormState& state)
{
    g_OduForceMarks = {};
    if (state.Form().units.empty() || !state.Checked(0)) // only the master's are marked
        return;
    for (int n = 0; n < int(state.Controls().size()); ++n) {
        const FormControl& box = state.Controls()[n];
        if (box.role == FormControl::kGroup && box.group->mark.marks && state.Forces(n))
            (g_OduForceMarks.*box.group->mark.marks)[box.group->mark.entry] = 1;
    }
}

// Why it cannot go out: a value is of no use, or nobody knows what a unit does. What is empty would go out as 0.
std::string WhyNot(const FormState& state)
{
    if (const std::vector<int> wrong = state.WrongValues(); !wrong.empty()) {
        std::string names, limit;
        for (const int value : wrong) {
            const std::string last = std::exchange(limit, Format(": 0 ... %d", state.Controls()[value].row->Limit()));
            names += (limit == last ? ", " : last + "\n") + state.NameOf(value);
        }
        return GetText("TXT_ERROR_OVER_RANGE") + names + limit;
    }
    const std::string units = state.AwaitedUnits();
    return units.empty() ? ""
                         : GetText(g_bDisplayRunning ? "TXT_FORCE_NOT_REPORTED" : "TXT_FORCE_PAUSED") + "\n" + units;
}

// Something of the kind that the step raises is forced to run, at whatever unit.
bool Runs(const FormState& state, const AutoStep& step)
{
    std::set<const FormGroup*> raised;
    for (const std::string& name : step.cells)
        raised.insert(state.Controls()[state.Find(name)].group);
    for (int n = 0; n < int(state.Controls().size()); ++n) {
        const FormControl& cell = state.Controls()[n];
        if (cell.IsEdit() && raised.contains(cell.group) && state.Forces(n) && ParseInt(state.Text(n)) != 0)
            return true;
    }
    return false;
}

std::vector<int> GroupBoxes(const FormState& state)
{
    std::vector<int> boxes;
    for (int n = 0; n < int(state.Controls().size()); ++n)
        if (state.Controls()[n].role == FormControl::kGroup)
            boxes.push_back(n);
    return boxes;
}

// The frames for heat-recovery units that have not had both of their turns, and that none of the new ones replaces.
std::vector<ControlFrame> UnsentHruFrames(const SendArea& area, const std::vector<ControlFrame>& newer)
{
    const auto unitOf = [](const ControlFrame& frame) { return frame.at(3); };
    std::vector<ControlFrame> frames;
    for (int slot = std::max(area.rounds - area.count, 0); slot < area.count; ++slot) {
        if (std::ranges::count(newer, unitOf(area.slots[slot].frame), unitOf) == 0)
            frames.push_back(area.slots[slot].frame);
    }
    return frames;
}
} // namespace

Controller* CommandedController()
{
    if (!MayCommandOutdoorUnit())
        return nullptr;
    Controller* const controller = g_Parser.CurrentController();
    if (!controller)
        TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
    return controller;
}

Forcing::Forcing(ControlForm form, ControllerSource source)
    : m_state(std::move(form)), m_source(source), m_steps(m_state.Form().steps.size())
{
}

Forcing::~Forcing()
{
    Stop();
}

int& Forcing::Pending() const
{
    return m_state.Form().heatRecovery ? g_HruControlRequest : g_OduControlPending;
}

SendArea& Forcing::AreaOf(Controller& controller) const
{
    return m_state.Form().heatRecovery ? controller.m_HruCtrl : controller.m_OduCtrl;
}

// The frames of one model must never reach another.
Controller* Forcing::Reach() const
{
    Controller* const controller = m_source();
    if (controller && (!m_state.Form().build || m_state.Form().type != g_Proto.nModelType)) {
        TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
        return nullptr;
    }
    if (controller && m_state.Form().heatRecovery && g_System.UnitOfHRU < 1) {
        TellText("TXT_FORCE_NO_HRU");
        return nullptr;
    }
    return controller;
}

bool Forcing::BeginsByItself() const
{
    if (!m_armed)
        return false;
    for (int control = 0; control < int(m_state.Controls().size()); ++control) {
        if (m_state.Differs(*m_armed, control))
            return false;
    }
    return true;
}

bool Forcing::HeldBack() const
{
    Controller* const controller = g_Parser.CurrentController();
    return controller && controller->HoldsBack(AreaOf(*controller));
}

std::string Forcing::WaitingWish() const
{
    const Controller* const controller = g_Parser.CurrentController();
    if (!controller || m_sent || !HasTimer(kWatchTimer))
        return {};
    return Format("%s%s%s", controller->m_bDefrost ? FormState::kDefrost : "",
                  controller->m_bDefrost && controller->m_bOilReturn ? ", " : "",
                  controller->m_bOilReturn ? FormState::kOilReturn : "");
}

std::string Forcing::LeftForced() const
{
    std::string names;
    for (std::size_t unit = 0; m_state.Form().heatRecovery && unit < m_state.Form().units.size(); ++unit) {
        if ((g_HruForced >> kHruGroups * unit & decltype(g_HruForced)(0xFF)).any())
            AddName(names, m_state.Form().units[unit]);
    }
    return names;
}

void Forcing::Open()
{
    m_state.ShowReadings();
    ForgetQuestions();
}

void Forcing::ForgetQuestions()
{
    m_seen.reset();
    m_told.clear();
    m_asked = false;
}

void Forcing::Click(int box)
{
    if (!m_state.Enabled(box))
        return;
    m_delivered = false;
    m_asked &= m_state.Controls()[box].role >= FormControl::kCell; // with the others it is another order
    m_state.SetCheck(box, !m_state.Checked(box));
    for (int step = 0; step < int(m_steps.size()); ++step) {
        const int stepBox = m_state.Find(m_state.Form().steps[step].caption);
        // A step must not run on behind a box that can no longer be unticked.
        if (!m_state.Checked(stepBox) || !m_state.Enabled(stepBox) || (stepBox == box && !StartStep(step)))
            EndStep(step);
    }
}

// ---- Sending

// It also ends what is being forced, and he may not expect that.
void Forcing::TellRefusal(const std::string& why) const
{
    MessageBoxF("%s%s", why.c_str(), Repeats() ? ("\n" + GetText("TXT_FORCE_STOPPED")).c_str() : "");
}

// An order has all groups of its heat-recovery units. Whoever ticks none wants to release them; but in a new window,
// and behind an order for others, he may not have unticked what they keep.
std::string Forcing::ReleasedGroups() const
{
    const std::vector<int> units = m_state.ChosenUnits(), boxes = GroupBoxes(m_state);
    const auto forces = [this](int box) { return m_state.Forces(box); };
    if (!m_state.Form().heatRecovery || std::ranges::none_of(boxes, forces) ||
        (m_seen && m_seen->ChosenUnits() == units))
        return {};
    std::string released;
    for (const int unit : units)
        for (std::size_t group = 0; group < boxes.size(); ++group)
            if (g_HruForced[kHruGroups * std::size_t(unit) + group] && !forces(boxes[group]))
                released +=
                    "\n" + m_state.Form().units[std::size_t(unit)] + ": " + m_state.Controls()[boxes[group]].name;
    return released;
}

// What the order does that he may not have seen.
std::string Forcing::Question(const std::set<std::string>& off, bool more) const
{
    const std::string entered =
        " " + std::to_string(std::max(m_state.Form().columns.empty() ? g_System.UnitOfIDU : g_System.UnitOfODU, 1));
    std::string names, question;
    for (const std::string& name : off)
        names += m_told.contains(name) ? "" : (names.empty() ? "\n" : ", ") + name;
    for (const auto& [key, what] : {std::pair{"TXT_FORCE_MORE_UNITS", more ? entered : ""},
                                    {"TXT_FORCE_SWITCHES_OFF", names},
                                    {"TXT_EEV_RELEASES_TOO", ReleasedGroups()}})
        if (!what.empty())
            question += (question.empty() ? "" : "\n\n") + GetText(key) + what;
    return question;
}

// The same order, sent again, goes out all the same. What he has taken over before is not held up by the question: who
// unticks a box of it, or enters a 0, wants it to stop at once.
bool Forcing::CheckNew()
{
    if (!IsCurrent(std::exchange(m_checked, NowMs()))) // another machine may be there
        ForgetQuestions();
    std::string why = WhyNot(m_state);
    const bool right = why.empty();
    const FormState* const seen = m_seen ? &*m_seen : nullptr;
    const std::set<std::string> off = m_state.SwitchedOff(seen);
    const bool more = m_state.SwitchedOff(seen, true) != off && !(s_noMoreUnits && IsCurrent(*s_noMoreUnits));
    const bool asked = std::exchange(m_asked, false) && std::ranges::includes(m_named, off);
    if (!asked && right)
        why = Question(off, more);
    if (why.empty()) {
        if (more)
            s_noMoreUnits = NowMs();
        m_told.insert(off.begin(), off.end());
        m_seen = m_state;
        return true;
    }
    m_asked = right;
    m_named = off;
    if (Repeats()) {
        const FormState rest = m_state.Updated(*m_sent);
        if (!WhyNot(rest).empty()) { // nobody knows what he wants of it instead
            TellRefusal(why);
            Stop();
            return false;
        }
        if (!Send(rest, true))
            Stop();
        else if (!m_state.WrongValues().empty()) // the other boxes tell what has not been sent
            why += "\n" + GetText("TXT_FORCE_REST_SENT");
        m_seen = m_sent;
    }
    MessageBoxF("%s", why.c_str());
    return false;
}

// False when nothing goes out.
bool Forcing::Send(const FormState& state, bool anew)
{
    Controller* const controller = Reach();
    if (!controller)
        return false;
    std::vector<ControlFrame> frames = state.Form().build(state);
    if (frames.empty())
        return false;
    SendArea& area = AreaOf(*controller);
    if (state.Form().heatRecovery) {
        if (Pending())
            std::ranges::copy(UnsentHruFrames(area, frames), std::inserter(frames, frames.begin()));
        NoteHruOrder(state);
    }
    area.slots.assign(std::max(area.slots.size(), frames.size()), {});
    area.count = 0;
    for (ControlFrame& frame : frames)
        area.slots[area.count++] = {true, std::move(frame)};
    if (anew) {
        area.rounds = 0;
        // He may try one value after another, and the other units must keep their turns.
        if (!Repeats())
            area.next = 0;
        for (int step = 0; step < int(m_steps.size()); ++step) {
            const AutoStep& raises = state.Form().steps[step];
            if (m_sent && Runs(*m_sent, raises) && !Runs(state, raises)) // he has stopped it
                EndStep(step);
        }
    }
    if (!state.Form().heatRecovery) {
        MarkForcedValues(state);
        g_SpecialCommandPending = 0; // its frames stood in these slots
    }
    Pending() = 1;
    m_sent = state;
    for (int value = 0; anew && value < int(state.Controls().size()); ++value) {
        if (m_state.Text(value) == state.Text(value))
            m_state.ShowCarried(value);
        m_sent->ShowCarried(value);
    }
    Arm(std::nullopt);
    SetTimer(kWatchTimer, kWatchPeriod);
    return true;
}

// An order releases the groups that it does not take over.
void Forcing::NoteHruOrder(const FormState& state)
{
    for (const int unit : state.ChosenUnits()) {
        std::size_t place = kHruGroups * std::size_t(unit);
        for (const int box : GroupBoxes(state)) {
            m_releasing[place] = !state.Forces(box);
            g_HruForced[place] = g_HruForced[place] || state.Forces(box);
            ++place;
        }
    }
}

// An order that is refused ends the forcing, but not a command that is given only once and is still on its way.
void Forcing::Execute()
{
    Watch();
    m_delivered = false;
    const bool once = HasTimer(kWatchTimer) && !Repeats();
    const bool reached = Reach();
    if (reached && !CheckNew())
        return;
    if ((!reached || !Send(m_state, true)) && !once)
        Stop();
}

bool Forcing::WantsDefrost() const
{
    return m_state.Form().defrost == FormUse::Open &&
           (m_state.Checked(FormState::kDefrost) || m_state.Checked(FormState::kOilReturn));
}

void Forcing::ExecuteDefrost()
{
    Controller* const controller = WantsDefrost() ? Reach() : nullptr;
    if (!controller)
        return;
    if (m_sent) // he may not expect that
        TellText("TXT_FORCE_STOPPED");
    Stop();
    controller->m_bDefrost = m_state.Checked(FormState::kDefrost);
    controller->m_bOilReturn = m_state.Checked(FormState::kOilReturn);
    g_DefrostOilRequest = 1;
    SetTimer(kWatchTimer, kWatchPeriod);
}

void Forcing::Stop()
{
    Pending() = 0;
    if (!m_state.Form().heatRecovery) {
        g_DefrostOilRequest = 0;
        g_OduForceMarks = {};
    }
    m_releasing.reset();
    m_sent.reset();
    m_delivered = false;
    KillTimer(kWatchTimer);
    for (int step = 0; step < int(m_steps.size()); ++step)
        EndStep(step);
}

// Others lower the request too: the controller when it is through, the hub when nothing may be sent any more.
void Forcing::Watch()
{
    if (!HasTimer(kWatchTimer) || (!g_bPlayback && (m_sent ? Pending() : g_DefrostOilRequest)))
        return;
    const bool once = !g_bPlayback && !Repeats();
    if (once)
        g_HruForced &= ~m_releasing;
    if (once && !m_sent) { // it must not go out again with the other one
        m_state.SetCheck(m_state.Find(FormState::kDefrost), false);
        m_state.SetCheck(m_state.Find(FormState::kOilReturn), false);
    }
    Stop();
    m_delivered = once;
}

void Forcing::OnTimer(int id)
{
    Watch();
    if (id == kWatchTimer && HasTimer(id))
        return;
    if (HasTimer(id))
        Step(id);
    if (m_onChange)
        m_onChange();
}

// ---- Automatic steps

// For the hub it is a command that waits.
void Forcing::Arm(std::optional<FormState> form)
{
    if (m_armed || form) // else it may be that of another window
        g_OduStepArmed = form.has_value();
    m_armed = std::move(form);
}

// Takes the settings of a step, and shows them as they were taken. False: they are of no use.
bool Forcing::StartStep(int number)
{
    constexpr int kLongestRamp = 99999, kLongestControl = 600;
    const AutoStep& step = m_state.Form().steps[number];
    const auto field = [&](const std::string& caption) { return m_state.Find(step.caption + "/" + caption); };
    const int limit = m_state.Controls()[m_state.Find(step.cells.front())].row->Limit();
    const bool temperature = step.kind == AutoStep::kTemperature;
    RunningStep& running = m_steps[number];

    const int goal = field(step.maxCaption);
    const std::string text(Trim(m_state.Text(goal)));
    if (temperature) {
        const std::optional<int> hertz = ParseEntry(m_state.Text(field(FormState::kHzStep)));
        if (!ParseEntry(text.substr(text.starts_with('-')), true)) {
            TellRange("Target T", -25, 54);
            return false;
        }
        if (!hertz || *hertz > 10 * limit) {
            TellRange("HZ Step", 0, limit);
            return false;
        }
        if (!IsTemperatureKnown()) {
            TellText("TXT_FORCE_NO_TEMPERATURE");
            return false;
        }
        running = {.step = *hertz / 10, .target = SnapTarget(ParseReal(text))};
        m_state.SetText(goal, Format("%.1f", running.target));
    } else {
        const std::optional<int> max = ParseEntry(text);
        if (!max) {
            TellRange(step.caption, 0, limit);
            return false;
        }
        running = {.max = std::min(*max / 10, limit), .step = step.step};
        m_state.SetText(goal, std::to_string(running.max));
    }

    int period = step.period;
    if (step.kind != AutoStep::kFixedPeriod) {
        const int typed = ParseEntry(m_state.Text(field(FormState::kTimer))).value_or(0) / 10;
        const int longest = temperature ? kLongestControl : kLongestRamp;
        period = std::clamp(typed, step.period, longest);
        if (period != typed)
            TellRange("Timer", step.period, longest);
        m_state.SetText(field(FormState::kTimer), std::to_string(period));
    }
    if (m_state.Form().stepIsExe && !m_sent) {
        if (!Reach() || !CheckNew())
            return false;
        Arm(m_state);
    }
    SetTimer(number, 1000 * period);
    return true;
}

void Forcing::EndStep(int number)
{
    KillTimer(number);
    m_state.SetCheck(m_state.Find(m_state.Form().steps[number].caption), false);
    if (std::ranges::none_of(m_state.Form().steps,
                             [this](const AutoStep& step) { return m_state.Checked(step.caption); }))
        Arm(std::nullopt);
}

int Forcing::NextValue(int number, int value) const
{
    const RunningStep& running = m_steps[number];
    if (m_state.Form().steps[number].kind != AutoStep::kTemperature)
        return std::min(value + running.step, running.max);
    const ODU_STATUS& unit = g_OduStatus[0];
    return NextFrequency(value, running.step, running.target, unit.fOutdoorAir, unit.nMode == kHeating);
}

// A step goes on from what the units have got. What has been typed since, be it only half, stays in the window as it is
// until the next EXE.
void Forcing::Step(int number)
{
    const AutoStep& step = m_state.Form().steps[number];
    if (m_sent ? !m_sent->Checked("PC") || !(m_sent->Form().units.empty() || m_sent->Checked("M")) : !BeginsByItself())
        return;
    const bool blind = step.kind == AutoStep::kTemperature && !IsTemperatureKnown();
    const std::string why = blind ? GetText("TXT_FORCE_NO_TEMPERATURE") : m_sent ? "" : WhyNot(m_state);
    if (!why.empty()) {
        TellRefusal(why);
        Stop();
        return;
    }
    FormState next = m_sent.value_or(m_state);
    std::vector<std::string> taken; // over
    for (const std::string& name : step.cells) {
        if (next.Forces(next.Find(name)))
            taken.push_back(name);
    }
    bool ends = Runs(next, step);
    if (ends) // it starts nothing beside that, nor later, when he starts it himself
        std::erase_if(taken, [&next](const std::string& name) { return next.Whole(name) == 0; });
    for (const std::string& name : taken) {
        const int cell = next.Find(name);
        const int value = NextValue(number, next.Whole(name));
        ends &= step.kind != AutoStep::kTemperature && value == m_steps[number].max;
        next.Advance(cell, value);
        if (!m_sent || m_state.Text(cell) == m_sent->Text(cell))
            m_state.Advance(cell, value);
    }
    if (!Send(next, !m_sent))
        Stop();
    else if (ends) // else it would take back what he orders later
        EndStep(number);
}
