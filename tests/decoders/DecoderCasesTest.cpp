#include "tests/decoders/DecoderCases.h"

#include "decoders/idu/PrtcIdu5.h"

#include <gtest/gtest.h>

namespace
{
// Each line that is wrong must be told, with its number.
TEST(DecoderCases, TellsEachWrongLine)
{
    const CaseReport report = RunDecoderCases(R"(case wrong lines # 1
type 53 idu=1 link=idu
page 121 b0=01 b2=12 b3=40 len=20
item 1.2.1 102 k7 "18"
item 1.2.1 102 k7 "19"
item 1.2.1 102 k3 "18"
item 1.2.1 102 k7 u8 "18"
item 1.2.1 102 k7 f1 "18"
item 1.2.1 16 k7 "18"
none 1.2.1 102
none 1.2.1 216
posts 1
labels 1
state g_IduStatus[1].nMode 5
state g_IduStatus[65].nMode 0
state g_NoSuchThing 0
box "IDU1"
boxes 1
set g_NoSuchThing 1
page 121 b0=1
page 121 XY
page b0=01
nonsense
type 2
case empty
item 1.2.1 102 k7 "18"
case bytes that never come
type 53 idu=1 link=idu
page 121 01 02 03 04 05 06 07 08 09 0A 0B 0C 0D 0E 0F 10 11 12 13 14
page 121 b18=01
page 121 b12=01 len=10
type 5 idu=1 link=odu
page 100 b16=01
command 12 0 b253=01
)");
    std::string lines;
    for (const std::string& failure : report.failures)
        lines += failure.substr(5, failure.find(',') - 5) + " ";
    EXPECT_EQ(lines, "5 6 7 8 9 10 12 13 14 15 16 17 18 19 20 21 22 23 24 26 30 31 33 34 ");
    EXPECT_EQ(report.cases, 3);
    EXPECT_TRUE(report.failures.back().ends_with("byte 253 never comes: the data of such a frame end with byte 252"));
}

TEST(IduDecoder, FindsTheCodeOfAShowcaseTemperature)
{
    const auto& air = g_IduAirSensorTable;
    const auto& pipe = g_IduPipeSensorTable;
    for (int code = 1; code < 255; ++code) {
        // The search looks at each sixteenth code and climbs from there, so it may settle beside the best one.
        EXPECT_NEAR(air[FindSensorCode(air[code], air, 1)], air[code], 0.5) << code;
        EXPECT_NEAR(pipe[FindSensorCode(pipe[code], pipe, 1)], pipe[code], 0.5) << code;
    }
    // Exactly 0 means that nothing is connected, but for the air of controller 11.
    EXPECT_EQ(FindSensorCode(0, air, 0), 0);
    EXPECT_EQ(FindSensorCode(0, pipe, 0), 0);
    EXPECT_EQ(FindSensorCode(0, pipe, 11), 0);
    EXPECT_NEAR(air[FindSensorCode(0, air, 11)], 0, 0.5);
    EXPECT_NEAR(pipe[FindSensorCode(0, pipe, 1)], 0, 0.5);

    // Two codes as near: the one looked at last.
    Curve<double, 256> steps;
    for (int code = 0; code < 256; ++code)
        steps.values[code] = 300 - code;
    EXPECT_EQ(FindSensorCode(300 - 128.5, steps, 1), 129);
    steps.values.fill(20);
    EXPECT_EQ(FindSensorCode(20, steps, 1), 255);
}
} // namespace
