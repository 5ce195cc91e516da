#include "controllers/report/ItrHtml.h"

#include "common/Messages.h"
#include "common/TextTable.h"
#include "controllers/Reading.h"
#include "platform/core/File.h"
#include "platform/core/Text.h"
#include "proto/ReportTemplates.h"
#include "proto/TransferState.h"

#include <algorithm>
#include <vector>

namespace
{
// A template holds the fields from 0 to `lastInOrder` once each, in ascending order of its lines. A mark that breaks
// this order stays as it is, and so shows the author of a template what is wrong.
struct HtmlForm {
    const char* templateName;
    int lastInOrder;
    bool (*anywhere)(int field); // these may stand in any place, any number of times
    std::size_t mostLines;
    int firstEmpty = g_ItrText.size(); // the fields from here on belong to the other report of the same template
};

constexpr HtmlForm kItrHtml = {kTemplatePage13, 129, [](int n) { return n >= 129 && n <= 132; }, 700};
constexpr HtmlForm kItrHtml2 = {kTemplatePage14, 122, [](int n) { return n == 122; }, 700};
constexpr HtmlForm kItrHtml3 = {kTemplateGen5, 186, [](int n) { return n >= 184 && n != 186; }, 800, 187};
constexpr HtmlForm kNewItrHtml = {
    kTemplateGen5, 186, [](int n) { return n >= 184 || n == 4 || n == 10 || n == 15 || n == 19 || n == 23; }, 900};

struct Mark {
    std::size_t at, end;
    int field;
};

// A mark takes all its digits: %ITR_12 is never %ITR_1 and a 2.
std::vector<Mark> MarksOf(std::string_view line)
{
    constexpr std::string_view kMark = "%ITR_";
    std::vector<Mark> marks;
    for (std::size_t at = line.find(kMark); at != line.npos; at = line.find(kMark, at + 1)) {
        const std::size_t first = at + kMark.size();
        const std::size_t end = std::min(line.find_first_not_of("0123456789", first), line.size());
        const std::string_view digits = line.substr(first, end - first);
        const int field = ParseInt(digits);
        if (digits == std::to_string(field) && field < int(g_ItrText.size()))
            marks.push_back({at, end, field});
    }
    return marks;
}

// `next`: the field whose turn it is. The texts that are put in are not searched for marks.
std::string FillLine(const HtmlForm& form, std::string_view line, int& next)
{
    const std::vector<Mark> marks = MarksOf(line);
    const int first = next;
    while (next <= form.lastInOrder && std::ranges::count(marks, next, &Mark::field))
        ++next;

    std::string filled;
    std::size_t copied = 0;
    for (const Mark& mark : marks) {
        if ((mark.field < first || mark.field >= next) && !form.anywhere(mark.field))
            continue;
        filled += line.substr(copied, mark.at - copied);
        if (mark.field < form.firstEmpty)
            filled += g_ItrText[mark.field];
        copied = mark.end;
    }
    return filled += line.substr(copied);
}

void NameUsersUnits(std::string& html)
{
    if (reading::InFahrenheit())
        ReplaceAll(html, "\"degrees\">°C", "\"degrees\">°F");
    ReplaceAll(html, "\"pressure\">kPa", std::string("\"pressure\">") + reading::FilePressureUnit().name);
}

bool Write(const HtmlForm& form, bool inUsersUnits = false)
{
    std::string text = ReadReportTemplate(form.templateName);
    if (MarksOf(text).empty()) {
        TellBadTemplate(form.templateName);
        return false;
    }
    if (inUsersUnits)
        NameUsersUnits(text);
    std::vector<std::string_view> lines = Split(text, '\n');
    if (lines.back().empty())
        lines.pop_back();
    if (lines.size() > form.mostLines) {
        TellText("TXT_REPORT_ERROR1");
        return false;
    }

    std::string report;
    int next = 0;
    for (std::string_view line : lines) {
        if (line.ends_with('\r'))
            line.remove_suffix(1);
        report += FillLine(form, line, next) + "\r\n";
    }
    return SaveReport(report);
}
} // namespace

std::string ReadReportTemplate(std::string_view name)
{
    return ReadWholeFile(JoinPath(ProgramFolder(), name)).value_or("");
}

void TellBadTemplate(std::string_view name)
{
    MessageBoxF("%s\n%s\n%s", GetText("TXT_REPORT_ERROR2").c_str(), JoinPath(ProgramFolder(), name).c_str(),
                GetText("TXT_REPORT_TEMPLATE_BACK").c_str());
}

bool SaveReport(std::string_view bytes)
{
    if (!ReplaceWholeFile(g_ItrPath, bytes)) {
        const std::string why = LastFileError();
        MessageBoxF("%s\n%s\n%s", GetText("TXT_REPORT_NOT_WRITTEN").c_str(), g_ItrPath.c_str(), why.c_str());
        return false;
    }
    return true;
}

std::string ReportDate(const DateTime& t)
{
    return Format("%s, %s %02d %02d:%02d:%02d, %d", DayName(t.weekday), MonthName(t.month), t.day, t.hour, t.minute,
                  t.second, t.year);
}

bool WriteItrHtml()
{
    return Write(kItrHtml);
}

bool WriteItrHtmlInUsersUnits()
{
    return Write(kItrHtml, true);
}

bool WriteItrHtml2()
{
    return Write(kItrHtml2);
}

bool WriteItrHtml3()
{
    return Write(kItrHtml3);
}

bool WriteNewItrHtml()
{
    return Write(kNewItrHtml);
}

std::string EscapeHtml(std::string_view text)
{
    std::string html(text);
    ReplaceAll(html, "&", "&amp;");
    ReplaceAll(html, "<", "&lt;");
    ReplaceAll(html, ">", "&gt;");
    ReplaceAll(html, "\"", "&quot;");
    ReplaceAll(html, "'", "&#39;");
    return html;
}
