#include "monitor/SelectItemDlg.h"

#include "common/Messages.h"
#include "monitor/DGraphView.h"
#include "monitor/DetailGraph.h"
#include "monitor/SectionTabs.h"
#include "monitor/UxLabel.h"
#include "platform/core/Text.h"
#include "proto/ItemCollector.h"
#include "proto/SystemState.h"
#include "res/Grids.h"

namespace
{
constexpr int kSummary = 1;
constexpr int kFirstBox = 1000;
constexpr int kBoxSize = 15;

struct Ground {
    int section, several, one; // by the number of outdoor units
};
constexpr Ground kGrounds[] = {
    {1, IDB_SELITEM_SEC1_BK, IDB_SELITEM_SEC1_BK},    {3, IDB_SELITEM_SEC3_BK, IDB_SELITEM_SEC3ONE_BK},
    {4, IDB_SELITEM_SEC4_BK, IDB_SELITEM_SEC4ONE_BK}, {5, IDB_SELITEM_SEC5_BK, IDB_SELITEM_SEC5ONE_BK},
    {8, IDB_SELITEM_SEC8_BK, IDB_SELITEM_SEC8ONE_BK},
};

const GridPlan& GridOf(int section, int oduCount)
{
    const Ground& ground = *std::ranges::find(kGrounds, section, &Ground::section);
    return GetGridPlan(oduCount > 1 ? ground.several : ground.one);
}

constexpr ZtLook kHeading{.font = kCellFont};
constexpr ZtLook kLabel{.font = kCellFont, .insets = {4, 0, 0, 0}, .align = kAlignMiddle};
constexpr ZtLook kBox{.picture = IDB_COMCHK_CHECK, .faces = 2, .font = kCellFont, .insets = {2}};
constexpr ZtLook kOkLook{.picture = IDB_DIALOG_UPDATE_BT_OK, .faces = 3};

// Three columns, so that the dialog finds room on a laptop. In the order of kSectionTabs.
constexpr Point kTabPlaces[] = {{14, 36}, {282, 36}, {604, 36}, {14, 299}};
constexpr Point kSummaryPlace = {282, 245};
constexpr int kPageBelowTabs = 26;

constexpr ZtRow kButtons[] = {
    {ZtKind::Button, CSelectItemDlg::kClose, Rect::At(903, 5, 0, 0), &kCloseLook},
    {ZtKind::Button, CSelectItemDlg::kOk, Rect::At(852, 528, 0, 0), &kOkLook},
};
} // namespace

CSelItemCheck::CSelItemCheck(int oduCount, int section, int unit, ItemKeys& chosen)
    : m_oduCount(oduCount), m_section(section), m_unit(unit), m_grid(GridOf(section, oduCount)), m_chosen(chosen)
{
    SetBkImage(m_grid.picture);
}

void CSelItemCheck::OnCreate()
{
    if (m_section == kSummary)
        AddSummary();
    else
        AddTable();
}

// One row for each of its pairs of label and cell, and a box for each number in the cell.
void CSelItemCheck::AddSummary()
{
    constexpr int kRowsOfSummary = 4;
    for (int i = 0; i < m_grid.Rows(); ++i) {
        const int row = i % kRowsOfSummary + 1, column = i / kRowsOfSummary * 2 + 2;
        const std::string& label = g_ItemStore.GetText(1, kSummary, m_unit, row, column);
        AddLabel(m_grid.Field(i, 0), kLabel, label);
        const ITEM_VALUE* const cell = g_ItemStore.Find(1, kSummary, m_unit, row, column);
        const int values = label.empty() || !cell ? 0 : std::min(cell->nCount, m_oduCount > 1 ? 4 : 3);
        for (int value = 0; value < values; ++value) {
            const Rect field = m_grid.Field(i, value + 1);
            AddBox({field.left + 2, field.top + 2}, {kSummary, m_unit, row, column, value},
                   values > 1 ? OduHeading(OduOfValue(value, cell->nCount)) : "");
        }
    }
}

void CSelItemCheck::AddTable()
{
    for (int c = 0; c < m_grid.Columns(); ++c) {
        // With one outdoor unit both sub-sections stand side by side.
        const int unit = m_oduCount > 1 ? m_unit : c / 2 + 1, column = (m_oduCount > 1 ? c : c % 2) + 1;
        if (column - 1 > std::max(m_oduCount, 1))
            break;
        if (!m_grid.IsLabel(c))
            AddLabel(m_grid.Heading(c), kHeading, g_ItemStore.GetText(1, m_section, unit, 0, column));
        for (int row = 1; row <= m_grid.Rows(); ++row) {
            const std::string& label = g_ItemStore.GetText(1, m_section, unit, row, 1);
            const Rect field = m_grid.Field(row - 1, c);
            if (label.empty())
                continue;
            if (m_grid.IsLabel(c)) {
                AddLabel(field, kLabel, label);
                continue;
            }
            const int values = g_ItemStore.HasSeveralValues(1, m_section, unit, row, 1) ? 2 : 1;
            constexpr int kStep = kBoxSize + 4;
            const int left = field.left + (field.Width() - kBoxSize - (values - 1) * kStep) / 2;
            for (int value = 0; value < values; ++value)
                AddBox({left + value * kStep, field.top + 2}, {m_section, unit, row, column, value});
        }
    }
}

void CSelItemCheck::AddLabel(Rect place, const ZtLook& look, std::string_view text)
{
    CZtStatic& label = m_labels.emplace_back();
    label.SetText(text);
    label.Create(0, this, place, look);
}

void CSelItemCheck::AddBox(Point place, const GRAPH_ITEM& item, std::string_view caption)
{
    const int number = kFirstBox + int(m_boxes.size());
    Box& box = m_boxes.emplace_back();
    box.key = GraphItemKey(item);
    box.check.SetText(caption);
    box.check.SetCheck(std::ranges::find(m_chosen, box.key) != m_chosen.end());
    box.check.Create(number, this, place.x, place.y, kBox);
}

CZtCheck* CSelItemCheck::BoxOf(const GRAPH_ITEM& item)
{
    const auto box = std::ranges::find(m_boxes, GraphItemKey(item), &Box::key);
    return box == m_boxes.end() ? nullptr : &box->check;
}

void CSelItemCheck::OnCommand(int number)
{
    Box& box = m_boxes[std::size_t(number - kFirstBox)];
    if (!box.check.GetCheck()) {
        RemoveKey(m_chosen, box.key);
    } else if (!AddKey(m_chosen, box.key)) {
        box.check.SetCheck(false);
        MessageBoxF("%s", FillNumber(GetText("TXT_TOOMANY_GRAPH_ITEM"), int(kMostGraphItems)).c_str());
    }
}

// ---- The dialog

void CSelectItemDlg::OnCreate()
{
    SetTitle(GetText("TXT_PIC_GRAPH_ITEMS"));
    SetBkImage(IDB_DIALOG_GRAPH_ITEM);
    m_sheet.Create(*this, kButtons);
    SetEnterButton(kOk);
    m_chosen = CopyGraphSelection();
    AddPage(AddTabs(kSummaryPlace, TabLook(IDB_MONTAB_DEFAULT), 1), kSummary, 0, GetText("TXT_MONTAB_SEC1"));
    const bool several = m_oduCount > 1;
    const Point* place = kTabPlaces;
    for (const SectionTabs& section : kSectionTabs) {
        CZtTabCtrl& tabs = AddTabs(*place++, section.Look(several), several ? 2 : 1);
        for (int tab = 0; tab < tabs.GetCount(); ++tab)
            AddPage(tabs, section.section, tab, section.Caption(several, tab));
    }
    // Nobody could untick a value of a unit that is no longer there. Empty cells of the summary have no boxes either.
    std::erase_if(m_chosen, [this](ItemKey key) {
        const GRAPH_ITEM item = GraphItemOfKey(key);
        const int values = g_ItemStore.Find(1, item.section, item.unit, item.row, item.column)->nCount;
        return item.section == kSummary ? values > 0 && item.value >= values
                                        : item.column - 1 > std::max(m_oduCount, 1);
    });
    m_before = m_chosen;
}

CZtTabCtrl& CSelectItemDlg::AddTabs(Point place, const ZtLook& look, int count)
{
    const int number = kFirstTabs + int(m_tabs.size());
    m_tabs.emplace_back().Create(number, this, place, 0, look, count);
    return m_tabs.back();
}

void CSelectItemDlg::AddPage(CZtTabCtrl& tabs, int section, int tab, std::string_view caption)
{
    CSelItemCheck& page = m_pages.emplace_back(m_oduCount, section, tab + 1, m_chosen);
    page.Create(this, tabs.Place().left, tabs.Place().top + kPageBelowTabs, false);
    tabs.SetTab(tab, &page, caption);
}

CZtCheck* CSelectItemDlg::BoxOf(const GRAPH_ITEM& item)
{
    for (CSelItemCheck& page : m_pages) {
        if (CZtCheck* const box = page.BoxOf(item))
            return box;
    }
    return nullptr;
}

void CSelectItemDlg::OnCommand(int number)
{
    if (number == kOk && !SameKeySet(m_before, m_chosen)) {
        ApplyGraphSelection(m_chosen);
        m_view.Parent()->Send(CDetailGraph::kResetMessage);
    }
    if (number == kOk || number == kClose)
        OnClose();
}

void CSelectItemDlg::OnClose()
{
    m_view.Post(CDGraphView::kDialogDone);
}
