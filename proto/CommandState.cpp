#include "proto/CommandState.h"

void RaiseEevRequest(EevKind kind)
{
    static int number = 0;
    g_IduEevOrders[int(kind)] = {g_IduEevTable, ++number};
    EevRequest(kind) = 1;
}

int& EevRequest(EevKind kind)
{
    auto& r = g_ControlRequest;
    int* const places[] = {&r[kEevOriginal].second, &r[kEevPulse].first, &r[kIduFrames].first, &r[kEevPulse].second,
                           &r[kDrainPump].first};
    return *places[int(kind)];
}

bool AnyEevRequest()
{
    for (int kind = 0; kind < kEevKinds; ++kind)
        if (EevRequest(EevKind(kind)))
            return true;
    return false;
}

bool AnyControlRequest()
{
    const auto& r = g_ControlRequest;
    return g_OduControlPending || g_DefrostOilRequest || AnyEevRequest() || r[kHruFrames].first ||
           r[kIduFrames].second || r[kHruPages].first || r[kHruPages].second;
}

void ClearControlRequests()
{
    g_IDUCommandGroups.fill(kEndOfGroups);
    g_IDUCommandGroups8.fill(kEndOfGroups);
    g_IduEevTable = {};
    g_IduEevOrders = {};
    g_ControlRequest = {};
    g_OduControlPending = g_DefrostOilRequest = 0;
    g_SpecialCommandPending = g_bSinglePIduControl = g_bSinglePFaultDiag = 0;
    g_MiscInfoRequest = g_EcuNameRequest = g_EcuStateRequest = 0;
    g_EcuDtcRequest = g_EcuNgRequest = g_EcuDtcClearRequest = 0;
    g_OduForceMarks = {};
}

bool MayCommand()
{
    if (g_bPlayback || g_bNoLink) {
        TellText("TXT_NO_COMMAND_PLAYBACK");
        return false;
    }
    return true;
}
