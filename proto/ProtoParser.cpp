#include "proto/ProtoParser.h"

#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/Alarms.h"
#include "proto/Checks.h"
#include "proto/CommandState.h"
#include "proto/ForcedState.h"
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
constexpr int kIdentifyTries = 5, kIdentifyPeriod = 300;

// Milliseconds
constexpr int kControlPeriod = 1000;
constexpr int kLongestBurst = 15'000; // that a question waits for
constexpr int kAskWhoPeriod = 15'000; // in which a unit tells again what it is
constexpr int kFirstAnswer = 20'000;  // that a model which was confirmed may need

// After a silence. The controllers of the 13-byte link ask by themselves, and on the indoor-unit line the units talk.
bool WatchdogAsks()
{
    return !g_Setup.bIduLink && CurrentModel().protocol.firstRequest != FirstRequest::None;
}

// Only the units of these links say who they are.
bool UnitsTell()
{
    const Framing framing = CurrentModel().protocol.framing;
    return !g_Setup.bIduLink && (framing == Framing::Crc16 || framing == Framing::Page14);
}

// What the engineer has chosen.
UnitIdentity ChosenModel()
{
    return {g_Proto.nModelType, {g_System.UnitOfODU, g_System.UnitOfIDU, g_System.UnitOfHRU}};
}

// The highest numbers of those that report.
UnitCounts Reporting()
{
    const auto reports = [](UnitId unit) { return IsCurrent(unit) && IsSteady(unit); };
    UnitCounts highest;
    for (int n = 1; n < int(g_IduStatus.size()); ++n) {
        if (reports(OduId(n - 1)))
            highest.odu = n;
        if (IsIduHeard(n) && reports(IduId(n)))
            highest.idu = n;
        if (reports(HruId(n)))
            highest.hru = n;
    }
    return highest;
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

CProtoParser::IdentityQuestion CProtoParser::QuestionOfSettings() const
{
    if (!m_factories.identifyRequest || (g_Setup.bIduLink && CurrentModel().protocol.iduLine != IduLine::AsUnit))
        return {};
    return {m_factories.identifyRequest(g_Proto.nModelType), g_Setup.Port, g_Setup.nBaudRate};
}

bool CProtoParser::OnModelConfirmed()
{
    if (!m_pWindows || g_bNoLink)
        return false;
    g_RunMode = kRunMonitoring;
    const IdentityQuestion question = QuestionOfSettings();
    if (m_step == Step::Chooses && question == m_asked) // he has seen what the unit tells
        return false;
    m_reporting = question == m_asked && CurrentController() ? Reporting() : UnitCounts();
    ForgetMachine();
    if (!m_CommPort.IsOpen() || question.request.empty()) {
        if (m_step != Step::Chooses)
            OnModelChosen();
        return true;
    }
    g_bModelChosen = 0;
    m_step = Step::AsksAboutChoice;
    Identify();
    return true;
}

void CProtoParser::Identify()
{
    m_asked = QuestionOfSettings();
    m_identity = m_asked.request.empty() ? Identity::NotAsked : Identity::Silent;
    m_nTries = kIdentifyTries;
    m_nPatience = NowMs() + kLongestBurst;
    SetTimer(kIdentifyTimer, kIdentifyPeriod);
    SetTimer(kControlTimer, kControlPeriod);
}

bool CProtoParser::BeginChoice()
{
    const bool asks = !g_bModelChosen && !g_bPlayback && HasTimer(kIdentifyTimer);
    if (!asks)
        return m_step != Step::Chooses;
    m_nPatience = 0; // he does not wait until the unit has sent all
    if (m_step == Step::AsksAboutChoice)
        OnIdentity({}); // as if it were silent
    return g_bModelChosen;
}

bool CProtoParser::WaitsForChoice() const
{
    return m_step == Step::Settled && !g_bModelChosen;
}

// What asks a unit who it is.
void CProtoParser::AskWho()
{
    if (m_factories.identifyRequest)
        m_CommPort.Write(m_factories.identifyRequest(g_Proto.nModelType));
}

// A unit need not listen while it sends, and a long burst would swallow all questions. Noise looks the same, so not for
// ever.
bool CProtoParser::StillSends() const
{
    return NowMs() < std::min(m_nSendsUntil, m_nPatience);
}

void CProtoParser::OnIdentifyTimer()
{
    const bool doubts = g_bModelChosen && DoubtsMachine();
    if (g_bModelChosen && (doubts ? !m_machine.SendsUntold() : g_LinkAlive)) {
        KillTimer(kIdentifyTimer); // the port was only opened anew, and the controller has its answers
        return;
    }
    if (g_bPlayback) // the model is that of the recording
        return;
    if (m_nTries < kIdentifyTries && UnitsTell() && StillSends())
        return;
    if (m_nTries-- > 0) {
        SetTimer(kIdentifyTimer, kIdentifyPeriod);
        doubts ? AskWho() : SendIdentifyRequest();
        return;
    }
    if (doubts) { // this unit never tells
        TrustMachine();
        SetTimer(kWatchTimer, SilenceWatch::kSilence);
        SendIdentifyRequest();
        return;
    }
    KillTimer(kIdentifyTimer);
    OnIdentity({});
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
    constexpr int kVersions = 11; // of a gas heat pump III, that never names itself: they tell its variant
    const bool names = UnitsTell() && ReadProduct(frame.Bytes()) >= 0;
    if (names)
        m_told.assign(frame.Bytes().begin(), frame.Bytes().end());
    if (names || (CurrentModel().protocol.framing == Framing::Crc16Low && frame[2] == kVersions))
        m_nAskWho = NowMs() + kAskWhoPeriod;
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

// An identity frame stays, at the read place.
IdentitySearch CProtoParser::HuntIdentity()
{
    constexpr int kWithinBurst = 1000; // ms from one page to the next, at most
    CRxBuffer& ring = m_CommPort.Ring();
    const int count = ring.Copy(g_RxFrame.data(), int(g_RxFrame.size()));
    IdentitySearch found = FindIdentity(std::span(g_RxFrame).first(std::size_t(count)));
    ring.Skip(found.useless);
    m_nSendsUntil = found.frame.empty() ? NowMs() + kWithinBurst : 0;
    return found;
}

// With an identity frame, or without one when the unit does not tell.
void CProtoParser::OnIdentity(std::span<const std::uint8_t> frame)
{
    if (g_bModelChosen || !m_pWindows)
        return;
    const bool chosen = m_step == Step::AsksAboutChoice;
    auto told = ReadIdentityFrame(frame, m_reporting);
    if (told)
        m_identity = Identity::Told;
    // To the letter what it told at the last start: the same units have no power, and those that he entered still hold.
    const int check = frame.empty() ? 0 : 1 + Crc16Modbus(frame);
    if (std::exchange(g_Setup.nTold, check) == check && told && m_step == Step::Asks)
        told->counts = told->counts.AtLeast(ChosenModel().counts);
    using enum MachineWatch::Word;
    switch (m_machine.Hear(frame, chosen ? std::optional(ChosenModel()) : std::nullopt, m_reporting)) {
    case Unclear:
        return;
    case Contradicts:
        return OnOtherMachine(frame);
    case Agrees:
        KillTimer(kIdentifyTimer);
        m_step = Step::Settled;
        g_bModelChosen = 1;
        OnModelChosen();
        SaveSettings(); // with what it has told
        return;
    case LeavesOpen:
        if (chosen)
            m_identity = Identity::ToldOtherwise;
        if (told && !CanBeType(frame, g_Proto.nModelType))
            g_Setup.Ref.clear(); // it was that of another machine, and no unit tells its own
        return LetChoose(told);
    }
}

// In the model dialog, which begins with what the unit tells.
void CProtoParser::LetChoose(const std::optional<UnitIdentity>& told)
{
    KillTimer(kIdentifyTimer);
    m_step = Step::Chooses;
    if (told) {
        const ModelType& model = GetModelType(told->type);
        SetModelByName(model.family, model.model);
        const UnitCounts counts = CurrentModel().Limit(told->counts.Or(ChosenModel().counts));
        g_System.UnitOfODU = counts.odu;
        g_System.UnitOfIDU = counts.idu;
        g_System.UnitOfHRU = counts.hru;
        g_bModelChosen = 1;
    }
    SendToView(kViewEndRecording, 0); // one has begun since, and nothing can be chosen while it runs
    m_pWindows->ChooseModel();
    if (m_identity == Identity::ToldOtherwise)
        m_identity = Identity::Told;
    if (m_step == Step::AsksAboutChoice) // another family is being asked
        return;
    m_step = Step::Settled;
    if (g_bModelChosen)
        OnModelChosen();
    else if (!m_bHadModel) // later it stays, and he may choose when he knows the model
        m_pWindows->CloseProgram();
}

void CProtoParser::OnModelChosen()
{
    m_bHadModel = true;
    m_nConfirmed = NowMs();
    m_machine.Confirm(ChosenModel());
    constexpr int kNoValueYet = 255;
    for (IDU_STATUS& unit : g_IduStatus)
        unit.nMode = kNoValueYet;
    SendToView(kViewArmUpdate, 1);
    SendToView(kViewNewModel, 0);
    SendToView(kViewArmRecording, 1);
    g_bAlarmPopup = 1;
    g_bCheckPointView = 0;
    if (CreateModelObjects() == kNoObjects)
        MessageBoxF("RequestHeadPosting : Parser Create Fail");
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

// ---- Another machine at the port

bool CProtoParser::DoubtsMachine() const
{
    return m_machine.Doubts() && UnitsTell();
}

// True: what has come is for the controller, the identity frame too.
bool CProtoParser::SettleDoubts()
{
    const IdentitySearch found = HuntIdentity();
    if (!found.frame.empty() || found.otherFrames)
        m_nConfirmed.reset();
    if (found.frame.empty()) {
        if (found.otherFrames && m_machine.HearData(NowMs())) {
            m_nTries = kIdentifyTries;
            m_nPatience = NowMs() + kLongestBurst;
            SetTimer(kIdentifyTimer, kIdentifyPeriod);
        }
        return false;
    }
    const MachineWatch::Verdict verdict = m_machine.Judge(found.frame, NowMs(), g_bRecording);
    if (verdict == MachineWatch::Verdict::Same) {
        TrustMachine();
        g_IdentifyCount = 0; // it may be another variant
        return true;
    }
    m_CommPort.Ring().Drop(int(found.frame.size()));
    Pursue(verdict, found.frame);
    return false;
}

// It may have told before it knew what it is, and count its units for half an hour. Its page has the versions too, also
// where no unit names itself.
bool CProtoParser::IsToAskWho()
{
    const bool hasPage = UnitsTell() || (!g_Setup.bIduLink && CurrentModel().protocol.framing == Framing::Crc16Low);
    // One that is forced gets its frames at their pace.
    const bool isForced = g_OduControlPending && (m_machine.IsNamed() || !UnitsTell());
    if (!hasPage || NowMs() < m_nAskWho || isForced)
        return false;
    m_nAskWho = NowMs() + 4 * kAskWhoPeriod; // one that does not answer costs a second each time
    return true;
}

// What the controller has been told while nobody doubted the machine.
void CProtoParser::JudgeTold()
{
    const std::vector<std::uint8_t> frame = std::exchange(m_told, {});
    if (frame.empty())
        return;
    const bool named = m_machine.IsNamed();
    const MachineWatch::Verdict verdict = m_machine.Judge(frame, NowMs(), g_bRecording);
    if (verdict != MachineWatch::Verdict::Same)
        return Pursue(verdict, frame);
    if (!named && m_machine.IsNamed())
        g_IdentifyCount = 0; // it may be another variant
    const auto told = ReadIdentityFrame(frame, Reporting());
    if (!told)
        return;
    m_identity = Identity::Told;
    const UnitCounts shown = ChosenModel().counts;
    if (m_machine.AreNews(told->counts, shown, NowMs()))
        TellNote(GetText(told->counts.Exceeds(shown) ? "TXT_OTHER_COUNTS" : "TXT_FEWER_COUNTS"), NoteOf::Machine);
}

// Where no unit tells numbers, those of the last site may stand there.
void CProtoParser::JudgeReporting()
{
    const UnitCounts shown = ChosenModel().counts;
    const UnitCounts all = CurrentModel().Limit(shown.AtLeast(Reporting()));
    if (m_machine.AreNews(all, shown, NowMs()))
        TellNote(Format("%s ODU %d, IDU %d", GetText("TXT_HIDDEN_UNITS").c_str(), all.odu, all.idu) +
                     (all.hru ? Format(", HRU %d", all.hru) : ""),
                 NoteOf::Machine);
}

void CProtoParser::Pursue(MachineWatch::Verdict verdict, std::span<const std::uint8_t> identityFrame)
{
    using enum MachineWatch::Verdict;
    if (verdict == Another)
        OnOtherMachine(identityFrame);
    else if (verdict == AskAgain && m_machine.Doubts())
        AskWho();
    else if (verdict == AskAgain)
        m_nAskWho = 0;
}

void CProtoParser::TrustMachine()
{
    m_machine.Trust();
    m_nAskWho = NowMs() + kAskWhoPeriod;
    KillTimer(kIdentifyTimer);
}

void CProtoParser::OnOtherMachine(std::span<const std::uint8_t> identityFrame)
{
    NoteBreak();
    SendToView(kViewEndRecording, 0);
    ForgetMachine();
    ForgetForced();
    g_bModelChosen = 0;
    m_asked = QuestionOfSettings();
    m_identity = Identity::Silent;
    m_reporting = {};
    if (ReadIdentityFrame(identityFrame)) {
        m_step = Step::AsksAboutChoice; // it may be what he has chosen against the word of the last one
        return OnIdentity(identityFrame);
    }
    m_machine.Hear(identityFrame, {});
    SetModelByName("", ""); // the last one would only be taken for this one
    SendToView(kViewTitle, 0);
    LetChoose({});
}

void CProtoParser::ForgetMachine()
{
    OnLinkDown(); // what waits ends, and what stays forced is named
    KillTimer(kWatchTimer);
    KillTimer(kIdentifyTimer);
    DropModelObjects();
    m_machine = {};
    g_Setup.nTold = 0;
    ForgetUnits();
    ForgetSetTemperatures();
    SendToView(kViewRebuild, 0);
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
    constexpr int kIdentityPage = 100, kVersionsPage = 11;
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
        m_pController->RequestPage(kVersionsPage);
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
        MessageBoxF("%s\n%s", GetText("TXT_IDU_CTR_HELD").c_str(), NameIdus(late).c_str());
    }
    if (controller && !controller->IduCommandsWait()) // of a long order all in one box
        if (const IduUnits leftOut = controller->TakeLeftOutIdus(); leftOut.any())
            MessageBoxF("%s\n%s", GetText("TXT_IDU_CTR_LEFT_OUT").c_str(), NameIdus(leftOut).c_str());
    if (g_LinkDown || g_bPlayback)
        return OnLinkDown(); // also ends what has been raised since
    if (!UnitsTell() || m_identity != Identity::Told)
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
