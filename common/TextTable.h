#pragma once

#include <string>
#include <string_view>

// The wording of the program: texts of Lang.ini by their TXT_ key. Read once at the start.

// The engineer's own file may be older than the program: what it lacks comes from the one beside the program.
// 1: loaded. 0: his is missing or unreadable.
int LoadTextTable(std::string_view fileName);
// An unknown key gives an empty text. The reference holds until the table is loaded again.
const std::string& GetText(std::string_view key);
// The language chooses lists, file names and help pages too.
inline bool IsKorean()
{
    return GetText("TXT_LANG") == "KOR";
}
// For tests and tools: puts one text into the table.
void SetText(std::string_view key, std::string_view text);
