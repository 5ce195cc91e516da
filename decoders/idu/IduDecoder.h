#pragma once

#include "decoders/idu/SpecialUnits.h"
#include "proto/FrameBytes.h"

#include <array>
#include <initializer_list>

class CVFrameParser;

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

protected:
    static constexpr int kUnits = 64;
    static bool IsUnit(int n) { return n >= 1 && n <= kUnits; }

    explicit IduDecoder(const char* name);
    ~IduDecoder() = default;

    virtual void PostLine(int n) = 0;
    virtual SpecialVariant Variant() const = 0;

    // ---- Frames

    // The unit's own frame on the indoor-unit line. Gives the address of the unit that it has filled; 0: none.
    int DecodeLineRow(FrameBytes b);
    int DecodeLineDetail(FrameBytes b);
    // A list of attributes from the packet mode of that line.
    void SetAttributes(const CVFrameParser& packet);
    // Communication counts of the units from `first` to `last`, from the place on.
    void CopyCounts(FrameBytes b, int place, int first, int last);

    // ---- The line of a unit, by columns

    // The columns 2 to 13, that all have.
    void PostColumnLabels() const;
    void PostColumn(int n, int column, int kind, Cell cell, int flag = 0) const;
    void PostName(int n, int colour) const;
    void PostMode(int n, int mode, int fan) const; // columns 3 and 4
    // Columns 6 to 9. `sideBySide`: the units of this model cool and heat at the same time.
    void PostTemperatures(int n, bool sideBySide) const;
    void PostTemperatures(int n, const Cell& airCell, float air, float in, float out, bool sideBySide) const;
    void PostKindAndCount(int n) const; // columns 10 and 11
    void BlankSilentLine(int n, int textKind) const;

    // Mode and fan for the control windows of the older families: 1 both, 2 cooling, 3 heating.
    void SetOlderStatus(int n, bool bothModes) const;
    // The older families tell error 12 only when the unit's own compressor reports it too.
    void TellErrors(int n, bool older);

    std::array<int, kUnits + 1> m_Comm{};
    std::array<IDU_ROW, kUnits + 1> m_Row;
    std::array<IDU_DETAIL, kUnits + 1> m_Detail;
    const CSensorTable& m_cSensor;
    CRefrigTable m_cMatch;

private:
    void FindKind(int n) const;
    void CountKinds();
    void PostBlock(int kind) const;

    std::array<int, 8> m_nKindCount{}; // special units of this system, as counted last
};

// One of the types is that of the connected model.
bool IsModelType(std::initializer_list<int> types);
// Bit 7 is the sign.
constexpr int SignAndMagnitude(int byte)
{
    return byte & 0x80 ? -(byte & 0x7F) : byte;
}
