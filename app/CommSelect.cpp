#include "app/CommSelect.h"

#include "proto/State.h"
#include "res/Looks.h"

namespace
{
struct Choice {
    int number;
    int picture;
    int x;
    int runMode;
};
constexpr Choice kChoices[] = {
    {1502, IDB_DIALOG_COMMSELECT_BT_MONITORING, 96, kRunMonitoring},
    {1503, IDB_DIALOG_COMMSELECT_BT_LOADING, 203, kRunRecordings},
    {1505, IDB_DIALOG_COMMSELECT_BT_PDFDOWN, 310, kRunManualDownload},
    {1504, IDB_DIALOG_COMMSELECT_BT_UPGRADE, 417, kRunProgramUpdate},
};
constexpr int kMinimise = 1500, kClose = 1501;
} // namespace

int CCommSelect::DoModal(Window* owner)
{
    if (CreatePopup(owner, 0, 0, false, true)) {
        Move({0, 0});
        RunModal();
        DestroyWindow();
    }
    return g_RunMode;
}

void CCommSelect::OnCreate()
{
    SetTitle("VARO");
    SetBkImage(IDB_DIALOG_COMMSELECT_BG);
    CZtButton* button = m_buttons;
    for (const Choice& choice : kChoices)
        (button++)->Create(choice.number, this, choice.x, 260,
                           {.picture = choice.picture, .faces = 3, .disabledThird = true});
    m_minimise.Create(kMinimise, this, 553, 5, kMinimiseLook);
    m_close.Create(kClose, this, 573, 5, kCloseLook);
    SetEnterButton(kChoices[0].number);
    SetTabOrder({kChoices[0].number, kChoices[1].number, kChoices[2].number, kChoices[3].number});
}

void CCommSelect::OnCommand(int number)
{
    if (number == kMinimise || number == kClose)
        Post(number == kClose ? kCloseMessage : kMinimiseMessage);
    for (const Choice& choice : kChoices) {
        if (choice.number != number)
            continue;
        g_RunMode = choice.runMode;
        Post(kCloseMessage);
    }
}
