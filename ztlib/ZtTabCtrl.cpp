#include "ztlib/ZtTabCtrl.h"

bool CZtTabCtrl::Create(int number, Window* parent, int x, int y, int gap, int picture, int count, int active)
{
    ZtStrip strip;
    if (Exists() || count < 1 || count > 1024 || active < 0 || active >= count || !strip.Set(GetPicture(picture), 2))
        return false;
    const Size face = strip.Face();
    if (!CreateWindow(WindowKind::Child, parent, Rect::At(x, y, count * (face.width + gap) - gap, face.height), number))
        return false;
    InitControl();
    m_look.picture = picture;
    m_look.faces = 2;
    m_active = active;
    m_tabs.resize(count);
    for (int i = 0; i < count; ++i) {
        auto& button = m_tabs[i].button;
        button = std::make_unique<CZtTabButton>();
        button->SetLook(m_look);
        button->SetActive(i == active);
        if (!button->Create(kFirstTab + i, this, i * (face.width + gap), 0)) {
            DestroyWindow();
            return false;
        }
    }
    OnActivated();
    return true;
}

bool CZtTabCtrl::Create(int number, Window* parent, Point place, int gap, const ZtLook& look, int count, int active)
{
    SetLook(look);
    return Create(number, parent, place.x, place.y, gap, look.picture, count, active);
}

void CZtTabCtrl::SetTab(int index, Window* page, std::string_view caption)
{
    SetText(index, caption);
    SetTab(index, page);
}

void CZtTabCtrl::SetTab(int index, Window* page)
{
    if (index < 0 || index >= GetCount())
        return;
    m_tabs[index].page = page;
    if (page)
        page->Show(page == m_tabs[m_active].page);
}

void CZtTabCtrl::SetText(int index, std::string_view caption)
{
    if (index >= 0 && index < GetCount())
        m_tabs[index].button->SetText(caption);
}

std::string CZtTabCtrl::GetText(int index) const
{
    return index >= 0 && index < GetCount() ? m_tabs[index].button->GetText() : std::string();
}

bool CZtTabCtrl::SetActive(int index)
{
    if (index < 0 || index >= GetCount())
        return false;
    const Tab& before = m_tabs[m_active];
    const Tab& now = m_tabs[index];
    before.button->SetActive(false);
    now.button->SetActive(true);
    m_active = index;
    // The new page comes first, so that the ground is never seen between the two.
    Window* const hidden = before.page != now.page ? before.page : nullptr;
    if (now.page)
        now.page->Show();
    if (hidden)
        hidden->Show(false);
    OnActivated();
    return true;
}

void CZtTabCtrl::SetTextColor(Colour active, Colour inactive)
{
    m_look.text = inactive;
    m_look.textPressed = active;
}

void CZtTabCtrl::SetBkColor(Colour colour)
{
    if (Change(m_ground, colour))
        Invalidate();
}

void CZtTabCtrl::OnPaint(Canvas& canvas)
{
    if (m_ground != kNoColour)
        canvas.Fill(Inside(), m_ground);
}

void CZtTabCtrl::TellParent()
{
    if (Parent())
        Parent()->Post(kCommandMessage, Number());
}

Param CZtTabCtrl::OnMessage(int message, Param a, Param b)
{
    if (message != kCommandMessage)
        return Window::OnMessage(message, a, b);
    if (SetActive(int(a) - kFirstTab))
        TellParent();
    return 0;
}

void CZtTabCtrl::OnDestroy()
{
    m_tabs.clear();
}
