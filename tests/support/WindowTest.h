#pragma once

#include "platform/core/Clock.h"
#include "platform/core/Receiver.h"
#include "platform/ui/Application.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Dialogs.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

// The ground for every test with windows: derive the fixture from it and drive the windows with `Probe`.
//
//   class Pages : public WindowTest {};
//   TEST_F(Pages, Blink) { ...; Probe::Click(button); Advance(700); EXPECT_EQ(boxes, ...); }
//
// Time stands still until `Advance`. Message boxes answer themselves and are kept in `boxes`; questions are answered
// by `yes`, file dialogs by `file`. `SetDialogScript({})` brings the real boxes back: see `Probe::Modal`.
// Windows must not outlive the test.
class WindowTest : public testing::Test
{
protected:
    void SetUp() override
    {
        BeginApplication();
        SetClock(&clock);
        SetDialogScript({[this](const std::string& text, const std::string&) { boxes.push_back(text); },
                         [this](const std::string& text) {
                             boxes.push_back(text);
                             return yes;
                         },
                         [this](const FileQuestion&, bool) { return file; }});
    }
    void TearDown() override
    {
        Application::Pump();
        SetDialogScript({});
        SetPictureSource(nullptr);
        SetClock(nullptr);
    }

    // Time passes, with timers, messages and painting.
    void Advance(int ms)
    {
        AdvanceTime(clock, ms);
        Application::Pump();
    }
    // Runs `what` as a message of its own: also inside a dialog that is opened after this call.
    void Later(std::function<void()> what) { m_later.Add(std::move(what)); }

    ManualClock clock;
    std::vector<std::string> boxes;
    bool yes = true;
    std::string file;

private:
    // One for the whole test program. It goes after the last test: the toolkit must not be left to the program's exit.
    static inline std::unique_ptr<Application> s_application;
    struct EndApplication : testing::Environment {
        void TearDown() override { s_application.reset(); }
    };
    static inline testing::Environment* const s_end = testing::AddGlobalTestEnvironment(new EndApplication);

    static void BeginApplication()
    {
        if (s_application)
            return;
        setenv("QT_QPA_PLATFORM", "offscreen", 0);
        // Beside the test program.
        const std::filesystem::path self = std::filesystem::read_symlink("/proc/self/exe");
        setenv("VARO_PICTURES", (self.parent_path() / "pictures").c_str(), 0);
        static int count = 1;
        static char name[] = "test";
        static char* values[] = {name, nullptr};
        s_application = std::make_unique<Application>(count, values);
    }

    class Steps : public Receiver
    {
    public:
        void Add(std::function<void()> what)
        {
            m_steps.push_back(std::move(what));
            Post(kUserMessage, Param(m_steps.size() - 1));
        }

    protected:
        Param OnMessage(int, Param a, Param) override
        {
            const std::function<void()> step = m_steps[std::size_t(a)];
            step();
            return 0;
        }

    private:
        std::vector<std::function<void()>> m_steps;
    } m_later;
};
