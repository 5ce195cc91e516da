#include "monitor/DGraphView.h"

#include "common/Messages.h"
#include "common/TextTable.h"
#include "monitor/SelectAxisDlg.h"
#include "monitor/SelectItemDlg.h"
#include "platform/core/Text.h"
#include "proto/SystemState.h"
#include "res/Looks.h"

#include <cmath>

namespace
{
using View = CDGraphView;
constexpr int kGraphMessage = kUserMessage + 500;
constexpr int kPositions = 1000; // of the upper slider
constexpr int kItemTabCount = int(kMostGraphItems) / CDGraphItemTab::kRows;

constexpr ZtLook kButton{.picture = IDB_GRAPH_BUTTON, .faces = 2, .font = {Face::Sans, 10, 500}, .text = Look::kText};
constexpr ZtLook kCaption{.font = {Face::Sans, 9, 500}, .text = Look::kQuiet};
constexpr ZtLook kTraced{.picture = IDB_GRAPH_TRACE_EDIT, .font = {Face::Sans, 10, 700}};
constexpr ZtLook kTimeLook{.picture = IDB_GRAPH_TIME_EDIT, .font = {Face::Sans, 10, 700}};

constexpr ZtRow kControls[] = {
    {ZtKind::Button, View::kAxes, Rect::At(65, 540, 0, 0), &kButton, "TXT_DGITEM_SETTING1"},
    {ZtKind::Button, View::kItems, Rect::At(165, 540, 0, 0), &kButton, "TXT_DGITEM_SETTING2"},
    {ZtKind::Button, View::kUnzoom, Rect::At(15, 618, 0, 0), &kButton, "TXT_DGITEM_HANDLING2"},
    {ZtKind::Button, View::kZoom, Rect::At(115, 618, 0, 0), &kButton},
    {ZtKind::Button, View::kPan, Rect::At(215, 618, 0, 0), &kButton},
    {ZtKind::Button, View::kTrace, Rect::At(329, 540, 0, 0), &kButton},
    {ZtKind::Label, 0, Rect::At(329, 596, 90, 20), &kCaption, "TXT_DGITEM_ANALYSIS3"},
    {ZtKind::Label, View::kTracedValue, Rect::At(329, 619, 0, 0), &kTraced},
    {ZtKind::Label, View::kTime, Rect::At(528, 619, 0, 0), &kTimeLook},
    {ZtKind::Label, 0, Rect::At(445, 596, 315, 20), &kCaption, "TXT_DGITEM_TIME"},
};

// Rows shown. Of live values: two hours at the left end of the lower slider, one minute at its right.
int SpanAt(int position)
{
    return std::max(View::kRows - position, 60) / 2;
}
} // namespace

CDGraphView::CDGraphView(SampleQueue& queue) : m_queue(queue), m_colours(*this)
{
    SetBkImage(IDB_GRAPH_CONTROL_BG);
    SetBorder(1, Look::kLine);
}

void CDGraphView::OnCreate()
{
    m_axes = InitAxisSettings();
    CreateGraph();
    m_sheet.Create(*this, kControls, GetText);
    m_position.Create(kPosition, this, 445, 538, {IDB_BUFTIME_SLIDER, 25, 19, 10, 1, 276, true});
    m_position.SetRange(0, kPositions);
    m_span.Create(kSpan, this, 445, 571, {IDB_VIEWTIME_SLIDER, 15, 19, 10, 1, 276});
    m_span.SetRange(0, kRows);
    m_tabs.Create(kItemTabs, this, {784, 4}, 0, TabLook(IDB_MONTAB_ITEM), kItemTabCount);
    for (int i = 0; i < kItemTabCount; ++i) {
        CDGraphItemTab& tab = m_itemTabs.emplace_back(i, m_queue, *this);
        tab.Create(this, 784, 30, 316, 626, false);
        m_tabs.SetTab(i, &tab, Format("ITEM %d", i + 1));
    }
    SetTabOrder({kAxes, kItems, kUnzoom, kZoom, kPan, kTrace, kPosition, kSpan});
    UpdateModeButtons();
    ShowTime();
}

void CDGraphView::CreateGraph()
{
    m_graph.SetBorder(1, Look::kLine);
    m_graph.SetPlotBorder(1, Look::kLine);
    DressGraph(m_graph);
    m_graph.SetTraceLineColor(0x0000FF);
    m_graph.Create(this, kGraphMessage, kMostSeries, 9, 9, 766, 495);
    m_graph.SetRange(0, 0, float(SpanAt(0)), 1000);
    m_graph.SetQueue(&m_queue);
}

CDGraphItem* CDGraphView::Item(int item)
{
    const int tab = item / CDGraphItemTab::kRows, row = item % CDGraphItemTab::kRows;
    if (item < 0 || tab >= int(m_itemTabs.size()) || row >= m_itemTabs[std::size_t(tab)].GetRowCount())
        return nullptr;
    return &m_itemTabs[std::size_t(tab)].Row(row);
}

// A zoom or a cross on rows that are gone would hide those that come, and one in other units leads elsewhere.
void CDGraphView::EndModes()
{
    m_graph.SetZoom(false, true);
    m_graph.SetPanning(false);
    m_graph.SetTrace(false);
    UpdateModeButtons();
}

void CDGraphView::ResetView()
{
    m_colours.Show(false);
    EndModes();
    m_graph.ClearAxisInfo();
    m_position.SetPos(0);
    for (CDGraphItemTab& tab : m_itemTabs)
        tab.Rebuild();
    if (!Item(m_tabs.GetActive() * CDGraphItemTab::kRows))
        m_tabs.SetActive(0);
}

void CDGraphView::DisplayUnitsChanged()
{
    if (dynamic_cast<CSelectAxisDlg*>(m_dialog.get())) // holds ranges in the old units
        m_dialog.reset();
    EndModes();
    const AxisSettings home = InitAxisSettings();
    for (const AxisKind kind : {kTempAxis, kPressAxis, kFluxAxis}) {
        AxisSetting& axis = m_axes[kind];
        axis = {axis.shown, home[kind].min, home[kind].max};
        m_graph.SetAxisRange(m_graph.FindAxisGroupIndex(kind), {float(axis.min), float(axis.max)});
    }
}

// ---- Series

int CDGraphView::FreeBand()
{
    std::array<bool, kAxisBands> used{};
    for (int item = 0; const CDGraphItem* const row = Item(item); ++item) {
        if (row->band >= 0)
            used[std::size_t(row->band)] = true;
    }
    return int(std::find(used.begin(), used.end() - 1, false) - used.begin());
}

bool CDGraphView::ToggleSeries(int item, bool on)
{
    CDGraphItem* const row = Item(item);
    const int series = m_graph.FindAxisIndex(item);
    if (!row || item >= int(g_GraphItems.size()) || on == (series >= 0))
        return true;
    if (!on) {
        row->band = -1;
        m_graph.DelAxisInfo(series);
        return true;
    }
    if (m_graph.GetAxisCount() >= kMostSeries) {
        MessageBoxF("%s", FillNumber(GetText("TXT_TOOMANY_GRAPH"), kMostSeries).c_str());
        return false;
    }
    const int type = g_GraphItems[std::size_t(item)].type, kind = AxisKindOfType(type);
    if (kind < 0) {
        MessageBoxF("%s (type=%d)", GetText("TXT_GTYPE_UNKNOWN").c_str(), type);
        return false;
    }
    const AxisSetting& setting = m_axes[std::size_t(kind)];
    AXIS_INFO line = GetAxis(kind, false);
    line.nColumn = item;
    line.fMin = float(setting.min);
    line.fMax = float(setting.max);
    line.bShowAxis = setting.shown;
    line.crLine = kLineColours[std::size_t(row->colour)];
    const int band = line.bDigital ? FreeBand() : -1;
    if (line.bDigital) {
        line.nOnLevel = GetAxisBand(band).on;
        line.nOffLevel = GetAxisBand(band).off;
    }
    if (m_graph.AddAxisInfo(line) < 0)
        return false;
    row->band = band;
    return true;
}

void CDGraphView::ChooseColour(int item)
{
    m_colours.Open(item);
}

void CDGraphView::SetItemColour(int item, int colour)
{
    if (CDGraphItem* const row = Item(item)) {
        row->SetColour(colour);
        m_graph.SetLineColor(m_graph.FindAxisIndex(item), kLineColours[std::size_t(colour)]);
    }
}

void CDGraphView::SetAxes(const AxisSettings& axes)
{
    for (int group = 0; group < m_graph.GetAxisGroupCount(); ++group) {
        const auto kind = std::size_t(m_graph.GetAxisGroupCode(group));
        const AxisSetting &from = m_axes[kind], &to = axes[kind];
        m_graph.ShowAxis(group, to.shown);
        if (to.min != from.min || to.max != from.max)
            m_graph.SetAxisRange(group, {float(to.min), float(to.max)});
    }
    m_axes = axes;
}

// ---- Buttons and sliders

void CDGraphView::ClosePopups()
{
    m_dialog.reset();
    m_colours.Show(false);
}

void CDGraphView::OnCommand(int number)
{
    switch (number) {
    case kAxes:
    case kItems:
        ClosePopups();
        if (number == kAxes)
            m_dialog = std::make_unique<CSelectAxisDlg>(*this);
        else
            m_dialog = std::make_unique<CSelectItemDlg>(g_System.UnitOfODU, *this);
        m_dialog->CreatePopup(this, 0, 0, true, true);
        break;
    case kUnzoom:
        m_graph.SetZoom(false, true);
        break;
    case kZoom:
        m_graph.SetZoom(!m_graph.GetZoom(), false);
        break;
    case kPan:
        m_graph.SetPanning(!m_graph.GetPanning());
        break;
    case kTrace:
        m_graph.SetTrace(!m_graph.GetTrace());
        break;
    }
    UpdateModeButtons();
}

Param CDGraphView::OnMessage(int message, Param a, Param b)
{
    switch (message) {
    case kGraphMessage:
        OnTraceMove(int(a & 0xFFFF), int(a >> 16), b);
        return 0;
    case kScrollMessage:
        OnHScroll(int(b), int(a));
        return 0;
    case kDialogDone:
        ClosePopups();
        return 0;
    }
    return CZtDialog::OnMessage(message, a, b);
}

void CDGraphView::OnHScroll(int slider, int position)
{
    if (slider == kPosition)
        m_graph.Gotox(float(int((kRows - m_graph.GetxScale()) * float(position) / kPositions)));
    else if (m_graph.IsZoomed())
        m_span.ResetPos();
    else
        m_graph.Rescalex(float(SpanAt(position)));
}

void CDGraphView::OnTraceMove(int notice, int part, Param value)
{
    switch (notice) {
    case kGraphRange:
        if (const float room = kRows - m_graph.GetxScale(); value & 2)
            m_position.SetPos(room > 0 ? int(std::lround(m_graph.GetxMin() * kPositions / room)) : 0);
        [[fallthrough]];
    case kGraphRows:
        ShowTime();
        break;
    case kGraphMouse:
        UpdateModeButtons();
        break;
    case kGraphTrace:
        if (!m_graph.GetTrace()) // told before it ended
            break;
        if (const double traced = m_graph.GetTraceValue(); part == 0)
            m_sheet.Label(kTracedValue).SetText(value && !std::isnan(traced) ? Format("%G", traced) : "");
        else
            ShowValues(int(value));
        break;
    }
}

// Where the view begins, from the oldest row on, and how much it shows.
void CDGraphView::ShowTime()
{
    m_position.SetGaugePos(m_queue.GetCount() * kPositions / kRows);
    const int start = std::max(int(m_graph.GetxMin()), 0), span = int(std::lround(m_graph.GetxScale()));
    const auto timeOf = [this](int from, int to) { return ZtGetStrTimeStamp(m_queue.Duration(from, to)); };
    m_sheet.Label(kTime).SetText(timeOf(0, start) + '(' + timeOf(start, start + span) + ')');
}

void CDGraphView::ShowValues(int queueRow)
{
    for (CDGraphItemTab& tab : m_itemTabs)
        tab.ShowValues(queueRow);
}

void CDGraphView::UpdateModeButtons()
{
    m_sheet.Button(kUnzoom).Enable(m_graph.IsZoomed());
    m_sheet.Button(kZoom).SetText(GetText(m_graph.GetZoom() ? "TXT_DGITEM_HANDLING2" : "TXT_DGITEM_HANDLING1"));
    m_sheet.Button(kPan).SetText(GetText(m_graph.GetPanning() ? "TXT_DGITEM_HANDLING4" : "TXT_DGITEM_HANDLING3"));
    m_sheet.Button(kTrace).SetText(GetText(m_graph.GetTrace() ? "TXT_DGITEM_ANALYSIS2" : "TXT_DGITEM_ANALYSIS1"));
    if (!m_graph.GetTrace()) {
        m_sheet.Label(kTracedValue).SetText("");
        ShowValues(-1);
    }
}
