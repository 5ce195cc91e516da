#include "tools/odu/ServiceDialogs.h"

#include "common/Names.h"
#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"
#include "tools/ToolLooks.h"

#include <cmath>
#include <utility>

namespace
{
constexpr int kTop = CBandDialog::kTop, kWidth = 420;

constexpr ZtLook kPanelLook{.ground = Look::kPage, .border = 1, .borderColour = Look::kEdge};
constexpr ZtLook kTextLook{.font = {Face::Sans, 10, 400}, .text = Look::kText, .align = kAlignMiddle};
constexpr ZtLook kHeadLook{.font = {Face::Sans, 10, 700}, .text = Look::kText, .align = kAlignMiddle};
constexpr ZtLook kColumnLook{.font = {Face::Sans, 10, 700}, .text = Look::kText};
constexpr ZtLook kLampLook{.picture = IDB_DIALOG_AUTO_CHK_ALARM_NORMAL};
constexpr ZtLook kSwitchLook{.font = {Face::Sans, 11, 700}, .text = kWhite, .border = 1, .borderColour = 0x141414};
constexpr Colour kEntered = Rgb(46, 139, 87), kReleased = Rgb(105, 105, 105);

constexpr ZtRow Panel(int height)
{
    return {ZtKind::Label, 100, Rect::At(8, kTop + 8, kWidth - 16, height), &kPanelLook};
}

// Whose command g_SpecialCommandPending stands for.
const CSpecialCommandDialog* s_sender = nullptr;

// No other controller reads these requests.
Controller* SinglePackage(ControllerSource source)
{
    Controller* const controller = source();
    if (!controller || CurrentModel().protocol.oduWindow == OduWindow::SingleP)
        return controller;
    TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
    return nullptr;
}
} // namespace

// ---- Special commands

CSpecialCommandDialog::~CSpecialCommandDialog()
{
    CSpecialCommandDialog::StopSending();
}

bool CSpecialCommandDialog::SendSpecialCommand(int mode, const std::string& what)
{
    Controller* const controller = SinglePackage(m_source);
    if (!controller)
        return false;
    if (g_OduControlPending) {
        TellText("TXT_FORCE_BUSY");
        return false;
    }
    ControlFrame plain(12), command(12);
    command[0] = 0x03;
    command[5] = std::uint8_t(mode);
    SendArea& area = controller->m_OduCtrl;
    area.slots.assign(std::max<std::size_t>(area.slots.size(), 2), {});
    area.slots[0] = {true, plain};
    area.slots[1] = {true, command};
    area.count = 2;
    area.rounds = 0;
    g_SpecialCommandPending = 1;
    s_sender = this;
    SetBand(true, GetText("TXT_COMMAND_ON"), what);
    return true;
}

void CSpecialCommandDialog::StopSending()
{
    if (s_sender == this) {
        const Controller* const controller = g_Parser.CurrentController();
        if (std::exchange(g_SpecialCommandPending, 0) && controller && controller->m_OduCtrl.rounds == 0)
            TellCutShort(); // its pages have not had their turn yet
        s_sender = nullptr;
    }
    SetBand(false, GetText("TXT_COMMAND_OFF"), "");
}

void CSpecialCommandDialog::OnWatch()
{
    if (s_sender != this || !g_SpecialCommandPending || g_bPlayback)
        StopSending();
}

// ---- Fault diagnosis

void CFaultDiagnosis::OnCreate()
{
    constexpr ZtRow kRows[] = {
        Panel(112),
        {ZtKind::Label, kLamp, Rect::At(22, kTop + 28, 20, 20), &kLampLook},
        {ZtKind::Label, 101, Rect::At(52, kTop + 26, 220, 24), &kHeadLook, "TXT_FAULT_DIAGNOSIS"},
        {ZtKind::ClickLabel, kSwitch, Rect::At(288, kTop + 22, 110, 32), &kSwitchLook},
        {ZtKind::Label, kRunning, Rect::At(52, kTop + 64, 346, 22), &kTextLook},
        {ZtKind::Label, kBlocked, Rect::At(52, kTop + 88, 346, 22), &kTextLook},
    };
    CreateFrame(GetText("TXT_MENU7_7_FAULT_DIAGNOSIS"), {kWidth, kTop + 128});
    AddAll(kRows);
    ShowSwitch();
    StopSending();
}

void CFaultDiagnosis::ShowSwitch()
{
    m_sheet.Label(kSwitch).SetText(GetText(m_entered ? "TXT_FAULT_DIAGNOSIS_SET" : "TXT_FAULT_DIAGNOSIS_CLEAR"));
    m_sheet.Label(kSwitch).SetBkColor(m_entered ? kEntered : kReleased);
}

void CFaultDiagnosis::OnCommand(int number)
{
    constexpr int kEnter = 0x80;
    CSpecialCommandDialog::OnCommand(number);
    if (number != kSwitch)
        return;
    const std::string& word = GetText(m_entered ? "TXT_FAULT_DIAGNOSIS_CLEAR" : "TXT_FAULT_DIAGNOSIS_SET");
    if (SendSpecialCommand(m_entered ? 0 : kEnter, GetText("TXT_FAULT_DIAGNOSIS") + ": " + word))
        m_entered = !m_entered;
    ShowSwitch();
}

void CFaultDiagnosis::RouteItem(ITEM_MSG& item)
{
    enum { kState = 101, kChecking, kLocked };
    constexpr int kLamps[] = {IDB_DIALOG_AUTO_CHK_ALARM_NORMAL, IDB_DIALOG_AUTO_CHK_ALARM_NG2,
                              IDB_DIALOG_AUTO_CHK_ALARM_OK};
    const int value = item.GetInt(0);
    if (item.nCode == kState) {
        const bool known = value >= 0 && value < int(std::size(kLamps));
        m_sheet.Label(kLamp).Show(known);
        if (known) {
            m_sheet.Label(kLamp).SetBkImage(kLamps[value]);
            m_sheet.Label(kRunning).SetText(value == 2 && m_nChecking == 1 ? GetText("TXT_FAULT_DIAGNOSIS_CHECK1")
                                                                           : "");
        }
    } else if (item.nCode == kChecking) {
        m_nChecking = value;
    } else if (item.nCode == kLocked) {
        m_sheet.Label(kBlocked).SetText(value == 1 ? GetText("TXT_FAULT_DIAGNOSIS_CHECK2") : "");
        m_sheet.Label(kSwitch).Enable(value != 1);
    }
    item.SetFlags(0);
}

// ---- Auto tuning

namespace
{
constexpr const char* kTuned[] = {"압축기", "Fan1", "Fan2"};
constexpr const char* kTuningWishes[] = {"진입", "해제"}; // enter, release
} // namespace

void AutoTuning::OnCreate()
{
    std::vector<ZtRow> rows = {
        Panel(128),
        {ZtKind::Label, 101, Rect::At(120, kTop + 16, 90, 22), &kColumnLook, "동작정보"},
        {ZtKind::Label, 102, Rect::At(220, kTop + 16, 80, 22), &kColumnLook, kTuningWishes[0]},
        {ZtKind::Label, 103, Rect::At(310, kTop + 16, 80, 22), &kColumnLook, kTuningWishes[1]},
        {ZtKind::Button, kExe, Rect::At(kWidth - 138, kTop + 144, 0, 0), &ToolLook::kWideButton, "EXE"},
    };
    for (int n = 0; n < int(std::size(kTuned)); ++n) {
        const int y = kTop + 44 + 30 * n;
        rows.push_back({ZtKind::Label, 110 + n, Rect::At(22, y, 90, 20), &kHeadLook, kTuned[n]});
        rows.push_back({ZtKind::Label, kFirstLamp + n, Rect::At(155, y, 20, 20), &kLampLook});
        rows.push_back({ZtKind::Check, kFirstRadio + 2 * n, Rect::At(253, y + 3, 0, 0), &ToolLook::kRadio, "", 1 + n});
        rows.push_back(
            {ZtKind::Check, kFirstRadio + 2 * n + 1, Rect::At(343, y + 3, 0, 0), &ToolLook::kRadio, "", 1 + n});
    }
    CreateFrame("Auto Tuning Control", {kWidth, kTop + 180});
    AddAll(rows);
    StopSending();
}

void AutoTuning::OnCommand(int number)
{
    CSpecialCommandDialog::OnCommand(number);
    if (number != kExe)
        return;
    int mode = 0;
    std::string what;
    for (int bit = 0; bit < 2 * int(std::size(kTuned)); ++bit) {
        if (m_sheet.Check(kFirstRadio + bit).GetCheck()) {
            mode |= 1 << bit;
            AddName(what, Format("%s %s", kTuned[bit / 2], kTuningWishes[bit % 2]));
        }
    }
    SendSpecialCommand(mode, what);
}

void AutoTuning::RouteItem(ITEM_MSG& item)
{
    constexpr int kCompressor = 101;
    if (const int row = item.nCode - kCompressor; row >= 0 && row < int(std::size(kTuned)))
        m_sheet.Label(kFirstLamp + row)
            .SetBkImage(item.GetInt(0) == 1 ? IDB_DIALOG_AUTO_CHK_ALARM_OK : IDB_DIALOG_AUTO_CHK_ALARM_NORMAL);
    item.SetFlags(0);
}

// ---- Automatic check

void AutoCheckDlg::OnCreate()
{
    constexpr ZtRow kRows[] = {
        Panel(60),
        {ZtKind::Button, kSet, Rect::At(66, kTop + 24, 0, 0), &ToolLook::kWideButton, "SET"},
        {ZtKind::Button, kClear, Rect::At(224, kTop + 24, 0, 0), &ToolLook::kWideButton, "CLEAR"},
    };
    CreateFrame("Auto Control", {kWidth, kTop + 76});
    AddAll(kRows);
    OnWatch();
}

void AutoCheckDlg::OnCommand(int number)
{
    CBandDialog::OnCommand(number);
    if ((number == kSet || number == kClear) && SinglePackage(m_source)) {
        g_AutoCheckRequest = number == kSet ? kAutoCheckSet : kAutoCheckClear;
        g_AutoChecksSent = 0;
    }
    OnWatch();
}

void AutoCheckDlg::StopSending()
{
    if (std::exchange(g_AutoCheckRequest, 0))
        TellCutShort();
}

void AutoCheckDlg::OnWatch()
{
    if (g_AutoCheckRequest)
        SetBand(true, GetText("TXT_COMMAND_ON"), g_AutoCheckRequest == kAutoCheckSet ? "SET" : "CLEAR");
    else
        SetBand(false, GetText("TXT_COMMAND_OFF"), "");
}

// ---- Amount of refrigerant

void AutoITRDlg::OnCreate()
{
    constexpr ZtRow kRows[] = {
        Panel(104),
        {ZtKind::Label, 101, Rect::At(22, kTop + 16, 376, 22), &kHeadLook, "TXT_AUTO_ITR_TOTAL_INPUT_REF"},
        {ZtKind::Label, 102, Rect::At(22, kTop + 38, 376, 22), &kTextLook, "TXT_INPUT_TOTAL_REF"},
        {ZtKind::Edit, kKilograms, Rect::At(22, kTop + 70, 70, 28), &kFieldLook},
        {ZtKind::Label, 103, Rect::At(92, kTop + 74, 14, 24), &kColumnLook, "."},
        {ZtKind::Edit, kTenths, Rect::At(106, kTop + 70, 34, 28), &kFieldLook},
        {ZtKind::Label, kUnit, Rect::At(148, kTop + 70, 40, 28), &kHeadLook},
        {ZtKind::Button, kStart, Rect::At(268, kTop + 70, 0, 0), &ToolLook::kWideButton, "TXT_AUTO_ITR_START_RUN"},
    };
    CreateFrame(GetText("TXT_MENU6_3_AUTO_ITR"), {kWidth, kTop + 120});
    AddAll(kRows);
    m_sheet.Edit(kKilograms).SetDigitsOnly(true);
    m_sheet.Edit(kTenths).SetDigitsOnly(true);
    m_sheet.Edit(kTenths).LimitText(1);
}

void AutoITRDlg::OnShow(bool shown)
{
    CBandDialog::OnShow(shown);
    if (!shown)
        return;
    ShowAmount();
    SetBand(false, GetText("TXT_COMMAND_OFF"), "");
}

void AutoITRDlg::ShowAmount()
{
    m_unit = g_Setup.Temp;
    const int tenths = int(std::lround(std::clamp(m_amount, 0.0, 99999.0) * PerKilogram()));
    m_sheet.Edit(kKilograms).SetText(m_amount < 0 ? "" : std::to_string(tenths / 10));
    m_sheet.Edit(kTenths).SetText(m_amount < 0 ? "" : std::to_string(tenths % 10));
    m_sheet.Label(kUnit).SetText(GetUnitName(kMassUnit, m_unit));
    if (Change(m_shown, Entered()))
        SetBand(false, GetText("TXT_COMMAND_OFF"), "");
}

std::string AutoITRDlg::Entered()
{
    return m_sheet.Edit(kKilograms).GetText() + "." + m_sheet.Edit(kTenths).GetText();
}

double AutoITRDlg::PerKilogram() const
{
    return m_unit == 1 ? double(KgToLbs(1)) : 1;
}

void AutoITRDlg::OnCommand(int number)
{
    constexpr int kMost = 0xFFFF; // what the frame can carry
    CBandDialog::OnCommand(number);
    if (number != kStart)
        return;
    const char* const unit = GetUnitName(kMassUnit, m_unit);
    const std::optional<int> whole = ParseEntry(m_sheet.Edit(kKilograms).GetText());
    const int entered = whole.value_or(0) + ParseInt(m_sheet.Edit(kTenths).GetText());
    const double amount = std::round(entered / PerKilogram());
    if (!whole || amount > kMost) {
        MessageBoxF("%s\n0 ... %.1f %s", GetText("TXT_ERROR_OVER_RANGE").c_str(), kMost * PerKilogram() / 10, unit);
    } else if (CommandedController()) {
        if (g_Parser.SendSetPoint(float(amount))) {
            SetBand(true, GetText("TXT_COMMAND_ON"), Format("%.1f %s", entered / 10.0, unit));
            m_shown = Entered();
        } else {
            TellText("TXT_COMMAND_NOT_SENT");
        }
    }
}

void AutoITRDlg::StopSending()
{
    if (!std::exchange(g_AmountRequest, 0))
        return;
    TellCutShort();
    SetBand(false, GetText("TXT_COMMAND_OFF"), "");
}

void AutoITRDlg::OnWatch()
{
    if (IsSending() && !g_AmountRequest)
        SetBand(false, GetText("TXT_COMMAND_SENT"), std::string(BandText()));
    if (m_unit != g_Setup.Temp)
        Follow();
}

void AutoITRDlg::RouteItem(ITEM_MSG& item)
{
    if (Change(m_amount, item.text == "-" ? -1 : ParseReal(item.text)))
        Follow();
    item.SetFlags(0);
}

// Until he types, the fields follow the unit: the cable may have been moved to the next system.
void AutoITRDlg::Follow()
{
    if (IsShown() && !IsSending() && Entered() == m_shown)
        ShowAmount();
}
