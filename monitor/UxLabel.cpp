#include "monitor/UxLabel.h"

#include "proto/Measure.h"
#include "res/Colours.h"

namespace
{
struct State {
    int weight = 0;            // 0: stays
    Colour ground = kNoColour; // kNoColour: stays; the normal state has the cell's own
    Colour text = kNoColour;   // kNoColour: the cell's own
};
constexpr State kStates[] = {
    {},
    {0, kNoColour, kBlack},
    {0, kNoColour, kWhite},
    {400, 0xE0FF8B, kBlack}, // forced
    {400, 0xFAED7D, kBlack}, // check point: watch
    {400, 0xFFA7A7, kBlack}, // check point: bad
    {700, 0xEAEDED, kWhite},
    {400, 0xACACAC, kBlack},
    {700, 0xFF0000, kWhite}, // alert
};
} // namespace

bool CUxLabel::Create(int number, Window* parent, Rect place, const ZtLook& look)
{
    m_tableGround = m_ownGround = look.ground;
    m_ownText = look.text;
    m_ownWeight = look.font.weight;
    return CZtStatic::Create(number, parent, place, look);
}

// At a broken enlargement the grounds of two cells would cover the line between them.
void CUxLabel::OnPaint(Canvas& canvas)
{
    const Colour ground = m_look.ground;
    if (ground == m_tableGround)
        m_look.ground = kNoColour;
    CZtStatic::OnPaint(canvas);
    m_look.ground = ground;
}

void CUxLabel::SetBkColor(Colour colour)
{
    m_ownGround = colour;
    CZtStatic::SetBkColor(colour);
}

void CUxLabel::SetState(int state)
{
    if (state == m_state || state < 0 || state >= int(std::size(kStates)))
        return;
    ZtLook look = m_look;
    if (m_state == kAlertState) {
        look.font.weight = m_ownWeight;
        look.ground = m_ownGround;
    }
    const State& to = kStates[state];
    if (to.weight)
        look.font.weight = to.weight;
    if (state == kNormalState)
        look.ground = m_ownGround;
    else if (to.ground != kNoColour)
        look.ground = to.ground;
    look.text = to.text == kNoColour ? m_ownText : to.text;
    m_state = state;
    if (look != m_look) {
        m_look = look;
        Invalidate();
    }
}

void CUxLabel::ShowItem(const ITEM_MSG& item, bool shaded)
{
    if (item.nColour == 0)
        SetState(item.nUnit);
    const bool dark = item.nFlag == Measure::kDarkRow || item.nFlag == Measure::kFaultRow;
    if (shaded && (dark || item.nFlag == Measure::kLightRow))
        SetBkColor(dark ? kShadedCell : Look::kLabel);
    SetText(item.GetText());
}
