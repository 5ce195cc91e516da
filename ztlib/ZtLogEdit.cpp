#include "ztlib/ZtLogEdit.h"

#include "platform/core/Text.h"

bool CZtLogEdit::Create(int number, Window* parent, Rect place)
{
    if (!CreateField(number, parent, place))
        return false;
    m_box.SetLimit(m_limit);
    return true;
}

bool CZtLogEdit::Create(int number, Window* parent, Rect place, const ZtLook& look)
{
    if (Exists())
        return false;
    SetLook(look);
    return Create(number, parent, place);
}

void CZtLogEdit::LimitText(int characters)
{
    m_limit = characters;
    if (m_box.Exists())
        m_box.SetLimit(characters);
}

void CZtLogEdit::LogPrintf(const char* format, ...)
{
    if (!m_box.Exists())
        return;
    std::va_list values;
    va_start(values, format);
    m_box.Append(FormatV(format, values));
    va_end(values);
}

std::string CZtLogEdit::GetText() const
{
    return m_box.Exists() ? m_box.GetText() : std::string();
}

void CZtLogEdit::SetText(std::string_view text)
{
    if (!m_box.Exists())
        return;
    m_box.Clear();
    m_box.Append(text);
}

bool CZtLogEdit::CreateText(Rect place)
{
    return m_box.CreateLogBox(this, place, 0);
}

void CZtLogEdit::PlaceText(Rect place)
{
    if (m_scroll.Exists()) {
        const int cell = m_scroll.CellSize();
        m_scroll.SetPlace(Rect::At(Inside().right - cell, 0, cell, Inside().Height()));
        place.right = std::max(place.right - cell, place.left);
    }
    if (m_box.Exists())
        m_box.SetPlace(place);
}

void CZtLogEdit::ShowLook()
{
    m_box.SetFont(m_look.font);
    m_box.SetColours(m_look.text, m_look.ground);
}

Param CZtLogEdit::OnMessage(int message, Param a, Param b)
{
    if (message == kScrollMessage) {
        m_box.ScrollTo(int(a));
        return 0;
    }
    if (message == LogBox::kScrolled) {
        const LogBox::Scroll scroll = m_box.GetScroll();
        m_scroll.SetScroll(scroll.range, scroll.page, scroll.position);
        return 0;
    }
    return CZtField::OnMessage(message, a, b);
}

bool ZtLoadScroll(CZtLogEdit& log, int skin)
{
    if (!log.Exists() || !log.m_scroll.Create(0, &log, 0, 0, log.Inside().Height(), skin))
        return false;
    log.PlaceText(log.TextPlace());
    log.Send(LogBox::kScrolled);
    return true;
}

void ZtUnloadScroll(CZtLogEdit& log)
{
    log.m_scroll.DestroyWindow();
    if (log.Exists())
        log.PlaceText(log.TextPlace());
}
