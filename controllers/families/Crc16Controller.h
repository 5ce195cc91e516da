#pragma once

#include "controllers/families/Requests.h"
#include "controllers/link/CodeSet.h"
#include "controllers/link/FrameReader.h"
#include "controllers/link/LinkController.h"
#include "controllers/link/PageGate.h"

// When a class asks for the sub-model, until it has come twice.
enum class AsksIdentity { Never, BetweenCycles, BeforeData };

// What sets one class of the CRC-16 link apart.
struct Crc16Class {
    crc16::CheckOrder order = crc16::CheckOrder::HighFirst;
    int versionReplies = 3; // so often the versions are asked for again
    AsksIdentity identity = AsksIdentity::Never;
    int firstData = 5;      // cycles until the first complete data set
    int mostWaiting = 120;  // bytes of a page that has not come whole
    bool readsInfo = false; // product information, operating times; it also takes the amount of refrigerant
    CodeSet fromFirstIndex; // replies that are decoded, with their index counted from 0
    CodeSet asTheyCome;     // and with their index as it is
    CommandRules commands;
    LineRules line;
    FileTables files;
};

// The conversation with the units of the CRC-16 link at 9600 baud; Requests.h has its frames and codes.
//   versions, several times -> sub-model -> product information, once a run -> all data
// The end of each burst of data asks for the next one.
class Crc16Controller : public LinkController
{
public:
    explicit Crc16Controller(const Crc16Class& of);

    void OnCommunication_() override;
    void OnTick() override;
    bool HasValues() const override;

    bool SendSetPoint(float value) override;
    bool StartItrReport() override;
    bool StartProductInfo() override;
    bool StartOduInfo() override;
    bool StartIduOpTime() override;

private:
    void Ask(int code, int index, int key);
    void AskService(int code, int index);
    void AskPage(int page) override;
    int DataPage() const override { return crc16::kAllData; }
    void AskAfterSilence() override;
    void AskBlackBox() override;
    void AskReport() override;
    bool WriteCommand(Frame frame) override;

    void TakePages();
    void Decode(FrameBytes frame);
    std::vector<PageId> ExpectedPages() const;
    void FollowUp(int code, bool huntFailed);

    void TakeBlackBox();
    void TakeReport();
    void TakeOpTime(FrameBytes frame);
    void EndOpTime();
    void TakeInfo(FrameBytes frame);
    void EndInfo(bool complete);

    const Crc16Class& m_class;
    FrameReader m_pages, m_records, m_reportPages;
    PageGate m_gate;
    TransferSteps m_info, m_opTime;
    int m_nItrPage = 1;      // report page expected next
    int m_nInfoRequests = 0; // of the present read
    int m_nInfoRetries = 0;  // reads whose texts were spoilt
};
