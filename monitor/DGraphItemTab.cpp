#include "monitor/DGraphItemTab.h"

#include "monitor/DGraphView.h"
#include "monitor/GraphItems.h"
#include "monitor/SectionTabs.h"
#include "platform/core/Text.h"
#include "proto/ItemCollector.h"
#include "proto/SystemState.h"
#include "ztlib/ZtDraw.h"
#include "ztlib/ZtPlotQueue.h"

namespace
{
constexpr Colour kGround = 0xFAFAFA, kText = 0x2E2E2E;
constexpr ZtLook kHead{.font = {Face::Sans, 9, 700}, .text = kText, .align = kAlignMiddle};
constexpr ZtLook kValueHead{.font = kHead.font, .text = kText, .align = kAlignMiddle | kAlignRight};
constexpr ZtLook kName{.font = {Face::Sans, 9, 400}, .text = kText, .align = kAlignMiddle};
constexpr ZtLook kValue{.font = {Face::Sans, 9, 700}, .text = kText, .align = kAlignMiddle | kAlignRight};
constexpr ZtLook kCheck{.picture = IDB_COMCHK_CHECK, .faces = 2, .font = kName.font, .text = kText, .insets = {10}};
constexpr ZtLook kHint{.font = kName.font, .text = Look::kQuiet, .align = kAlignLines | kAlignCentre | kAlignMiddle};

constexpr int kNoItems = 7;
constexpr ZtRow kHeads[] = {
    {ZtKind::Label, 1, Rect::At(7, 2, 24, 18), &kHead, "TXT_DGITEM_HEAD1"},
    {ZtKind::Label, 2, Rect::At(31, 2, 24, 18), &kHead, "TXT_DGITEM_HEAD2"},
    {ZtKind::Label, 3, Rect::At(56, 2, 28, 18), &kHead, "TXT_DGITEM_HEAD3"},
    {ZtKind::Label, 4, Rect::At(86, 2, 28, 18), &kHead, "TXT_DGITEM_HEAD4"},
    {ZtKind::Label, 5, Rect::At(116, 2, 132, 18), &kHead, "TXT_DGITEM_HEAD5"},
    {ZtKind::Label, 6, Rect::At(248, 2, 58, 18), &kValueHead, "TXT_DGITEM_HEAD6"},
    {ZtKind::Label, kNoItems, Rect::At(4, 40, 304, 60), &kHint, "TXT_DGITEM_NONE"},
};

// From 0. The summary holds all outdoor units in one cell, the other tables have a column for each.
int OduOf(const GRAPH_ITEM& item)
{
    if (item.section == 1)
        return OduOfValue(item.value, g_ItemStore.Find(1, 1, item.unit, item.row, item.column)->nCount);
    return g_System.UnitOfODU > 1 && item.column >= 3 && item.column <= 5 ? item.column - 2 : 0;
}

std::string NameOf(const GRAPH_ITEM& item)
{
    const std::string& label = g_ItemStore.GetText(1, item.section, item.unit, item.row, item.column);
    return item.value > 0 ? Format("%s#%d", label.c_str(), item.value + 1) : label;
}
} // namespace

void CDGraphItem::SetColour(int index)
{
    colour = index;
    swatch.SetImageList(ZtCopyBitmap(GetPicture(IDB_COLORTBL_000000 + index), {45, 15}), 3);
}

CDGraphItemTab::CDGraphItemTab(int index, const CZtPlotQueue& queue, CDGraphView& view)
    : m_first(index * kRows), m_queue(queue), m_view(view)
{
    SetBkColor(kGround);
    SetBorder(1, Look::kLine);
}

void CDGraphItemTab::OnCreate()
{
    m_sheet.Create(*this, kHeads, GetText);
}

void CDGraphItemTab::Rebuild()
{
    m_rows.clear();
    const int count = std::clamp(int(g_GraphItems.size()) - m_first, 0, kRows);
    m_sheet.Label(kNoItems).Show(g_GraphItems.empty());
    for (int i = 0; i < count; ++i) {
        const GRAPH_ITEM& item = g_GraphItems[std::size_t(m_first + i)].item;
        const int y = 20 + 20 * i;
        CDGraphItem& row = m_rows.emplace_back();
        row.drawn.SetText(std::to_string(i + 1));
        row.drawn.Create(kFirstCheck + i, this, 9, y + 2, kCheck);
        row.SetColour(kItemColours[std::size_t(i)]);
        row.swatch.Create(kFirstSwatch + i, this, 60, y + 2);
        row.unit.SetText(OduHeading(OduOf(item)));
        row.unit.Create(0, this, Rect::At(88, y + 1, 26, 18), kName);
        row.name.SetText(NameOf(item));
        row.name.Create(0, this, Rect::At(116, y + 1, 132, 18), kName);
        row.value.Create(0, this, Rect::At(248, y + 1, 58, 18), kValue);
    }
}

void CDGraphItemTab::ShowValues(int queueRow)
{
    int column = m_first;
    for (CDGraphItem& row : m_rows) {
        const double value = queueRow >= 0 ? m_queue.GetData(column, queueRow) : kNoValue;
        row.value.SetText(std::isnan(value) ? "" : Format("%.2f", value));
        ++column;
    }
}

void CDGraphItemTab::OnCommand(int number)
{
    if (const int row = number - kFirstCheck; row >= 0 && row < GetRowCount()) {
        CZtCheck& drawn = Row(row).drawn;
        if (!m_view.ToggleSeries(m_first + row, drawn.GetCheck()))
            drawn.SetCheck(false);
    }
    if (const int row = number - kFirstSwatch; row >= 0 && row < GetRowCount())
        m_view.ChooseColour(m_first + row);
}
