#pragma once

#include "platform/core/Clock.h"

#include <string>
#include <string_view>

// The writers of the test-run reports with numbered fields. Each copies its template from the program folder to
// g_ItrPath and puts the texts of g_ItrText in the place of the marks %ITR_0, %ITR_1 and so on.
// False: the engineer has been told why, and a file that was there is as it was.
bool WriteItrHtml();    // sample.html
bool WriteItrHtml2();   // sample2.html
bool WriteItrHtml3();   // sample3.html, compact report
bool WriteNewItrHtml(); // sample3.html, full report
// sample.html names degrees C and kPa. For values in the engineer's units this one names his.
bool WriteItrHtmlInUsersUnits();

// ---- For the reports with named fields too

std::string ReadReportTemplate(std::string_view name); // empty when it cannot be read
// One without marks is as bad as none: it is most likely an old report, and every new one would be its copy.
void TellBadTemplate(std::string_view name);
bool SaveReport(std::string_view bytes); // tells the engineer when it fails

std::string ReportDate(const DateTime& time); // "Monday, March 02 09:00:00, 2026"

// g_ItrText holds HTML: what the engineer typed or a unit sent goes through this, and so appears as it is.
std::string EscapeHtml(std::string_view text);
