#include "proto/ProtoParser.h"

#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/Alarms.h"
#include "proto/Checks.h"
#include "proto/CommandState.h"
#include "proto/ForcedState.h"
#include "proto/FrameCodes.h"
#include "proto/HubWindows.h"
#include "proto/IduOrders.h"
#include "proto/ItemCollector.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/SettingsFile.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"
#include "proto/UnitReports.h"

#include <algorithm>
#include <utility>

CProtoParser g_Parser;

namespace
{
constexpr int kFirstAnswer = 20'000; // ms; that a model which was confirmed may need

// After a silence. The controllers of the 13-byte link ask by themselves, and on the indoor-unit line the units talk.
bool WatchdogAsks()
{
    return !g_Setup.bIduLink && CurrentModel().protocol.firstRequest != FirstRequest::None;
}
} // namespace

CProtoParser::CProtoParser() : m_services(*this), m_probe(m_CommPort, [this] { OpenPort(5, 200); }) {}

CProtoParser::~CProtoParser()
{
    Stop();
}

void CProtoParser::Start(HubWindows& windows, ModelFactories factories)
{
    m_pWindows = &windows;
    m_factories = factories;
    m_bUnconfirmed = m_bHadModel = false;
    m_machine = {};
    m_step = Step::Asks;
    m_asked = {};
    m_identity = Identity::NotAsked;
    m_reporting = {};
    SetSleepHook([] { g_Parser.OnSleep(); }, SilenceWatch::kSilence + SilenceWatch::kLastChance);
    g_LinkDown = 1;

    switch (g_RunMode) {
    case kRunRecordings: // no link, no timers
        g_bModelChosen = g_bNoLink = 1;
        SaveSettings();
        SetModelType(2); // no model has this number
        return;
    case kRunManualDownload:
    case kRunProgramUpdate:
        SetTimer(kDownloadTimer, 500);
        return;
    }
    g_Setup.bBaudSwitched = 0;
    g_Setup.nBaudRate = BaudOfLink();
    if (!m_CommPort.Open(this, g_Setup.Port, g_Setup.nBaudRate, false))
        return OnIdentity({});
    m_CommPort.Write(BuildAdapterCommand(g_Setup.nBaudRate, 0)); // it may stand at another speed
    Identify();
    SetTimer(kIdentifyTimer, SpeedProbe::kAdapterTime);
}

void CProtoParser::Stop()
{
    for (const int timer :
         {kIdentifyTimer, kWatchTimer, kControlTimer, kTickTimer, kDownloadTimer, kLostTimer, kPacketTimer})
        KillTimer(timer);
    m_silence.EndLastChance();
    SetSleepHook(nullptr);
    m_probe.Stop();
    m_services.EndAll();
    m_pController.reset();
    m_pDecoder.reset();
    m_nObjectsType = -1;
    m_liveKind = ProtocolKind::None;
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
    switch (message) {
    case kReceivedMessage:
        OnReceived();
        return 1;
    case kSendMessage:
        SendPage(int(a));
        return 0;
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
        OnControlTimer();
        break;
    case kTickTimer:
        ShowSkipped();
        if (Controller* controller = CurrentController(); controller && !g_bPlayback) {
            const bool cut = m_silence.IsCutFrame(NowMs(), m_CommPort.Ring().GetCount() > 0);
            if (cut && WatchdogAsks() && !g_bRebuilding && !DoubtsMachine()) {
                m_CommPort.Ring().Skip(1);
                controller->OnCommunication_();
            }
            controller->OnTick();
        }
        break;
    case kDownloadTimer:
        KillTimer(kDownloadTimer);
        if (g_RunMode == kRunManualDownload)
            m_pWindows->RunManualDownload();
        else
            m_pWindows->RunProgramUpdate();
        break;
    case kLostTimer:
        if (JudgeSilence().verdict == SilenceWatch::Verdict::Down)
            OnLinkDown();
        break;
    case kPacketTimer:
        SendPackets(900);
        break;
    }
}

// ---- The link

bool CProtoParser::IsIduLink9600() const
{
    return g_Setup.bIduLink && g_Setup.nBaudRate == SpeedProbe::kPacketBaud;
}

void CProtoParser::SendAdapterBaud(int baud)
{
    m_CommPort.Write(BuildAdapterCommand(baud, 0));
    Pause(SpeedProbe::kAdapterTime);
}

bool CProtoParser::OpenPort(int tries, int pause)
{
    m_CommPort.Close();
    for (int n = 0; n < tries && !m_CommPort.IsOpen(); ++n) {
        Pause(pause);
        m_CommPort.Open(this, g_Setup.Port, g_Setup.nBaudRate, true, 1);
    }
    return m_CommPort.IsOpen();
}

bool CProtoParser::ReopenPort()
{
    m_probe.Stop();
    // Another adapter, or one that was not there, hears of the speed only when it has been opened.
    const bool same = m_CommPort.IsOpen() && m_CommPort.Name() == g_Setup.Port;
    if (same || OpenPort(3, 100)) {
        SendAdapterBaud(g_Setup.nBaudRate);
        OpenPort(3, 100);
    }
    KillTimer(kIdentifyTimer);
    if (!m_CommPort.IsOpen() || g_Setup.bIduLink) // the speed of the line has to be found anew
        OnLinkDown();
    if (!m_CommPort.IsOpen())
        return true;
    const FirstRequest first = CurrentModel().protocol.firstRequest;
    if (!CurrentModel().Exists())
        return false;
    if (first != FirstRequest::None && !(first == FirstRequest::Page100OduLink && g_Setup.bIduLink)) {
        m_nTries = kIdentifyTries;
        SetTimer(kIdentifyTimer, 100);
    }
    SetTimer(kControlTimer, kControlPeriod);
    return true;
}

// ---- The state of the link

// The adapter was pulled out. As long as we hold the port, it would get another name when it comes back.
void CProtoParser::OnLost()
{
    NoteBreak();
    m_CommPort.Close();
    m_probe.Stop();
    PostToStatus(0, m_CommPort.WhySilent());
    g_LinkAlive = 0;
    OnLinkDown();
    if (m_pController)
        SetTimer(kWatchTimer, 1000);
}

// An adapter that was without power has forgotten its speed, so all begins as at the start.
void CProtoParser::FindAgain()
{
    m_probe.Stop();
    g_Setup.bBaudSwitched = 0;
    g_Setup.nBaudRate = BaudOfLink();
    if (!OpenPort(1, 0))
        return;
    SendAdapterBaud(g_Setup.nBaudRate);
    OpenPort(5, 200);
    PostToStatus(0, m_CommPort.WhySilent());
    SetTimer(kWatchTimer, 1000);
    SetTimer(kControlTimer, kControlPeriod);
}

void CProtoParser::OnGoodFrame(FrameBytes frame)
{
    NoteTold(frame);
    if (std::exchange(g_LinkDown, 0))
        PostToView(kViewLinkBack, 0);
    m_silence.HearGoodFrame(NowMs());
    m_nConfirmed.reset();
    m_bUnconfirmed = false;
    TrustReleases();
    KillTimer(kLostTimer);
    m_probe.OnGoodFrame();
    if (!IsIduLink9600())
        SetTimer(kWatchTimer, SilenceWatch::kSilence);
}

SilenceWatch::Judgement CProtoParser::JudgeSilence()
{
    const bool packets = IsIduLink9600() && g_Setup.bBaudSwitched;
    return m_silence.Judge(NowMs(), {packets, WatchdogAsks(), g_LinkDown != 0, m_CommPort.Ring().GetCount() > 0});
}

void CProtoParser::OnWatchTimer()
{
    if (g_bPlayback) // nothing is asked, and the settings of the link are those of the recording
        return;
    const bool packets = IsIduLink9600() && g_Setup.bBaudSwitched;
    const int untilSilence = m_silence.UntilPacketSilence(NowMs());
    SilenceWatch::Judgement silence = JudgeSilence();
    if (silence.verdict == SilenceWatch::Verdict::Down) {
        OnLinkDown();
        silence = JudgeSilence();
    }
    if (silence.verdict == SilenceWatch::Verdict::AskAnew) {
        OnSilence();
        if (g_LinkDown && !m_machine.Doubts()) // the one that never told has gone
            m_machine.Doubt();
    } else if (!packets) {
        if (silence.next)
            SetTimer(kWatchTimer, silence.next);
        return;
    }
    if (!m_CommPort.IsOpen() || m_CommPort.IsLost()) { // also one that was not there yet at the start
        OnLinkDown();
        FindAgain();
    }
    if (IsIduLink9600() && !m_probe.WaitsForAdapter()) { // packets come unasked, and are only looked after
        m_CommPort.Write(BuildVRequestB());
        SetTimer(kWatchTimer, untilSilence);
        return;
    }
    if (WatchdogAsks())
        SendIdentifyRequest();
    if (m_silence.IsLastChance())
        SetTimer(kWatchTimer, silence.next);
}

void CProtoParser::OnSilence()
{
    if (!g_LinkDown) // else it has just been opened for the model that he has confirmed
        NoteBreak();
    // A frame that has not come whole by now never will. But where the controller asks by itself, or nobody does, one
    // may have just begun.
    if (IsIduLink9600() || WatchdogAsks())
        m_CommPort.Ring().Clear();
    if (!g_BlackBoxMode) {
        PostToStatus(0, m_CommPort.WhySilent());
        g_LinkAlive = 0;
    }
    if (m_nConfirmed && !m_CommPort.IsOpen())
        m_nConfirmed = NowMs(); // the unit has had no chance to answer
    if (m_nConfirmed && NowMs() - *m_nConfirmed > kFirstAnswer) {
        m_nConfirmed.reset();
        TellNote(GetText("TXT_NEVER_ANSWERED"), NoteOf::Silence);
    }
    if (m_silence.IsLastChance() && !HasTimer(kLostTimer)) {
        SetTimer(kLostTimer, SilenceWatch::kLastChance);
        SetTimer(kControlTimer, kControlPeriod); // a command would break off the answer
    }
}

// For longer than a unit may be silent nobody has served the queue, and no watchdog has seen what has become of the
// unit meanwhile. Whatever has come before is old, be it in the port or on its way to the pages.
void CProtoParser::OnSleep()
{
    NoteBreak();
    m_CommPort.DropKept();
    g_ItemQueue.Notify();
    OnLinkDown();
}

// No command may wait for a unit that comes back: by then nobody expects it, or it is another unit.
void CProtoParser::OnLinkDown()
{
    m_silence.EndLastChance();
    KillTimer(kLostTimer);
    KillTimer(kPacketTimer);
    const bool wasUp = !std::exchange(g_LinkDown, 1);
    if (wasUp) {
        NoteLostLink();
        DoubtIduOrders();
        DoubtReleases();
        ForgetHruPipes();
        if (AnyTransfer() || g_IduOpTimeRead || g_ItrAfterProductInfo)
            m_services.EndAll(); // the rest may come from another unit than what has been read
    }
    if (std::exchange(m_bUnconfirmed, false) || CommandsWait()) {
        if (m_pWindows)
            m_pWindows->CloseControlWindows();
        DropIduCommands();
        EndCommands();
        TellText(g_bPlayback ? "TXT_NO_COMMAND_PLAYBACK" : "TXT_COMMANDS_ENDED");
    }
    if (wasUp) {
        SendToView(kViewLinkLost, 0);
        m_machine.Doubt();
    }
}

// ---- Receiving

void CProtoParser::OnReceived()
{
    if (m_CommPort.IsLost()) {
        if (m_CommPort.IsOpen())
            OnLost();
        return;
    }
    m_silence.HearBytes(NowMs());
    if (!g_bModelChosen && !g_bPlayback) {
        if (m_step != Step::Asks && m_step != Step::AsksAboutChoice)
            return;
        if (const IdentitySearch found = HuntIdentity(); !found.frame.empty()) {
            m_CommPort.Ring().Drop(int(found.frame.size()));
            OnIdentity(found.frame);
        }
        return;
    }
    if (g_bRebuilding || g_bPlayback) {
        PostToStatus(0, kSuspended);
        g_LinkAlive = 0;
        return;
    }
    Controller* const controller = CurrentController();
    if (controller && (!DoubtsMachine() || SettleDoubts())) {
        const IduLine line = CurrentModel().protocol.iduLine;
        if (!g_Setup.bIduLink || line == IduLine::AsUnit) {
            controller->OnCommunication_();
        } else if (line == IduLine::Packets && !g_Setup.bBaudSwitched) {
            if (m_probe.OnReceived()) {
                OnGoodFrame({});
                SetTimer(kWatchTimer, SilenceWatch::kPacketSilence);
            }
        } else if (line == IduLine::Packets && IsIduLink9600()) {
            controller->OnCommunicationFramed();
        } else if (line != IduLine::None) {
            controller->OnCommunication();
        }
        JudgeTold();
    }
}

// All that a tick has brought is one item, so that a flood makes no more work than a single byte.
void CProtoParser::ShowSkipped()
{
    if (const std::vector<std::uint8_t> bytes = m_CommPort.Ring().TakeSkipped(); !bytes.empty())
        TellMonitor(Passed::In, bytes);
}

void CProtoParser::SendIdentifyRequest()
{
    const bool doubts = DoubtsMachine();
    if (g_bPlayback || (g_BlackBoxMode && !doubts))
        return;
    Controller* const controller = CurrentController();
    if (controller && (!doubts || m_machine.AsksForData()))
        controller->Restart();
    else
        AskWho();
}

// ---- The objects of the model

void CProtoParser::DropModelObjects()
{
    // What the old controller was reading ends with it, and so do the frames that wait.
    m_services.EndAll();
    if (m_pWindows)
        m_pWindows->CloseControlWindows();
    ClearControlRequests();
    m_bUnconfirmed = false;
    KillTimer(kTickTimer);
    m_told.clear();
    m_nAskWho = NowMs() + kAskWhoPeriod;
    m_pController.reset();
    m_pDecoder.reset();
    g_ItemQueue.RemoveAll();
    g_ItemStore.ClearAll();
}

int CProtoParser::CreateModelObjects()
{
    if (!g_bModelChosen && !g_bPlayback) { // the unit is being asked, or the model is not known
        KillTimer(kWatchTimer);
        DropModelObjects(); // those of a recording
        return 1;
    }
    if (!g_bNoLink) {
        SetTimer(kWatchTimer, 1000);
        Pause(500); // what the unit still answers to the old requests passes by
        m_CommPort.Ring().Clear();
    }
    const int type = g_Proto.nModelType;
    DropModelObjects();
    m_nObjectsType = type;
    // Other units, and the modes have other numbers. But not when the unit has only told its variant.
    const ProtocolKind kind = CurrentModel().protocol.kind;
    if (!g_bPlayback && std::exchange(m_liveKind, kind) != kind) {
        g_IDUCommand = {};
        g_SpecialIduKind = {};
        ForgetForced();
    }
    ClearReportedTexts();
    ForgetReports();
    g_CheckPointResult = {};
    g_OduStatus = {}; // not every decoder writes it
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
    m_pController->Attach(m_CommPort, *m_pDecoder, *this);
    if (g_bNoLink)
        return 1;
    SetTimer(kTickTimer, Controller::kTick);
    if (g_bModelChosen)
        KillTimer(kIdentifyTimer); // two who ask would disturb each other
    if (!g_bPlayback)
        m_machine.Doubt();
    if (DoubtsMachine())
        g_LinkDown = 1;
    SendFirstRequest();
    return 1;
}

void CProtoParser::SendFirstRequest()
{
    constexpr int kIdentityPage = 100;
    switch (CurrentModel().protocol.firstRequest) {
    case FirstRequest::None:
        break;
    case FirstRequest::Page100OduLink:
        if (!g_Setup.bIduLink)
            m_pController->RequestPage(kIdentityPage);
        break;
    case FirstRequest::Page100:
        m_pController->RequestPage(kIdentityPage);
        break;
    case FirstRequest::Page11:
        m_pController->RequestPage(crc16::kVersions);
        break;
    case FirstRequest::Registers:
        m_pController->RequestControl();
        break;
    }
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
    const bool hru = code == kSendHruSystem || code == kSendHruUnit;
    if (!controller || !model.Has(Feature::TakesCommands) || !(hru ? MayCommandOutdoorUnit() : MayCommand()))
        return;
    if (code != kSendIduCommands && !(hru && model.Has(Feature::HruControl))) {
        MessageBoxF("SendPage Code Error");
        return;
    }
    if (hru) {
        if (code == kSendHruSystem)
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

bool CProtoParser::CommandsWait() const
{
    return AnyControlRequest() || g_OduStepArmed || g_EcuDtcClearRequest ||
           (m_pController && m_pController->IduCommandsWait());
}

bool CProtoParser::SendSetPoint(float value)
{
    Controller* controller = CurrentController();
    return controller && !g_Setup.bIduLink && MayCommand() && controller->SendSetPoint(value);
}

void CProtoParser::DropIduCommands(IduUnits units)
{
    if (m_pController)
        m_pController->DropIduCommands(units);
}

// Commands must go out even when no answer asks for the next frame, and those to the rooms soon or never.
void CProtoParser::OnControlTimer()
{
    PostSetupHeaderItems();
    Controller* controller = CurrentController();
    if (const IduUnits late = controller ? controller->LateIdus() : IduUnits(); late.any()) {
        controller->DropIduCommands(late);
        TellText("TXT_IDU_CTR_HELD", NameIdus(late));
    }
    if (controller && !controller->IduCommandsWait()) // of a long order all in one box
        if (const IduUnits leftOut = controller->TakeLeftOutIdus(); leftOut.any())
            TellText("TXT_IDU_CTR_LEFT_OUT", NameIdus(leftOut));
    if (g_LinkDown || g_bPlayback)
        return OnLinkDown(); // also ends what has been raised since
    JudgeReporting();
    if (controller && !g_Setup.bIduLink && (AnyControlRequest() || controller->IduCommandsWait()) &&
        !m_silence.IsLastChance() && CurrentModel().protocol.firstRequest != FirstRequest::None)
        controller->RequestControl();
}

void CProtoParser::OnCommandWritten(bool sent)
{
    m_bUnconfirmed = true;
    if (!sent)
        OnLinkDown();
}

void CProtoParser::ShowOduControl()
{
    if (m_pController && m_pWindows)
        m_pWindows->ToggleOduControl();
}
