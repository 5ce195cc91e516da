#pragma once

#include "common/TextTable.h"
#include "platform/core/File.h"
#include "platform/core/Text.h"
#include "platform/ui/Probe.h"
#include "proto/CommandState.h"
#include "proto/ItemPosting.h"
#include "proto/Model.h"
#include "res/Pictures.h"
#include "tests/support/TempFolder.h"
#include "tests/support/WindowTest.h"
#include "tests/tools/Handling.h"
#include "tools/ToolDialog.h"

// A tool window by itself: no hub runs, and the state of the units is what the test writes.
class ToolWindow : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        ResetState();
        home.AsHome();
        ReplaceWholeFile(home / "Lang.ini", *ReadWholeFile(JoinPath(SOURCE_DIR, "res/Lang.ini")));
        LoadTextTable("Lang.ini");
        SetMessageTeller([](const std::string& text) { ShowMessage(text); });
        InstallPictures();
        g_ItemQueue.RemoveAll();
    }
    void TearDown() override
    {
        SetMessageTeller(nullptr);
        WindowTest::TearDown();
    }

    // All indoor units have reported that they are off, and there are no others.
    static void Connect(int type, UnitCounts counts)
    {
        SetModelType(type);
        g_System = {counts.idu, counts.odu, counts.hru};
        for (int n = 1; n < int(g_IduStatus.size()); ++n)
            g_IduStatus[n] = n <= counts.idu ? IDU_STATUS{.fAir = 24, .runMode = IduMode::Stop}
                                             : IDU_STATUS{.presence = IduPresence::Absent};
    }
    static void Open(CToolDialog& window)
    {
        window.Toggle(nullptr);
        Application::Pump();
    }
    // The answer of the window.
    template <class W>
    static std::uint32_t Give(W& window, ItemAddress address, std::string_view text)
    {
        ITEM_MSG item;
        g_ItemQueue.Post(address, text);
        g_ItemQueue.Pop(item);
        return window.RouteItem(item);
    }

    TempFolder home;
};
