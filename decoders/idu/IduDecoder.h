#pragma once

#include "decoders/idu/SpecialUnits.h"
#include "proto/FrameBytes.h"
#include "proto/ModelTable.h"

#include <array>
#include <initializer_list>
#include <optional>

class CVFrameParser;

// Columns of the indoor-unit table.
enum IduColumn {
    kNameColumn = 1,
    kCapacityColumn,
    kModeColumn,
    kFanColumn,
    kValveColumn,
    kAirColumn,
    kPipeInColumn,
    kPipeOutColumn,
    kGapColumn, // superheat of a cooling unit, subcooling of a heating one
    kKindColumn,
    kCountColumn, // how often the unit has answered
    kCentralColumn,
    kErrorColumn,
    kHumidityColumn,
    kLockColumn,
    kGapTargetColumn = kLockColumn, // 14-byte families
    kLastColumn = 18,
};

// What the four indoor-unit decoders have in common: records by address, the lines of the indoor-unit table (group 1,
// section 2) and the blocks of the special units (group 5, section 1).
//
// A decoder of an outdoor unit has one or two of them as members and hands them the frames of the indoor units:
// DecodeIduRow and then DecodeIduDetail, always both. Units outside 1 to 64 do nothing.
class IduDecoder
{
public:
    IduDecoder(const IduDecoder&) = delete;
    IduDecoder& operator=(const IduDecoder&) = delete;

    void SetIduSection(int n); // line n, its error boxes, and the block of its special kind
    void SetIduSections();     // all units of the system, each block once
    // A unit beyond the entered number has no line, but the commands for others can reach it.
    void NoteUnlisted(int n);

protected:
    static constexpr int kUnits = 64;
    static bool IsUnit(int n) { return n >= 1 && n <= kUnits; }

    explicit IduDecoder(const char* name);
    ~IduDecoder() = default;

    virtual void PostLine(int n) = 0;
    virtual SpecialVariant Variant() const = 0;

    // ---- Frames

    // The row to be filled. `told`: whether anything but zeros has come. An outdoor unit that has just started has not
    // heard of its indoor units yet, and they stay of the kind that they were. What a unit of another kind has told at
    // this address is forgotten.
    IDU_ROW& Reports(int n, int kind, bool told = true);
    // After that. When one unit tells newer codes, the capacities of all are such codes.
    void NoteCapacityCodes(int n, bool newer);
    // The unit's own frame on the indoor-unit line. Gives the address of the unit that it has filled; 0: none.
    int DecodeLineRow(FrameBytes b);
    int DecodeLineDetail(FrameBytes b);
    // The two bytes of switches with which a water unit begins its part of a page of the outdoor-unit link.
    static void DecodeWaterSwitches(IDU_DETAIL& d, FrameBytes b, int kind);
    // WHU and CASCADE units on that link: their part of the page.
    static void DecodeWaterUnit(IDU_DETAIL& d, FrameBytes b, int kind);
    // A list of attributes from the packet mode of that line.
    void SetAttributes(const CVFrameParser& packet);
    // Communication counts of the units from `first` to `last`, from the place on.
    void CopyCounts(FrameBytes b, int place, int first, int last);

    // ---- The line of a unit, by columns

    // From the capacity to the error, that all have.
    void PostColumnLabels() const;
    void PostColumn(int n, int column, int kind, Cell cell, int flag = 0) const;
    void PostName(int n, int colour) const;
    void PostMode(int n, int mode, int fan) const;
    void NoteRunMode(int n, IduMode mode); // for the control windows
    // Mode and fan of the older families, also for the control windows: there 1 is both modes, 2 cooling, 3 heating.
    void PostOlderMode(int n, bool heatsBoth);
    // Air, pipes and gap.
    void PostTemperatures(int n) const;
    void PostTemperatures(int n, Reported<float> air, Reported<float> in, Reported<float> out,
                          Cell (*showAir)(double, int, int) = F2) const;
    void PostKindAndCount(int n) const;
    void BlankSilentLine(int n, int textKind) const;

    // It runs, and heats water and the room at once.
    static bool HeatsBoth(const IDU_ROW& row);
    // The older families tell error 12 only when the unit's own compressor reports it too.
    void TellErrors(int n, bool older);

    std::array<std::optional<int>, kUnits + 1> m_Comm; // communication counts; none on the indoor-unit line
    std::array<IDU_ROW, kUnits + 1> m_Row;
    std::array<IDU_DETAIL, kUnits + 1> m_Detail;
    const CSensorTable& m_cSensor;
    CRefrigTable m_cMatch;

private:
    void NoteOlderMode(int n, bool heatsBoth);
    void FindKind(int n) const;
    void CountKinds();
    bool HasDetail(int n) const;
    void PostBlocks() const;
    void PostBlock(int kind, bool anew = false) const;

    std::array<int, 8> m_nKindCount{}; // special units of this system, as counted last
};

// One of the types is that of the connected model.
bool IsModelType(std::initializer_list<int> types);
// Bit 7 is the sign.
constexpr int SignAndMagnitude(int byte)
{
    return byte & 0x80 ? -(byte & 0x7F) : byte;
}
