#include "monitor/SampleQueue.h"

#include "platform/core/Text.h"
#include "proto/ItemCollector.h"
#include "proto/State.h"
#include "proto/UnitReports.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace
{
class Samples : public testing::Test
{
protected:
    void SetUp() override { ResetState(); }
    void Sample(int time, float value)
    {
        g_ItemStore.SetTimeStamp(time);
        queue.BeginRow();
        queue.PutBuffer(0, value);
        queue.EndRow();
    }
    std::string Values()
    {
        std::string values;
        for (int row = 0; row < queue.GetCount(); ++row)
            values += std::isnan(queue.GetData(0, row)) ? "-" : Format("%g", double(queue.GetData(0, row)));
        values.erase(std::ranges::unique(values, [](char a, char b) { return a == '-' && b == '-'; }).begin(),
                     values.end());
        return values;
    }

    SampleQueue queue;
};
constexpr int kHour = 3600, kDay = 24 * kHour;
} // namespace

TEST_F(Samples, AJumpInTimeLeavesAGap)
{
    const struct {
        const char* what;
        int interval, from, to;
        bool gap;
    } cases[] = {
        {"the next row", 2, kDay, kDay + 2, false},
        {"two rows were left out", 2, kDay, kDay + 6, false},
        {"the computer has slept", 2, kDay, kDay + 30, true},
        {"for a day", 2, kDay, 2 * kDay, true},
        {"midnight", 2, 2 * kDay - 1, 2 * kDay + 1, false},
        {"the turn of the month", 2, 32 * kDay - 1, kDay + 1, false},
        {"midnight in a recording", 2, kDay - 1, 1, false},
        {"the clock is put back by three seconds", 2, 1000, 999, false},
        {"back in a recording", 2, 10 * kHour, 9 * kHour, true},
        {"a recording with a row a minute", 60, kHour, kHour + 60, false},
        {"on in this recording", 60, kHour, 2 * kHour, true},
    };
    for (const auto& c : cases) {
        ASSERT_TRUE(queue.Create(7200, 1, c.interval, 1));
        Sample(c.from, 1);
        Sample(c.to, 2);
        EXPECT_EQ(Values(), c.gap ? "1-2" : "12") << c.what;
        constexpr int kSeen = 20; // rows; less is no pixel where two hours are shown
        EXPECT_EQ(queue.GetCount() > kSeen, c.gap) << c.what;
    }
    EXPECT_EQ(queue.Duration(0, queue.GetCount() - 1), kHour);
    EXPECT_EQ(queue.Duration(0, queue.GetCount()), kHour + 60) << "with the next row";
    Sample(kHour, 3);
    EXPECT_EQ(queue.Duration(0, queue.GetCount() - 1), kHour) << "back again";
}

TEST_F(Samples, WhatMayBeOfAnotherMachineGoes)
{
    ASSERT_TRUE(queue.Create(100, 1, 2, 1));
    Sample(10, 1);
    Sample(12, 2);
    queue.ForgetOtherMachine();
    EXPECT_EQ(Values(), "12") << "nothing has happened";
    NoteBreak();
    Sample(14, 3);
    Sample(300, 4);
    queue.ForgetOtherMachine();
    EXPECT_EQ(Values(), "3-4");
    EXPECT_EQ(queue.GetTimeStamp(0), 14);
    queue.ForgetOtherMachine();
    EXPECT_EQ(Values(), "3-4");
    NoteBreak();
    Sample(600, 5);
    queue.ForgetOtherMachine();
    EXPECT_EQ(Values(), "5") << "no gap at the beginning";
    NoteBreak();
    queue.ForgetOtherMachine();
    EXPECT_EQ(Values(), "");
}
