#pragma once

#include "controllers/families/BurstController.h"
#include "controllers/families/Requests.h"
#include "controllers/link/CodeSet.h"
#include "controllers/link/PageGate.h"

// When a class asks for the sub-model, until it has come twice.
enum class AsksSubModel { Never, BetweenCycles, BeforeData };

// Which frames make one record of the black box.
enum class Crc16Record {
    One,
    EachUnit,      // of one or two
    HalvesOfMaster // and then one for each further unit
};

// The pages besides the main pages that fill the tables of the outdoor units.
struct UnitPages {
    int drivesOfUnit = 4;      // so far the index of their drive pages lies apart
    CodeSet drives = {{0, 3}}; // those of them that come
    bool emergency = true, faultDetection = true;
};

// What sets one class of the CRC-16 link apart.
struct Crc16Class {
    crc16::CheckOrder order = crc16::CheckOrder::HighFirst;
    int versionReplies = 3; // so often the versions are asked for again
    AsksSubModel subModel = AsksSubModel::Never;
    int firstData = 5;      // cycles until the first complete data set
    int mostWaiting = 120;  // bytes of a page that has not come whole
    bool readsInfo = false; // product information, operating times
    CodeSet fromFirstIndex; // replies that are decoded, with their index counted from 0
    CodeSet asTheyCome;     // and with their index as it is
    UnitPages pages;
    CommandRules commands;
    LineRules line;
    FileTables files;
    Crc16Record recordParts = Crc16Record::One;
};

// The conversation with the units of the CRC-16 link at 9600 baud; FrameCodes.h has its frames.
//   versions, several times -> sub-model -> product information, once a run -> all data
// The end of each burst of data asks for the next one.
class Crc16Controller : public BurstController
{
public:
    explicit Crc16Controller(const Crc16Class& of, int mostInfoRequests = TransferSteps::kUsualRequests);

    void OnCommunication_() override;
    void OnTick() override;
    bool HasValues() const override;

    bool SendSetPoint(float value) override;
    bool StartItrReport() override;
    bool StartProductInfo() override;
    bool StartOduInfo() override;
    bool StartIduOpTime() override;

protected:
    void FollowUp(int code, bool huntFailed) override;
    virtual void AskInfo();
    virtual void TakeInfo(FrameBytes frame);
    void EndInfo(bool complete);
    void Decode(FrameBytes frame) override;

    const Crc16Class& m_class;
    TransferSteps m_info;

private:
    void Ask(int code, int index, int key);
    void AskService(int code, int index);
    void AskPage(int page) override;
    int DataPage() const override { return crc16::kAllData; }
    int IdentityPage() const override { return crc16::kVersions; }
    void AskAfterSilence() override;
    void AskBlackBox() override;
    bool IsPartOfSlave() const override;
    void AskReport() override;
    bool WriteCommand(Frame frame) override;

    bool TakeRead(FrameBytes frame) override;
    bool NothingFollows(int code) const override;
    PageId MainPageOf(PageId page) const;
    std::vector<PageId> ExpectedPages() const;

    std::vector<int> Parts() const; // byte 4 of the frames of a record
    void TakeBlackBox();
    void TakeReport();
    void AskVersions();
    void TakeVersions(FrameBytes frame);
    void TakeOpTime(FrameBytes frame);
    void PassOverIdu();
    void EndOpTime();

    FrameReader m_pages, m_records, m_reportPages;
    PageGate m_gate;
    TransferSteps m_opTime;
    bool m_versionsAsked = false; // in the last silence
    int m_nItrPage = 1;           // report page expected next
    int m_nInfoRequests = 0;      // of the present read
    int m_nInfoRetries = 0;       // reads whose texts were spoilt
};
