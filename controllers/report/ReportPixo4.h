#pragma once

#include "controllers/report/DataList.h"

// The report of CtrlPixo4. Adds to the items of its pages what these do not carry, and writes it to g_ItrPath.
// False: the engineer has been told why, and a file that was there is as it was.
bool WriteItrReport(DataList items);
