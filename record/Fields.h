#pragma once

#include "record/RecordTables.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

// From cells to the fields of a line, and back. Every comma parts two fields; a quotation mark is a character like
// any other.

using Fields = std::span<const std::string_view>;

constexpr std::string_view kLineEnd = "\r\n";
constexpr std::string_view kColumnHeadBegin = "siter,time";
// Every line from the column head on begins with these.
enum FixedField : std::size_t { kNumberField, kTimeField, kModeField, kErrorField, kErrorUnitField, kFixedFields };

// ---- Values

// Exactly so many fields, each behind its comma. Values for which there is none stay in the last, parted by "/".
void AppendFields(std::string& line, std::string_view text, int fields);
// As a decoder posts them, "a/b\nc/d". Empty when the first one is.
void JoinFields(std::string& text, Fields fields);
// The fields are there, and what follows them is empty: spreadsheets fill their lines up with commas.
bool HasFields(Fields line, std::size_t count);
// "13:00:05", also where a spreadsheet has made "01:00:05 PM" of it.
std::string RecordedTime(std::string_view field);

// ---- The column head

// From the labels in the item store, which also settle the widths of the items.
std::string MakeColumnHead(std::vector<RecordItem>& items);
// Settles the widths by the names. Gives the number of fields in a row; 0 when this is not the head of these items.
// `endsEarly`: empty names may be missing at its end.
std::size_t ReadColumnHead(std::string_view head, std::vector<RecordItem>& items, bool endsEarly = false);
// Spreadsheets leave off the fields that are empty at the end: of each line, or of all, which then have one length.
// The last line of the recorder's own header ends with a comma.
bool IsFromSpreadsheet(const std::vector<std::string>& headerLines, std::string_view columnHead);

// The line as the recorder has written it. `saved`: by a spreadsheet that parts the fields by `separator`, puts some
// between quotation marks, and in many countries writes "22,5". Or the whole line is a single one of its fields.
std::string AsRecorded(std::string_view saved, char separator, bool isRow);
// False when a spreadsheet has made dates of the values, "22. Mai" or "Nov 67", or has put the time into words.
bool KeepsValues(std::string_view row);

// ---- The error of the outdoor units

// "105-2" becomes ",105,2". Chillers with two circuits a unit: "12-A, 13-B" becomes ",12/13,A/B".
void AppendError(std::string& line, std::string_view text, int modelType);
std::string ErrorText(std::string_view code, std::string_view unit, int modelType);
