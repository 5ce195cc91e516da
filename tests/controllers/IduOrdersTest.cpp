#include "controllers/link/IduOrder.h"

#include "platform/core/Clock.h"
#include "proto/State.h"
#include "proto/UnitReports.h"

#include <gtest/gtest.h>

#include <vector>

namespace
{
using enum IduMode;
constexpr int kUnit = 3;

struct Report {
    IduMode mode;
    int fan;
    // from then on
    IduSetting setting;
    bool awaited = false;
};

class IduOrders : public testing::Test
{
protected:
    IduOrders()
    {
        SetClock(&clock);
        ResetState();
        Hear(Cool);
    }
    ~IduOrders() override { SetClock(nullptr); }

    void Hear(IduMode mode)
    {
        clock.Advance(1000);
        NoteReport(IduId(kUnit));
        NoteIduReport(kUnit, mode);
    }

    ManualClock clock;
    IduOrder order;
};
} // namespace

TEST_F(IduOrders, ASwitchInTheRoomThatIsToldBeforeTheFrameLeaves)
{
    const struct {
        const char* what;
        IDU_COMMAND command;
        bool goesOut;
    } cases[] = {
        {"another temperature starts nobody", {.nSelected = 1, .runMode = Cool, .keepsMode = true}, false},
        {"START, which goes out at once", {.nSelected = 1, .runMode = Cool}, true},
        {"STOP", {.nSelected = 1, .runMode = Stop}, true},
    };
    for (const auto& c : cases) {
        Hear(Cool);
        g_IDUCommand[kUnit - 1] = c.command;
        order.Add();
        Hear(Stop);
        order.YieldToRooms();
        EXPECT_EQ(order.Unsent().any(), c.goesOut) << c.what;
        order.Drop(order.Unsent());
    }
}

TEST_F(IduOrders, PressingStartAgainAndAgainHoldsUpNoRoom)
{
    for (IDU_COMMAND& command : g_IDUCommand)
        command = {.nSelected = 1, .runMode = Cool};
    for (int group = 0; group < 8; ++group) {
        clock.Advance(2000);
        order.Add();
        EXPECT_EQ(order.NextGroup(GroupOfEight), group);
        order.OnSent(GroupOfEight(group), true);
    }
}

// Units report late, some blow as they like, and somebody may be in the room.
TEST(IduReports, WhatAUnitDoesBehindAnOrder)
{
    const struct {
        const char* what;
        std::vector<Report> before; // the order to cool at speed 3
        bool gap;                   // behind it
        std::vector<Report> after;  // every 8 s
    } cases[] = {
        {"it is late",
         {{Stop, 0, {Stop, 0}}},
         false,
         {{Stop, 0, {Cool, 3}}, {Cool, 3, {Cool, 3}}, {Stop, 0, {Stop, 0}}}},
        {"it has its own fan, and is switched off in its room",
         {{Stop, 0, {Stop, 0}}},
         false,
         {{Stop, 0, {Cool, 3}}, {Cool, 1, {Cool, 1}}, {Stop, 0, {Stop, 0}}}},
        {"the same, and it ran before",
         {{Cool, 1, {Cool, 1}}},
         false,
         {{Cool, 1, {Cool, 3}}, {Stop, 0, {Stop, 0}, true}, {Stop, 0, {Stop, 0}, true}, {Cool, 1, {Cool, 1}}}},
        {"switched off in a pause, or late",
         {{Stop, 0, {Stop, 0}}},
         true,
         {{Stop, 0, {Stop, 0}, true}, {Cool, 3, {Cool, 3}}}},
    };
    for (const auto& c : cases) {
        ManualClock clock;
        SetClock(&clock);
        ResetState();
        const auto hear = [&](const std::vector<Report>& reports) {
            for (const Report& report : reports) {
                clock.Advance(8000);
                NoteReport(IduId(kUnit));
                g_IduStatus[kUnit].nFan = report.fan;
                NoteIduReport(kUnit, report.mode);
                const IduSetting setting = SettingOfIdu(kUnit);
                const auto number = &report - reports.data();
                EXPECT_EQ(setting.mode, report.setting.mode) << c.what << ", report " << number;
                EXPECT_EQ(setting.fan, report.setting.fan) << c.what << ", report " << number;
                EXPECT_EQ(IsIduAwaited(kUnit), report.awaited) << c.what << ", report " << number;
            }
        };
        hear(c.before);
        NoteIduOrder(kUnit, {.nFan = 3, .runMode = Cool});
        if (c.gap)
            BeginGap();
        hear(c.after);
        SetClock(nullptr);
    }
}
