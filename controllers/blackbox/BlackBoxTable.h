#pragma once

#include "controllers/Reading.h"
#include "proto/ModelTable.h"

#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// What a family says about its black box: its columns, and where they stand in the frames of a record.

// The model types that have a column.
class BlackBoxTypes
{
public:
    constexpr BlackBoxTypes() = default; // all
    static constexpr BlackBoxTypes Only(std::initializer_list<int> types) { return {types, true}; }
    static constexpr BlackBoxTypes AllBut(std::initializer_list<int> types) { return {types, false}; }

    constexpr bool Has(int type) const { return (type >= 0 && m_named[type / 64] >> type % 64 & 1) == m_only; }

private:
    constexpr BlackBoxTypes(std::initializer_list<int> types, bool only) : m_only(only)
    {
        for (int type : types)
            m_named[type / 64] |= std::uint64_t(1) << type % 64;
    }

    std::uint64_t m_named[2] = {};
    bool m_only = false;
};

struct BlackBoxColumn {
    const char* name; // "@" stands for the unit: M, S1, A ...
    int place;
    reading::Conversion text;
    BlackBoxTypes types = {};
};

// The frames of one record, from their head byte on.
struct BlackBoxRecord {
    std::vector<std::vector<std::uint8_t>> parts;

    // Without bytes when the record has no such part.
    FrameBytes Part(int n) const { return n >= 0 && n < int(parts.size()) ? FrameBytes(parts[n]) : FrameBytes(); }
    // The same where part n is unit n, with its values in the bytes 4 to `last`; without bytes if it has measured none.
    FrameBytes Unit(int n, int last) const { return reading::Measured(Part(n), 4, last); }
};

// One line of the file. Names and fields are made together, so they cannot get out of step.
class BlackBoxLine
{
public:
    explicit BlackBoxLine(const CRefrigTable& refrigerant) : m_refrigerant(refrigerant) {}

    // The columns that the connected model has; their places count from the start of `bytes`. A column whose byte
    // has not come holds "-".
    void Add(std::span<const BlackBoxColumn> columns, FrameBytes bytes, std::string_view unit = "");
    // For a name that one unit spells unlike the others: the column of this name that was added last gets the other.
    void Respell(std::string_view name, std::string_view as);

    // Each begins with a comma.
    std::string Names() const;
    const std::string& Fields() const { return m_fields; }

private:
    const CRefrigTable& m_refrigerant;
    std::vector<std::string> m_names;
    std::string m_fields;
};

struct BlackBoxTable {
    // What follows "Count" on the second line of the head. The columns stand on the third, unless they stand here.
    enum SecondLine { Units, Columns, Nothing };

    void (*FormatBlackBoxRow)(BlackBoxLine&, const BlackBoxRecord&);
    bool namesFamily = false; // the head says "family/model", not the model alone
    SecondLine secondLine = Units;
};

// The words of the tables.
namespace blackbox
{
using namespace reading;

inline constexpr const char* kUnitNames[] = {"M", "S1", "S2", "S3"};
// The outdoor units of the system: 1 to `most`.
int OutdoorUnits(int most = 4);

template <typename... Types>
constexpr BlackBoxTypes Only(Types... types)
{
    return BlackBoxTypes::Only({types...});
}

template <typename... Types>
constexpr BlackBoxTypes AllBut(Types... types)
{
    return BlackBoxTypes::AllBut({types...});
}

// In the engineer's units.
std::string HighPressure(const Reading&);
std::string LowPressure(const Reading&);
std::string DischargeCurve(const Reading&);
std::string AirCurve(const Reading&);
std::string SuctionCurve(const Reading&);
std::string PipeCurve(const Reading&);
std::string SignedDegrees(const Reading&); // the byte is in degrees C
std::string Difference(const Reading&);    // of temperatures, in tenths

std::string WholeFifths(const Reading&); // the remainder is dropped

// Some families write their temperatures seven characters wide.
template <Conversion Text>
std::string Padded(const Reading& r)
{
    return Format("%7s", Text(r).c_str());
}
} // namespace blackbox
