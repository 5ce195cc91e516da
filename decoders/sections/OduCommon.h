#pragma once

#include "common/RefrigTable.h"
#include "common/SensorTable.h"
#include "proto/Decoder.h"
#include "proto/ItemTable.h"
#include "proto/ModelTable.h"

#include <array>
#include <span>
#include <string>
#include <vector>

// What the decoders of outdoor units have in common, whatever the family.

constexpr int kMostOdu = 4;
constexpr float kAtmosphere = 101.325f; // kPa

// Outdoor units of the system, 0 to 4.
int OduCount();
inline bool HasOdu(int unit)
{
    return unit >= 0 && unit < OduCount();
}

// The unit has told which model of its family it is. True: another one than before, and the program goes on with it.
bool BecomeType(int modelType);

// Of an actuator's value: its alarm goes before a force by the engineer.
int ActuatorColour(int alarm, int forced);

// ---- Cells that many families have

inline Cell Tenths(int steps)
{
    return F1(steps / 10.0);
}
inline Cell Fifths(int steps)
{
    return F1(steps / 5.0);
}
inline Cell Fives(int steps)
{
    return D(steps * 5);
}
inline Cell Pulses(int pulses, int forced)
{
    return D(pulses, ActuatorColour(0, forced));
}
Cell TargetAndTrace(int target, int trace, int colour); // "60/58"
// A value that no page of the indoor-unit line carries shows "-" there.
Cell OduLinkOnly(Cell cell);

// One text a unit: "a/b\nc/d". A silent one has "-".
template <class TextOf>
std::string JoinUnits(int count, TextOf text)
{
    std::string all;
    for (int n = 0; n < count; ++n) {
        if (n)
            all += n % 2 ? '/' : '\n';
        all += IsSilent(OduId(n)) ? "-" : std::string(text(n));
    }
    return all;
}

// Rows that another model of the family fills: the column of labels and `units` columns of values. They count from the
// first row of the table.
void PostBlankRows(const Table& table, int fromRow, int toRow, int units);
void ClearRows(const Table& table, int rows); // the first ones, and their shade

// The labels of a table whose variant the unit tells. was: the variant that has been shown, 0 for none. Where rows move
// with the variant, no label, shade or value of the old one may stay.
template <class Rows>
void PostVariantLabels(const Table& table, const Rows& rows, unsigned is, unsigned was)
{
    const auto differs = [is, was](const auto& row) { return !(row.on & is) != !(row.on & was); };
    if (was && std::ranges::any_of(rows, differs))
        ClearRows(table, CountRows(rows, was));
    PostLabels(table, rows, is);
}

// The same of the pairs of label and value.
template <class Pairs>
void PostVariantPairLabels(const Table& table, const Pairs& pairs, unsigned is, unsigned was)
{
    for (const auto& p : pairs)
        if ((p.on & was) && !(p.on & is))
            for (const int column : {p.pair * 2 - 1, p.pair * 2})
                PostCell(table, p.row * 100 + column, kLiteral, {"", kText.quantity});
    PostPairLabels(table, pairs, is);
}

// All tables of a family that look at the same thing.
template <class View>
struct PlacedRows {
    Table place;
    std::span<const Row<View>> rows;
};

template <class View, std::size_t N>
void PostLabels(const PlacedRows<View> (&tables)[N], unsigned is)
{
    for (const PlacedRows<View>& table : tables)
        PostLabels(table.place, table.rows, is);
}

template <class View, std::size_t N>
void PostValues(const PlacedRows<View> (&tables)[N], unsigned is, int column, const View& view)
{
    for (const PlacedRows<View>& table : tables)
        PostValues(table.place, table.rows, is, column, view);
}

// ---- Group 1, section 1: targets and traces of the whole system

struct OduTargets {
    Reported<int> highTarget, high, lowTarget, low;                                     // kPa
    Reported<float> superheatTarget, subcoolTarget;                                     // K
    Reported<float> condensing, evaporating, suction, subcoolOut, liquidPipe, iduPipes; // degrees C
    Reported<float> highGlide, lowGlide;                                                // K, see CRefrigTable
    int highColour = 0, lowColour = 0, ratioColour = 0;                                 // of a check point

    // Pressures and boiling temperatures from the codes of the sensors.
    void SetPressures(const CRefrigTable& match, Reported<int> highCode, Reported<int> lowCode);
    float Superheat(float gas) const { return gas - (evaporating + lowGlide); }
    float Subcooling(float liquid) const { return (condensing - highGlide) - liquid; }
    float Ratio() const { return (float(high) + kAtmosphere) / (float(low) + kAtmosphere); }
};

// From the codes in the record of a unit. The liquid pipe and the pipes of the indoor units are the family's to add.
template <class Unit>
OduTargets TargetsOf(const Unit& o, const CRefrigTable& match, const CSensorTable& sensor)
{
    OduTargets t;
    t.highTarget = At(match.m_aHighPressure, o.highTarget);
    t.lowTarget = At(match.m_aLowPressure, o.lowTarget);
    t.superheatTarget = Derive([&o] { return float(o.superheatTarget) / 10; });
    t.subcoolTarget = Derive([&o] { return float(o.subcoolTarget) / 10; });
    t.SetPressures(match, o.high, o.low);
    t.suction = At(sensor.m_aSuction, o.suction);
    t.subcoolOut = At(sensor.m_aPipe, o.subcoolOut);
    return t;
}

// The cells of that table: a family that shows something else in one place leaves it out and posts its own.
enum TargetCell : unsigned {
    kHighTargetCell = 1 << 0,
    kHighCell = 1 << 1,
    kIduPipesCell = 1 << 2,
    kLowTargetCell = 1 << 3,
    kLowCell = 1 << 4,
    kRatioCell = 1 << 5,
    kSuperheatTargetCell = 1 << 6,
    kSuperheatCell = 1 << 7,
    kSubcoolingCell = 1 << 8,
    kSubcoolTargetCell = 1 << 9,
    kSubcoolCell = 1 << 10,
    kAllTargetCells = (1 << 11) - 1,
};
void PostTargetLabels(unsigned cells = kAllTargetCells);
void PostTargets(std::span<const OduTargets> units, int count, unsigned cells = kAllTargetCells);

// Boiling temperatures of one unit for g_OduStatus, from the codes of its pressure sensors.
void SetStatusPressures(int unit, const CRefrigTable& match, Reported<int> highCode, Reported<int> lowCode);

// ---- Group 1, section 6: the lines of the status panel

enum ModelLine : int {
    kModeLine = 1,
    kErrorLine = 3,
    kNameLine,
    kMainVersionLine,
    kExtensionLine,
    kEepromLine,
    kInverterVersionLine,
    kFanVersionLine,
};
void PostModelLine(ModelLine line, const Cell& cell);
// One text a unit. A version of zeros has not been told yet.
template <class TextOf>
void PostVersionLine(ModelLine line, TextOf text, int units = OduCount())
{
    PostModelLine(line, {JoinUnits(units, [&](int n) {
                      const std::string version = text(n);
                      return version.find_first_not_of("0./") == version.npos ? "-" : version;
                  })});
}
void PostUnknownVersions(std::initializer_list<ModelLine> lines);
std::string OduErrorText(int error, int number); // "105-2"; error 0: empty
// One text a unit. Those that are not empty are shown in turn.
void PostErrorLine(std::vector<std::string> texts, int colour = kAlert);

// The error line of all outdoor units; each of them raises its own box.
// unitOf(n): a record with `error`, `number` and the ErrorMemory `told`. both: see ErrorMemory::Tell.
template <class UnitOf>
void PostErrors(UnitOf unitOf, bool both = true, int colour = kAlert)
{
    std::vector<std::string> texts;
    for (int n = 0; n < OduCount(); ++n) {
        auto& o = unitOf(n);
        o.told.Tell("ODU", o.number, o.error, both);
        texts.push_back(OduErrorText(o.error, o.number));
    }
    PostErrorLine(std::move(texts), colour);
}

// ---- Group 1, section 7: what the five trend graphs show at first
//
// Each list holds keys of eight digits: section, sub-section, row (2), column (2), number within the text, colour.

constexpr const char* kIduGraph = "21010607, 21010701, 21010805, 21010909, 21010508"; // the same for nearly all
void PostGraphPresets(const std::array<const char*, 5>& lists);

// ---- Group 1, section 8: protections that hold a drive back

struct Limits {
    Reported<bool> overload, current, temperature, voltage;

    void operator|=(const Limits& more)
    {
        for (const auto field : {&Limits::overload, &Limits::current, &Limits::temperature, &Limits::voltage})
            if ((more.*field).IsKnown())
                this->*field = (this->*field).Or(false) || more.*field;
    }
};
void PostLimitLabels();
void PostLimits(int unit, const Limits& limits);

// ---- First row of the emergency table: what the program sends right now

// I indoor-unit commands, O and H control frames for outdoor and heat-recovery units, each with the number by which
// the unit confirms the control, if it tells one; N nothing.
std::string ControlText(Reported<int> confirmed);
