#include "app/SaveOption.h"

#include "common/Messages.h"
#include "common/Settings.h"
#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "proto/SettingsFile.h"
#include "proto/State.h"
#include "res/Looks.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace
{
constexpr int kPeriods[] = {2, 4, 6, 8, 10, 60, 120, 180};

constexpr ZtLook kCaption{.font = {Face::Latin, 9, 400}, .text = Look::kText, .align = kAlignMiddle};
constexpr ZtLook kAutoLook{.picture = IDB_DIALOG_SAVE_OPTION_TG, .faces = 3, .disabledThird = true};
constexpr ZtLook kSetLook = ButtonLook(IDB_DIALOG_SAVE_OPTION_BT, 3);
constexpr ZtLook kPeriodLook = DropListLook(IDB_DIALOG_SAVE_OPTION_COMBO);

constexpr ZtRow kRows[] = {
    {ZtKind::Button, CSaveOption::kClose, Rect::At(361, 5, 0, 0), &kCloseLook},
    {ZtKind::Label, 1, Rect::At(18, 42, 105, 18), &kCaption, "Saving Time(min)"},
    {ZtKind::Edit, CSaveOption::kMinutes, Rect::At(18, 64, 99, 24), &kFieldLook},
    {ZtKind::Label, 2, Rect::At(130, 42, 115, 18), &kCaption, "Saving Period(sec)"},
    {ZtKind::Label, 3, Rect::At(250, 42, 66, 18), &kCaption, "Auto(on/off)"},
    {ZtKind::Check, CSaveOption::kAuto, Rect::At(250, 68, 0, 0), &kAutoLook},
    {ZtKind::Button, CSaveOption::kSet, Rect::At(318, 39, 0, 0), &kSetLook, "TXT_BTN_SETTING"},
};
} // namespace

void CSaveOption::OnCreate()
{
    SetTitle(GetText("TXT_PIC_SAVEOPTION"));
    SetBkImage(IDB_DIALOG_SAVE_OPTION_BG);
    m_sheet.Create(*this, kRows, GetText);
    SetEnterButton(kSet);
    SetTabOrder({kMinutes, kPeriod, kAuto, kSet});
    m_sheet.Edit(kMinutes).SetDigitsOnly(true);
    m_sheet.Edit(kMinutes).LimitText(6);
}

void CSaveOption::OnShow(bool shown)
{
    if (shown)
        Refresh();
    CZtDialog::OnShow(shown);
}

void CSaveOption::Refresh()
{
    m_sheet.Edit(kMinutes).SetText(g_Setup.Times ? std::to_string(g_Setup.Times) : "");
    m_sheet.Check(kAuto).SetCheck(g_Setup.PopUp != 0);
    // A period that somebody has written into the file is offered too, or it would be lost.
    std::vector<int> periods(std::begin(kPeriods), std::end(kPeriods));
    auto stored = std::lower_bound(periods.begin(), periods.end(), g_Setup.Period);
    if (stored == periods.end() || *stored != g_Setup.Period)
        stored = periods.insert(stored, g_Setup.Period);
    m_period.DestroyWindow();
    m_period.Create(kPeriod, this, 130, 64, int(periods.size()), -1, true, kPeriodLook, kChoicesLook);
    for (int item = 0; item < m_period.GetItemCount(); ++item) {
        m_period.SetListString(item, std::to_string(periods[std::size_t(item)]));
        m_period.SetListData(item, periods[std::size_t(item)]);
    }
    m_period.SetTopIndex(int(stored - periods.begin()));
}

void CSaveOption::OnCommand(int number)
{
    if (number == kSet && g_bRecording) // it goes on as it has begun
        TellText("TXT_ERROR_SETUP_BUSY");
    else if (number == kSet)
        Apply();
    if (number == kSet || number == kClose)
        Post(kCloseMessage);
}

void CSaveOption::Apply()
{
    g_Setup.Times = ParseInt(m_sheet.Edit(kMinutes).GetText());
    g_Setup.PopUp = m_sheet.Check(kAuto).GetCheck();
    g_Setup.Period = NormalizeSavePeriod(int(m_period.GetListData(m_period.GetTopIndex())));
    SaveSettings();
}
