#include "record/RecordTables.h"

#include "common/Names.h"

#include <algorithm>
#include <initializer_list>

using Kind = TableKind;

// clang-format off
const RecordTable g_RecordTables[] = {
    {"ODU1", Kind::Odu, 0}, {"ODU2", Kind::Odu, 1},
    {"IDU1", Kind::Idu, 0}, {"IDU2", Kind::Idu, 1}, {"IDU3", Kind::Idu, 2}, {"IDU4", Kind::Idu, 3},
    {"IDU5", Kind::Idu, 4}, {"IDU6", Kind::Idu, 5}, {"IDU7", Kind::Idu, 6}, {"IDU8", Kind::Idu, 7},
    {"HR1", Kind::Hru, 0}, {"HR2", Kind::Hru, 1}, {"HR3", Kind::Hru, 2}, {"HR4", Kind::Hru, 3},
    {"HR5", Kind::Hru, 4}, {"HR6", Kind::Hru, 5}, {"HR7", Kind::Hru, 6}, {"HR8", Kind::Hru, 7},
    {"SIDU1", Kind::SpecialIdu, 0}, {"SIDU2", Kind::SpecialIdu, 1}, {"SIDU3", Kind::SpecialIdu, 2},
    {"SIDU4", Kind::SpecialIdu, 3}, {"SIDU5", Kind::SpecialIdu, 4}, {"SIDU6", Kind::SpecialIdu, 5},
    {"SIDU7", Kind::SpecialIdu, 6}, {"SIDU8", Kind::SpecialIdu, 7},
    {"EMCTL", Kind::Emergency}, {"NOISE", Kind::Noise}, // reserved names
    {"MISC", Kind::Misc}, {"ECU", Kind::Ecu}, {"FDD", Kind::Fdd},
};
// clang-format on

namespace
{
constexpr int kUnitsPerFile = 8;

// ---- What sets the model types apart

using Types = std::initializer_list<int>;
using namespace Type;

// clang-format off
const Types kWithFdd = {
    GHP_III, GHP_III_Beta, AerisS, Aeris5, Aeris5_A, Aeris5_H, Aeris5_UXC, Aeris5_HR, Kesto5, Kesto5_HR};
const Types kWithIndoorFan    = {Davedu, Vizudi}; // six more columns in ODU2
const Types kSecondCircuitAll = {Vizudi};         // its second table of on and off is marked "_S1" too
const Types kLongSpecial      = {Monobloc};       // 50 rows a special indoor unit

// Fields of the summary's values, by pair and row.
enum Spread { k1, k2, kN, k2N }; // N: outdoor units
struct Summary {
    Types types;
    Spread pairs[3][4];
};
const Summary kSummaries[] = {
    {{QTCWater, QTCVanta},                {{kN, kN, kN, kN},     {kN, kN, kN, kN},     {kN, kN, kN, kN}}},
    {{GHP_III, GHP_III_Beta, GHP_III_HW}, {{k1, k1, kN, kN},     {kN, kN, kN, kN},     {kN, kN, kN, kN}}},
    {{SlimJorin, VantaCDU},               {{kN, kN, kN, kN},     {kN, kN, kN, kN},     {k1, kN, kN, kN}}},
    {{PackageII_B, Vizudi},               {{k2, k2, k2, k1},     {k2, k2, k2, k2},     {k1, k2, k2, k2}}},
    {{QTCShellII, QTCVantaII},            {{k2N, k2N, k2N, k2N}, {k2N, k2N, k2N, k2N}, {kN, k2N, k2N, kN}}},
    {{VantaJorin},                        {{k1, k1, kN, k1},     {kN, kN, kN, kN},     {k1, kN, k1, kN}}},
    {{},                                  {{k1, k1, kN, k1},     {kN, kN, kN, kN},     {k1, kN, kN, kN}}}, // all others
};

// No decoder of these models tells the values.
constexpr struct {
    const char *name, *after, *value;
} kIndoorFan[] = {
    {"TXT_IDU_FAN_INPUT_CURRENT",    "",   nullptr},
    {"TXT_IDU_FAN_INPUT_VOLTAGE",    "",   nullptr},
    {"TXT_IDU_FAN_DC_VOLTAGE",       "",   nullptr},
    {"TXT_IDU_FAN_LIMIT",            "",   "TXT_NA"},
    {"TXT_FAN_STATE_LIMITED_REASON", "_A", "TXT_NA"},
    {"TXT_FAN_STATE_LIMITED_REASON", "_B", "TXT_NA"},
};
// clang-format on

bool IsOneOf(int type, Types types)
{
    return std::ranges::find(types, type) != types.end();
}

// ---- The walk

class Walk
{
public:
    Walk(const RecordedSystem& system, const RecordTable& table) : m_system(system), m_file(table.file) {}

    void Odu1()
    {
        SummaryPairs();
        EachOdu({Section::OnOff, 1}, 10);
        EachOdu({Section::OnOff, 2}, 10, kSingle, Is(kSecondCircuitAll) ? 10 : 0);
        EachOdu({Section::Actuators, 1}, 7, kPairs);
        const Values others = Has(Feature::SingleActuatorValues) ? kSingle : kPairs;
        EachOdu({Section::Actuators, 2}, 7, others, Has(Feature::TwoCircuits) ? 6 : 0);
        EachOdu({Section::Sensors, 1}, 21, others);
    }

    void Odu2()
    {
        EachOdu({Section::Sensors, 2}, 21, kPairs, Has(Feature::TwoCircuits) ? 21 : 0);
        EachOdu({Section::Limits, 1}, 4);
        EachOdu({Section::Limits, 2}, 4, kSingle, Has(Feature::TwoCircuits) ? 4 : 0);
        if (Is(kWithIndoorFan))
            for (const auto& column : kIndoorFan)
                items.push_back({.after = column.after, .fixedName = column.name, .fixedValue = column.value});
    }

    void IndoorUnits()
    {
        for (int unit = FirstUnit(); unit <= LastUnit(m_system.counts.idu); ++unit)
            for (int column = 2; column <= 19; ++column)
                items.push_back({.label = CellPlace::In(Section::IndoorUnits, 0, column),
                                 .value = CellPlace::In(Section::IndoorUnits, unit, column),
                                 .after = std::to_string(unit)});
    }

    void HeatRecoveryUnits()
    {
        for (int unit = FirstUnit(); unit <= LastUnit(m_system.counts.hru); ++unit)
            for (int row = 2; row <= (m_system.newHru ? 64 : 32); ++row)
                items.push_back({.label = CellPlace::In(Group::HeatRecovery, row, 1),
                                 .value = CellPlace::In(Group::HeatRecovery, row, unit + 1),
                                 .before = "HR" + std::to_string(unit) + "_"});
    }

    void SpecialUnits()
    {
        const auto units = m_system.SpecialUnits();
        for (int unit = FirstUnit(); unit <= LastUnit(int(units.size())); ++unit) {
            const auto [label, data] = units[unit - 1];
            for (int row = 2; row <= (Is(kLongSpecial) ? 51 : 32); ++row) // the address stands under the kind's title
                items.push_back({.label = CellPlace::In(Group::SpecialIdu, row == 2 ? 1 : row, label),
                                 .value = CellPlace::In(Group::SpecialIdu, row, data)});
        }
    }

    void Engines()
    {
        EachOdu(Table(Group::Additional).InSection(1), 3);
        EachOdu(Table(Group::Additional).InSection(2), 3);
        EachOdu(Table(Group::Additional).InSection(3), 10);
        EachOdu(Table(Group::Additional, 2).InSection(3), 10);
        EachOdu(Table(Group::Additional).InSection(4), 10);
    }

    void Miscellaneous() { List(Group::Miscellaneous, 40); }
    void FaultDetection() { List(Group::FaultDetection, 14); }

    std::vector<RecordItem> items;

private:
    enum Values { kSingle, kPairs };

    bool Is(Types types) const { return IsOneOf(m_system.type, types); }
    bool Has(Feature feature) const { return GetModelType(m_system.type).Has(feature); }
    int FirstUnit() const { return m_file * kUnitsPerFile + 1; }
    int LastUnit(int count) const { return std::min((m_file + 1) * kUnitsPerFile, count); }

    void SummaryPairs()
    {
        const Summary* summary = kSummaries;
        while (summary->types.size() != 0 && !Is(summary->types))
            ++summary;
        const int n = m_system.counts.odu;
        const int fields[] = {1, 2, n, 2 * n};
        for (int pair = 0; pair < 3; ++pair)
            for (int row = 1; row <= 4; ++row)
                items.push_back({.label = CellPlace::In(Section::Targets, row, 2 * pair + 1),
                                 .value = CellPlace::In(Section::Targets, row, 2 * pair + 2),
                                 .spread = fields[summary->pairs[pair][row - 1]],
                                 .oneCell = true});
    }

    // marked: so many rows belong to the second circuit.
    void EachOdu(Table table, int rows, Values values = kSingle, int marked = 0)
    {
        for (int row = 1; row <= rows; ++row)
            items.push_back({.label = CellPlace::In(table, row, 1),
                             .value = CellPlace::In(table, row, 2),
                             .spread = m_system.counts.odu,
                             .mayPair = values == kPairs,
                             .after = row <= marked ? "_S1" : ""});
    }

    void List(Group group, int rows)
    {
        for (int row = 1; row <= rows; ++row)
            items.push_back({.label = CellPlace::In(group, row, 1), .value = CellPlace::In(group, row, 2)});
    }

    const RecordedSystem& m_system;
    int m_file;
};

int FilesOf(const RecordedSystem& system, Kind kind)
{
    switch (kind) {
    case Kind::Odu:
        return 2;
    case Kind::Idu:
        return CeilDiv(system.counts.idu, kUnitsPerFile);
    case Kind::Hru:
        return CeilDiv(system.counts.hru, kUnitsPerFile);
    case Kind::SpecialIdu:
        return CeilDiv(int(system.SpecialUnits().size()), kUnitsPerFile);
    case Kind::Misc:
    case Kind::Ecu:
        return GetModelType(system.type).Has(Feature::Engine);
    case Kind::Fdd:
        return IsOneOf(system.type, kWithFdd);
    default:
        return 0;
    }
}
} // namespace

const std::string& CellPlace::Text() const
{
    static const std::string none;
    const ITEM_VALUE* const cell = Find();
    return cell ? cell->text : none;
}

std::vector<const RecordTable*> TablesOf(const RecordedSystem& system)
{
    std::vector<const RecordTable*> tables;
    for (const RecordTable& table : g_RecordTables)
        if (table.file < FilesOf(system, table.kind))
            tables.push_back(&table);
    return tables;
}

std::vector<RecordItem> ItemsOf(const RecordedSystem& system, const RecordTable& table)
{
    Walk walk(system, table);
    switch (table.kind) {
    case Kind::Odu:
        table.file == 0 ? walk.Odu1() : walk.Odu2();
        break;
    case Kind::Idu:
        walk.IndoorUnits();
        break;
    case Kind::Hru:
        walk.HeatRecoveryUnits();
        break;
    case Kind::SpecialIdu:
        walk.SpecialUnits();
        break;
    case Kind::Misc:
        walk.Miscellaneous();
        break;
    case Kind::Ecu:
        walk.Engines();
        break;
    case Kind::Fdd:
        walk.FaultDetection();
        break;
    default:
        break;
    }
    return std::move(walk.items);
}
