#include "app/MainFrame.h"

#include "res/Colours.h"

namespace
{
constexpr int kBarWidth = 14, kTitleHeight = 29;
CMainFrame* s_frame = nullptr; // hears of a new screen

Size SizeOnScreen()
{
    const Size screen = ScreenSize();
    const int bar = screen.height < CMainFrame::kPage.height ? kBarWidth : 0;
    return {std::min(screen.width, CMainFrame::kPage.width + bar), std::min(screen.height, CMainFrame::kPage.height)};
}
} // namespace

bool CMainFrame::Create()
{
    if (!CreateWindow(WindowKind::Main, nullptr, Rect::At({0, 0}, SizeOnScreen()), 0, false))
        return false;
    SetTitle("VARO");
    m_across.CreateWindow(WindowKind::Child, this, {}, 0, false);
    m_down.CreateWindow(WindowKind::Child, this, {}, 0, false);
    s_frame = this;
    SetScreenHook([] {
        if (s_frame)
            s_frame->Resize(SizeOnScreen());
    });
    return true;
}

void CMainFrame::SetPage(Window* page)
{
    m_page = page;
    m_across.ToFront();
    m_down.ToFront();
    Arrange();
}

void CMainFrame::OnSize(Size)
{
    if (m_page)
        Arrange();
}

void CMainFrame::Arrange()
{
    const Size size = Place().Extent();
    // The panels of a desktop take some height from a laptop. Where the bar that this needs finds no room beside the
    // page, it covers its empty right edge: a second one would only take more.
    const bool across = size.width < kPage.width, down = across || size.height < kPage.height;
    const int width = size.width - down * kBarWidth, height = size.height - across * kBarWidth;
    m_across.SetPlace(Rect::At(0, height, width, kBarWidth));
    m_across.SetRange(across ? kPage.width : width, width);
    m_across.Show(across);
    m_down.SetPlace(Rect::At(width, kTitleHeight, kBarWidth, height - kTitleHeight));
    m_down.SetRange(kPage.height, height);
    m_down.Show(down);
    if (!m_page)
        return;
    m_page->SetPlace(Rect::At(-m_across.Position(), 0, kPage.width, std::min(height, kPage.height)));
    m_page->Send(kScrollMessage, m_down.Position());
}

bool CMainFrame::OnWheel(int steps)
{
    constexpr int kStep = 40;
    if (m_down.IsShown())
        m_down.Scroll(m_down.Position() + steps * kStep);
    return true;
}

void CMainFrame::OnPaint(Canvas& canvas)
{
    canvas.Fill(Inside(), Look::kGround);
    canvas.Fill({0, 0, Inside().right, kTitleHeight}, Look::kTitle);
}

void CMainFrame::OnClose()
{
    if (m_onClose)
        m_onClose();
}

void CMainFrame::OnDestroy()
{
    m_page = nullptr;
    SetScreenHook(nullptr);
    s_frame = nullptr;
}

Param CMainFrame::OnMessage(int message, Param a, Param b)
{
    if (message != kScrollMessage)
        return Window::OnMessage(message, a, b);
    Arrange();
    return 0;
}

void CMainFrame::Bar::SetRange(int all, int seen)
{
    m_all = all;
    m_seen = seen;
    m_position = std::clamp(m_position, 0, std::max(all - seen, 0));
    Invalidate();
}

Rect CMainFrame::Bar::Thumb() const
{
    const int from = m_position * Length() / m_all, to = (m_position + m_seen) * Length() / m_all;
    return (m_down ? Rect{0, from, Inside().right, to} : Rect{from, 0, to, Inside().bottom}).Shrunk(2);
}

void CMainFrame::Bar::OnPaint(Canvas& canvas)
{
    canvas.Fill(Inside(), 0xC0C0C0);
    canvas.Fill(Thumb(), 0x606060);
}

bool CMainFrame::Bar::OnPress(const Pointer& p)
{
    if (!Thumb().Has(p.at)) // brings its middle under the pointer
        Scroll(Along(p.at) * m_all / Length() - m_seen / 2);
    m_grabbedAt = Along(p.at);
    m_grabbedPosition = m_position;
    return true;
}

void CMainFrame::Bar::OnMove(const Pointer& p)
{
    if (!p.left || !HasCapture())
        return;
    Scroll(m_grabbedPosition + (Along(p.at) - m_grabbedAt) * m_all / Length());
}

void CMainFrame::Bar::Scroll(int position)
{
    m_position = position;
    SetRange(m_all, m_seen);
    Parent()->Send(kScrollMessage);
}
