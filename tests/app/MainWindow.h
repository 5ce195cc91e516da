#pragma once

#include "app/ModelSelect.h"
#include "app/VARO8.h"
#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "platform/ui/Probe.h"
#include "proto/ItemCollector.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"
#include "proto/SystemState.h"
#include "res/Ids.h"
#include "res/Pictures.h"
#include "tests/peer/Peer.h"
#include "tests/support/TempFolder.h"
#include "tests/support/WindowTest.h"

// The main window as it stands after the start, without a unit. The tests post items and commands as the other parts
// do.
class MainWindow : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        ResetState();
        home.AsHome();
        ReplaceWholeFile(home / "Lang.ini", *ReadWholeFile(JoinPath(SOURCE_DIR, "res/Lang.ini")));
        SetMessageTeller([](const std::string& text) { ShowMessage(text); });
        LoadTextTable("Lang.ini");
        InstallPictures();
        g_ItemQueue.RemoveAll();
        g_ItemStore.ClearAll();
    }
    void TearDown() override
    {
        view.DestroyWindow();
        frame.DestroyWindow();
        g_Parser.Stop();
        SetMessageTeller(nullptr);
        WindowTest::TearDown();
    }

    void Open(int type, UnitCounts counts = {1, 8, 0})
    {
        SetModelType(type);
        g_System.UnitOfODU = counts.odu;
        g_System.UnitOfIDU = counts.idu;
        g_System.UnitOfHRU = counts.hru;
        g_bModelChosen = 1;
        ASSERT_TRUE(frame.Create());
        ASSERT_TRUE(view.Create(&frame));
        frame.SetPage(&view);
        frame.Show();
        frame.Resize(CMainFrame::kPage); // the screen of the tests is smaller
        Application::Pump();
    }
    Window& Title() { return *view.Children()[0]; }
    Window& Status() { return *view.Children()[1]; }

    // What the engineer does in the dialog that opens next.
    void InDialog(std::function<void(Window&)> way)
    {
        Later([way = std::move(way)] {
            Window* const dialog = Probe::Modal();
            ASSERT_TRUE(dialog);
            way(*dialog);
        });
    }
    // The same for the dialog that opens once the unit has answered.
    void OnFirstReply(Peer& unit, std::function<void(Window&)> way)
    {
        unit.m_log = [this, &unit, way = std::move(way)](const std::string& text) {
            if (text.find(" > ") == text.npos)
                return;
            Later([this, way] { InDialog(way); });
            unit.m_log = nullptr; // and this function with it
        };
    }
    static void Choose(CZtTinyCombo& list, std::string_view item)
    {
        const int line = list.FindString(item);
        ASSERT_GE(line, 0) << item;
        Probe::Click(list);
        Probe::Click(list.GetList(), {20, 3 + 22 * line + 11});
        EXPECT_EQ(list.GetText(), item);
    }

    // Presses OK in the model dialog, with a refrigerant where it asks for one.
    static void ConfirmModel(Window& dialog)
    {
        auto& refrigerant = dynamic_cast<CZtTinyCombo&>(*dialog.Child(CModelSelect::kRefrigerant));
        if (refrigerant.GetTopIndex() < 0)
            refrigerant.SetTopIndex(refrigerant.FindString("R410A"));
        Probe::Click(*dialog.Child(CModelSelect::kOk));
    }

    TempFolder home;
    CMainFrame frame;
    CVAROView view;
};
