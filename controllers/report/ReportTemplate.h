#pragma once

#include "controllers/report/DataList.h"

#include <string>
#include <string_view>
#include <vector>

enum : int { REPORT_TYPE_ITR = 1001, REPORT_TYPE_SINGLE_NEW_ITR = 1002 };

// Fills a template with named fields: each name of ReportNames.h gives way to the value of its item.
class ReportTemplate
{
public:
    struct PlaceholderEntry {
        int id;
        std::string name;
    };

    ReportTemplate(std::string text, DataList data, int reportType);

    // Those of the indoor units' records do not count: where units are missing, a finished report has them too.
    bool HasNames() const;
    // A name without an item stays as it is. Values are escaped for HTML, and are not searched for names. Where one
    // name begins with another, the earlier one of the table holds. Empty for a type of report that is not known.
    std::string Render() const;
    const std::vector<PlaceholderEntry>& Placeholders() const { return m_table; }

private:
    std::string m_text;
    DataList m_data;
    int m_type;
    std::vector<PlaceholderEntry> m_table;
};

// "_01" to "_99", else empty.
std::string IndexSuffix(int n);

// From a template of the program folder to g_ItrPath, as UTF-8 with a byte-order mark and CR LF.
// False: the engineer has been told why, and a file that was there is as it was.
bool WriteNamedReport(std::string_view templateName, const DataList& data, int reportType);
