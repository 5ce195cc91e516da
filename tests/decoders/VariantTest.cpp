#include "decoders/odu/Decoders.h"
#include "platform/core/Clock.h"
#include "proto/Checks.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/UnitReports.h"

#include <gtest/gtest.h>

#include <array>

// A variant that has just started tells 0 as its sub-model, as the plain model does for good.
TEST(Variants, HaveFiveMinutesToNameThemselves)
{
    ManualClock clock;
    SetClock(&clock);
    for (const int type : {Type::Aeris5_A, Type::Aeris5_H, Type::VantaJorin_R}) {
        SCOPED_TRACE(type);
        ResetState();
        SetModelByName(GetModelType(type).family, GetModelType(type).model);
        const auto decoder = MakeDecoder(type);
        const auto tellNothingFor = [&](int seconds) {
            for (int n = 0; n < seconds; ++n) {
                constexpr int kModelPage = 10;
                const std::array<std::uint8_t, 8> frame = {2, 8, kModelPage, 100, 0, 0, 0, 0};
                g_IdentifyCount = 0; // it is asked after each round of data
                decoder->DecodeCommandPage(Bytes(frame), kModelPage, 0);
                clock.Advance(1000);
            }
            return g_Proto.nModelType;
        };
        EXPECT_EQ(tellNothingFor(290), type);
        BeginGap(); // its power was off once more
        EXPECT_EQ(tellNothingFor(290), type);
        EXPECT_EQ(tellNothingFor(20), type == Type::VantaJorin_R ? Type::VantaJorin : Type::Aeris5);
    }
    ResetState();
}
