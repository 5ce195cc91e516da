#include "proto/ProtoParser.h"

#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/Alarms.h"
#include "proto/Checks.h"
#include "proto/ForcedState.h"
#include "proto/FrameCodes.h"
#include "proto/HubWindows.h"
#include "proto/IduOrders.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/SettingsFile.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"

#include <algorithm>
#include <utility>

// How the hub finds out what is connected, and whether it still is.

namespace
{
constexpr int kIdentifyPeriod = 300;  // ms
constexpr int kLongestBurst = 15'000; // ms; that a question waits for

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

CProtoParser::IdentityQuestion CProtoParser::QuestionOfSettings() const
{
    if (!m_factories.identifyRequest || (g_Setup.bIduLink && CurrentModel().protocol.iduLine != IduLine::AsUnit))
        return {};
    return {m_factories.identifyRequest(g_Proto.nModelType), g_Setup.Port, g_Setup.nBaudRate};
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
    if (CurrentModel().protocol.kind != m_liveKind)
        NoteBreak(); // what was told was read in another way
    SendToView(kViewArmUpdate, 1);
    SendToView(kViewNewModel, 0);
    SendToView(kViewArmRecording, 1);
    g_bAlarmPopup = 1;
    g_bCheckPointView = 0;
    if (CreateModelObjects() == kNoObjects)
        MessageBoxF("RequestHeadPosting : Parser Create Fail");
}

// ---- The engineer chooses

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

void CProtoParser::NoteTold(FrameBytes frame)
{
    const bool names = UnitsTell() && ReadProduct(frame.Bytes()) >= 0;
    if (names)
        m_told.assign(frame.Bytes().begin(), frame.Bytes().end());
    // A gas heat pump III never names itself, but its versions tell its variant.
    if (names || (CurrentModel().protocol.framing == Framing::Crc16Low && frame[2] == crc16::kVersions))
        m_nAskWho = NowMs() + kAskWhoPeriod;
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
    if (UnitsTell() && m_identity == Identity::Told)
        return;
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
