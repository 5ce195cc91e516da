#pragma once

#include "common/TextTable.h"
#include "controllers/Controllers.h"
#include "decoders/odu/Decoders.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/HubWindows.h"
#include "proto/ItemCollector.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/ProtoParser.h"
#include "proto/SettingsFile.h"
#include "tests/peer/PeerLine.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <optional>

// The hub with its controllers and decoders, connected to a simulated unit on a clock that stands still until the test
// advances it. The engineer's answers are a script. At its end a test fails when the unit has got anything that is no
// good request, or a command that the test has not taken.
class HubTest : public testing::Test, protected HubWindows
{
protected:
    // Messages to the main window.
    struct Window : Receiver {
        std::vector<std::pair<int, int>> notices;
        int Count(int command) const { return int(std::ranges::count(notices, command, &std::pair<int, int>::first)); }

    protected:
        Param OnMessage(int, Param a, Param b) override
        {
            notices.emplace_back(int(a), int(b));
            return 0;
        }
    };

    void SetUp() override
    {
        ResetState();
        SetClock(&clock);
        view.notices.clear();
        status.notices.clear();
        boxes.clear();
        asked = 0;
        home.AsHome();
        for (const char* name :
             {"Lang.ini", "sample.html", "sample2.html", "sample3.html", "ITR_format_aeris_s_hp.html"})
            ReplaceWholeFile(home / name, *ReadWholeFile(JoinPath(SOURCE_DIR "/res", name)));
        LoadTextTable("Lang.ini");
        s_boxes = &boxes;
        SetMessageTeller([](const std::string& text) {
            if (!text.starts_with(GetText("TXT_FILE_SAVED"))) // all went well
                s_boxes->push_back(text);
        });
        g_pView = &view;
        g_pStatus = &status;
        g_ItemQueue.RemoveAll();
        g_ItemStore.ClearAll();
    }

    void TearDown() override
    {
        g_Parser.Stop();
        if (peer) {
            for (const std::string& complaint : peer->m_complaints)
                ADD_FAILURE() << complaint;
            EXPECT_EQ(peer->m_commands.size(), 0u) << "nobody asked for these commands";
        }
        line.reset();
        g_pView = g_pStatus = nullptr;
        SetMessageTeller(nullptr);
        SetClock(nullptr);
        ResetState();
    }

    // Reads the settings and starts the hub with this system at its port.
    void Connect(const std::string& name)
    {
        PeerSystem system;
        ASSERT_EQ(system.Load(JoinPath(SOURCE_DIR, "tests/peer/" + name + ".peer")), "");
        Connect(std::move(system));
    }
    void Connect(PeerSystem system)
    {
        std::string settings = "[Setup]\nPort=/dev/simulated\n";
        for (const auto& [key, value] : system.settings)
            settings += key + "=" + value + "\n";
        ReplaceWholeFile(home / "VARO.ini", settings);
        LoadSettings();
        peer.emplace(std::move(system));
        line.emplace(g_Parser.m_CommPort, *peer);
        g_Parser.Start(*this, factories);
    }

    // For the next system of the same test.
    void StartAnew()
    {
        TearDown();
        peer.reset();
        SetUp();
    }

    // "spoil good=3 02 .. 0E": see PeerFault.
    void Disturb(const std::string& text)
    {
        PeerFault fault;
        ASSERT_TRUE(PeerFault::Read(text, fault)) << text;
        peer->Disturb(fault);
    }

    void Advance(int ms)
    {
        for (; ms > 0; ms -= 500) {
            AdvanceTime(clock, std::min(ms, 500));
            Drain();
        }
    }

    // True when it has come true in time.
    bool Until(int ms, const std::function<bool()>& done)
    {
        for (; !done() && ms > 0; ms -= 100)
            Advance(100);
        return done();
    }

    // Until the first complete data set is there.
    void ConnectAndPoll(const std::string& name)
    {
        Connect(name);
        ASSERT_TRUE(Until(200'000, [] { return g_FirstCycleDone == 1; }));
    }

    // The table as their window hands it over.
    static void Address(IduUnits units, const IDU_COMMAND& command)
    {
        for (std::size_t index = 0; index < units.size(); ++index)
            g_IDUCommand[index] = units[index] ? command : IDU_COMMAND();
    }

    void Drain()
    {
        for (ITEM_MSG item; g_ItemQueue.Pop(item);) {
            EXPECT_TRUE(item.Good()) << item.text;
            g_ItemStore.Store(item);
            if (onItem)
                onItem(item);
            posted += item.nGroup == 1 && item.nSection <= 5;
            if (item.nGroup >= 12) // those of the information windows
                items[Format("%d.%d.%d.%d", item.nGroup, item.nSection, item.nSub, item.nCode)] = item.text;
        }
    }

    std::string Cell(int section, int sub, int row, int column, int group = 1)
    {
        const ITEM_VALUE* value = g_ItemStore.Find(group, section, sub, row, column);
        return value && value->nCount ? value->posted : "";
    }

    // How often the unit has been asked for a page since the last call.
    int CountRequests(const char* head)
    {
        PeerBytes bytes;
        ReadPeerBytes(head, bytes);
        return int(std::ranges::count_if(peer->m_requests, [&](const auto& r) { return Begins(r.bytes, bytes); }));
    }

    // What the unit has been told to do, in hexadecimal; forgotten by the unit.
    std::vector<std::string> TakeCommands(std::size_t bytes = 4)
    {
        std::vector<std::string> all;
        for (const Peer::Request& command : peer->m_commands)
            all.push_back(HexText(Bytes(command.bytes).first(std::min(bytes, command.bytes.size()))));
        peer->m_commands.clear();
        return all;
    }

    int LinkStatus() const { return status.notices.empty() ? 0 : status.notices.back().second; }

    // How often the status panel has been told this.
    int Told(int code) const { return int(std::ranges::count(status.notices, code, &std::pair<int, int>::second)); }

    // What the engineer is told about his file.
    std::string AboutFile(const char* key) const { return GetText(key) + "\n" + home / (file + ".CSV"); }

    // ---- The engineer
    bool ChooseModel() override
    {
        ++asked;
        if (accepts) { // as the dialog does
            g_bModelChosen = 1;
            g_Setup.bBaudSwitched = g_LinkAlive = 0;
            g_Parser.ReopenPort();
        }
        return accepts;
    }
    End ShowProgress(const std::string& text, int ticks, const std::function<bool()>& done) override
    {
        progress.push_back(text);
        for (int tick = 0; tick < ticks; ++tick) {
            if (done())
                return End::Done;
            if (cancelAfter >= 0 && tick >= cancelAfter)
                return End::Cancelled;
            AdvanceTime(clock, 50);
            Drain();
        }
        return done() ? End::Done : End::TimeUp;
    }
    std::string AskFile(const std::string& extension, OldFile) override
    {
        return file.empty() ? "" : home / (ExtensionOf(file).empty() ? file + "." + extension : file);
    }
    void RunManualDownload() override {}
    void RunProgramUpdate() override {}
    void ToggleOduControl() override {}
    void CloseControlWindows() override { ++closedWindows; }
    void CloseProgram() override { ++closedProgram; }

    ModelFactories factories = {MakeDecoder, MakeController, IdentifyRequest};
    bool accepts = true;
    int cancelAfter = -1;        // ticks of a progress window
    std::string file = "report"; // in `home`
    int posted = 0;              // items of the tables of the main page
    int asked = 0, closedWindows = 0, closedProgram = 0;
    std::vector<std::string> progress, boxes;
    std::map<std::string, std::string> items;
    std::function<void(const ITEM_MSG&)> onItem;

    ManualClock clock;
    TempFolder home;
    Window view, status;
    std::optional<Peer> peer;
    std::optional<PeerLine> line;

private:
    static inline std::vector<std::string>* s_boxes = nullptr;
};
