#include "ztlib/ZtGraph.h"

#include "ztlib/GraphVar.h"
#include "ztlib/ZtLook.h"

#include <utility>

namespace
{
constexpr int kRowsMessage = kUserMessage + 255;
}

CZtGraph::CZtGraph() : m_var(std::make_unique<CGraphVar>(*this)) {}

CZtGraph::~CZtGraph()
{
    DestroyWindow();
}

bool CZtGraph::Create(Window* parent, int notifyMessage, int maxSeries, int x, int y, int width, int height)
{
    if (!parent || maxSeries < 1 || !CreateWindow(WindowKind::Child, parent, Rect::At(x, y, width, height)))
        return false;
    m_var->notifyMessage = notifyMessage;
    m_var->maxSeries = maxSeries;
    InitControl();
    m_var->Redraw();
    return true;
}

bool CZtGraph::SetQueue(CZtPlotQueue* queue)
{
    if (!IsCreated() || !queue || !queue->IsCreated())
        return false;
    CGraphVar& v = *m_var;
    if (v.queue && v.queue != queue)
        v.queue->UnregisterNotify(this);
    v.queue = queue->RegisterNotify(this) >= 0 ? queue : nullptr;
    v.LoseTrace();
    v.series.clear();
    v.groups.clear();
    v.SetRows(0);
    v.Redraw();
    return v.queue;
}

void CZtGraph::OnQueueCleared()
{
    m_var->SetRows(0);
    m_var->Redraw();
}

void CZtGraph::OnQueueGone()
{
    m_var->queue = nullptr;
    m_var->Empty();
    m_var->Redraw();
}

void CZtGraph::OnDestroy()
{
    if (m_var->queue)
        m_var->queue->UnregisterNotify(this);
    GraphLook look = std::move(m_var->look);
    m_var = std::make_unique<CGraphVar>(*this);
    m_var->look = std::move(look);
}

void CZtGraph::OnSize(Size)
{
    m_var->Redraw();
}

void CZtGraph::Plot()
{
    if (IsCreated() && !std::exchange(m_var->rowsWait, true))
        Post(kRowsMessage);
}

void CZtGraph::Update()
{
    m_var->Redraw();
}

Param CZtGraph::OnMessage(int message, Param a, Param b)
{
    if (message != kRowsMessage)
        return Window::OnMessage(message, a, b);
    m_var->TakeRows();
    return 1;
}

void CZtGraph::OnPaint(Canvas& canvas)
{
    if (m_var->stale)
        m_var->Draw();
    canvas.Draw(m_var->picture, {});
    m_var->DrawOverlays(canvas);
}

// ---- Look

void CZtGraph::SetBorder(int width, Colour colour)
{
    if (Change(m_var->look.border, width) | Change(m_var->look.borderColour, colour))
        m_var->Redraw();
}

void CZtGraph::SetPlotBorder(int width, Colour colour)
{
    if (Change(m_var->look.plotBorder, width) | Change(m_var->look.plotBorderColour, colour))
        m_var->Redraw();
}

void CZtGraph::SetGrid(int xDivisions, int yDivisions, Colour colour)
{
    CGraphVar& v = *m_var;
    if (!Change(v.look.grid, colour) && xDivisions == v.x.divisions && yDivisions == v.y.divisions)
        return;
    v.SetDivisions(xDivisions, yDivisions);
    v.Redraw();
}

void CZtGraph::SetRuler(int tickLength, Colour colour)
{
    if (tickLength >= 0 && tickLength <= 16 &&
        (Change(m_var->look.tick, tickLength) | Change(m_var->look.tickColour, colour)))
        m_var->Redraw();
}

void CZtGraph::SetPadding(int left, int top, int right, int bottom)
{
    GraphLook& look = m_var->look;
    if (Change(look.left, left) | Change(look.top, top) | Change(look.right, right) | Change(look.bottom, bottom))
        m_var->Redraw();
}

void CZtGraph::SetBkColor(Colour colour)
{
    if (Change(m_var->look.ground, colour))
        m_var->Redraw();
}

void CZtGraph::SetPlotBkColor(Colour colour)
{
    if (Change(m_var->look.plotGround, colour))
        m_var->Redraw();
}

void CZtGraph::SetTraceLineColor(Colour colour)
{
    if (Change(m_var->look.trace, colour) && m_var->traceMode)
        m_var->InvalidateCross();
}

void CZtGraph::SetTextColor(Colour colour)
{
    if (Change(m_var->look.text, colour))
        m_var->Redraw();
}

bool CZtGraph::SetFont(const Font& font)
{
    if (font.points < 1)
        return false;
    if (Change(m_var->look.font, font) | Change(m_var->look.labelHeight, font.Pixels()))
        m_var->Redraw();
    return true;
}

bool CZtGraph::SetAxisNameFont(const Font& font)
{
    if (font.points < 1)
        return false;
    if (Change(m_var->look.nameFont, font) | Change(m_var->look.nameHeight, font.Pixels()))
        m_var->Redraw();
    return true;
}

void CZtGraph::SetXaxisName(std::string_view name)
{
    if (Change(m_var->look.xName, std::string(name)))
        m_var->Redraw();
}

void CZtGraph::SetXaxisNameColor(Colour colour)
{
    if (Change(m_var->look.xNameColour, colour))
        m_var->Redraw();
}

void CZtGraph::SetXLabelFormat(int format)
{
    if (Change(m_var->look.xFormat, format))
        m_var->Redraw();
}
