#pragma once

#include "proto/CommPort.h"
#include "proto/Controller.h"
#include "proto/Decoder.h"
#include "proto/MachineWatch.h"
#include "proto/ModelTable.h"
#include "proto/Services.h"
#include "proto/SilenceWatch.h"
#include "proto/SpeedProbe.h"

#include <memory>

class HubWindows;

// Sent by the control windows: what is to go out.
constexpr int kSendMessage = 10;
enum SendCode : int { kSendIduCommands = 0, kSendHruSystem = 4, kSendHruUnit = 5 };

// Makes the objects that speak the protocol of a model type; null when it has none.
struct ModelFactories {
    std::unique_ptr<Decoder> (*decoder)(int modelType) = nullptr;
    std::unique_ptr<Controller> (*controller)(int modelType) = nullptr;
    std::vector<std::uint8_t> (*identifyRequest)(int modelType) = nullptr; // while there is no controller
};

// The hub: owns the serial link and the pair of controller and decoder of the connected model, finds out which
// model that is, and drives both by timers and messages.
class CProtoParser : public Receiver, private ControllerHub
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
    // The engineer has confirmed a model, and the port has been reopened. True: the hub makes the objects itself, after
    // it has asked the unit. One that tells something else brings the dialog back.
    bool OnModelConfirmed();
    // The engineer wants to choose a model. What he has chosen before holds without further questions to the unit.
    // False: the hub is about to open the dialog itself.
    bool BeginChoice();
    // The engineer has cancelled the dialog: no value can come until he chooses.
    bool WaitsForChoice() const;
    enum class Identity { NotAsked, Silent, Told, ToldOtherwise };
    Identity GetIdentity() const { return m_identity; }
    bool IsIduLink9600() const;

    // ---- Called by menus and tool windows: see Services.h
    void SaveBlackBox() { m_services.SaveBlackBox(); }
    void SaveItrReport() { m_services.SaveItrReport(); }
    void SaveModelInfo() { m_services.SaveModelInfo(); }
    void ReadProductInfo() { m_services.ReadProductInfo(); }
    bool RequestProductInfo() override { return m_services.RequestProductInfo(); }
    bool RequestOduInfo() { return m_services.RequestOduInfo(); }
    bool RequestIduOpTime() { return m_services.RequestIduOpTime(); }
    void EndProductInfo() { m_services.EndProductInfo(); }
    void EndIduOpTime() { m_services.EndIduOpTime(); } // its window has closed

    // ---- Commands, beside kSendMessage
    bool CommandsWait() const; // anything that the engineer has ordered is still to go out
    bool SendSetPoint(float value);
    void DropIduCommands(IduUnits units = ~IduUnits()); // those that have not gone out yet
    void ShowOduControl();

    // ---- For the services
    HubWindows& Windows() const { return *m_pWindows; }
    void SendIdentifyRequest(); // sets the polling going

    CCommPort m_CommPort;

protected:
    Param OnMessage(int message, Param a, Param b) override;
    void OnTimer(int id) override;

private:
    enum Timer : int {
        kIdentifyTimer = 1000,
        kWatchTimer = 1001,
        kControlTimer = 1002,
        kTickTimer = 1003,
        kDownloadTimer = 1004,
        kLostTimer = 1005,
        kPacketTimer = 1007,
    };
    static constexpr int kControlPeriod = 1000;  // ms
    static constexpr int kAskWhoPeriod = 15'000; // ms; in which a unit tells again what it is
    static constexpr int kIdentifyTries = 5;

    // Link
    bool OpenPort(int tries, int pause);
    void SendAdapterBaud(int baud);
    void OnReceived();
    void ShowSkipped();

    // State of the link
    void OnGoodFrame(FrameBytes frame) override;
    bool DoubtsSpeed() const override { return m_probe.IsFirstGuess(); }
    SilenceWatch::Judgement JudgeSilence();
    void OnWatchTimer();
    void OnSilence();
    void OnSleep();
    void OnLinkDown();
    void OnLost();
    void FindAgain();

    // Identification: in Identification.cpp
    struct IdentityQuestion {
        std::vector<std::uint8_t> request;
        std::string port;
        int baud = 0;
        bool operator==(const IdentityQuestion&) const = default;
    };
    IdentityQuestion QuestionOfSettings() const; // without a request where no unit would tell
    void Identify();
    void OnIdentifyTimer();
    IdentitySearch HuntIdentity();
    void OnIdentity(std::span<const std::uint8_t> frame);
    void LetChoose(const std::optional<UnitIdentity>& told);
    void OnModelChosen();
    void AskWho();
    bool StillSends() const;

    // Whether the machine at the port is still the one whose model was confirmed
    bool DoubtsMachine() const;
    bool SettleDoubts();
    bool IsToAskWho() override;
    void NoteTold(FrameBytes frame);
    void JudgeTold();
    void JudgeReporting();
    void Pursue(MachineWatch::Verdict verdict, std::span<const std::uint8_t> identityFrame);
    void OnOtherMachine(std::span<const std::uint8_t> identityFrame);
    void TrustMachine();
    void ForgetMachine();

    // The objects of the model
    void DropModelObjects();
    void SendFirstRequest();
    void PostOduHeaders();

    // Sending
    void SendPage(int code);
    void SendPackets(int pause);
    void OnControlTimer();
    void OnCommandWritten(bool sent) override;
    void OnProductInfoEnded() override { m_services.OnProductInfoEnded(); }

    HubWindows* m_pWindows = nullptr;
    ModelFactories m_factories;
    std::unique_ptr<Decoder> m_pDecoder;
    std::unique_ptr<Controller> m_pController;
    int m_nObjectsType = -1;                      // model type of both
    ProtocolKind m_liveKind = ProtocolKind::None; // of their model, but never that of a recording
    Services m_services;
    SpeedProbe m_probe;
    MachineWatch m_machine;
    SilenceWatch m_silence;
    enum class Step {
        Asks,            // the unit, what it is
        AsksAboutChoice, // the same, when the engineer has chosen
        Chooses,         // the model dialog of the hub is open
        Settled,         // also without a model, when he has cancelled
    } m_step = Step::Asks;
    bool m_bHadModel = false; // one has been confirmed since the start
    IdentityQuestion m_asked;
    Identity m_identity = Identity::NotAsked;
    UnitCounts m_reporting;                   // at the machine whose model is confirmed once more
    std::vector<std::uint8_t> m_told;         // an identity frame that the controller has taken
    std::int64_t m_nAskWho = 0;               // when the unit is to be asked again
    int m_nTries = 0;                         // questions left
    std::int64_t m_nPatience = 0;             // until then a unit that sends is not taken for one that does not answer
    std::int64_t m_nSendsUntil = 0;           // it is amid its data, or there is noise
    std::optional<std::int64_t> m_nConfirmed; // when, for a model of which nothing has been heard yet
    bool m_bUnconfirmed = false;              // a command has been written since the last good frame
};
extern CProtoParser g_Parser;
