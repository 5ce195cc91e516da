#include "platform/ui/TextBox.h"

#include "platform/ui/Native.h"

#include <QLineEdit>
#include <QMouseEvent>
#include <QPlainTextEdit>
#include <QRegularExpressionValidator>
#include <QScrollBar>
#include <QTextBlock>
#include <QTextDocument>

#include <algorithm>

namespace
{
// A double-click marks a whole value, also 45.5, and it stays marked when the hand slides a little with it.
class Field : public QLineEdit
{
public:
    using QLineEdit::QLineEdit;

protected:
    void mousePressEvent(QMouseEvent* event) override
    {
        QLineEdit::mousePressEvent(event);
        m_marked = hasSelectedText(); // by a third click
    }
    void mouseDoubleClickEvent(QMouseEvent* event) override
    {
        QLineEdit::mouseDoubleClickEvent(event); // it waits for a third click
        m_marked = true;
        if (!text().trimmed().contains(u' ')) // of several words it marks one
            selectAll();
    }
    void mouseMoveEvent(QMouseEvent* event) override
    {
        if (!m_marked)
            QLineEdit::mouseMoveEvent(event);
    }

private:
    bool m_marked = false;
};

QLineEdit* EditOf(const TextBox& box)
{
    return static_cast<QLineEdit*>(box.GetNative()->inner);
}
QPlainTextEdit* LogOf(const LogBox& box)
{
    return static_cast<QPlainTextEdit*>(box.GetNative()->inner);
}

void SetInnerColours(QWidget& inner, Colour text, Colour ground)
{
    QPalette palette = inner.palette();
    for (const auto group : {QPalette::Active, QPalette::Inactive, QPalette::Disabled}) {
        palette.setColor(group, QPalette::Text, QColor::fromRgb(text == kNoColour ? kBlack : text));
        palette.setColor(group, QPalette::Base, ground == kNoColour ? QColor(0, 0, 0, 0) : QColor::fromRgb(ground));
    }
    inner.setPalette(palette);
}
} // namespace

bool TextBox::CreateTextBox(Window* parent, Rect place, int number)
{
    if (!CreateWindow(WindowKind::Child, parent, place, number))
        return false;
    auto* const edit = new Field(WidgetOf(*this));
    edit->setFrame(false);
    edit->setFont(QtFont({}));
    SetInner(*this, edit);
    SetInnerColours(*edit, kBlack, kWhite);
    auto tell = [this](int message) {
        if (Parent())
            Parent()->Send(message, Number());
    };
    QObject::connect(edit, &QLineEdit::textEdited, edit, [tell] { tell(kTextChanged); });
    QObject::connect(edit, &QLineEdit::returnPressed, edit, [tell] { tell(kTextEntered); });
    return true;
}

void TextBox::SetText(std::string_view text)
{
    auto* const edit = EditOf(*this);
    if (!edit || FromQt(edit->text()) == text)
        return;
    // He may be at work in it, also while he looks at another window, or with the mouse still down: the caret and what
    // he has marked keep their places, counted from the end, as digits are.
    const bool atWork = edit->isVisible() && edit->window()->focusWidget() == edit;
    const int size = int(edit->text().size()), marked = int(edit->selectedText().size());
    const int caret = edit->cursorPosition(), anchor = caret + (caret == edit->selectionStart() ? marked : -marked);
    edit->setText(ToQt(text));
    const int longer = int(edit->text().size()) - size;
    const auto now = [longer](int place) { return place ? std::max(place + longer, 0) : 0; };
    if (!atWork)
        edit->home(false); // a long text shows its beginning
    else if (size == 0)
        edit->selectAll();
    else
        edit->setSelection(now(anchor), now(caret) - now(anchor));
}

std::string TextBox::GetText() const
{
    const auto* const edit = EditOf(*this);
    return edit ? FromQt(edit->text()) : std::string();
}

void TextBox::SetFont(const Font& font)
{
    if (auto* const edit = EditOf(*this))
        edit->setFont(QtFont(font));
}

void TextBox::SetColours(Colour text, Colour ground)
{
    if (auto* const edit = EditOf(*this))
        SetInnerColours(*edit, text, ground);
}

void TextBox::SetAlign(unsigned align)
{
    if (auto* const edit = EditOf(*this))
        edit->setAlignment(Qt::AlignVCenter | (align & kAlignCentre  ? Qt::AlignHCenter
                                               : align & kAlignRight ? Qt::AlignRight
                                                                     : Qt::AlignLeft));
}

void TextBox::SetLimit(int characters)
{
    if (auto* const edit = EditOf(*this))
        edit->setMaxLength(characters > 0 ? characters : 32767);
}

void TextBox::SetDigitsOnly(bool only, bool sign)
{
    auto* const edit = EditOf(*this);
    if (!edit)
        return;
    static const QRegularExpression digits("[0-9]*"), signedDigits("-?[0-9]*");
    edit->setValidator(only ? new QRegularExpressionValidator(sign ? signedDigits : digits, edit) : nullptr);
}

void TextBox::SetReadOnly(bool readOnly)
{
    if (auto* const edit = EditOf(*this))
        edit->setReadOnly(readOnly);
}

void TextBox::SelectAll()
{
    if (auto* const edit = EditOf(*this))
        edit->selectAll();
}

// ---- Log

namespace
{
class LogView : public QPlainTextEdit
{
public:
    using QPlainTextEdit::QPlainTextEdit;
    int limit = 65'536;

    void AddAtEnd(QString text)
    {
        // Whole old lines go first; of a single longer text the last part stays.
        const auto length = document()->characterCount() - 1;
        if (const qsizetype over = length + text.size() - limit; over > 0) {
            QTextCursor cursor(document());
            const QTextBlock keep = over < length ? document()->findBlock(int(over) - 1).next() : QTextBlock();
            if (keep.isValid()) {
                cursor.setPosition(keep.position(), QTextCursor::KeepAnchor);
            } else {
                cursor.movePosition(QTextCursor::End, QTextCursor::KeepAnchor);
                text = text.right(limit);
            }
            cursor.removeSelectedText();
        }
        QTextCursor cursor(document());
        cursor.movePosition(QTextCursor::End);
        cursor.insertText(text);
        verticalScrollBar()->setValue(verticalScrollBar()->maximum());
    }
};
} // namespace

bool LogBox::CreateLogBox(Window* parent, Rect place, int number)
{
    if (!CreateWindow(WindowKind::Child, parent, place, number))
        return false;
    auto* const log = new LogView(WidgetOf(*this));
    log->setReadOnly(true);
    log->setCursorWidth(0);
    log->setUndoRedoEnabled(false);
    log->setFrameShape(QFrame::NoFrame);
    log->setWordWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    // Whoever holds the box paints the scroll bars.
    log->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    log->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    log->setFont(QtFont({}));
    log->document()->setDocumentMargin(2);
    SetInner(*this, log);
    SetInnerColours(*log, kBlack, kWhite);
    auto tell = [this] {
        if (Parent())
            Parent()->Send(kScrolled, Number());
    };
    QObject::connect(log->verticalScrollBar(), &QScrollBar::valueChanged, log, tell);
    QObject::connect(log->verticalScrollBar(), &QScrollBar::rangeChanged, log, tell);
    return true;
}

void LogBox::SetFont(const Font& font)
{
    if (auto* const log = LogOf(*this))
        log->setFont(QtFont(font));
}

void LogBox::SetColours(Colour text, Colour ground)
{
    if (auto* const log = LogOf(*this))
        SetInnerColours(*log, text, ground);
}

void LogBox::SetLimit(int characters)
{
    if (auto* const log = LogOf(*this))
        static_cast<LogView*>(log)->limit = std::max(characters, 1);
}

void LogBox::Append(std::string_view text)
{
    if (auto* const log = LogOf(*this); log && !text.empty())
        static_cast<LogView*>(log)->AddAtEnd(ToQt(text).remove(u'\r'));
}

void LogBox::Clear()
{
    if (auto* const log = LogOf(*this))
        log->clear();
}

std::string LogBox::GetText() const
{
    const auto* const log = LogOf(*this);
    return log ? FromQt(log->toPlainText()) : std::string();
}

LogBox::Scroll LogBox::GetScroll() const
{
    const auto* const log = LogOf(*this);
    if (!log)
        return {};
    const QScrollBar& bar = *log->verticalScrollBar();
    return {bar.maximum() + bar.pageStep(), bar.pageStep(), bar.value()};
}

void LogBox::ScrollTo(int line)
{
    if (auto* const log = LogOf(*this))
        log->verticalScrollBar()->setValue(line);
}
