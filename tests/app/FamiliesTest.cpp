#include "tests/app/MainWindow.h"

#include "decoders/odu/Decoders.h"
#include "monitor/Monitoring.h"
#include "proto/LinkState.h"
#include "tests/support/CutTexts.h"
#include "tests/tools/Handling.h"

// The pages of a machine at work, from its page file straight into its decoder: every item finds its place in the
// windows and every text fits. The pictures are for people to look at.
namespace
{
class Families : public MainWindow, public testing::WithParamInterface<const char*>
{
protected:
    void TakeItems()
    {
        std::vector<ITEM_MSG> items;
        for (ITEM_MSG item; g_ItemQueue.Pop(item);)
            items.push_back(item);
        for (const ITEM_MSG& i : items) {
            g_ItemQueue.ResetStored();
            g_ItemQueue.Post({i.nGroup, i.nSection, i.nSub, i.nCode, i.nKind, i.nUnit, i.nFlag}, i.text);
            g_ItemQueue.Notify();
            EXPECT_TRUE(i.Good() && g_ItemQueue.GetStored() == 1)
                << i.nGroup << '.' << i.nSection << '.' << i.nSub << ' ' << i.nCode << " \"" << i.text << '"';
        }
    }

    // `asked`: the first byte of the request
    static void Hand(Decoder& decoder, const PeerBytes& page, int asked)
    {
        std::vector<std::uint8_t> bytes;
        for (const PeerByte& byte : page)
            bytes.push_back(std::uint8_t(byte.value));
        bytes.resize(bytes.size() + 2); // the check
        const FrameBytes b(bytes);
        if (CurrentModel().protocol.framing == Framing::Page13) {
            const int lastSummary = g_Proto.nModelType < 14 ? 115 : 120;
            const int number = asked <= lastSummary - 100 ? asked : b[0] > 64 ? b[0] : 100 + asked;
            if (number == 0)
                g_bOneIduPerPage = b.bit(lastSummary == 120 ? 15 : 13, 7);
            decoder.DecodePage(b, number);
            decoder.SetParser(b, number);
        } else if (g_Setup.bIduLink) {
            const int number = b[0] == 'X' ? b[1] - 1 : b[0] > 64 ? b[0] : 120 + b[0];
            decoder.DecodePage(b, number);
            decoder.SetParser(b, number);
        } else if (CurrentModel().protocol.framing == Framing::Page14) {
            const int number = (b[2] < 100 ? b[3] : b[2]) - 100;
            decoder.DecodeOduPage(b, number);
            decoder.SetParser(b, number);
        } else {
            decoder.DecodeCommandPage(b, b[2], b[3] - 100);
            decoder.SetParser(b, b[2], b[3] - 100);
        }
    }
};

TEST_P(Families, ShowAMachineAtWork)
{
    PeerSystem system;
    ASSERT_EQ(system.Load(JoinPath(SOURCE_DIR, std::string("tests/peer/") + GetParam() + ".peer")), "");
    const int type = ParseInt(GetParam());
    ASSERT_EQ(FindModelType(system.settings["Model1"], system.settings["Model2"]), type);
    g_Setup.Ref = system.settings["Ref"];
    g_Setup.bIduLink = system.settings["Connect"] == "IDU";
    Open(type, {ParseInt(system.settings["UnitOfODU"]), ParseInt(system.settings["UnitOfIDU"]),
                ParseInt(system.settings["UnitOfHRU"])});

    const std::unique_ptr<Decoder> decoder = MakeDecoder(type);
    constexpr int kFirstReport = 0x73;
    const bool pages = system.framing == "page14";
    const int versions = pages ? 0x01 : 0x0B, allData = pages ? 0x02 : 0x0C;
    for (int round = 0; round < 2; ++round) // the first one posts some tables before all their pages have come
        for (const PeerSystem::Answer& answer : system.answers) {
            const int asked = answer.head.empty() ? 0 : answer.head[0].value;
            if (system.framing == "page13"
                    ? asked == 'X' || asked >= kFirstReport
                    : !answer.head.empty() && answer.head[2].value != versions && answer.head[2].value != allData)
                continue;
            for (const PeerBytes& page : answer.turns[0])
                Hand(*decoder, page, asked);
            TakeItems();
        }
    EXPECT_EQ(g_Proto.nModelType, type);

    const std::string name = std::string("family-") + GetParam();
    auto look = [](Window& window, const std::string& picture) {
        Application::Pump();
        EXPECT_EQ(CountCutTexts(window), 0) << picture;
        Probe::KeepPicture(window, picture);
    };
    look(view, name);
    EXPECT_TRUE(dynamic_cast<CZtStatic&>(*Status().Child(CStateInfo::kFields + 3)).Fits()) << "name of the model";
    for (Window* child : view.Pages().Children())
        if (dynamic_cast<CMonitoring*>(child) && g_System.UnitOfODU > 1) {
            for (Point secondTab : {Point{700, 15}, {1000, 15}, {1000, 215}, {700, 285}})
                Probe::Click(*child, secondTab);
            look(view, name + "-2");
        }
    for (Tool tool : {Tool::Emergency, Tool::MiscInfo}) {
        if (tool == Tool::MiscInfo && !CurrentModel().Has(Feature::Engine))
            continue;
        view.OpenTool(tool);
        for (Window* window : Probe::PopUps(view))
            if (window->IsShown())
                Portray(*window, name + (tool == Tool::Emergency ? "-emergency" : "-engine"));
        view.OpenTool(tool);
    }
}

INSTANTIATE_TEST_SUITE_P(Files, Families,
                         testing::Values("5", "6", "7", "16", "17", "22", "24", "26", "26-line", "27", "28", "29", "32",
                                         "35", "36", "36-line", "48", "65", "31", "31-line", "51", "51-line", "55",
                                         "61", "62", "63", "63-line", "64", "64-line", "70"),
                         [](const auto& file) {
                             std::string name = file.param;
                             ReplaceAll(name, "-", "_");
                             return name;
                         });
} // namespace
