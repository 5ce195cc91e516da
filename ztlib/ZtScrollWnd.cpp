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

bool CZtScrollWnd::Create(int number, Window* parent, int x, int y, int height, int skin)
{
    const Picture picture = GetPicture(skin);
    const int cell = picture ? picture.Extent().width / 9 : 0;
    if (Exists() || cell <= 2 * kCap || picture.Extent().height < 4 * cell)
        return false;
    if (!CreateWindow(WindowKind::Child, parent, Rect::At(x, y, cell, height), number))
        return false;
    m_skin = picture;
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
    return CalcScrollSpans(Place().Height(), m_cell, m_range, m_page, m_position);
}

CZtScrollWnd::Part CZtScrollWnd::PartAt(Point p) const
{
    const ZtScrollSpans s = Spans();
    if (!Inside().Has(p))
        return kNone;
    if (p.y < s.arrow)
        return kUp;
    if (p.y >= s.length - s.arrow)
        return kDown;
    if (!s.CanScroll())
        return kNone;
    return p.y < s.thumb ? kPageUp : p.y < s.thumb + s.thumbSize ? kThumb : kPageDown;
}

void CZtScrollWnd::OnPaint(Canvas& canvas)
{
    const ZtScrollSpans s = Spans();
    auto cell = [&](int column, int row) { return Rect::At(column * m_cell, row * m_cell, m_cell, m_cell); };
    auto row = [&](Part part) {
        if (!s.CanScroll())
            return 3;
        if (m_pressed == part)
            return part == kThumb || PartAt(m_pointer) == part ? 2 : 0;
        return m_pressed == kNone && m_hover == part ? 1 : 0;
    };
    canvas.Tile(m_skin, cell(3, s.CanScroll() ? 0 : 3), {0, s.arrow, m_cell, s.length - s.arrow});
    canvas.Stretch(m_skin, cell(0, row(kUp)), {0, 0, m_cell, s.arrow});
    canvas.Stretch(m_skin, cell(1, row(kDown)), {0, s.length - s.arrow, m_cell, s.length});
    if (!s.CanScroll())
        return;

    // The thumb: a cap at each end, the middle repeated between them, and a grip in its centre.
    const Rect from = cell(2, row(kThumb));
    const Rect thumb = Rect::At(0, s.thumb, m_cell, s.thumbSize);
    auto band = [&](int top, int height) { return Rect::At(from.left, from.top + top, m_cell, height); };
    canvas.Draw(m_skin, band(0, kCap), thumb.Corner());
    canvas.Draw(m_skin, band(m_cell - kCap, kCap), {0, thumb.bottom - kCap});
    const int gripAt = m_cell - kCap - kGrip;
    if (gripAt > kCap)
        canvas.Tile(m_skin, band(kCap, gripAt - kCap), thumb.Shrunk(0, kCap));
    canvas.Draw(m_skin, band(gripAt, kGrip), {0, thumb.top + (s.thumbSize - kGrip) / 2});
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
        m_grabbedAt = p.at.y;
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
            Ask(int(m_grabbedPosition + std::int64_t(m_range - m_page) * (p.at.y - m_grabbedAt) / way));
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
