#include "app/AlarmBox.h"

#include "common/TextTable.h"
#include "proto/UnitReports.h"
#include "tools/ToolLooks.h"

#include <algorithm>

namespace
{
constexpr ZtLook kListLook{.font = {Face::Sans, 11, 700}, .ground = kWhite, .insets = {8, 6, 2, 2}};
constexpr ZtLook kOkLook = ButtonLook(IDB_DIALOG_START_BT);
constexpr ZtRow kRows[] = {
    {ZtKind::Label, CAlarmBox::kHint, Rect::At(14, 204, 332, 20), &ToolLook::kCaption},
    {ZtKind::Button, CAlarmBox::kOk, Rect::At(135, 230, 0, 0), &kOkLook, "TXT_BTN_OK"},
};
} // namespace

void CAlarmBox::Tell(Window& owner, std::string text, NoteOf of)
{
    if (!Exists())
        CreatePopup(&owner, 0, 0, false);
    if (!IsShown()) {
        m_list.Clear();
        m_lines.clear();
    }
    Show();
    std::ranges::replace(text, '\n', ' ');
    m_lines.push_back({of, BreakNumber(), text + '\n'});
    m_list.LogPrintf("%s\n", text.c_str());
}

void CAlarmBox::Forget(NoteOf of, std::optional<int> since)
{
    if (!std::erase_if(m_lines, [&](const Line& line) { return line.of == of && line.machineBreak != since; }))
        return;
    if (m_lines.empty())
        Show(false);
    m_list.Clear();
    for (const Line& line : m_lines)
        m_list.LogPrintf("%s", line.text.c_str());
}

void CAlarmBox::OnCreate()
{
    SetGround(Size{360, 272}, GetText(m_title), {.minimise = 0});
    AddAll(kRows);
    m_sheet.Label(kHint).SetText(GetText(m_hint));
    SetEnterButton(kOk);
    m_list.Create(kList, this, {14, 42, 346, 198}, kListLook);
    m_list.SetTextColor(m_alert ? Look::kAlert : Look::kText);
    ZtLoadScroll(m_list, IDB_COMSCR_SCROLLBAR);
}

void CAlarmBox::OnCommand(int number)
{
    if (number == kOk)
        Post(kCloseMessage);
    CToolDialog::OnCommand(number);
}
