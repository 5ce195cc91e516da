#include "proto/ModelList.h"

#include "common/TextTable.h"
#include "platform/core/File.h"
#include "proto/Model.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"

#include <algorithm>
#include <ranges>

namespace
{
// The file knows no quotation marks: what a spoilt text has beside plain characters would shift columns and lines. And
// what begins like a formula is one to a spreadsheet.
std::string Field(std::string_view text)
{
    std::string field;
    for (const unsigned char c : text) {
        const bool laterByte = (c & 0xC0) == 0x80;
        if (!laterByte)
            field += c >= ' ' && c <= '~' && c != ',' && c != '"' ? char(c) : '?';
    }
    if (field.size() > 1 && field.find_first_of("=+-@") == 0)
        field[0] = '?';
    return field + ',';
}
} // namespace

std::string CollectSerialList()
{
    constexpr int kLines = 70;
    std::string list = "Model,Serial No., WTY StartDate, Reason, Sales OrderNo.\r\n";
    int lines = 0;
    const auto addLine = [&](std::string_view model, std::string_view serial) {
        list += Field(model) + Field(serial) + ",,,\r\n";
        ++lines;
    };
    for (int n = 0; n < g_System.UnitOfODU && n < int(g_OduModelText.size()); ++n)
        addLine(g_OduModelText[n], g_OduSerialText[n]);
    for (int n = 0; n < g_System.UnitOfIDU && n < int(g_IduModelText.size()); ++n)
        addLine(g_IduModelText[n], g_IduSerialText[n]);
    while (lines < kLines)
        addLine("", "");
    return list;
}

bool ExportSerialListCsv(std::string_view path)
{
    if (!AppendToFile(path, CollectSerialList())) {
        MessageBoxF("%s\n%s\n%s", GetText("TXT_MODEL_LIST_ERR").c_str(), std::string(path).c_str(),
                    LastFileError().c_str());
        return false;
    }
    const auto toldBy = [](const auto& serials, int units) {
        return std::ranges::none_of(serials | std::views::take(std::max(units, 0)), &std::string::empty);
    };
    // The read has given up, or a unit has no power.
    const bool whole = toldBy(g_OduSerialText, g_System.UnitOfODU) &&
                       (!CurrentModel().ListsIdus() || toldBy(g_IduSerialText, g_System.UnitOfIDU));
    TellText(whole ? "TXT_FILE_SAVED" : "TXT_MODEL_LIST_GAPS", path);
    return true;
}
