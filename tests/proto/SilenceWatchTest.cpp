#include "proto/SilenceWatch.h"

#include <gtest/gtest.h>

#include <vector>

using Line = SilenceWatch::Line;
using Judgement = SilenceWatch::Judgement;
using enum SilenceWatch::Verdict;

TEST(SilenceWatch, AsksAnewBeforeTheLinkIsDown)
{
    enum What { GoodFrame, Bytes, Look };
    struct Event {
        int ms;
        What what;
        Judgement judgement = {};
        bool bytesWait = false, down = false;
    };
    constexpr Line kAsked{.asks = true}, kTalks{}, kPackets{.packets = true};
    const struct {
        const char* what;
        Line line;
        std::vector<Event> events; // the first good frame has come at 0
    } cases[] = {
        {"silent for good",
         kAsked,
         {{4000, Look, {AskAnew, 1000}},
          {5000, Look, {AskAnew, 4000}},
          {6000, Look, {Down}},
          {9000, Look, {AskAnew, 0}, false, true}}},
        {"answers the second question",
         kAsked,
         {{4000, Look, {AskAnew, 1000}},
          {5000, Look, {AskAnew, 4000}},
          {5500, GoodFrame},
          {9500, Look, {AskAnew, 1000}},
          {11'500, Look, {Down}}}},
        {"a frame is just coming",
         kAsked,
         {{3800, Bytes}, {4000, Look, {Wait, 500}, true}, {4500, Look, {AskAnew, 1000}, true}}},
        {"bytes that are old", kAsked, {{3600, Bytes}, {4000, Look, {AskAnew, 1000}, true}}},
        {"noise is waited for once",
         kAsked,
         {{3800, Bytes},
          {4000, Look, {Wait, 500}, true},
          {4400, Bytes},
          {4500, Look, {AskAnew, 1000}, true},
          {5000, GoodFrame},
          {8900, Bytes},
          {9000, Look, {Wait, 500}, true}}},
        {"nobody asks it", kTalks, {{4000, Look, {AskAnew, 4000}}, {6000, Look, {Down}}}},
        {"packets", kPackets, {{4000, Look, {Wait, 3000}}, {7000, Look, {AskAnew, 7000}}, {9000, Look, {Down}}}},
    };
    for (const auto& c : cases) {
        SilenceWatch watch;
        watch.HearGoodFrame(0);
        for (const Event& event : c.events) {
            Line line = c.line;
            line.bytesWait = event.bytesWait;
            line.down = event.down;
            if (event.what == GoodFrame)
                watch.HearGoodFrame(event.ms);
            else if (event.what == Bytes)
                watch.HearBytes(event.ms);
            else
                EXPECT_EQ(watch.Judge(event.ms, line), event.judgement) << c.what << ", " << event.ms << " ms";
        }
    }
}

TEST(SilenceWatch, NothingGoesOutInTheLastChance)
{
    SilenceWatch watch;
    EXPECT_FALSE(watch.IsLastChance());
    watch.Judge(4000, {.asks = true});
    EXPECT_TRUE(watch.IsLastChance());
    watch.HearGoodFrame(4100);
    EXPECT_FALSE(watch.IsLastChance());
    watch.Judge(9000, {.asks = true, .down = true});
    EXPECT_FALSE(watch.IsLastChance()) << "the link is down already";
}

TEST(SilenceWatch, TheRestOfAFrameMayComeASecondLater)
{
    SilenceWatch watch;
    EXPECT_FALSE(watch.IsCutFrame(5000, false));
    EXPECT_FALSE(watch.IsCutFrame(5999, true));
    EXPECT_TRUE(watch.IsCutFrame(6000, true));
    watch.HearBytes(6100);
    EXPECT_FALSE(watch.IsCutFrame(7000, true));
}
