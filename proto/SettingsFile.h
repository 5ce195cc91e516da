#pragma once

#include <string>
#include <string_view>

// VARO.ini in the program folder: read into g_Setup and g_System, written whole by the dialogs.

// 0: there is no readable file; all defaults stand then.
int LoadSettings();
// 0: not written; the engineer has been told. Nothing is written while a recording lends its settings.
int SaveSettings();
// A device path stays as it was typed. "com3:" is COM3, an on-board port; "ttyUSB7" is /dev/ttyUSB7.
std::string PortName(std::string_view name);
// The units and the site, for the status panel.
void PostSetupHeaderItems();
