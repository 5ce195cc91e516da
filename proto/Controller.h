#pragma once

#include <cstdint>
#include <string>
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

// Runs the conversation with the units of one model family: what is asked next, which frames are good, what is sent.
// What a family does not offer does nothing, and says so where the engineer waits for it.
class Controller
{
public:
    virtual ~Controller() = default;
    void SetCommLink(CCommPort* link) { m_pComm = link; }
    void SetDecoder(Decoder* decoder) { m_pDecoder = decoder; }

    // ---- Receiving: called whenever bytes have come
    virtual void OnCommunication_() {}      // outdoor-unit link
    virtual void OnCommunication() {}       // indoor-unit line, plain frames
    virtual void OnCommunicationFramed() {} // indoor-unit line, packets

    // ---- Sending
    virtual void RequestPage(int page) = 0;             // a page, or a waiting command in its place
    virtual void RequestControl() { RequestPage(102); } // once a second while commands wait
    // Takes the commands of g_IDUCommand: for the outdoor-unit link, for the answers on the indoor-unit line.
    virtual void SendIDUCommands() {}
    virtual void RestartIDUCommands() {}
    virtual bool SendIDUCommandsFramed() { return false; } // the next packet; true while more remain
    virtual bool BuildHruSystemPage() { return false; }    // false: this family has none
    virtual bool BuildHruUnitPage() { return false; }
    virtual bool SendSetPoint(float) { return false; }

    // ---- Service transfers. False: this family has none, nothing was started.
    virtual bool StartBlackBox() { return false; }
    virtual bool StartItrReport() { return false; }
    virtual bool StartProductInfo() { return false; }
    virtual bool StartOduInfo() { return false; }
    virtual bool StartIduOpTime() { return false; }
    // Every 100 ms while a transfer runs: asks again for what got lost, and gives up in the end (g_TransferFailed).
    virtual void OnTransferTick() {}
    // The file is written while the records come. False: they are read, but nothing can write them.
    virtual bool WritesBlackBox() const { return false; }
    virtual bool WritesReport() const { return false; }

    // ---- Where the control windows put their frames
    SendArea m_OduCtrl;                   // outdoor units
    SendArea m_HruCtrl;                   // heat-recovery units
    int m_bDefrost = 0, m_bOilReturn = 0; // wishes behind g_DefrostOilRequest

protected:
    CCommPort* m_pComm = nullptr;
    Decoder* m_pDecoder = nullptr;
};
