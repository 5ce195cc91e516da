#include "app/CommSelect.h"

#include "proto/State.h"
#include "res/Ids.h"

namespace
{
struct Choice {
    int number;
    int picture;
    int x;
    int runMode;
};
constexpr Choice kChoices[] = {
    {1502, IDB_DIALOG_COMMSELECT_BT_MONITORING, 96, 0},
    {1503, IDB_DIALOG_COMMSELECT_BT_LOADING, 203, 2},
    {1505, IDB_DIALOG_COMMSELECT_BT_PDFDOWN, 310, 3},
    {1504, IDB_DIALOG_COMMSELECT_BT_UPGRADE, 417, 4},
};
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
}

void CCommSelect::OnCommand(int number)
{
    for (const Choice& choice : kChoices) {
        if (choice.number != number)
            continue;
        g_RunMode = choice.runMode;
        Post(kCloseMessage);
    }
}
