#include "tools/idu/IDUControl.h"

#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "proto/CommandState.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"
#include "proto/UnitReports.h"
#include "tools/ToolLooks.h"

#include <algorithm>
#include <ranges>

struct IduForm {
    IduCodes code;                // also the frame of the mode strip
    std::array<int, 4> fanColour; // for the same: which of the three frames of a speed in the fan strip
    int modeStrip, modeFrames, fanStrip;
    bool tens;                   // frames for groups of ten, without a mark for a selected unit
    std::vector<int> bothTypes;  // offered both modes all the same, whatever the outdoor unit does
    bool alwaysFree = false;     // all types are like those with heat-recovery units: the engineer chooses
    std::vector<int> noFanTypes; // at the outdoor unit they take no order for the fan alone
};

namespace
{
using enum IduMode;
using namespace Type;
using W = CIduWindow;

// clang-format off
const IduForm kOlder = {kOlderIduModes, {1, 2, 3, 1}, IDB_DIALOG_IDUCONTROL_OPERMODE,       4, IDB_DIALOG_IDUCONTROL_WINMODE,       true,  {AerisS_HS}, false,
    {AerisII_MM, AerisII_MS, HighTemp, Pixo, NeritS, NeritII, NeritII_HR, Monobloc, CondensingUnit, SingleTemp,
     Package, PackageS, QTC, Jorin, Orbel, OrbelIII, OrbelIII_3P, AerisIII_HR, AerisIII}};
const IduForm kNewer = {kNewerIduModes, {3, 1, 2, 3}, IDB_DIALOG_IDUCONTROL_NEWOPERMODE,    4, IDB_DIALOG_IDUCONTROL_NEWWINMODE,    false, {}};
const IduForm kGas   = {kGhpIduModes,   {2, 1, 3, 2}, IDB_DIALOG_IDUCONTROL_NEWNEWOPERMODE, 6, IDB_DIALOG_IDUCONTROL_NEWNEWWINMODE, false, {}, true};
// clang-format on

constexpr int kGroups = 8;
constexpr int kHighFan = 3;
constexpr int kWarmest = 30, kCoolest = 18, kCoolestHeating = 16;
constexpr int kOduCools = 1, kOduHeats = 2;

constexpr ZtLook kPageLook{.picture = IDB_DIALOG_IDUCONTROL_TAB_BG, .font = {Face::Sans, 8, 600}, .text = Look::kText};
constexpr ZtLook kBackLook{.picture = IDB_DIALOG_IDUCONTROL_TAB_LEFT, .faces = 3};
constexpr ZtLook kOnLook{.picture = IDB_DIALOG_IDUCONTROL_TAB_RIGHT, .faces = 3};
constexpr ZtLook kStopLook = ToolLook::Icon(IDB_DIALOG_IDUCONTROL_DRIVE_OFF);
constexpr ZtLook kWarmerLook = ToolLook::Icon(IDB_DIALOG_IDUCONTROL_BT_UP);
constexpr ZtLook kCoolerLook = ToolLook::Icon(IDB_DIALOG_IDUCONTROL_BT_DOWN);
constexpr ZtLook kTemperatureLook{.font = {Face::Latin, 22, 600}, .text = 0x516B8C};
constexpr ZtLook kReceiversLook{.font = {Face::Sans, 9, 700}, .text = Look::kText, .align = kAlignMiddle};
constexpr Colour kNotSentGround = 0xFFD34D;
constexpr ZtLook kNotSentLook{
    .font = {Face::Sans, 9, 700}, .text = Look::kText, .ground = kNotSentGround, .align = kAlignCentre | kAlignMiddle};
constexpr ZtLook kOtherPagesLook{.font = {Face::Sans, 9, 700},
                                 .text = Look::kText,
                                 .ground = kNotSentGround,
                                 .insets = {9, 0, 0, 0},
                                 .align = kAlignMiddle};
constexpr ZtLook kWarningLook{.font = {Face::Sans, 8, 400}, .text = Look::kAlert, .align = kAlignLines};

constexpr int kRunGroup = 2, kModeGroup = 1;
// clang-format off
constexpr ZtRow kControls[] = {
    {ZtKind::Label,  W::kPageTitle,   Rect::At(10, 44, 100, 26),   &kPageLook},
    {ZtKind::Button, W::kPageBack,    Rect::At(12, 52, 0, 0),      &kBackLook},
    {ZtKind::Button, W::kPageOn,      Rect::At(98, 52, 0, 0),      &kOnLook},
    {ZtKind::Button, W::kSelectPage,  Rect::At(566, 40, 0, 0),     &ToolLook::kLightButton, "TXT_BTN_SELECTALL"},
    {ZtKind::Label,  0,               Rect::At(10, 392, 288, 21),  &ToolLook::kBand,    "TXT_IDU_MODE"},
    {ZtKind::Label,  0,               Rect::At(302, 392, 193, 21), &ToolLook::kBand,    "TXT_IDU_WIND"},
    {ZtKind::Label,  0,               Rect::At(499, 392, 167, 21), &ToolLook::kBand,    "TXT_SETTING_TEMP"},
    {ZtKind::Label,  W::kTemperature, Rect::At(502, 424, 120, 58), &kTemperatureLook},
    {ZtKind::Button, W::kWarmer,      Rect::At(625, 430, 0, 0),    &kWarmerLook},
    {ZtKind::Button, W::kCooler,      Rect::At(625, 454, 0, 0),    &kCoolerLook},
    {ZtKind::Label,  0,               Rect::At(39, 514, 100, 20),  &ToolLook::kValue,   "TXT_ALL_OPERAION"},
    {ZtKind::Check,  W::kAllOn,       Rect::At(154, 516, 0, 0),    &ToolLook::kRadio,   "TXT_BTN_ALL_ON", kRunGroup},
    {ZtKind::Check,  W::kAllOff,      Rect::At(243, 516, 0, 0),    &ToolLook::kRadio,   "TXT_BTN_ALL_OFF", kRunGroup},
    {ZtKind::Label,  0,               Rect::At(350, 514, 100, 20), &ToolLook::kValue,   "TXT_ALL_MODE"},
    {ZtKind::Check,  W::kAllCool,     Rect::At(465, 516, 0, 0),    &ToolLook::kRadio,   "TXT_BTN_ALL_COOLING", kModeGroup},
    {ZtKind::Check,  W::kAllHeat,     Rect::At(554, 516, 0, 0),    &ToolLook::kRadio,   "TXT_BTN_ALL_HEATING", kModeGroup},
    {ZtKind::Label,  W::kReceivers,   Rect::At(20, 555, 410, 17),  &kReceiversLook},
    {ZtKind::Label,  W::kOtherPages,  Rect::At(11, 573, 415, 17),  &kOtherPagesLook},
    {ZtKind::Label,  W::kWarning,     Rect::At(20, 573, 410, 26),  &kWarningLook},
    {ZtKind::Label,  W::kNotSent,     Rect::At(170, 42, 340, 22),  &kNotSentLook,       "TXT_IDU_CTR_NOT_SENT"},
    {ZtKind::Label,  0,               Rect::At(430, 575, 46, 20),  &ToolLook::kValue,   "TXT_BTN_START"},
    {ZtKind::Button, W::kStart,       Rect::At(478, 565, 0, 0),    &ToolLook::kStart},
    {ZtKind::Label,  0,               Rect::At(549, 575, 46, 20),  &ToolLook::kValue,   "TXT_BTN_STOP"},
    {ZtKind::Button, W::kStop,        Rect::At(597, 565, 0, 0),    &kStopLook},
};

constexpr struct {
    int number, x;
    ZtLook look;
    const char* caption;
} kCommands[] = {
    {W::kModeStop,  39,  ToolLook::Icon(IDB_DIALOG_IDUCONTROL_MODE_STOP, 3), "TXT_MODESTOP"},
    {W::kModeCool,  101, ToolLook::Icon(IDB_DIALOG_IDUCONTROL_MODE_COOL, 3), "TXT_MODECOOL"},
    {W::kModeHeat,  163, ToolLook::Icon(IDB_DIALOG_IDUCONTROL_MODE_HEAT, 3), "TXT_MODEHEAT"},
    {W::kModeFan,   225, ToolLook::Icon(IDB_DIALOG_IDUCONTROL_MODE_WIND, 3), "TXT_MODEWIND"},
    {W::kFanLow,    315, ToolLook::Icon(IDB_DIALOG_IDUCONTROL_WIND_LOW),     "TXT_WINDLOW"},
    {W::kFanMiddle, 377, ToolLook::Icon(IDB_DIALOG_IDUCONTROL_WIND_MID),     "TXT_WINDMID"},
    {W::kFanHigh,   439, ToolLook::Icon(IDB_DIALOG_IDUCONTROL_WIND_HIGH),    "TXT_WINDHIGH"},
};
// clang-format on

int UnitCount()
{
    return std::clamp(g_System.UnitOfIDU, 0, W::kUnits);
}

bool IsType(const std::vector<int>& types)
{
    return std::ranges::count(types, g_Proto.nModelType) > 0;
}

IduUnits Entered()
{
    return IdusBetween(1, UnitCount());
}

// The places behind those, as far as the model has any.
IduUnits BeyondEntered(IduPresence presence)
{
    return IdusBetween(UnitCount() + 1, CurrentModel().most.idu) &
           IdusThat([=](int n) { return g_IduStatus[n].presence == presence; });
}

// A room that was silent even before a pause has no power, so nobody waits for it. But while an outdoor unit is forced,
// that alone may keep it silent.
IduUnits StillToReport()
{
    return Entered() & IdusThat([](int n) { return IsIduAwaited(n) && (g_OduControlPending || !IsIduStillSilent(n)); });
}

IduUnits Unsent()
{
    const Controller* const controller = g_Parser.CurrentController();
    return controller ? controller->UnsentIdus() : IduUnits();
}

// What START or STOP has ordered, until that has gone out; else what the unit does.
IduSetting OrderedSetting(int index)
{
    const IDU_COMMAND& command = g_IDUCommand[index];
    return Unsent()[index] ? IduSetting{command.runMode, command.nFan} : SettingOfIdu(index + 1);
}

bool TakesNoCommandsHere()
{
    const Controller* const controller = g_Parser.CurrentController();
    return controller && !controller->ServesIdus();
}

std::string SetTemperatureText(int celsius)
{
    return g_Setup.Temp == 1 ? Format("%3.1f", kFahrenheit.Show(celsius)) : Format("%d", celsius);
}

std::string RoomText(int n)
{
    constexpr float kNoValue = 300;
    const float air = g_IduStatus[n].fAir;
    if (!IsIduHeard(n) || air == kNoValue)
        return "-";
    return Format("%.2f", ScaleOf(kTemperature).Show(air));
}

void TellUnreported(const char* why, IduUnits units)
{
    const char* const advice = g_OduControlPending ? "TXT_IDU_CTR_WAIT_FORCED" : "TXT_IDU_CTR_WAIT";
    MessageBoxF("%s\n%s\n\n%s", GetText(why).c_str(), NameIdus(units).c_str(), GetText(advice).c_str());
}

// 0: it is off, or silent. A pause does not change it.
int OutdoorMode()
{
    return IsSilent(OduId(0)) ? 0 : g_OduStatus[0].nMode;
}

// With heat-recovery units one room may cool while another heats.
bool ChoosesFreely(const IduForm& form)
{
    return form.alwaysFree || CurrentModel().most.hru > 0;
}
} // namespace

CIDUControl::CIDUControl() : CIduWindow(kOlder) {}
CNewIDUControl::CNewIDUControl() : CIduWindow(kNewer) {}
CNewGHPIDUControl::CNewGHPIDUControl() : CIduWindow(kGas) {}

std::uint32_t CIDUControl::RouteItem(ITEM_MSG& item)
{
    return item.SetFlags(item.nGroup == 3 ? 0u : kBadGroup);
}

void CIduWindow::OnCreate()
{
    constexpr int kRightTable = 331;
    SetGround(IDB_DIALOG_IDUCONTOL_BG, "IDU Control", {kMinimise, kClose});
    for (const int x : {0, kRightTable}) {
        AddLabel(Rect::At(x + 142, 73, 51, 20), ToolLook::kBand, "TXT_IDU_CTR_INNER");
        AddLabel(Rect::At(x + 193, 73, 50, 20), ToolLook::kBand, "TXT_IDU_CTR_SETTING");
        AddLabel(Rect::At(x + 243, 73, 50, 20), ToolLook::kBand, "TXT_INFO_DRIVING_MODE");
        AddLabel(Rect::At(x + 293, 73, 42, 20), ToolLook::kBand, "TXT_IDU_WIND");
    }
    for (int row = 0; row < kRows; ++row) {
        const int x = row / 8 * kRightTable, y = 94 + 36 * (row % 8);
        Add(ZtKind::Label, kRowWish + row, Rect::At(x + 194, y, 140, 35), {.ground = kNotSentGround});
        Add(ZtKind::Check, kRowBox + row, Rect::At(x + 22, y + 10, 0, 0), ToolLook::kCheck);
        Add(ZtKind::Label, kRowIcon + row, Rect::At(x + 99, y, 40, 34), {});
        Add(ZtKind::Label, kRowRoom + row, Rect::At(x + 143, y, 50, 35), ToolLook::kCaption);
        Add(ZtKind::Label, kRowSet + row, Rect::At(x + 194, y, 49, 35), ToolLook::kValue);
        Add(ZtKind::Label, kRowMode + row, Rect::At(x + 258, y + 8, 20, 20),
            {.picture = m_form.modeStrip, .faces = m_form.modeFrames});
        Add(ZtKind::Label, kRowFan + row, Rect::At(x + 304, y + 8, 20, 20), {.picture = m_form.fanStrip, .faces = 10});
    }
    for (const auto& command : kCommands) {
        Add(ZtKind::Button, command.number, Rect::At(command.x, 423, 0, 0), command.look);
        AddLabel(Rect::At(command.x - 10, 470, 62, 20), ToolLook::kCaption, command.caption);
    }
    AddAll(kControls);
    m_sheet.Check(kAllOn).SetCheck(true);
    m_sheet.Check(kAllCool).SetCheck(true);
}

void CIduWindow::OnShow(bool shown)
{
    const Units notSent = shown ? Units() : WithOpenWish();
    m_nPage = 0;
    m_choseMode = false;
    m_unheard = {};
    for (Wish& wish : m_wishes) // the rows begin with what the units do
        wish = {wish.selected};
    CCommandDialog::OnShow(shown);
    if (notSent.any() && !g_LinkDown && !g_bPlayback) // else he knows that nothing can be sent
        TellText("TXT_IDU_CTR_NEVER_SENT", NameIdus(notSent));
}

void CIduWindow::FollowUnits()
{
    RefreshOffers();
    GiveMarkedMode();
    RefreshPage();
    TellMissedStops();
}

// ---- The wishes

std::span<CIduWindow::Wish> CIduWindow::Wishes()
{
    return std::span(m_wishes).first(std::size_t(UnitCount()));
}

// What was chosen for a unit goes with its tick: a row without one shows what the unit does.
void CIduWindow::Tick(Wish& wish, bool selected)
{
    if (wish.selected != selected)
        wish = {selected};
}

void CIduWindow::SetSelectedMode(IduMode mode)
{
    for (Wish& wish : Wishes())
        if (wish.selected) {
            wish.mode = mode;
            wish.idleMode.reset();
        }
}

// Without a mode GiveMarkedMode chooses one, until START.
void CIduWindow::SetAll(std::optional<IduMode> mode)
{
    for (Wish& wish : Wishes())
        wish = {true, mode, mode == IduMode::Stop ? 0 : kHighFan, wish.temperature,
                mode ? std::nullopt : std::optional(Unknown)};
}

// For "all on". As long as the outdoor unit decides, all rooms follow it, also those that run. Else those that neither
// cool nor heat get the marked mode, as soon as START can go out: before that most may turn out to run in the other
// one. An order may not have reached a room, so whoever was to get the other mode goes on waiting.
void CIduWindow::GiveMarkedMode()
{
    const bool forAll = MarkMode(), known = (StillToReport() | (Selected() & ~IdusThat(IsIduHeard))).none();
    const IduMode marked = MarkedMode(), other = marked == Heat ? Cool : Heat;
    for (int index = 0; index < UnitCount(); ++index) {
        Wish& wish = m_wishes[index];
        if (!wish.idleMode)
            continue;
        wish.mode = forAll ? std::optional(marked) : std::nullopt;
        if (known && wish.idleMode == Unknown && g_IDUCommand[index].cutShort != other)
            wish.idleMode = marked;
    }
}

// The mode of "all on": as the outdoor unit runs; where it does not, or that says nothing, as the engineer has chosen;
// until he does, as most rooms run. True: the outdoor unit decides.
bool CIduWindow::MarkMode()
{
    const int outdoor = OutdoorMode();
    if ((outdoor == kOduCools || outdoor == kOduHeats) && !ChoosesFreely(m_form) &&
        CurrentModel().ShowsOutdoorValues()) {
        MarkHeating(outdoor == kOduHeats);
        return true;
    }
    const auto count = [](IduMode mode) {
        return (Entered() & IdusThat([=](int n) { return OrderedSetting(n - 1).mode == mode; })).count();
    };
    const auto cool = count(Cool), heat = count(Heat);
    if (!m_choseMode && cool != heat && StillToReport().none())
        MarkHeating(heat > cool);
    return false;
}

IduMode CIduWindow::MarkedMode()
{
    return m_sheet.Check(kAllHeat).GetCheck() ? Heat : Cool;
}

void CIduWindow::MarkHeating(bool heats)
{
    m_sheet.Check(kAllHeat).SetCheck(heats);
    m_sheet.Check(kAllCool).SetCheck(!heats);
}

// All ticked units get one temperature, from that of the first one on.
void CIduWindow::StepTemperature(int step)
{
    std::optional<int> next;
    for (int index = 0; index < UnitCount(); ++index) {
        if (!m_wishes[index].selected)
            continue;
        const int coolest = SettingOf(index).mode == Heat ? kCoolestHeating : kCoolest;
        if (!next)
            next = TemperatureOf(index) + step;
        m_wishes[index].temperature = std::clamp(*next, coolest, kWarmest);
    }
}

// What START will send to it. Unknown: it is not heard, or waits for the mode of "all on".
IduSetting CIduWindow::SettingOf(int index) const
{
    const IduSetting now = OrderedSetting(index);
    const Wish& wish = m_wishes[index];
    const bool idle = now.mode == IduMode::Stop || now.mode == Fan;
    return {wish.mode.value_or(idle ? wish.idleMode.value_or(now.mode) : now.mode), wish.fan.value_or(now.fan)};
}

// What he has chosen, has not sent, and would change something.
CIduWindow::Units CIduWindow::WithOpenWish() const
{
    return Entered() & IdusThat([this](int n) {
               const IduSetting now = OrderedSetting(n - 1), next = SettingOf(n - 1);
               return next.mode != now.mode || (next.mode != IduMode::Stop && next.fan != now.fan) ||
                      TemperatureOf(n - 1) != g_IDUCommand[n - 1].nSetTemp;
           });
}

// No unit reports it, so it is what was sent last.
int CIduWindow::TemperatureOf(int index) const
{
    return m_wishes[index].temperature.value_or(g_IDUCommand[index].nSetTemp);
}

void CIduWindow::OnCommand(int number)
{
    switch (number) {
    case kPageBack:
    case kPageOn:
        m_nPage += number == kPageOn ? 1 : -1;
        break;
    case kSelectPage: { // none, when all are ticked
        const auto page = Wishes() | std::views::drop(kRows * m_nPage) | std::views::take(kRows);
        const bool all = std::ranges::all_of(page, &Wish::selected);
        for (Wish& wish : page)
            Tick(wish, !all);
        break;
    }
    case kModeStop:
    case kModeCool:
    case kModeHeat:
    case kModeFan:
        SetSelectedMode(IduMode(number - kModeStop));
        break;
    case kFanLow:
    case kFanMiddle:
    case kFanHigh:
        for (Wish& wish : Wishes())
            if (wish.selected)
                wish.fan = 1 + number - kFanLow;
        break;
    case kAllOn:
        MarkMode();
        SetAll(m_choseMode ? std::optional(MarkedMode()) : std::nullopt);
        break;
    case kAllOff:
        SetAll(IduMode::Stop);
        break;
    case kAllCool:
    case kAllHeat:
        m_choseMode = true;
        SetAll(number == kAllHeat ? Heat : Cool);
        break;
    case kWarmer:
    case kCooler:
        StepTemperature(number == kWarmer ? 1 : -1);
        break;
    case kStart:
        Start();
        break;
    case kStop:
        Stop();
        break;
    default:
        if (const int row = number - kRowBox; row >= 0 && row < kRows)
            Tick(m_wishes[kRows * m_nPage + row], m_sheet.Check(number).GetCheck());
    }
    GiveMarkedMode();
    RefreshPage();
    CCommandDialog::OnCommand(number);
}

// ---- Sending

bool CIduWindow::IsSending() const
{
    return Unsent().any();
}

std::string CIduWindow::NameUnsent() const
{
    return NameIdus(Unsent());
}

std::optional<std::string> CIduWindow::Sending() const
{
    const Units units = Unsent() | (g_LinkDown ? Units() : WithOpenWish());
    return IsShown() && units.any() ? std::optional(NameIdus(units)) : std::nullopt;
}

void CIduWindow::DropCommands()
{
    g_Parser.DropIduCommands();
}

CIduWindow::Units CIduWindow::Selected() const
{
    return Entered() & IdusThat([this](int n) { return m_wishes[n - 1].selected; });
}

// The ticked rows of this page. Of the others only the ticked units that he has told to stop, as after "all off": every
// other wish waits for START. Also those that say that they are off: they may have been started since.
CIduWindow::Units CIduWindow::SelectedForStop() const
{
    return Selected() &
           IdusThat([this](int n) { return (n - 1) / kRows == m_nPage || m_wishes[n - 1].mode == IduMode::Stop; });
}

// The places that the frames for these units command.
CIduWindow::Units CIduWindow::Reached(Units addressed) const
{
    Units units = addressed;
    for (int group = 0; m_form.tens && !g_Setup.bIduLink && group < kGroups; ++group)
        if ((addressed & GroupOfTen(group)).any())
            units |= GroupOfTen(group);
    return units;
}

// The units that get a command only because they share a frame with an addressed one. Before the system has told how
// many it has, that may be any place.
CIduWindow::Units CIduWindow::Bystanders(Units addressed) const
{
    Units uncounted = BeyondEntered(IduPresence::Unknown);
    uncounted &= ~Silent(uncounted);
    return Reached(addressed) & ~addressed & (Entered() | BeyondEntered(IduPresence::There) | uncounted);
}

// Those whose reports have not come for so long that they are off or gone. Nothing is known of them, so they get
// "stop".
CIduWindow::Units CIduWindow::Silent(Units others) const
{
    return others & IdusThat([](int n) { return !IsIduHeard(n) && !IsIduAwaited(n); });
}

bool CIduWindow::MaySend(Units addressed, Units mustBeKnown) const
{
    if (!MayCommand())
        return false;
    if (TakesNoCommandsHere()) {
        TellText("TXT_IDU_CTR_LINE_ONLY");
        return false;
    }
    const Units others = Bystanders(addressed);
    if (!g_bDisplayRunning &&
        (others | mustBeKnown).any()) { // they would be put back to what they did before the pause
        TellText("TXT_IDU_CTR_PAUSED");
        return false;
    }
    const Units unknown = IdusThat([&](int n) {
        return (others[n - 1] && IsIduAwaited(n)) ||
               (mustBeKnown[n - 1] && (!IsIduHeard(n) || (IsIduAwaited(n) && !m_wishes[n - 1].mode)));
    });
    if (const Units ticked = unknown & addressed; ticked.any())
        TellUnreported("TXT_IDU_CTR_UNKNOWN", ticked);
    else if ((unknown & ~Entered()).any()) // these have no row to tick
        TellUnreported("TXT_IDU_CTR_UNKNOWN_BEYOND", unknown);
    else if (unknown.any())
        TellUnreported("TXT_IDU_CTR_UNKNOWN_OTHERS", unknown);
    else if (addressed.none())
        TellText("TXT_IDU_CTR_NONE");
    return unknown.none() && addressed.any();
}

void CIduWindow::Start()
{
    GiveMarkedMode(); // the last room may have reported just now
    const Units addressed = Selected();
    if (!MaySend(addressed, addressed))
        return;
    const Units waiting = addressed & IdusThat([this](int n) { return SettingOf(n - 1).mode == Unknown; });
    if (const Units others = StillToReport(); waiting.any() && others.any())
        return TellUnreported("TXT_IDU_CTR_MODE_WAITS", others);
    Units modeless; // a fan speed alone starts no unit, and a tick alone is no order to stop
    for (int index = 0; index < UnitCount(); ++index) {
        Wish& wish = m_wishes[index];
        const IduMode next = SettingOf(index).mode;
        modeless[index] = addressed[index] && !wish.mode &&
                          (next == Unknown || (next == IduMode::Stop && (wish.fan || !wish.temperature)));
        if (modeless[index])
            wish.idleMode.reset(); // else it might start with a later order
    }
    if ((addressed & ~modeless).any())
        HandOver(addressed & ~modeless);
    if (modeless.any())
        TellText("TXT_IDU_CTR_NO_MODE", NameIdus(modeless));
}

// A START that still waits for these units is taken back at once, also when STOP itself cannot go out.
void CIduWindow::Stop()
{
    const Units addressed = SelectedForStop();
    const Units takenBack =
        Unsent() & addressed & IdusThat([](int n) { return g_IDUCommand[n - 1].runMode != IduMode::Stop; });
    g_Parser.DropIduCommands(takenBack);
    if (!MaySend(addressed, {})) {
        if (takenBack.any())
            TellText("TXT_IDU_CTR_TAKEN_BACK", NameIdus(takenBack));
        return;
    }
    for (int index = 0; index < UnitCount(); ++index) {
        if (addressed[index]) {
            m_wishes[index].mode = IduMode::Stop;
            m_wishes[index].fan = 0;
        }
    }
    HandOver(addressed);
    m_unheard |= addressed;
}

// A room without power misses its STOP, and runs on in the morning with its breaker. One that has still to report may
// have power, unless it was silent before the pause already.
void CIduWindow::TellMissedStops()
{
    m_unheard &= IdusThat([](int n) { return !IsIduHeard(n); });
    const Units missed = m_unheard & IdusThat([](int n) { return IsSilent(IduId(n)) || !IsIduAwaited(n); });
    m_unheard &= ~missed;
    if (missed.any())
        TellText("TXT_IDU_CTR_STOP_MISSED", NameIdus(missed));
}

void CIduWindow::HandOver(Units addressed)
{
    const Units unsent = Unsent();
    for (int index = 0; index < kUnits; ++index) {
        IDU_COMMAND& command = g_IDUCommand[index];
        command.nSelected = addressed[index];
        if (!addressed[index])
            continue;
        const IduSetting setting = SettingOf(index);
        command.keepsMode = setting.mode == OrderedSetting(index).mode && !m_wishes[index].mode &&
                            (command.keepsMode || !unsent[index]);
        command.runMode = setting.mode;
        command.nMode = m_form.code[std::size_t(setting.mode)];
        command.nFan = setting.fan;
        command.nSetTemp = TemperatureOf(index);
        m_wishes[index] = {true}; // until it has gone out, the row shows the command
    }
    g_Parser.Send(kSendMessage, kSendIduCommands);
}

// ---- Showing

void CIduWindow::RefreshPage()
{
    const int last = (UnitCount() - 1) / kRows;
    m_nPage = m_nPage < 0 ? last : m_nPage > last ? 0 : m_nPage;
    // The monitoring page counts its pages of eight.
    m_sheet.Label(kPageTitle).SetText(GetText("TXT_MONTAB_IDU") + Format("%d/%d", 2 * m_nPage + 1, 2 * m_nPage + 2));
    m_sheet.Label(kTemperature).SetText(TemperatureOfSelected());
    const Units notSent = WithOpenWish();
    m_sheet.Any(kNotSent)->Show(notSent.any());
    for (int row = 0; row < kRows; ++row) {
        const int index = kRows * m_nPage + row;
        m_sheet.Any(kRowWish + row)->Show(index < kUnits && notSent[index]);
        RefreshRow(row);
    }
    RefreshReceivers();
}

// "-": they will not all get the same.
std::string CIduWindow::TemperatureOfSelected()
{
    std::optional<int> common;
    for (int index = 0; index < UnitCount(); ++index)
        if (m_wishes[index].selected && common.value_or(TemperatureOf(index)) == TemperatureOf(index))
            common = TemperatureOf(index);
        else if (m_wishes[index].selected)
            return "-";
    return common ? SetTemperatureText(*common) + (g_Setup.Temp == 1 ? " °F" : " °C") : "-";
}

void CIduWindow::RefreshRow(int row)
{
    const int index = kRows * m_nPage + row;
    const IduSetting setting = SettingOf(index);
    const bool there = index < UnitCount(), known = there && setting.mode != Unknown;
    for (const int first : {kRowBox, kRowRoom, kRowSet})
        m_sheet.Any(first + row)->Show(there);
    for (const int first : {kRowMode, kRowFan})
        m_sheet.Any(first + row)->Show(known);
    const IduMode now = SettingOfIdu(index + 1).mode;
    m_sheet.Any(kRowIcon + row)->Show(there && now != Unknown);

    m_sheet.Check(kRowBox + row).SetText(GetText("TXT_HEADER_IDU") + std::to_string(index + 1));
    m_sheet.Check(kRowBox + row).SetCheck(m_wishes[index].selected);
    m_sheet.Label(kRowIcon + row)
        .SetBkImage(now == Cool   ? IDB_DIALOG_IDUCONTROL_OPERATION_COOL
                    : now == Heat ? IDB_DIALOG_IDUCONTROL_OPERATION_HEAT
                                  : IDB_DIALOG_IDUCONTROL_OPERATION_OFF);
    m_sheet.Label(kRowRoom + row).SetText(RoomText(index + 1));
    m_sheet.Label(kRowSet + row).SetText(SetTemperatureText(TemperatureOf(index)));
    if (!known)
        return;
    const std::size_t mode = std::size_t(setting.mode);
    const bool blows = setting.fan >= 1 && setting.fan <= kHighFan;
    m_sheet.Label(kRowMode + row).SetBkIndex(m_form.code[mode]);
    m_sheet.Label(kRowFan + row).SetBkIndex(blows ? 3 * (setting.fan - 1) + m_form.fanColour[mode] : 0);
}

// START also sends to units that are ticked on other pages.
void CIduWindow::RefreshReceivers()
{
    const Units selected = Selected(), byBoth = SelectedForStop(), onlyByStart = selected & ~byBoth;
    m_sheet.Label(kReceivers)
        .SetText(byBoth.any() ? GetText("TXT_IDU_CTR_GOES_TO") + NameIdus(byBoth)
                              : GetText(selected.any() ? "TXT_IDU_CTR_NONE_HERE" : "TXT_IDU_CTR_CHOOSE"));
    m_sheet.Label(kOtherPages).SetText(GetText("TXT_IDU_CTR_OTHER_PAGES") + NameIdus(onlyByStart));
    m_sheet.Any(kOtherPages)->Show(onlyByStart.any());
    m_sheet.Any(kWarning)->Move({20, onlyByStart.any() ? 591 : 573});

    const Units all = Bystanders(selected), silent = Silent(all), others = all & ~silent;
    std::string warning = others.any() ? GetText("TXT_IDU_CTR_GROUP") + NameIdus(others) : "";
    if (const Units blind = silent | (Reached(selected) & BeyondEntered(IduPresence::Unknown) & ~all); blind.any())
        warning += (others.any() ? "\n" : "") + GetText("TXT_IDU_CTR_BLIND") + NameIdus(blind);
    m_sheet.Label(kWarning).SetText(TakesNoCommandsHere() ? "" : warning);
}

// A heat pump cannot heat one room while it cools another.
void CIduWindow::RefreshOffers()
{
    const bool both = ChoosesFreely(m_form) || IsType(m_form.bothTypes);
    for (const int number : {kModeCool, kAllCool})
        m_sheet.Any(number)->Enable(both || OutdoorMode() != kOduHeats);
    for (const int number : {kModeHeat, kAllHeat})
        m_sheet.Any(number)->Enable(both || OutdoorMode() != kOduCools);
    m_sheet.Button(kModeFan).Enable(!IsType(m_form.noFanTypes) || g_Setup.bIduLink);
}
