#include "platform/ui/Hint.h"
#include "platform/ui/Probe.h"
#include "tests/support/RunUntil.h"
#include "tests/support/WindowTest.h"

class Hints : public WindowTest
{
};

TEST_F(Hints, TellWhatLiesUnderThePointer)
{
    SetClock(nullptr); // the toolkit has its own
    Window top, page, button, plain;
    ASSERT_TRUE(top.CreateWindow(WindowKind::Main, nullptr, Rect::At(0, 0, 300, 200)));
    ASSERT_TRUE(page.CreateWindow(WindowKind::Child, &top, Rect::At(50, 50, 200, 100)));
    ASSERT_TRUE(button.CreateWindow(WindowKind::Child, &page, Rect::At(10, 10, 30, 20)));
    ASSERT_TRUE(plain.CreateWindow(WindowKind::Child, &page, Rect::At(60, 10, 30, 20)));
    SetHint(button, "Save picture");
    const auto shows = [](const std::string& text) {
        return RunUntil(
            [&] {
                Application::Pump();
                return ShownHint() == text;
            },
            5000);
    };
    Probe::Move(button, {5, 5});
    Probe::Move(button, {7, 7});
    EXPECT_TRUE(shows("Save picture")) << ShownHint();
    Probe::Move(plain, {5, 5});
    EXPECT_TRUE(shows("")) << ShownHint();
    top.DestroyWindow();
}
