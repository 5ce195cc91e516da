#include "app/TitleBar.h"

#include "common/Messages.h"
#include "common/TextTable.h"
#include "proto/Model.h"
#include "res/Looks.h"

namespace
{
constexpr int kFirstMenu = 1000, kMinimise = 1500, kClose = 1501;

constexpr ZtLook kMenuLook{.picture = IDB_TITCMB_MENU,
                           .faces = 4,
                           .font = {Face::Sans, 10, 600},
                           .text = kWhite,
                           .textHover = kHighlightColour,
                           .textDisabled = 0x828282,
                           .insets = {3, 3, 13, 0},
                           .align = kAlignCentre};
constexpr ZtListLook kListLook{.font = {Face::Sans, 10, 600},
                               .text = kWhite,
                               .inactive = 0x828282,
                               .cursorText = kHighlightColour,
                               .cursor = kWhite,
                               .ground = Look::kButton,
                               .border = 1,
                               .borderColour = kWhite,
                               .lineHeight = 20,
                               .margins = {2, 2, 2, 2},
                               .padding = {10, 3, 10, 3}};
} // namespace

void CTitleBar::OnCreate()
{
    SetBkImage(IDB_TITLEBAR_BK);
    UpdateMenus();
    m_minimise.Create(kMinimise, this, 1217, 5, kMinimiseLook);
    m_close.Create(kClose, this, 1237, 5, kCloseLook);
}

void CTitleBar::UpdateMenus()
{
    for (int n = 0; n < kMenus; ++n) {
        const Menu& menu = g_Menus[n];
        CZtTinyCombo& title = m_menus[n];
        int items = int(menu.items.size());
        if (n == kLabMenu) {
            if (g_bPlayback)
                items = kLabItemsOfRecording;
            if (!g_bLabMenu || title.GetItemCount() != items)
                title.DestroyWindow();
            if (!g_bLabMenu)
                continue;
        }
        if (!title.Exists()) {
            title.SetText(GetText(menu.title));
            title.Create(kFirstMenu + n, this, 72 + 87 * n, 4, items, 0, false, kMenuLook, kListLook);
            title.SetChain(m_menus);
        }
        title.Enable(menu.IsActive());
        for (int i = 0; i < items; ++i) {
            title.SetListString(i, GetText(menu.items[i].Text()));
            title.SetListActiveItem(i, menu.items[i].IsActive());
        }
    }
}

void CTitleBar::SetReportItemActive(bool active)
{
    if (CurrentModel().Has(Feature::AnyAeris5))
        m_menus[kReportMenu].SetListActiveItem(kReportItem, active);
}

void CTitleBar::OnCommand(int number)
{
    if (number == kMinimise) {
        Minimise();
    } else if (number == kClose) {
        Parent()->Parent()->Post(kCloseMessage);
    } else if (number >= kFirstMenu && number < kFirstMenu + kMenus) {
        const int menu = number - kFirstMenu;
        m_menus[menu].SetDropList(false);
        PostToView(kViewMenu, menu << 16 | m_menus[menu].GetLastClickItem());
    }
}

bool CTitleBar::OnPress(const Pointer&)
{
    DragTopWindow();
    return true;
}
