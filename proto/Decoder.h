#pragma once

#include "proto/FrameBytes.h"

#include <cstdint>
#include <optional>

class CRefrigTable;
class CVFrameParser;

// Turns the pages of one model family into items. What a family does not offer does nothing.
//
// The constructor posts all labels; SetParser with the code 1000 posts every value once. Afterwards the controller
// hands each good page to one of the page functions and then calls SetParser with the same arguments, which posts
// what this page feeds. Frames begin with their head byte. Numbers outside the records do nothing.
class Decoder
{
public:
    static constexpr int kAll = 1000;

    virtual ~Decoder() = default;
    virtual void DecodeCommandPage(FrameBytes, int /*code*/, int /*index*/) {} // CRC-16 link
    virtual void DecodeOduPage(FrameBytes, int /*page*/) {}                    // 14-byte link
    virtual void DecodePage(FrameBytes, int /*page*/) {} // 13-byte link, and the indoor-unit line of all
    virtual void DecodeModbusReply(FrameBytes, int /*function*/, int /*block*/) {}
    virtual void SetParser(FrameBytes, int code, int index = 0) = 0;
    // Packets of the indoor-unit line: the attributes of one indoor or heat-recovery unit, by the end of address 2
    // (100 + n: indoor unit n; 80 n: heat-recovery unit n + 1). Decodes and posts.
    virtual void SetIduAttributeData(const CVFrameParser&) {}

    // Pressures for black box and reports.
    virtual const CRefrigTable& Refrigerant() const = 0;
    // Single packages: an automatic test runs, so no report can be made.
    virtual bool AutoTestRuns() const { return false; }
};

// ---- What every decoder needs

// The curves of the refrigerant that the settings name. Without such curves all pressures read 0: the engineer is told.
void ChooseRefrigerant(CRefrigTable& table, const char* decoder);

// The errors of one unit, told once each while the alarm button is on: "ODU1 CH105 Err" and the time.
struct ErrorMemory {
    int last = 0, before = 0;
    std::optional<std::int64_t> goneSince; // ms; none while the unit has an error

    // An error that was told last, or (with `both`) the time before, is not told again, unless the unit has been
    // without any for a minute.
    void Tell(const char* unit, int number, int error, bool both = true, const char* code = "CH");
};
