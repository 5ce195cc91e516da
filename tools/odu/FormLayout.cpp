#include "tools/odu/FormLayout.h"

#include "common/TextTable.h"
#include "platform/core/Text.h"

namespace
{
constexpr int kNone = FormControl::kNone;
constexpr int kMargin = 8, kPad = 10, kGap = 12;
constexpr int kHeadHeight = 26, kColumnsHeight = 20, kBoxLine = 22, kEditLine = 28, kFootHeight = 42;
constexpr int kBoxCell = 34, kEditWidth = 54, kEditHeight = 22, kEditCell = kEditWidth + 8;
constexpr int kSpinWidth = 16, kButtonWidth = 60;

int WidthOf(std::string_view text, const Font& font = FormLayout::kFont)
{
    return MeasureText(text, font).width;
}

int CheckWidth(std::string_view caption)
{
    return FormLayout::kBox + FormLayout::kBoxGap + WidthOf(caption, FormLayout::kBold);
}

std::string NoteOf(const FormRow& row, FormUse use)
{
    if (use != FormUse::Open || row.kind == FormRow::kSpread)
        return {};
    if (row.place.byte == kNoByte)
        return GetText("TXT_FORCE_NO_EFFECT");
    return row.kind == FormRow::kValue ? Format("0 – %d %s", row.Limit(), row.coding.unit) : row.note;
}

std::string NoteOf(const FormGroup& group)
{
    const bool idle = group.note.empty() && group.place.byte == kNoByte && group.use == FormUse::Open;
    return idle ? GetText("TXT_FORCE_NO_EFFECT") : group.note;
}
} // namespace

// Fills one half from the top down.
class FormLayout::Builder
{
public:
    Builder(FormLayout& layout, const FormState& state, int left, int top)
        : m_layout(layout), m_state(state), m_form(state.Form()), m_left(left), m_right(left), m_y(top)
    {
    }
    void AddUnits();
    void AddPanel(int panel);
    void AddSteps();
    void AddDefrost();
    void Close(int right); // its frames get one width
    int Right() const { return m_right; }
    int Bottom() const { return m_y; }

private:
    struct Columns {
        int groupBoxes = 0, captions = 0, cells = 0, cell = 0, spin = 0, notes = 0;
        int Cell(int unit) const { return cells + unit * cell + (unit > 0 ? spin : 0); }
    };
    template <class Test>
    std::vector<int> ControlsWith(Test test) const
    {
        std::vector<int> found;
        for (int n = 0; n < int(m_state.Controls().size()); ++n) {
            if (m_state.Controls()[n].use != FormUse::Hidden && test(m_state.Controls()[n]))
                found.push_back(n);
        }
        return found;
    }

    void Begin(const std::string& title);
    void End();
    // These stand in the present line and return their right edge.
    int PutCheck(int control, int x, int height);
    int PutLabel(const std::string& text, int x, int height, Label::Style style = Label::kPlain, int control = kNone);
    void PutCell(int control, int x, int width, int height);
    Columns Measure(int panel) const;
    void AddGroup(const FormGroup& group, const Columns& columns);
    void AddRow(const FormRow& row, const Columns& columns);

    FormLayout& m_layout;
    const FormState& m_state;
    const ControlForm& m_form;
    int m_left, m_right, m_y;
    std::vector<Rect> m_frames, m_rules;
};

void FormLayout::Builder::Begin(const std::string& title)
{
    m_frames.push_back({m_left, m_y, m_left, m_y});
    PutLabel(title, m_left + kPad, kHeadHeight, Label::kHead);
}

void FormLayout::Builder::End()
{
    m_frames.back().bottom = m_y += 2;
    m_y += kMargin;
}

void FormLayout::Builder::Close(int right)
{
    for (const Rect frame : m_frames) {
        m_layout.frames.push_back({frame.left, frame.top, right, frame.bottom});
        m_layout.heads.push_back({frame.left, frame.top, right, frame.top + kHeadHeight});
    }
    for (const Rect rule : m_rules)
        m_layout.rules.push_back({rule.left, rule.top, right - kPad, rule.bottom});
}

int FormLayout::Builder::PutLabel(const std::string& text, int x, int height, Label::Style style, int control)
{
    const Rect place = Rect::At(x, m_y, WidthOf(text, style == Label::kHead ? kBold : kFont), height);
    m_layout.labels.push_back({place, text, style, control});
    m_right = std::max(m_right, place.right + kPad);
    return place.right;
}

int FormLayout::Builder::PutCheck(int control, int x, int height)
{
    const Rect place = Rect::At(x, m_y + (height - kBox) / 2, CheckWidth(m_state.Controls()[control].caption), kBox);
    m_layout.places[control] = {place, {x - 4, m_y + 1, place.right + 4, m_y + height}, {}, true};
    m_right = std::max(m_right, place.right + kPad);
    return place.right;
}

void FormLayout::Builder::PutCell(int control, int x, int width, int height)
{
    const Size size = m_state.Controls()[control].IsEdit() ? Size{kEditWidth, kEditHeight} : Size{kBox, kBox};
    m_layout.places[control] = {Rect::At({x + (width - size.width) / 2, m_y + (height + 1 - size.height) / 2}, size),
                                {x + 1, m_y + 1, x + width - 1, m_y + height}};
    m_right = std::max(m_right, x + width + kPad);
}

// Up to eight stand beside the title.
void FormLayout::Builder::AddUnits()
{
    constexpr int kPerLine = 8;
    const int count = int(m_form.units.size());
    if (count == 0)
        return;
    const std::string title = "Control Unit";
    Begin(title);
    const int first = m_left + kPad + WidthOf(title, kBold) + 2 * kGap;
    const int width = CheckWidth(m_form.units.back()) + kGap;
    for (int unit = 0; unit < count; ++unit) {
        PutCheck(unit, first + unit % kPerLine * width, kHeadHeight);
        if (unit % kPerLine == kPerLine - 1 || unit == count - 1)
            m_y += kHeadHeight;
    }
    End();
}

FormLayout::Builder::Columns FormLayout::Builder::Measure(int panel) const
{
    int group = 0, caption = 0;
    Columns columns{.cell = kBoxCell};
    for (const int n : ControlsWith([panel](const FormControl& c) { return c.panel == panel && c.group; })) {
        const FormControl& control = m_state.Controls()[n];
        if (control.row)
            caption = std::max(caption, WidthOf(control.caption) + kGap);
        else
            group = std::max(
                group, (m_form.groupsByUnit ? WidthOf(control.caption, kBold) : CheckWidth(control.caption)) + kGap);
        if (control.IsEdit()) {
            columns.cell = kEditCell;
            columns.spin = kSpinWidth;
        }
    }
    const int units = int(m_form.columns.size());
    columns.groupBoxes = m_left + kPad + group;
    columns.captions = columns.groupBoxes + (m_form.groupsByUnit ? units * kBoxCell + kGap : 0);
    columns.cells = columns.captions + caption;
    columns.notes = columns.Cell(std::max(units, 1)) + kGap / 2;
    return columns;
}

void FormLayout::Builder::AddPanel(int number)
{
    const FormPanel& panel = m_form.panels[number];
    Begin(panel.title);
    for (const int n : ControlsWith([number](const FormControl& c) { return c.panel == number && !c.group; }))
        PutCheck(n, m_layout.labels.back().place.right + 2 * kGap, kHeadHeight);
    m_y += kHeadHeight;

    const Columns columns = Measure(number);
    if (!panel.groups.empty() && !m_form.columns.empty()) {
        for (int unit = 0; unit < int(m_form.columns.size()); ++unit) {
            const auto head = [&](int x, int width) {
                m_layout.labels.push_back(
                    {Rect::At(x, m_y, width, kColumnsHeight), m_form.columns[unit], Label::kColumn});
            };
            head(columns.Cell(unit), columns.cell);
            if (m_form.groupsByUnit)
                head(columns.groupBoxes + unit * kBoxCell, kBoxCell);
        }
        m_y += kColumnsHeight;
    }
    for (const FormGroup& group : panel.groups) {
        if (group.use != FormUse::Hidden)
            AddGroup(group, columns);
    }
    End();
}

void FormLayout::Builder::AddGroup(const FormGroup& group, const Columns& columns)
{
    if (m_y > m_frames.back().top + kHeadHeight)
        m_rules.push_back(Rect::At(m_left + kPad, m_y, 0, 1));
    const int height = !group.rows.empty() && group.rows.front().kind != FormRow::kSwitch ? kEditLine : kBoxLine;
    if (m_form.groupsByUnit)
        PutLabel(group.caption, m_left + kPad, height, Label::kHead);
    for (const int box : ControlsWith([&](const FormControl& c) { return c.group == &group && !c.row; })) {
        if (m_form.groupsByUnit)
            PutCell(box, columns.groupBoxes + m_state.Controls()[box].unit * kBoxCell, kBoxCell, height);
        else
            PutCheck(box, m_left + kPad, height);
    }
    for (const FormRow& row : group.rows)
        AddRow(row, columns);
    if (group.rows.empty()) {
        PutLabel(NoteOf(group), columns.captions, height, Label::kNote);
        m_y += height;
    }
}

void FormLayout::Builder::AddRow(const FormRow& row, const Columns& columns)
{
    const int height = row.kind == FormRow::kSwitch ? kBoxLine : kEditLine;
    const std::vector<int> cells = ControlsWith([&](const FormControl& c) { return c.row == &row; });
    PutLabel(row.caption, columns.captions, height, Label::kPlain, cells.back());
    for (int unit = 0; unit < int(cells.size()); ++unit)
        PutCell(cells[unit], columns.Cell(unit), columns.cell, height);

    Place& first = m_layout.places[cells.front()];
    if (row.kind == FormRow::kSpread) {
        first.button = Rect::At(columns.notes, first.control.top - 2, kButtonWidth, kEditHeight + 4);
        m_right = std::max(m_right, first.button.right + kPad);
    } else if (row.spin.step > 0) {
        first.button = Rect::At(first.control.right - 1, first.control.top, kSpinWidth + 1, kEditHeight);
        first.ground.right += kSpinWidth;
    }
    const bool allUnits = row.single && row.kind == FormRow::kSwitch && row.place.byte != kNoByte && row.note.empty();
    const FormUse use = m_state.Controls()[cells.back()].use;
    PutLabel(allUnits && use == FormUse::Open ? GetText("TXT_FORCE_CHOSEN_UNITS") : NoteOf(row, use),
             row.single ? columns.Cell(1) + kGap / 2 : columns.notes, height, Label::kNote);
    m_y += height;
}

void FormLayout::Builder::AddSteps()
{
    if (m_form.steps.empty())
        return;
    Begin("Auto Control");
    m_y += kHeadHeight + 2;
    int boxes = 0, captions = 0;
    for (const AutoStep& step : m_form.steps) {
        boxes = std::max(boxes, CheckWidth(step.caption));
        captions = std::max(captions, WidthOf(step.maxCaption));
    }
    for (int step = 0; step < int(m_form.steps.size()); ++step) {
        const std::vector<int> controls = ControlsWith([step](const FormControl& c) { return c.step == step; });
        PutCheck(controls.front(), m_left + kPad, kEditLine);
        int x = m_left + kPad + boxes + kGap;
        for (std::size_t n = 1; n < controls.size(); ++n) {
            const int right = PutLabel(m_state.Controls()[controls[n]].caption, x, kEditLine);
            x = n == 1 ? x + captions : right;
            PutCell(controls[n], x, kEditCell, kEditLine);
            x += kEditCell;
            if (m_state.Controls()[controls[n]].caption == FormState::kTimer)
                x = PutLabel("s", x, kEditLine, Label::kNote) + kGap / 2;
            x += kGap / 2;
        }
        m_y += kEditLine;
    }
    End();
}

void FormLayout::Builder::AddDefrost()
{
    constexpr int kHeight = 34;
    if (m_form.defrost == FormUse::Hidden)
        return;
    Begin(GetText("TXT_FORCE_ONCE"));
    m_y += kHeadHeight + 2;
    int x = m_left + kPad;
    for (const int wish : ControlsWith([](const FormControl& c) { return c.role == FormControl::kWish; }))
        x = PutCheck(wish, x, kHeight) + 2 * kGap;
    m_layout.defrostButton = {x, m_y + 4};
    m_y += kHeight;
    End();
}

FormLayout::FormLayout(const FormState& state, int top) : places(state.Controls().size())
{
    const ControlForm& form = state.Form();
    const auto addPanels = [&form](Builder& half, bool right) {
        for (int panel = 0; panel < int(form.panels.size()); ++panel) {
            if (form.panels[panel].right == right)
                half.AddPanel(panel);
        }
    };
    Builder units(*this, state, kMargin, top + kMargin);
    units.AddUnits();
    Builder left(*this, state, kMargin, units.Bottom());
    addPanels(left, false);
    left.AddSteps();
    left.AddDefrost();
    Builder right(*this, state, left.Right() + kMargin, units.Bottom());
    addPanels(right, true);

    const int edge = std::max(units.Right(), right.Right());
    units.Close(edge);
    left.Close(left.Right());
    right.Close(edge);
    const int bottom = std::max(left.Bottom(), right.Bottom());
    foot = {kMargin, bottom, edge, bottom + kFootHeight - kMargin};
    size = {edge + kMargin, bottom + kFootHeight};
}
