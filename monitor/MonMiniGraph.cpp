#include "monitor/MonMiniGraph.h"

#include "common/TextTable.h"
#include "monitor/GraphAxes.h"
#include "platform/core/Text.h"
#include "proto/ItemCollector.h"
#include "proto/Model.h"
#include "proto/SystemState.h"
#include "res/Colours.h"
#include "ztlib/ZtTabCtrl.h"

#include <algorithm>
#include <utility>

namespace
{
constexpr std::size_t kMostEntries = 15;
constexpr int kNotice = kUserMessage + 99;     // of the graph; nobody needs it
constexpr int kRows = 7200, kRowsShown = 1800; // four hours of live values, one of them shown
constexpr int kWhole = 3;                      // rows with all values before the first one that is drawn
constexpr int kMostWaits = 15;                 // rows left out for a value that may never come

// Where the preset of a model draws something else than the usual name of its tab says.
// clang-format off
const struct {
    int tab; // from 1
    const char* name;
    std::vector<int> types;
} kOwnNames[] = {
    {3, "TXT_MONTAB_NEWGRAPH2", {Type::Turbo2C, Type::Turbo1C}},
    {4, "TXT_MONTAB_WATER",     {Type::Turbo2C, Type::Turbo1C}},
    {4, "TXT_MONTAB_SUBCOOLER", {Type::GHP_III, Type::VantaJorin, Type::VantaJorin_R, Type::SystemBoiler, Type::GHP_III_Beta, Type::GHP_III_HW}},
    {5, "TXT_MONTAB_PLATE_EEV", {Type::QTCPixo}},
};
// clang-format on

const std::string& TabName(int tab)
{
    for (const auto& own : kOwnNames)
        if (own.tab == tab && std::ranges::count(own.types, g_Proto.nModelType))
            return GetText(own.name);
    return GetText(Format("TXT_MONTAB_NEWGRAPH%d", tab));
}
} // namespace

CMonMiniGraph::CMonMiniGraph(int index, CZtTabCtrl& tabs) : m_index(index), m_tabs(tabs)
{
    SetBkColor(Look::kPage);
    SetBorder(1, Look::kLine);
}

void CMonMiniGraph::OnCreate()
{
    m_unitCount = g_System.UnitOfIDU;
    m_graph.SetPlotBorder(1, kWhite);
    DressGraph(m_graph);
    m_graph.SetXaxisNameColor(kBlack);
    m_graph.Create(this, kNotice, int(kMostEntries), 4, 1, 783, 249);
    m_graph.SetRange(0, 0, kRowsShown, 1000);
}

void CMonMiniGraph::OnSize(Size size)
{
    constexpr int kUnderLegend = 18;
    if (m_graph.Exists())
        m_graph.Resize({m_graph.GetWidth(), size.height - kUnderLegend});
}

std::optional<CMonMiniGraph::Entry> CMonMiniGraph::ParseEntry(std::string_view text)
{
    text = Trim(text);
    if (text.size() != 8 || text.find_first_not_of("0123456789") != std::string_view::npos)
        return {};
    auto number = [&](std::size_t from, std::size_t digits) { return ParseInt(text.substr(from, digits)); };
    Entry entry;
    entry.item = {number(0, 1), number(1, 1), number(2, 2), number(4, 2), number(6, 1)};
    entry.colour = kLineColours[std::size_t(kPresetColours[std::size_t(number(7, 1))])];
    if (!CheckItemAddress(entry.item))
        return {};
    return entry;
}

std::uint32_t CMonMiniGraph::SetPreset(ITEM_MSG& item)
{
    std::string_view rest = Trim(item.GetText());
    if (rest.empty())
        return item.SetFlags(kNoPreset);

    std::vector<Entry> entries;
    while (!rest.empty()) {
        if (entries.size() == kMostEntries)
            return item.SetFlags(kPresetTooLong);
        const std::size_t comma = std::min(rest.find(','), rest.size());
        std::optional<Entry> entry = ParseEntry(rest.substr(0, comma));
        rest = Trim(rest.substr(std::min(comma + 1, rest.size())));
        // Either all of the indoor units or none.
        if (!entry ||
            (!entries.empty() && (entries[0].item.section == kIduSection) != (entry->item.section == kIduSection)))
            return item.SetFlags(kBadPreset);
        entry->type = GetItemType(entry->item);
        entry->name = g_ItemStore.GetKey(entry->item.section, entry->item.unit, entry->item.row, entry->item.column);
        if (AxisKindOfType(entry->type) < 0)
            return item.SetFlags(kNoAxis);
        entries.push_back(*entry);
    }
    if (entries == m_entries)
        return item.SetFlags(0);
    m_entries = std::move(entries);
    m_unit = -1;
    m_whole = m_waits = 0;
    const int columns = int(m_entries.size()) * (IsPerUnit() ? m_unitCount : 1);
    m_queue.Create(kRows, columns, g_SampleSeconds, 1);
    if (m_former.queue && m_former.entries == m_entries && m_former.queue->GetItemCount() == columns) {
        m_queue.GoOnFrom(*m_former.queue);
        m_former = {};
    }
    m_graph.SetQueue(&m_queue);
    ShowUnit(0);
    return item.SetFlags(0);
}

CMonMiniGraph::History CMonMiniGraph::TakeHistory()
{
    if (m_entries.empty()) // it has drawn nothing yet
        return std::move(m_former);
    History history{m_entries, std::make_unique<SampleQueue>()};
    history.queue->Create(kRows, m_queue.GetItemCount(), m_queue.GetDataInterval(), 1);
    history.queue->GoOnFrom(m_queue);
    return history;
}

void CMonMiniGraph::PushSample()
{
    if (!m_queue.IsCreated())
        return;
    m_queue.BeginRow();
    int column = 0, missing = 0;
    for (int unit = 1; unit <= (IsPerUnit() ? m_unitCount : 1); ++unit)
        for (const Entry& entry : m_entries) {
            GRAPH_ITEM i = entry.item;
            if (IsPerUnit())
                i.row = unit;
            SampleItem(i, m_queue, column++);
            const ITEM_VALUE* const cell = g_ItemStore.Find(1, i.section, i.unit, i.row, i.column);
            missing += !cell || cell->nCount == 0;
        }
    // The decoder posts zeros while some pages of the unit are missing. The rows of a recording are whole from the
    // first one on.
    m_whole = missing == 0 ? m_whole + 1 : 0;
    if (m_queue.IsEmpty() && (missing == column || (!g_bPlayback && m_whole < kWhole && ++m_waits <= kMostWaits)))
        return;
    m_queue.EndRow();
}

void CMonMiniGraph::ShowUnit(int unit)
{
    if (m_entries.empty() || (!IsPerUnit() && unit != 0) || unit == m_unit || unit < 0 ||
        (IsPerUnit() && unit >= m_unitCount))
        return;
    m_unit = unit;
    AddLines();
    m_tabs.SetText(m_index, IsPerUnit() ? FillNumber(GetText(Format("TXT_MONTAB_NEWGRAPH_%d", m_index + 1)), unit + 1)
                                        : TabName(m_index + 1));
}

void CMonMiniGraph::AddLines()
{
    const bool compact = CurrentModel().Has(Feature::CompactTrends);
    m_graph.ClearAxisInfo();
    int column = m_unit * int(m_entries.size()), bands = 0;
    for (const Entry& entry : m_entries) {
        AXIS_INFO line = GetAxis(AxisKindOfType(entry.type), compact);
        line.nColumn = column++;
        line.crLine = entry.colour;
        if (line.bDigital) {
            // Half as high as in the detail graphs.
            const AxisBand band = GetAxisBand(bands++);
            line.nOnLevel = band.on / 2;
            line.nOffLevel = band.off / 2;
        }
        m_graph.AddAxisInfo(line);
    }
}

void CMonMiniGraph::DisplayUnitsChanged(const DISPLAY_UNITS& before)
{
    const auto convert = [&](SampleQueue& queue, const std::vector<Entry>& entries) {
        for (int column = 0; column < queue.GetItemCount(); ++column)
            ConvertSamples(queue, column, entries[std::size_t(column) % entries.size()].type, before);
    };
    convert(m_queue, m_entries);
    if (m_former.queue)
        convert(*m_former.queue, m_former.entries);
    m_graph.SetZoom(false, true); // leads elsewhere in other units
    for (int group = 0; group < m_graph.GetAxisGroupCount(); ++group) {
        const AXIS_INFO axis = GetAxis(m_graph.GetAxisGroupCode(group), CurrentModel().Has(Feature::CompactTrends));
        m_graph.SetAxisRange(group, {axis.fMin, axis.fMax});
    }
}

std::vector<CMonMiniGraph::Line> CMonMiniGraph::GetLegend() const
{
    std::vector<Line> lines;
    for (const Entry& entry : m_entries) {
        const GRAPH_ITEM& i = entry.item;
        std::string name = g_ItemStore.GetText(1, i.section, i.unit, i.row, i.column);
        // "INV1 target/act." names two numbers: the second one is "INV1 act.".
        if (const std::size_t slash = name.find('/', 1);
            slash != std::string::npos && g_ItemStore.HasSeveralValues(1, i.section, i.unit, i.row, i.column)) {
            const std::string second = name.substr(slash + 1);
            name.resize(slash);
            if (i.value > 0)
                name = name.substr(0, name.rfind(' ') + 1) + second;
        }
        // Several lines may be given one colour, such as the drives behind the pressures: they are named together.
        if (const auto same = std::ranges::find(lines, entry.colour, &Line::colour); same != lines.end()) {
            const std::size_t lastWord = name.rfind(' ') + 1; // "Oil pump pressure 1, 2"
            same->name += ", " + name.substr(same->name.starts_with(name.substr(0, lastWord)) ? lastWord : 0);
        } else {
            lines.push_back({entry.colour, std::move(name)});
        }
    }
    return lines;
}
