#include "ztlib/GraphVar.h"

#include "platform/core/Text.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>

namespace
{
constexpr unsigned kRightAligned = kAlignRight | kAlignOneLine;

std::string Number(double v)
{
    return Format("%G", std::trunc(v * 10) / 10 + 0.0);
}
} // namespace

// A hair is added so that steps which are not exact in binary do not fall one short.
std::string GraphValueLabel(float v)
{
    return Number(double(v) + (v > 0 ? 0.01 : -0.01));
}

void CGraphVar::Redraw()
{
    stale = true;
    Layout();
    owner.Invalidate();
}

void CGraphVar::Layout()
{
    plot = owner.Inside();
    plot = {plot.left + look.left, plot.top + look.top, plot.right - look.right, plot.bottom - look.bottom};
    bands = 0;
    for (const GraphGroup& group : groups) {
        const AXIS_INFO& first = series[std::size_t(group.series[0])];
        bands += first.bShowAxis ? first.nAxisWidth : 0;
    }
    int below = look.tick + look.labelHeight + 3;
    if (!look.xName.empty())
        below += look.nameHeight + 3;
    else if (bands > 0)
        below += 3;
    data = {plot.left + (bands > 0 ? bands + look.tick + 3 : look.plotBorder), plot.top + look.plotBorder,
            plot.right - look.plotBorder, plot.bottom - below};
}

void CGraphVar::Draw()
{
    stale = false;
    Layout();
    // A window may have come to a screen with another scale.
    const double scale = Picture({1, 1}).Scale();
    if (!picture || picture.Extent() != owner.Inside().Extent() || picture.Scale() != scale) {
        ground = Picture(owner.Inside().Extent(), scale);
        picture = Picture(owner.Inside().Extent(), scale);
    }
    if (!picture)
        return;
    DrawGround();
    std::memcpy(picture.Pixels(), std::as_const(ground).Pixels(),
                std::size_t(ground.Stride()) * std::size_t(ground.PixelHeight()) * sizeof(std::uint32_t));
    xLabels.clear();
    if (!HasDataArea())
        return;
    DrawXLabels();

    const GraphLines::Area area = Area();
    lineTable.clear();
    for (const AXIS_INFO& info : series) {
        const GraphGroup& group = GroupOf(info);
        if (!info.bShowGraph || info.nLineWidth <= 0 || !(group.visible.span > 0) || !(x.visible.span >= 1))
            continue;
        lineTable.push_back({.ring = queue->GetQueueData(info.nColumn)->pfData,
                             .low = group.visible.low,
                             .scale = float(area.height) / group.visible.span,
                             .steps = info.bDigital,
                             .on = float(info.nOnLevel),
                             .off = float(info.nOffLevel),
                             .pen = std::clamp(int(std::lround(info.nLineWidth * scale)), 1, 32),
                             .pixel = 0xFF000000 | info.crLine});
    }
    if (queue)
        queue->ClearUntreatedInfo(&owner);
    lines.Draw(area, Rows(), lineTable);
}

GraphLines::Area CGraphVar::Area()
{
    const double scale = picture.Scale();
    auto pixel = [&](int v) { return int(std::lround(v * scale)); };
    const std::ptrdiff_t corner = std::ptrdiff_t(pixel(data.top)) * picture.Stride() + pixel(data.left);
    return {std::as_const(ground).Pixels() + corner, picture.Pixels() + corner, picture.Stride(),
            pixel(data.right) - pixel(data.left), pixel(data.bottom) - pixel(data.top)};
}

GraphLines::Rows CGraphVar::Rows()
{
    if (!queue || lineTable.empty())
        return {};
    return {queue->GetFront(), queue->GetCount(), queue->GetMaxCount(), x.visible.low,
            Area().width / double(x.visible.span)};
}

void CGraphVar::FollowRows()
{
    if (stale || !owner.IsVisible()) {
        stale = true;
        return owner.Invalidate();
    }
    int added = 0;
    queue->GetUntreatedInfo(&owner, &added, nullptr);
    if (added == 0 || !HasDataArea())
        return;
    if (added >= queue->GetMaxCount())
        return Redraw();
    queue->ClearUntreatedInfo(&owner);
    if (!lineTable.empty()) {
        const int from = lines.Follow(Area(), Rows(), lineTable, added);
        owner.Invalidate({data.left + int(from / picture.Scale()), data.top, data.right, data.bottom});
    }
    DrawXLabels();
}

// ---- What lies under the lines

int CGraphVar::GridX(int i) const
{
    return i == x.divisions ? data.right - 1 : data.left + int(float(i) * float(data.Width()) / float(x.divisions));
}

int CGraphVar::FirstRowX() const
{
    return x.visible.span >= 1 ? data.left - int(float(data.Width()) / x.visible.span * x.visible.low) : data.left;
}

void CGraphVar::DrawGround()
{
    Canvas canvas(ground);
    const Rect all = owner.Inside();
    canvas.Fill(all, look.ground);
    canvas.Frame(all, look.border, look.borderColour);
    if (!HasDataArea())
        return;
    canvas.Frame(data, -look.plotBorder, look.plotBorderColour);
    canvas.Fill(data, look.plotGround);

    const float yGrid = float(data.Height()) / float(y.divisions);
    auto gridY = [&](int i) { return i == y.divisions ? data.top : int(float(data.bottom - 1) - float(i) * yGrid); };
    const bool beforeFirst = x.visible.low < 0; // the view begins before the first row
    const int firstRow = beforeFirst ? FirstRowX() : data.left;
    for (int i = 0; i <= y.divisions; ++i)
        canvas.Line({i < y.divisions ? firstRow : data.left, gridY(i)}, {data.right, gridY(i)}, look.grid);
    for (int i = 0; i <= x.divisions; ++i)
        canvas.Line({GridX(i), data.top}, {GridX(i), data.bottom}, look.grid);
    if (look.tick > 0) {
        for (int i = 0; i <= y.divisions && bands > 0; ++i)
            canvas.Line({data.left - 1 - look.tick, gridY(i)}, {data.left - 1, gridY(i)}, look.tickColour);
        for (int i = beforeFirst; i <= x.divisions; ++i)
            canvas.Line({GridX(i), data.bottom + 1}, {GridX(i), data.bottom + 1 + look.tick}, look.tickColour);
    }
    if (beforeFirst && x.visible.low > -x.visible.step) {
        canvas.Line({firstRow, data.top}, {firstRow, data.bottom}, look.grid);
        if (look.tick > 0)
            canvas.Line({firstRow, data.bottom + 1}, {firstRow, data.bottom + 1 + look.tick}, look.tickColour);
    }
    DrawBands(canvas);
    canvas.Text({data.left, plot.bottom - look.nameHeight, data.right, plot.bottom}, look.xName, look.nameFont,
                look.xNameColour, kAlignCentre | kAlignOneLine, false);
}

// The axes at the left: numbers on the height of the grid, or an arrow at the 0 of each line with two levels.
void CGraphVar::DrawBands(Canvas& canvas)
{
    const int height = look.labelHeight;
    const float yGrid = float(data.Height()) / float(y.divisions);
    // One size for all names, so that the longest fits under its axis.
    Font nameFont = look.nameFont;
    for (const GraphGroup& group : groups) {
        const AXIS_INFO& first = series[std::size_t(group.series[0])];
        constexpr int kSmallest = 7;
        while (first.bShowAxis && nameFont.points > kSmallest &&
               MeasureText(first.szName, nameFont).width > first.nAxisWidth - 3)
            --nameFont.points;
    }
    Rect band = {plot.left, 0, plot.left, plot.bottom};
    for (const GraphGroup& group : groups) {
        const AXIS_INFO& first = series[std::size_t(group.series[0])];
        if (!first.bShowAxis)
            continue;
        band.left = band.right;
        band.right += first.nAxisWidth;
        if (!first.szName.empty()) {
            const int line = data.bottom + look.tick + 2;
            canvas.Line({band.left + 3, line}, {band.right, line}, first.crAxis);
            canvas.Text({band.left, line + 2, band.right, plot.bottom}, first.szName, nameFont, first.crName,
                        kRightAligned, false);
        }
        if (!first.bDigital) {
            // Large numbers in a zoomed view would touch those of the next axis: they do without their decimal.
            constexpr float kWideStep = 10;
            bool whole = false;
            auto labelOf = [&](int i) {
                const float v = group.visible.low + float(i) * group.visible.step;
                return GraphValueLabel(whole ? std::trunc(v) : v);
            };
            for (int i = 0; i <= y.divisions && group.visible.step >= kWideStep; ++i)
                whole |= MeasureText(labelOf(i), look.font).width > first.nAxisWidth - 6;
            for (int i = 0; i <= y.divisions; ++i) {
                const int bottom = i < y.divisions ? int(float(data.bottom + height / 2) - float(i) * yGrid)
                                                   : data.top - look.plotBorder - 1 + height;
                canvas.Text({band.left, bottom - height, band.right, bottom}, labelOf(i), look.font, first.crLabel,
                            kRightAligned, false);
            }
            continue;
        }
        canvas.Clip({band.left, data.top, band.right, data.bottom + look.tick + 1});
        for (const int i : group.series) {
            const AXIS_INFO& info = series[std::size_t(i)];
            if (!info.bDigital || !(group.visible.span > 0))
                continue;
            const int y0 = data.bottom -
                           int((float(info.nOffLevel) - group.visible.low) * float(data.Height()) / group.visible.span);
            const int right = band.right;
            canvas.Line({right - 8, y0 - 1}, {right, y0 - 1}, first.crLabel);
            canvas.Line({right - 4, y0 - 4}, {right - 1, y0 - 1}, first.crLabel);
            canvas.Line({right - 1, y0 - 1}, {right - 5, y0 + 3}, first.crLabel);
            canvas.Text({band.left, y0 - height / 2, right - 10, y0 + height / 2}, "0", look.font, first.crLabel,
                        kRightAligned, false);
        }
        canvas.Unclip();
    }
}

// ---- x labels: with time stamps they change with every row

std::string CGraphVar::GetStrXLabel(float value) const
{
    if (!queue)
        return {};
    static constexpr int kWithRows[] = {11, 12, 12, 13, 13}, kWithout[] = {8, 9, 8, 10, 8};
    int format = look.xFormat;
    if (format >= 3 && format <= 7)
        format = (rows > 0 ? kWithRows : kWithout)[format - 3];
    const int row = int(value);
    const double interval = queue->GetDataInterval();
    switch (format) {
    case 1:
        return Number(double(value) * interval);
    case 2:
        return Number(double(value) * interval / 60);
    case 8:
    case 9:
    case 10:
        return ZtGetStrTimeStamp(row * queue->GetDataInterval(), format == 10 ? 3 : format - 8);
    case 11:
    case 12:
    case 13:
        return ZtGetStrTimeStamp(queue->GetTimeStamp(row), format == 13 ? 3 : format - 11);
    default:
        return Number(value);
    }
}

namespace
{
// The labels are digits and marks between them. Drawn one by one they need no new layout for every second that passes.
int WidthOf(std::string_view text, const Font& font)
{
    int width = 0;
    for (std::size_t i = 0; i < text.size(); ++i)
        width += MeasureText(text.substr(i, 1), font).width;
    return width;
}
} // namespace

std::vector<GraphLabel> CGraphVar::FindXLabels() const
{
    if (!queue || !(x.visible.span >= 1))
        return {};
    std::vector<GraphLabel> labels;
    auto add = [&](std::string text, int middle) {
        const int width = WidthOf(text, look.font);
        labels.push_back({middle - width / 2, width, std::move(text)});
    };
    auto rightOf = [](const GraphLabel& label) { return label.left + label.width; };
    auto textAt = [&](int i) { return GetStrXLabel(x.visible.low + float(i) * (x.visible.step + 0.001f)); };

    // Where the grid is narrow only every second line has one, or every fifth. The ends are the tightest places: there
    // two steps hold two and a half labels.
    constexpr int kGap = 6;
    const int last = x.divisions;
    const int widest = std::max(WidthOf(textAt(0), look.font), WidthOf(textAt(last), look.font));
    int every = 1;
    while (every < last && (last % every != 0 || 2 * every * data.Width() / last < 5 * widest / 2 + 2 * kGap + 2))
        ++every;
    for (int i = x.visible.low < 0 ? every : 0; i <= last; i += every)
        add(textAt(i), GridX(i));
    // The labels at both ends stay over the data area; their neighbours go to the middle of the room that is left.
    if (x.visible.low >= 0)
        labels.front().left = data.left - look.plotBorder - 1;
    labels.back().left = data.right + look.plotBorder - labels.back().width;
    for (const std::size_t i : {std::size_t(1), labels.size() - 2}) {
        if (i == 0 || i + 1 >= labels.size())
            continue;
        const int from = rightOf(labels[i - 1]), to = labels[i + 1].left;
        if (labels[i].left < from + kGap || rightOf(labels[i]) > to - kGap)
            labels[i].left = (from + to - labels[i].width) / 2;
    }
    if (x.visible.low < 0 && x.visible.low > -x.visible.step) {
        add("0", FirstRowX());
        std::ranges::rotate(labels, labels.end() - 1);
    }
    // What would touch its neighbour is left out, but never the last one.
    std::vector<GraphLabel> shown;
    for (const GraphLabel& label : labels) {
        const bool isLast = &label == &labels.back();
        while (isLast && !shown.empty() && rightOf(shown.back()) + kGap > label.left)
            shown.pop_back();
        if (shown.empty() || rightOf(shown.back()) + kGap <= label.left)
            shown.push_back(label);
    }
    return shown;
}

void CGraphVar::DrawXLabels()
{
    std::vector<GraphLabel> labels = FindXLabels();
    if (labels == xLabels)
        return;
    xLabels = std::move(labels);
    const int top = data.bottom + look.tick + 3;
    // Glyphs reach a little below the em.
    const Rect strip = Rect{plot.left + bands, top, plot.right + look.right, top + look.labelHeight * 4 / 3}.Shared(
        owner.Inside().Shrunk(look.border));
    Canvas canvas(picture);
    canvas.Draw(ground, strip, strip.Corner());
    for (const GraphLabel& label : xLabels) {
        int left = label.left;
        for (std::size_t i = 0; i < label.text.size(); ++i) {
            const std::string_view c(&label.text[i], 1);
            canvas.Text({left, top, left, top}, c, look.font, look.text, kAlignOneLine, false);
            left += WidthOf(c, look.font);
        }
    }
    owner.Invalidate(strip);
}

// ---- What lies over the lines

void CGraphVar::DrawOverlays(Canvas& canvas) const
{
    if (!HasDataArea() || (!traceMode && !band))
        return;
    canvas.Clip(data);
    auto drawCross = [&](Point p, bool dashed) {
        canvas.Line({data.left, p.y}, {p.x - 1, p.y}, look.trace, dashed);
        canvas.Line({p.x + 2, p.y}, {data.right, p.y}, look.trace, dashed);
        canvas.Line({p.x, data.top}, {p.x, p.y - 1}, look.trace, dashed);
        canvas.Line({p.x, p.y + 2}, {p.x, data.bottom}, look.trace, dashed);
        canvas.RoundFrame({p.x - 2, p.y - 2, p.x + 3, p.y + 3}, look.trace);
    };
    if (traceMode) {
        if (traceColumn >= 0 && snapped != cross)
            drawCross(snapped, true);
        drawCross(cross, false);
    }
    if (band && bandFrom.x != bandTo.x && bandFrom.y != bandTo.y) {
        const Colour colour = ~look.plotGround & 0xFFFFFF;
        const Point corners[] = {bandFrom, {bandTo.x, bandFrom.y}, bandTo, {bandFrom.x, bandTo.y}, bandFrom};
        for (int i = 0; i < 4; ++i)
            canvas.Line(corners[i], corners[i + 1], colour, true);
    }
    canvas.Unclip();
}
