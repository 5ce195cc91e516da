#pragma once

#include <string>
#include <string_view>

// VARO.ini in the program folder: read into g_Setup and g_System, written whole by the dialogs.

// 0: there is no readable file; all defaults stand then.
int LoadSettings();
// 0: not written; the engineer has been told. Nothing is written while a recording lends its settings.
int SaveSettings();
// A device path stays as it was typed; the short names of ports are written in capitals and without a colon.
std::string PortName(std::string_view name);
// The units and the site, for the status panel.
void PostSetupHeaderItems();
