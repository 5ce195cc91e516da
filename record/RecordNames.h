#pragma once

#include "platform/ui/Dialogs.h"

#include <string>
#include <string_view>

// The names of a recording's files: <folder>/<base>_<table>.csv, and <base>_<table>-2.csv for the second set.

// "Site_ODU1" gives "Site".
std::string StripTableSuffix(std::string_view name);
// Without a base name the files are named after their tables alone.
std::string MakeFilePrefix(std::string_view folder, std::string_view base);
std::string MakeTableFileName(std::string_view prefix, std::string_view table, int set);
// "a/Site_ODU1.csv" gives "Site_ODU1". Any other dot belongs to the name.
std::string NamePartOf(std::string_view path);
// Cuts "-3" from the name and gives 3; 1 when there is no such number.
int TakeSetNumber(std::string& name);

// The folder chosen last, or "Data" in the program folder.
std::string GetDataFolder();
FileQuestion DataFileQuestion(const char* caption);
