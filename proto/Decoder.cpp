#include "proto/Decoder.h"

#include "common/RefrigTable.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/Alarms.h"
#include "proto/Model.h"

void ChooseRefrigerant(CRefrigTable& table, const char* decoder)
{
    if (!table.Build(g_Setup.Ref, CurrentModel().HasTenBitReadings()))
        MessageBoxF("%s : m_cMatch Set Fail", decoder);
}

void TellError(const char* unit, int number, const char* code, int error)
{
    const DateTime now = NowLocal();
    const std::string text =
        Format("%s%d %s%d Err\n(%dh-%dm-%ds)", unit, number, code, error, now.hour, now.minute, now.second);
    if (g_AlarmListener)
        g_AlarmListener(text);
    else
        MessageBoxF("%s", text.c_str());
}

void ErrorMemory::Tell(const char* unit, int number, int error, bool both)
{
    if (!g_bAlarmPopup || error == 0 || error == last || (both && error == before))
        return;
    before = last;
    last = error;
    TellError(unit, number, "CH", error);
}
