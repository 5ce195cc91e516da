#include "decoders/sections/FaultDetection.h"

#include "common/Names.h"
#include "platform/core/Text.h"
#include "proto/ItemTable.h"

#include <algorithm>
#include <bit>
#include <cmath>

// Command code 32, words high byte first
//    4      state, 10 to 17
//    5      step for the display
//    6-7    input mass, tenths
//    8      step
//    9      completed
//   10      remaining time
//   11      result
//   12, 13  judgement of the outdoor and the indoor expansion valves
//   14      judgement of the refrigerant amount
//   15-16   real mass, tenths, signed
//   20-23   mass right now, floating point, low byte first
//   24-27   the same in percent
//
// Command code 38
//    4-5    initial input mass, tenths, signed

namespace
{
constexpr Table kFdd{Group::FaultDetection};
constexpr int kCoolTestRun = 15, kHeatTestRun = 16;
constexpr int kNoErrors[] = {0, 9, 10, 20}; // results: none, waiting, ready, completed

struct Label {
    const char* key;
    Measure measure;
};
constexpr Label kLabels[] = {
    {"TXT_FDD_INFO_TYPE", kWording},
    {"TXT_FDD_INFO_STEP", kBare},
    {"TXT_FDD_INFO_INPUT_MASS", kBare},
    {"TXT_FDD_INFO_COMPLETED", kText},
    {"TXT_FDD_INFO_REMAIN_TIME", kBare},
    {"TXT_FDD_INFO_ERR", kText},
    {"TXT_FDD_INFO_JUDGHE_ODU_EEV", kText},
    {"TXT_FDD_INFO_JUDGHE_IDU_EEV", kText},
    {"TXT_FDD_INFO_JUDGHE_REF_MASS", kText},
    {"TXT_FDD_INFO_JUDGHE_REF_REAL_MASS", kBare},
    {"TXT_FDD_INFO_REAL_TIME_REF_MASS", kBare},
    {"TXT_FDD_INFO_REAL_TIME_REF_PERCENTAGE", kBare},
    {"TXT_FDD_INFO_DISPLAY_STEP", kBare},
    {"TXT_FDD_INFO_INIT_INPUT_MASS", kBare},
};

float ReadFloat(FrameBytes b, int place)
{
    return std::bit_cast<float>(std::uint32_t(b.u16(place)) | std::uint32_t(b.u16(place + 2)) << 16);
}

// Four bytes may hold what is no number.
Cell IfFinite(float value, Cell cell)
{
    return std::isfinite(value) ? std::move(cell) : Literal("-");
}

void PostValue(int row, int kind, const Cell& cell)
{
    PostCell(kFdd, row * 100 + 2, kind, cell);
}
} // namespace

void FaultDetection::DecodeFddPage(FrameBytes b)
{
    m_state = b[4];
    m_displayStep = b[5];
    m_inputMass = b.u16be(6);
    m_step = b[8];
    m_completed = b[9];
    m_remaining = b[10];
    m_result = b[11];
    m_oduEev = b[12];
    m_iduEev = b[13];
    m_amount = b[14];
    m_realMass = b.s16be(15);
    m_mass = ReadFloat(b, 20);
    m_percentage = ReadFloat(b, 24);
}

void FaultDetection::DecodeInputMass(FrameBytes b)
{
    m_initialMass = b.s16be(4);
}

void FaultDetection::PostLabels(bool inputMass)
{
    PostLabel(kFdd, 1, kBare, "TXT_FDD_INFO_LIST");
    PostLabel(kFdd, 2, kBare, "TXT_FDD_INFO_CONTENTS");
    int row = 0;
    for (const Label& label : kLabels)
        if (++row < int(std::size(kLabels)) || inputMass)
            PostLabel(kFdd, row * 100 + 1, label.measure, label.key);
}

void FaultDetection::SetFddSection(int testRunCode) const
{
    constexpr const char* kNoJudgement = "TXT_FDD_DEFAULT";
    const bool testRun = m_state == kCoolTestRun || m_state == kHeatTestRun;
    // What has ended with an error has judged nothing, as in the report: its zeros would read "normal".
    const bool judged = m_completed && std::ranges::count(kNoErrors, m_result.Or(0));
    const bool amountKnown = judged && (m_amount == 0 || m_amount == 2 || m_amount == 3);

    PostValue(1, kTextKey, Key(GetFddStateKey(m_state)));
    PostValue(2, kWhole.kind, CellOf([&] { return D(m_step - (testRun && m_step != 0)); }));
    PostValue(3, kNumber, CellOf([&] { return F2(m_inputMass / 10.0); }));
    PostCell({Group::AmountEntry}, testRunCode, kNumber, IfKnown(m_inputMass));
    PostValue(4, kTextKey, Key(m_completed ? "TXT_FDD_COMPLETED" : kNoJudgement));
    PostValue(5, kWhole.kind, IfKnown(m_remaining));
    PostValue(6, kTextKey, CellOf([&] { return Key(GetFddResultKey(m_result)); }));
    // Only the test run in heating judges the valves of the outdoor units.
    PostValue(7, kTextKey, Key(judged && m_state == kHeatTestRun ? GetEevReportKey(m_oduEev) : kNoJudgement));
    PostValue(8, kTextKey, Key(judged && testRun ? GetEevReportKey(m_iduEev) : kNoJudgement));
    PostValue(9, kTextKey, Key(judged ? GetReportMessageKey(m_amount) : kNoJudgement));
    PostValue(10, kNumber, amountKnown ? F2(m_realMass / 10.0) : Key(kNoJudgement));
    PostValue(11, kNumber, CellOf([&] { return IfFinite(m_mass, {Format("%f", double(m_mass))}); }));
    PostValue(12, kNumber, CellOf([&] { return IfFinite(m_percentage, F2(m_percentage)); }));
    PostValue(13, kWhole.kind, IfKnown(m_displayStep));
}

void FaultDetection::SetFddValueRow() const
{
    PostValue(14, kWhole.kind, m_initialMass ? F2(*m_initialMass / 10.0) : Literal("-"));
}
