#include "tools/service/AutoCheck.h"

#include "common/TextTable.h"
#include "proto/ModelTable.h"
#include "tools/ToolLooks.h"

#include <algorithm>

namespace
{
constexpr int kJudgeTimer = 1000, kJudgePeriod = 1000;
constexpr int kRuns = 1, kPassed = 1, kFailed = 2; // state and result of a check

struct Verdicts {
    int needed; // good samples
    int counting, failed, passed;
};
constexpr Verdicts kOutdoor = {30, IDB_DIALOG_AUTO_CHK_ODU_NORMAL, IDB_DIALOG_AUTO_CHK_ODU_NG,
                               IDB_DIALOG_AUTO_CHK_ODU_OK};
constexpr Verdicts kIndoor = {10, IDB_DIALOG_AUTO_CHK_IDU_NORMAL, IDB_DIALOG_AUTO_CHK_IDU_NG,
                              IDB_DIALOG_AUTO_CHK_IDU_OK};

// Takes the sample of these checks, which counts only while all of them run. Gives the icon.
int Judge(std::span<const SELF_CHECK> checks, const Verdicts& verdicts, int& samples, bool& failed)
{
    if (std::ranges::all_of(checks, [](SELF_CHECK check) { return check.nState == kRuns; })) {
        ++samples;
        failed |= std::ranges::any_of(checks, [](SELF_CHECK check) { return check.nResult != kPassed; });
    } else {
        samples = 0;
    }
    return failed ? verdicts.failed : samples >= verdicts.needed ? verdicts.passed : verdicts.counting;
}

constexpr ZtLook kBoxLook = ToolLook::Icon(IDB_DIALOG_AUTO_CHK_BTN);
constexpr ZtRow kControls[] = {
    {ZtKind::Button, CAutoCheck::kSelectAll, Rect::At(12, 363, 0, 0), &ToolLook::kLightButton, "TXT_BTN_SELECTALL"},
    {ZtKind::Button, CAutoCheck::kRefresh, Rect::At(120, 363, 0, 0), &ToolLook::kLightButton, "TXT_MENU1_2_REFRESH"},
    {ZtKind::Button, CAutoCheck::kStart, Rect::At(310, 546, 0, 0), &ToolLook::kStart},
    {ZtKind::Label, 0, Rect::At(305, 587, 70, 20), &ToolLook::kCaption, "TXT_BTN_START"},
};
} // namespace

void CAutoCheck::OnCreate()
{
    constexpr const char* kSensorNames[kSensors] = {"TXT_AUTOCHK_ODU_DISCHARGE_SENSOR", "TXT_AUTOCHK_ODU_PIPE_SENSOR",
                                                    "TXT_AUTOCHK_ODU_SC_SENSOR"};
    const auto addPicture = [this](int number, int x, int y, int picture) {
        Add(ZtKind::Label, number, Rect::At(x, y, 0, 0), {.picture = picture});
        m_pictures[number] = picture;
    };
    SetGround(IDB_DIALOG_AUTO_CHECK, GetText("TXT_MENU6_3_AUTOCHK"), {kMinimise, kClose});
    for (int unit = 0; unit < kOdus; ++unit) {
        const int x = 12 + 327 * unit;
        Add(ZtKind::Check, kOduBox + unit, Rect::At(x + 10, 46, 0, 0), kBoxLook);
        AddLabel(Rect::At(x + 30, 42, 268, 23), ToolLook::kBand, GetText("TXT_ODU") + std::to_string(unit + 1));
        addPicture(kOduIcon + unit, x + 20, 82, kOutdoor.counting);
        AddLabel(Rect::At(x + 90, 89, 52, 20), ToolLook::kCaption, "TXT_AUTOCHK_JUDGMENT");
        for (int sensor = 0; sensor < kSensors; ++sensor) {
            const int y = 68 + 21 * sensor;
            addPicture(kOduState + kSensors * unit + sensor, x + 146, y, IDB_DIALOG_AUTO_CHK_ALARM_NORMAL);
            AddLabel(Rect::At(x + 172, y, 124, 20), ToolLook::kLeftCaption, kSensorNames[sensor]);
            addPicture(kOduResult + kSensors * unit + sensor, x + 300, y, IDB_DIALOG_AUTO_CHK_ALARM_NORMAL);
        }
    }
    for (int unit = 0; unit < kIdus; ++unit) {
        const int x = 20 + 80 * (unit % 8), y = 139 + 104 * (unit / 8);
        Add(ZtKind::Check, kIduBox + unit, Rect::At(x + 4, y + 3, 0, 0), kBoxLook);
        AddLabel(Rect::At(x + 22, y, 54, 21), ToolLook::kBand, GetText("TXT_IDU_STR") + std::to_string(unit + 1));
        addPicture(kIduIcon + unit, x + 10, y + 24, kIndoor.counting);
        AddLabel(Rect::At(x + 8, y + 60, 46, 20), ToolLook::kLeftCaption, "TXT_AUTOCHK_JUDGMENT");
        addPicture(kIduState + unit, x + 55, y + 60, IDB_DIALOG_AUTO_CHK_ALARM_NORMAL);
        AddLabel(Rect::At(x + 8, y + 81, 46, 20), ToolLook::kLeftCaption, "TXT_AUTOCHK_IDU_EEV");
        addPicture(kIduResult + unit, x + 55, y + 81, IDB_DIALOG_AUTO_CHK_ALARM_NORMAL);
    }
    AddAll(kControls);
}

void CAutoCheck::OnCommand(int number)
{
    if (number == kStart && !HasTimer(kJudgeTimer)) {
        SetTimer(kJudgeTimer, kJudgePeriod);
    } else if (number == kSelectAll || number == kRefresh) {
        m_selectAll = number == kSelectAll && !m_selectAll;
        for (int unit = 0; unit < kOdus; ++unit)
            m_sheet.Check(kOduBox + unit).SetCheck(m_selectAll && unit < g_System.UnitOfODU);
        for (int unit = 0; unit < kIdus; ++unit)
            m_sheet.Check(kIduBox + unit).SetCheck(m_selectAll && unit < g_System.UnitOfIDU);
        if (number == kRefresh)
            ResetJudgement();
    }
    CToolDialog::OnCommand(number);
}

void CAutoCheck::OnTimer(int)
{
    for (int unit = 0; unit < std::min(g_System.UnitOfIDU, kIdus); ++unit)
        if (m_sheet.Check(kIduBox + unit).GetCheck())
            JudgeIndoorUnit(unit);
    for (int unit = 0; unit < std::min(g_System.UnitOfODU, kOdus); ++unit)
        if (m_sheet.Check(kOduBox + unit).GetCheck())
            JudgeOutdoorUnit(unit);
}

int CAutoCheck::PictureOf(int number) const
{
    const auto found = m_pictures.find(number);
    return found == m_pictures.end() ? 0 : found->second;
}

void CAutoCheck::ShowPicture(int number, int picture)
{
    m_pictures[number] = picture;
    m_sheet.Label(number).SetBkImage(picture);
}

void CAutoCheck::ShowLamps(SELF_CHECK check, int stateLamp, int resultLamp)
{
    ShowPicture(stateLamp, check.nState == kRuns ? IDB_DIALOG_AUTO_CHK_ALARM_OK : IDB_DIALOG_AUTO_CHK_ALARM_NG2);
    if (check.nState == kRuns)
        ShowPicture(resultLamp, check.nResult == kPassed   ? IDB_DIALOG_AUTO_CHK_ALARM_OK
                                : check.nResult == kFailed ? IDB_DIALOG_AUTO_CHK_ALARM_NG
                                                           : IDB_DIALOG_AUTO_CHK_ALARM_NORMAL);
}

void CAutoCheck::JudgeIndoorUnit(int unit)
{
    const SELF_CHECK& check = g_IduStatus[unit + 1].valveCheck;
    ShowLamps(check, kIduState + unit, kIduResult + unit);
    ShowPicture(kIduIcon + unit, Judge({&check, 1}, kIndoor, m_idu[unit].samples, m_idu[unit].failed));
}

void CAutoCheck::JudgeOutdoorUnit(int unit)
{
    constexpr int kPipeSensor = 1;
    const bool pipeOnly = g_Proto.nModelType == Type::SinglePressure;
    const std::span<const SELF_CHECK> checks = g_OduStatus[unit].aSensorCheck;
    for (int sensor = 0; sensor < kSensors; ++sensor)
        if (!pipeOnly || checks[sensor].nState == kRuns)
            ShowLamps(checks[sensor], kOduState + kSensors * unit + sensor, kOduResult + kSensors * unit + sensor);
    ShowPicture(kOduIcon + unit, Judge(pipeOnly ? checks.subspan(kPipeSensor, 1) : checks, kOutdoor,
                                       m_odu[unit].samples, m_odu[unit].failed));
}

void CAutoCheck::ResetJudgement()
{
    KillTimer(kJudgeTimer);
    for (const auto& [number, picture] : m_pictures)
        ShowPicture(number, number < kIduIcon    ? kOutdoor.counting
                            : number < kOduState ? kIndoor.counting
                                                 : IDB_DIALOG_AUTO_CHK_ALARM_NORMAL);
    for (int unit = 0; unit < kOdus; ++unit) {
        m_odu[unit] = {};
        std::ranges::fill(g_OduStatus[unit].aSensorCheck, SELF_CHECK());
    }
    for (int unit = 0; unit < kIdus; ++unit) {
        m_idu[unit] = {};
        g_IduStatus[unit + 1].valveCheck = {};
    }
}
