#pragma once

#include "platform/ui/Window.h"
#include "ztlib/ZtLook.h"

// Ground, border and insets around the text of an edit or a log.
class CZtField : public Window
{
public:
    bool IsCreated() const { return Exists(); }
    bool SetLook(const ZtLook& look); // false when its picture is missing
    bool SetBkImage(int picture);     // the field takes its size
    void SetBkColor(Colour colour);
    void SetTextColor(Colour colour);
    void SetColor(Colour text, Colour ground);
    void SetBorder(int width, Colour colour);
    // Each at least 0 and no larger than the field leaves room for.
    void SetPadding(int left, int top, int right, int bottom);
    bool SetFont(const Font& font);                           // false, and the old one stays, below 1 point
    int GetWidth() const { return m_picture.Extent().width; } // of the picture
    int GetHeight() const { return m_picture.Extent().height; }

protected:
    // Runs right after the window has been made.
    virtual void InitControl() {}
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
