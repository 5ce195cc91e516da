#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "proto/ItemCollector.h"
#include "proto/ItemPosting.h"
#include "proto/Measure.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

#include <gtest/gtest.h>

#include <map>

namespace
{
class Items : public testing::Test
{
protected:
    void SetUp() override
    {
        ResetState();
        g_ItemQueue.RemoveAll();
        g_ItemStore.ClearAll();
        g_Setup.Calory = 1;
        SetText("TXT_WORD", "Suction\\ntemp.");
        SetText("TXT_NUMBER", "12 units");
    }
};

ITEM_MSG PostAndPop(ItemAddress item, std::string_view text)
{
    g_ItemQueue.Post(item, text);
    ITEM_MSG got;
    EXPECT_EQ(g_ItemQueue.Pop(got), 1);
    return got;
}

TEST_F(Items, ReadsValuesAsTheirKindSays)
{
    struct Case {
        int kind, unit;
        const char* text;
        std::uint32_t error;
        int values;
        float last; // of the values read
    };
    const Case cases[] = {
        {0, 0, "1/2/3/4", 0, 4, 4},
        {0, 0, "1/2\n-3.5", 0, 3, -3.5f},
        {0, 0, "1/2/3/4/5", kBadValues, 4, 4},
        {0, 0, "/5", kBadValues, 0, 0},
        {0, 0, "5/", kBadValues, 1, 5},
        {0, 0, "5/ /6", kBadValues, 1, 5},
        {0, 0, "Info", 0, 1, 0},
        {0, 8, "1", 0, 1, 1},
        {0, 9, "1", kBadUnit, 1, 1},
        {3, 90, "1", kBadUnit, 1, 1},
        {2, 0, "2", 0, 1, 2},
        {2, 0, "1/3", kBadOnOff, 2, 3},
        {17, 0, "-1", 0, 1, -1},
        {17, 0, "8", kBadMode, 1, 8},
        {17, 0, "3/4", kBadValues, 1, 3},
        {18, 0, "7", kBadFan, 1, 7},
        {19, 85, "TXT_WORD", 0, 1, 0},
        {19, 85, "TXT_MISSING", kNoText, 1, 0},
        {20, 100, "", 0, 1, 0},
        {21, 0, "x", kBadKind, 1, 0},
    };
    for (const Case& c : cases) {
        const ITEM_MSG got = PostAndPop({1, 2, 1, 1205, c.kind, c.unit, 0}, c.text);
        SCOPED_TRACE(std::to_string(c.kind) + " \"" + c.text + '"');
        EXPECT_EQ(got.Good(), c.error == 0);
        EXPECT_EQ(got.status & ~1u, c.error);
        EXPECT_EQ(got.nValues, c.values);
        if (c.values)
            EXPECT_EQ(got.fValue[std::size_t(c.values - 1)], c.last);
        EXPECT_EQ(got.nRow, 11);
        EXPECT_EQ(got.nColumn, 4);
    }
    EXPECT_EQ(PostAndPop({1, 2, 1, 5, 19, 85, 0}, "TXT_WORD").GetText(), "Suction\ntemp.");
    EXPECT_EQ(PostAndPop({1, 2, 1, 5, 19, 85, 0}, "TXT_NUMBER").GetInt(), 12);
    EXPECT_EQ(PostAndPop({1, 2, 1, 5, 19, 85, 0}, "TXT_WORD").nColour, 85);
}

TEST_F(Items, ConvertsToTheUnitsOfTheEngineer)
{
    struct Case {
        int kind;
        const char* text;
        int temp, press, flux, calory, type;
        const char* shown;
    };
    const Case cases[] = {
        {3, "23.5", 0, 0, 0, 1, Type::Aeris5, "23.5"},
        {3, "23.5", 1, 0, 0, 1, Type::Aeris5, "74.30"},
        {3, "-40/0\n100", 1, 0, 0, 1, Type::Aeris5, "-40.00/32.00\n212.00"},
        {4, "5", 1, 0, 0, 1, Type::Aeris5, "9.00"},
        {5, "689.473/0", 0, 1, 0, 1, Type::Aeris5, "100.00/0.00"},
        {5, "98.0665", 0, 2, 0, 1, Type::Aeris5, "1.00"},
        {3, "-/10\n-", 1, 0, 0, 1, Type::Aeris5, "-/50.00\n-"}, // units that are silent
        {8, "1", 0, 0, 1, 1, Type::Aeris5, "4.40"},
        {7, "15", 0, 0, 0, 0, Type::Aeris5, "4.00"},
        {7, "15", 0, 0, 0, 0, Type::SinglePressure, "4.40"},
        {7, "9999", 0, 0, 0, 0, Type::Aeris5, "-"}, // no rating is known
        {6, "23", 0, 0, 0, 0, Type::Aeris5, "7.30"},
        {3, "4.35", 0, 0, 0, 1, Type::Aeris5, "4.35"},
        {4, "2.75", 1, 0, 0, 1, Type::Aeris5, "4.95"}, // no last digit lost to the binary form
    };
    for (const Case& c : cases) {
        SetModelType(c.type);
        g_Setup.Temp = c.temp;
        g_Setup.Press = c.press;
        g_Setup.Flux = c.flux;
        g_Setup.Calory = c.calory;
        EXPECT_EQ(PostAndPop({1, 4, 1, 203, c.kind, 0, 0}, c.text).GetText(), c.shown) << c.kind << ' ' << c.text;
    }
}

TEST_F(Items, QueueKeepsOrderDropsTheNewestAndWrapsItsNumbers)
{
    for (int n = 0; n <= CItemPosting::kLimit; ++n)
        g_ItemQueue.Post({117, 1, 1, 10000 + n % 7, 0, 0, 0}, std::to_string(n));
    EXPECT_EQ(g_ItemQueue.GetCount(), CItemPosting::kLimit);
    ITEM_MSG got;
    for (int n = 0; n < CItemPosting::kLimit; ++n) {
        ASSERT_EQ(g_ItemQueue.Pop(got), 1);
        ASSERT_EQ(got.GetInt(), n);
        ASSERT_EQ(got.nGroup, 17);
        ASSERT_EQ(got.nCode, n % 7);
    }
    EXPECT_EQ(g_ItemQueue.Pop(got), 0);
    EXPECT_EQ(PostAndPop({99, 99, 0, 0, 0, 0, 0}, "").bMarker, 1);
    EXPECT_EQ(PostAndPop({0, 1, 1, 101, 0, 0, 0}, "1").status & ~1u, kBadGroup);
}

TEST_F(Items, StoreKeepsValuesLabelsAndColoursByPlace)
{
    auto store = [](ItemAddress item, std::string_view text) { g_ItemStore.Store(PostAndPop(item, text)); };

    store({1, 2, 1, 305, 0, 0, 0}, "1.2/3.4");
    const ITEM_VALUE* cell = g_ItemStore.Find(1, 2, 1, 3, 5);
    ASSERT_TRUE(cell);
    EXPECT_EQ(cell->nCount, 2);
    EXPECT_EQ(cell->posted, "1.2,3.4");
    EXPECT_FLOAT_EQ(cell->shown[1], 3.4f);

    store({1, 2, 1, 7, 19, 83, 0}, "TXT_NUMBER"); // header of a column
    EXPECT_EQ(g_ItemStore.GetText(1, 2, 1, 64, 7), "12 units");
    EXPECT_EQ(g_ItemStore.GetColour(1, 2, 1, 9, 7), 3);

    store({1, 1, 1, 103, 19, 92, 7}, "TXT_WORD"); // a pair: label and value beside it
    store({1, 1, 1, 104, 12, 3, 7}, "50");
    EXPECT_EQ(g_ItemStore.GetText(1, 1, 1, 1, 4), "Suctiontemp.");
    EXPECT_EQ(g_ItemStore.GetColour(1, 1, 1, 1, 4), 12);

    g_Setup.Temp = 1;
    store({1, 5, 2, 203, 3, 8, 0}, "23.5"); // converted value, text as it came
    cell = g_ItemStore.Find(1, 5, 2, 2, 3);
    ASSERT_TRUE(cell);
    EXPECT_FLOAT_EQ(cell->shown[0], 74.3f);
    EXPECT_EQ(cell->posted, "23.5");
    EXPECT_EQ(cell->colour, 8);

    // One record takes all items in turn. A text has no value, whatever stood there before.
    ITEM_MSG item;
    g_ItemQueue.Post({1, 5, 2, 203, 3, 8, 0}, "23.5");
    g_ItemQueue.Post({6, 1, 1, 202, 19, 0, 0}, "TXT_WORD");
    while (g_ItemQueue.Pop(item))
        g_ItemStore.Store(item);
    EXPECT_EQ(g_ItemStore.Find(6, 1, 1, 2, 2)->shown[0], 0);

    store({7, 1, 1, 3302, 0, 0, 0}, "9");
    EXPECT_FALSE(g_ItemStore.Find(7, 1, 1, 33, 2));
    bExistNEWHRU = 1;
    EXPECT_TRUE(g_ItemStore.Find(7, 1, 1, 33, 2));

    // Other display units: the same values once more.
    store({1, 1, 1, 304, kTemperature, kCheckWatch}, "10.0/20.0\n30.0");
    g_Setup.Temp = 0;
    g_ItemStore.PostAgain();
    std::map<int, std::string> shown;
    while (g_ItemQueue.Pop(item))
        shown[item.nSection * 10000 + item.nCode] = item.GetText() + ' ' + std::to_string(item.nUnit);
    EXPECT_EQ(shown[1'0304], "10.0/20.0\n30.0 4");
    EXPECT_EQ(shown[5'0203], "23.5 8");

    std::string padded;
    EXPECT_TRUE(g_ItemStore.GetTextPadded(1, 2, 1, 3, 5, padded, 4));
    EXPECT_EQ(padded, "1.2,3.4,,");

    // Nothing outside the tables is touched or found.
    for (const int code : {0, 99, 101, 6601, 9999, 320})
        for (int group = 1; group <= 17; ++group)
            for (int section = 0; section <= 9; ++section) {
                store({group, section, 3, code, 0, 0, 0}, "1");
                g_ItemStore.Find(group, section, 9, code / 100, code % 100);
                g_ItemStore.GetText(group, section, 0, code / 100, code % 100);
                g_ItemStore.GetColour(group, section, 2, code, code);
            }

    g_ItemStore.ClearAll();
    EXPECT_EQ(g_ItemStore.Find(1, 2, 1, 3, 5)->nCount, 0);
    EXPECT_EQ(g_ItemStore.GetText(1, 2, 1, 1, 7), "");
}

TEST_F(Items, StoreFindsTheBlockOfASpecialIndoorUnit)
{
    auto store = [](int code, int unit, std::string_view text) {
        g_ItemStore.Store(PostAndPop({5, 1, 1, code, 20, unit, 0}, text));
    };
    g_System.SpecialIduCount[kDXC] = 2;
    g_System.SpecialIduCount[kSHOWCASE] = 3;
    store(101, 99, "DXC");
    store(104, 99, "SHOWCASE");
    EXPECT_EQ(g_ItemStore.GetText(5, 1, 1, 1, 5), "SHOWCASE"); // whatever was asked for before
    const char* expected[] = {"DXC", "DXC", "DXC", "SHOWCASE", "SHOWCASE", "SHOWCASE", "SHOWCASE", ""};
    for (int column = 1; column <= 8; ++column)
        EXPECT_EQ(g_ItemStore.GetText(5, 1, 1, 1, column), expected[column - 1]) << column;
    EXPECT_EQ(g_ItemStore.GetColour(5, 1, 1, 1, 6), 19);
}

// A unit of another kind moves their blocks to the right, and later ones back over labels.
TEST_F(Items, WhatWasAValueCanBecomeALabel)
{
    const auto post = [] {
        std::vector<std::string> texts;
        for (ITEM_MSG item; g_ItemQueue.Pop(item);)
            texts.push_back(item.GetText());
        return texts;
    };
    g_Setup.Temp = 1;
    g_System.SpecialIduCount[kWHU] = 2;
    g_SpecialIduList[kWHU] = {0, 4, 5};
    const ITEM_VALUE& cell = *g_ItemStore.Find(5, 1, 1, 3, 3);
    for (int n = 0; n < 2; ++n) {
        g_ItemStore.Store(PostAndPop({5, 1, 1, 303, kTemperature}, "20.0"));
        EXPECT_TRUE(cell.key.empty() && cell.of == IduId(5) && cell.Number(0) == 68.f);
        g_ItemStore.PostAgain();
        EXPECT_EQ(post(), std::vector<std::string>{"68.00"});

        g_ItemStore.Store(PostAndPop({5, 1, 1, 303, kTextKey, 83, Measure::kDarkRow}, "TXT_NUMBER"));
        EXPECT_EQ(cell.posted, "12 units");
        EXPECT_FALSE(cell.Number(0) || cell.of) << "the label would go with the unit";
        g_ItemStore.PostAgain();
        g_ItemStore.PostBlanks();
        EXPECT_EQ(post(), std::vector<std::string>());
    }
}

TEST_F(Items, ARecordingNamesTheShowcases)
{
    SetModelType(Type::Jorin);
    g_Setup.Calory = 0;
    g_bPlayback = 1;
    g_SpecialIduPlayList[kSHOWCASE][0] = 2;
    for (int unit = 1; unit <= 3; ++unit)
        EXPECT_FLOAT_EQ(PostAndPop({1, 2, 1, unit * 100 + 2, kCapacity}, "36").fConverted[0], unit == 2 ? 10.5F : 10);
}

TEST_F(Items, TimeStampCountsSecondsOfTheMonth)
{
    ManualClock clock({2026, 3, 2, 9, 1, 5, 1});
    SetClock(&clock);
    g_ItemStore.SetTimeStamp(-1);
    EXPECT_EQ(g_ItemStore.GetTimeStamp(), ((2 * 24 + 9) * 60 + 1) * 60 + 5);
    SetClock(nullptr);
}
} // namespace
