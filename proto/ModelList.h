#pragma once

#include <string>
#include <string_view>

// The list of models and serial numbers for the warranty: a head and 70 lines, first the outdoor, then the indoor
// units, from the texts that they have reported.
std::string CollectSerialList();
// Adds it to the end of the file. False: nothing was added, and the engineer has been told why.
// He is also told when an outdoor unit is missing in it.
bool ExportSerialListCsv(std::string_view path);
