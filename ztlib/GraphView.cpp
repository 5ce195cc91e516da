#include "ztlib/GraphVar.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

namespace
{
constexpr int kGrab = 11; // the cross is taken by a press nearer than this
constexpr int kClick = 2; // a drag no longer than this is a click
} // namespace

// ---- Pixels and values

float CGraphVar::XAt(int px) const
{
    return x.visible.low + float(px - data.left) / float(data.Width() - 1) * x.visible.span;
}

float CGraphVar::YAt(int py) const
{
    return y.visible.low + float(data.bottom - 1 - py) / float(data.Height() - 1) * y.visible.span;
}

namespace
{
int Pixels(float v, const GraphRange& range, int length)
{
    constexpr float kFar = 1 << 20;
    return range.span > 0 ? int(std::clamp((v - range.low) / range.span * float(length - 1), -kFar, kFar)) : 0;
}
} // namespace

int CGraphVar::PixelX(float v) const
{
    return data.left + Pixels(v, x.visible, data.Width());
}
int CGraphVar::PixelY(float v) const
{
    return data.bottom - 1 - Pixels(v, y.visible, data.Height());
}

Point CGraphVar::Inside(Point p) const
{
    return {std::clamp(p.x, data.left, data.right - 1), std::clamp(p.y, data.top, data.bottom - 1)};
}

// ---- Moving and zooming the view

bool CZtGraph::Move(float dx, float dy)
{
    CGraphVar& v = *m_var;
    v.hold = false;
    const int axes = v.MoveAxis(v.x, dx) * 2 + v.MoveAxis(v.y, dy);
    v.Changed(axes);
    return axes != 0;
}

bool CZtGraph::Move(int direction, float amount)
{
    switch (direction) {
    case 1:
    case 5:
        return Move(0.0f, amount);
    case 4:
        return Move(0.0f, -amount);
    case 2:
    case 10:
        return Move(amount, 0.0f);
    case 8:
        return Move(-amount, 0.0f);
    default:
        return false;
    }
}

bool CZtGraph::IsMovable(int mask) const
{
    const GraphScale &x = m_var->x, &y = m_var->y;
    return (mask & 8 && x.lowTick < x.visible.low) || (mask & 4 && y.visible.high < y.highTick) ||
           (mask & 2 && x.visible.high < x.highTick) || (mask & 1 && y.lowTick < y.visible.low);
}

bool CZtGraph::Gotox(float x)
{
    CGraphVar& v = *m_var;
    v.hold = IsCreated();
    if (!v.hold || !v.MoveAxis(v.x, x - v.x.visible.low))
        return false;
    v.Changed(2);
    return true;
}

bool CZtGraph::Rescalex(float span)
{
    CGraphVar& v = *m_var;
    if (span == 0 || v.zoomed || !v.queue)
        return false;
    const float low = v.anchorLow, high = v.anchorHigh, capacity = float(v.queue->GetMaxCount());
    float from = span > 0 ? std::min(low, capacity - span) : std::max(high + span, 0.0f);
    const bool changed = v.SetX(from, from + std::abs(span)) == CGraphVar::Result::Changed;
    // The next call measures from the same place.
    v.anchorLow = low;
    v.anchorHigh = high;
    if (changed)
        v.Changed(2);
    return changed;
}

bool CGraphVar::ZoomTo(float x1, float y1, float x2, float y2)
{
    const bool wasZoomed = std::exchange(zoomed, true), wasMoved = std::exchange(moved, true);
    const int axes = SetBoth(x1, y1, x2, y2);
    if (axes <= 0) {
        zoomed = wasZoomed;
        moved = wasMoved;
        return false;
    }
    zoomMode = false;
    Changed(axes);
    return true;
}

// Back to where the zoom began, or to the newest rows.
bool CGraphVar::ResetView()
{
    if (!zoomed && !moved)
        return false;
    const GraphRange toX = zoomed ? x.unzoomed : x.reference, toY = zoomed ? y.unzoomed : y.reference;
    zoomed = moved = false;
    const int axes = (SetX(toX.low, toX.high) == Result::Changed) * 2 + (SetY(toY.low, toY.high) == Result::Changed);
    if (fittedLater)
        TakeFitted();
    Changed(axes);
    return axes != 0;
}

// ---- Modes

bool CZtGraph::SetZoom(bool on, bool reset)
{
    CGraphVar& v = *m_var;
    v.zoomMode = on && IsCreated();
    if (on)
        v.panMode = false;
    else if (v.zoomed && reset) {
        v.ResetView();
        v.Notify(kGraphMouse, 4, v.moved);
    }
    return IsCreated();
}

bool CZtGraph::SetPanning(bool on)
{
    CGraphVar& v = *m_var;
    if (!IsCreated())
        return false;
    if (std::exchange(v.panMode, on) == on)
        return true;
    if (on) {
        v.zoomMode = false;
        SetTrace(false);
    } else if (v.moved && !v.zoomed) {
        v.ResetView();
        v.Notify(kGraphMouse, 5, v.moved);
    }
    return true;
}

bool CZtGraph::SetTrace(bool on)
{
    CGraphVar& v = *m_var;
    if (!IsCreated())
        return false;
    if (std::exchange(v.traceMode, on) == on)
        return true;
    v.InvalidateCross();
    v.traceColumn = v.traceRow = v.toldRow = -1;
    v.traceTime = v.toldTime = -1;
    if (on) {
        v.cross = v.snapped = {v.data.left + v.data.Width() / 2, v.data.top + v.data.Height() / 2};
        v.InvalidateCross();
        SetPanning(false);
    }
    return true;
}

bool CZtGraph::GetZoom() const
{
    return m_var->zoomMode;
}
bool CZtGraph::GetPanning() const
{
    return m_var->panMode;
}
bool CZtGraph::GetTrace() const
{
    return m_var->traceMode;
}
bool CZtGraph::IsZoomed() const
{
    return m_var->zoomed;
}
float CZtGraph::GetTraceValue() const
{
    return m_var->traceValue;
}

// ---- Trace

void CGraphVar::InvalidateCross() const
{
    for (const Point p : {cross, snapped}) {
        owner.Invalidate(Rect{data.left, p.y - 2, data.right, p.y + 3}.Shared(data));
        owner.Invalidate(Rect{p.x - 2, data.top, p.x + 3, data.bottom}.Shared(data));
    }
}

void CGraphVar::SetCross(Point to)
{
    if (to == cross)
        return;
    InvalidateCross();
    cross = to;
    InvalidateCross();
}

void CGraphVar::LoseTrace()
{
    if (traceColumn < 0)
        return;
    traceColumn = toldRow = -1;
    toldTime = -1;
    Notify(kGraphTrace, 0, 0);
    Notify(kGraphTrace, 1, -1);
}

// -1: none. Strict: no row is there; else the nearest one.
int CGraphVar::RowAt(int px, bool strict) const
{
    const int row = int(XAt(px) + 0.5f);
    if (rows <= 0 || (strict && (row < 0 || row >= rows)))
        return -1;
    return std::clamp(row, 0, rows - 1);
}

void CGraphVar::PlaceTrace(const AXIS_INFO& info, int row)
{
    const float value = queue->GetData(info.nColumn, row);
    const bool another = traceColumn < 0 || value != traceValue;
    traceColumn = info.nColumn;
    traceValue = value;
    traceRow = row;
    traceNewest = row >= rows - 1;
    // Over a gap in its line the cross keeps its height.
    const Point p = {PixelX(float(row)),
                     std::isnan(value) ? snapped.y : PixelY(OnSharedScale(GroupOf(info), Drawn(info, value)))};
    if (p != snapped) {
        InvalidateCross();
        snapped = p;
        InvalidateCross();
    }
    if (!dragX && !dragY)
        SetCross(p);
    if (another)
        Notify(kGraphTrace, 0, 1);
    if (toldRow != traceRow || toldTime != traceTime) {
        toldRow = traceRow;
        toldTime = traceTime;
        Notify(kGraphTrace, 1, traceRow);
    }
}

bool CGraphVar::TraceAt(int row)
{
    const auto info = std::ranges::find(series, traceColumn, &AXIS_INFO::nColumn);
    if (!traceMode || info == series.end() || row < 0 || row >= rows)
        return false;
    traceTime = queue->GetTimeStamp(row);
    PlaceTrace(*info, row);
    return true;
}

bool CGraphVar::TraceNearest(int row, float yValue)
{
    if (!traceMode || series.empty())
        return false;
    if (row < 0 || row >= rows) {
        traceColumn = -1;
        return false;
    }
    const AXIS_INFO* nearest = nullptr;
    float least = INFINITY;
    for (const AXIS_INFO& info : series) {
        const float v = queue->GetData(info.nColumn, row);
        const float distance = std::abs(OnSharedScale(GroupOf(info), Drawn(info, v)) - yValue);
        if (!std::isnan(v) && distance < least) {
            least = distance;
            nearest = &info;
        }
    }
    if (nearest)
        PlaceTrace(*nearest, row);
    return nearest;
}

// After new rows and after a change of the view: the cross rides on the newest row, or keeps its pixel column.
void CGraphVar::RefreshTrace()
{
    if (traceMode && traceColumn >= 0 && !dragX && !dragY && HasDataArea())
        TraceAt(traceNewest ? rows - 1 : RowAt(traceAnchor, false));
}

void CGraphVar::EndTraceDrag()
{
    if (traceColumn < 0) {
        toldRow = -1;
        toldTime = -1;
        Notify(kGraphTrace, 0, 0);
        Notify(kGraphTrace, 1, -1);
        snapped = cross;
    } else {
        if (snapped.x >= data.left && snapped.x < data.right)
            traceAnchor = snapped.x;
        SetCross(snapped);
    }
    dragX = dragY = false;
    InvalidateCross();
}

// ---- Pointer

bool CZtGraph::OnPress(const Pointer& p)
{
    CGraphVar& v = *m_var;
    v.EndPress();
    Capture();
    if (!v.HasDataArea() || !v.data.Has(p.at))
        return true;
    v.pressed = true;
    v.pressPoint = p.at;
    if (p.shift || (v.zoomMode && !p.ctrl)) {
        v.band = true;
        v.bandFrom = v.bandTo = p.at;
    } else if (v.traceMode) {
        v.dragX = std::abs(p.at.x - v.cross.x) < kGrab;
        v.dragY = std::abs(p.at.y - v.cross.y) < kGrab;
        if (v.dragX || v.dragY)
            v.snapped = v.cross;
        if (v.dragX)
            v.traceRow = -1;
    }
    v.Notify(kGraphMouse, 0, 0);
    return true;
}

void CZtGraph::OnMove(const Pointer& p)
{
    CGraphVar& v = *m_var;
    if (!v.pressed)
        return;
    if (!p.left)
        return v.EndPress();
    const Point q = v.Inside(p.at);
    if (v.band) {
        if (q != v.bandTo) {
            v.bandTo = q;
            Invalidate(v.data);
        }
    } else if (v.dragX || v.dragY) {
        const Point was = v.snapped;
        if (!v.dragX) { // from line to line
            const int row = v.traceColumn >= 0 ? v.traceRow : int(v.XAt(q.x));
            if (q.y == v.cross.y || (v.TraceNearest(row, v.YAt(q.y)) && v.snapped.y != was.y))
                return;
        } else if (!v.dragY) { // along the line
            if (q.x == v.cross.x)
                return;
            if (v.traceColumn >= 0 ? v.TraceAt(v.RowAt(q.x, true)) && v.snapped.x != was.x
                                   : v.TraceNearest(int(v.XAt(q.x)), v.YAt(q.y)))
                return v.SetCross(v.snapped);
        }
        v.SetCross({v.dragX ? q.x : v.cross.x, v.dragY ? q.y : v.cross.y});
    } else if (v.panMode || p.ctrl) {
        const int dx = p.at.x - v.pressPoint.x, dy = p.at.y - v.pressPoint.y;
        v.panning = v.panning || std::abs(dx) > kClick || std::abs(dy) > kClick;
        if (!v.panning || (dx == 0 && dy == 0))
            return;
        v.moved = true;
        Move(v.x.visible.span * float(-dx) / float(v.data.Width() - 1),
             v.y.visible.span * float(dy) / float(v.data.Height() - 1));
        v.pressPoint = p.at;
    }
}

void CZtGraph::OnRelease(const Pointer& p)
{
    CGraphVar& v = *m_var;
    Release();
    if (!v.pressed)
        return;
    int part = 1;
    if (v.panning) {
        if (v.x.visible.low < v.x.home.low && v.MoveAxis(v.x, v.x.home.low - v.x.visible.low))
            v.Changed(2);
        // At the newest row the view follows again.
        if (!v.zoomed && !v.panMode && int(v.x.visible.high) >= int(v.x.dataHigh))
            v.moved = false;
        part = 2;
    } else if (v.band && (v.zoomMode || p.shift)) {
        const bool stays = p.ctrl && p.shift;
        const auto [x1, x2] = std::minmax({v.bandFrom.x, v.bandTo.x});
        const auto [y1, y2] = std::minmax({v.bandFrom.y, v.bandTo.y});
        if (x2 - x1 > kClick && y2 - y1 > kClick) {
            if (v.ZoomTo(v.XAt(x1), v.YAt(y1), v.XAt(x2), v.YAt(y2)))
                part = 3;
        } else if (v.zoomed) {
            v.ResetView();
            v.moved = stays;
            part = 4;
        } else if (v.moved && !stays) {
            v.ResetView();
            part = 5;
        }
    } else if (v.dragX || v.dragY) {
        const Point q = v.Inside(p.at);
        const bool found = v.dragX && v.dragY && v.TraceNearest(v.RowAt(q.x, true), v.YAt(q.y));
        v.EndTraceDrag();
        if (found)
            return v.EndPress();
    }
    v.Notify(kGraphMouse, part, part == 1 ? 0 : v.moved);
    v.EndPress();
}

void CZtGraph::OnCaptureLost()
{
    m_var->EndPress();
}

void CGraphVar::EndPress()
{
    if (band)
        owner.Invalidate(data);
    pressed = panning = band = dragX = dragY = false;
}
