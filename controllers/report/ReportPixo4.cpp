#include "controllers/report/ReportPixo4.h"

#include "common/TextTable.h"
#include "common/Version.h"
#include "controllers/Reading.h"
#include "controllers/report/ItrHtml.h"
#include "controllers/report/ReportNames.h"
#include "controllers/report/ReportTemplate.h"
#include "platform/core/Clock.h"
#include "proto/Model.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"

using namespace report_names;

namespace
{
std::string Now()
{
    const DateTime t = NowLocal();
    return IsKorean() ? Format("%d년 %02d월 %02d일 %02d:%02d:%02d", t.year, t.month, t.day, t.hour, t.minute, t.second)
                      : ReportDate(t);
}
} // namespace

bool WriteItrReport(DataList items)
{
    // Where the page of the fault detection has the results of its checks is not known. These values mean "none".
    constexpr float kNoChargeCheck = 0, kNoValveCheck = -1;
    const auto add = [&](DataId id, auto value, int idu = 0) { items.AddItem({id + idu, value}); };

    add("TEXT_LANG_TYPE", IsKorean() ? "KOR" : "ENG");
    add("TEXT_UNIT_TEMP", reading::InFahrenheit() ? "F" : "C");
    add("TEXT_UNIT_PRESSURE", reading::InPsi() ? "PSI" : "KPA");
    add("TEXT_UNIT_CALORY", g_Setup.Calory == 1 ? "KBTU" : "KW");
    add("TEXT_MODEL_NAME", g_Proto.nModelType == 33 ? "Aeris S HS" : "Aeris S");
    add("TEXT_WRITE_DATE", Now());
    add("TEXT_SERIAL_NUM", g_OduSerialText[0]);
    add("TEXT_PRODUCT_NUM", g_OduModelText[0]);
    add("TEXT_SITE_NAME", g_Setup.SiteName);
    add("TEXT_USER_MODEL_NAME", g_Setup.ModelName);
    add("TEXT_INSTALLER_NAME", g_Setup.Installer);
    add("TEXT_DISTRIBUTOR_NAME", g_Setup.Distributor);
    add("TEXT_ITR_ODU_CAPA", float(g_OduCapacity));
    add("TEXT_VARO_VERSION", kVersion);
    add("ID_ITR_REFRIGERANT_CHECK", kNoChargeCheck);
    add("ID_ITR_ODU_EEV_CHECK", kNoValveCheck);
    add("ID_ITR_IDU_EEV_CHECK", kNoValveCheck);
    for (int n = 1; n <= kIdus; ++n) {
        add("TEXT_ITR_IDU_CAPA", float(g_IduStatus[n].nCapacity), n);
        add("ID_ITR_IDU_MODEL_NAME", g_IduModelText[n - 1], n);
        add("ID_ITR_IDU_SERIAL_NUM", g_IduSerialText[n - 1], n);
    }
    add("TEXT_ITR_MAIN_SW_VERSION", g_MainSwVersion);
    add("TEXT_ITR_EEPROM_SW_VERSION", g_EepromSwVersion);
    return WriteNamedReport("ITR_format_aeris_s_hp.html", items, REPORT_TYPE_ITR);
}
