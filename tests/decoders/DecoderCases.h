#pragma once

#include <string>
#include <string_view>
#include <vector>

// Runs a text of decoder cases; docs/decoder-cases.md describes the format.
struct CaseReport {
    int cases = 0;
    int checks = 0;
    std::vector<std::string> failures; // "line 12, name of the case: what is wrong"
};
CaseReport RunDecoderCases(std::string_view text);
