#include "cycle/circuits/Circuits.h"
#include "cycle/circuits/Sections.h"
#include "res/Ids.h"

// Absorption chillers: water is the refrigerant, and heat drives it out of a solution that takes it up again.
namespace Cycle
{
using enum Side;

namespace
{
constexpr Rect kCondenser{220, 60, 400, 200}, kGeneratorShell{520, 60, 700, 200}, kHighShell{850, 60, 990, 200};
constexpr Rect kEvaporator{220, 330, 400, 470}, kAbsorberShell{520, 330, 700, 470};
constexpr int kOutsideLeft = 70, kOutsideRight = 1080;
constexpr int kStrongX = 780, kWeakX = 820, kWeakY = 226;
constexpr Run kVapour = Always(Flow::Vapour), kRefrigerant = Always(Flow::Liquid);
constexpr Run kWeak = Always(Flow::WeakSolution), kStrong = Always(Flow::StrongSolution);

void Shell(Plan& plan, Rect place, const char* name, Flow holds)
{
    plan.Put(Kind::Shell, place, kLevel, holds);
    plan.Heading(name, {CentreOf(place).x, place.top + 16});
}

// In and out through the same wall.
void Tubes(Plan& plan, Run run, int wall, int turn, int inY, int outY)
{
    plan.Passage(run, run, {wall, inY}, {turn, inY}, 11);
    plan.Passage(run, run, {turn, inY}, {turn, outY}, 0);
    plan.Passage(run, run, {turn, outY}, {wall, outY}, 11);
}

void Outside(Plan& plan, Point at, const char* name, Side side)
{
    plan.Symbol(Kind::Connection, at);
    plan.Say(name, Beside(at, side, {}, 10).Corner(), side);
}

void RefrigerantSide(Plan& plan)
{
    constexpr int kX = 310;
    constexpr Point kThrottle{kX, 264};
    Shell(plan, kCondenser, "TXT_CY_CONDENSER", Flow::Liquid);
    Shell(plan, kEvaporator, "TXT_CY_EVAPORATOR", Flow::Wet);
    Shell(plan, kAbsorberShell, "TXT_CY_ABSORBER_SHELL", Flow::WeakSolution);
    plan.Pipe(kVapour, {{kGeneratorShell.left, 90}, {kCondenser.right, 90}});
    plan.Pipe(kRefrigerant, {{kX, kCondenser.bottom}, kThrottle});
    plan.Pipe(Always(Flow::Wet), {kThrottle, {kX, kEvaporator.top}});
    plan.Symbol(Kind::Eev, kThrottle, kUpright);
    plan.Pipe(kVapour, {{kEvaporator.right, 356}, {kAbsorberShell.left, 356}});
    plan.Sensor(kCondensing, {kX, 222}, Left);
    plan.Sensor(kEvaporating, {kX, 308}, Left);
}

// The cooling water passes the absorber first, then the condenser.
void WaterSide(Plan& plan)
{
    constexpr int kInY = 428, kOutY = 388, kTowerY = 154, kSensorX = 150;
    plan.Pipe(kWater, {{kOutsideLeft, kInY}, {kEvaporator.left, kInY}});
    plan.Pipe(kWater, {{kEvaporator.left, kOutY}, {kOutsideLeft, kOutY}});
    Tubes(plan, kWater, kEvaporator.left, kEvaporator.right - 18, kInY, kOutY);
    Outside(plan, {kOutsideLeft, kInY}, "TXT_CY_FROM_LOAD", Below);
    Outside(plan, {kOutsideLeft, kOutY}, "TXT_CY_TO_LOAD", Above);
    plan.Sensor(kWaterIn, {kSensorX, kInY}, Below);
    plan.Sensor(kWaterOut, {kSensorX, kOutY}, Above);

    plan.Pipe(kCoolingWater, {{kOutsideLeft, 530}, {460, 530}, {460, kInY}, {kAbsorberShell.left, kInY}});
    Tubes(plan, kCoolingWater, kAbsorberShell.left, kAbsorberShell.right - 18, kInY, kOutY);
    plan.Pipe(kCoolingWater, {{kAbsorberShell.left, kOutY}, {460, kOutY}, {460, kTowerY}, {kCondenser.right, kTowerY}});
    plan.Passage(kCoolingWater, kCoolingWater, {kCondenser.right, kTowerY}, {kCondenser.left, kTowerY}, 16);
    plan.Pipe(kCoolingWater, {{kCondenser.left, kTowerY}, {kOutsideLeft, kTowerY}});
    Outside(plan, {kOutsideLeft, 530}, "TXT_CY_FROM_TOWER", Below);
    Outside(plan, {kOutsideLeft, kTowerY}, "TXT_CY_TO_TOWER", Above);
    plan.Sensor(kSourceIn, {kSensorX, 530}, Below);
    plan.Sensor(kSourceOut, {kSensorX, kTowerY}, Above);
}

// The weak solution is pumped to the generator at `feedX`; the strong one warms it on its way back.
void SolutionSide(Plan& plan, int feedX)
{
    constexpr Rect kExchanger{760, 262, 840, 342};
    constexpr int kX = 610, kPumpY = 530;
    plan.Pipe(kWeak, {{kX, kAbsorberShell.bottom}, {kX, kPumpY}, {kWeakX, kPumpY}, {kWeakX, kExchanger.bottom}});
    plan.Pipe(kWeak, {{kWeakX, kExchanger.top}, {kWeakX, kWeakY}, {feedX, kWeakY}, {feedX, kGeneratorShell.bottom}});
    plan.Pipe(kStrong, {{kX, kGeneratorShell.bottom}, {kX, 246}, {kStrongX, 246}, {kStrongX, kExchanger.top}});
    plan.Pipe(kStrong, {{kStrongX, kExchanger.bottom}, {kStrongX, 364}, {kAbsorberShell.right, 364}});
    plan.Put(Kind::Plates, kExchanger);
    plan.Passage(kWeak, kWeak, {kWeakX, kExchanger.bottom}, {kWeakX, kExchanger.top}, 9);
    plan.Passage(kStrong, kStrong, {kStrongX, kExchanger.top}, {kStrongX, kExchanger.bottom}, 9);
    plan.Heading("TXT_CY_SOLUTION_EXCHANGER", {kExchanger.right + 8, 302}, Right);
    plan.Actuator(Kind::Pump, kSolutionPump, {715, kPumpY}, kLevel, Below);
    plan.Sensor(kAbsorber, {kX, 500}, Left);
    plan.Sensor(plan.Has(kGenerator) ? kGenerator : kLowGenerator, {kX, 224}, Left);
}

// The vapour of the high generator heats the low one and condenses in its tubes.
void SecondStage(Plan& plan)
{
    constexpr int kVapourY = 122, kSolutionY = 168;
    Shell(plan, kHighShell, "TXT_CY_HIGH_GENERATOR_SHELL", Flow::StrongSolution);
    plan.Pipe(kVapour, {{kHighShell.left, 90}, {776, 90}, {776, kVapourY}, {kGeneratorShell.right, kVapourY}});
    plan.Passage(kVapour, kRefrigerant, {kGeneratorShell.right, kVapourY}, {kGeneratorShell.left, kVapourY}, 22);
    plan.Pipe(kRefrigerant, {{kGeneratorShell.left, kVapourY}, {kCondenser.right, kVapourY}});
    plan.Pipe(kStrong, {{kHighShell.left, kSolutionY}, {kGeneratorShell.right, kSolutionY}});
    plan.Sensor(kHighGenerator, {806, kSolutionY}, Below);
}

void Burner(Plan& plan)
{
    constexpr Rect kBurner{916, kHighShell.bottom, 966, 240};
    constexpr int kFlueY = 122;
    plan.Put(Kind::Burner, kBurner);
    plan.Pipe(Always(Flow::Fuel), {{kOutsideRight, 220}, {kBurner.right, 220}});
    plan.Passage(Always(Flow::Exhaust), Always(Flow::Exhaust), {941, kBurner.top}, {941, kFlueY}, 22);
    plan.Passage(Always(Flow::Exhaust), Always(Flow::Exhaust), {941, kFlueY}, {kHighShell.right, kFlueY}, 0);
    plan.Pipe(Always(Flow::Exhaust), {{kHighShell.right, kFlueY}, {kOutsideRight, kFlueY}});
    Outside(plan, {kOutsideRight, 220}, "TXT_CY_FLOW_FUEL", Below);
    plan.Symbol(Kind::Connection, {kOutsideRight, kFlueY});
    plan.Sensor(kExhaust, {1034, kFlueY}, Above);
}

void HeatingTubes(Plan& plan, Rect shell, Flow medium)
{
    constexpr int kInY = 112, kOutY = 152;
    const Run run = Always(medium);
    const int outside = std::min(shell.right + 240, kOutsideRight), x = (shell.right + outside) / 2;
    plan.Pipe(run, {{outside, kInY}, {shell.right, kInY}});
    plan.Pipe(run, {{shell.right, kOutY}, {outside, kOutY}});
    Tubes(plan, run, shell.right, shell.left + 18, kInY, kOutY);
    for (const int y : {kInY, kOutY})
        plan.Symbol(Kind::Connection, {outside, y});
    if (plan.Has(kControlValve))
        plan.Eev(kControlValve, {x, kInY}, kLevel, Above);
    plan.Sensor(kHotWaterIn, {x, kInY}, Above);
    plan.Sensor(plan.Has(kSteamDrain) ? kSteamDrain : kHotWaterOut, {x, kOutY}, Below);
}

Circuit Absorption(int picture, Flow heat, const Bindings& own)
{
    Circuit circuit{picture, picture};
    // clang-format off
    Plan plan(circuit, own + Bindings{
        {kWaterIn, {5, 1, 102}},             {kWaterOut, {5, 1, 202}},            {kSolutionPump, {4, 1, 202}},
        {kSourceIn, {5, 1, 302}, "TXT_CY_COND_WATER_IN"}, {kSourceOut, {5, 1, 402}, "TXT_CY_COND_WATER_OUT"},
    });
    // clang-format on
    const bool twoStages = plan.Has(kHighGenerator);
    Shell(plan, kGeneratorShell, twoStages ? "TXT_CY_LOW_GENERATOR_SHELL" : "TXT_CY_GENERATOR", Flow::StrongSolution);
    RefrigerantSide(plan);
    WaterSide(plan);
    SolutionSide(plan, twoStages ? 884 : 670);
    if (twoStages)
        SecondStage(plan);
    if (heat == Flow::Fuel)
        Burner(plan);
    else
        HeatingTubes(plan, twoStages ? kHighShell : kGeneratorShell, heat);
    return circuit;
}
} // namespace

// clang-format off
Circuit AbsorptionFired()
{
    return Absorption(IDB_CYABS_COLD_BK, Flow::Fuel, {
        {kExhaust, {5, 1, 1002}},            {kCondensing, {5, 1, 502}},          {kEvaporating, {5, 1, 602}},
        {kHighGenerator, {5, 1, 802}},       {kLowGenerator, {5, 1, 902}},
    });
}

Circuit AbsorptionSteam()
{
    return Absorption(IDB_CYABSS_COLD_BK, Flow::Steam, {
        {kCondensing, {5, 1, 502}},          {kEvaporating, {5, 1, 602}},         {kHighGenerator, {5, 1, 802}},
        {kLowGenerator, {5, 1, 902}},        {kControlValve, {4, 1, 102}},        {kSteamDrain, {5, 1, 1002}},
    });
}

Circuit AbsorptionHotWater()
{
    return Absorption(IDB_CYABS_COLD_BK, Flow::HotWater, {
        {kHotWaterIn, {5, 1, 502}},          {kHotWaterOut, {5, 1, 602}},         {kEvaporating, {5, 1, 802}},
        {kAbsorber, {5, 1, 902}},            {kGenerator, {5, 1, 1002}},
    });
}

Circuit AbsorptionSingleSteam()
{
    return Absorption(IDB_CYABSS_COLD_BK, Flow::Steam, {
        {kCondensing, {5, 1, 502}},          {kEvaporating, {5, 1, 602}},         {kGenerator, {5, 1, 802}},
        {kControlValve, {4, 1, 102}},
    });
}
// clang-format on
} // namespace Cycle
