#include "proto/ProtoParser.h"

#include "platform/core/Clock.h"
#include "proto/Checks.h"
#include "proto/CommandState.h"
#include "proto/HubWindows.h"
#include "proto/ItemCollector.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/SettingsFile.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"

#include <algorithm>
#include <utility>

CProtoParser g_Parser;

namespace
{
constexpr int kIdentifyTries = 5;
constexpr int kProbeTries = 20;
constexpr int kPacketBaud = 9600;
} // namespace

CProtoParser::CProtoParser() = default;

CProtoParser::~CProtoParser()
{
    Stop();
}

void CProtoParser::Start(HubWindows& windows, ModelFactories factories)
{
    m_pWindows = &windows;
    m_factories = factories;
    m_bHeadRequested = m_bProbing = false;
    m_bIdentified = m_nTries = m_nVFrames = 0;

    switch (g_RunMode) {
    case 2: // only recordings: no link, no timers
        g_bModelChosen = g_bNoLink = 1;
        SaveSettings();
        SetModelType(2);
        return;
    case 3:
    case 4:
        SetTimer(kDownloadTimer, 500);
        return;
    }
    g_Setup.bBaudSwitched = 0;
    g_Setup.nBaudRate = BaudOfLink();
    if (m_CommPort.Open(this, g_Setup.Port, g_Setup.nBaudRate, false))
        Identify();
    else
        RequestHeadPosting({});
}

void CProtoParser::Stop()
{
    for (const int timer :
         {kIdentifyTimer, kWatchTimer, kControlTimer, kTransferTimer, kDownloadTimer, kProbeTimer, kPacketTimer})
        KillTimer(timer);
    m_pController.reset();
    m_pDecoder.reset();
    m_nObjectsType = -1;
    m_CommPort.Close();
    m_pWindows = nullptr; // they may go now
}

Controller* CProtoParser::CurrentController() const
{
    const auto kindOf = [](int type) { return GetModelType(type).protocol.kind; };
    return kindOf(m_nObjectsType) == kindOf(g_Proto.nModelType) ? m_pController.get() : nullptr;
}

Param CProtoParser::OnMessage(int message, Param a, Param)
{
    if (message >= kNextReport && m_nProgress > 0) {
        m_nNext = message;
        return 0;
    }
    switch (message) {
    case kReceivedMessage:
        OnReceived();
        return 1;
    case kSendMessage:
        SendPage(int(a));
        return 0;
    case kNextReport:
        SaveItrReport();
        break;
    case kNextModelList:
        g_ModelInfoPending = 0;
        // The list needs its writer; until then the engineer must not look for a file that is not there.
        TellText("TXT_NO_FILE_WRITER");
        break;
    }
    return 0;
}

void CProtoParser::OnTimer(int id)
{
    switch (id) {
    case kIdentifyTimer:
        OnIdentifyTimer();
        break;
    case kWatchTimer:
        OnWatchTimer();
        break;
    case kControlTimer:
        PostSetupHeaderItems();
        // Commands must go out even when the unit has fallen silent and no answer asks for the next frame.
        if (Controller* controller = CurrentController(); controller && !g_Setup.bIduLink && AnyControlRequest() &&
                                                          CurrentModel().protocol.firstRequest != FirstRequest::None)
            controller->RequestControl();
        break;
    case kTransferTimer:
        if (Controller* controller = CurrentController(); controller && (AnyTransfer() || g_IduOpTimeRead))
            controller->OnTransferTick();
        else
            KillTimer(kTransferTimer);
        break;
    case kDownloadTimer:
        KillTimer(kDownloadTimer);
        if (g_RunMode == 3)
            m_pWindows->RunManualDownload();
        else
            m_pWindows->RunProgramUpdate();
        break;
    case kProbeTimer:
        OnProbeTimer();
        break;
    case kPacketTimer:
        SendPackets(900);
        break;
    }
}

// ---- The link

bool CProtoParser::IsIduLink9600() const
{
    return g_Setup.bIduLink && g_Setup.nBaudRate == kPacketBaud;
}

void CProtoParser::SendAdapterBaud(int baud, int mode)
{
    m_CommPort.Write(BuildAdapterCommand(baud, mode));
}

bool CProtoParser::OpenPort(bool quiet, int tries, int pause)
{
    m_CommPort.Close();
    for (int n = 0; n < tries && !m_CommPort.IsOpen(); ++n) {
        Pause(pause);
        m_CommPort.Open(this, g_Setup.Port, g_Setup.nBaudRate, quiet, 1);
    }
    return m_CommPort.IsOpen();
}

// Tells the adapter the new speed while the port still runs at the old one.
void CProtoParser::SwitchBaud(int baud)
{
    SendAdapterBaud(baud, 0);
    Pause(500);
    g_Setup.nBaudRate = baud;
    OpenPort(true, 5, 200);
}

bool CProtoParser::ReopenPort()
{
    SendAdapterBaud(g_Setup.nBaudRate, 0);
    Pause(500);
    OpenPort(true, 3, 100);
    KillTimer(kIdentifyTimer);
    if (!m_CommPort.IsOpen())
        return true;
    const FirstRequest first = CurrentModel().protocol.firstRequest;
    if (!CurrentModel().Exists())
        return false;
    if (m_pController)
        m_pController->SetCommLink(&m_CommPort);
    if (first != FirstRequest::None && !(first == FirstRequest::Page100OduLink && g_Setup.bIduLink)) {
        m_nTries = kIdentifyTries;
        SetTimer(kIdentifyTimer, 100);
    }
    SetTimer(kControlTimer, 1000);
    return true;
}

void CProtoParser::Identify()
{
    m_nTries = kIdentifyTries;
    SetTimer(kIdentifyTimer, 300);
    SetTimer(kControlTimer, 1000);
}

void CProtoParser::OnIdentifyTimer()
{
    if (g_bModelChosen && g_LinkAlive) { // the port was only opened anew, and the controller has its answers
        KillTimer(kIdentifyTimer);
        return;
    }
    if (m_nTries-- > 0) {
        SetTimer(kIdentifyTimer, 300);
        SendIdentifyRequest();
        return;
    }
    m_nTries = 0;
    KillTimer(kIdentifyTimer);
    RequestHeadPosting({});
}

// The adapter was pulled out. As long as we hold the port, it would get another name when it comes back.
void CProtoParser::OnLost()
{
    m_CommPort.Close();
    PostToStatus(0, kNoAnswer);
    g_LinkAlive = 0;
    if (m_pController)
        SetTimer(kWatchTimer, 1000);
}

// An adapter that was without power has forgotten its speed, so all begins as at the start.
void CProtoParser::FindAgain()
{
    KillTimer(kProbeTimer);
    m_bProbing = false;
    g_Setup.bBaudSwitched = 0;
    g_Setup.nBaudRate = BaudOfLink();
    if (OpenPort(true, 1, 0))
        SetTimer(kControlTimer, 1000);
}

// Nothing has come for too long. Packets come unasked, and are only looked after.
void CProtoParser::OnWatchTimer()
{
    if (g_bPlayback) // nothing is asked, and the settings of the link are those of the recording
        return;
    const bool heard = std::exchange(m_bHeard, false) && IsIduLink9600() && g_Setup.bBaudSwitched;
    if (!heard) {
        m_CommPort.Ring().Clear(); // a frame that has not come whole by now never will
        if (!g_BlackBoxMode) {
            PostToStatus(0, kNoAnswer);
            g_LinkAlive = 0;
        }
    }
    if (!m_CommPort.IsOpen() || m_CommPort.IsLost()) // also one that was not there yet at the start
        FindAgain();
    if (g_Setup.bIduLink) {
        if (IsIduLink9600()) {
            m_CommPort.Write(BuildVRequestB());
            SetTimer(kWatchTimer, 7000);
        }
        return;
    }
    if (CurrentModel().protocol.firstRequest != FirstRequest::None)
        SendIdentifyRequest();
}

// ---- The indoor-unit line speaks packets at 9600 baud or plain frames at 1200

void CProtoParser::StartBaudProbe()
{
    m_nTries = kProbeTries;
    m_nVFrames = 0;
    m_bProbing = true;
    Pause(500);
    SwitchBaud(kPacketBaud);
    if (m_CommPort.IsOpen())
        SetTimer(kProbeTimer, 300);
    else
        FallbackBaud();
}

void CProtoParser::ScanVLink()
{
    constexpr int kPacketsNeeded = 4;
    CRxBuffer& ring = m_CommPort.Ring();
    while (!g_Setup.bBaudSwitched) {
        const int length = ring.FindVFrame();
        if (length <= 0)
            return;
        ring.Drop(length);
        if (++m_nVFrames >= kPacketsNeeded) {
            g_Setup.nBaudRate = kPacketBaud;
            g_Setup.bBaudSwitched = 1;
            m_nVFrames = 0;
            m_nTries = -1;
            SetTimer(kPacketTimer, 800); // commands that were given before the speed was known
        }
    }
}

void CProtoParser::OnProbeTimer()
{
    KillTimer(kProbeTimer);
    if (m_nTries-- <= 0) {
        FallbackBaud();
        return;
    }
    if (m_nTries == kProbeTries / 2)
        SendAdapterBaud(kPacketBaud, 1);
    SetTimer(kProbeTimer, 300);
    m_CommPort.Write(BuildVRequestB());
}

void CProtoParser::FallbackBaud()
{
    m_bProbing = false;
    m_nTries = 0;
    if (g_Setup.bBaudSwitched) {
        SetTimer(kWatchTimer, 7000);
        return;
    }
    g_Setup.bBaudSwitched = 1;
    SwitchBaud(g_Setup.bIduLink ? 1200 : 2400);
}

// ---- Receiving

void CProtoParser::OnReceived()
{
    if (m_CommPort.IsLost()) {
        if (m_CommPort.IsOpen())
            OnLost();
        return;
    }
    m_bHeard = true;
    if (!g_bModelChosen) {
        HuntIdentity();
        return;
    }
    if (g_bRebuilding || g_bPlayback) {
        PostToStatus(0, kSuspended);
        g_LinkAlive = 0;
        return;
    }
    if (Controller* controller = CurrentController()) {
        const IduLine line = CurrentModel().protocol.iduLine;
        if (!g_Setup.bIduLink || line == IduLine::AsUnit) {
            controller->OnCommunication_();
        } else if (line == IduLine::Packets && !g_Setup.bBaudSwitched) {
            if (m_bProbing)
                ScanVLink();
            else
                StartBaudProbe();
            return;
        } else if (line == IduLine::Packets && IsIduLink9600()) {
            controller->OnCommunicationFramed();
        } else if (line != IduLine::None) {
            controller->OnCommunication();
        }
    }
    if (!IsIduLink9600())
        SetTimer(kWatchTimer, 4000);
}

// Looks for the frame by which an outdoor unit tells what it is.
void CProtoParser::HuntIdentity()
{
    constexpr int kShortest = 31, kMostSkipped = 50;
    CRxBuffer& ring = m_CommPort.Ring();
    if (ring.GetCount() < kShortest || m_bHeadRequested)
        return;
    while (!ring.IsPageFrameHead() && !ring.IsCmdFrameHead()) {
        if (++g_nRxSkip > kMostSkipped)
            break;
        ring.Drop(1);
        if (ring.GetCount() < 10)
            break;
    }
    if (g_nRxSkip > kMostSkipped) {
        ring.Clear();
        return;
    }
    const bool page = ring.IsPageFrameHead();
    const int length = std::max(ring.PeekByte1(), 1);
    if (length > ring.GetCount() || (!page && !ring.IsCmdFrameHead()))
        return;
    // The whole frame, as long as it says, so that the next one begins where it should.
    ring.Take(g_RxFrame.data(), length);
    const std::span<const std::uint8_t> frame(g_RxFrame.data(), std::size_t(length));
    // A spoilt frame could name another model, and then every value would be wrong. Some units of the CRC-16 link
    // answer with page 100 too.
    if (CheckCrc16BE(frame) || (page && CheckCrc8(frame)))
        RequestHeadPosting(frame);
}

// With an identity frame, or without one when the unit does not tell.
void CProtoParser::RequestHeadPosting(std::span<const std::uint8_t> frame)
{
    if (g_bModelChosen || !m_pWindows)
        return;
    const auto identity = ReadIdentityFrame(frame);
    if (!frame.empty() && !identity)
        return;

    KillTimer(kIdentifyTimer);
    m_nTries = 0;
    m_bHeadRequested = true;
    if (identity) {
        const ModelType& model = GetModelType(identity->type);
        SetModelByName(model.family, model.model);
        g_System.UnitOfODU = identity->counts.odu;
        g_System.UnitOfIDU = identity->counts.idu;
        g_System.UnitOfHRU = identity->counts.hru;
        m_bIdentified = 1;
        g_bModelChosen = 1;
    }
    m_pWindows->ChooseModel();
    if (!g_bModelChosen) {
        m_pWindows->CloseProgram();
        return;
    }
    OnModelChosen();
}

void CProtoParser::OnModelChosen()
{
    constexpr int kNoValueYet = 255;
    for (IDU_STATUS& unit : g_IduStatus)
        unit.nMode = kNoValueYet;
    SendToView(kViewArmUpdate, 1);
    g_bHighVersion = 1;
    SendToView(kViewNewModel, 0);
    SendToView(kViewArmRecording, 1);
    g_bAlarmPopup = 1;
    g_bCheckPointView = 0;
    if (CreateModelObjects() == kNoObjects)
        MessageBoxF("RequestHeadPosting : Parser Create Fail");
}

void CProtoParser::SendIdentifyRequest()
{
    if (g_bPlayback)
        return;
    const ModelType& model = CurrentModel();
    // It has told the decoder what it is, with its versions: only its data are missing.
    const bool known = m_pController && model.Has(Feature::AsksData) && g_IdentifyCount > 0;
    std::vector<std::uint8_t> frame;
    switch (model.protocol.framing) {
    case Framing::Modbus:
        frame = {1, 4, 0, 1, 0, 0x32};
        AddCrc16Modbus(frame);
        break;
    case Framing::Crc16:
    case Framing::Crc16Low:
        if (g_BlackBoxMode)
            return;
        frame = {0x02, 0x08, std::uint8_t(known ? 0x0C : 0x0B), 0x00, 0x00, 0x00};
        if (model.protocol.framing == Framing::Crc16Low) {
            frame[3] = 0x64;
            AddCrc16LE(frame);
        } else {
            AddCrc16BE(frame);
        }
        break;
    default:
        if (g_Setup.bIduLink || g_BlackBoxMode)
            return;
        frame = {0x02, 0x0E, 0x01, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};
        AddCrc8(frame);
        if (m_pController && model.Has(Feature::AsksData) && !g_OduControlPending) {
            m_CommPort.Write(frame);
            frame = {0x02, 0x0E, 0x02, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};
            AddCrc8(frame);
        }
    }
    m_CommPort.Write(frame);
}

// ---- The objects of the model

int CProtoParser::CreateModelObjects()
{
    if (!g_bNoLink) {
        SetTimer(kWatchTimer, 1000);
        Pause(500); // what the unit still answers to the old requests passes by
        m_CommPort.Ring().Clear();
    }
    const int type = g_Proto.nModelType;
    // What the old controller was reading ends with it, and so do the frames that wait.
    if (AnyTransfer())
        g_TransferFailed = 1;
    EndTransfers();
    EndIduOpTime();
    ClearControlRequests();
    if (m_pWindows)
        m_pWindows->CloseControlWindows();
    m_pController.reset();
    m_pDecoder.reset();
    m_nObjectsType = type;
    g_ItemQueue.RemoveAll();
    g_ItemStore.ClearAll();
    ClearReportedTexts();
    PostOduHeaders();
    if (!CurrentModel().Exists())
        return kNoObjects;

    if (m_factories.decoder)
        m_pDecoder = m_factories.decoder(type);
    if (!m_pDecoder)
        return kNoObjects;
    // It begins anew, but its values are none yet: they would show as zeros, and as temperatures made of them.
    const int labels = g_ItemQueue.GetCount();
    m_pDecoder->SetParser({}, Decoder::kAll, Decoder::kAll);
    g_ItemQueue.KeepFirst(labels);
    if (m_factories.controller)
        m_pController = m_factories.controller(type);
    if (!m_pController)
        return 1; // values of recordings are shown all the same
    m_pController->SetCommLink(&m_CommPort);
    m_pController->SetDecoder(m_pDecoder.get());
    KillTimer(kIdentifyTimer); // two who ask would disturb each other
    switch (CurrentModel().protocol.firstRequest) {
    case FirstRequest::None:
        break;
    case FirstRequest::Page100OduLink:
        if (!g_Setup.bIduLink)
            m_pController->RequestPage(100);
        break;
    case FirstRequest::Page100:
        m_pController->RequestPage(100);
        break;
    case FirstRequest::Page11:
        m_pController->RequestPage(11);
        break;
    case FirstRequest::Registers:
        m_pController->RequestControl();
        break;
    }
    return 1;
}

void CProtoParser::PostOduHeaders()
{
    constexpr const char* kUnits[] = {"TXT_HEADER_MASTER", "TXT_HEADER_SLAVE1", "TXT_HEADER_SLAVE2",
                                      "TXT_HEADER_SLAVE3"};
    const ModelType& model = CurrentModel();
    const bool several = g_System.UnitOfODU > 1;
    const int columns = !several ? 1 : model.Has(Feature::TwoUnitHeaders) ? 2 : 4;
    for (const int section : {3, 4, 5, 8})
        for (const int sub : {1, 2})
            for (int n = 0; n < columns; ++n) {
                const char* key = kUnits[n];
                if (!several && model.Has(Feature::CircuitHeaders))
                    key = sub == 1 ? "TXT_HEADER_ACYCLE" : "TXT_HEADER_BCYCLE";
                g_ItemQueue.Post({1, section, sub, n + 2, kTextKey, 0, 0}, key);
            }
}

// ---- Commands of the control windows

void CProtoParser::SendPage(int code)
{
    const ModelType& model = CurrentModel();
    Controller* controller = CurrentController();
    // While a recording plays nothing can be sent, and nothing may go out when it has ended.
    if (!controller || !model.Has(Feature::TakesCommands) || g_bPlayback)
        return;
    const bool hru = code == kSendHruSystem || code == kSendHruUnit;
    if (code != kSendIduCommands && !(hru && model.Has(Feature::HruControl))) {
        MessageBoxF("SendPage Code Error");
        return;
    }
    if (hru) {
        if (g_Setup.bIduLink)
            TellText("TXT_HRU_ODU_LINK_ONLY");
        else if (code == kSendHruSystem)
            controller->BuildHruSystemPage();
        else
            controller->BuildHruUnitPage();
        return;
    }
    if (!g_Setup.bIduLink) {
        controller->SendIDUCommands();
        return;
    }
    controller->RestartIDUCommands();
    SendPackets(800);
}

// The next command, and the others by and by. Plain frames answer polls instead.
void CProtoParser::SendPackets(int pause)
{
    Controller* controller = CurrentController();
    if (controller && IsIduLink9600() && g_Setup.bBaudSwitched && controller->SendIDUCommandsFramed())
        SetTimer(kPacketTimer, pause);
    else
        KillTimer(kPacketTimer);
}

bool CProtoParser::SendSetPoint(float value)
{
    Controller* controller = CurrentController();
    return controller && !g_Setup.bIduLink && controller->SendSetPoint(value);
}

void CProtoParser::ShowOduControl()
{
    if (m_pController && m_pWindows)
        m_pWindows->ToggleOduControl();
}

// ---- Service transfers

// Records and pages come through the outdoor unit alone. False: the engineer has been told.
bool CProtoParser::CanTransfer() const
{
    const bool can = !g_Setup.bIduLink || CurrentModel().protocol.iduLine == IduLine::AsUnit;
    if (!can)
        TellText("TXT_ODU_LINK_ONLY");
    return can;
}

// Shows the progress until the transfer has ended. False: the engineer or the clock has ended it.
bool CProtoParser::RunTransfer(const char* text, int ticks)
{
    SetTimer(kTransferTimer, 100);
    ++m_nProgress;
    const HubWindows::End end = m_pWindows->ShowProgress(text, ticks, [] { return !AnyTransfer(); });
    --m_nProgress;
    const bool failed = g_TransferFailed || end == HubWindows::End::TimeUp;
    if (end != HubWindows::End::Done) {
        EndTransfers();
        // What the transfer has asked for last is no page. The data go on at once.
        m_CommPort.Ring().Clear();
        SendIdentifyRequest();
    }
    if (failed)
        TellText("TXT_TRANSFER_TIMEOUT");
    if (m_nNext)
        Post(std::exchange(m_nNext, 0));
    return end == HubWindows::End::Done && !failed;
}

// What was to follow does not come either.
void CProtoParser::EndTransfers()
{
    g_BlackBoxMode = g_ItrMode = g_ProductInfoRead = g_ItrInfoRead = 0;
    g_ProductInfoPage = g_ItrAfterProductInfo = g_ModelInfoPending = m_nNext = 0;
}

void CProtoParser::SaveBlackBox()
{
    Controller* controller = CurrentController();
    if (!controller || !CurrentModel().Has(Feature::BlackBox)) {
        TellText("TXT_NO_BLACK_BOX");
        return;
    }
    if (!CanTransfer())
        return;
    const std::string path = m_pWindows->AskFile("CSV");
    if (path.empty())
        return;
    g_BlackBoxPath = path;
    g_BlackBoxMode = 1;
    g_BlackBoxSubPage = g_BlackBoxRecord = g_TransferFailed = 0;
    controller->StartBlackBox();
    if (RunTransfer("Now saving Black box data", CurrentModel().BlackBoxTicks()) && !controller->WritesBlackBox())
        TellText("TXT_NO_FILE_WRITER");
}

void CProtoParser::SaveItrReport()
{
    if (m_bAskingReport)
        return;
    if (m_pDecoder && m_pDecoder->AutoTestRuns()) {
        TellText("TXT_AUTO_TEST_NOTE");
        return;
    }
    Controller* controller = CurrentController();
    if (!controller || !CurrentModel().Has(Feature::Report)) {
        TellText("TXT_NO_REPORT");
        return;
    }
    if (!CanTransfer())
        return;
    m_bAskingReport = true;
    const std::string path = m_pWindows->AskFile("HTML");
    m_bAskingReport = false;
    g_ItrAfterProductInfo = g_TransferFailed = 0;
    if (path.empty())
        return;
    g_ItrPath = path;
    g_ItrMode = 1;
    if (!controller->StartItrReport()) {
        g_ItrMode = 0;
        TellText("TXT_NO_REPORT");
        return;
    }
    if (RunTransfer("Now saving ITR data", CurrentModel().ReportTicks()) && !controller->WritesReport())
        TellText("TXT_NO_FILE_WRITER");
}

bool CProtoParser::RequestProductInfo()
{
    Controller* controller = CurrentController();
    if (!controller || g_Setup.bIduLink || !CurrentModel().Has(Feature::ProductInfo))
        return false;
    g_ProductInfoRead = 1;
    g_ProductInfoPage = 100;
    g_TransferFailed = 0;
    if (controller->StartProductInfo())
        SetTimer(kTransferTimer, 100);
    else
        g_ProductInfoRead = g_ProductInfoPage = 0;
    return g_ProductInfoRead;
}

void CProtoParser::ReadProductInfo()
{
    if (!CurrentModel().Has(Feature::InfoBeforeReport) || !CanTransfer())
        return;
    g_ItrAfterProductInfo = 1;
    if (RequestProductInfo()) {
        RunTransfer("Receiving ODU data", 150);
    } else {
        g_ItrAfterProductInfo = 0;
        TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
    }
}

void CProtoParser::SaveModelInfo()
{
    if (!CurrentController() || !CurrentModel().Has(Feature::ProductInfo)) {
        TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
        return;
    }
    if (!CanTransfer())
        return;
    const std::string path = m_pWindows->AskFile("CSV");
    if (path.empty())
        return;
    g_ModelInfoPath = path;
    g_ModelInfoPending = 1;
    if (RequestProductInfo()) {
        RunTransfer("Now saving Model Info data", 3000);
    } else {
        g_ModelInfoPending = 0;
        TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
    }
}

bool CProtoParser::RequestOduInfo()
{
    Controller* controller = CurrentController();
    return controller && !g_Setup.bIduLink && CurrentModel().Has(Feature::OduInfo) && controller->StartOduInfo();
}

bool CProtoParser::RequestIduOpTime()
{
    Controller* controller = CurrentController();
    if (!controller || g_Setup.bIduLink || !CurrentModel().Has(Feature::IduInfo))
        return false;
    g_IduOpTimeRead = g_IduOpTimeIndex = 1;
    if (controller->StartIduOpTime())
        SetTimer(kTransferTimer, 100);
    else
        EndIduOpTime();
    return g_IduOpTimeRead;
}

void CProtoParser::EndIduOpTime()
{
    g_IduOpTimeRead = g_IduOpTimeIndex = 0;
}
