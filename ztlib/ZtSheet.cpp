#include "ztlib/ZtSheet.h"

template <class Control>
static std::unique_ptr<Control> Make(const ZtRow& row, std::string_view text)
{
    auto control = std::make_unique<Control>();
    if (row.look)
        control->SetLook(*row.look);
    control->SetText(text);
    return control;
}

bool ZtSheet::Create(Window& parent, std::span<const ZtRow> rows, const std::string& (*textOf)(std::string_view key))
{
    bool all = true;
    for (const ZtRow& row : rows) {
        std::string_view text = row.text;
        if (textOf && text.starts_with("TXT_"))
            text = textOf(text);
        std::unique_ptr<Window> made;
        bool created = false;
        switch (row.kind) {
        case ZtKind::Label:
        case ZtKind::ClickLabel: {
            auto label = Make<CZtStatic>(row, text);
            label->EnableClick(row.kind == ZtKind::ClickLabel);
            created = label->Create(row.number, &parent, row.place);
            made = std::move(label);
            break;
        }
        case ZtKind::Button: {
            auto button = Make<CZtButton>(row, text);
            created = button->Create(row.number, &parent, row.place.left, row.place.top);
            made = std::move(button);
            break;
        }
        case ZtKind::Check: {
            auto check = Make<CZtCheck>(row, text);
            created = check->Create(row.number, &parent, row.place.left, row.place.top, row.group);
            made = std::move(check);
            break;
        }
        case ZtKind::Edit: {
            auto edit = Make<CZtEdit>(row, text);
            created = edit->Create(row.number, &parent, row.place);
            made = std::move(edit);
            break;
        }
        }
        if (!created) {
            all = false;
            continue;
        }
        if (row.hidden)
            made->Show(false);
        m_byNumber.emplace(row.number, made.get());
        m_controls.push_back(std::move(made));
    }
    return all;
}

void ZtSheet::Destroy()
{
    m_byNumber.clear();
    m_controls.clear();
}

Window* ZtSheet::Any(int number) const
{
    const auto found = m_byNumber.find(number);
    return found == m_byNumber.end() ? nullptr : found->second;
}
