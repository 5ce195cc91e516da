#include "platform/core/TimeStamp.h"

#include "platform/core/Clock.h"

#include <gtest/gtest.h>

#include <tuple>
#include <utility>

TEST(TimeStamp, TextsAndNumbers)
{
    for (const auto& [text, t] : {std::pair("1:02:03", 3723),
                                  {"24:00:00", 0},
                                  {":1:2", 0},
                                  {"1:2", 0},
                                  {"1:60:0", 0},
                                  {"-1:0:0", 0},
                                  {"", 0},
                                  {"23:59:59", 86'399}})
        EXPECT_EQ(ZtStrToTimeStamp(text), t) << text;
    for (const auto& [t, flags, text] : {std::tuple(3723, 0, "1:02:03"),
                                         {3723, 3, "01:02:03"},
                                         {3723, 2, "0/01:02:03"},
                                         {3723, 1, "1:2:3"},
                                         {3723, 8, "1:02:03"},
                                         {125, 0, "2:05"},
                                         {59, 0, "59"},
                                         {0, 0, "0"},
                                         {90'061, 0, "1/01:01:01"}})
        EXPECT_EQ(ZtGetStrTimeStamp(t, flags), text);
    EXPECT_EQ(ZtTimeStampToBCD(90'061), 1'010'101u);
    EXPECT_EQ(ZtBCDToTimeStamp(1'010'101), 90'061);
    ManualClock clock({2026, 3, 2, 9, 0, 5, 1});
    SetClock(&clock);
    EXPECT_EQ(ZtGetCurrentTimeStamp(), 2 * 86'400 + 9 * 3600 + 5);
    SetClock(nullptr);
}
