// The heat-recovery windows down to their table, and the two windows that no menu opens.

#include "proto/UnitReports.h"
#include "res/Ids.h"
#include "tests/tools/ToolTest.h"
#include "tools/hru/HRUSearch.h"
#include "tools/hru/HRUSet.h"
#include "tools/service/AutoCheck.h"
#include "tools/service/FDDControl.h"

#include <utility>

namespace
{
class HruWindows : public ToolWindow
{
};
class CheckWindows : public ToolWindow
{
};

void Choose(CZtTinyCombo& list, int item)
{
    Probe::Click(list);
    Probe::Click(list.GetList(), {20, 3 + 22 * item + 11});
}

std::string Enabled(Window& window, int first, int count)
{
    std::string marks;
    for (int n = 0; n < count; ++n)
        marks += window.Child(first + n)->IsEnabled() ? 'x' : '.';
    return marks;
}

TEST_F(HruWindows, SettingKeepsTheAddressesOfEachUnit)
{
    using W = CHRUSet;
    Connect(Type::Aeris5_HR, {1, 3, 16});
    W window;
    Open(window);
    Choose(window.UnitList(), 15);
    Click(window, {W::kPipe + 1});
    EXPECT_EQ(Enabled(window, 1521, 8), "x.......");
    Click(window, {W::kZoning + 1});
    EXPECT_EQ(Enabled(window, 1520, 10), ".xxxxxxxx.");
    int field = 1521;
    for (const char* text : {"1a", "0x1B", " 1C", "", "FF"})
        window.Sheet().Edit(field++).SetText(text);
    Click(window, {W::kPipe + 3});
    for (const std::string wrong : {"G1", "1O", "1FF", "-1"}) {
        window.Sheet().Edit(field).SetText(wrong);
        if (wrong == "G1")
            Choose(window.UnitList(), 0);
        else
            Click(window, {W::kSave});
        EXPECT_EQ(std::exchange(boxes, {}),
                  std::vector{GetText("TXT_ERROR_OVER_RANGE") + "\n" + wrong + " (0 ... FF)"});
        EXPECT_EQ(window.UnitList().GetTopIndex(), 15);
        EXPECT_EQ(g_HRUTable[15].nSetPipes, 0);
    }
    window.Sheet().Edit(field).SetText("0");
    Choose(window.UnitList(), 0);
    EXPECT_EQ(window.Sheet().Edit(1521).GetText(), "0");
    Choose(window.UnitList(), 15); // he has looked at another one before he saves
    Click(window, {W::kSave, W::kSave});
    EXPECT_EQ(boxes.size(), 1u) << "the unit does not report its other pipes";
    EXPECT_EQ(std::vector(g_HRUTable[15].aSetIdu[1], g_HRUTable[15].aSetIdu[1] + 6),
              (std::vector{0x1A, 0x1B, 0x1C, 0, 0xFF, 0}));
    EXPECT_EQ((std::array{g_nHruSetIndex, g_HRUTable[15].nSetPipes, g_HRUTable[15].nSetZoning}),
              (std::array{15, 0b0101, 0b0100}));

    window.Show(false);
    window.Show();
    EXPECT_EQ(window.Sheet().Edit(1521).GetText(), "1A");
    Click(window, {W::kPipe + 1});
    EXPECT_EQ(Enabled(window, 1521, 8), "........");

    g_System.UnitOfHRU = 3;
    Advance(1000);
    Choose(window.UnitList(), 2);
    Choose(window.UnitList(), 3); // which is not there
    EXPECT_EQ(window.UnitList().GetTopIndex(), 2);
}

TEST_F(HruWindows, SettingListsWhatNoPipeHas)
{
    using W = CHRUSet;
    Connect(Type::Aeris5_HR, {1, 64, 16});
    for (int n = 1; n <= 64; ++n)
        g_IduStatus[n].nCentral = 0xA0 + n;
    W window;
    Open(window);
    Click(window, {W::kPipe, W::kPipe + 1, W::kZoning + 1});
    Portray(window, "hru-set-64");
    const auto text = [&](int number) { return window.Sheet().Label(number).GetText(); };
    g_System.UnitOfIDU = 3;
    g_IduStatus[1].nCentral = 0;
    g_HRUTable[7].aStoredIdu[3][7] = 0xA2;
    Advance(1000);
    EXPECT_EQ(text(W::kUnsettled) + "|" + text(W::kUnsettled + 1) + "|" + text(W::kAllSet), "A3||");
    EXPECT_EQ(text(W::kUnsettledTitle), "Not set by VARO") << "it may have its pipe";
    for (HRU_RECORD& unit : g_HRUTable)
        std::ranges::fill(unit.reported, std::array<int, 8>());
    Advance(1000);
    EXPECT_EQ(text(W::kUnsettledTitle) + "|" + text(W::kUnsettled), "IDUs not set|A3");
    g_HRUTable[9].reported[6]->front() = 3;
    Advance(1000);
    EXPECT_EQ(text(W::kUnsettled) + "|" + text(W::kAllSet), "|All are set");
    g_System.UnitOfIDU = 1;
    const IduMode told = std::exchange(g_IduStatus[1].runMode, IduMode::Unknown);
    Advance(1000);
    EXPECT_EQ(text(W::kUnsettled) + "|" + text(W::kAllSet), "|") << "nobody knows its address yet";
    g_IduStatus[1].runMode = told;
    Advance(1000);
    EXPECT_EQ(text(W::kUnsettled) + "|" + text(W::kAllSet), "|All are set");
    Portray(window, "hru-set-1");
}

TEST_F(HruWindows, SearchModeFollowsTheTemperatures)
{
    using W = CHRUSearch;
    const struct {
        float outdoors, rooms;
        W::Operation mode;
    } cases[] = {
        {20, 25, W::kMixed},   {35, 32, W::kMixed},    {20, 22, W::kHeating}, {15, 20, W::kHeating},
        {10, 30, W::kCooling}, {-15, 20, W::kCooling}, {36, 25, W::kOff},     {-16, 25, W::kOff},
        {20, 19, W::kOff},     {10, 33, W::kOff},
    };
    Connect(Type::Aeris5_HR, {2, 4, 3});
    g_IduStatus[2].fAir = 300;
    g_IduStatus[4] = {}; // has not reported
    for (const auto& c : cases) {
        g_OduStatus[0].fOutdoorAir = c.outdoors - 4;
        g_OduStatus[1].fOutdoorAir = c.outdoors + 4;
        g_IduStatus[1].fAir = c.rooms + 2;
        g_IduStatus[3].fAir = c.rooms - 2;
        EXPECT_EQ(W::ChooseSearchMode(), c.mode) << c.outdoors << " " << c.rooms;
    }
    // A unit that is dead tells no temperature, and nor does one that has not reported since the link was lost.
    g_OduStatus[0].fOutdoorAir = 10;
    g_OduStatus[1].fOutdoorAir = 220;
    g_IduStatus[1].fAir = g_IduStatus[3].fAir = 30;
    NoteAbsent(OduId(1));
    EXPECT_EQ(W::ChooseSearchMode(), W::kCooling);
    BeginGap();
    NoteReport(IduId(1));
    EXPECT_EQ(W::ChooseSearchMode(), W::kOff) << "no outdoor unit is heard";
    Connect(Type::AerisS_HR, {1, 4, 3}); // its outdoor air is not read, and 0 degrees would mean cooling
    g_OduStatus = {};
    W window;
    Open(window);
    Click(window, {W::kHeat, W::kAutomatic});
    EXPECT_EQ(boxes, std::vector{GetText("TXT_SEARCH_UNKNOWN_MODE")});
    EXPECT_EQ((std::array{g_HRUTable[2].nOperation, g_HRUTable[3].nOperation}), (std::array{2, 0}));
}

TEST_F(HruWindows, SearchMarksFollowPipesAndBoxes)
{
    using W = CHRUSearch;
    Connect(Type::Aeris5_HR, {1, 4, 3});
    W window;
    Open(window);
    const HRU_RECORD& second = g_HRUTable[1];
    constexpr int kBox = W::kZoneBox + 4;
    Click(window, {kBox, kBox + 3, W::kMorePipes + 1, W::kBoth});
    EXPECT_EQ((std::array{second.nPipeCount, second.nZoningBits}), (std::array{4, 9}));
    Click(window, {W::kLessPipes + 1, W::kLessPipes + 1});
    EXPECT_EQ((std::array{second.nPipeCount, second.nZoningBits}), (std::array{2, 8}));
    EXPECT_EQ(Enabled(window, kBox, 12), "xx..xxxx....");
    Portray(window, "hru-search-3");
    Click(window, {W::kAllZoned + 1});
    EXPECT_EQ(second.nZoningBits, 12);
    EXPECT_EQ(Enabled(window, kBox, 4), "....");
    Click(window, {W::kLessCoolOnly});
    for (int press = 0; press < 16; ++press)
        Click(window, {W::kMoreHeatOnly});
    EXPECT_EQ((std::array{g_nHruCoolOnly, g_nHruHeatOnly}), (std::array{0, 15}));
    Click(window, {W::kDefault});
    EXPECT_EQ((std::array{second.nPipeCount, second.nZoningBits, second.nOperation, g_nHruHeatOnly}),
              (std::array{4, 0, 0, 0}));
    EXPECT_EQ(Enabled(window, kBox, 4), "xxxx");
    g_System.UnitOfHRU = 16;
    Click(window, {W::kCool, W::kAllZoned + 5});
    Portray(window, "hru-search-16");
}

TEST_F(CheckWindows, SensorCheckCountsAndLatches)
{
    using W = CAutoCheck;
    Connect(Type::Aeris5, {3, 20, 0});
    for (IDU_STATUS& unit : g_IduStatus)
        unit.valveCheck = {1, 1};
    for (ODU_STATUS& unit : g_OduStatus)
        std::ranges::fill(unit.aSensorCheck, SELF_CHECK{1, 1});
    W window;
    Open(window);
    Click(window, {W::kSelectAll, W::kIduBox + 3, W::kStart});
    Advance(4000);
    g_IduStatus[2].valveCheck.nResult = g_OduStatus[1].aSensorCheck[2].nResult = 2;
    g_IduStatus[3].valveCheck.nState = 0;
    Advance(1000);
    EXPECT_EQ(window.PictureOf(W::kIduResult + 1), 2696);
    EXPECT_EQ(window.PictureOf(W::kIduState + 2), 2697);
    g_IduStatus[2].valveCheck = g_IduStatus[3].valveCheck = {1, 1};
    const auto icons = [&](int first, int count) {
        std::vector<int> pictures;
        for (int n = 0; n < count; ++n)
            pictures.push_back(window.PictureOf(first + n));
        return pictures;
    };
    Advance(4000);
    EXPECT_EQ(icons(W::kIduIcon, 4), (std::vector{2691, 2692, 2691, 2691}));
    Advance(1000);
    EXPECT_EQ(icons(W::kIduIcon, 4), (std::vector{2693, 2692, 2691, 2691}));
    Advance(19000);
    EXPECT_EQ(icons(W::kOduIcon, 2), (std::vector{2688, 2689}));
    Advance(1000);
    EXPECT_EQ(icons(W::kOduIcon, 2), (std::vector{2690, 2689}));
    EXPECT_EQ(icons(W::kIduIcon, 4), (std::vector{2693, 2692, 2693, 2691}));
    Portray(window, "sensor-check");

    Click(window, {W::kRefresh});
    EXPECT_EQ(icons(W::kIduIcon, 2), (std::vector{2691, 2691}));
    EXPECT_EQ(g_OduStatus[1].aSensorCheck[2].nResult, 0);
    SetModelType(Type::SinglePressure); // judges by the pipe sensor alone
    g_OduStatus[1].aSensorCheck[1] = {1, 1};
    Click(window, {W::kSelectAll, W::kStart});
    Advance(30000);
    EXPECT_EQ(icons(W::kOduIcon, 2), (std::vector{2688, 2690}));
    EXPECT_EQ(icons(W::kOduState + 3, 3), (std::vector{2695, 2698, 2695}));
}

TEST_F(CheckWindows, FaultDetectionKeepsItsChoices)
{
    using W = CFDDControl;
    W window;
    Open(window);
    Choose(static_cast<CZtTinyCombo&>(*window.Child(W::kCheck)), 1);
    Click(window, {W::kHeating, W::kControl, W::kStart, W::kSetting, W::kCancel});
    Portray(window, "fault-detection");
    Click(window, {W::kClose});
    EXPECT_FALSE(window.IsShown());
    Open(window);
    EXPECT_TRUE(window.ChosenCheck() == 1 && window.IsHeating());
    EXPECT_FALSE(AnyControlRequest());
}
} // namespace
