#include "platform/ui/Parts.h"

#include "platform/core/Text.h"
#include "platform/ui/Native.h"

#include <QCheckBox>
#include <QComboBox>
#include <QGroupBox>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPointer>
#include <QPushButton>
#include <QRadioButton>
#include <QRegularExpressionValidator>
#include <QTableWidget>
#include <QToolButton>

#include <map>

namespace
{
// Our texts have no keys marked by "&".
QString Caption(std::string_view text)
{
    return ToQt(text).replace("&", "&&");
}

class PressButton : public QPushButton
{
public:
    using QPushButton::QPushButton;

protected:
    void keyPressEvent(QKeyEvent* e) override
    {
        if (e->key() == Qt::Key_Return || e->key() == Qt::Key_Enter)
            click();
        else
            QPushButton::keyPressEvent(e);
    }
};

struct Item {
    Part part;
    QPointer<QWidget> widget;
    QPointer<QLineEdit> edit; // of a spin: that of the part before it

    template <class T>
    T* As() const
    {
        return dynamic_cast<T*>(widget.data());
    }
};

int Clamped(const Part& part, int value)
{
    return part.high > part.low ? std::clamp(value, part.low, part.high) : value;
}
} // namespace

struct PartSheet::State {
    Window* dialog = nullptr;
    std::map<int, Item> items;

    const Item* Find(int number) const
    {
        const auto found = items.find(number);
        return found == items.end() || !found->second.widget ? nullptr : &found->second;
    }
    template <class T>
    T* Find(int number) const
    {
        const Item* const item = Find(number);
        return item ? item->As<T>() : nullptr;
    }

    QWidget* Make(const Part& part, QWidget* holder, QLineEdit* before);
    QWidget* MakeSpin(const Part& part, QWidget* holder, QLineEdit* edit);
    // The dialog may go in this call: nothing of the sheet is touched afterwards.
    auto Tell(int number) const
    {
        return [to = dialog, ref = dialog->Ref(), number] {
            if (ref)
                to->Send(kCommandMessage, number);
        };
    }
};

QWidget* PartSheet::State::MakeSpin(const Part& part, QWidget* holder, QLineEdit* edit)
{
    auto* const spin = new QWidget(holder);
    const int half = part.place.Height() / 2;
    for (const int step : {1, -1}) {
        auto* const button = new QToolButton(spin);
        button->setArrowType(step > 0 ? Qt::UpArrow : Qt::DownArrow);
        button->setGeometry(0, step > 0 ? 0 : half, part.place.Width(), half);
        button->setAutoRepeat(true);
        button->setFocusPolicy(Qt::NoFocus);
        QObject::connect(button, &QToolButton::clicked, button, [part, step, target = QPointer(edit)] {
            if (target)
                target->setText(QString::number(Clamped(part, ParseInt(FromQt(target->text())) + step)));
        });
    }
    return spin;
}

QWidget* PartSheet::State::Make(const Part& part, QWidget* holder, QLineEdit* before)
{
    const int number = part.number;
    switch (part.kind) {
    case PartKind::Label: {
        auto* const label = new QLabel(ToQt(part.text), holder);
        label->setTextFormat(Qt::PlainText);
        label->setAttribute(Qt::WA_TransparentForMouseEvents);
        return label;
    }
    case PartKind::Button: {
        auto* const button = new PressButton(Caption(part.text), holder);
        QObject::connect(button, &QPushButton::clicked, button, Tell(number));
        return button;
    }
    case PartKind::Check: {
        auto* const check = new QCheckBox(Caption(part.text), holder);
        QObject::connect(check, &QCheckBox::clicked, check, Tell(number));
        return check;
    }
    case PartKind::Radio: {
        auto* const radio = new QRadioButton(Caption(part.text), holder);
        radio->setAutoExclusive(false); // groups are ours, not the holder's
        QObject::connect(radio, &QRadioButton::clicked, radio, [this, radio, group = part.group, tell = Tell(number)] {
            radio->setChecked(true);
            for (const auto& [other, item] : items) {
                if (item.part.kind == PartKind::Radio && item.part.group == group && item.widget != radio &&
                    item.widget)
                    item.As<QRadioButton>()->setChecked(false);
            }
            tell();
        });
        return radio;
    }
    case PartKind::Edit:
    case PartKind::Number: {
        auto* const edit = new QLineEdit(ToQt(part.text), holder);
        if (part.high > 0)
            edit->setMaxLength(part.high);
        if (part.kind == PartKind::Number)
            edit->setValidator(new QRegularExpressionValidator(QRegularExpression("-?[0-9]*"), edit));
        return edit;
    }
    case PartKind::Spin:
        return MakeSpin(part, holder, before);
    case PartKind::List: {
        auto* const list = new QListWidget(holder);
        QObject::connect(list, &QListWidget::currentRowChanged, list, Tell(number));
        return list;
    }
    case PartKind::DropList: {
        auto* const list = new QComboBox(holder);
        QObject::connect(list, &QComboBox::activated, list, Tell(number));
        return list;
    }
    case PartKind::Group: {
        auto* const group = new QGroupBox(Caption(part.text), holder);
        group->setAttribute(Qt::WA_TransparentForMouseEvents);
        return group;
    }
    case PartKind::Table: {
        auto* const table = new QTableWidget(holder);
        table->setEditTriggers(QAbstractItemView::NoEditTriggers);
        table->verticalHeader()->hide();
        return table;
    }
    }
    return nullptr;
}

PartSheet::PartSheet() : m_state(std::make_unique<State>()) {}
PartSheet::~PartSheet()
{
    Destroy();
}

bool PartSheet::Create(Window& dialog, std::span<const Part> parts)
{
    if (!dialog.Exists())
        return false;
    Destroy();
    m_state->dialog = &dialog;
    LetToolkitIn(dialog);
    QLineEdit* before = nullptr;
    for (const Part& part : parts) {
        QWidget* const widget = m_state->Make(part, WidgetOf(dialog), before);
        widget->setGeometry(part.place.left, part.place.top, part.place.Width(), part.place.Height());
        if (part.kind == PartKind::Group)
            widget->lower(); // a frame around others
        widget->show();
        m_state->items[part.number] = {part, widget, part.kind == PartKind::Spin ? before : nullptr};
        before = dynamic_cast<QLineEdit*>(widget);
    }
    return true;
}

void PartSheet::Destroy()
{
    // One of them may be telling of its press right now.
    for (const auto& [number, item] : std::exchange(m_state->items, {})) {
        if (item.widget) {
            item.widget->disconnect();
            item.widget->hide();
            item.widget->deleteLater();
        }
    }
}

std::string PartSheet::Text(int number) const
{
    const Item* const item = m_state->Find(number);
    if (!item)
        return {};
    if (const auto* const edit = item->As<QLineEdit>())
        return FromQt(edit->text());
    if (const auto* const label = item->As<QLabel>())
        return FromQt(label->text());
    if (const auto* const button = item->As<QAbstractButton>())
        return FromQt(button->text().replace("&&", "&"));
    if (const auto* const group = item->As<QGroupBox>())
        return FromQt(group->title().replace("&&", "&"));
    if (const auto* const list = item->As<QComboBox>())
        return FromQt(list->currentText());
    if (const auto* const list = item->As<QListWidget>())
        return list->currentItem() ? FromQt(list->currentItem()->text()) : std::string();
    return {};
}

void PartSheet::SetText(int number, std::string_view text)
{
    const Item* const item = m_state->Find(number);
    if (!item)
        return;
    if (auto* const edit = item->As<QLineEdit>())
        edit->setText(ToQt(text));
    else if (auto* const label = item->As<QLabel>())
        label->setText(ToQt(text));
    else if (auto* const button = item->As<QAbstractButton>())
        button->setText(Caption(text));
    else if (auto* const group = item->As<QGroupBox>())
        group->setTitle(Caption(text));
}

int PartSheet::Value(int number) const
{
    const Item* const item = m_state->Find(number);
    if (!item)
        return 0;
    if (item->part.kind == PartKind::Spin)
        return item->edit ? Clamped(item->part, ParseInt(FromQt(item->edit->text()))) : 0;
    if (const auto* const edit = item->As<QLineEdit>())
        return ParseInt(FromQt(edit->text()));
    if (const auto* const button = item->As<QAbstractButton>())
        return button->isChecked();
    if (const auto* const list = item->As<QComboBox>())
        return list->currentIndex();
    if (const auto* const list = item->As<QListWidget>())
        return list->currentRow();
    return 0;
}

void PartSheet::SetValue(int number, int value)
{
    const Item* const item = m_state->Find(number);
    if (!item)
        return;
    const QSignalBlocker quiet(item->widget); // only the engineer's choices are told
    if (item->part.kind == PartKind::Spin) {
        if (item->edit)
            item->edit->setText(QString::number(Clamped(item->part, value)));
    } else if (auto* const edit = item->As<QLineEdit>()) {
        edit->setText(QString::number(value));
    } else if (auto* const button = item->As<QAbstractButton>()) {
        button->setChecked(value != 0);
    } else if (auto* const list = item->As<QComboBox>()) {
        list->setCurrentIndex(value < list->count() ? value : -1);
    } else if (auto* const rows = item->As<QListWidget>()) {
        rows->setCurrentRow(value < rows->count() ? value : -1);
    }
}

void PartSheet::Enable(int number, bool enabled)
{
    if (const Item* const item = m_state->Find(number))
        item->widget->setEnabled(enabled);
}

void PartSheet::Show(int number, bool shown)
{
    if (const Item* const item = m_state->Find(number))
        item->widget->setVisible(shown);
}

void PartSheet::Focus(int number)
{
    if (const Item* const item = m_state->Find(number))
        item->widget->setFocus();
}

void PartSheet::SetColour(int number, Colour text, Colour ground)
{
    const Item* const item = m_state->Find(number);
    if (!item)
        return;
    QPalette palette;
    if (text != kNoColour) {
        for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
            palette.setColor(role, QColor::fromRgb(text));
    }
    if (ground != kNoColour) {
        for (const auto role : {QPalette::Window, QPalette::Base, QPalette::Button})
            palette.setColor(role, QColor::fromRgb(ground));
    }
    item->widget->setPalette(palette);
    if (item->part.kind == PartKind::Label)
        item->widget->setAutoFillBackground(ground != kNoColour);
}

void PartSheet::SetPicture(int number, const Picture& picture)
{
    const Item* const item = m_state->Find(number);
    if (!item)
        return;
    const QPixmap pixmap = QPixmap::fromImage(PictureAccess::Image(picture));
    if (auto* const label = item->As<QLabel>()) {
        label->setPixmap(pixmap);
    } else if (auto* const button = item->As<QAbstractButton>()) {
        button->setIcon(QIcon(pixmap));
        button->setIconSize({picture.Extent().width, picture.Extent().height});
    }
}

void PartSheet::ClearItems(int number)
{
    if (auto* const list = m_state->Find<QComboBox>(number)) {
        list->clear();
    } else if (auto* const rows = m_state->Find<QListWidget>(number)) {
        const QSignalBlocker quiet(rows);
        rows->clear();
    }
}

void PartSheet::AddItem(int number, std::string_view text, Param data)
{
    if (auto* const list = m_state->Find<QComboBox>(number)) {
        const int chosen = list->currentIndex(); // the first item would be chosen by itself
        list->addItem(ToQt(text), qlonglong(data));
        list->setCurrentIndex(chosen);
    } else if (auto* const rows = m_state->Find<QListWidget>(number)) {
        auto* const item = new QListWidgetItem(ToQt(text), rows);
        item->setData(Qt::UserRole, qlonglong(data));
    }
}

Param PartSheet::ItemData(int number, int item) const
{
    if (const auto* const list = m_state->Find<QComboBox>(number))
        return list->itemData(item).toLongLong();
    if (const auto* const rows = m_state->Find<QListWidget>(number); rows && rows->item(item))
        return rows->item(item)->data(Qt::UserRole).toLongLong();
    return 0;
}

void PartSheet::SetTable(int number, std::span<const char* const> headings, int rows)
{
    auto* const table = m_state->Find<QTableWidget>(number);
    if (!table)
        return;
    QStringList names;
    for (const char* const heading : headings)
        names << heading;
    table->setColumnCount(int(names.size()));
    table->setRowCount(rows);
    table->setHorizontalHeaderLabels(names);
    table->horizontalHeader()->setSectionResizeMode(QHeaderView::Stretch);
    table->verticalHeader()->setDefaultSectionSize(20);
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < names.size(); ++column) {
            auto* const cell = new QTableWidgetItem;
            cell->setTextAlignment(Qt::AlignCenter);
            table->setItem(row, column, cell);
        }
    }
}

void PartSheet::SetCell(int number, int row, int column, std::string_view text)
{
    const auto* const table = m_state->Find<QTableWidget>(number);
    if (QTableWidgetItem* const cell = table ? table->item(row, column) : nullptr)
        cell->setText(ToQt(text));
}
