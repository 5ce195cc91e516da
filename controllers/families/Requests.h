#pragma once

#include "controllers/link/Link.h"

// The plain requests of each framing, with their checks.

// ---- CRC-16 link
//   request  02 08 code index key key, CRC-16
//   reply    02 length code index data, CRC-16
namespace crc16
{
enum Code : int {
    kIdentity = 10, // sub-model
    kVersions = 11, // also what the unit is, and how many units it has
    kAllData = 12,  // asks for a burst: from the main page of each outdoor unit to the end of the cycle
    kMainPage = 12,
    kDrives = 13, // four pages for each outdoor unit
    kEndOfCycle = 14,
    kEmergency = 15,
    kLastOduPage = 17,
    kNoise = 31,
    kFaultDetection = 32,
    kUnitInfo = 36, // operating times
    kProductInfo = 37,
    kInitialMass = 38,
    kIdu = 41,
    kHru = 42,
    kIduCounts = 43,
    kBlackBox = 61,
    kReport = 63,
    kFirstEnginePage = 64, // gas heat pumps: models and serial numbers, then what the keys bring
    kLastEnginePage = 91,
};
constexpr int kFirstIndex = 100; // of most replies
constexpr int kPollKey = 0x55;

enum class CheckOrder { HighFirst, LowFirst };
void AddCheck(Frame& frame, CheckOrder order);

Frame BuildRequest(CheckOrder order, int code, int index, int key, int secondKey = 0);
Frame BuildIdentifyRequest(CheckOrder order, Code code = kVersions);
} // namespace crc16

// ---- 14-byte link
//   request  02 0E command argument, nine zeros, CRC-8
//   reply    02 length code data, CRC-8 or CRC-16 by its code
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
    kWrapped = 41,    // Vanta CDU: a frame in the form of the CRC-16 link, with its code in byte 3
    kSystem = 100,    // what the unit is, how many units it has, their versions
    kFirstUnit = 101, // one for each outdoor unit
    kLastUnit = 104,
    kIduCounts = 105,
    kIdu = 106,
    kEndOfCycle = 107, // steps of the controls
    kRecord = 108,
    kReportPage = 109,
    kOlderHru = 110,
    kNewerHru = 111,
    kFaultDetection = 123,
    kOduTimes = 130,
    kIduTimes = 131,
    kOduSerial = 140,
    kIduSerial = 141,
};

Frame BuildRequest(int command, int argument = 0);
} // namespace page14

// ---- Modbus RTU; numbers have their high byte first, the check its low byte
//   read       01 function first count, CRC-16      reply  01 function bytes data, CRC-16
//   coil       01 05 coil FF00 or 0000, CRC-16      reply  the same
//   refusal    01 function+80 reason, CRC-16
namespace modbus
{
enum Function : int { kReadDiscrete = 2, kReadHolding = 3, kReadInputs = 4, kWriteCoil = 5 };
constexpr int kSlave = 1, kException = 0x80;

Frame BuildRequest(int function, int first, int count);
Frame BuildCoilRequest(int coil, bool on);
Frame BuildIdentifyRequest();
} // namespace modbus
