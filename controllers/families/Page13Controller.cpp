#include "controllers/families/Page13Controller.h"

#include "controllers/families/Page13Frames.h"
#include "platform/core/Clock.h"
#include "proto/Decoder.h"
#include "proto/LinkState.h"

#include <algorithm>
#include <ranges>
#include <utility>

using namespace page13;
using Found = FrameReader::Found;

namespace
{
constexpr int kStartupFrames = 7;
constexpr int kMostBadFrames = 2; // before a reply that is believed
constexpr int kFirstData = 3;     // counts until the first complete data set
constexpr int kControlSlots = 6;
constexpr int kSensorPage = 1; // of each outdoor unit

// A reply has no head to tell it by: it is 17 bytes whose sum holds.
FrameRules Replies()
{
    return {kReplyLength, [](const CRxBuffer&) { return kReplyLength; }, CheckSumXor55};
}

bool EndsBlackBox(FrameBytes reply)
{
    return reply[1] == kBlackBox;
}
} // namespace

Page13Controller::Page13Controller(const Page13Class& of)
    : LinkController(of.commands, of.line, of.files), m_class(of), m_replies(Replies()),
      m_gate([this] { return OduPages(m_class.pages.ofUnit); },
             [this](int unit) { return OduPage(unit * m_class.pages.ofUnit + kSensorPage); },
             [this](PageId page) { return SensorPageOf(page.index); }),
      m_cycle(of.pages)
{
    m_OduCtrl.slots.resize(kControlSlots);
}

// ---- Sending

// What has come before a request is not its reply, and with so weak a check it could make a false one with it.
bool Page13Controller::Write(const Frame& frame)
{
    m_link.Ring().Clear();
    m_nSilence = 0;
    return m_link.Write(frame);
}

int Page13Controller::DataPage() const
{
    return m_cycle.Page();
}

void Page13Controller::AskPage(int page)
{
    ++m_nRequests;
    Write(BuildPoll(page, m_class.pollKey));
}

bool Page13Controller::WriteCommand(Frame frame)
{
    ++m_nRequests;
    return Write(ForPage(std::move(frame), DataPage()));
}

void Page13Controller::AskAfterSilence()
{
    if (!g_Setup.bIduLink)
        AskNext();
}

// No command goes out into a silence: a short one would swallow both its copies.
void Page13Controller::AskNext()
{
    if (m_bAsksForLife)
        AskPage(kFirstPage);
    else
        RequestPage(DataPage());
}

// A page takes 150 ms. How much unit and adapter add, the last replies tell. A unit that has become slower may never
// end an answer, because each request breaks off the one before: so of those that ask for a sign of life one in eight
// waits longer, and each time a little more.
int Page13Controller::Patience() const
{
    constexpr int kLongest = 4000, kLeast = 600; // ms
    constexpr int kFirstLonger = 3, kEvery = 8;
    if (StartsUp())
        return m_nRequests == 0 ? 0 : kLongest; // the first one does not wait
    const bool longer = m_bAsksForLife && m_nRequests % kEvery == kFirstLonger;
    const int steps = longer ? std::min(2 + m_nRequests / kEvery, kLongest / kLeast) : 1;
    return std::clamp(2 * m_nSlowest, steps * kLeast, kLongest);
}

// It forgets a slow answer within some rounds.
void Page13Controller::LearnPace(int answered)
{
    m_nSlowest = std::max(answered, m_nSlowest - m_nSlowest / 64);
}

// Only a request sets the time back: noise must not keep it from asking.
void Page13Controller::OnTick()
{
    m_nSilence += kTick;
    LinkController::OnTick();
    if (m_nSilence < Patience())
        return;
    m_nSilence = 0;
    AskForLife();
    AskAfterSilence();
}

// ---- Receiving

// The sum has eight bits, so noise passes it once a second. Only what was asked for counts, and in a minute or two
// noise makes that too. So behind much rubbish it is asked for once more: a unit answers at once, chance does not.
void Page13Controller::OnCommunication_()
{
    bool asks = false;
    for (Found found; (found = m_replies.Next(m_link.Ring())) != Found::Nothing;) {
        const bool transfer = g_BlackBoxMode || g_ItrMode;
        if (found != Found::Good) {
            ++m_nBadFrames;
            if (!transfer)
                m_link.OnFault(kBadLineFrame);
            continue;
        }
        const FrameBytes reply = m_replies.Taken();
        if (!transfer && IsLateAnswer(reply)) {
            m_nSilence = 0; // only now the unit begins with what was asked for since
            continue;
        }
        asks |= !transfer;
        if (!IsAskedFor(reply)) {
            if (!transfer)
                OnOtherPage(reply);
        } else if (std::exchange(m_nBadFrames, 0) <= kMostBadFrames) {
            Take(reply);
        }
    }
    if (asks)
        AskNext();
}

bool Page13Controller::IsAskedFor(FrameBytes reply) const
{
    if (g_BlackBoxMode)
        return reply[0] == kBlackBox && (EndsBlackBox(reply) || IsExpectedPart(reply));
    if (g_ItrMode)
        return reply[0] == 0x80 + m_nItrPage;
    return IsSignOfLife(reply) || m_cycle.IsAnswer(reply);
}

void Page13Controller::Take(FrameBytes reply)
{
    m_link.OnGoodFrame();
    if (g_BlackBoxMode)
        TakeBlackBox(reply);
    else if (g_ItrMode)
        OnReportPage(reply, m_nItrPage++ == kLastReportPage);
    else if (StartsUp())
        TakeStartUp(reply);
    else if (IsSignOfLife(reply))
        OnPageMissed();
    else
        TakePage(reply);
}

// A page that was asked for twice may come twice. To ask again for the next one would double every request from then
// on. Page 100 could then pass for indoor unit 36, whose address has six bits.
bool Page13Controller::IsLateAnswer(FrameBytes reply)
{
    const std::optional<Page13Cycle> before = std::exchange(m_before, std::nullopt);
    return before && !IsSignOfLife(reply) && before->IsAnswer(reply) &&
           (m_cycle.CurrentStage() == Page13Cycle::kIdus || !m_cycle.IsAnswer(reply));
}

bool Page13Controller::StartsUp() const
{
    return m_nStartupFrames < kStartupFrames;
}

// What the unit before this one has said does not count: its pages would be read by the wrong layout.
void Page13Controller::LearnLayout(FrameBytes firstPage)
{
    const int mark = m_class.pages.ofUnit == 3 ? 13 : 15;
    if (firstPage.Any(1, 15))
        m_marked.Hear(firstPage.bit(mark, 7));
    const int one = m_marked.Is(true) || m_class.idus == IdusAPage::AlwaysOne;
    if (std::exchange(g_bOneIduPerPage, one) != one)
        m_missed.clear(); // they were asked for by the other layout
}

void Page13Controller::TakeStartUp(FrameBytes reply)
{
    LearnLayout(reply);
    ++m_nStartupFrames;
    m_nRequests = 0;
    LearnPace(m_nSilence);
    m_link.OnFault(kSuspended);
}

void Page13Controller::TakePage(FrameBytes reply)
{
    if (m_cycle == FirstPage())
        LearnLayout(reply);
    Decode(reply);
    const bool late = m_bAsksForLife && m_cycle != FirstPage(); // the answer to an earlier request
    LearnPace(late ? Patience() + m_nSilence : m_nSilence);
    if (std::exchange(m_bAsksForLife, false))
        m_before = FirstPage();
    else if (m_nRequests > 1)
        m_before = m_cycle;
    ForgetMisses();
    // The older classes count their first indoor unit as well as the end of the cycle.
    if (m_class.pages.ofUnit == 3 && m_cycle.CurrentStage() == Page13Cycle::kIdus && m_cycle.Step() == 0 && HasValues())
        m_link.CountCycle(kFirstData);
    Advance();
}

// A unit that is not there may be answered for with another page, again and again.
void Page13Controller::OnOtherPage(FrameBytes reply)
{
    constexpr int kMostRequests = 3;
    const bool toleratesStrays = !m_class.pages.hru && (g_bOneIduPerPage || m_class.pages.ofUnit == 4);
    if (!toleratesStrays || !m_cycle.IsStray(reply))
        m_link.OnFault(kBadReply);
    if (m_nRequests >= kMostRequests)
        AskForLife();
}

PageId Page13Controller::SensorPageOf(int page) const
{
    return OduPage(page - page % m_class.pages.ofUnit + kSensorPage);
}

void Page13Controller::Decode(FrameBytes reply)
{
    const Page13Cycle::Stage stage = m_cycle.CurrentStage();
    const bool dropped = stage == Page13Cycle::kIdus && !g_bOneIduPerPage && m_class.idus == IdusAPage::PairsDropped;
    if (!g_bDisplayRunning || dropped)
        return;
    const int page = m_cycle.DecoderPage();
    std::optional<PageId> needs;
    if (stage == Page13Cycle::kUnits)
        needs = SensorPageOf(page);
    m_link.Pages().DecodePage(reply, page);
    m_gate.Post(m_link.Pages(), reply, {page, page}, needs);
}

bool Page13Controller::HasValues() const
{
    return (m_gate.IsOpen() && m_gate.HasCome({kSensorPage, kSensorPage})) || LinkController::HasValues();
}

void Page13Controller::Advance()
{
    m_nRequests = 0;
    std::erase_if(m_missed, [](const MissedPage& missed) { return !missed.page.Exists(); });
    do {
        // What is held back is no part of a complete data set.
        if (m_cycle.Advance() && HasValues())
            m_link.CountCycle(kFirstData);
    } while (PassesOver());
}

// ---- Pages that do not come. Is it their unit or the link? Page 100 tells: every system has it. While that does not
// come either, no page is blamed, and the hub sees a silent link.

Page13Cycle Page13Controller::FirstPage() const
{
    return Page13Cycle(m_class.pages);
}

void Page13Controller::AskForLife()
{
    if (m_bAsksForLife || StartsUp() || AnyTransfer())
        return;
    m_bAsksForLife = true;
    m_nRequests = 0;
}

bool Page13Controller::IsSignOfLife(FrameBytes reply) const
{
    return m_bAsksForLife && reply[0] == kFirstPage && m_cycle != FirstPage();
}

// One frame may have been lost, so the page is asked for once more. Where many fall silent together, those that report
// must not wait twice as long for it.
void Page13Controller::OnPageMissed()
{
    constexpr int kMany = 4;
    LearnPace(m_nSilence);
    m_bAsksForLife = false;
    m_before = FirstPage();
    m_nRequests = 0;
    auto missed = std::ranges::find(m_missed, m_cycle, &MissedPage::page);
    if (missed == m_missed.end()) {
        const auto others = m_missed.size() - std::ranges::count_if(m_missed, &MissedPage::IsSilent);
        missed = m_missed.insert(missed, {m_cycle});
        if (others < kMany)
            return;
    }
    ++missed->rounds;
    missed->tried = NowMs();
    Advance();
}

// When an outdoor unit is back, its other pages are zeros until they have come too: they have their turns again.
void Page13Controller::ForgetMisses()
{
    const int ofUnit = m_class.pages.ofUnit;
    if (std::erase_if(m_missed, [this](const MissedPage& missed) { return missed.page == m_cycle; }) > 0 &&
        m_cycle.CurrentStage() == Page13Cycle::kUnits)
        std::erase_if(m_missed, [&](const MissedPage& missed) {
            return missed.page.CurrentStage() == Page13Cycle::kUnits &&
                   missed.page.Step() / ofUnit == m_cycle.Step() / ofUnit;
        });
}

// On a bad line every page is missed now and then. So it keeps its turn for some rounds, that of an outdoor unit for as
// long as PageGate waits for it.
bool Page13Controller::MissedPage::IsSilent() const
{
    return rounds >= (page.CurrentStage() == Page13Cycle::kUnits ? PageGate::kRoundsOfUnit : 4);
}

// Of all silent pages one is tried every few seconds, the one that has waited longest, so that the pages that come keep
// their pace. When one comes again, the next is tried at once.
bool Page13Controller::PassesOver() const
{
    constexpr int kPause = 5000; // ms
    auto silent = m_missed | std::views::filter(&MissedPage::IsSilent);
    const auto it = std::ranges::find(silent, m_cycle, &MissedPage::page);
    if (it == silent.end())
        return false;
    const auto [first, latest] = std::ranges::minmax(silent, {}, &MissedPage::tried);
    return NowMs() - latest.tried < kPause || it->tried > first.tried;
}

// ---- Black box and test-run report. The reply to the last poll may still come, and is passed over like all that was
// not asked for. Should it have drowned the request, that is repeated after a second.

void Page13Controller::RestartCycle()
{
    m_cycle.Restart();
    m_bAsksForLife = false;
    m_nRequests = 0;
}

bool Page13Controller::StartBlackBox()
{
    RestartCycle();
    return LinkController::StartBlackBox();
}

void Page13Controller::AskBlackBox()
{
    const std::uint8_t record = std::uint8_t(g_BlackBoxRecord), part = std::uint8_t(g_BlackBoxSubPage);
    Write(BuildRequest(m_class.numbersRecords ? Frame{kBlackBox, record, part} : Frame{kBlackBox, part}));
}

bool Page13Controller::IsExpectedPart(FrameBytes reply) const
{
    if (!m_class.numbersRecords)
        return reply[1] == g_BlackBoxSubPage;
    return reply.bits(1, 0, 7) == g_BlackBoxRecord && reply[2] == g_BlackBoxSubPage;
}

void Page13Controller::TakeBlackBox(FrameBytes reply)
{
    const bool numbered = m_class.numbersRecords;
    const int parts = numbered ? 10 : 8, records = numbered ? 17 : 19;
    if (EndsBlackBox(reply)) {
        OnBlackBoxExhausted(g_BlackBoxRecord);
        return;
    }
    OnBlackBoxPart(reply, {parts, records - 1});
}

bool Page13Controller::StartItrReport()
{
    RestartCycle();
    m_nItrPage = kFirstReportPage;
    return LinkController::StartItrReport();
}

void Page13Controller::AskReport()
{
    Write(BuildRequest({std::uint8_t(m_nItrPage)}));
}
