#include "monitor/GraphItems.h"
#include "monitor/GraphAxes.h"
#include "proto/ItemCollector.h"
#include "proto/ModelTable.h"
#include "proto/SystemState.h"

#include <gtest/gtest.h>

#include <numeric>

TEST(GraphItems, KeysAndAddresses)
{
    const GRAPH_ITEM item{4, 2, 3, 5, 0};
    EXPECT_EQ(GraphItemKey(item), 420350u);
    EXPECT_EQ(GraphItemOfKey(420350), item);
    const GRAPH_ITEM last{5, 2, 21, 5, 3};
    EXPECT_EQ(GraphItemOfKey(GraphItemKey(last)), last);

    for (const GRAPH_ITEM& good :
         {GRAPH_ITEM{1, 1, 4, 6}, {2, 1, 8, 19}, {3, 2, 10, 5}, {4, 2, 7, 5}, last, {8, 2, 4, 5}})
        EXPECT_TRUE(CheckItemAddress(good)) << good.section;
    for (const GRAPH_ITEM& bad : {GRAPH_ITEM{0, 1, 1, 1},
                                  {1, 2, 1, 1},
                                  {2, 1, 9, 1},
                                  {4, 1, 0, 1},
                                  {4, 1, 1, 0},
                                  {4, 0, 1, 1},
                                  {4, 1, 1, 6},
                                  {4, 1, 1, 1, 4},
                                  {6, 1, 1, 1},
                                  {7, 1, 1, 1},
                                  {9, 1, 1, 1}})
        EXPECT_FALSE(CheckItemAddress(bad)) << bad.section << ' ' << bad.row;
}

TEST(GraphItems, ChoiceOfTheEngineer)
{
    ItemKeys keys;
    EXPECT_TRUE(AddKey(keys, 410120));
    EXPECT_TRUE(AddKey(keys, 420350));
    EXPECT_TRUE(AddKey(keys, 410120)) << "it is there already";
    EXPECT_EQ(keys.size(), 2u);
    EXPECT_TRUE(SameKeySet(keys, {420350, 410120}));
    EXPECT_FALSE(SameKeySet(keys, {420350}));
    EXPECT_FALSE(SameKeySet(keys, {420350, 410130}));
    EXPECT_FALSE(RemoveKey(keys, 1));

    ResetState();
    g_ItemStore.ClearAll();
    ITEM_MSG label;
    label.nGroup = 1;
    label.nSection = 4;
    label.nColour = 90;
    label.text = "Main valve";
    g_ItemStore.Store(label);
    ApplyGraphSelection(keys);
    ASSERT_EQ(g_GraphItems.size(), 2u);
    EXPECT_EQ(g_GraphItems[0].type, 10);
    EXPECT_EQ(g_GraphItems[1].type, 0) << "without a label yet";
    EXPECT_EQ(CopyGraphSelection(), keys);

    ItemKeys many(130);
    std::iota(many.begin(), many.end(), 410120u);
    ApplyGraphSelection(many);
    EXPECT_EQ(g_GraphItems.size(), kMostGraphItems);
    many.resize(kMostGraphItems);
    EXPECT_FALSE(AddKey(many, many[0]));
    EXPECT_TRUE(RemoveKey(many, many[0]));
    EXPECT_TRUE(AddKey(many, 1));
}

TEST(GraphAxes, RangesByModelAndUnits)
{
    EXPECT_EQ(AxisKindOfType(3), kTempAxis);
    EXPECT_EQ(AxisKindOfType(4), kTempAxis);
    EXPECT_EQ(AxisKindOfType(10), kPulseAxis);
    EXPECT_EQ(AxisKindOfType(16), kStageAxis);
    for (int none : {-1, 0, 6, 7, 17, 19})
        EXPECT_EQ(AxisKindOfType(none), -1) << none;

    for (const auto& [unit, top] : {std::pair{1, 520}, {2, 36}, {0, 3600}}) { // psi, kgf/cm2, kPa
        g_Setup.Press = unit;
        EXPECT_EQ(GetAxis(kPressAxis, false).fMax, top);
        EXPECT_EQ(InitAxisSettings()[kPressAxis].max, top);
    }
    EXPECT_EQ(GetAxis(kPulseAxis, true).fMax, 460);
    EXPECT_EQ(GetAxis(kPulseAxis, false).fMax, 2000);
    EXPECT_EQ(GetAxisBand(12).on, GetAxisBand(10).on) << "further lines share the last band";

    ResetState();
    g_Proto.nModelType = Type::Monobloc; // smaller in the trend graphs alone
    EXPECT_EQ(InitAxisSettings()[kPulseAxis].max, 2000);
    g_Proto.nModelType = Type::SinglePressure;
    EXPECT_EQ(InitAxisSettings()[kPulseAxis].max, 460);
}
