#pragma once

#include "controllers/families/BurstController.h"
#include "controllers/families/Requests.h"
#include "controllers/link/CodeSet.h"
#include "controllers/link/PageGate.h"

// How many frames make a record of the black box.
enum class RecordParts { One, Four, OnePerUnit, AsTheFrameSays };

// What a class can be asked beside its data.
enum class UnitReads {
    None,
    Info,        // operating times of all units, serial number of the outdoor unit
    InfoAndIdus, // after each of these reads the serial numbers of the indoor units too
};

// What sets one class of the 14-byte link apart.
struct Page14Class {
    CodeSet pages = {{page14::kSystem, page14::kEndOfCycle}}; // replies that are decoded
    UnitReads reads = UnitReads::None;
    int mostWaiting = 120;    // bytes of a page that has not come whole
    int longest = 255;        // of a page
    bool mindsRubbish = true; // many bytes without a head are a fault, and the unit is asked anew what it is
    RecordParts parts = RecordParts::One;
    bool rewindsBlackBox = false; // the first record is asked for once more after the last
    bool checksReport = false;    // of the other units it is not known how their report pages end
    int controlSlots = 5;
    CommandRules commands;
    LineRules line;
    FileTables files = {};
};

// The conversation with the units of the 14-byte link at 2400 baud; FrameCodes.h has its frames.
//   system page, four times -> serial number, twice where a class reads it -> all data
// The end of each burst of data asks for the next one.
class Page14Controller : public BurstController
{
public:
    explicit Page14Controller(const Page14Class& of);

    void OnCommunication_() override;
    void OnTick() override;
    bool HasValues() const override;

    bool StartItrReport() override;
    bool StartProductInfo() override;
    bool StartOduInfo() override;
    bool StartIduOpTime() override;

protected:
    void Ask(int command, int argument = 0);
    virtual void TakeReport();
    bool Reads() const { return m_info.Runs() || m_opTime.Runs() || m_iduSerials.Runs(); }

private:
    void AskService(int command, int argument = 0);
    void AskPage(int page) override;
    int DataPage() const override { return page14::kFirstUnit; }
    int IdentityPage() const override { return page14::kSystem; }
    void AskAfterSilence() override;
    void AskBlackBox() override;
    bool IsPartOfSlave() const override;
    void AskReport() override;

    bool NothingFollows(int code) const override;
    void Decode(FrameBytes frame) override;
    std::vector<PageId> ExpectedPages() const;
    void FollowUp(int code, bool huntFailed) override;

    void TakeBlackBox();
    int PartsOf(FrameBytes part) const;

    bool TakeRead(FrameBytes frame) override;
    void StepOn(TransferSteps& steps, FrameBytes frame, const int& unit, void (Page14Controller::*end)());
    void PassOverIdu(TransferSteps& steps, int code, const int& unit, void (Page14Controller::*end)());
    void EndInfo(bool came);
    void EndOpTime();
    bool StartIduSerials();
    void EndIduSerials();

    const Page14Class& m_class;
    FrameReader m_pages, m_reportPages;
    PageGate m_gate;
    TransferSteps m_info, m_opTime, m_iduSerials;
    int m_nItrPage = 0; // report page expected next; 0 in a class that counts them itself
};
