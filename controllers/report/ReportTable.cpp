#include "controllers/report/ReportTable.h"

#include "common/TextTable.h"
#include "controllers/report/ItrHtml.h"
#include "proto/TransferState.h"

void BuildITRValues(const ReportTable& table, FrameBytes page, const CRefrigTable& refrigerant)
{
    const int number = page[table.numberPlace];
    for (const ReportPage& row : table.pages) {
        if (number < row.first || number > row.last)
            continue;
        const int steps = number - row.first;
        for (const ReportLabel& label : row.labels)
            g_ItrText.at(label.field + steps * label.step) = ReportText(label.key);
        for (const ReportValue& value : row.values)
            g_ItrText.at(value.field + steps * value.step) = value.text({page, value.place, refrigerant});
        if (row.rest)
            row.rest(page);
    }
}

std::string ReportText(std::string_view key)
{
    return EscapeHtml(GetText(key));
}
