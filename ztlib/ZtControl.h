#pragma once

#include "platform/ui/Window.h"
#include "ztlib/ZtLook.h"
#include "ztlib/ZtStrip.h"

// What all painted controls share: a picture with faces, a caption and the look of both.
// Everything can be set before and after the window is created; what changes nothing repaints nothing.
// Disabled, a control whose picture has no face for that pales as a whole.
class CZtControl : public Window
{
public:
    bool IsCreated() const { return Exists(); }
    int GetWidth() const { return m_size.width; } // of a face; of a check box with its caption
    int GetHeight() const { return m_size.height; }

    void SetText(std::string_view text);
    const std::string& GetText() const { return m_text; }

    bool SetLook(const ZtLook& look); // all of the following at once; false when its picture is missing
    // Picture 0 or an empty one: none. False when it is missing or has another number of faces than the control
    // can show.
    bool SetImageList(int picture, int faces);
    bool SetImageList(const Picture& picture, int faces);
    void SetDisableHoverOrder(bool disabledThird);
    bool SetFont(const Font& font);             // false, and the old one stays, below 1 point
    void SetTextColor(int face, Colour colour); // 0 normal, 1 pressed or checked, 2 hover, 3 disabled
    void SetTextColorAll(Colour colour);
    void SetPadding(int left, int top, int right, int bottom);
    void SetPadding(int all) { SetPadding(all, all, all, all); }
    void SetAlign(unsigned align);

protected:
    // Runs at the beginning of Create: the place where a class gives itself its look.
    virtual void InitControl() {}
    // The size follows the picture; controls with a caption beside it add that.
    virtual Size BestfitSize() const { return m_strip.Face(); }
    virtual bool TakesFaces(int faces) const { return faces >= 2 && faces <= 4; }

    // For controls that are as large as their picture: false without one, and when it exists already.
    bool CreateControl(int number, Window* parent, Point place);
    void Fit();
    // The face for hover (2) or disabled (3), or `otherwise` when the picture lacks it.
    int FaceFor(int state, int otherwise) const;
    // Faces by their meaning, whatever their order in the picture.
    void DrawFace(Canvas& canvas, int face, Rect caption, int colourOf) const;
    void DrawCaption(Canvas& canvas, Rect place, int colourOf) const;
    unsigned CaptionAlign() const { return m_look.align & kAlignLines ? m_look.align : m_look.align | kAlignOneLine; }

    ZtLook m_look;
    ZtStrip m_strip;
    std::string m_text;
    Size m_size;
};
