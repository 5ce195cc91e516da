#pragma once

#include "controllers/IduLineTalk.h"
#include "controllers/SendTwice.h"
#include "proto/CommPort.h"
#include "proto/CommandState.h"
#include "proto/Controller.h"

#include <initializer_list>
#include <optional>

// What the classes of the CRC-16 link know of themselves.
struct Crc16Class {
    int versionReplies = 3;            // so often the version is asked for again
    bool waitsForIdentity = false;     // asks for the identification until it has come twice
    bool asksIdentityAfterAll = false; // also after any other reply
    bool readsInfo = false;            // product information, operating times, information about the outdoor unit
    bool hruUnits = false;             // heat-recovery pages, and frames of these units
    bool defrost = false;              // defrost and oil return
    bool code38 = false;               // fault detection: initial values
    bool codes36 = false;              // product texts and operating times are decoded
    bool code32 = false;               // fault detection
    int blackBoxLength = 187;
    LineRules line{};
};

// The conversation with the units of the CRC-16 link at 9600 baud:
//   request  02 08 code b3 b4 b5, CRC-16 high byte first
//   reply    02 length code index data, CRC-16 high byte first
// Code 11 asks for the versions, 10 for the identification, 12 for all data: a burst of pages that ends with code 14.
// Every good end of a burst asks for the next one; after 4 s of silence the hub sets the chain going again.
class Crc16Controller : public Controller
{
public:
    explicit Crc16Controller(const Crc16Class& of);

    void OnCommunication_() override;
    void OnCommunication() override;
    void OnCommunicationFramed() override;

    void RequestPage(int page) override;
    void RequestControl() override;
    void SendIDUCommands() override;
    void RestartIDUCommands() override { m_line.RestartCommands(); }
    bool SendIDUCommandsFramed() override { return m_pComm && m_line.SendNextPacket(*m_pComm); }
    bool BuildHruSystemPage() override;
    bool BuildHruUnitPage() override;
    bool SendSetPoint(float value) override;

    bool StartBlackBox() override;
    bool StartItrReport() override;
    bool StartProductInfo() override;
    bool StartOduInfo() override;
    bool StartIduOpTime() override;
    void OnTransferTick() override;

private:
    // Sending
    void Write(Frame frame); // adds the check
    void AskPage(int page);
    bool HoldsCycle() const;
    bool SendWaitingCommand();
    bool SendIduFrame();
    bool SendHruPage(int& request, const Frame& page, int& sent);
    bool SendValveFrame();
    bool SendHruControl();
    bool SendOduControl();

    // Receiving
    bool AtHead() const;
    bool HuntHead();
    bool TakeFrame(int length);
    void TakePages();
    void HandleFrame(FrameBytes frame, bool good);
    void Decode(FrameBytes frame);
    void FollowUp(bool huntFailed);

    // Transfers
    bool TakeRecord(bool (CRxBuffer::*isHead)() const, int length);
    void TakeBlackBox();
    void TakeReport();
    void AskAgain();
    void Fail();
    void TakeOpTime(FrameBytes frame, bool good);
    void TakeInfo(FrameBytes frame, bool good);
    void AskInfo();
    void AskOpTime();
    void EndInfo(bool complete);

    const Crc16Class& m_class;
    IduLineTalk m_line;

    int m_nCode = 0;         // of the last frame taken
    bool m_dataPage = false; // it was a good data page of this call
    int m_nItrPage = 1;      // report page expected next

    SendTwice m_iduWalk;
    std::vector<Frame> m_IduCmdFrames; // by group of eight indoor units
    struct {
        SendTwice walk;
        int number = 0; // of the order that it walks over
    } m_valves[kEevKinds];
    Frame m_hruSystemPage, m_hruUnitPage;
    int m_hruSystemSent = 0, m_hruUnitSent = 0;

    int m_nInfoRequests = 0;  // of the present read
    int m_nInfoRetries = 0;   // reads whose texts were spoilt
    int m_opTimeRequests = 0; // without a new unit
    int m_silence = 0;        // ms since a transfer last went on
    int m_asked = 0;          // how often its present step was asked for again
};
