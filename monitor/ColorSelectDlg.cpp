#include "monitor/ColorSelectDlg.h"

#include "common/TextTable.h"
#include "monitor/DGraphView.h"
#include "res/Looks.h"

#include <utility>

void CColorSelectDlg::Open(int item)
{
    if (std::exchange(m_item, item) == item || !IsShown())
        Toggle(&m_view);
}

void CColorSelectDlg::OnCreate()
{
    SetTitle(GetText("TXT_PIC_GRAPH_COLOUR"));
    SetBkImage(IDB_GRAPH_COLOR_SELECT_BG);
    m_close.Create(kClose, this, 352, 5, kCloseLook);
    constexpr int kInRow = 14;
    for (int i = 0; i < int(m_swatches.size()); ++i)
        m_swatches[std::size_t(i)].Create(kFirstSwatch + i, this, 25 + 24 * (i % kInRow), 43 + 24 * (i / kInRow),
                                          {.picture = IDB_COLORTBL_000000 + i, .faces = 3});
}

void CColorSelectDlg::OnCommand(int number)
{
    if (number >= kFirstSwatch)
        m_view.SetItemColour(m_item, number - kFirstSwatch);
    Show(false);
}
