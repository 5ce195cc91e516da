#pragma once

#include "proto/CommPort.h"
#include "proto/Controller.h"
#include "proto/Decoder.h"

#include <memory>

class HubWindows;

// Sent by the control windows: what is to go out.
constexpr int kSendMessage = 10;
enum SendCode : int { kSendIduCommands = 0, kSendHruSystem = 4, kSendHruUnit = 5 };

// Makes the objects that speak the protocol of a model type; null when it has none.
struct ModelFactories {
    std::unique_ptr<Decoder> (*decoder)(int modelType) = nullptr;
    std::unique_ptr<Controller> (*controller)(int modelType) = nullptr;
};

// The hub: owns the serial link and the pair of controller and decoder of the connected model, finds out which
// model that is, and drives both by timers and messages.
class CProtoParser : public Receiver
{
public:
    CProtoParser();
    ~CProtoParser() override;

    // By g_RunMode. May open the model dialog at once, when the port cannot be opened.
    void Start(HubWindows& windows, ModelFactories factories);
    void Stop();

    // Null when the model has none, and while the objects are still those of the model before.
    Controller* CurrentController() const;
    Decoder* CurrentDecoder() const { return m_pDecoder.get(); }

    // ---- The model and the link; called by the model dialog, the view and the player
    static constexpr int kNoObjects = 0xF00E;
    int CreateModelObjects(); // 1, or kNoObjects for a type that has none
    bool ReopenPort();        // with the speed and the port of the settings; identifies the unit anew
    bool IsIduLink9600() const;

    // ---- Services; called by menus and tool windows. They run windows of their own and return when these have closed.
    void SaveBlackBox();
    void SaveItrReport();
    void SaveModelInfo();
    void ReadProductInfo(); // before the report of the models that send it first
    // False: the unit cannot be asked.
    bool RequestProductInfo();
    bool RequestOduInfo();
    bool RequestIduOpTime();
    void EndIduOpTime(); // its window has closed
    bool SendSetPoint(float value);
    void ShowOduControl();

    // ---- For the controllers
    // Steps that open a window or a file begin after the handling of the present frame.
    enum Next : int { kNextReport = 20, kNextModelList };
    void Continue(Next step) { Post(step); }
    int m_bIdentified = 0; // several frames may be taken at one go

    CCommPort m_CommPort;

protected:
    Param OnMessage(int message, Param a, Param b) override;
    void OnTimer(int id) override;

private:
    enum Timer : int {
        kIdentifyTimer = 1000,
        kWatchTimer = 1001,
        kControlTimer = 1002,
        kTransferTimer = 1003,
        kDownloadTimer = 1004,
        kProbeTimer = 1006,
        kPacketTimer = 1007,
    };

    // Link
    bool OpenPort(bool quiet, int tries, int pause);
    void SendAdapterBaud(int baud, int mode);
    void SwitchBaud(int baud);
    void Identify();
    void OnIdentifyTimer();
    void OnWatchTimer();
    void OnLost();
    void FindAgain();

    // Speed of the indoor-unit line
    void StartBaudProbe();
    void FallbackBaud();
    void ScanVLink();
    void OnProbeTimer();

    // Identification
    void OnReceived();
    void HuntIdentity();
    void RequestHeadPosting(std::span<const std::uint8_t> frame);
    void OnModelChosen();
    void SendIdentifyRequest();
    void PostOduHeaders();

    // Sending
    void SendPage(int code);
    void SendPackets(int pause);
    bool CanTransfer() const;
    bool RunTransfer(const char* text, int ticks);
    void EndTransfers();

    HubWindows* m_pWindows = nullptr;
    ModelFactories m_factories;
    std::unique_ptr<Decoder> m_pDecoder;
    std::unique_ptr<Controller> m_pController;
    int m_nObjectsType = -1; // model type of both
    int m_nTries = 0;        // ticks left of the identification or of the probe; -1: the probe has succeeded
    bool m_bHeadRequested = false;
    bool m_bProbing = false;
    int m_nVFrames = 0;    // good packets during the probe
    bool m_bHeard = false; // something has come since the last look of the watchdog
    bool m_bAskingReport = false;
    int m_nProgress = 0; // progress windows that are open
    int m_nNext = 0;     // a step that waits for them to close
};
extern CProtoParser g_Parser;
