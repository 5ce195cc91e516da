#pragma once

#include "proto/FrameBytes.h"

#include <string>

// Up to `length` characters of one byte each; a text ends at its first 00.
std::string FrameText(FrameBytes frame, int place, int length);

// Groups 12 and 13: what the units tell once on request. Each function posts what it reads.

// `counters`: the frame from its first counter on. Four outdoor units with five counters each, of 3 bytes, high byte
// first: power, compressor 1, compressor 2, fan 1, fan 2; hours.
void SetODUOpTimeData(FrameBytes counters);

// One indoor unit, `counters` as above: power, fan, compressor; then a byte each for target and trace of fan 1 and
// fan 2, in steps of 10 a minute. The unit after it is asked for next. False: there is no such unit.
bool SetIDUOpTimeData(int idu, FrameBytes counters);

// Bytes 4 to 18 the model, 19 to 33 the serial number of outdoor unit `odu`, 0 to 3; the texts go to `code` of the
// window. False: there is no such unit.
bool SetODUSerialNumberData(int odu, FrameBytes frame, int code);
