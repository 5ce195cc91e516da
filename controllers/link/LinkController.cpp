#include "controllers/link/LinkController.h"

#include "proto/Decoder.h"
#include "proto/LinkState.h"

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
    : m_commands(commands, *this), m_line(m_link, line), m_files(files),
      m_blackBox(
          g_BlackBoxMode, [this] { AskStep(&LinkController::AskBlackBox); }, [this] { EndBlackBox(kUnitSilent); }),
      m_report(
          g_ItrMode, [this] { AskStep(&LinkController::AskReport); }, [this] { EndReport(kUnitSilent); })
{
}

// ---- Requests and commands: one frame a call

void LinkController::RequestPage(int page)
{
    if (LinkTaken() || SendCommand())
        return;
    m_dataHeld.reset();
    AskPage(page);
    ++g_UnansweredCount;
}

// A unit need not listen while it sends the data that it was asked for, and a long burst would swallow both copies of a
// command. Its last page holds the data. Frames that force do not wait: they are repeated for as long as they hold.
void LinkController::RequestControl()
{
    constexpr int kWithinBurst = 1000; // ms from one page to the next, at most
    const bool waits = !m_dataHeld && !g_OduControlPending && m_link.SinceGoodFrame() < kWithinBurst;
    if (!LinkTaken() && !waits && !SendCommand() && m_dataHeld)
        RequestPage(DataPage());
}

bool LinkController::SendCommand()
{
    std::optional<Frame> frame = m_commands.Next();
    if (!frame)
        return false;
    HoldData();
    if (frame->empty())
        return true;
    const bool sent = WriteCommand(std::move(*frame));
    if (sent)
        m_commands.OnSent();
    m_link.Hub().OnCommandWritten(sent);
    return true;
}

void LinkController::DropIduCommands()
{
    m_line.DropCommands();
    g_IduCommandRequest = 0;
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
    m_dataHeld.reset();
    AskAfterSilence();
}

void LinkController::HoldData()
{
    m_dataHeld = 0;
}

void LinkController::OnTick()
{
    constexpr int kTimeToAnswer = 1000; // ms, for what was sent last
    m_blackBox.OnTick(m_link);
    if (!ReportWaits())
        m_report.OnTick(m_link);
    if (!m_dataHeld)
        return;
    if (*m_dataHeld <= kTimeToAnswer)
        *m_dataHeld += kTick;
    else if (!m_commands.Waits() && !AnyTransfer())
        RequestPage(DataPage());
}

// The rest of a frame that was cut would hold up the reply, or where there is no check make a false one with it.
void LinkController::AskStep(void (LinkController::*ask)())
{
    m_link.Ring().Clear();
    (this->*ask)();
}

// ---- Black box

bool LinkController::StartBlackBox()
{
    if (!m_files.blackBox)
        return false;
    m_blackBoxFile.emplace(*m_files.blackBox, m_link.Pages().Refrigerant(), g_BlackBoxPath);
    m_blackBox.AskNext();
    return true;
}

void LinkController::OnBlackBoxPart(FrameBytes part)
{
    m_blackBoxFile->AddPart(part);
    m_blackBox.AskNext();
}

void LinkController::OnBlackBoxRecord(FrameBytes record, int number, bool last)
{
    m_blackBoxFile->AddPart(record);
    if (!m_blackBoxFile->SaveBlackBox(number))
        EndBlackBox(kFileNotWritten);
    else if (last)
        EndBlackBox(kNoFailure);
    else
        m_blackBox.AskNext();
}

void LinkController::OnBlackBoxExhausted(int number)
{
    EndBlackBox(m_blackBoxFile->SaveRest(number) ? kNoFailure : kFileNotWritten);
}

void LinkController::EndBlackBox(TransferFailure failure)
{
    g_TransferFailed = failure;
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
