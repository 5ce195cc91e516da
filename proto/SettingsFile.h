#pragma once

// VARO.ini in the program folder: read into g_Setup and g_System, written whole by the dialogs.

// 0: there is no readable file; all defaults stand then.
int LoadSettings();
// 0: not written; the engineer has been told. Nothing is written while a recording lends its settings.
int SaveSettings();
// The units and the site, for the status panel.
void PostSetupHeaderItems();
