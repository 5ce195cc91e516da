#pragma once

#include "app/AlarmBox.h"
#include "app/ModelSelect.h"
#include "app/UnitConversion.h"
#include "proto/LinkState.h"
#include "record/DataFile.h"
#include "tests/app/MainWindow.h"
#include "tests/peer/PeerLine.h"

#include <map>

// The whole program from its first dialog on, with a simulated unit at its port.
class WholeProgram : public MainWindow
{
protected:
    static constexpr int kMonitoring = 1502, kOnlyRecordings = 1503;

    void SetUp() override
    {
        MainWindow::SetUp();
        for (const auto& file : std::filesystem::directory_iterator(SOURCE_DIR "/res"))
            if (file.path().extension() == ".html") // the templates of the reports
                ReplaceWholeFile(home / file.path().filename().string(), *ReadWholeFile(file.path().string()));
    }
    void TearDown() override
    {
        Quit();
        MainWindow::TearDown();
    }

    static PeerSystem System(const std::string& peer)
    {
        PeerSystem system;
        EXPECT_EQ(system.Load(JoinPath(SOURCE_DIR, "tests/peer/" + peer + ".peer")), "");
        return system;
    }
    // `setup`: keys of that section, which go before the usual ones. `more`: the lines that follow.
    void WriteSettings(std::map<std::string, std::string> setup, const std::string& more = "")
    {
        setup.insert({{"Port", "/dev/simulated"},
                      {"Distributor", "Kim, 50%"},
                      {"Installer", "Lee"},
                      {"ModelName", "Roof"},
                      {"SiteName", "Tower"}});
        std::string settings = "[Setup]\n";
        for (const auto& [key, value] : setup)
            settings += key + "=" + value + "\n";
        ReplaceWholeFile(home / "VARO.ini", settings + more);
    }
    // The unit at the port, and the settings that fit it.
    void Plug(const PeerSystem& system, const std::string& more = "")
    {
        WriteSettings(system.settings, more);
        unit.emplace(system);
        line.emplace(g_Parser.m_CommPort, *unit);
    }
    // From here on the engineer confirms the model when he is asked, and waits for what takes long.
    void Launch(int mode = kMonitoring)
    {
        InDialog([mode](Window& runMode) { Probe::Click(*runMode.Child(mode)); });
        ASSERT_TRUE(varo.emplace().InitInstance());
        varo->Frame().Resize(CMainFrame::kPage);
        Probe::WhileModal([this](Window& dialog) {
            if (dynamic_cast<CModelSelect*>(&dialog))
                ConfirmModel(dialog);
            else
                Advance(500);
        });
    }
    void AwaitFirstData()
    {
        for (int second = 0; second < 200 && !g_FirstCycleDone; ++second)
            Advance(1000);
        ASSERT_TRUE(g_FirstCycleDone);
    }

    // Anew, with this simulated unit at the port; without one it only views recordings.
    void Connect(const std::string& peer = "", const std::string& more = "")
    {
        Quit();
        ResetState();
        if (peer.empty()) {
            WriteSettings({}, more);
            return Launch(kOnlyRecordings);
        }
        PeerSystem system = System(peer);
        system.settings["SiteName"] = "Tower " + peer;
        Plug(system, more);
        Launch();
    }
    // The same up to the first data.
    void Start(const std::string& peer = "", const std::string& more = "")
    {
        Connect(peer, more);
        if (peer.empty())
            return;
        Advance(25000);
        ASSERT_TRUE(g_LinkAlive && g_FirstCycleDone);
    }
    void Quit()
    {
        Probe::WhileModal(nullptr);
        if (varo)
            varo->ExitInstance();
        varo.reset();
        line.reset();
    }

    CVAROView& View() { return varo->View(); }
    CZtCheck& Button() { return dynamic_cast<CZtCheck&>(*View().Child(CVAROView::kRecord)); }
    static std::string TextOf(Window& parent, int number)
    {
        for (Window* const child : parent.Children())
            if (auto* const control = dynamic_cast<CZtControl*>(child); control && child->Number() == number)
                return control->GetText();
        return "no such control";
    }
    // What flag, button, file name and status panel say.
    std::string Shown()
    {
        Application::Pump();
        return Format("%d%d %d %s|%s", g_bRecording, g_bPlayback, int(Button().GetCheck()),
                      TextOf(View(), CVAROView::kFileName).c_str(),
                      TextOf(*View().Children()[1], CStateInfo::kLines + 1).c_str());
    }
    template <class Tool>
    Tool* Find()
    {
        for (Window* const window : Probe::PopUps(View()))
            if (auto* const tool = dynamic_cast<Tool*>(window))
                return tool;
        return nullptr;
    }
    // What the errors of the units and the notes say.
    std::string ErrorsAndNotes()
    {
        std::string lines;
        for (Window* const window : Probe::PopUps(View()))
            if (window->IsShown() && dynamic_cast<CAlarmBox*>(window))
                lines += dynamic_cast<CZtLogEdit&>(*window->Child(CAlarmBox::kList)).GetText();
        return lines;
    }
    CDataFile& Player() { return *Find<CDataFile>(); }
    void Press(int button) { Probe::Click(*Player().Child(button)); }

    void Record(int seconds)
    {
        file = home / "Site.csv";
        Probe::Click(Button());
        Advance(seconds * 1000);
        Probe::Click(Button());
    }
    void OpenRecording()
    {
        file = home / "Site_ODU1.csv";
        View().OnMenuCommand(0, 1);
    }
    int Rows() { return int(std::ranges::count(*ReadWholeFile(home / "Site_ODU1.csv"), '\n')) - 7; }

    // Labels and values of all recorded tables, the latter in the display units.
    static std::map<std::string, std::string> Cells()
    {
        std::map<std::string, std::string> cells;
        const auto add = [&](int group, int section, int subs, int rows, int columns) {
            for (int at = 0; at < subs * rows * columns; ++at) {
                const CellPlace place{group, section, at / columns / rows + 1, at / columns % rows + 1,
                                      at % columns + 1};
                const ITEM_VALUE* const cell = place.Find();
                if (!cell || cell->posted.empty())
                    continue;
                std::string& text = cells[Format("%d.%d.%d %d,%d", group, section, place.sub, place.row, place.column)];
                text = cell->posted;
                for (int n = 0; (group == 1 || cell->kind == kTemperature) && n < cell->nCount; ++n)
                    text += Format(" %g", cell->shown[n]);
            }
        };
        for (const int section : {1, 3, 4, 5, 8})
            add(1, section, 2, 21, 6);
        add(1, 2, 1, 64, 19);
        add(5, 1, 1, 51, 71);
        add(7, 1, 1, 64, 17);
        if (CurrentModel().Has(Feature::FddInfo))
            add(11, 1, 1, 14, 2);
        return cells;
    }
    std::string StatusTexts()
    {
        std::string all;
        for (int field = 0; field < 13; ++field)
            all += TextOf(*View().Children()[1], CStateInfo::kFields + field) + '|';
        return all;
    }

    std::optional<Peer> unit;
    std::optional<PeerLine> line;
    std::optional<CVARO8> varo;
};
