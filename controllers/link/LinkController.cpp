#include "controllers/link/LinkController.h"

#include "platform/core/Clock.h"
#include "proto/Decoder.h"
#include "proto/LinkState.h"

#include <algorithm>
#include <utility>

namespace
{
// These leave no room for a request or a command.
bool LinkTaken()
{
    return g_BlackBoxMode || g_ItrMode || g_IduOpTimeRead || g_ItrInfoRead;
}
} // namespace

LinkController::LinkController(const CommandRules& commands, const LineRules& line, FileTables files)
    : m_commands(commands, *this, m_iduOrder), m_line(m_link, line, m_iduOrder), m_files(files),
      m_blackBox(
          g_BlackBoxMode, [this] { AskStep(&LinkController::AskBlackBox); }, [this] { OnBlackBoxSilent(); }),
      m_report(
          g_ItrMode, [this] { AskStep(&LinkController::AskReport); }, [this] { EndReport(kUnitSilent); })
{
}

// ---- Requests and commands: one frame a call

void LinkController::RequestPage(int page)
{
    if (!LinkTaken() && !SendCommand() && (page != DataPage() || !AskWho()))
        AskData(page);
}

bool LinkController::AskWho()
{
    if (AnyTransfer() || !m_link.Hub().IsToAskWho())
        return false;
    HoldData(); // it may not answer
    m_dataAsked = NowMs();
    m_whoAwaited = true;
    AskPage(IdentityPage());
    return true;
}

void LinkController::AskData(int page)
{
    m_dataHeld = m_whoAwaited = false;
    m_dataAsked = NowMs();
    AskPage(page);
    ++g_UnansweredCount;
}

void LinkController::RequestControl()
{
    if (LinkTaken())
        return;
    m_turnDue = MustWait();
    if (m_turnDue)
        return;
    constexpr int kSkipsNoTurn = 1500; // ms
    if (m_commands.Forces() && !m_link.UnitMaySend() && NowMs() - m_commandSent < kSkipsNoTurn && AskWho())
        return;
    if (ForcingHidesData())
        AskData(DataPage());
    else if (!SendCommand(m_link.WasAnswered(), m_link.UnitMaySend()) && m_dataHeld)
        RequestPage(DataPage());
}

// A command that goes out a counted number of times waits until the unit listens, or a burst would swallow all of them.
// A read that has begun in a burst asks again a second after its end. That goes first, and if the unit does not answer
// it, no command waits any longer.
// Frames that force are repeated for as long as they hold. They let only the data through that were asked for in
// between: a unit that a new frame interrupts would never send its last pages.
bool LinkController::MustWait() const
{
    constexpr int kTimeToRead = 2500, kLeast = 900, kMost = 2600; // ms; the last two from one frame to the next
    if (m_commands.CountedWaits())
        return m_link.UnitMaySend() || (g_ProductInfoRead && m_link.SinceGoodFrame() < kTimeToRead);
    const std::int64_t sinceLast = NowMs() - m_commandSent;
    return m_commands.Forces() && (sinceLast < kLeast || (!m_dataHeld && m_link.UnitMaySend() && sinceLast < kMost));
}

// A unit may answer a frame that forces with all its data, with a single page, or not at all. Where no whole round
// comes, it is asked for one. In the pause after it the unit hears the frames again.
bool LinkController::ForcingHidesData() const
{
    constexpr int kNextPage = 450, kPause = 2000, kPeriod = 3500, kLongestRound = 10'000; // ms
    if (!m_commands.Forces() || m_commands.CountedWaits() || AnyTransfer())
        return false;
    const std::int64_t sinceRound = m_link.SinceCycle(), sinceAsked = NowMs() - m_dataAsked.value_or(0);
    if (m_link.SinceGoodFrame() < kNextPage) // a round is on its way
        return std::min(sinceRound, sinceAsked) > kLongestRound;
    return sinceRound > kPause && sinceAsked > kPeriod;
}

bool LinkController::SendCommand(bool dataFollow, bool amidData)
{
    if (m_link.AnswersAnew())
        m_commands.OnHeard();
    std::optional<Frame> frame = m_commands.Next(dataFollow, amidData);
    if (!frame)
        return false;
    HoldData();
    m_commandSent = NowMs();
    if (frame->empty())
        return true;
    const bool sent = WriteCommand(std::move(*frame));
    if (sent)
        m_commands.OnSent();
    m_link.Hub().OnCommandWritten(sent);
    return true;
}

bool LinkController::ServesIdus() const
{
    return g_Setup.bIduLink || m_commands.ServesIdus();
}

bool LinkController::HoldsBack(const SendArea& area) const
{
    return LinkTaken() || m_commands.GoesBefore(area);
}

void LinkController::Restart()
{
    constexpr int kTimeToBegin = 200; // ms, with the answer
    if (m_dataAsked && NowMs() - *m_dataAsked < kTimeToBegin)
        return; // an order has just ended
    m_dataHeld = false;
    m_turnDue &= m_commands.CountedWaits(); // what forces would break off the answer
    AskAfterSilence();
}

void LinkController::HoldDataForCommands()
{
    HoldData();
    m_link.OnAnswerEnded();
}

void LinkController::OnTick()
{
    m_iduOrder.YieldToRooms();
    m_commands.FollowNeighbours();
    g_IduCommandRequest = !g_Setup.bIduLink && IduCommandsWait();
    m_blackBox.OnTick(m_link);
    if (!ReportWaits())
        m_report.OnTick(m_link);
    if (m_commands.Waits()) {
        if (m_turnDue && !MustWait())
            RequestControl();
    } else if (m_dataHeld && !m_link.UnitMaySend() && !AnyTransfer()) {
        RequestPage(DataPage());
    }
}

// The rest of a frame that was cut would hold up the reply, or where there is no check make a false one with it.
void LinkController::AskStep(void (LinkController::*ask)())
{
    m_link.Ring().Clear();
    m_dataAsked.reset();
    (this->*ask)();
}

// ---- Black box

bool LinkController::StartBlackBox()
{
    if (!m_files.blackBox)
        return false;
    m_blackBoxFile.emplace(*m_files.blackBox, m_link.Pages().Refrigerant(), g_BlackBoxPath);
    m_silentParts.clear();
    m_blackBox.AskNext();
    return true;
}

void LinkController::OnBlackBoxPart(FrameBytes part, RecordForm form)
{
    m_recordForm = form;
    m_blackBoxFile->AddPart(part);
    while (++g_BlackBoxSubPage < form.parts && m_silentParts.contains(g_BlackBoxSubPage))
        m_blackBoxFile->AddPart({});
    if (g_BlackBoxSubPage < form.parts) {
        m_blackBox.AskNext();
        return;
    }
    g_BlackBoxSubPage = 0;
    const int record = g_BlackBoxRecord++;
    if (!m_blackBoxFile->SaveBlackBox(record))
        EndBlackBox(kFileNotWritten);
    else if (record == form.lastRecord)
        EndBlackBox(kNoFailure);
    else
        m_blackBox.AskNext();
}

// A slave or a module may have no power. The records of the others are wanted all the more.
void LinkController::OnBlackBoxSilent()
{
    if (!IsPartOfSlave()) {
        EndBlackBox(kUnitSilent);
        return;
    }
    m_silentParts.insert(g_BlackBoxSubPage);
    OnBlackBoxPart({}, m_recordForm);
}

void LinkController::OnBlackBoxExhausted(int number)
{
    EndBlackBox(m_blackBoxFile->SaveRest(number) ? kNoFailure : kFileNotWritten);
}

void LinkController::EndBlackBox(TransferFailure failure)
{
    g_TransferFailed = failure == kNoFailure && !m_silentParts.empty() ? kSlaveSilent : failure;
    g_BlackBoxMode = g_BlackBoxRecord = 0;
    m_link.Ring().Clear();
    RequestPage(DataPage());
}

// ---- Test-run report

bool LinkController::StartItrReport()
{
    if (!m_files.report)
        return false;
    m_report.AskNext();
    return true;
}

void LinkController::OnReportPage(FrameBytes page, bool last)
{
    BuildITRValues(*m_files.report, page, m_link.Pages().Refrigerant());
    if (last)
        EndReport(m_files.report->WriteHtml() ? kNoFailure : kFileNotWritten);
    else
        m_report.AskNext();
}

void LinkController::EndReport(TransferFailure failure)
{
    g_TransferFailed = failure;
    g_ItrMode = 0;
    RequestPage(DataPage());
}
