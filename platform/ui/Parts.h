#pragma once

#include "platform/ui/Window.h"

#include <span>
#include <string>

// The plain parts of dialogs with the desktop's frame. A dialog is a table of them.
enum class PartKind { Label, Button, Check, Radio, Edit, Number, Spin, List, DropList, Group, Table };

struct Part {
    int number = 0;
    PartKind kind = PartKind::Label;
    Rect place;
    const char* text = "";
    int group = 0;         // radios of one group clear each other
    int low = 0, high = 0; // range of a spin; its edit is the part before it. Limit of characters of an edit: high
};

// Holds the parts of a dialog and answers for them by number. Presses on buttons, checks and radios, and new
// choices in lists, are sent to the dialog as kCommandMessage after the state has changed.
class PartSheet
{
public:
    PartSheet();
    ~PartSheet();
    bool Create(Window& dialog, std::span<const Part> parts);
    void Destroy();

    std::string Text(int number) const;
    void SetText(int number, std::string_view text);
    int Value(int number) const; // check and radio: 0 or 1, edit and spin: its number, lists: the choice or -1
    void SetValue(int number, int value);
    void Enable(int number, bool enabled);
    void Show(int number, bool shown);
    void Focus(int number);
    void SetColour(int number, Colour text, Colour ground); // kNoColour: the usual one
    void SetPicture(int number, const Picture& picture);    // an empty one removes it

    void ClearItems(int number);
    void AddItem(int number, std::string_view text, Param data = 0);
    Param ItemData(int number, int item) const;

    void SetTable(int number, std::span<const char* const> headings, int rows);
    void SetCell(int number, int row, int column, std::string_view text); // outside the table: nothing

private:
    struct State;
    std::unique_ptr<State> m_state;
};
