#include "proto/State.h"

#include <vector>

namespace
{
std::vector<void (*)()>& Resets()
{
    static std::vector<void (*)()> all;
    return all;
}
} // namespace

void OnResetState(void (*reset)())
{
    Resets().push_back(reset);
}

void ResetState()
{
    g_Setup = {};
    g_bRebuilding = 0;

    g_System = {};
    g_Proto = {};

    g_RunMode = g_bModelChosen = g_bNoLink = g_bLabMenu = 0;
    g_bHighVersion = 1;
    g_UpdateAccepted = 0;
    g_bDisplayRunning = 1;
    g_bPlayback = g_bRecording = g_bRecordingLoaded = 0;
    g_bAlarmPopup = g_bCheckPointView = g_nCurrentError = 0;

    g_RxFrame.fill(0);
    g_LinkAlive = g_UnansweredCount = g_CycleCount = g_FirstCycleDone = 0;
    g_IdentifyCount = g_CycleViewRebuild = g_nRxSkip = g_bOneIduPerPage = 0;

    g_TransferFailed = 0;
    g_BlackBoxMode = g_BlackBoxRecord = g_BlackBoxSubPage = g_BlackBoxPart = 0;
    g_BlackBoxPath.clear();
    g_ItrMode = g_ItrInfoRead = g_ItrPageKind = g_ItrPageIndex = g_ItrCarryHigh = 0;
    g_ItrPath.clear();
    g_ProductInfoRead = g_ProductInfoPage = g_ItrAfterProductInfo = g_ModelInfoPending = 0;
    g_ModelInfoPath.clear();
    g_IduOpTimeRead = g_IduOpTimeIndex = g_IduOpTimeCount = 0;
    ClearReportedTexts();

    g_DataFilePath.clear();
    g_RecordFolder.clear();

    g_OduStatus = {};
    g_IduStatus = {};
    g_SpecialIduKind = {};
    g_SpecialIduList = {};
    g_SpecialIduPlayList = {};
    g_bAltCapacityTable = bExistNEWHRU = g_bCoolerSide = g_GhpCtRange = 0;
    g_CheckPointResult = {};

    ClearControlRequests();
    g_IDUCommand = {};
    g_HRUTable = {};
    g_nHruCoolOnly = g_nHruHeatOnly = g_nHruSetIndex = g_nHruSetPipes = g_nHruSetZoning = 0;
    g_ChillerActuators = {};

    for (void (*reset)() : Resets())
        reset();
}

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

bool AnyTransfer()
{
    return g_BlackBoxMode || g_ItrMode || g_ProductInfoRead || g_ItrInfoRead;
}

void ClearReportedTexts()
{
    g_ItrText = {};
    g_OduModelText = g_OduSerialText = g_OduVersion = {};
    g_IduModelText = g_IduSerialText = {};
}
