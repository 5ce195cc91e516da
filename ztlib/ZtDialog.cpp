#include "ztlib/ZtDialog.h"

#include "platform/ui/TextBox.h"
#include "ztlib/ZtButton.h"

bool CZtDialog::Create(Window* parent, int x, int y, int width, int height, bool show)
{
    if (Exists())
        return false;
    const bool own = width > 0 && height > 0;
    const Size size = own || !m_picture ? Size{width, height} : m_picture.Extent();
    if (!CreateWindow(m_popup ? WindowKind::PopUp : WindowKind::Child, parent,
                      Rect::At(m_popup ? Point() : Point{x, y}, size), 0, false))
        return false;
    OnCreate();
    if (own) // whatever picture has been set there
        Resize(size);
    if (show)
        Show();
    return true;
}

bool CZtDialog::SetPopup(bool topmost)
{
    if (Exists())
        return false;
    m_popup = true;
    m_toFront = topmost;
    return true;
}

bool CZtDialog::CreatePopup(Window* owner, int width, int height, bool show, bool topmost)
{
    return SetPopup(topmost) && Create(owner, 0, 0, width, height, show);
}

void CZtDialog::Toggle(Window* owner, int width, int height)
{
    if (Exists())
        Show(!IsShown());
    else
        CreatePopup(owner, width, height);
}

void CZtDialog::SetBkColor(Colour colour)
{
    if (Change(m_ground, colour))
        Invalidate();
}

void CZtDialog::SetBorder(int width, Colour colour)
{
    if (Change(m_border, width) | Change(m_borderColour, colour))
        Invalidate();
}

bool CZtDialog::SetBkImage(int picture, int x, int y)
{
    return SetBkImage(GetPicture(picture), x, y);
}

bool CZtDialog::SetBkImage(const Picture& picture, int x, int y)
{
    Invalidate();
    m_picture = {};
    if (!picture || picture.Extent().width < 2 || picture.Extent().height < 2)
        return false;
    m_picture = picture;
    if (x >= 0 && y >= 0)
        m_corner = {x, y};
    if (Exists())
        Resize(picture.Extent());
    return true;
}

void CZtDialog::OnCommand(int) {}

Param CZtDialog::OnMessage(int message, Param a, Param b)
{
    if (message != kCommandMessage)
        return Window::OnMessage(message, a, b);
    OnCommand(int(a));
    return 0;
}

void CZtDialog::OnShow(bool shown)
{
    if (shown && m_toFront) {
        m_toFront = false;
        ToFront();
    }
    if (!m_popup)
        return;
    if (!shown) { // the next showing does not begin on a button
        Focus();
        return;
    }
    if (FocusedStop()) // the dialog has chosen one
        return;
    Focus();
    if (m_enterButton == 0)
        return;
    for (Window* const stop : TabStops()) {
        if (auto* const field = dynamic_cast<TextBox*>(stop)) {
            field->Focus();
            field->SelectAll();
            return;
        }
    }
}

bool CZtDialog::OnKey(Key key, bool, bool)
{
    if (key == Key::Escape && m_popup) {
        Post(kCloseMessage);
        return true;
    }
    if (key != Key::Enter || m_enterButton == 0)
        return false;
    Window* button = dynamic_cast<CZtButton*>(FocusedStop());
    if (!button)
        button = Child(m_enterButton);
    if (button && button->IsShown() && button->IsEnabled())
        button->Parent()->Send(kCommandMessage, button->Number());
    return true;
}

void CZtDialog::OnPaint(Canvas& canvas)
{
    const Rect all = Inside();
    if (m_picture) {
        const Rect place = Rect::At(m_corner, m_picture.Extent());
        if (place != all)
            canvas.FillAround(all, place, m_ground);
        canvas.Draw(m_picture, m_corner);
    } else {
        canvas.Fill(all, m_ground);
    }
    canvas.Frame(all, m_border, m_borderColour);
}

bool CZtDialog::OnPress(const Pointer&)
{
    if (!m_popup)
        return false;
    DragTopWindow();
    return true;
}
