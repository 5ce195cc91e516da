#pragma once

#include "controllers/link/Link.h"
#include "proto/FrameCodes.h"

// The plain requests of each framing, with their checks. FrameCodes.h has their form.

namespace crc16
{
enum class CheckOrder { HighFirst, LowFirst };
void AddCheck(Frame& frame, CheckOrder order);

Frame BuildRequest(CheckOrder order, int code, int index, int key, int secondKey = 0);
Frame BuildIdentifyRequest(CheckOrder order, Code code = kVersions);
} // namespace crc16

namespace page14
{
Frame BuildRequest(int command, int argument = 0);
} // namespace page14

namespace modbus
{
Frame BuildRequest(int function, int first, int count);
Frame BuildCoilRequest(int coil, bool on);
Frame BuildIdentifyRequest();
} // namespace modbus
