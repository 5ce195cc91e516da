#include "ztlib/ZtPlotQueue.h"

#include "ztlib/ZtGraph.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <mutex>
#include <utility>

namespace
{
void Count(PLOT_DATA& column, float v)
{
    if (v < column.fMin) {
        column.fMin = v;
        column.nAtMin = 0;
    }
    if (v > column.fMax) {
        column.fMax = v;
        column.nAtMax = 0;
    }
    column.nAtMin += v == column.fMin;
    column.nAtMax += v == column.fMax;
}

void Search(PLOT_DATA& column, int rows)
{
    column.fMin = INFINITY;
    column.fMax = -INFINITY;
    column.nAtMin = column.nAtMax = 0;
    for (int i = 0; i < rows; ++i)
        Count(column, column.pfData[i]);
}

// Keeps a time before the first of the month positive.
TimeStamp Fold(std::int64_t t)
{
    return TimeStamp(t < 0 ? (1 - t / 86400) * 86400 + t : t);
}
} // namespace

bool CZtPlotQueue::Create(int rows, int columns, int interval, int graphs)
{
    if (rows < 1 || columns < 1 || interval < 1 || graphs < 1)
        return false;
    const std::lock_guard lock(m_lock);
    Destroy();
    try {
        m_values.resize(std::size_t(rows) * std::size_t(columns));
        m_times.resize(std::size_t(rows));
        m_columns.resize(std::size_t(columns));
    } catch (const std::exception&) { // no memory for so many
        Destroy();
        return false;
    }
    for (std::size_t i = 0; i < m_columns.size(); ++i)
        m_columns[i].pfData = &m_values[i * std::size_t(rows)];
    m_maxGraphs = graphs;
    m_capacity = rows;
    m_interval = interval;
    m_front = m_rear = 0;
    return true;
}

void CZtPlotQueue::Destroy()
{
    const std::lock_guard lock(m_lock);
    for (const Notify& notify : std::exchange(m_graphs, {}))
        notify.graph->OnQueueGone();
    m_columns = {};
    m_values = {};
    m_times = {};
    m_maxGraphs = 0;
    m_count = 0;
}

void CZtPlotQueue::Clear()
{
    const std::lock_guard lock(m_lock);
    m_count = m_front = m_rear = 0;
    for (PLOT_DATA& column : m_columns)
        column.fMin = column.fMax = column.fBuffer = 0;
    for (Notify& notify : m_graphs) {
        notify.start = notify.untreated = 0;
        notify.graph->OnQueueCleared();
    }
}

bool CZtPlotQueue::PutBuffer(int column, float value)
{
    if (unsigned(column) >= m_columns.size() || !std::isfinite(value))
        return false;
    m_columns[std::size_t(column)].fBuffer = value;
    return true;
}

void CZtPlotQueue::PutNoValue(int column)
{
    if (unsigned(column) < m_columns.size())
        m_columns[std::size_t(column)].fBuffer = kNoValue;
}

void CZtPlotQueue::Rescale(int column, double factor, double zero)
{
    if (unsigned(column) >= m_columns.size())
        return;
    const std::lock_guard lock(m_lock);
    PLOT_DATA& values = m_columns[std::size_t(column)];
    const auto rescale = [&](float& v) { v = float(v * factor + zero); };
    rescale(values.fBuffer);
    std::for_each_n(values.pfData, m_count, rescale);
    if (m_count > 0)
        Search(values, m_count);
}

void CZtPlotQueue::ClearBuffer()
{
    const std::lock_guard lock(m_lock);
    for (PLOT_DATA& column : m_columns)
        column.fBuffer = 0;
}

TimeStamp CZtPlotQueue::Insert(TimeStamp t, bool clearBuffers)
{
    if (!IsCreated())
        return 0;
    if (t < 0)
        t = ZtGetCurrentTimeStamp();
    const std::lock_guard lock(m_lock);
    m_times[std::size_t(m_rear)] = t;
    const bool full = IsFull();
    for (PLOT_DATA& column : m_columns) {
        const float v = column.fBuffer, old = std::exchange(column.pfData[m_rear], v);
        if (m_count == 0) {
            Search(column, 1);
        } else if (!full || old != v) {
            if (full) {
                column.nAtMin -= old == column.fMin;
                column.nAtMax -= old == column.fMax;
            }
            Count(column, v);
            if (full && !std::isnan(old) && (column.nAtMin == 0 || column.nAtMax == 0))
                Search(column, m_count);
        }
        if (clearBuffers)
            column.fBuffer = 0;
    }
    if (++m_rear == m_capacity)
        m_rear = 0;
    if (full)
        m_front = m_rear;
    else
        ++m_count;
    for (Notify& notify : m_graphs) {
        if (notify.untreated < m_capacity)
            ++notify.untreated;
        else
            notify.start = m_front;
        notify.graph->Plot();
    }
    return t;
}

float CZtPlotQueue::GetData(int column, int row) const
{
    if (unsigned(column) >= m_columns.size() || unsigned(row) >= unsigned(m_count))
        return 0;
    return m_columns[std::size_t(column)].pfData[(m_front + row) % m_capacity];
}

TimeStamp CZtPlotQueue::GetTimeStamp(int row) const
{
    if (m_count == 0)
        return CalcTimeStamp(0, row);
    if (row < 0)
        return CalcTimeStamp(m_times[std::size_t(m_front)], row);
    const int last = std::min(row, m_count - 1);
    const TimeStamp t = m_times[std::size_t((m_front + last) % m_capacity)];
    return last == row ? t : CalcTimeStamp(t, row - last);
}

TimeStamp CZtPlotQueue::CalcTimeStamp(TimeStamp t, int rows) const
{
    return Fold(t + std::int64_t(m_interval) * rows);
}

bool CZtPlotQueue::SetUserData(int column, std::uint64_t value)
{
    if (unsigned(column) >= m_columns.size())
        return false;
    m_columns[std::size_t(column)].dwUserData = value;
    return true;
}

std::uint64_t CZtPlotQueue::GetUserData(int column) const
{
    return unsigned(column) < m_columns.size() ? m_columns[std::size_t(column)].dwUserData : 0;
}

const PLOT_DATA* CZtPlotQueue::GetQueueData(int column) const
{
    return unsigned(column) < m_columns.size() ? &m_columns[std::size_t(column)] : nullptr;
}

// ---- Graphs

const CZtPlotQueue::Notify* CZtPlotQueue::Find(const CZtGraph* graph) const
{
    const auto found = std::ranges::find(m_graphs, graph, &Notify::graph);
    return found == m_graphs.end() ? nullptr : &*found;
}

int CZtPlotQueue::RegisterNotify(CZtGraph* graph)
{
    const std::lock_guard lock(m_lock);
    if (const Notify* known = Find(graph))
        return int(known - m_graphs.data());
    if (!graph || int(m_graphs.size()) >= m_maxGraphs)
        return -1;
    m_graphs.push_back({graph, m_front, m_count});
    return int(m_graphs.size()) - 1;
}

bool CZtPlotQueue::UnregisterNotify(CZtGraph* graph)
{
    const std::lock_guard lock(m_lock);
    return std::erase_if(m_graphs, [&](const Notify& n) { return n.graph == graph; }) > 0;
}

bool CZtPlotQueue::GetUntreatedInfo(const CZtGraph* graph, int* untreated, int* start) const
{
    const std::lock_guard lock(m_lock);
    const Notify* known = Find(graph);
    if (known && untreated)
        *untreated = known->untreated;
    if (known && start)
        *start = known->start;
    return known;
}

bool CZtPlotQueue::ClearUntreatedInfo(const CZtGraph* graph)
{
    const std::lock_guard lock(m_lock);
    const Notify* known = Find(graph);
    if (known)
        m_graphs[std::size_t(known - m_graphs.data())] = {known->graph, m_rear, 0};
    return known;
}
