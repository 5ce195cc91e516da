#pragma once

#include "controllers/Reading.h"

#include <span>
#include <string>
#include <string_view>

// What a family says about its test-run report: which byte of which page gives which of the texts of g_ItrText.

// `step`, here and below: where several pages are alike, the field lies so much further on with each of them.
struct ReportLabel {
    int field;
    const char* key; // of Lang.ini
    int step = 0;
};

struct ReportValue {
    int field;
    int place;
    reading::Conversion text; // gives HTML
    int step = 0;
};

// Filled in the order of the members.
struct ReportPage {
    int first, last; // numbers of the pages
    std::span<const ReportLabel> labels = {};
    std::span<const ReportValue> values = {};
    void (*rest)(FrameBytes page) = nullptr; // what no row can say
};

struct ReportTable {
    // Every row that names a page applies to it, from the top: so families share rows, and add their own below.
    std::span<const ReportPage> pages;
    bool (*WriteHtml)(); // one of ItrHtml.h, for the time after the last page
    int numberPlace = 3; // the byte that holds the number of the page
};

// Puts one page into g_ItrText. A page that the table does not name changes nothing.
void BuildITRValues(const ReportTable& table, FrameBytes page, const CRefrigTable& refrigerant);

// A text of Lang.ini as HTML.
std::string ReportText(std::string_view key);
