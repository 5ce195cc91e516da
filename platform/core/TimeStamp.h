#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// A time stamp counts seconds: day of the month * 86,400 + second of the day, local time. It knows neither month nor
// year, so a difference across the turn of a month means nothing.
using TimeStamp = std::int32_t;

TimeStamp ZtGetCurrentTimeStamp();
// "1:02:03" without a day. 0 when it is not a time of day.
TimeStamp ZtStrToTimeStamp(std::string_view text);
// Flags 0: from the first part that is not 0 ("1:02:03", "2:05", "59", "1/01:01:01" with days); 1: "1:2:3";
// 2: "0/01:02:03", always with days; 3: "01:02:03".
std::string ZtGetStrTimeStamp(TimeStamp seconds, int flags = 0);
// The decimal number DDHHMMSS and back.
std::uint32_t ZtTimeStampToBCD(TimeStamp t);
TimeStamp ZtBCDToTimeStamp(std::uint32_t value);
