#include "platform/ui/Probe.h"
#include "platform/ui/TextBox.h"
#include "tests/support/RunUntil.h"
#include "tests/support/TempFolder.h"
#include "tests/support/WindowTest.h"

#include <memory>

namespace
{
// Writes down what it hears, with its name.
class Ear : public Window
{
public:
    Ear(std::string& log, std::string name) : m_log(log), m_name(std::move(name)) {}

    bool answers = true;
    std::function<void()> onPress, onRelease, onShow, onDestroy;
    Point last;

protected:
    void OnSize(Size s) override { Write("size" + std::to_string(s.width) + "x" + std::to_string(s.height)); }
    void OnShow(bool shown) override
    {
        Write(shown ? "shown" : "hidden");
        Run(onShow);
    }
    void OnEnable(bool enabled) override { Write(enabled ? "enabled" : "disabled"); }
    void OnDestroy() override
    {
        Write("gone");
        Run(onDestroy);
    }
    bool OnPress(const Pointer& p) override
    {
        last = p.at;
        const bool answer = answers;
        Write("press");
        Run(onPress);
        return answer;
    }
    void OnRelease(const Pointer& p) override
    {
        last = p.at;
        Write("release");
        Run(onRelease);
    }
    void OnMove(const Pointer& p) override
    {
        last = p.at;
        if (p.left)
            Write("drag");
    }
    void OnHover(bool inside) override { Write(inside ? "in" : "out"); }
    void OnCaptureLost() override { Write("lost"); }
    bool OnWheel(int) override
    {
        Write("wheel");
        return true;
    }
    bool OnKey(Key key, bool, bool) override
    {
        Write(key == Key::Enter ? "enter" : "key");
        return key == Key::Enter && answers;
    }

private:
    void Write(const std::string& what) { m_log += m_name + "." + what + " "; }
    void Run(const std::function<void()>& what)
    {
        if (const auto copy = what) // the handler may destroy us
            copy();
    }
    std::string& m_log;
    std::string m_name;
};
} // namespace

class Windows : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        ASSERT_TRUE(top.CreateWindow(WindowKind::Main, nullptr, {0, 0, 400, 300}));
        ASSERT_TRUE(a.CreateWindow(WindowKind::Child, &top, Rect::At(10, 10, 100, 50), 1));
        ASSERT_TRUE(b.CreateWindow(WindowKind::Child, &top, Rect::At(200, 10, 100, 50), 2));
        Application::Pump();
        log.clear();
    }
    void TearDown() override
    {
        top.DestroyWindow();
        WindowTest::TearDown();
    }
    std::string Log() { return std::exchange(log, {}); }

    std::string log;
    Ear top{log, "top"}, a{log, "a"}, b{log, "b"};
};

TEST_F(Windows, NoticesComeInsideTheCall)
{
    Ear c(log, "c");
    EXPECT_FALSE(c.CreateWindow(WindowKind::Child, nullptr, {}));
    EXPECT_TRUE(c.CreateWindow(WindowKind::Child, &a, {0, 0, 20, 10}, 7));
    EXPECT_EQ(Log(), "c.size20x10 c.shown ");
    EXPECT_FALSE(c.CreateWindow(WindowKind::Child, &a, {0, 0, 20, 10}));
    EXPECT_EQ(a.Child(7), &c);

    c.Resize({30, 10});
    c.Resize({30, 10});
    c.Show();
    c.Enable();
    EXPECT_EQ(Log(), "c.size30x10 ");

    // The state of a child is its own, whatever its parent does.
    a.Show(false);
    a.Enable(false);
    EXPECT_EQ(Log(), "a.hidden a.disabled ");
    EXPECT_TRUE(c.IsShown() && c.IsEnabled());
    EXPECT_FALSE(c.IsVisible());
    c.Show(false);
    c.Show();
    c.Enable(false);
    EXPECT_EQ(Log(), "c.hidden c.shown c.disabled ");
    a.Show();
    a.Enable();
    EXPECT_TRUE(c.IsVisible());
    EXPECT_FALSE(c.IsEnabled());
    Log();

    a.DestroyWindow();
    EXPECT_EQ(Log(), "a.gone c.gone ");
    EXPECT_FALSE(c.Exists());
    EXPECT_TRUE(a.CreateWindow(WindowKind::Child, &top, {0, 0, 0, 0}));
    EXPECT_EQ(Log(), "a.shown ");
    EXPECT_TRUE(a.IsEnabled());
}

TEST_F(Windows, AHiddenChildDoesNotComeWithItsParent)
{
    struct Black : Window {
        void OnPaint(Canvas& canvas) override { canvas.Fill(Inside(), kBlack); }
    } child;
    Window parent;
    parent.CreateWindow(WindowKind::PopUp, nullptr, {0, 0, 20, 20}, 0, false);
    child.CreateWindow(WindowKind::Child, &parent, {0, 0, 20, 20}, 0, false);
    parent.Show();
    EXPECT_NE(parent.Snapshot().At({5, 5}), kBlack);
    child.Show();
    EXPECT_EQ(parent.Snapshot().At({5, 5}), kBlack);
}

TEST_F(Windows, MessagesOfAnEarlierLifeVanish)
{
    b.Post(kCloseMessage);
    b.SetTimer(1, 10);
    b.DestroyWindow();
    b.CreateWindow(WindowKind::Child, &top, {0, 0, 10, 10});
    Advance(20);
    EXPECT_TRUE(b.IsShown());
    EXPECT_FALSE(b.HasTimer(1));
}

TEST_F(Windows, ThePressOwnsThePointer)
{
    Probe::Press(a, {5, 5});
    EXPECT_EQ(Log(), "a.in a.press ");
    EXPECT_TRUE(a.HasCapture());
    Probe::Move(b, {5, 5}); // over the neighbour: hears nothing
    EXPECT_EQ(Log(), "a.out a.drag ");
    EXPECT_EQ(a.last, (Point{195, 5}));
    Probe::Release(b, {5, 5});
    EXPECT_EQ(Log(), "a.release b.in ");
    EXPECT_FALSE(a.HasCapture());

    // Two quick clicks are two presses.
    Probe::Click(a);
    Probe::Click(a);
    EXPECT_EQ(Log(), "b.out a.in a.press a.release a.press a.release ");

    // What takes the control away ends the press.
    const std::pair<const char*, std::function<void()>> losses[] = {
        {"a.lost a.out a.hidden ", [this] { a.Show(false); }},
        {"a.lost a.out a.disabled ", [this] { a.Enable(false); }},
        {"a.lost a.out b.drag ",
         [this] {
             b.Capture();
             Probe::Move(a, {6, 6});
         }},
        {"a.lost a.out a.gone ", [this] { a.DestroyWindow(); }},
    };
    for (const auto& [heard, happens] : losses) {
        a.Show();
        a.Enable();
        Probe::Press(a, {5, 5});
        Log();
        happens();
        EXPECT_EQ(Log(), heard);
        b.Release();
        Probe::Release(top, {390, 290});
        Log();
    }
}

TEST_F(Windows, ThePointerFindsTheTopmost)
{
    Ear cover(log, "cover"), label(log, "label");
    cover.CreateWindow(WindowKind::Child, &top, Rect::At(0, 0, 60, 100));
    label.CreateWindow(WindowKind::Child, &a, {0, 0, 100, 50});
    label.answers = false;
    Log();
    Probe::Press(a, {5, 5});
    EXPECT_EQ(Log(), "cover.in cover.press ");
    Probe::Release(a, {5, 5});
    Probe::Press(a, {90, 5}); // beside the cover: the label leaves the press to its parent
    EXPECT_EQ(Log(), "cover.release cover.out label.in label.press a.press ");
    Probe::Release(a, {90, 5});

    cover.LetPointerThrough(true);
    label.LetPointerThrough(true);
    Log();
    Probe::Click(a, {5, 5});
    EXPECT_EQ(Log(), "label.out a.in a.press a.release ");

    // What is disabled swallows the press: nothing behind it may be hit.
    cover.LetPointerThrough(false);
    cover.Enable(false);
    Log();
    Probe::Click(a, {5, 5});
    EXPECT_EQ(Log(), "a.out ");
    a.ToFront();
    Probe::Click(a, {5, 5});
    EXPECT_EQ(Log(), "a.in a.press a.release ");
    top.Enable(false);
    Log();
    Probe::Click(a, {5, 5});
    EXPECT_EQ(Log(), "");
}

TEST_F(Windows, HandlersMayDestroyAnything)
{
    auto c = std::make_unique<Ear>(log, "c");
    c->CreateWindow(WindowKind::Child, &a, {0, 0, 20, 20});
    c->onPress = [&] { c.reset(); };
    Probe::Click(a, {5, 5});
    EXPECT_FALSE(c);

    // Deep inside a press, the handler waits in a dialog and its window goes meanwhile.
    Ear dialog(log, "dialog");
    a.onPress = [&] {
        dialog.CreateWindow(WindowKind::PopUp, &top, {0, 0, 100, 100}, 0, false);
        Later([&] { top.DestroyWindow(); });
        EXPECT_EQ(dialog.RunModal(), 0);
        EXPECT_FALSE(dialog.Exists());
    };
    Probe::Press(a, {5, 5});
    EXPECT_FALSE(a.Exists());

    // An owned window that takes its owner along.
    top.CreateWindow(WindowKind::Main, nullptr, {0, 0, 100, 100});
    dialog.CreateWindow(WindowKind::PopUp, &top, {0, 0, 100, 100});
    dialog.onDestroy = [&] { top.DestroyWindow(); };
    dialog.DestroyWindow();
    EXPECT_FALSE(top.Exists() || dialog.Exists());
}

// It need not wait for the first step of the queue, and may close what is pressed.
TEST_F(Windows, ASleepIsToldBeforeAPressIsHeard)
{
    static decltype(this) test;
    test = this;
    SetSleepHook([] { test->log += "slept "; }, 6000);
    clock.Advance(7000);
    Probe::Click(a, {5, 5});
    EXPECT_EQ(Log(), "slept a.in a.press a.release ");
    SetSleepHook([] { test->top.DestroyWindow(); }, 6000);
    clock.Advance(7000);
    Probe::Click(a, {5, 5});
    EXPECT_FALSE(a.Exists());
    SetSleepHook(nullptr);
}

TEST_F(Windows, DropListClosesAtAPressElsewhere)
{
    Ear list(log, "list"), line(log, "line");
    list.CreateWindow(WindowKind::DropList, &a, Rect::At(10, 60, 100, 80), 0, false);
    line.CreateWindow(WindowKind::Child, &list, {0, 0, 100, 20});
    list.Show();
    Application::Pump();
    Log();
    EXPECT_FALSE(list.HasFocus());
    // Controls below still show where the pointer is, and the list hears of its own pointer.
    Probe::Move(b, {5, 5});
    Probe::Click(line);
    EXPECT_EQ(Log(), "b.in b.out line.in line.press line.release ");
    EXPECT_TRUE(list.IsShown());
    // The other control gets the press first.
    Probe::Press(b, {5, 5});
    EXPECT_EQ(Log(), "line.out b.in b.press list.hidden ");
    Probe::Release(b, {5, 5});

    // A button that opens its list anew in the very press keeps it open.
    a.onPress = [&] {
        list.Show(false);
        list.Show();
    };
    list.Show();
    Probe::Click(a);
    EXPECT_TRUE(list.IsShown());
    a.onPress = nullptr;

    // Another program or dialog takes over.
    Probe::Press(b, {5, 5});
    list.Show();
    Log();
    Probe::LeaveProgram();
    EXPECT_EQ(Log(), "b.lost b.out list.hidden ");
    Probe::Release(b, {5, 5});
    list.Show();
    Ear dialog(log, "dialog");
    dialog.CreateWindow(WindowKind::PopUp, &top, {0, 0, 100, 100}, 0, false);
    Later([&] {
        EXPECT_FALSE(list.IsShown());
        dialog.EndModal(5);
    });
    EXPECT_EQ(dialog.RunModal(), 5);
}

TEST_F(Windows, KeysGoUpToWhoAnswers)
{
    Ear c(log, "c");
    c.CreateWindow(WindowKind::Child, &a, {0, 0, 20, 20});
    c.answers = false;
    Log();
    Probe::PressKey(c, Key::Enter);
    EXPECT_EQ(Log(), "c.enter a.enter ");
    Probe::PressKey(c, Key::Left);
    EXPECT_EQ(Log(), "c.key a.key top.key ");
}

TEST_F(Windows, TopWindowFollowsThePointer)
{
    a.onPress = [this] { a.DragTopWindow(); };
    top.Move({50, 40});
    Probe::Drag(a, {5, 5}, {35, 25});
    EXPECT_EQ(top.Place(), Rect::At(80, 60, 400, 300));
    Probe::Move(a, {90, 40});
    EXPECT_EQ(top.Place().Corner(), (Point{80, 60}));
}

TEST_F(Windows, ThePointerFindsAWindowThatTheDesktopHasMovedWithoutAWord)
{
    top.Move({50, 40});
    Probe::MoveUntold(top, {190, 7});
    Probe::Wheel(a, {5, 6}, 1);
    Probe::Click(a, {5, 6});
    EXPECT_EQ(Log(), "a.wheel a.in a.press a.release ");
    EXPECT_EQ(a.last, (Point{5, 6}));
    EXPECT_EQ(a.ToScreen({0, 0}), (Point{250, 57})); // where its drop list would open

    Probe::MoveUntold(top, {});
    top.Move({20, 30});
    EXPECT_EQ(a.ToScreen({0, 0}), (Point{30, 40}));
}

TEST_F(Windows, PopUpStandsOnItsOwnerAndHides)
{
    Ear popUp(log, "popUp");
    top.Move({100, 100});
    popUp.CreateWindow(WindowKind::PopUp, &a, {0, 0, 200, 100}, 0, false);
    popUp.Show();
    EXPECT_EQ(popUp.Place(), Rect::At(200, 200, 200, 100));
    popUp.Move({7, 8});
    popUp.Post(kCloseMessage);
    Application::Pump();
    EXPECT_TRUE(popUp.Exists());
    EXPECT_FALSE(popUp.IsShown());
    popUp.Show();
    EXPECT_EQ(popUp.Place().Corner(), (Point{7, 8}));
    top.DestroyWindow();
    EXPECT_FALSE(popUp.Exists());
}

// ---- Dialogs that wait, with messages and timers going on

namespace
{
struct Counter : Receiver {
    int messages = 0, ticks = 0;
    std::function<void()> onMessage, onTick;
    Param OnMessage(int, Param, Param) override
    {
        ++messages;
        if (const auto run = std::exchange(onMessage, nullptr))
            run();
        return 0;
    }
    void OnTimer(int) override
    {
        ++ticks;
        if (const auto run = std::exchange(onTick, nullptr))
            run();
    }
};
} // namespace

TEST_F(Windows, ModalDialogKeepsTheQueueRunning)
{
    SetClock(nullptr); // real time: the loop of the dialog itself has to tick
    Counter counter;
    Ear dialog(log, "dialog");
    int runs = 0;
    // Waits until both a message and ticks have come in through the dialog.
    auto run = [&] {
        const int messages = counter.messages, ticks = counter.ticks;
        counter.Post(kUserMessage);
        Counter watch;
        watch.SetTimer(1, 5);
        std::function<void()> look = [&] {
            if (counter.messages > messages && counter.ticks >= ticks + 3) {
                Probe::Click(a); // out of reach
                dialog.EndModal(++runs);
            } else {
                watch.onTick = look;
            }
        };
        watch.onTick = look;
        dialog.CreateWindow(WindowKind::PopUp, &top, {0, 0, 50, 50}, 0, false);
        EXPECT_EQ(dialog.RunModal(), runs);
        EXPECT_FALSE(dialog.IsShown());
    };
    counter.SetTimer(1, 5);
    run();
    counter.onMessage = run; // inside a message
    counter.Post(kUserMessage);
    EXPECT_TRUE(RunUntil([&] { return runs == 2; }, 5000));
    counter.onTick = run; // inside a timer
    EXPECT_TRUE(RunUntil([&] { return runs == 3; }, 5000));
    Ear late(log, "late"); // inside the making of a window
    late.onShow = run;
    late.CreateWindow(WindowKind::Main, nullptr, {0, 0, 50, 50});
    EXPECT_EQ(runs, 4);
    EXPECT_EQ(log.find("a.press"), std::string::npos);
}

TEST_F(Windows, BusyQueueLeavesTimeToPaint)
{
    SetClock(nullptr);
    struct Busy : Window {
        int messages = 0, paints = 0;
        void OnPaint(Canvas&) override { ++paints; }
        Param OnMessage(int, Param, Param) override
        {
            ++messages;
            Invalidate();
            if (paints >= 3 || messages > 10'000'000)
                EndModal(paints);
            else
                Post(kUserMessage);
            return 0;
        }
    } busy;
    busy.CreateWindow(WindowKind::PopUp, nullptr, {0, 0, 50, 50}, 0, false);
    busy.Post(kUserMessage);
    EXPECT_EQ(busy.RunModal(), 3);
}

TEST_F(Windows, BoxesWaitForTheirTurn)
{
    SetDialogScript({});
    // Raised inside a handler: opens when it has returned.
    Later([] {
        ShowMessage("first");
        ShowMessage("second\nwith a line that is much too long to stand on the screen as it is, and so goes on below");
        EXPECT_FALSE(Probe::Modal());
    });
    Application::Pump();
    Window* const box = Probe::Modal();
    ASSERT_TRUE(box);
    const Rect first = box->Place();
    Probe::KeepPicture(*box, "box");

    // A caller that waits gets its own answer, after those before it.
    bool answer = false;
    Later([&] {
        Probe::PressKey(*Probe::Modal(), Key::Enter);
        EXPECT_GT(Probe::Modal()->Place().Width(), first.Width());
        Probe::KeepPicture(*Probe::Modal(), "box-long");
        Probe::PressKey(*Probe::Modal(), Key::Enter);
        Later([] {
            Probe::KeepPicture(*Probe::Modal(), "box-question");
            const Rect inside = Probe::Modal()->Inside();
            Probe::Click(*Probe::Modal(), {inside.right - 150, inside.bottom - 24});
        });
    });
    answer = AskYesNo("third?");
    EXPECT_TRUE(answer);
    Application::Pump();
    EXPECT_FALSE(Probe::Modal());
}

TEST_F(Windows, AFileKeepsTheNameThatIsTyped)
{
    SetDialogScript({});
    SetClock(nullptr);
    const TempFolder folder;
    const FileQuestion question{
        .extension = "csv", .folder = folder.Path(), .mayReplace = [](const std::string&) { return true; }};
    for (const auto& [typed, saved] :
         {std::pair("Bau 2", "Bau 2.csv"), {"Bau 2 \"Nord\" Süd", "Bau 2 \"Nord\" Süd.csv"}, {"5\".txt", "5\".txt"}}) {
        Probe::NameFile(typed);
        EXPECT_EQ(AskSaveFile(&top, question), folder / saved);
        ReplaceWholeFile(folder / saved, "");
        Probe::NameFile(saved);
        EXPECT_EQ(AskOpenFile(&top, question), folder / saved);
    }
}

TEST_F(Windows, PauseKeepsWindowsPaintedAndNothingElse)
{
    struct Painted : Window {
        int paints = 0;
        void OnPaint(Canvas&) override { ++paints; }
    } painted;
    painted.CreateWindow(WindowKind::Child, &top, Rect::At(0, 200, 50, 50));
    Application::Pump();
    Counter counter;
    counter.Post(kUserMessage);
    counter.SetTimer(1, 1);
    const int before = painted.paints;
    painted.Invalidate();
    Pause(100);
    EXPECT_GT(painted.paints, before);
    EXPECT_EQ(counter.messages + counter.ticks, 0);
    Application::Pump();
    EXPECT_EQ(counter.messages, 1);
}

TEST_F(Windows, AWindowThatWasClosedWhileMinimisedOpensAgain)
{
    top.Minimise();
    EXPECT_FALSE(top.IsVisible());
    top.Show(false);
    top.Show();
    EXPECT_TRUE(top.IsVisible());
}

// ---- Text

TEST_F(Windows, TextBoxTakesWhatTheEngineerTypes)
{
    struct Holder : Window {
        std::vector<std::pair<int, Param>> told;
        Param OnMessage(int message, Param from, Param b) override
        {
            told.emplace_back(message, from);
            return Window::OnMessage(message, from, b);
        }
    } holder;
    holder.CreateWindow(WindowKind::Child, &top, Rect::At(0, 100, 300, 100));
    TextBox box;
    ASSERT_TRUE(box.CreateTextBox(&holder, {0, 0, 120, 20}, 9));
    box.SetText("압축기 ");
    EXPECT_TRUE(holder.told.empty());
    Probe::Type(box, "실외기 a&1");
    EXPECT_EQ(box.GetText(), "압축기 실외기 a&1");
    EXPECT_EQ(holder.told.size(), 7u);
    EXPECT_EQ(holder.told[0], (std::pair(TextBox::kTextChanged, Param(9))));
    EXPECT_TRUE(box.HasFocus());
    Probe::KeepPicture(holder, "text-box");
    holder.told.clear();
    Probe::PressKey(box, Key::Enter);
    EXPECT_EQ(holder.told, (std::vector<std::pair<int, Param>>{{TextBox::kTextEntered, 9}}));

    box.SetText("");
    box.SetLimit(5);
    box.SetDigitsOnly(true);
    Probe::Type(box, "1a2가34567");
    EXPECT_EQ(box.GetText(), "12345");
    box.SetReadOnly(true);
    Probe::Type(box, "9");
    EXPECT_EQ(box.GetText(), "12345");
    box.SetReadOnly(false);
    box.SelectAll();
    Probe::Type(box, "8");
    EXPECT_EQ(box.GetText(), "8");

    box.SetDigitsOnly(false);
    box.SetLimit(20);
    for (const auto& [text, changed] : {std::pair("Test bench", "Test 9"), {" 45.5", "9"}}) {
        box.SetText(text); // a double-click marks a word, or a whole value
        Probe::Click(box, {20, 10});
        Probe::Click(box, {45, 10});
        Probe::Click(box, {45, 10});
        Probe::Type(box, "9");
        EXPECT_EQ(box.GetText(), changed);
    }
}

TEST_F(Windows, AWindowOverATextBoxHasThePointer)
{
    TextBox box;
    ASSERT_TRUE(box.CreateTextBox(&top, Rect::At(0, 100, 120, 20), 9));
    Ear cover(log, "cover");
    cover.CreateWindow(WindowKind::Child, &top, Rect::At(0, 100, 60, 20));
    Log();
    Probe::Click(cover, {5, 5});
    EXPECT_EQ(Log(), "cover.in cover.press cover.release ");
    EXPECT_FALSE(box.HasFocus());
    Probe::Click(box, {80, 5});
    EXPECT_EQ(Log(), "cover.out ");
    EXPECT_TRUE(box.HasFocus());
    Probe::Move(b, {5, 5});
    EXPECT_EQ(Log(), "b.in ");
}

TEST_F(Windows, LogDropsWholeOldLines)
{
    LogBox log_;
    ASSERT_TRUE(log_.CreateLogBox(&top, Rect::At(0, 100, 200, 60), 3));
    log_.SetLimit(20);
    log_.Append("one 1\ntwo 2\r\n");
    log_.Append("three 3\n");
    EXPECT_EQ(log_.GetText(), "one 1\ntwo 2\nthree 3\n");
    log_.Append("4\n");
    EXPECT_EQ(log_.GetText(), "two 2\nthree 3\n4\n");
    log_.Append("0123456789012345678901234");
    EXPECT_EQ(log_.GetText(), "56789012345678901234");
    log_.Clear();
    log_.SetLimit(1000);
    for (int i = 0; i < 50; ++i)
        log_.Append("x\n");
    const LogBox::Scroll end = log_.GetScroll();
    EXPECT_EQ(end.position + end.page, end.range);
    EXPECT_EQ(end.range, 51);
    log_.ScrollTo(3);
    EXPECT_EQ(log_.GetScroll().position, 3);
}
