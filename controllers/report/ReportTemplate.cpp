#include "controllers/report/ReportTemplate.h"

#include "controllers/report/ItrHtml.h"
#include "controllers/report/ReportNames.h"
#include "platform/core/Text.h"

#include <algorithm>
#include <map>

using namespace report_names;

namespace
{
using Entries = std::vector<ReportTemplate::PlaceholderEntry>;

// n = 0: as they stand.
void AddNames(Entries& table, std::span<const Name> names, int n = 0)
{
    for (const Name& row : names)
        table.push_back({row.id + n, std::string(row.name) + IndexSuffix(n)});
}

void AddRecord(Entries& table, int n)
{
    AddNames(table, kOfEachRecord, n);
    for (int idu = 1; idu <= kIdusOfRecord; ++idu)
        for (const IduValue value : {kPipeIn, kPipeOut, kEev, kAir, kAirBefore})
            table.push_back(
                {IduValueId(idu, value) + n, Format("ID_FDD_IDU%d_%s", idu, kIduValues[value]) + IndexSuffix(n)});
    AddNames(table, kCondensing, n);
}

void AddPackage(Entries& table)
{
    AddNames(table, kOfPackage);
    for (const Name& first : kOfPackageIdu) {
        const std::string stem(first.name.substr(0, first.name.rfind('_')));
        for (int n = 1; n <= kIdusOfPackage; ++n)
            table.push_back({first.id + n - 1, stem + Format(n < 10 ? "_%d" : "_0%d", n)});
    }
    for (int n = 1; n <= kErrors; ++n)
        AddNames(table, kOfEachError, n);
}
} // namespace

std::string IndexSuffix(int n)
{
    return n >= 1 && n <= 99 ? Format("_%02d", n) : "";
}

ReportTemplate::ReportTemplate(std::string text, DataList data, int reportType)
    : m_text(std::move(text)), m_data(std::move(data)), m_type(reportType)
{
    AddNames(m_table, kOnce);
    for (int n = 1; n <= kIdus; ++n)
        AddNames(m_table, kOfEachIdu, n);
    for (int n = 1; n <= kRecords; ++n)
        AddRecord(m_table, n);
    if (reportType == REPORT_TYPE_SINGLE_NEW_ITR)
        AddPackage(m_table);
}

bool ReportTemplate::HasNames() const
{
    return std::ranges::any_of(m_table, [this](const PlaceholderEntry& entry) {
        return !entry.name.starts_with("ID_FDD_IDU") && m_text.find(entry.name) != m_text.npos;
    });
}

std::string ReportTemplate::Render() const
{
    if (m_type != REPORT_TYPE_ITR && m_type != REPORT_TYPE_SINGLE_NEW_ITR)
        return "";
    std::map<std::string_view, const PlaceholderEntry*> filled; // of a name that stands twice, the first with an item
    std::size_t longest = 0;
    for (const PlaceholderEntry& entry : m_table) {
        if (m_data.Find(entry.id).IsValid())
            filled.emplace(entry.name, &entry);
        longest = std::max(longest, entry.name.size());
    }
    const auto nameAtHead = [&](std::string_view text) {
        const PlaceholderEntry* first = nullptr;
        if (text.starts_with("ID_") || text.starts_with("TEXT_"))
            for (std::size_t length = 1; length <= longest; ++length)
                if (const auto found = filled.find(text.substr(0, length)); found != filled.end())
                    first = first ? std::min(first, found->second) : found->second;
        return first;
    };

    std::string report;
    for (std::string_view rest = m_text; !rest.empty();) {
        const PlaceholderEntry* entry = nameAtHead(rest);
        if (entry)
            report += EscapeHtml(m_data.Find(entry->id).GetValueText());
        else
            report += rest.front();
        rest.remove_prefix(entry ? entry->name.size() : 1);
    }
    return report;
}

bool WriteNamedReport(std::string_view templateName, const DataList& data, int reportType)
{
    const std::string bytes = ReadReportTemplate(templateName);
    const std::string text = ToUtf8(bytes, bytes.starts_with("\xFF\xFE") ? Encoding::Utf16 : Encoding::Utf8);
    const ReportTemplate form(text, data, reportType);
    if (!form.HasNames()) {
        TellBadTemplate(templateName);
        return false;
    }
    std::string report = form.Render();
    ReplaceAll(report, "\r\n", "\n");
    ReplaceAll(report, "\n", "\r\n");
    return SaveReport("\xEF\xBB\xBF" + report);
}
