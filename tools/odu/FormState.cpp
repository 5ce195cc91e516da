#include "tools/odu/FormState.h"

#include "platform/core/Text.h"
#include "proto/ItemCollector.h"
#include "proto/ItemPlace.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"

#include <map>
#include <stdexcept>

namespace
{
constexpr int kNone = FormControl::kNone;

int ReadingOf(const ODU_STATUS& unit, OduReading reading)
{
    const int values[] = {0,
                          unit.nInverter[0],
                          unit.nInverter[1],
                          unit.nFan[0],
                          unit.nFan[1],
                          unit.nMainEev,
                          unit.nSubEev,
                          unit.nSubcoolEev,
                          unit.nFourthEev,
                          unit.nInjectionEev[0],
                          unit.nInjectionEev[1]};
    return values[int(reading)];
}

void PutValue(ControlFrame& frame, const FormRow& row, int value)
{
    const int at = row.place.byte, coded = value / row.coding.divisor;
    const bool highFirst = row.coding.width == ValueCoding::kHighFirst;
    frame.at(at) = std::uint8_t(highFirst ? coded >> 8 : coded);
    if (row.coding.width != ValueCoding::kOneByte)
        frame.at(at + 1) = std::uint8_t(highFirst ? coded : coded >> 8);
}
} // namespace

std::optional<int> ParseEntry(std::string_view text, bool tenths)
{
    const auto digits = [](std::string_view part, std::size_t most) {
        return !part.empty() && part.size() <= most && part.find_first_not_of("0123456789") == part.npos;
    };
    text = Trim(text);
    const std::size_t point = text.find('.');
    const std::string_view whole = text.substr(0, point), rest = point == text.npos ? "0" : text.substr(point + 1);
    if (!digits(whole, 5) || !digits(rest, 1) || (point != text.npos && !tenths))
        return std::nullopt;
    return 10 * ParseInt(whole) + ParseInt(rest);
}

// ---- From the table to the list of controls

struct FormState::Table {
    explicit Table(ControlForm of);
    int Add(FormControl control);
    int Find(std::string_view name) const;
    void AddGroup(int panel, const FormGroup& group, int master);
    void AddRow(int panel, const FormGroup& group, const FormRow& row, std::span<const int> boxes);
    void AddStep(int step);

    ControlForm form;
    std::vector<FormControl> controls; // the units come first
    std::map<std::string, int, std::less<>> numbers;
    std::vector<int> masters;         // by panel
    std::map<int, std::string> texts; // of the edits that do not begin empty
};

FormState::Table::Table(ControlForm of) : form(std::move(of))
{
    for (const std::string& unit : form.units)
        Add({.role = FormControl::kUnit, .name = unit, .caption = unit, .unit = int(controls.size())});
    for (int n = 0; n < int(form.panels.size()); ++n) {
        const FormPanel& panel = form.panels[n];
        masters.push_back(
            panel.master.empty()
                ? masters.front()
                : Add({.role = FormControl::kMaster, .name = panel.master, .caption = panel.master, .panel = n}));
        for (const FormGroup& group : panel.groups)
            AddGroup(n, group, masters.back());
    }
    for (FormControl& control : controls) { // a row may name a box that comes after it
        if (control.row && !control.row->under.empty())
            control.gate = Find(control.row->under);
        if (control.row && !control.row->unless.empty())
            control.unless = Find(control.row->unless);
    }
    for (FormControl& control : controls) {
        if (control.gate != kNone)
            control.use = std::max(control.use, controls[control.gate].use);
    }
    for (int step = 0; step < int(form.steps.size()); ++step)
        AddStep(step);
    if (form.defrost != FormUse::Hidden) {
        for (const char* wish : {kDefrost, kOilReturn})
            Add({.role = FormControl::kWish, .name = wish, .caption = wish, .use = form.defrost});
    }
}

int FormState::Table::Add(FormControl control)
{
    if (numbers.contains(control.name))
        control.name = form.panels.at(control.panel).title + "/" + control.name;
    numbers.emplace(control.name, int(controls.size()));
    controls.push_back(std::move(control));
    return int(controls.size()) - 1;
}

int FormState::Table::Find(std::string_view name) const
{
    const auto found = numbers.find(name);
    if (found == numbers.end())
        throw std::logic_error("The control form has no " + std::string(name));
    return found->second;
}

void FormState::Table::AddGroup(int panel, const FormGroup& group, int master)
{
    FormControl box{.role = FormControl::kGroup,
                    .name = group.caption,
                    .caption = group.caption,
                    .use = group.use,
                    .panel = panel,
                    .group = &group,
                    .gate = master};
    std::vector<int> boxes;
    if (form.groupsByUnit) {
        for (box.unit = 0; box.unit < int(form.columns.size()); ++box.unit) {
            box.name = group.caption + " " + form.columns[box.unit];
            boxes.push_back(Add(box));
        }
    } else {
        boxes.push_back(group.caption.empty() ? master : Add(box));
    }
    for (const FormRow& row : group.rows)
        AddRow(panel, group, row, boxes);
}

void FormState::Table::AddRow(int panel, const FormGroup& group, const FormRow& row, std::span<const int> boxes)
{
    const bool single = row.single || form.columns.empty();
    // What no frame carries would look as if it moved something.
    const bool travels = row.place.byte != kNoByte || row.kind == FormRow::kSpread;
    const FormUse use = travels ? row.use : std::max(row.use, FormUse::Locked);
    const std::string name = group.caption.empty() ? row.caption : group.caption + "/" + row.caption;
    for (int unit = 0; unit < (single ? 1 : int(form.columns.size())); ++unit) {
        Add({.role = FormControl::kCell,
             .name = single ? name : name + " " + form.columns[unit],
             .caption = row.caption,
             .use = unit == 0 ? std::max(use, row.masterUse) : use,
             .unit = single ? kNone : unit,
             .panel = panel,
             .group = &group,
             .row = &row,
             .gate = boxes[form.groupsByUnit ? unit : 0]});
    }
}

void FormState::Table::AddStep(int number)
{
    const AutoStep& step = form.steps[number];
    const int box = Add({.role = FormControl::kStep, .name = step.caption, .caption = step.caption, .step = number});
    const auto field = [&](const std::string& caption, std::string text) {
        const int edit = Add({.role = FormControl::kStepField,
                              .name = step.caption + "/" + caption,
                              .caption = caption,
                              .step = number,
                              .unless = box});
        texts[edit] = std::move(text);
    };
    const bool temperature = step.kind == AutoStep::kTemperature;
    field(step.maxCaption, std::to_string(step.max) + (temperature ? ".0" : ""));
    if (step.kind != AutoStep::kFixedPeriod)
        field(kTimer, std::to_string(step.period));
    if (temperature)
        field(kHzStep, std::to_string(step.step));
}

// ---- The state

FormState::FormState(ControlForm form) : m_table(std::make_shared<Table>(std::move(form)))
{
    m_entries.resize(Controls().size());
    for (const auto& [edit, text] : m_table->texts)
        SetText(edit, text);
}

const ControlForm& FormState::Form() const
{
    return m_table->form;
}

std::span<const FormControl> FormState::Controls() const
{
    return m_table->controls;
}

int FormState::Find(std::string_view name) const
{
    return m_table->Find(name);
}

// A cell for all units counts as chosen with any of them.
bool FormState::Chosen(int unit) const
{
    return Form().units.empty() || (unit == kNone ? !ChosenUnits().empty() : Checked(unit));
}

bool FormState::Enabled(int number) const
{
    const FormControl& control = Controls()[number];
    if (control.use != FormUse::Open || (control.gate != kNone && !Checked(control.gate)) ||
        (control.unless != kNone && Checked(control.unless)))
        return false;
    if (control.step != kNone) {
        return std::ranges::any_of(Form().steps[control.step].cells, [this](const std::string& name) {
            return Controls()[Find(name)].unit <= 0 && Enabled(Find(name));
        });
    }
    return control.panel == kNone || Form().panels[control.panel].allUnits || Chosen(control.unit);
}

void FormState::SetCheck(int control, bool checked)
{
    m_entries[control].checked = checked;
}

void FormState::SetText(int control, std::string_view text)
{
    m_entries[control].text = text;
    m_entries[control].source = Entry::kEntered;
}

void FormState::Advance(int control, int value)
{
    m_entries[control] = {.text = std::to_string(value), .source = Entry::kRead};
}

void FormState::Turn(int control, int direction)
{
    if (m_entries[control].source == Entry::kAwaited) // from where?
        return;
    const FormRow& row = *Controls()[control].row;
    const int value = std::clamp(ParseInt(Text(control)), 0, 99999) + direction * row.spin.step;
    SetText(control, std::to_string(std::clamp(value, row.spin.min, std::min(row.spin.max, row.Limit()))));
}

void FormState::Spread(int from)
{
    for (int n = 0; n < int(Controls().size()); ++n) {
        if (n != from && Controls()[n].group == Controls()[from].group && Controls()[n].IsEdit() && Enabled(n))
            SetText(n, Text(from));
    }
}

bool FormState::IsReported(int control) const
{
    const FormRow* const row = Controls()[control].row;
    return row && row->reading != OduReading::None && GetModelType(Form().type).ShowsOutdoorValues();
}

// The system may have more units than were entered. What those do is not known, and a 0 would shut the valves of a
// compressor that runs.
void FormState::ShowReadings()
{
    for (int n = 0; n < int(Controls().size()); ++n) {
        const FormControl& cell = Controls()[n];
        if (cell.row && cell.row->kind == FormRow::kValue)
            m_entries[n] = {.source = Entry::kRead};
        else if (cell.role != FormControl::kStepField && !Form().heatRecovery)
            m_entries[n] = {}; // the hot gas or the oil return of yesterday
    }
    FollowReadings();
}

// When the link is back, another machine may hang on the cable; and behind a pause or a silence the unit may run
// otherwise.
bool FormState::FollowReadings(const FormState* sent)
{
    bool changed = false;
    for (int n = 0; n < int(Controls().size()); ++n) {
        const Entry before = m_entries[n];
        const bool typed = before.source == Entry::kEntered && (Enabled(n) || !IsReported(n));
        if (typed || (sent && sent->Forces(n)))
            continue;
        const FormControl& cell = Controls()[n];
        const int unit = std::max(cell.unit, 0);
        const bool known = !g_LinkDown && !g_bPlayback && g_bDisplayRunning && unit < std::max(g_System.UnitOfODU, 1) &&
                           IsCurrent(OduId(unit));
        m_entries[n] = {.source = IsReported(n) ? Entry::kAwaited : Entry::kRead}; // else he has to enter it
        if (known && IsReported(n)) {
            const ODU_STATUS& record = g_OduStatus.at(unit * Form().circuits + cell.row->circuit);
            const int reading = ReadingOf(record, cell.row->reading);
            m_entries[n] = reading >= 0 ? Entry{.text = std::to_string(reading), .source = Entry::kRead}
                                        : Entry{.source = Entry::kAwaited};
        }
        changed |= m_entries[n] != before;
    }
    return changed;
}

std::string FormState::AwaitedUnits() const
{
    std::set<int> units;
    for (int n = 0; n < int(Controls().size()); ++n) {
        const FormControl& cell = Controls()[n];
        if (m_entries[n].source == Entry::kAwaited && Forces(n))
            units.insert(std::max(cell.unit, 0));
    }
    std::string names;
    for (const int unit : units)
        AddName(names, kFourUnits[unit]);
    return names;
}

std::string FormState::NameOf(int control) const
{
    const FormControl& cell = Controls()[control];
    const bool ofGroup = Form().heatRecovery || (cell.row->kind == FormRow::kSwitch && cell.group->rows.size() == 1);
    return (ofGroup ? cell.group->caption : cell.caption) + (cell.unit == kNone ? "" : " " + Form().columns[cell.unit]);
}

std::optional<int> FormState::InRange(int control) const
{
    const FormRow& row = *Controls()[control].row;
    const std::optional<int> tenths = ParseEntry(Text(control), row.coding.tenths);
    return tenths && *tenths <= 10 * row.Limit() ? tenths : std::nullopt;
}

// What is not taken over may be anything, for the unit does not look at it. Where the frames serve all units, the
// fields of units that are not there may be empty.
std::vector<int> FormState::WrongValues() const
{
    std::vector<int> wrong;
    for (int n = 0; n < int(Controls().size()); ++n) {
        const FormControl& cell = Controls()[n];
        if (!cell.row || cell.row->kind != FormRow::kValue || m_entries[n].source == Entry::kAwaited || !Forces(n) ||
            !Enabled(cell.gate) || InRange(n))
            continue;
        const int room = cell.row->room;
        const bool absent = room ? room > g_System.UnitOfIDU && g_IduStatus.at(room).presence != IduPresence::There
                                 : Form().units.empty() && cell.unit >= std::max(g_System.UnitOfODU, 1);
        if (!absent || !Text(n).empty())
            wrong.push_back(n);
    }
    return wrong;
}

// The page of a unit that has no such part has no line for it.
bool FormState::IsOff(int control) const
{
    const FormControl& cell = Controls()[control];
    constexpr int kSection = int(Section::OnOff), kLines = 10;
    bool reports = false;
    for (int line = 0; line < 2 * kLines && !cell.row->lamp.empty(); ++line) {
        const int sub = 1 + line / kLines, row = 1 + line % kLines;
        const ITEM_VALUE* const value = g_ItemStore.Find(1, kSection, sub, row, 2 + std::max(cell.unit, 0));
        const bool known = value && value->IsCurrent() && value->Number(0);
        if (g_ItemStore.GetKey(kSection, sub, row, 1) == cell.row->lamp)
            return known && value->Number(0) == 0;
        reports |= known;
    }
    return reports;
}

std::set<std::string> FormState::SwitchedOff(const FormState* before, bool more) const
{
    const int entered = std::max(g_System.UnitOfODU, 1);
    const int units = more && Form().units.empty() ? GetModelType(Form().type).most.odu : entered;
    std::map<std::string, bool> on; // by box and unit; the boxes of a heat-recovery pipe belong together
    for (int n = 0; n < int(Controls().size()); ++n) {
        const FormControl& cell = Controls()[n];
        if (!cell.row)
            continue;
        const bool isSwitch = cell.row->kind == FormRow::kSwitch;
        // A slave may have got its power later, and the second circuit of a package is chosen as one.
        const bool there =
            cell.unit < units || IsSteady(OduId(cell.unit)) || (!Form().units.empty() && Checked(cell.unit));
        const int taken = cell.row->place.byte == kNoByte ? cell.gate : n; // of what no frame carries, its group
        const int room = cell.row->room;
        const bool mayBeRoom = more && room > g_System.UnitOfIDU && room <= GetModelType(Form().type).most.idu &&
                               g_IduStatus.at(room).presence == IduPresence::Unknown;
        if (there && (isSwitch || cell.unit >= entered || mayBeRoom) && Forces(taken) &&
            !(before && before->Forces(taken)))
            on[NameOf(n)] |= Checked(n) || !Text(n).empty() || (isSwitch && IsOff(n));
    }
    std::set<std::string> names;
    for (const auto& [name, any] : on)
        if (!any)
            names.insert(name);
    return names;
}

void FormState::ShowCarried(int control)
{
    const FormRow* const row = Controls()[control].row;
    if (!row || row->kind != FormRow::kValue || !Forces(control) || !InRange(control))
        return;
    FormState carried = *this;
    const int step = row->coding.divisor;
    carried.m_entries[control].text = std::to_string(*InRange(control) / 10 / step * step);
    if (Form().build(carried) == Form().build(*this))
        *this = carried;
}

FormState FormState::Updated(const FormState& sent) const
{
    FormState updated = sent;
    for (int n = 0; n < int(Controls().size()); ++n) {
        if (!Controls()[n].row)
            updated.m_entries[n].checked &= Checked(n);
        else if (sent.Forces(n))
            updated.m_entries[n] = m_entries[n];
    }
    return updated;
}

bool FormState::Forces(int number) const
{
    const FormControl& control = Controls()[number];
    if (control.panel == kNone || control.use != FormUse::Open || !Checked(m_table->masters[control.panel]) ||
        !(Form().panels[control.panel].allUnits || Chosen(control.unit)))
        return false;
    if (control.row)
        return control.row->place.byte != kNoByte && Checked(control.gate);
    return Checked(number) && (!control.group || control.group->place.byte != kNoByte);
}

bool FormState::Differs(const FormState& other, int number) const
{
    const FormControl& c = Controls()[number];
    const bool travels =
        c.role == FormControl::kUnit || (c.panel != kNone && !(c.row && c.row->kind == FormRow::kSpread));
    const Entry &entry = m_entries[number], &was = other.m_entries[number];
    const bool followed = entry.source != Entry::kEntered && was.source != Entry::kEntered && !other.Forces(number);
    return travels && !followed && entry != was;
}

// ---- Frames

std::vector<int> FormState::ChosenUnits() const
{
    std::vector<int> units;
    for (int unit = 0; unit < int(Form().units.size()); ++unit) {
        if (Checked(unit))
            units.push_back(unit);
    }
    return units;
}

bool FormState::AnyMaster() const
{
    return std::ranges::any_of(m_table->masters, [this](int master) { return Checked(master); });
}

int FormState::Whole(std::string_view name) const
{
    return InRange(Find(name)).value_or(0) / 10;
}

std::uint8_t FormState::Byte(std::string_view name) const
{
    return std::uint8_t(Whole(name) / Controls()[Find(name)].row->coding.divisor);
}

int FormState::Tenths(std::string_view name) const
{
    return InRange(Find(name)).value_or(0) % 10;
}

void FormState::Pack(ControlFrame& frame, int panel, int unit) const
{
    for (int n = 0; n < int(Controls().size()); ++n) {
        const FormControl& control = Controls()[n];
        if (control.panel != panel || (control.unit != kNone && control.unit != unit))
            continue;
        const FrameBit place = control.row     ? control.row->place
                               : control.group ? control.group->place
                                               : Form().panels[panel].place;
        if (place.byte < 0)
            continue;
        if (control.IsEdit())
            PutValue(frame, *control.row, InRange(n).value_or(0) / 10);
        else if (Checked(n))
            frame.at(place.byte) |= std::uint8_t(1 << (place.bit + unit * place.next));
    }
}
