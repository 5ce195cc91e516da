#include "decoders/sections/CheckPoints.h"

#include "proto/ItemPosting.h"
#include "proto/ModelTable.h"
#include "proto/SystemState.h"

namespace
{
using enum CheckPoint;
using namespace Type;

enum Band { kFrost, kMild, kHot }; // outdoors below 0, below 30, from 30 degrees C on

// As the check-point window counts them.
enum Diagnosis { kNone, kValve, kOvercharged, kShortage, kTooMuch, kShowcaseBlocked, kShowcaseValve };

struct Rule {
    enum { Unused, Inside, AboveHigh, BelowLow } test = Unused;
    float low = 0, high = 0;
    int colour = kNormal;
    Diagnosis diagnosis = kNone;

    constexpr bool Holds(float value) const
    {
        return test == Inside      ? value >= low && value <= high
               : test == AboveHigh ? value > high
               : test == BelowLow  ? value < low
                                   : false;
    }
};

// Good and Watch clear an earlier diagnosis.
constexpr Rule Good(float low, float high)
{
    return {Rule::Inside, low, high};
}
constexpr Rule GoodAbove(float limit)
{
    return {Rule::AboveHigh, 0, limit};
}
constexpr Rule GoodBelow(float limit)
{
    return {Rule::BelowLow, limit};
}
constexpr Rule Watch(float low, float high)
{
    return {Rule::Inside, low, high, kCheckWatch};
}
constexpr Rule WatchBelow(float limit)
{
    return {Rule::BelowLow, limit, 0, kCheckWatch};
}
constexpr Rule Above(float limit, Diagnosis diagnosis)
{
    return {Rule::AboveHigh, 0, limit, kCheckBad, diagnosis};
}
constexpr Rule Below(float limit, Diagnosis diagnosis)
{
    return {Rule::BelowLow, limit, 0, kCheckBad, diagnosis};
}

struct Rules {
    int modelType;
    CheckPoint point;
    Band band;
    Rule rule[5]; // the first one that holds decides
};

// clang-format off
constexpr Rules kRules[] = {
    {VantaJorin,   HighPressure,         kHot,   {Good(1500, 3000), Above(3200, kShowcaseBlocked), Below(1500, kShortage), Watch(3000, 3200)}},
    {VantaJorin,   HighPressure,         kMild,  {Good(800, 2700), Above(3000, kShowcaseBlocked), Below(800, kShortage), Watch(2700, 3000)}},
    {VantaJorin,   HighPressure,         kFrost, {Good(800, 2000), Above(2500, kShowcaseBlocked), Below(800, kShortage), Watch(2000, 2500)}},
    {VantaJorin,   LowPressure,          kHot,   {Good(46, 150), Above(150, kShortage), WatchBelow(46)}},
    {VantaJorin,   LowPressure,          kMild,  {Good(46, 150), Above(150, kShortage), WatchBelow(46)}},
    {VantaJorin,   LowPressure,          kFrost, {Good(46, 150), Above(150, kShortage), WatchBelow(46)}},
    {VantaJorin,   Ratio,                kHot,   {Good(5, 9), Above(9, kValve), Below(5, kValve)}},
    {VantaJorin,   Ratio,                kMild,  {Good(4, 9), Above(9, kValve), Below(4, kValve)}},
    {VantaJorin,   Ratio,                kFrost, {Good(1.5f, 9), Above(9, kValve), Below(1.5f, kValve)}},
    {VantaJorin,   TwoStageRatio,        kHot,   {Good(10, 23), Above(23, kValve), Below(10, kValve)}},
    {VantaJorin,   TwoStageRatio,        kMild,  {Good(10, 23), Above(23, kValve), Below(10, kValve)}},
    {VantaJorin,   TwoStageRatio,        kFrost, {Good(10, 23), Above(23, kValve), Below(10, kValve)}},
    {VantaJorin,   SubcoolEev,           kHot,   {GoodBelow(200), Above(200, kShortage)}},
    {VantaJorin,   SubcoolEev,           kMild,  {GoodBelow(150), Above(150, kShortage)}},
    {VantaJorin,   SubcoolEev,           kFrost, {GoodBelow(150), Above(150, kShortage)}},
    {VantaJorin,   SuctionSuperheat,     kHot,   {GoodAbove(10), Below(2, kShowcaseValve), Watch(2, 8)}},
    {VantaJorin,   SuctionSuperheat,     kMild,  {GoodAbove(10), Below(2, kShowcaseValve), Watch(2, 8)}},
    {VantaJorin,   SuctionSuperheat,     kFrost, {GoodAbove(10), Below(2, kShowcaseValve), Watch(2, 8)}},
    {VantaJorin,   Condensing,           kHot,   {Good(25, 50), Above(53, kShowcaseBlocked), Below(25, kShortage), Watch(50, 53)}},
    {VantaJorin,   Condensing,           kMild,  {Good(4, 46), Above(50, kShowcaseBlocked), Below(4, kShortage), Watch(46, 50)}},
    {VantaJorin,   Condensing,           kFrost, {Good(4, 34), Above(43, kShowcaseBlocked), Below(4, kShortage), Watch(34, 43)}},
    {VantaJorin,   Evaporating,          kHot,   {Good(-43, -30), Above(-30, kShortage), WatchBelow(-43)}},
    {VantaJorin,   Evaporating,          kMild,  {Good(-43, -30), Above(-30, kShortage), WatchBelow(-43)}},
    {VantaJorin,   Evaporating,          kFrost, {Good(-43, -30), Above(-30, kShortage), WatchBelow(-43)}},
    {VantaJorin,   DischargeSuperheat1,  kHot,   {Good(20, 60), Above(60, kShortage), Below(20, kOvercharged)}},
    {VantaJorin,   DischargeSuperheat1,  kMild,  {Good(20, 40), Above(40, kShortage), Below(20, kOvercharged)}},
    {VantaJorin,   DischargeSuperheat1,  kFrost, {Good(20, 40), Above(40, kShortage), Below(20, kOvercharged)}},
    {VantaJorin,   DischargeSuperheat2,  kHot,   {Good(20, 60), Above(60, kShortage), Below(20, kOvercharged)}},
    {VantaJorin,   DischargeSuperheat2,  kMild,  {Good(20, 40), Above(40, kShortage), Below(20, kOvercharged)}},
    {VantaJorin,   DischargeSuperheat2,  kFrost, {Good(20, 40), Above(40, kShortage), Below(20, kOvercharged)}},
    {VantaJorin,   Discharge1,           kHot,   {Good(70, 108), Above(108, kShortage), Below(70, kTooMuch)}},
    {VantaJorin,   Discharge1,           kMild,  {Good(60, 108), Above(108, kShortage), Below(60, kTooMuch)}},
    {VantaJorin,   Discharge1,           kFrost, {Good(40, 80), Above(85, kShortage), Below(40, kTooMuch), Watch(80, 85)}},
    {VantaJorin,   Discharge2,           kHot,   {Good(70, 108), Above(108, kShortage), Below(70, kTooMuch)}},
    {VantaJorin,   Discharge2,           kMild,  {Good(60, 108), Above(108, kShortage), Below(60, kTooMuch)}},
    {VantaJorin,   Discharge2,           kFrost, {Good(40, 80), Above(85, kShortage), Below(40, kTooMuch), Watch(80, 85)}},
    {VantaJorin_R, HighPressure,         kHot,   {Good(1500, 3000), Above(3200, kShowcaseBlocked), Below(1500, kShortage), Watch(3000, 3200)}},
    {VantaJorin_R, HighPressure,         kMild,  {Good(1000, 2700), Above(3000, kShowcaseBlocked), Below(1000, kShortage), Watch(2700, 3000)}},
    {VantaJorin_R, HighPressure,         kFrost, {Good(900, 2000), Above(2500, kShowcaseBlocked), Below(900, kShortage), Watch(2000, 2500)}},
    {VantaJorin_R, LowPressure,          kHot,   {Good(350, 500), Above(550, kShortage), Below(300, kShortage), Watch(500, 550), Watch(300, 350)}},
    {VantaJorin_R, LowPressure,          kMild,  {Good(350, 500), Above(550, kShortage), Below(300, kShortage), Watch(500, 550), Watch(300, 350)}},
    {VantaJorin_R, LowPressure,          kFrost, {Good(250, 500), Above(550, kShortage), Below(250, kShortage), Watch(500, 550)}},
    {VantaJorin_R, Ratio,                kHot,   {Good(2, 7), Above(8, kValve), Below(2, kValve)}},
    {VantaJorin_R, Ratio,                kMild,  {Good(2, 7), Above(8, kValve), Below(2, kValve)}},
    {VantaJorin_R, Ratio,                kFrost, {Good(1.5f, 5), Above(6, kValve), Below(1.5f, kValve), Watch(5, 6)}},
    {VantaJorin_R, SubcoolEev,           kHot,   {GoodBelow(150), Above(150, kShortage)}},
    {VantaJorin_R, SubcoolEev,           kMild,  {GoodBelow(150), Above(150, kShortage)}},
    {VantaJorin_R, SubcoolEev,           kFrost, {GoodBelow(150), Above(150, kShortage)}},
    {VantaJorin_R, SuctionSuperheat,     kHot,   {GoodAbove(10), Below(2, kShowcaseValve), Watch(2, 8)}},
    {VantaJorin_R, SuctionSuperheat,     kMild,  {GoodAbove(10), Below(2, kShowcaseValve), Watch(2, 8)}},
    {VantaJorin_R, SuctionSuperheat,     kFrost, {GoodAbove(10), Below(2, kShowcaseValve), Watch(2, 8)}},
    {VantaJorin_R, Condensing,           kHot,   {Good(25, 50), Above(53, kShowcaseBlocked), Below(25, kShortage), Watch(50, 53)}},
    {VantaJorin_R, Condensing,           kMild,  {Good(4, 46), Above(50, kShowcaseBlocked), Below(4, kShortage), Watch(46, 50)}},
    {VantaJorin_R, Condensing,           kFrost, {Good(4, 34), Above(43, kShowcaseBlocked), Below(4, kShortage), Watch(34, 43)}},
    {VantaJorin_R, Evaporating,          kHot,   {Good(-17, -10), Above(-10, kShortage), WatchBelow(-17)}},
    {VantaJorin_R, Evaporating,          kMild,  {Good(-17, -10), Above(-10, kShortage), WatchBelow(-17)}},
    {VantaJorin_R, Evaporating,          kFrost, {Good(-20, -10), Above(-10, kShortage), WatchBelow(-20)}},
    {VantaJorin_R, DischargeSuperheat1,  kHot,   {Good(20, 40), Above(40, kShortage), Below(20, kOvercharged)}},
    {VantaJorin_R, DischargeSuperheat1,  kMild,  {Good(20, 40), Above(40, kShortage), Below(20, kOvercharged)}},
    {VantaJorin_R, DischargeSuperheat1,  kFrost, {Good(20, 40), Above(40, kShortage), Below(20, kOvercharged)}},
    {VantaJorin_R, DischargeSuperheat2,  kHot,   {Good(20, 40), Above(40, kShortage), Below(20, kOvercharged)}},
    {VantaJorin_R, DischargeSuperheat2,  kMild,  {Good(20, 40), Above(40, kShortage), Below(20, kOvercharged)}},
    {VantaJorin_R, DischargeSuperheat2,  kFrost, {Good(20, 40), Above(40, kShortage), Below(20, kOvercharged)}},
    {VantaJorin_R, Discharge1,           kHot,   {Good(70, 100), Above(105, kShortage), Below(60, kTooMuch), Watch(100, 105), Watch(60, 70)}},
    {VantaJorin_R, Discharge1,           kMild,  {Good(50, 100), Above(105, kShortage), Below(50, kTooMuch), Watch(100, 105)}},
    {VantaJorin_R, Discharge1,           kFrost, {Good(40, 80), Above(85, kShortage), Below(40, kTooMuch), Watch(80, 85)}},
    {VantaJorin_R, Discharge2,           kHot,   {Good(70, 100), Above(105, kShortage), Below(60, kTooMuch), Watch(100, 105), Watch(60, 70)}},
    {VantaJorin_R, Discharge2,           kMild,  {Good(50, 100), Above(105, kShortage), Below(50, kTooMuch), Watch(100, 105)}},
    {VantaJorin_R, Discharge2,           kFrost, {Good(40, 80), Above(85, kShortage), Below(40, kTooMuch), Watch(80, 85)}},
};
// clang-format on
} // namespace

int EvaluateCheckPoint(int modelType, CheckPoint point, float outdoorAir, int unit, float value)
{
    if (!g_bCheckPointView || unit < 0 || unit >= int(g_CheckPointResult.size()))
        return kNormal;
    auto& found = g_CheckPointResult[unit];
    if (point == Ratio || point == TwoStageRatio) // it changes its stages as it runs
        found[int(point == Ratio ? TwoStageRatio : Ratio)] = kNone;
    const Band band = outdoorAir >= 30 ? kHot : outdoorAir >= 0 ? kMild : kFrost;
    for (const Rules& rules : kRules) {
        if (rules.modelType != modelType || rules.point != point || rules.band != band)
            continue;
        for (const Rule& rule : rules.rule) {
            if (rule.Holds(value)) {
                found[int(point)] = rule.diagnosis;
                return rule.colour;
            }
        }
    }
    return kNormal;
}
