#pragma once

#include "cycle/circuits/Plan.h"
#include "cycle/circuits/Spots.h"

// The pieces that most circuits are made of. They meet on a few fixed lines:
//
//        fans
//     +- SOURCE -- EEV -- receiver -- economiser -- subcooler ---->  kLiquidY
//     |    +------+
//     +- 4-WAY ---|-------------------------------------------<----  kGasY        LOAD
//          +------|-------------------------------------------<----  kReturnY
//          |      +-- separator ----- separator                      kHeaderY
//     ACCUMULATOR     COMPRESSOR      COMPRESSOR
//          +--------------+---------------+                          kSuctionY
namespace Cycle
{
constexpr int kLiquidY = 148, kGasY = 282, kReturnY = 314, kHeaderY = 340, kInjectionY = 562, kSuctionY = 582;
constexpr int kSourceX = 40, kSuctionX = 120, kAccumulatorOutX = 175, kRiserX = 260, kReceiverFeedX = 306;
constexpr int kEconomiserX = 544, kSubcoolerX = 672, kLoadX = 780;
constexpr int kCompressorTop = 452, kCompressorBottom = 544;

enum class Source { Air, Water };
enum class Load { IndoorUnits, Coil, Plates, Shell };
enum class Bar { Moves, Stands, None }; // of a compressor; one that stands still shows its alert
enum class Fitted { No, Live, Drawn };  // a vessel: with its moving icon, or as part of the picture

// What the spots of a model do not tell.
struct Unit {
    Source source = Source::Air;
    Load load = Load::IndoorUnits;
    bool reversible = true;
    bool recovery = false; // three pipes to a heat-recovery unit
    bool accumulator = true;
    Fitted separators = Fitted::No;
    Fitted receiver = Fitted::No;
    bool injects = false; // the subcooler feeds the compressors, though no injection valve tells so
    Bar bar = Bar::Moves;
    const char* economiser = "TXT_CY_DVI";
    const char* subcooler = "TXT_CY_SUBCOOLER";
    int iduLines = 0; // of a single load: 2, room and fan of one unit
};

// A whole circuit of the usual kind.
void DrawUnit(Plan& plan, const Unit& unit);
Circuit Draw(int coolingPicture, int heatingPicture, const Unit& unit, const Bindings& bindings);

// ---- Its pieces, for the circuits that are put together otherwise

// From the top of the discharge riser to the source, and from the load down to the suction line.
void FourWayValve(Plan& plan, const Unit& unit, int loadX);
// With fans or water circuit and its expansion valves. Gives the place where the liquid line begins.
int SourceSide(Plan& plan, const Unit& unit, bool expands);
void AirCoil(Plan& plan, int right);
void Surroundings(Plan& plan); // outdoor air and what else lies beside the circuit
void Receiver(Plan& plan, Fitted fitted, int x);

struct Exchanger {
    const Spot &eev, &in, &out;
};
constexpr Exchanger kSubcooler{kSubcoolerEev, kSubcoolerIn, kSubcoolerOut};
constexpr Exchanger kEconomiser{kEconomiserEev, kEconomiserIn, kEconomiserOut};
// On the liquid line. Its side stream leaves downwards from the point given back.
Point SideStream(Plan& plan, const Exchanger& exchanger, const char* name, int x, Run run);
void LiquidSensor(Plan& plan, int subcoolerX);

// Down from the four-way valve, through the accumulator and along to the compressors.
void SuctionLine(Plan& plan, const Unit& unit, const std::vector<int>& compressors);
void HotGasBypass(Plan& plan);

struct Machine {
    const Spot &speed, &discharge, &injectionEev, &injectionValve;
};
constexpr Machine kFirstInverter{kInverter1, kDischarge1, kInjectionEev1, kInverterInjectionValve};
constexpr Machine kSecondInverter{kInverter2, kDischarge2, kInjectionEev2, kInverterInjectionValve};
// With its oil separator. Gives the point from which the discharge goes on upwards.
Point Compressor(Plan& plan, const Unit& unit, const Machine& machine, int x, Run discharge = kDischarge);
void InjectionBranch(Plan& plan, const Unit& unit, const Machine& machine, int x);
void OilBalance(Plan& plan, int compressorX);
void DischargeHeader(Plan& plan, const std::vector<Point>& outlets);

// ---- Loads (Loads.cpp): from the end of the liquid line to the beginning of the gas line

struct IduRows {
    int pitch = 68;
    const Spot* in = &kIduPipeIn; // null: no pipe temperatures
    const Spot* out = &kIduPipeOut;
    int outColumn = 8;
};
void IndoorUnits(Plan& plan, bool recovery, const IduRows& rows = {});
void SingleLoad(Plan& plan, const Unit& unit, Run liquid);
void DarkField(Plan& plan, Point centre, IduLine::Tells second, int secondSlot);
// One valve, or two side by side, in a liquid line at x.
void Expansion(Plan& plan, const Spot& first, const Spot& second, int from, int x, Run before, Run behind);
constexpr int kExpansionReach = 34; // its pipes end that far behind x

// All of DrawUnit but the load. Gives what the liquid line carries.
Run OutdoorUnit(Plan& plan, const Unit& unit);
} // namespace Cycle
