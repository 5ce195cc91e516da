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
// DecodeIduRow and then DecodeIduDetail, always both. Numbers outside 1 to 64 do nothing.
class IduDecoder
{
public:
    static constexpr int kUnits = 64;

    IduDecoder(const IduDecoder&) = delete;
    IduDecoder& operator=(const IduDecoder&) = delete;

    void SetIduSection(int n); // line n, its error boxes, and the block of its special kind
    void SetIduSections();     // all units of the system, each block once

protected:
    explicit IduDecoder(const char* name);
    ~IduDecoder() = default;

    virtual void PostLine(int n) = 0;
    virtual SpecialVariant Variant() const = 0;

    // ---- Frames

    static bool IsUnit(int n) { return n >= 1 && n <= kUnits; }
    static bool OnIduLine();
    // The unit's own frame on the indoor-unit line. The address of the unit that it has filled; 0: none.
    int DecodeLineRow(FrameBytes b);
    int DecodeLineDetail(FrameBytes b);
    // The fields of a special kind in that frame.
    void DecodeLineKind(FrameBytes b, int n);
    void SetAttributes(const CVFrameParser& packet);
    void CopyCounts(FrameBytes b, int place, int first, int last);

    // ---- The line of a unit, by columns

    void PostLabels(int lastColumn) const;
    static void Post(int n, int column, int kind, const Cell& cell);
    void PostHeader(int n, int colour) const;
    void PostMode(int n, int mode, int fan) const;       // columns 3 and 4
    void SetStatusMode(int n, bool bothModes) const;     // for the control windows of the older families
    // Columns 6 to 9. `ownMode`: model types whose units cool and heat side by side.
    void PostTemperatures(int n, const Cell& air, float pipeIn, float pipeOut, std::initializer_list<int> ownMode);
    void PostKind(int n) const;                          // columns 10 and 11
    static void BlankSilentLine(int n, const IDU_ROW& row, int textKind);
    // Older families tell the error 12 only when the unit's own compressor reports it too.
    void TellErrors(int n, bool older);

    float Air(int code) const { return m_cSensor.m_aIduAir[code]; }
    float Pipe(int code) const { return m_cSensor.m_aIduPipe[code]; }

    std::array<int, kUnits + 1> m_Comm{}; // communication counts
    std::array<IDU_ROW, kUnits + 1> m_Row;
    std::array<IDU_DETAIL, kUnits + 1> m_Detail;
    const CSensorTable& m_cSensor;
    CRefrigTable m_cMatch;

private:
    void FindRecordedKind(int n) const;
    void CountKinds();
    void PostBlock(int kind) const;

    std::array<int, 8> m_Count{}; // units by special kind, as counted last
};

// One of the types is the model type of the system.
bool IsModelType(std::initializer_list<int> types);
