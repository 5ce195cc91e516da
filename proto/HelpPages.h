#pragma once

#include <string>

// The manuals that lie beside the program: which document serves the connected model, and where it explains an error.

// Full paths. A document that is missing is named to the engineer, and the path is empty.
std::string GetManualPath();
std::string GetEcuErrorGuidePath(); // control unit of the gas engines
std::string GetTestRunGuidePath();
// The page of the manual that explains the error; 1 when it is not known.
int GetErrorHelpPage(int error);
