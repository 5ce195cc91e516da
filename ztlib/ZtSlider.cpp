#include "ztlib/ZtSlider.h"

#include <utility>

// a * b / c without overflow; 0 when c is 0.
static int Scale(std::int64_t a, std::int64_t b, std::int64_t c)
{
    return c == 0 ? 0 : int(a * b / c);
}

bool CZtSlider::Create(int number, Window* parent, int x, int y, const ZtSliderLook& look)
{
    if (Exists() || look.trackHeight < 1 || look.thumbWidth < 1 || look.trackLength < 1)
        return false;
    const Picture picture = GetPicture(look.picture);
    if (!picture)
        return false;
    const Size size = picture.Extent();
    if (size.width < 2 || size.height <= look.trackHeight || look.thumbWidth >= size.width || look.trackStart < 0 ||
        look.trackStart >= size.width || look.thumbTop < 0 || look.thumbTop >= look.trackHeight)
        return false;
    if (!CreateWindow(WindowKind::Child, parent, Rect::At(x, y, size.width, look.trackHeight), number))
        return false;
    m_look = look;
    m_picture = picture;
    m_thumb = look.trackStart + PixelOf(m_position);
    return true;
}

int CZtSlider::PixelOf(int position) const
{
    return Scale(m_look.trackLength, std::int64_t(position) - m_min, std::int64_t(m_max) - m_min);
}

void CZtSlider::PlaceThumb(int x)
{
    if (x != m_thumb) {
        m_thumb = x;
        Invalidate();
    }
}

void CZtSlider::SetRange(int a, int b)
{
    m_min = std::min(a, b);
    m_max = std::max(a, b);
    m_position = std::clamp(m_position, m_min, m_max);
    m_previous = std::clamp(m_previous, m_min, m_max);
    m_gauge = std::clamp(m_gauge, m_min, m_max);
    PlaceThumb(m_look.trackStart + PixelOf(m_position));
    Invalidate(); // the gauge
}

void CZtSlider::SetPos(int position)
{
    position = std::clamp(position, m_min, m_max);
    if (m_holding || position == m_position)
        return;
    m_position = m_previous = position;
    PlaceThumb(m_look.trackStart + PixelOf(position));
}

void CZtSlider::SetGaugePos(int position)
{
    position = std::clamp(position, m_min, m_max);
    if (position != m_gauge) {
        m_gauge = position;
        Invalidate();
    }
}

void CZtSlider::ResetPos()
{
    m_position = m_previous;
    PlaceThumb(m_look.trackStart + PixelOf(m_position));
}

void CZtSlider::OnPaint(Canvas& canvas)
{
    const int thumbHeight = m_picture.Extent().height - m_look.trackHeight;
    canvas.Draw(m_picture, Inside(), {});
    if (m_look.gauge && m_min < m_max) {
        int length = PixelOf(m_gauge);
        if (length > 0 && m_gauge == m_max && m_thumb < m_look.trackStart + m_look.trackLength)
            length += m_look.thumbWidth;
        canvas.Draw(m_picture, Rect::At(m_look.thumbWidth, m_look.trackHeight, length, thumbHeight),
                    {m_look.trackStart, m_look.thumbTop});
    }
    canvas.Draw(m_picture, Rect::At(0, m_look.trackHeight, m_look.thumbWidth, thumbHeight), {m_thumb, m_look.thumbTop});
}

bool CZtSlider::OnKey(Key key, bool, bool)
{
    if ((key != Key::Left && key != Key::Right) || m_pressed)
        return false;
    constexpr int kStepsOfTrack = 50;
    const std::int64_t step = std::max<std::int64_t>((std::int64_t(m_max) - m_min) / kStepsOfTrack, 1);
    const int position = int(std::clamp<std::int64_t>(m_position + (key == Key::Left ? -step : step), m_min, m_max));
    if (position == m_position)
        return true;
    // To the parent it is a short drag.
    const ReceiverRef ref = Ref();
    m_pressed = true;
    if (m_notify)
        Parent()->Send(m_notify, 0, 1);
    if (!ref || !Exists())
        return true;
    m_previous = std::exchange(m_position, position);
    PlaceThumb(m_look.trackStart + PixelOf(position));
    Parent()->Send(kScrollMessage, position, Number());
    if (ref)
        EndPress();
    return true;
}

bool CZtSlider::OnPress(const Pointer& p)
{
    m_pressed = true;
    Capture();
    const int thumbHeight = m_picture.Extent().height - m_look.trackHeight;
    if (Rect::At(m_thumb, m_look.thumbTop, m_look.thumbWidth, thumbHeight).Has(p.at)) {
        m_holding = true;
        m_grabbedAt = p.at.x - m_thumb;
        if (m_notify && Parent())
            Parent()->Send(m_notify, 0, 1);
    }
    return true;
}

void CZtSlider::OnMove(const Pointer& p)
{
    if (!p.left)
        m_holding = false;
    if (!m_holding)
        return;
    const int offset = std::clamp(p.at.x - m_grabbedAt - m_look.trackStart, 0, m_look.trackLength);
    if (m_look.trackStart + offset == m_thumb)
        return;
    PlaceThumb(m_look.trackStart + offset);
    const int position = int(m_min + (std::int64_t(m_max) - m_min) * offset / m_look.trackLength);
    if (position == m_position)
        return;
    m_previous = m_position;
    m_position = position;
    if (Parent())
        Parent()->Send(kScrollMessage, position, Number()); // last: the parent may put the thumb back
}

void CZtSlider::OnRelease(const Pointer&)
{
    EndPress();
}

void CZtSlider::OnCaptureLost()
{
    EndPress();
}

void CZtSlider::EndPress()
{
    if (!m_pressed)
        return;
    m_pressed = m_holding = false;
    Release();
    if (m_notify && Parent())
        Parent()->Send(m_notify, 0, 0);
}
