#include "monitor/Monitoring.h"

#include "common/Messages.h"
#include "common/Names.h"
#include "common/TextTable.h"
#include "monitor/MonIndexStrip.h"
#include "monitor/MonMiniGraph.h"
#include "monitor/MonTblSec.h"
#include "monitor/MonTblSec2.h"
#include "monitor/SectionTabs.h"
#include "platform/core/Text.h"
#include "proto/Model.h"
#include "res/Looks.h"

namespace
{
// Numbers of the controls
enum : int { kUnitTabs = 1000, kGraphTabs = 1004, kIduMore = 1005, kHeatRecovery = 1006 };

// In the order of kSectionTabs.
struct SectionPlace {
    int tabs; // number of the control
    Point tabPlace, page;
};
constexpr SectionPlace kSectionPlaces[] = {
    {1001, {540, 6}, {540, 33}},
    {1002, {805, 6}, {804, 33}},
    {1003, {805, 207}, {804, 234}},
    {1008, {540, 275}, {540, 302}},
};

constexpr Rect kGraphPlace = Rect::At(6, 425, 793, 267);
constexpr Point kLegendPlace = {6, 675};

constexpr ZtLook kButton{.picture = IDB_MONBTN_IDUMORE,
                         .faces = 3,
                         .font = {Face::Sans, 8, 700},
                         .text = 0x939393,
                         .textPressed = 0xCE0054,
                         .textHover = 0xCE0054};
constexpr ZtLook kUnitNames{.font = {Face::Sans, 8, 400}, .text = 0x606060, .align = kAlignLines | kAlignMiddle};
} // namespace

CMonitoring::CMonitoring()
{
    SetBkColor(kWhite);
    SetBorder(1, kWhite);
}

CMonitoring::~CMonitoring() = default;

void CMonitoring::OnCreate()
{
    m_severalOdu = g_System.UnitOfODU > 1;

    m_iduMore.SetText(GetText("TXT_IDU_MORE"));
    m_iduMore.Create(kIduMore, this, 410, 153, kButton);
    m_summary = std::make_unique<CMonTblSec>(1, m_severalOdu);
    m_summary->Create(this, 5, 5);
    if (g_System.UnitOfHRU != 0) {
        m_heatRecovery.SetText(GetText("TXT_VIEW_HR"));
        m_heatRecovery.Create(kHeatRecovery, this, 281, 153, kButton);
    }

    ShowDisplayUnits();
    m_displayUnits.Create(0, this, Rect::At(172, 152, 106, 25), kUnitNames);

    m_unitTabs.Create(kUnitTabs, this, {6, 155}, 12, TabLook(IDB_MONTAB_HR, {15, 0, 15, 0}),
                      {IDB_MONTAB_HR_LEFT, IDB_MONTAB_HR_RIGHT, {8, 9}}, 1);
    m_units = std::make_unique<CMonTblSec2>(g_System.UnitOfIDU, [this](int unit) { SelectTrendGraphUnit(unit); });
    m_units->Create(this, 6, 179);
    m_unitTabs.SetTab(0, m_units.get());
    ShowUnitPage(0);

    for (int i = 0; i < kSections; ++i)
        CreateSection(i);
    if (!CurrentModel().ShowsOutdoorValues())
        TellNoOutdoorValues();

    m_graphTabs.Create(kGraphTabs, this, {7, 399}, 0, TabLook(IDB_MONTAB_GRAPH), kGraphs);
    for (int i = 0; i < kGraphs; ++i) {
        auto& graph = m_graphs[std::size_t(i)];
        graph = std::make_unique<CMonMiniGraph>(i, m_graphTabs);
        graph->Create(this, kGraphPlace.left, kGraphPlace.top, kGraphPlace.Width(), kGraphPlace.Height(), false);
        m_graphTabs.SetTab(i, graph.get(), "-"); // until it has something to draw
    }
    m_index = std::make_unique<CMonIndexStrip>();
    m_index->Create(this, kLegendPlace.x, kLegendPlace.y);
}

void CMonitoring::MakeLower(int pixels)
{
    constexpr int kMost = 90; // less would be no graph
    pixels = std::clamp(pixels, 0, kMost);
    for (const auto& graph : m_graphs)
        graph->Resize({kGraphPlace.Width(), kGraphPlace.Height() - pixels});
    m_index->Move({kLegendPlace.x, kLegendPlace.y - pixels});
}

void CMonitoring::CreateSection(int index)
{
    const SectionTabs& s = kSectionTabs[index];
    const SectionPlace& at = kSectionPlaces[index];
    CZtTabCtrl& tabs = m_tableTabs[std::size_t(index)];
    const int count = m_severalOdu ? 2 : 1;
    tabs.Create(at.tabs, this, at.tabPlace, 0, s.Look(m_severalOdu), count);
    for (int i = 0; i < count; ++i) {
        auto& table = m_tables[std::size_t(index)][std::size_t(i)];
        table = std::make_unique<CMonTblSec>(s.section, m_severalOdu);
        table->Create(this, at.page.x, at.page.y, i == 0);
        tabs.SetTab(i, table.get(), s.Caption(m_severalOdu, i));
    }
}

// In the place of the limits, which such a model has not even labels for.
void CMonitoring::TellNoOutdoorValues()
{
    constexpr int kLimits = kSections - 1;
    const Rect table = m_tables[kLimits][0]->Place();
    m_tableTabs[kLimits].Show(false);
    m_tables[kLimits][0]->Show(false);
    m_noOutdoorValues.SetText(GetText("TXT_NO_OUTDOOR_VALUES"));
    m_noOutdoorValues.Create(0, this, {table.left, m_tableTabs[kLimits].Place().top + 4, table.right - 6, table.bottom},
                             kNoticeLook);
}

std::uint32_t CMonitoring::RouteItem(ITEM_MSG& item)
{
    const int sub = item.nSubIndex;
    if (item.nGroup != 1)
        return item.SetFlags(kBadGroup);
    if (item.nSection == 7) {
        if (sub < 0 || sub >= kGraphs)
            return item.SetFlags(kNoUnit);
        const std::uint32_t status = m_graphs[std::size_t(sub)]->SetPreset(item);
        if (sub == GetActiveGraphTab())
            ShowLegend();
        return status;
    }
    if (item.nSection == 1 ? sub != 0 : sub != 0 && sub != 1)
        return item.SetFlags(kNoUnit);
    if (item.nSection == 1)
        return m_summary->SetItem(item);
    if (item.nSection == 2)
        return sub == 0 ? m_units->SetItem(item) : item.SetFlags(0); // a second list is stored, but not shown
    for (int i = 0; i < kSections; ++i)
        if (kSectionTabs[i].section == item.nSection)
            return m_tables[std::size_t(i)][m_severalOdu ? std::size_t(sub) : 0]->SetItem(item);
    return item.status;
}

void CMonitoring::PushTrendSamples()
{
    for (const auto& graph : m_graphs)
        graph->PushSample();
}

CMonitoring::Trends CMonitoring::TakeTrends()
{
    Trends trends;
    for (const auto& graph : m_graphs)
        trends.push_back(graph->TakeHistory());
    return trends;
}

void CMonitoring::GoOnWith(Trends trends)
{
    for (std::size_t i = 0; i < trends.size(); ++i)
        m_graphs[i]->GoOnWith(std::move(trends[i]));
}

void CMonitoring::DisplayUnitsChanged(const DISPLAY_UNITS& before)
{
    ShowDisplayUnits();
    for (const auto& graph : m_graphs)
        graph->DisplayUnitsChanged(before);
}

void CMonitoring::ShowDisplayUnits()
{
    m_displayUnits.SetText(Format("%s, \302\260%s\n%s, %s", GetUnitName(kPressureUnit, g_Setup.Press),
                                  GetUnitName(kTemperatureUnit, g_Setup.Temp),
                                  GetUnitName(kCapacityUnit, g_Setup.Calory), GetUnitName(kFlowUnit, g_Setup.Flux)));
}

void CMonitoring::SelectTrendGraphUnit(int unit)
{
    if (m_graphs[kGraphs - 1])
        m_graphs[kGraphs - 1]->ShowUnit(unit);
}

void CMonitoring::ShowUnitPage(int page)
{
    m_unitTabs.SetText(0, GetText("TXT_MONTAB_IDU") + std::to_string(page + 1));
}

void CMonitoring::ShowLegend()
{
    m_index->SetLegend(m_graphs[std::size_t(GetActiveGraphTab())]->GetLegend());
}

void CMonitoring::OnCommand(int number)
{
    switch (number) {
    case kUnitTabs:
        if (m_unitTabs.GetDirection() != 0)
            ShowUnitPage(m_units->StepPage(m_unitTabs.GetDirection()));
        break;
    case kGraphTabs:
        ShowLegend();
        break;
    case kIduMore:
        m_units->ToggleColumnPage();
        break;
    case kHeatRecovery:
        SendToView(kViewShowHru, 1);
        break;
    }
}
