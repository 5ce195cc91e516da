#pragma once

// What a frame on the link of the outdoor unit is about, which unit it belongs to, and which file has the layout of its
// page: one of `decoders`, where no folder is named. Codes are decimal, and the bytes that a frame begins with are
// hexadecimal. Bytes count from 0. The row of a model in ModelTable.cpp tells its link.
//
// The engineer's commands have codes of their own: CommandFrames.h, Page13Frames.h and Page14Frames.h in `controllers`.
// Those that force outdoor and heat-recovery units stand in `tools/odu`: *Forms.cpp, Page14Frame.h.

// ---- CRC-16 link
//   request  02 08 code index key key, CRC-16
//   reply    02 length code index data, CRC-16
// The index, byte 3, chooses the outdoor unit: 100 is the master, 101 to 103 are the slaves. Byte 4 chooses the indoor
// unit; a heat-recovery unit has 64 + its number there.
namespace crc16
{
enum Code : int {
    kSubModel = 10,       // the file of the family
    kVersions = 11,       // OduVersion.cpp; what the unit is, and how many units it has: proto/ModelTable.cpp
    kAllData = 12,        // asks for a burst: from the main page of each outdoor unit to the end of the cycle
    kMainPage = 12,       // the file of the family
    kDrives = 13,         // four pages a unit, with the index 100 + 4 x unit + page: Drives.cpp
    kEndOfCycle = 14,     // steps of the controls: EmergencyTable.cpp, PrtcVantaJorin.cpp
    kEmergency = 15,      // protections: the same
    kLastOduPage = 17,    // no decoder reads 16 and 17
    kNoise = 31,          // NoiseBands.h
    kFaultDetection = 32, // FaultDetection.cpp
    kOperatingTimes = 36, // index 100 all outdoor units, 101 an indoor unit: UnitInfo.h
    kProductInfo = 37,    // models and serial numbers: UnitInfo.h
    kInitialMass = 38,    // FaultDetection.cpp
    kIdu = 41,            // PrtcIdu5.cpp
    kHru = 42,            // HeatRecovery.cpp
    kIduCounts = 43,      // one byte an indoor unit from byte 4 on: how often it has answered
    kBlackBox = 61,       // the index is the record; byte 4 chooses the outdoor unit, from 0: controllers/blackbox
    kReport = 63,         // the index is the page: controllers/report

    // Gas heat pumps III. Their layouts of 11 to 14 are their own, too: PrtcGHP3.cpp, GhpEmergency.cpp.
    kEngineInfo = 64,     // models and serial numbers: UnitInfo.h
    kEngineCounters = 65, // GasEngine.cpp
    kFirstEcuPage = 66,   // the same, one code for each page of the control unit
    kLastEcuPage = 70,    // brings nothing
    kLastEnginePage = 91,
};
constexpr int kFirstIndex = 100;
} // namespace crc16

// ---- 14-byte link
//   request  02 0E command argument, nine zeros, CRC-8
//   reply    02 length code data, CRC-8 or CRC-16 by its code
// The code itself chooses the outdoor unit: 101 is the master, 102 to 104 are the slaves. Byte 3 chooses the indoor
// unit; a heat-recovery unit has 64 + its number there.
namespace page14
{
enum Command : int {
    kIdentity = 1,  // the system page
    kAskData = 2,   // a burst: from the page of each outdoor unit to the end of the cycle
    kAskRecord = 3, // of the black box; argument: record x 8 + part
    kAskReport = 4, // argument: page. CtrlPixo4: also 5 and 6, for its indoor units; argument: record x 8
    kAskOduTimes = 0x10,
    kAskIduTimes = 0x11, // argument: indoor unit
    kAskOduSerial = 0x20,
    kAskIduSerial = 0x21, // argument: indoor unit
};
enum Code : int {
    kWrapped = 41,         // Vanta CDU: a frame in the form of the CRC-16 link, with its code in byte 3
    kSystem = 100,         // versions: Page14Decoder.h; what the unit is, and how many it has: proto/ModelTable.cpp
    kFirstUnit = 101,      // one for each outdoor unit: Page14Decoder.h and the file of the family
    kLastUnit = 104,       // the same
    kIduCounts = 105,      // how often each indoor unit has answered: PrtcIdu4.cpp
    kIdu = 106,            // PrtcIdu4.cpp
    kEndOfCycle = 107,     // miscellaneous page, with the steps of the controls: the file of the family
    kRecord = 108,         // byte 3 as in its request: controllers/blackbox
    kReportPage = 109,     // controllers/report
    kHruGen4 = 110,        // HeatRecovery.cpp
    kHruGen5 = 111,        // the same
    kFaultDetection = 123, // no decoder reads it
    kOduTimes = 130,       // PrtcNerit4.cpp
    kIduTimes = 131,       // the same
    kOduSerial = 140,      // the same; PrtcEarlier.cpp
    kIduSerial = 141,      // PrtcEarlier.cpp; its indoor unit stands in byte 4
};

// The decoders count the pages from 0.
constexpr int DecoderPage(int code)
{
    return code - kSystem;
}
} // namespace page14

// ---- 13-byte link
//   request  13 bytes. Byte 0 is the page less 100, also in a command: every request is answered with a page.
//   reply    17 bytes. Byte 0 is the page, or the address of an indoor or heat-recovery unit.
// Each ends with the sum of its bytes XOR 0x55. The page chooses the outdoor unit: those of the master come first.
//
//                         three pages a unit    four pages a unit
//   outdoor units         100 to 111            100 to 115            Page13Decoder.h and the file of the family
//   summaries             112 to 115            116 to 120            how often indoor units have answered, 15 a page
//   indoor units          from 116              from 121              one or two a page: PrtcIdu3.cpp, PrtcIdu2.cpp
//   heat-recovery units   from 191; two a page: from 141              HeatRecovery.cpp
namespace page13
{
constexpr int kFirstPage = 100, kIdusOfSummary = 15;
constexpr int FirstSummary(int pagesOfUnit)
{
    return kFirstPage + 4 * pagesOfUnit;
}
constexpr int LastSummary(int pagesOfUnit)
{
    return FirstSummary(pagesOfUnit) + pagesOfUnit;
}
constexpr int kBlackBox = 'X';                               // begins its requests and replies
constexpr int kFirstReportPage = 115, kLastReportPage = 127; // their replies have bit 7 set
} // namespace page13

// ---- Modbus RTU; numbers have their high byte first, the check its low byte
//   read       01 function first count, CRC-16      reply  01 function bytes data, CRC-16
//   coil       01 05 coil FF00 or 0000, CRC-16      reply  the same
//   refusal    01 function+0x80 reason, CRC-16
// A chiller is always slave 1. The tables of its family name the registers: ModbusDecoder.h.
namespace modbus
{
enum Function : int { kReadCoils = 1, kReadDiscrete = 2, kReadHolding = 3, kReadInputs = 4, kWriteCoil = 5 };
constexpr int kSlave = 1, kException = 0x80;
} // namespace modbus
