#pragma once

#include <cstdarg>
#include <string>
#include <string_view>
#include <vector>

// All text is UTF-8. Numbers always have "." as their decimal point, whatever the desktop's language.

[[gnu::format(printf, 1, 2)]] std::string Format(const char* format, ...);
[[gnu::format(printf, 1, 0)]] std::string FormatV(const char* format, std::va_list values);

// Fills the one "%d" of a text that comes from a file; a text without it stays as it is.
std::string FillNumber(std::string_view text, int number);

// Leading blanks, a sign, digits; the rest is ignored. Without a digit 0; clamped to the range of int.
int ParseInt(std::string_view text);
// The same for real numbers in decimal form; "inf", "nan" and "0x10" are not numbers.
double ParseReal(std::string_view text);
// Blanks, a sign and "0x" may stand before the hexadecimal digits. 32 bits, so "FFFFFFFF" and more are -1.
int ParseHex(std::string_view text);

std::size_t CountChars(std::string_view text);
// The first n characters (not bytes).
std::string_view FirstChars(std::string_view text, std::size_t n);
// Cuts at `bytes` at most, and never inside a character.
std::string_view CutBytes(std::string_view text, std::size_t bytes);

// ASCII letters only; other characters stay.
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool EqualNoCase(std::string_view a, std::string_view b);
std::string_view Trim(std::string_view text);
void AddName(std::string& list, std::string_view name); // "S1, S2"
std::vector<std::string_view> Split(std::string_view text, char separator);
void ReplaceAll(std::string& text, std::string_view what, std::string_view by);

enum class Encoding { Utf8, Utf16, Korean949, Latin1 };

// Broken input gives U+FFFD, never an error. A byte-order mark is left out.
std::string ToUtf8(std::string_view bytes, Encoding from);
