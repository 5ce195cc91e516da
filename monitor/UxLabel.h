#pragma once

#include "ztlib/ZtStatic.h"

class ITEM_MSG;

// A cell of a table: a text, whose colours follow the state of the value, or one frame of a picture.
class CUxLabel : public CZtStatic
{
public:
    // Its own look: what it returns to from the alert state.
    bool Create(int number, Window* parent, Rect place, const ZtLook& look);
    void SetBkColor(Colour colour);

    // 0 to 8, as ItemColour names them; others change nothing. States 3 to 7 leave their ground and weight to 1 and 2,
    // which only set the colour of the text.
    void SetState(int state);
    int GetState() const { return m_state; }
    // Its text and state; a label also brings the shade of its row.
    void ShowItem(const ITEM_MSG& item, bool shaded = true);

protected:
    void OnPaint(Canvas& canvas) override;

private:
    Colour m_tableGround = kNoColour; // what the picture of its table has at this place
    int m_state = kNormalState;
    Colour m_ownGround = kWhite, m_ownText = kBlack;
    int m_ownWeight = 400;

    static constexpr int kNormalState = 0, kAlertState = 8;
};

// Of the tables. Some rows of labels are shaded.
constexpr Font kCellFont{Face::Sans, 8, 500};
constexpr Colour kShadedCell = 0xCDCDCD;
