#include "cycle/circuits/Sections.h"

namespace Cycle
{
using enum Side;

namespace
{
constexpr int kSlots = 8;
constexpr int kStopValveX = 755; // where the outdoor unit ends
constexpr int kLiquidHeaderX = 802, kEevX = 833, kInX = 882, kOutX = 1056, kGasHeaderX = 1087;
constexpr int kCasingLeft = 909, kCasingRight = 1029;
constexpr int kLineHeight = 15;
constexpr int kValveColumn = 5, kPipeInColumn = 7; // of the indoor-unit list

void IndoorUnit(Plan& plan, const IduRows& rows, int slot, Rect casing, int y)
{
    const Point eev{kEevX, y}, in{casing.left, y}, out{casing.right, y};
    plan.Pipe(kLiquidLine.Thin(), {{kLiquidHeaderX, y}, eev});
    plan.Pipe(kLoadLiquid.Thin(), {eev, in});
    plan.Pipe(kLoadGas.Thin(), {out, {kGasHeaderX, y}});
    plan.Symbol(Kind::Eev, eev);
    plan.Put(Kind::Casing, casing);
    plan.Passage(kLoadLiquid, kLoadGas, in, out, std::max(y - casing.top - 6, 2));
    plan.IduCell(kIduEev, kValveColumn, slot, eev);
    if (rows.in) {
        plan.IduCell(*rows.in, kPipeInColumn, slot, {kInX, y});
        plan.IduCell(*rows.out, rows.outColumn, slot, {kOutX, y});
    }
    const Rect field{casing.left, casing.bottom - 2 * kLineHeight - 3, casing.right, casing.bottom};
    plan.Put(Kind::DarkField, field);
    plan.IduLine(IduLine::Air, slot, Rect::At(field.left + 6, field.top + 2, 86, kLineHeight));
    plan.IduLine(IduLine::Fan, slot, Rect::At(field.left + 6, field.top + 2 + kLineHeight, 86, kLineHeight));
    plan.IduLine(IduLine::Number, slot, {field.right - 28, field.top, field.right - 2, field.bottom});
    plan.IduArea(slot, {kLiquidHeaderX + 5, y - 13, casing.left, y + 30});
    plan.IduArea(slot, {casing.left, casing.top, kGasHeaderX - 7, casing.bottom});
}

// It gives each indoor unit hot gas or takes its suction gas, so that some may heat while others cool.
void HeatRecoveryUnit(Plan& plan)
{
    plan.Pipe(kSuctionGas, {{kLoadX - 8, kReturnY}, {kSuctionX, kReturnY}});
    plan.Symbol(Kind::StopValve, {kStopValveX, kReturnY});
    plan.Put(Kind::Plates, {kLoadX - 12, kLiquidY - 14, kLoadX + 14, kReturnY + 20});
    plan.Heading("TXT_CY_RECOVERY_UNIT", {kLoadX + 1, 228});
}

// Up through the exchanger, against the refrigerant, and down through the load.
void WaterCircuit(Plan& plan, Rect exchanger)
{
    constexpr int kLoopX = 1052, kSensorX = 996;
    const int x = exchanger.right - 20, outY = exchanger.top + 26, inY = exchanger.bottom - 26;
    constexpr Rect kUser = Around({kLoopX, 304}, 56, 72);
    plan.Passage(kWater, kWater, {x, inY}, {x, outY}, 9);
    plan.Passage(kWater, kWater, {exchanger.right, inY}, {x, inY}, 0);
    plan.Passage(kWater, kWater, {x, outY}, {exchanger.right, outY}, 0);
    plan.Pipe(kWater, {{exchanger.right, outY}, {kLoopX, outY}, {kLoopX, kUser.top}});
    plan.Pipe(kWater, {{kLoopX, kUser.bottom}, {kLoopX, inY}, {exchanger.right, inY}});
    plan.Put(Kind::AirCoil, kUser, kUpright);
    plan.Passage(kWater, kWater, {kLoopX, kUser.top}, {kLoopX, kUser.bottom}, 22);
    plan.Heading("TXT_CY_LOAD", {kUser.left - 6, 304}, Left);
    if (constexpr Point kPump{kLoopX, 372}; plan.Has(kWaterPump))
        plan.Lamp(kWaterPump, kPump, kUpright, Left, Kind::Pump);
    else
        plan.Symbol(Kind::Pump, kPump, kUpright);
    plan.Sensor(kWaterOut, {kSensorX, outY}, Below);
    plan.Sensor(kWaterIn, {kSensorX, inY}, Below);
}
} // namespace

void IndoorUnits(Plan& plan, bool recovery, const IduRows& rows)
{
    const bool tight = rows.pitch < 60;
    const int top = tight ? 36 : 40, height = tight ? 42 : 58, coil = tight ? 5 : 12;
    const int firstY = top + coil, lastY = firstY + (kSlots - 1) * rows.pitch;
    const int returnY = lastY - coil + height + (tight ? 7 : 8);
    for (int slot = 0; slot < kSlots; ++slot) {
        const int y = top + slot * rows.pitch;
        IndoorUnit(plan, rows, slot, {kCasingLeft, y, kCasingRight, y + height}, y + coil);
    }
    plan.Pipe(kLiquidLine, {{kLoadX, kLiquidY}, {kLiquidHeaderX, kLiquidY}});
    for (const int y : {firstY, lastY})
        plan.Pipe(kLiquidLine, {{kLiquidHeaderX, kLiquidY}, {kLiquidHeaderX, y}});
    plan.Pipe(kLoadGas, {{kGasHeaderX, firstY}, {kGasHeaderX, returnY}, {kLoadX, returnY}, {kLoadX, kGasY}});
    if (recovery)
        HeatRecoveryUnit(plan);
    for (const int y : {kLiquidY, kGasY})
        plan.Symbol(Kind::StopValve, {kStopValveX, y});

    auto head = [&](const char* key, int x, Gauge unit) { plan.Heading(key, {x, top - 35}, Below, unit); };
    head(kIduEev.caption, kEevX, kIduEev.gauge);
    head("TXT_CY_INDOOR_UNITS", (kCasingLeft + kCasingRight) / 2, Gauge::Temperature);
    if (rows.in) {
        head(rows.in->caption, kInX, rows.in->gauge);
        head(rows.out->caption, kOutX, rows.out->gauge);
    }
}

void DarkField(Plan& plan, Point centre, IduLine::Tells second, int secondSlot)
{
    const Rect field = Around(centre, 112, 2 * kLineHeight + 6);
    plan.Put(Kind::DarkField, field);
    plan.Heading("TXT_CY_INDOOR_UNITS", {centre.x, field.top - 3}, Above, Gauge::Temperature);
    plan.IduLine(IduLine::Air, 0, Rect::At(field.left + 8, field.top + 3, 100, kLineHeight));
    plan.IduLine(second, secondSlot, Rect::At(field.left + 8, field.top + 3 + kLineHeight, 100, kLineHeight));
}

void SingleLoad(Plan& plan, const Unit& unit, Run liquid)
{
    constexpr int kValveX = 828, kBottomY = 484;
    constexpr Rect kExchanger{876, 192, 952, 432};
    const bool air = unit.load == Load::Coil;
    const int x = air ? CentreOf(kExchanger).x : kExchanger.left + 20;
    const Point in{x, kExchanger.top}, out{x, kExchanger.bottom};
    Expansion(plan, kLoadEev, kLoadEev2, kLoadX, kValveX, liquid, kLoadLiquid);
    plan.Pipe(kLoadLiquid, {{kValveX + kExpansionReach, kLiquidY}, {x, kLiquidY}, in});
    plan.Pipe(kLoadGas, {out, {x, kBottomY}, {kLoadX, kBottomY}, {kLoadX, kGasY}});
    plan.Put(air ? Kind::AirCoil : unit.load == Load::Shell ? Kind::Shell : Kind::Plates, kExchanger, kUpright);
    plan.Passage(kLoadLiquid, kLoadGas, in, out, air ? 31 : 9);
    plan.Sensor(kLoadInlet, {x, 168}, Right);
    plan.Sensor(kLoadOutlet, {x, 466}, Right);
    plan.Heading(air ? "TXT_CY_INDOOR_COIL" : "TXT_CY_LOAD_EXCHANGER", {kExchanger.left - 8, 330}, Left);
    if (air) {
        plan.Put(Kind::Fan, Around({1020, 330}, 66, 66));
        plan.Card(kIndoorFan, {1020, 384});
    } else {
        WaterCircuit(plan, kExchanger);
    }
    if (unit.iduLines > 0)
        DarkField(plan, {1024, air ? 250 : 110}, IduLine::Fan, 0);
}
} // namespace Cycle
