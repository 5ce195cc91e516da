#include "controllers/report/ReportPixo4.h"

#include "common/TextTable.h"
#include "common/Version.h"
#include "controllers/Reading.h"
#include "controllers/report/ItrHtml.h"
#include "controllers/report/ReportNames.h"
#include "controllers/report/ReportTemplate.h"
#include "platform/core/Clock.h"
#include "proto/Model.h"
#include "proto/ReportTemplates.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"
#include "proto/UnitReports.h"

using namespace report_names;

namespace
{
std::string Now()
{
    const DateTime t = NowLocal();
    return IsKorean() ? Format("%d년 %02d월 %02d일 %02d:%02d:%02d", t.year, t.month, t.day, t.hour, t.minute, t.second)
                      : ReportDate(t);
}

// Words in the place of the codes that have some.
DataList InWords(const DataList& items)
{
    constexpr DataId kMode = "TEXT_ITR_ODU_RUN_MODE", kOduError = "ID_ITR_TEST_RUN_ODU_ERROR";
    constexpr const char* kModes[] = {"TXT_REPORT_MODE_OFF", "TXT_MODE_FDD_COOL", "TXT_MODE_FDD_HEAT"};
    const std::string noError = GetText("TXT_REPORT_NO_ERROR");
    DataList worded;
    for (DataItem item : items.Items()) {
        const int code = ParseInt(item.GetValueText());
        const bool told = item.GetValueText() != "-"; // there has been a test run
        if (told && item.Id() == kMode && code < int(std::size(kModes)))
            item.SetString(GetText(kModes[code]));
        else if (told && item.Id() == kOduError && code == 0)
            item.SetString(noError);
        worded.AddItem(std::move(item));
    }
    for (int idu = 1; idu <= kIdusOfRecord; ++idu) // one without an error has its values, but no item for that
        if (items.Find(IduValueId(idu, kEev) + kRecords).IsValid() && !items.Find(IduErrorId(idu)).IsValid())
            worded.AddItem({IduErrorId(idu), noError});
    return worded;
}
} // namespace

bool WriteItrReport(DataList items)
{
    const auto add = [&](DataId id, auto value, int idu = 0) { items.AddItem({id + idu, value}); };

    add("TEXT_LANG_TYPE", IsKorean() ? "KOR" : "ENG");
    add("TEXT_UNIT_TEMP", reading::InFahrenheit() ? "F" : "C");
    add("TEXT_UNIT_PRESSURE", reading::InPsi() ? "PSI" : "KPA");
    add("TEXT_UNIT_CALORY", g_Setup.Calory == 1 ? "KBTU" : "KW");
    add("TEXT_MODEL_NAME", CurrentModel().model);
    add("TEXT_WRITE_DATE", Now());
    add("TEXT_SERIAL_NUM", g_OduSerialText[0]);
    add("TEXT_PRODUCT_NUM", g_OduModelText[0]);
    add("TEXT_SITE_NAME", g_Setup.SiteName);
    add("TEXT_USER_MODEL_NAME", g_Setup.ModelName);
    add("TEXT_INSTALLER_NAME", g_Setup.Installer);
    add("TEXT_DISTRIBUTOR_NAME", g_Setup.Distributor);
    add("TEXT_ITR_ODU_CAPA", g_MainSwVersion.empty() ? "" : std::to_string(g_OduCapacity)); // of one page
    add("TEXT_VARO_VERSION", kVersion);
    // Where the page of the fault detection has the results of its checks is not known.
    const std::string noResult = GetText("TXT_REPORT_NO_RESULT");
    add("ID_ITR_REFRIGERANT_CHECK", noResult);
    add("ID_ITR_ODU_EEV_CHECK", noResult);
    add("ID_ITR_IDU_EEV_CHECK", noResult);
    for (int n = 1; n <= kIdus; ++n) {
        // 0: not reported yet. The last system may have had more rooms.
        const int capacity = n <= g_IduOpTimeCount && !IsSilent(IduId(n)) ? g_IduStatus[n].nCapacity : 0;
        add("TEXT_ITR_IDU_CAPA", capacity ? std::to_string(capacity) : "", n);
        add("ID_ITR_IDU_MODEL_NAME", g_IduModelText[n - 1], n);
        add("ID_ITR_IDU_SERIAL_NUM", g_IduSerialText[n - 1], n);
    }
    add("TEXT_ITR_MAIN_SW_VERSION", g_MainSwVersion);
    add("TEXT_ITR_EEPROM_SW_VERSION", g_EepromSwVersion);
    return WriteNamedReport(kTemplatePixo4, InWords(items), REPORT_TYPE_ITR);
}
