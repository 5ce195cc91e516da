#pragma once

#include "ztlib/ZtButton.h"
#include "ztlib/ZtCheck.h"
#include "ztlib/ZtEdit.h"
#include "ztlib/ZtStatic.h"

#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

enum class ZtKind { Label, ClickLabel, Button, Check, Edit };

// One control of a window.
struct ZtRow {
    ZtKind kind = ZtKind::Label;
    int number = 0;
    Rect place; // buttons and check boxes only use its corner
    const ZtLook* look = nullptr;
    const char* text = "";
    int group = 0; // radio buttons of one group clear each other
    bool hidden = false;
};

// The controls of a window, made from a table and found by their number:
//
//     constexpr ZtRow kRows[] = {
//         {ZtKind::Label, 100, Rect::At(20, 40, 80, 18), &kNameCell, "TXT_MODE"},
//         {ZtKind::Label, 200, Rect::At(100, 40, 60, 18), &kValueCell},
//         {ZtKind::Button, 1, Rect::At(20, 70, 0, 0), &kButton, "TXT_SEND"},
//     };
//     m_sheet.Create(*this, kRows, GetText);   // in OnCreate
//     m_sheet.Label(200).SetText("12.5");
class ZtSheet
{
public:
    // `textOf` gives the words for texts that begin with "TXT_". False when one of them cannot be made; the others are.
    bool Create(Window& parent, std::span<const ZtRow> rows,
                const std::string& (*textOf)(std::string_view key) = nullptr);
    void Destroy();

    // A number that the table lacks gives a control without a window, on which everything is without effect.
    CZtStatic& Label(int number) { return Find<CZtStatic>(number); }
    CZtButton& Button(int number) { return Find<CZtButton>(number); }
    CZtCheck& Check(int number) { return Find<CZtCheck>(number); }
    CZtEdit& Edit(int number) { return Find<CZtEdit>(number); }
    Window* Any(int number) const; // null when there is none

private:
    template <class Control>
    Control& Find(int number)
    {
        static Control none;
        auto* control = dynamic_cast<Control*>(Any(number));
        return control ? *control : none;
    }

    std::vector<std::unique_ptr<Window>> m_controls;
    std::unordered_map<int, Window*> m_byNumber;
};
