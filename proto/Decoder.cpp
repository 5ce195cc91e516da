#include "proto/Decoder.h"

#include "common/RefrigTable.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/Alarms.h"
#include "proto/Model.h"

#include <utility>

void ChooseRefrigerant(CRefrigTable& table, const char* decoder)
{
    if (!table.Build(g_Setup.Ref, CurrentModel().HasTenBitReadings()))
        MessageBoxF("%s : m_cMatch Set Fail", decoder);
}

void ErrorMemory::Tell(const char* unit, int number, int error, bool both, const char* code)
{
    constexpr int kOver = 60'000; // ms; some errors come and go with every page
    if (error == 0) {
        goneSince = goneSince.value_or(NowMs());
        return;
    }
    if (const auto since = std::exchange(goneSince, std::nullopt); since && NowMs() - *since >= kOver)
        last = before = 0;
    if (!g_bAlarmPopup || error == last || (both && error == before))
        return;
    before = last;
    last = error;
    const DateTime now = NowLocal();
    const std::string text =
        Format("%s%d %s%d Err\n(%dh-%dm-%ds)", unit, number, code, error, now.hour, now.minute, now.second);
    if (g_AlarmListener)
        g_AlarmListener(text);
    else
        MessageBoxF("%s", text.c_str());
}
