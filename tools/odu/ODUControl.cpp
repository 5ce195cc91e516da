#include "tools/odu/ODUControl.h"

#include "common/TextTable.h"
#include "proto/CommandState.h"
#include "proto/LinkState.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"
#include "tools/ToolLooks.h"

namespace
{
constexpr Colour kForcedGround = 0xF9B9DE, kUnsentGround = 0xFFD98A;

constexpr ZtLook kBoxLook{.picture = IDB_COMCHK_CHECK,
                          .faces = 2,
                          .font = FormLayout::kBold,
                          .text = Look::kText,
                          .insets = {FormLayout::kBoxGap, 0, 0, 0},
                          .align = kAlignLeft | kAlignMiddle};
constexpr ZtLook kValueLook{.font = {Face::Sans, 10, 700},
                            .text = kBlack,
                            .textDisabled = kDisabledText,
                            .ground = Look::kValue,
                            .insets = {2, 2, 2, 2},
                            .align = kAlignRight,
                            .border = 1,
                            .borderColour = Look::kEdge};
constexpr ZtLook kSmallButtonLook = ButtonLook(IDB_DIALOG_UNIT_CONVERSION_BT, 3);
constexpr int kExeWidth = 130, kLongestEntry = 5;

void Append(std::string& list, const char* separator, const std::string& item)
{
    list += (list.empty() ? "" : separator) + item;
}

// Those that start as forced when their breaker comes on. Where none was entered nobody ever answers: a frame for all
// units has four places, and the second circuit of a package is chosen as S1.
std::string SilentUnits(const FormState& sent, bool all)
{
    std::string silent;
    const std::vector<int> chosen = sent.ChosenUnits();
    for (int unit = 0; unit < std::min(g_System.UnitOfODU, int(kFourUnits.size())); ++unit)
        if (IsSilent(OduId(unit)) && (all || std::ranges::count(chosen, unit)))
            Append(silent, ", ", kFourUnits[unit]);
    return silent;
}

// "M, S1: INV, FAN, 4way". Relays that share one frame are named apart, for they act on every unit.
std::string DescribeForced(const FormState& sent)
{
    const ControlForm& form = sent.Form();
    std::string units, what[2], masters[2];
    for (const int unit : sent.ChosenUnits())
        Append(units, ", ", form.units[unit]);
    for (int n = 0; n < int(sent.Controls().size()); ++n) {
        const FormControl& control = sent.Controls()[n];
        if (control.row || !sent.Forces(n))
            continue;
        const FormPanel& panel = form.panels[control.panel];
        if (control.group || panel.groups.empty())
            Append(what[panel.allUnits], ", ", form.groupsByUnit ? control.name : control.caption);
        else
            masters[panel.allUnits] = control.caption;
    }
    std::string text;
    for (const bool all : {false, true}) {
        const std::string& list = what[all].empty() ? masters[all] : what[all];
        const std::string& whom = all ? GetText("TXT_FORCE_ALL_UNITS") : units;
        if (!list.empty())
            Append(text, "; ", whom.empty() ? list : whom + ": " + list);
    }
    const bool all = form.units.empty() || !what[true].empty() || !masters[true].empty();
    const std::string silent = form.heatRecovery ? "" : SilentUnits(sent, all);
    return silent.empty() ? text : GetText("TXT_FORCE_SILENT") + " " + silent + ". " + text;
}
} // namespace

CODUControl::CODUControl(ControlForm form, ControllerSource source)
    : m_forcing(std::move(form), source), m_layout(m_forcing.State(), kTop)
{
    m_forcing.m_onChange = [this] { Refresh(); };
}

void CODUControl::OnCreate()
{
    const ControlForm& form = State().Form();
    const std::string title = GetText(form.heatRecovery ? "TXT_MENU7_HRUCTRL" : "TXT_MENU7_3_ODUCTRL");
    CreateFrame(form.family.empty() || form.heatRecovery ? title : title + "  –  " + form.family, m_layout.size);

    std::vector<ZtRow> rows;
    for (int n = 0; n < int(State().Controls().size()); ++n) {
        const FormControl& control = State().Controls()[n];
        const FormLayout::Place& place = m_layout.places[n];
        if (control.use == FormUse::Hidden)
            continue;
        rows.push_back({control.IsEdit() ? ZtKind::Edit : ZtKind::Check, kFirstControl + n, place.control,
                        control.IsEdit() ? &kValueLook : &kBoxLook, place.captioned ? control.caption.c_str() : ""});
        if (place.button.Empty())
            continue;
        if (control.row->kind == FormRow::kSpread)
            rows.push_back({ZtKind::Button, kFirstButton + n, place.button, &kSmallButtonLook, "SET"});
        else
            m_spins.emplace_back().CreateWindow(WindowKind::Child, this, place.button, kFirstButton + n);
    }
    const Rect foot = m_layout.foot;
    if (form.defrost != FormUse::Hidden)
        rows.push_back({ZtKind::Button, kDefrostExe, Rect::At(m_layout.defrostButton, {}), &kSmallButtonLook, "EXE"});
    if (form.help)
        rows.push_back({ZtKind::Button, kHelp, Rect::At(foot.left, foot.top + 5, 0, 0), &kSmallButtonLook, "Help"});
    rows.push_back(
        {ZtKind::Button, kExe, Rect::At(foot.right - kExeWidth, foot.top + 4, 0, 0), &ToolLook::kWideButton, "EXE"});
    m_sheet.Create(*this, rows);
    for (const ZtRow& row : rows) {
        if (row.kind != ZtKind::Edit)
            continue;
        const FormRow* const value = State().Controls()[row.number - kFirstControl].row;
        m_sheet.Edit(row.number).LimitText(kLongestEntry);
        m_sheet.Edit(row.number).SetDigitsOnly(form.digitsOnly && value && !value->coding.tenths);
    }
    m_help.picture = form.help;
    Refresh();
}

void CODUControl::OnShow(bool shown)
{
    CBandDialog::OnShow(shown);
    if (!shown) {
        m_help.Show(false);
        return;
    }
    const Point corner = State().Form().corner;
    const Size screen = ScreenSize();
    Move({std::max(0, std::min(corner.x, screen.width - m_layout.size.width)),
          std::max(0, std::min(corner.y, screen.height - m_layout.size.height))});
    m_forcing.Open();
    Refresh();
}

void CODUControl::OnWatch()
{
    ShowBand();
    const std::optional<FormState>& sent = m_forcing.Sent();
    if (m_forcing.State().FollowReadings(sent ? &*sent : nullptr))
        Refresh();
}

void CODUControl::TellForcingEnds() const
{
    const bool forces = m_forcing.Sent() || m_forcing.BeginsByItself();
    if (forces && !State().Form().heatRecovery && !g_LinkDown) // else the hub tells it
        TellText("TXT_FORCE_ENDED");
}

void CODUControl::StopSending()
{
    if (State().Form().heatRecovery ? g_HruControlRequest : g_DefrostOilRequest) // these end by themselves
        TellCutShort();
    m_forcing.Watch();
    m_forcing.Stop();
    Refresh();
}

void CODUControl::OnCommand(int number)
{
    if (number >= kFirstButton)
        m_forcing.State().Spread(number - kFirstButton);
    else if (number >= kFirstControl)
        m_forcing.Click(number - kFirstControl);
    else if (number == kExe)
        m_forcing.Execute();
    else if (number == kDefrostExe)
        m_forcing.ExecuteDefrost();
    else if (number == kHelp)
        m_help.Toggle(this);
    else if (number == kClose) // he knows
        StopSending();
    CBandDialog::OnCommand(number);
    Refresh();
}

Param CODUControl::OnMessage(int message, Param a, Param b)
{
    if (message == TextBox::kTextChanged)
        m_forcing.State().SetText(int(a) - kFirstControl, m_sheet.Edit(int(a)).GetText());
    else if (message == SpinButton::kTurned)
        m_forcing.State().Turn(int(a) - kFirstButton, int(b));
    else
        return CBandDialog::OnMessage(message, a, b);
    Refresh();
    return 0;
}

bool CODUControl::OnKey(Key key, bool ctrl, bool shift)
{
    // It was meant for a typing error, not for the machine.
    return (m_forcing.Sent() && key == Key::Escape) || CBandDialog::OnKey(key, ctrl, shift);
}

// ---- Showing the state

bool CODUControl::IsUnsent(int control) const
{
    return m_forcing.Sent() && State().Differs(*m_forcing.Sent(), control);
}

void CODUControl::Refresh()
{
    for (int n = 0; n < int(State().Controls().size()); ++n) {
        Window* const window = m_sheet.Any(kFirstControl + n);
        if (!window)
            continue;
        const bool enabled = State().Enabled(n);
        window->Enable(enabled);
        if (!m_layout.places[n].button.Empty())
            Child(kFirstButton + n)->Enable(enabled);
        if (State().Controls()[n].IsEdit()) {
            CZtEdit& edit = m_sheet.Edit(kFirstControl + n);
            edit.SetText(State().Text(n));
            edit.SetBkColor(enabled ? Look::kValue : Look::kPage);
            edit.SetBorder(1, enabled ? Look::kEdge : Look::kLine);
        } else {
            m_sheet.Check(kFirstControl + n).SetCheck(State().Checked(n));
        }
    }
    if (Window* const defrost = m_sheet.Any(kDefrostExe))
        defrost->Enable(m_forcing.WantsDefrost());
    ShowBand();
    Invalidate();
}

void CODUControl::ShowBand()
{
    const std::optional<FormState>& sent = m_forcing.Sent();
    const std::string what = sent ? DescribeForced(*sent) : m_forcing.WaitingWish();
    if (!what.empty() && m_forcing.HeldBack())
        SetBand(true, GetText("TXT_FORCE_WAITS"), GetText("TXT_FORCE_HELD_BACK") + " " + what);
    else if (sent || !what.empty())
        SetBand(true, GetText(sent ? "TXT_FORCE_ON" : "TXT_COMMAND_ON"), what);
    else if (m_forcing.BeginsByItself())
        SetBand(true, GetText("TXT_FORCE_SOON"), GetText("TXT_FORCE_BY_STEP"));
    else if (m_forcing.Delivered())
        SetBand(false, GetText("TXT_COMMAND_SENT"), GetText("TXT_FORCE_DELIVERED"));
    else if (const std::string left = m_forcing.LeftForced(); !left.empty())
        SetBand(false, GetText("TXT_FORCE_ON"), left + ". " + GetText("TXT_FORCE_HRU_STAYS"));
    else
        SetBand(false, GetText("TXT_FORCE_OFF"), GetText("TXT_FORCE_HOW"));
}

void CODUControl::OnPaint(Canvas& canvas)
{
    CBandDialog::OnPaint(canvas);
    for (const Rect frame : m_layout.frames)
        canvas.Fill(frame, Look::kPage);
    for (const Rect head : m_layout.heads)
        canvas.Fill(head, Look::kDisabledGround);
    for (const Rect frame : m_layout.frames)
        canvas.Frame(frame, 1, Look::kEdge);
    for (const Rect rule : m_layout.rules)
        canvas.Fill(rule, Look::kLine);

    if (const std::optional<FormState>& sent = m_forcing.Sent()) {
        for (int n = 0; n < int(m_layout.places.size()); ++n) {
            const bool chosen = State().Controls()[n].role == FormControl::kUnit && sent->Checked(n);
            if (IsUnsent(n) || chosen || sent->Forces(n))
                canvas.Fill(m_layout.places[n].ground, IsUnsent(n) ? kUnsentGround : kForcedGround);
        }
        PaintLegend(canvas);
    }
    using Label = FormLayout::Label;
    for (const Label& label : m_layout.labels) {
        const bool lacking =
            label.control != FormControl::kNone && State().Controls()[label.control].use != FormUse::Open;
        const bool bold = label.style == Label::kHead || label.style == Label::kColumn;
        canvas.Text(label.place, label.text, bold ? FormLayout::kBold : FormLayout::kFont,
                    lacking                       ? Look::kDisabled
                    : label.style == Label::kNote ? Look::kQuiet
                                                  : Look::kText,
                    kAlignMiddle | kAlignOneLine | (label.style == Label::kColumn ? kAlignCentre : kAlignLeft), false);
    }
}

void CODUControl::PaintLegend(Canvas& canvas) const
{
    Rect rest = m_layout.foot;
    rest.left += State().Form().help ? 80 : 4;
    for (const auto& [colour, key] :
         {std::pair{kForcedGround, "TXT_FORCE_KEY_SENT"}, {kUnsentGround, "TXT_FORCE_KEY_UNSENT"}}) {
        const Rect swatch = Rect::At(rest.left, rest.top + 10, 22, 16);
        canvas.Fill(swatch, colour);
        canvas.Frame(swatch, 1, Look::kEdge);
        rest.left = swatch.right + 6;
        canvas.Text(rest, GetText(key), FormLayout::kFont, Look::kText, kAlignMiddle | kAlignOneLine);
        rest.left += MeasureText(GetText(key), FormLayout::kFont).width + 20;
    }
}

void CODUControl::HelpSheet::OnCreate()
{
    SetGround(picture, GetText("TXT_PIC_HELP"), {.minimise = 0});
}
