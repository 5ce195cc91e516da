#include "platform/ui/Dialogs.h"

#include "platform/core/File.h"
#include "platform/core/Text.h"
#include "platform/ui/Native.h"

#include <QApplication>
#include <QEventLoop>
#include <QFileDialog>
#include <QFileInfo>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPointer>
#include <QPushButton>
#include <QWidget>
#include <QWindow>

#include <deque>
#include <utility>
#include <vector>

namespace
{
DialogScript s_script;

struct Question {
    std::string text, caption;
    bool yesNo = false;
    bool onlyWaits = false; // for its turn, and shows nothing
    bool done = false, answer = false;
    QEventLoop* waits = nullptr; // a caller
};

// Breaks a text into lines of at most `width` pixels, between words where it can.
std::string Wrap(std::string_view text, const Font& font, int width)
{
    std::string wrapped;
    for (std::string_view line : Split(text, '\n')) {
        while (MeasureText(line, font).width > width) {
            std::size_t fits = 0;
            for (std::size_t n = 1; n < CountChars(line); ++n) {
                const std::string_view part = FirstChars(line, n);
                if (MeasureText(part, font).width > width)
                    break;
                fits = part.size();
            }
            fits = std::max(fits, FirstChars(line, 1).size());
            const std::size_t space = line.substr(0, fits + 1).rfind(' ');
            const std::size_t end = space == std::string_view::npos || space == 0 ? fits : space;
            wrapped.append(line.substr(0, end)) += '\n';
            line.remove_prefix(end);
            if (line.starts_with(' '))
                line.remove_prefix(1);
        }
        wrapped.append(line) += '\n';
    }
    wrapped.pop_back();
    return wrapped;
}

// Enter presses it too.
class BoxButton : public QPushButton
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

// The one box that can be on the screen, and those that wait for their turn.
class BoxWindow : public Window
{
public:
    void Add(std::shared_ptr<Question> question)
    {
        m_waiting.push_back(std::move(question));
        Post(kOpenMessage);
    }

    void OpenNext()
    {
        if (m_open || m_waiting.empty())
            return;
        const std::shared_ptr<Question> next = m_waiting.front();
        m_waiting.pop_front();
        if (next->onlyWaits || (next->yesNo ? bool(s_script.yesNo) : bool(s_script.message))) {
            if (next->yesNo)
                next->answer = s_script.yesNo(next->text);
            else if (!next->onlyWaits)
                s_script.message(next->text, next->caption);
            Finish(next);
            Post(kOpenMessage);
            return;
        }
        Open(next);
    }

protected:
    void OnPaint(Canvas& canvas) override
    {
        canvas.Fill(Inside(), kWhite);
        canvas.Fill({0, Inside().bottom - kFoot, Inside().right, Inside().bottom}, kFaceColour);
        canvas.Text({kEdge, kEdge, Inside().right, Inside().bottom - kFoot}, m_text, kFont, kBlack, kAlignLines);
    }
    void OnClose() override { Answer(false); }
    void OnDestroy() override
    {
        // One of them may be telling of its press right now.
        for (const QPointer<BoxButton>& button : std::exchange(m_buttons, {})) {
            if (button) {
                button->disconnect();
                button->hide();
                button->deleteLater();
            }
        }
        // Also when the program ends while the box is open.
        if (const auto open = std::exchange(m_open, nullptr))
            Finish(open);
    }
    bool OnKey(Key key, bool, bool) override
    {
        if (key == Key::Escape || (key == Key::Enter && m_open && !m_open->yesNo))
            Answer(false);
        return true;
    }
    Param OnMessage(int message, Param a, Param b) override
    {
        if (message == kOpenMessage)
            OpenNext();
        else if (message == kCommandMessage)
            Answer(a != 0);
        else
            return Window::OnMessage(message, a, b);
        return 0;
    }

private:
    static constexpr int kOpenMessage = kUserMessage;
    static constexpr int kEdge = 20, kFoot = 48, kButtonWidth = 84, kButtonHeight = 26, kWidest = 520;
    static constexpr Font kFont = {Face::Sans, 10};

    void Open(const std::shared_ptr<Question>& question)
    {
        const QWidget* const active = QApplication::activeWindow();
        m_open = question;
        m_text = Wrap(question->text, kFont, kWidest);
        const Size text = MeasureText(m_text, kFont);
        const int width = std::max(text.width, 2 * kButtonWidth + 20) + 2 * kEdge;
        const int height = text.height + 2 * kEdge + kFoot;
        CreateWindow(WindowKind::Dialog, nullptr, Rect::At(0, 0, width, height), 0, false);
        SetTitle(question->caption.empty() ? "VARO" : question->caption);
        const int y = height - (kFoot + kButtonHeight) / 2, right = width - kEdge;
        const Rect last = Rect::At(right - kButtonWidth, y, kButtonWidth, kButtonHeight);
        LetToolkitIn(*this);
        if (question->yesNo)
            AddButton("Yes", last.Moved(-kButtonWidth - 10, 0), true);
        AddButton(question->yesNo ? "No" : "OK", last, false).setFocus();
        // In front of the window that is used now, without belonging to it: that one may go before the answer.
        QWidget* const widget = WidgetOf(*this);
        widget->setWindowModality(Qt::ApplicationModal);
        widget->winId();
        if (active && active->windowHandle()) {
            widget->windowHandle()->setTransientParent(active->windowHandle());
            const QRect on = active->geometry();
            Move({std::max(on.x() + (on.width() - width) / 2, 0), std::max(on.y() + (on.height() - height) / 2, 0)});
        }
        LosePointer();
        Show();
        ToFront();
    }

    BoxButton& AddButton(const char* text, Rect place, bool yes)
    {
        auto* const button = new BoxButton(text, WidgetOf(*this));
        QObject::connect(button, &QPushButton::clicked, button, [this, yes] { Send(kCommandMessage, yes); });
        button->setGeometry(place.left, place.top, place.Width(), place.Height());
        button->show();
        m_buttons.emplace_back(button);
        return *button;
    }

    void Answer(bool yes)
    {
        if (m_open)
            m_open->answer = yes;
        DestroyWindow();
        Post(kOpenMessage); // now: what was posted before has gone with the window
    }

    void Finish(const std::shared_ptr<Question>& question)
    {
        question->done = true;
        if (question->waits)
            question->waits->exit();
    }

    std::deque<std::shared_ptr<Question>> m_waiting;
    std::shared_ptr<Question> m_open;
    std::string m_text;
    std::vector<QPointer<BoxButton>> m_buttons;
};

BoxWindow& Box()
{
    static BoxWindow& box = *new BoxWindow; // texts may come to the very end of the program
    return box;
}

bool Ask(Question asked)
{
    const auto question = std::make_shared<Question>(std::move(asked));
    Box().Add(question);
    Box().OpenNext();
    while (!question->done) {
        QEventLoop loop;
        question->waits = &loop;
        WakePump();
        if (loop.exec() < 0) // the program ends
            break;
    }
    question->waits = nullptr;
    return question->answer;
}

// "Data (*.CSV)" and "*.CSV" as the file dialogs want it, which tell capital letters from small ones.
QString FilterOf(const FileQuestion& question)
{
    const std::string_view name = std::string_view(question.filterName).substr(0, question.filterName.rfind('('));
    std::string patterns = question.pattern;
    if (const std::string small = ToLower(question.pattern); small != patterns)
        patterns += " " + small;
    return ToQt(std::string(Trim(name)) + " (" + patterns + ")");
}

// The toolkit takes quotation marks for the ends of several names, and would save 'Hall "North" 2' as 'North'.
class FileDialog : public QFileDialog
{
public:
    using QFileDialog::QFileDialog;

    std::string Path() const { return FromQt(m_quoted.isEmpty() ? selectedFiles().value(0) : m_quoted); }

protected:
    void accept() override
    {
        m_quoted.clear();
        const auto* const field = findChild<QLineEdit*>(); // the desktop's own dialog has none
        const QString name = field ? field->text() : QString();
        const QFileInfo typed(directory(), name);
        const bool save = acceptMode() == AcceptSave;
        if (!name.contains('"') || (!save && !typed.isFile()))
            return QFileDialog::accept();
        m_quoted = typed.absoluteFilePath();
        if (save && typed.suffix().isEmpty() && !defaultSuffix().isEmpty())
            m_quoted += '.' + defaultSuffix();
        QDialog::accept();
    }

private:
    QString m_quoted; // the path with such a name
};

std::string AskFile(Window* owner, FileQuestion question, bool save)
{
    if (question.folder.empty())
        question.folder = ProgramFolder();
    if (s_script.file) {
        const std::string path = s_script.file(question, save);
        return path.empty() || !save || !question.mayReplace || question.mayReplace(path) ? path : std::string();
    }
    FileDialog dialog(owner && owner->Exists() ? WidgetOf(*owner)->window() : QApplication::activeWindow(),
                      ToQt(question.caption), ToQt(SystemPath(question.folder)));
    QStringList filters;
    if (!question.pattern.empty())
        filters << FilterOf(question);
    if (question.allFiles || filters.empty())
        filters << "ALL FILE (*)";
    dialog.setNameFilters(filters);
    dialog.setAcceptMode(save ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
    dialog.setFileMode(save ? QFileDialog::AnyFile : QFileDialog::ExistingFile);
    dialog.setDefaultSuffix(ToQt(question.extension));
    dialog.setOption(QFileDialog::DontConfirmOverwrite, bool(question.mayReplace));
    if (!question.name.empty())
        dialog.selectFile(ToQt(question.name));
    for (;;) {
        LosePointer();
        WakePump();
        if (dialog.exec() != QDialog::Accepted)
            return {};
        const std::string path = dialog.Path();
        if (path.empty() || !save || !question.mayReplace || question.mayReplace(path))
            return path;
    }
}
} // namespace

void ShowMessage(std::string text, std::string caption)
{
    Box().Add(std::make_shared<Question>(std::move(text), std::move(caption)));
}

void ShowMessageNow(const std::string& text)
{
    Ask({.text = text});
}
void AwaitMessages()
{
    Ask({.onlyWaits = true});
}
bool AskYesNo(const std::string& text)
{
    return Ask({.text = text, .yesNo = true});
}

std::string AskSaveFile(Window* owner, const FileQuestion& question)
{
    return AskFile(owner, question, true);
}
std::string AskOpenFile(Window* owner, const FileQuestion& question)
{
    return AskFile(owner, question, false);
}

void SetDialogScript(DialogScript script)
{
    s_script = std::move(script);
}
