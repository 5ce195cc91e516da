#pragma once

#include "proto/FrameBytes.h"
#include "proto/IduOrders.h"

#include <cstdint>
#include <vector>

class CCommPort;
class Decoder;

// Frames of a control window that wait for their turn. The window writes them, the controller sends them.
struct SendArea {
    struct Slot {
        bool send = false;
        std::vector<std::uint8_t> frame; // without its check; byte 1 is its length with it
    };
    std::vector<Slot> slots;
    int count = 0; // slots in use
    // The controller's; 0 again with every new set of frames.
    int next = 0, rounds = 0;
};

// What a controller tells the hub, and asks of it.
class ControllerHub
{
public:
    virtual ~ControllerHub() = default;
    // Nothing else shows that the unit is there: noise makes bytes too. The frame may tell what it is.
    virtual void OnGoodFrame(FrameBytes frame) = 0;
    // True: now, in place of the next data, the unit is asked again what it is.
    virtual bool IsToAskWho() = 0;
    virtual bool DoubtsSpeed() const = 0; // bad frames may then be good packets
    // Not `sent`: the port has failed, and all commands end.
    virtual void OnCommandWritten(bool sent) = 0;
    virtual bool RequestProductInfo() = 0; // false: the unit cannot be asked
    // A service that has waited for it goes on when the present frame has been handled.
    virtual void OnProductInfoEnded() = 0;
};

// Runs the conversation with the units of one model family: what is asked next, which frames are good, what is sent.
// What a family does not offer does nothing, and says so where the engineer waits for it.
class Controller
{
public:
    virtual ~Controller() = default;
    // Before anything else is called.
    virtual void Attach(CCommPort& port, Decoder& decoder, ControllerHub& hub) = 0;

    // ---- Receiving: called whenever bytes have come
    virtual void OnCommunication_() {}      // outdoor-unit link
    virtual void OnCommunication() {}       // indoor-unit line, plain frames
    virtual void OnCommunicationFramed() {} // indoor-unit line, packets
    // The pages that fill the sections have come, so that all of them may be posted.
    virtual bool HasValues() const = 0;

    // ---- Polling
    virtual void RequestPage(int page) = 0; // a page, or a waiting command in its place
    virtual void RequestControl() = 0;      // once a second while commands wait
    virtual void Restart() = 0;             // the unit has fallen silent, or the port is new
    // All the time, but not while a recording plays: for what must be asked again, or given up.
    static constexpr int kTick = 100; // ms
    virtual void OnTick() {}

    // ---- Commands
    // Takes the commands of g_IDUCommand: for the outdoor-unit link, for the answers on the indoor-unit line.
    virtual void SendIDUCommands() {}
    virtual void RestartIDUCommands() {}
    virtual bool SendIDUCommandsFramed() { return false; } // the next packet; true while more remain
    virtual void DropIduCommands(IduUnits) {}              // on either side
    virtual bool IduCommandsWait() const { return false; }
    virtual IduUnits UnsentIdus() const { return {}; }  // addressed, and their command has not gone out often enough
    virtual IduUnits TakeLeftOutIdus() { return {}; }   // switched in their rooms before their order went out; once
    virtual IduUnits LateIdus() const { return {}; }    // of these, the ones whose START or STOP is too long ago
    virtual bool ServesIdus() const { return false; }   // on the side where it is connected
    virtual bool BuildHruSystemPage() { return false; } // false: this family has none
    virtual bool BuildHruUnitPage() { return false; }
    virtual bool SendSetPoint(float) { return false; }
    virtual bool Serves(EevKind) const { return false; }
    virtual bool HoldsBack(const SendArea&) const { return false; } // a read or another command has the line

    // ---- Service transfers. False: this family has none, nothing was started. One that gives up sets
    // g_TransferFailed.
    virtual bool StartBlackBox() { return false; }
    virtual bool StartItrReport() { return false; }
    virtual bool StartProductInfo() { return false; }
    virtual bool StartOduInfo() { return false; }
    virtual bool StartIduOpTime() { return false; }

    // ---- Where the control windows put their frames
    SendArea m_OduCtrl;                   // outdoor units
    SendArea m_HruCtrl;                   // heat-recovery units
    int m_bDefrost = 0, m_bOilReturn = 0; // wishes behind g_DefrostOilRequest
};
