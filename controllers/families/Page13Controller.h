#pragma once

#include "controllers/families/Page13Cycle.h"
#include "controllers/link/FrameReader.h"
#include "controllers/link/LinkController.h"
#include "controllers/link/PageGate.h"
#include "proto/Told.h"

// How a class learns whether its indoor units come one or two a page.
enum class IdusAPage {
    AsMarked,     // one, when page 100 has bit 7 in its byte 13; with four pages a unit in byte 15
    PairsDropped, // the same, but its decoder cannot read two
    AlwaysOne,
};

// What sets one class of the 13-byte link apart.
struct Page13Class {
    Page13Pages pages;
    IdusAPage idus = IdusAPage::AsMarked;
    int pollKey = 0x06;
    bool numbersRecords = false; // black box: 17 records of ten parts, by number; else 19 of eight, one after the other
    CommandRules commands;
    LineRules line;
    FileTables files = {};
};

// The conversation with the units of the 13-byte link at 2400 baud; FrameCodes.h has its frames.
//   page 100, seven times -> the pages of Page13Cycle, over and over
// One request brings one page, and each page the next request. A command goes out in the place of a poll and brings
// the page as well. The hub never sets this going: the controller asks by itself when nothing comes.
class Page13Controller : public LinkController
{
public:
    explicit Page13Controller(const Page13Class& of);

    void OnCommunication_() override;
    void OnTick() override;
    bool HasValues() const override;

    bool StartBlackBox() override;
    bool StartItrReport() override;

private:
    bool Write(const Frame& frame);
    void AskPage(int page) override;
    int DataPage() const override;
    void AskAfterSilence() override;
    void AskNext();
    void AskBlackBox() override;
    void AskReport() override;
    bool WriteCommand(Frame frame) override;

    int Patience() const; // ms for an answer
    void LearnPace(int answered);
    bool IsAskedFor(FrameBytes reply) const;
    void Take(FrameBytes reply);
    bool IsLateAnswer(FrameBytes reply);
    bool StartsUp() const;
    void TakeStartUp(FrameBytes reply);
    void LearnLayout(FrameBytes firstPage);
    void TakePage(FrameBytes reply);
    void OnOtherPage(FrameBytes reply);
    PageId SensorPageOf(int page) const; // of the outdoor unit to which the page belongs
    void Decode(FrameBytes reply);
    void Advance();
    Page13Cycle FirstPage() const;
    void AskForLife();
    bool IsSignOfLife(FrameBytes reply) const;
    void OnPageMissed();
    void ForgetMisses();
    bool PassesOver() const;
    void RestartCycle();
    bool IsExpectedPart(FrameBytes reply) const;
    void TakeBlackBox(FrameBytes reply);

    struct MissedPage {
        Page13Cycle page;
        int rounds = 0;         // in which it did not come, in a row
        std::int64_t tried = 0; // when, the last time

        bool IsSilent() const;
    };

    const Page13Class& m_class;
    FrameReader m_replies;
    PageGate m_gate;
    Page13Cycle m_cycle;
    std::optional<Page13Cycle> m_before; // the page before, when its answer may come once more
    int m_nStartupFrames = 0;
    Told<bool> m_marked;         // page 100 says: one indoor unit a page
    bool m_bAsksForLife = false; // for page 100, because the page of the cycle does not come
    int m_nRequests = 0;         // for the page that is expected
    std::vector<MissedPage> m_missed;
    int m_nBadFrames = 0; // since the last reply that was asked for
    int m_nSilence = 0;   // ms since the last request
    int m_nSlowest = 0;   // ms to the slowest of the last replies
    int m_nItrPage = 0;   // report page expected next
};
