#include "platform/ui/Application.h"
#include "platform/ui/Window.h"

#include <cstdio>

namespace
{
class MainWindow : public Window
{
public:
    bool Create()
    {
        if (!CreateWindow(WindowKind::Main, nullptr, Rect::At(0, 0, 1276, 760), 0, false))
            return false;
        SetTitle("VARO");
        Show();
        return true;
    }

protected:
    void OnPaint(Canvas& canvas) override { canvas.Fill(Inside(), kFaceColour); }
    void OnClose() override { Application::Quit(); }
    bool OnPress(const Pointer&) override
    {
        DragTopWindow();
        return true;
    }
};
} // namespace

int main(int argc, char** argv)
{
    if (const std::string missing = Application::MissingDisplay(); !missing.empty()) {
        std::fprintf(stderr, "%s\n", missing.c_str());
        return 1;
    }
    Application application(argc, argv);
    MainWindow window;
    return window.Create() ? application.Run() : 1;
}
