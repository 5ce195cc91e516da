#include "ztlib/ZtStrip.h"

bool ZtStrip::Set(const Picture& picture, int faces)
{
    Clear();
    const Size all = picture ? picture.Extent() : Size{};
    if (faces < 1 || all.width / faces < 2 || all.height < 2)
        return false;
    m_picture = picture;
    m_face = {all.width / faces, all.height};
    m_count = faces;
    return true;
}

void ZtStrip::Draw(Canvas& canvas, int face, Point to) const
{
    if (face >= 0 && face < m_count)
        canvas.Draw(m_picture, Rect::At(face * m_face.width, 0, m_face.width, m_face.height), to);
}
