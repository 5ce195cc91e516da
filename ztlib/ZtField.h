#pragma once

#include "platform/ui/Window.h"
#include "ztlib/ZtLook.h"

// Ground, border and insets around the text of an edit or a log. With a picture the field takes its size.
class CZtField : public Window
{
public:
    bool SetLook(const ZtLook& look); // false when its picture is missing
    void SetTextColor(Colour colour);

protected:
    virtual bool CreateText(Rect place) = 0;
    virtual void PlaceText(Rect place) = 0;
    virtual void ShowLook() = 0; // hands font and colours on to the text

    bool CreateField(int number, Window* parent, Rect place);
    Rect TextPlace() const;
    void OnPaint(Canvas& canvas) override;
    void OnSize(Size size) override;

    ZtLook m_look;

private:
    Picture m_picture;
};
