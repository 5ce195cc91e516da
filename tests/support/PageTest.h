#pragma once

#include "common/TextTable.h"
#include "platform/ui/Probe.h"
#include "proto/ItemCollector.h"
#include "proto/State.h"
#include "res/Pictures.h"
#include "tests/support/WindowTest.h"
#include "ztlib/ZtDialog.h"

// An empty window for a page, with the program's texts and pictures.
class PageTest : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        ResetState();
        g_ItemQueue.RemoveAll();
        g_ItemStore.ClearAll();
        setenv("VARO_HOME", SOURCE_DIR "/res", 1);
        ASSERT_EQ(LoadTextTable("Lang.ini"), 1);
        InstallPictures();
        SetMessageTeller([](const std::string& text) { ShowMessage(text); });
        window.CreatePopup(nullptr, 1140, 720);
    }
    void TearDown() override
    {
        SetMessageTeller(nullptr);
        window.DestroyWindow();
        WindowTest::TearDown();
    }

    CZtDialog window;
};
