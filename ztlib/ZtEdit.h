#pragma once

#include "platform/ui/TextBox.h"
#include "ztlib/ZtField.h"

// One line of text to write in. Each change by the engineer is sent to the parent as TextBox::kTextChanged, Enter as
// TextBox::kTextEntered, both with the number of the field.
class CZtEdit : public CZtField
{
public:
    CZtEdit() { m_look.align = kAlignLeft; }
    // An empty place takes the size of the picture.
    bool Create(int number, Window* parent, Rect place);
    bool Create(int number, Window* parent, Rect place, const ZtLook& look);

    void SetText(std::string_view text);
    std::string GetText() const;
    void LimitText(int characters); // 0: none
    void SetDigitsOnly(bool only, bool sign = false);
    void SetReadOnly(bool readOnly);
    void SetFocus(); // with all of the text selected

protected:
    bool CreateText(Rect place) override;
    void PlaceText(Rect place) override;
    void ShowLook() override;
    void OnEnable(bool) override { ShowLook(); }
    Param OnMessage(int message, Param a, Param b) override;

private:
    TextBox m_box;
    std::string m_text; // while there is no window
    int m_limit = 0;
    bool m_digitsOnly = false, m_sign = false;
    bool m_readOnly = false;
};
