#pragma once

#include "platform/ui/Window.h"

// The text of an edit field, with caret, selection, clipboard and input methods of the desktop.
// It paints nothing around the text: ground and border belong to whoever holds it.
class TextBox : public Window
{
public:
    bool CreateTextBox(Window* parent, Rect place, int number);
    void SetText(std::string_view text);
    std::string GetText() const;
    void SetFont(const Font& font);
    void SetColours(Colour text, Colour ground);
    void SetAlign(unsigned align); // kAlignLeft, kAlignCentre, kAlignRight
    void SetLimit(int characters); // 0: none
    // With `sign` a "-" may stand before them.
    void SetDigitsOnly(bool only, bool sign = false);
    void SetReadOnly(bool readOnly);
    void SelectAll();
    bool TakesFocus() const override { return true; }
    // After each change by the engineer (not by SetText) the parent is sent kTextChanged with the number.
    static constexpr int kTextChanged = 5;
    // Enter pressed: sent to the parent.
    static constexpr int kTextEntered = 6;
};

// Lines that only grow at their end. Read-only, with selection and clipboard, without caret.
class LogBox : public Window
{
public:
    bool CreateLogBox(Window* parent, Rect place, int number);
    void SetFont(const Font& font);
    void SetColours(Colour text, Colour ground);
    // Above it whole old lines are dropped. Of a single longer text the last part is kept.
    void SetLimit(int characters);
    void Append(std::string_view text); // and scrolls there
    void Clear();
    std::string GetText() const;

    // Scroll state in lines.
    struct Scroll {
        int range = 0, page = 0, position = 0;
    };
    Scroll GetScroll() const;
    void ScrollTo(int line);
    static constexpr int kScrolled = 7; // sent to the parent with the number
};
