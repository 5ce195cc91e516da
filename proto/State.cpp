#include "proto/State.h"

#include "proto/CommandState.h"
#include "proto/ForcedState.h"
#include "proto/LinkState.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"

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

void ForgetUnits()
{
    g_OduStatus = {};
    g_CheckPointResult = {};
    g_IduStatus = {};
    g_HRUTable = {}; // the addresses are those of the last site
    g_bAltCapacityTable = bExistNEWHRU = 0;
    g_SpecialIduKind = {};
    g_SpecialIduList = {};
    g_System.SpecialIduCount = {};
    g_LinkAlive = g_IdentifyCount = g_CycleViewRebuild = g_CycleCount = g_FirstCycleDone = 0;
}

void ResetState()
{
    g_Setup = {};
    g_bRebuilding = 0;

    g_System = {};
    g_Proto = {};

    g_RunMode = g_bModelChosen = g_bNoLink = g_bLabMenu = 0;
    g_UpdateAccepted = 0;
    g_bDisplayRunning = 1;
    g_bPlayback = g_bRecording = g_bRecordingLoaded = 0;
    g_bAlarmPopup = g_bCheckPointView = g_nCurrentError = 0;

    ForgetUnits();
    ForgetForced();
    g_RxFrame.fill(0);
    g_LinkDown = g_UnansweredCount = g_bOneIduPerPage = 0;

    g_TransferFailed = 0;
    g_BlackBoxMode = g_BlackBoxRecord = g_BlackBoxSubPage = 0;
    g_BlackBoxPath.clear();
    g_ItrMode = g_ItrInfoRead = g_ItrPageKind = g_ItrPageIndex = g_ItrCarryHigh = 0;
    g_ItrPath.clear();
    g_ProductInfoRead = g_ProductInfoPage = g_ItrAfterProductInfo = g_ModelInfoPending = 0;
    g_ModelInfoPath.clear();
    g_IduOpTimeRead = g_IduOpTimeIndex = g_IduSerialIndex = g_IduOpTimeCount = 0;
    ClearReportedTexts();

    g_SampleSeconds = kLiveSampleSeconds;
    g_DataFilePath.clear();
    g_RecordFolder.clear();

    g_OduErrors = {};
    g_SpecialIduPlayList = {};
    g_bCoolerSide = g_DataVersion = g_GhpCtRange = 0;
    g_bChillerLevels = 0;

    ClearControlRequests();
    g_IDUCommand = {};
    g_IduCommandBreaks = {};
    g_nHruCoolOnly = g_nHruHeatOnly = g_nHruSetIndex = 0;
    g_ChillerActuators = {};
    g_SingleUnitCode = 0;

    for (void (*reset)() : Resets())
        reset();
}
