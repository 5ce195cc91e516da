#include "ztlib/ZtScrollWnd.h"

constexpr int kFirstRepeat = 200, kRepeat = 100; // timers
constexpr int kThumbMin = 24, kCap = 3, kGrip = 6;

ZtScrollSpans CalcScrollSpans(int length, int cell, int range, int page, int position)
{
    ZtScrollSpans s;
    s.length = length;
    const int track = std::max(length - 2 * cell, 0);
    s.arrow = track > 0 ? cell : length / 2;
    s.thumb = s.arrow;
    if (track < kThumbMin || page >= range)
        return s;
    s.thumbSize = std::max(int(std::int64_t(page) * track / range), kThumbMin);
    s.thumb += int(std::int64_t(position) * (track - s.thumbSize) / (range - page));
    return s;
}

bool CZtScrollWnd::Create(int number, Window* parent, int x, int y, int length, int skin, bool level)
{
    const Picture picture = GetPicture(skin);
    const int cell = picture ? picture.Extent().width / 9 : 0;
    if (Exists() || cell <= 2 * kCap || picture.Extent().height < 4 * cell)
        return false;
    if (!CreateWindow(WindowKind::Child, parent, level ? Rect::At(x, y, length, cell) : Rect::At(x, y, cell, length),
                      number))
        return false;
    m_skin = picture;
    m_level = level;
    m_cell = cell;
    return true;
}

void CZtScrollWnd::SetScroll(int range, int page, int position)
{
    range = std::max(range, 0);
    page = std::max(page, 0);
    position = std::clamp(position, 0, std::max(range - page, 0));
    if (range == m_range && page == m_page && position == m_position)
        return;
    m_range = range;
    m_page = page;
    m_position = position;
    Invalidate();
}

ZtScrollSpans CZtScrollWnd::Spans() const
{
    return CalcScrollSpans(m_level ? Place().Width() : Place().Height(), m_cell, m_range, m_page, m_position);
}

CZtScrollWnd::Part CZtScrollWnd::PartAt(Point p) const
{
    const ZtScrollSpans s = Spans();
    if (!Inside().Has(p))
        return kNone;
    const int at = Along(p);
    if (at < s.arrow)
        return kUp;
    if (at >= s.length - s.arrow)
        return kDown;
    if (!s.CanScroll())
        return kNone;
    return at < s.thumb ? kPageUp : at < s.thumb + s.thumbSize ? kThumb : kPageDown;
}

void CZtScrollWnd::OnPaint(Canvas& canvas)
{
    const ZtScrollSpans s = Spans();
    auto cell = [&](int column, int row) {
        return Rect::At((column + (m_level ? 4 : 0)) * m_cell, row * m_cell, m_cell, m_cell);
    };
    // A piece of the bar or of a cell, by its place along it.
    auto piece = [&](Point corner, int from, int size) {
        return m_level ? Rect::At(corner.x + from, corner.y, size, m_cell)
                       : Rect::At(corner.x, corner.y + from, m_cell, size);
    };
    auto row = [&](Part part) {
        if (!s.CanScroll())
            return 3;
        if (m_pressed == part)
            return part == kThumb || PartAt(m_pointer) == part ? 2 : 0;
        return m_pressed == kNone && m_hover == part ? 1 : 0;
    };
    canvas.Tile(m_skin, cell(3, s.CanScroll() ? 0 : 3), piece({}, s.arrow, s.length - 2 * s.arrow));
    canvas.Stretch(m_skin, cell(0, row(kUp)), piece({}, 0, s.arrow));
    canvas.Stretch(m_skin, cell(1, row(kDown)), piece({}, s.length - s.arrow, s.arrow));
    if (!s.CanScroll())
        return;

    // The thumb: a cap at each end, the middle repeated between them, and a grip in its centre.
    const Point from = cell(2, row(kThumb)).Corner();
    auto draw = [&](int inCell, int size, int inThumb) {
        canvas.Draw(m_skin, piece(from, inCell, size), piece({}, s.thumb + inThumb, size).Corner());
    };
    draw(0, kCap, 0);
    draw(m_cell - kCap, kCap, s.thumbSize - kCap);
    const int gripAt = m_cell - kCap - kGrip;
    if (gripAt > kCap)
        canvas.Tile(m_skin, piece(from, kCap, gripAt - kCap), piece({}, s.thumb + kCap, s.thumbSize - 2 * kCap));
    draw(gripAt, kGrip, (s.thumbSize - kGrip) / 2);
}

void CZtScrollWnd::Ask(int position)
{
    position = std::clamp(position, 0, std::max(m_range - m_page, 0));
    if (position != m_position && Parent())
        Parent()->Send(kScrollMessage, position, Number());
}

void CZtScrollWnd::Step()
{
    switch (m_pressed) {
    case kUp:
        return Ask(m_position - 1);
    case kDown:
        return Ask(m_position + 1);
    case kPageUp:
        return Ask(m_position - m_page);
    case kPageDown:
        return Ask(m_position + m_page);
    default:
        return;
    }
}

bool CZtScrollWnd::OnPress(const Pointer& p)
{
    m_pointer = p.at;
    m_pressed = PartAt(p.at);
    if (m_pressed == kNone)
        return true;
    Capture();
    Invalidate();
    if (m_pressed == kThumb) {
        m_grabbedAt = Along(p.at);
        m_grabbedPosition = m_position;
    } else {
        SetTimer(kFirstRepeat, 500);
        Step();
    }
    return true;
}

void CZtScrollWnd::OnMove(const Pointer& p)
{
    m_pointer = p.at;
    if (m_pressed == kThumb) {
        const ZtScrollSpans s = Spans();
        const int way = s.length - 2 * s.arrow - s.thumbSize;
        if (way > 0)
            Ask(int(m_grabbedPosition + std::int64_t(m_range - m_page) * (Along(p.at) - m_grabbedAt) / way));
        return;
    }
    const Part part = PartAt(p.at);
    if (part != m_hover) {
        m_hover = part;
        Invalidate();
    }
}

void CZtScrollWnd::OnTimer(int id)
{
    if (id == kFirstRepeat) {
        KillTimer(kFirstRepeat);
        SetTimer(kRepeat, 100);
    }
    // A page stops when the thumb has come under the pointer.
    if (PartAt(m_pointer) == m_pressed)
        Step();
}

void CZtScrollWnd::EndPress()
{
    KillTimer(kFirstRepeat);
    KillTimer(kRepeat);
    m_pressed = kNone;
    Invalidate();
}

void CZtScrollWnd::OnRelease(const Pointer& p)
{
    EndPress();
    Release();
    OnMove(p);
}

void CZtScrollWnd::OnHover(bool inside)
{
    if (!inside && m_hover != kNone) {
        m_hover = kNone;
        Invalidate();
    }
}

void CZtScrollWnd::OnCaptureLost()
{
    EndPress();
}
