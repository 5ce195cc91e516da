#include "ztlib/GraphVar.h"

#include "platform/core/Text.h"

#include <algorithm>
#include <cmath>
#include <utility>

void GraphScale::FindTicks(float step)
{
    lowTick = dataLow;
    highTick = dataHigh;
    if (!(step > 0))
        return;
    highTick = std::trunc(dataHigh / step) * step;
    if (!(highTick > dataHigh))
        highTick += step;
    lowTick = std::trunc(dataLow / step) * step;
    if (!(lowTick < dataLow))
        lowTick -= step;
}

// ---- Ranges

namespace
{
bool IsWide(float low, float high)
{
    return std::isfinite(high - low) && high >= low + 1;
}
} // namespace

CGraphVar::Result CGraphVar::SetX(float a, float b)
{
    constexpr float kFar = 1e9f; // rows beyond do not exist and cannot be numbered
    const float low = std::min(a, b), high = std::max(a, b);
    if (!IsWide(low, high) || low < -kFar || high > kFar)
        return Result::Refused;
    const bool same = low == x.visible.low && high == x.visible.high;
    x.visible.Set(low, high, x.divisions);
    if (!zoomed)
        x.unzoomed = x.visible;
    if (same)
        return Result::Same;
    x.reference = x.visible;
    x.FindTicks(x.unzoomed.step);
    anchorLow = low;
    anchorHigh = high;
    Redraw();
    return Result::Changed;
}

CGraphVar::Result CGraphVar::SetY(float a, float b)
{
    const float low = std::min(a, b), high = std::max(a, b);
    if (!IsWide(low, high))
        return Result::Refused;
    const bool same = low == y.visible.low && high == y.visible.high;
    y.visible.Set(low, high, y.divisions);
    if (!zoomed)
        y.unzoomed = y.visible;
    if (same)
        return Result::Same;
    y.reference = y.visible;
    y.FindTicks(y.unzoomed.step);
    Derive();
    Redraw();
    return Result::Changed;
}

int CGraphVar::SetBoth(float x1, float y1, float x2, float y2)
{
    const GraphScale oldX = x;
    const float oldLow = anchorLow, oldHigh = anchorHigh;
    const Result inX = SetX(x1, x2), inY = inX == Result::Refused ? inX : SetY(y1, y2);
    if (inY == Result::Refused) {
        x = oldX;
        anchorLow = oldLow;
        anchorHigh = oldHigh;
        return -1;
    }
    return (inX == Result::Changed) * 2 + (inY == Result::Changed);
}

bool CGraphVar::MoveAxis(GraphScale& scale, float delta)
{
    if (delta == 0)
        return false;
    const bool isX = &scale == &x;
    const float span = scale.visible.span;
    float low = scale.visible.low + delta;
    if (isX && hold) {
        low = std::max(low, scale.home.low);
        const float capacity = queue ? float(queue->GetMaxCount()) : 0;
        if (low + span > capacity)
            low = capacity - span;
    } else if (isX && low < scale.home.low) {
        low = std::max(low, scale.home.low - scale.visible.step);
    } else if (span > scale.dataHigh - scale.dataLow) {
        low = scale.home.low;
    } else {
        low = std::min(low, scale.dataHigh);
        if (delta > 0 && low + span > scale.highTick) {
            if (low < scale.dataHigh)
                return false;
            low = scale.highTick - span;
        } else if (delta < 0 && low < scale.lowTick) {
            low = scale.lowTick;
        }
    }
    return (isX ? SetX(low, low + span) : SetY(low, low + span)) == Result::Changed;
}

// The part of each axis that the shared scale shows.
void CGraphVar::Derive()
{
    for (GraphGroup& group : groups) {
        const GraphRange& all = group.taken;
        auto at = [&](float v) { return (v - y.home.low) / y.home.span * all.span + all.low; };
        if (y.visible == y.home || !(y.home.span > 0))
            group.visible.Set(all.low, all.high, y.divisions);
        else
            group.visible.Set(at(y.visible.low), at(y.visible.high), y.divisions);
    }
}

float CGraphVar::Drawn(const AXIS_INFO& info, float v) const
{
    return info.bDigital ? float(v > 0 ? info.nOnLevel : info.nOffLevel) : v;
}

float CGraphVar::OnSharedScale(const GraphGroup& group, float v) const
{
    return (v - group.taken.low) / group.taken.span * y.home.span + y.home.low;
}

void CGraphVar::FindYData()
{
    if (groups.empty())
        return;
    y.dataLow = INFINITY;
    y.dataHigh = -INFINITY;
    for (const GraphGroup& group : groups) {
        y.dataLow = std::min(y.dataLow, OnSharedScale(group, group.dataLow));
        y.dataHigh = std::max(y.dataHigh, OnSharedScale(group, group.dataHigh));
    }
    y.FindTicks(y.home.step);
}

void CGraphVar::SetRows(int count)
{
    rows = count;
    x.dataHigh = float(std::max(count - 1, 0));
    x.FindTicks(x.unzoomed.step);
}

void CGraphVar::Notify(int notice, int part, Param value)
{
    if (notifyMessage != 0 && owner.Exists())
        owner.Parent()->Post(notifyMessage, notice | part << 16, value);
}

void CGraphVar::Changed(int axes)
{
    if (axes == 0)
        return;
    Notify(kGraphRange, 0, axes);
    RefreshTrace();
}

bool CZtGraph::SetRange(float x1, float y1, float x2, float y2)
{
    if (!IsCreated())
        return false;
    CGraphVar& v = *m_var;
    const bool zoomed = std::exchange(v.zoomed, false), moved = std::exchange(v.moved, false);
    const int axes = v.SetBoth(x1, y1, x2, y2);
    if (axes < 0) {
        v.zoomed = zoomed;
        v.moved = moved;
        return false;
    }
    if (axes & 2)
        v.x.home = v.x.visible;
    if (axes & 1)
        v.y.home = v.y.visible;
    v.Derive();
    v.FindYData();
    v.Changed(axes);
    return axes != 0;
}

bool CZtGraph::SetScale(float xSpan, float ySpan)
{
    if (!IsCreated() || !(xSpan > 0) || !(ySpan > 0))
        return false;
    // The centre stays, unless the data or the home range end before.
    auto around = [](const GraphScale& scale, float span) {
        GraphRange r = scale.visible;
        if (span == r.span)
            return r;
        r.high = r.low + (r.span + span) / 2;
        r.low = r.high - span;
        if (scale.dataHigh < r.low || scale.highTick < r.high) {
            r.high = scale.highTick;
            r.low = r.high - span;
        }
        if (r.low < scale.home.low) {
            r.low = scale.home.low;
            r.high = r.low + span;
        }
        return r;
    };
    const GraphRange inX = around(m_var->x, xSpan), inY = around(m_var->y, ySpan);
    return SetRange(inX.low, inY.low, inX.high, inY.high);
}

bool CZtGraph::GetRange(float* x1, float* y1, float* x2, float* y2) const
{
    const std::pair<float*, float> all[] = {{x1, GetxMin()}, {y1, GetyMin()}, {x2, GetxMax()}, {y2, GetyMax()}};
    for (const auto& [to, value] : all) {
        if (to)
            *to = value;
    }
    return IsCreated();
}

float CZtGraph::GetxMin() const
{
    return m_var->x.visible.low;
}
float CZtGraph::GetxMax() const
{
    return m_var->x.visible.high;
}
float CZtGraph::GetyMin() const
{
    return m_var->y.visible.low;
}
float CZtGraph::GetyMax() const
{
    return m_var->y.visible.high;
}
float CZtGraph::GetxScale() const
{
    return m_var->x.visible.span;
}
float CZtGraph::GetyScale() const
{
    return m_var->y.visible.span;
}

// ---- Series and groups

void CGraphVar::FindGroups()
{
    std::vector<GraphGroup> old = std::move(groups);
    groups.clear();
    for (int i = 0; i < int(series.size()); ++i) {
        const int code = series[std::size_t(i)].nGroupCode;
        auto group = std::ranges::find(groups, code, &GraphGroup::code);
        if (group == groups.end()) {
            const auto known = std::ranges::find(old, code, &GraphGroup::code);
            groups.push_back(known == old.end() ? GraphGroup{.code = code} : std::move(*known));
            group = groups.end() - 1;
            group->series.clear();
        }
        group->series.push_back(i);
    }
}

const GraphGroup& CGraphVar::GroupOf(const AXIS_INFO& info) const
{
    return *std::ranges::find(groups, info.nGroupCode, &GraphGroup::code);
}

void CGraphVar::SetDivisions(int inX, int inY)
{
    auto divide = [](GraphScale& scale, int divisions) {
        scale.divisions = divisions;
        for (GraphRange* r : {&scale.home, &scale.visible, &scale.reference, &scale.unzoomed})
            r->Set(r->low, r->high, divisions);
        scale.FindTicks(scale.unzoomed.step);
    };
    divide(x, std::max(inX, 1));
    divide(y, std::max(inY, 1));
    for (GraphGroup& group : groups) {
        for (GraphRange* r : {&group.home, &group.fitted, &group.taken, &group.visible})
            r->Set(r->low, r->high, y.divisions);
    }
}

void CGraphVar::SetHome(GraphGroup& group, float low, float high)
{
    const float from = std::min(low, high), to = std::max(low, high);
    group.home.Set(from, std::max(to, from + 1), y.divisions);
    group.fitted = group.home;
}

// Moves the range in steps of the grid to where the values are. It grows only when they are wider than the home range
// less two steps, and goes home when they fit in there.
bool CGraphVar::Adjust(GraphGroup& group)
{
    const GraphRange home = group.home;
    group.dataLow = INFINITY;
    group.dataHigh = -INFINITY;
    for (const int i : group.series) {
        const AXIS_INFO& info = series[std::size_t(i)];
        const PLOT_DATA& column = *queue->GetQueueData(info.nColumn);
        if (column.fMin > column.fMax)
            continue;
        for (const float v : {Drawn(info, column.fMin), Drawn(info, column.fMax)}) {
            group.dataLow = std::min(group.dataLow, v);
            group.dataHigh = std::max(group.dataHigh, v);
        }
    }
    if (group.dataLow > group.dataHigh) { // none of its lines has a value
        group.dataLow = group.dataHigh = group.fitted.low;
        return false;
    }
    if (!autoAdjust || queue->IsEmpty() || !(home.step > 0))
        return false;
    GraphScale values;
    values.dataLow = group.dataLow;
    values.dataHigh = group.dataHigh;
    values.FindTicks(home.step);
    const float span = group.dataHigh - group.dataLow;
    GraphRange r = group.fitted;
    if (span <= home.span - 2 * home.step) {
        if (r.span > home.span || (r.low != home.low && home.low < group.dataLow && group.dataHigh < home.high))
            r = home;
        if (group.dataLow <= r.low)
            r.Set(values.lowTick, values.lowTick + home.span, y.divisions);
        if (group.dataHigh >= r.high)
            r.Set(values.highTick - home.span, values.highTick, y.divisions);
    } else {
        float steps = std::trunc(span / home.step) * home.step;
        if (steps < span)
            steps += home.step;
        r.Set(values.lowTick, values.lowTick + steps + 2 * home.step, y.divisions);
    }
    if (r == group.fitted || !std::isfinite(r.span))
        return false;
    group.fitted = r;
    return true;
}

void CGraphVar::Fit(GraphGroup& group)
{
    Adjust(group);
    group.taken = group.fitted;
    Derive();
    FindYData();
    Redraw();
}

void CGraphVar::TakeFitted()
{
    fittedLater = false;
    for (GraphGroup& group : groups)
        group.taken = group.fitted;
    Derive();
    Redraw();
}

bool CGraphVar::Store(int index, AXIS_INFO info)
{
    for (int i = 0; i < int(series.size()); ++i) {
        if (i != index && series[std::size_t(i)].nColumn == info.nColumn)
            return false;
    }
    if (!std::isfinite(info.fMin) || !std::isfinite(info.fMax))
        return false;
    info.szName = FirstChars(info.szName, 15);
    if (info.bDigital) {
        info.nOnLevel = std::clamp(info.nOnLevel, 0, 100);
        info.nOffLevel = std::clamp(info.nOffLevel, 0, 100);
    } else {
        if (info.fMax < info.fMin)
            std::swap(info.fMin, info.fMax);
        info.fMax = std::max(info.fMax, info.fMin + 1);
    }
    if (index == int(series.size()))
        series.emplace_back();
    series[std::size_t(index)] = info;
    FindGroups();
    GraphGroup& group = *std::ranges::find(groups, info.nGroupCode, &GraphGroup::code);
    // The latest of a group decides whether its axis is shown, the first one gives the range.
    series[std::size_t(group.series[0])].bShowAxis = info.bShowAxis;
    if (group.series[0] == index)
        SetHome(group, info.fMin, info.fMax);
    Fit(group);
    return true;
}

int CZtGraph::AddAxisInfo(const AXIS_INFO& info)
{
    CGraphVar& v = *m_var;
    const int index = GetAxisCount();
    if (!v.queue || index >= v.maxSeries || !v.queue->GetQueueData(info.nColumn) || info.nAxisWidth < 16 ||
        info.nAxisWidth > 100 || !v.Store(index, info))
        return -1;
    if (index == 0) {
        v.SetRows(v.queue->GetCount());
        v.Notify(kGraphRows, 0, v.rows);
        v.Notify(kGraphRange, 0, 2);
    }
    return index;
}

bool CZtGraph::SetAxisInfo(int series, const AXIS_INFO& info)
{
    CGraphVar& v = *m_var;
    return unsigned(series) < v.series.size() && v.queue->GetQueueData(info.nColumn) && v.Store(series, info);
}

bool CZtGraph::GetAxisInfo(int series, AXIS_INFO* info) const
{
    if (unsigned(series) >= m_var->series.size() || !info)
        return false;
    *info = m_var->series[std::size_t(series)];
    return true;
}

bool CZtGraph::DelAxisInfo(int series)
{
    CGraphVar& v = *m_var;
    if (unsigned(series) >= v.series.size())
        return false;
    const AXIS_INFO gone = v.series[std::size_t(series)];
    const GraphGroup& group = v.GroupOf(gone);
    if (group.series[0] == series && group.series.size() > 1) {
        AXIS_INFO& next = v.series[std::size_t(group.series[1])];
        next.bShowAxis = gone.bShowAxis;
        next.fMin = gone.fMin;
        next.fMax = gone.fMax;
    }
    if (v.traceColumn == gone.nColumn)
        v.LoseTrace();
    v.series.erase(v.series.begin() + series);
    v.FindGroups();
    if (const int left = FindAxisGroupIndex(gone.nGroupCode); left >= 0)
        v.Fit(v.groups[std::size_t(left)]);
    if (v.series.empty())
        v.Empty();
    v.FindYData();
    v.Redraw();
    return true;
}

void CZtGraph::ClearAxisInfo()
{
    if (m_var->series.empty())
        return;
    m_var->Empty();
    m_var->Redraw();
}

// Without series the view goes back to the first row.
void CGraphVar::Empty()
{
    series.clear();
    groups.clear();
    LoseTrace();
    if (MoveAxis(x, -x.visible.low))
        Changed(2);
    SetRows(0);
    Notify(kGraphRows, 0, 0);
}

int CZtGraph::GetAxisCount() const
{
    return int(m_var->series.size());
}

int CZtGraph::FindAxisIndex(int column) const
{
    const auto found = std::ranges::find(m_var->series, column, &AXIS_INFO::nColumn);
    return found == m_var->series.end() ? -1 : int(found - m_var->series.begin());
}

bool CZtGraph::ShowGraph(int series, bool show)
{
    if (unsigned(series) >= m_var->series.size())
        return false;
    if (std::exchange(m_var->series[std::size_t(series)].bShowGraph, show) != show)
        m_var->Redraw();
    return true;
}

bool CZtGraph::IsShowGraph(int series) const
{
    return unsigned(series) < m_var->series.size() && m_var->series[std::size_t(series)].bShowGraph;
}

bool CZtGraph::SetLineColor(int series, Colour colour)
{
    if (unsigned(series) >= m_var->series.size())
        return false;
    if (std::exchange(m_var->series[std::size_t(series)].crLine, colour) != colour)
        m_var->Redraw();
    return true;
}

int CZtGraph::GetAxisGroupCount() const
{
    return int(m_var->groups.size());
}

int CZtGraph::GetAxisGroupCount(int group) const
{
    return unsigned(group) < m_var->groups.size() ? int(m_var->groups[std::size_t(group)].series.size()) : 0;
}

int CZtGraph::GetAxisGroupCode(int group) const
{
    return unsigned(group) < m_var->groups.size() ? m_var->groups[std::size_t(group)].code : -1;
}

int CZtGraph::FindAxisGroupIndex(int code) const
{
    const auto found = std::ranges::find(m_var->groups, code, &GraphGroup::code);
    return found == m_var->groups.end() ? -1 : int(found - m_var->groups.begin());
}

bool CZtGraph::GetAxisRange(int group, AXIS_RANGE* range) const
{
    if (unsigned(group) >= m_var->groups.size() || !range)
        return false;
    const AXIS_INFO& first = m_var->series[std::size_t(m_var->groups[std::size_t(group)].series[0])];
    *range = {first.fMin, first.fMax};
    return true;
}

bool CZtGraph::SetAxisRange(int group, const AXIS_RANGE& range)
{
    const float low = std::min(range.fMin, range.fMax), high = std::max(range.fMin, range.fMax);
    if (unsigned(group) >= m_var->groups.size() || !IsWide(low, high))
        return false;
    GraphGroup& g = m_var->groups[std::size_t(group)];
    AXIS_INFO& first = m_var->series[std::size_t(g.series[0])];
    first.fMin = low;
    first.fMax = high;
    m_var->SetHome(g, low, high);
    m_var->Fit(g);
    return true;
}

bool CZtGraph::ShowAxis(int group, bool show)
{
    if (unsigned(group) >= m_var->groups.size())
        return false;
    AXIS_INFO& first = m_var->series[std::size_t(m_var->groups[std::size_t(group)].series[0])];
    if (std::exchange(first.bShowAxis, show) != show)
        m_var->Redraw();
    return true;
}

bool CZtGraph::IsShowAxis(int group) const
{
    return unsigned(group) < m_var->groups.size() &&
           m_var->series[std::size_t(m_var->groups[std::size_t(group)].series[0])].bShowAxis;
}

bool CZtGraph::SetAutoAdjust(bool on)
{
    m_var->autoAdjust = on;
    return IsCreated();
}

// ---- New rows

void CGraphVar::TakeRows()
{
    rowsWait = false;
    if (!queue || series.empty())
        return;
    int axes = 0;
    bool fitted = false;
    for (GraphGroup& group : groups)
        fitted |= Adjust(group);
    if (IsHeld()) {
        fittedLater |= fitted;
    } else if (fitted || fittedLater) {
        SetY(y.home.low, y.home.high);
        TakeFitted();
        axes = 1;
    }
    FindYData();
    SetRows(queue->GetCount());

    bool follow = !IsHeld();
    if (hold) {
        hold = x.dataHigh < x.visible.high - x.visible.step || x.dataHigh > x.visible.high;
        follow = follow && !hold;
    }
    const GraphRange& now = follow ? x.visible : x.reference;
    if (x.dataHigh < now.low || x.dataHigh >= now.high) {
        const float span = x.visible.span, low = std::max(x.highTick - span, x.lowTick);
        if (!follow)
            x.reference.Set(low, low + span, x.divisions);
        else if (SetX(low, low + span) == Result::Changed)
            axes += 2;
    }
    FollowRows();
    RefreshTrace();
    if (axes != 0)
        Notify(kGraphRange, 0, 0x10000 + axes);
    else
        Notify(kGraphRows, 0, rows);
}
