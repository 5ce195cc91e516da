#include "proto/CommandState.h"

#include "proto/ItemCollector.h"
#include "proto/LinkState.h"

#include <algorithm>

std::uint8_t IDU_EEV_TABLE::Selection(int group) const
{
    int bits = 0;
    for (int n = 0; n < 8; ++n)
        bits |= (aEntry[group * 8 + n].nSelect != 0) << n;
    return std::uint8_t(bits);
}

void RaiseEevRequest(EevKind kind, bool urgent)
{
    static int number = 0;
    g_IduEevOrders[int(kind)] = {g_IduEevTable, ++number, urgent};
    EevRequest(kind) = 1;
}

int& EevRequest(EevKind kind)
{
    return g_ControlRequest.eev[std::size_t(kind)];
}

bool AnyEevRequest()
{
    return std::ranges::any_of(g_ControlRequest.eev, [](int request) { return request != 0; });
}

bool AnyControlRequest()
{
    return g_OduControlPending || g_DefrostOilRequest || g_AmountRequest || AnyEevRequest() || g_HruControlRequest ||
           g_IduCommandRequest || g_HruSystemRequest || g_HruUnitRequest || g_SpecialCommandPending ||
           g_AutoCheckRequest;
}

void EndCommands()
{
    g_IduEevOrders = {};
    g_ControlRequest = {};
    g_OduControlPending = g_OduStepArmed = g_DefrostOilRequest = g_AmountRequest = 0;
    g_SpecialCommandPending = g_AutoCheckRequest = 0;
    g_MiscInfoRequest = g_EcuNameRequest = g_EcuStateRequest = 0;
    g_EcuDtcRequest = g_EcuNgRequest = g_EcuDtcClearRequest = 0;
    g_OduForceMarks = {};
}

void ClearControlRequests()
{
    EndCommands();
    g_IduEevTable = {};
    for (IDU_COMMAND& command : g_IDUCommand)
        command.nSelected = 0;
    ForgetHruPipes();
    g_bSinglePIduControl = g_bSinglePFaultDiag = 0;
}

void ForgetHruPipes()
{
    for (HRU_RECORD& unit : g_HRUTable) {
        unit.hasPage = false;
        for (auto& pipe : unit.aStoredIdu)
            std::ranges::fill(pipe, 0);
        std::ranges::fill(unit.reported, std::nullopt);
    }
}

bool MayCommand()
{
    if (g_bPlayback || g_bNoLink) {
        TellText("TXT_NO_COMMAND_PLAYBACK");
        return false;
    }
    if (g_LinkDown) {
        TellText("TXT_NO_COMMAND_LINK_DOWN");
        return false;
    }
    return true;
}

bool MayCommandOutdoorUnit()
{
    if (!MayCommand())
        return false;
    if (g_Setup.bIduLink)
        TellText("TXT_ODU_LINK_ONLY");
    return !g_Setup.bIduLink;
}

bool RefusedWhileForcing()
{
    const bool forcing = g_OduControlPending || g_OduStepArmed;
    if (forcing)
        TellText("TXT_FORCE_BUSY");
    return forcing;
}

void AskEngine(int& request, int group, int section)
{
    if (!MayCommandOutdoorUnit())
        return;
    request = 1;
    if (!g_OduControlPending)
        g_ItemStore.PostBlanksOfReads(group, section);
}
