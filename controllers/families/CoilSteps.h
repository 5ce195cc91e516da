#pragma once

#include <deque>
#include <optional>
#include <string>

// A part of a Modbus chiller that the engineer can take in hand. It has three coils in a row: its mode, up (a pump: on)
// and down (off).
struct CoilActuator {
    static constexpr int kNone = -1;

    const char* name;      // key of its text
    int coil;              // of its mode
    int reading = kNone;   // its position in g_ChillerActuators; a pump has none
    int modeState = kNone; // with such an entry the mode coil is a key that changes the mode; else it is the mode

    bool IsPump() const { return reading == kNone; }
};

// clang-format off
inline constexpr CoilActuator kTurboActuators[2][5] = { // by compressor
    {{"TXT_COIL_GUIDE_VANE",     2, 1},
     {"TXT_COIL_DIFFUSER_VANE", 161, 2},
     {"TXT_COIL_HOT_GAS",       164, 3},
     {"TXT_COIL_ECO_VALVE",     168, 4},
     {"TXT_COIL_CON_VALVE",     171, 5}},
    {{"TXT_COIL_GUIDE_VANE2",    174, 6},
     {"TXT_COIL_DIFFUSER_VANE2", 180, 7},
     {"TXT_COIL_HOT_GAS2",       183, 8},
     {"TXT_COIL_ECO_VALVE2",     186, 9},
     {"TXT_COIL_CON_VALVE2",     189, 10}},
};
inline constexpr CoilActuator kAbsorptionActuators[] = { // also those of the screw chillers
    {"TXT_COIL_CONTROL_VALVE",     2, 11,                  12},
    {"TXT_COIL_PURGE_PUMP",        5, CoilActuator::kNone, 13},
    {"TXT_COIL_REFRIGERANT_PUMP", 11, CoilActuator::kNone, 14},
};
// clang-format on

struct CoilOrder {
    const CoilActuator* actuator = nullptr;
    bool manual = false; // EXE; else CLEAR, which gives it back to the chiller
    int target = 0;      // a pump: 1 on, 0 off

    std::string Describe() const; // "Guide Vane → 70."
};

struct CoilWrite {
    int coil = 0;
    bool on = false;
};

// Carries out the orders one after the other, a write for each complete set of readings:
//   EXE     the mode coil, then pulses up or down until the position is within 1 of the target; a pump: one pulse
//   CLEAR   the mode coil, twice; done only when the chiller does not report manual operation any more
// Once the key of a mode has been pressed, that coil is not written again until the chiller has reported the new mode,
// or has had time enough: a second press would undo the first.
// g_OduControlPending stands as long as that takes. Whoever lowers it ends all orders.
class CoilSteps
{
public:
    enum class State {
        Idle,
        Running,
        Done,
        Stuck,       // the position does not come nearer to the target
        Unconfirmed, // a write was refused or not answered. It is never repeated: it may have arrived
        StillManual, // CLEAR was confirmed, but the chiller reports the mode as before
        Blind,       // the display is paused, and no readings come
    };
    static constexpr int kMostIdleSteps = 10, kMostSteps = 300;

    explicit CoilSteps(int timeToReport) : m_timeToReport(timeToReport) {}

    // It replaces an order for the same actuator. Of the others it waits for a CLEAR, and breaks an EXE off; the
    // engineer is told of that, and of orders that end with a CLEAR that fails.
    void Start(CoilOrder order);
    // Of one that has begun only Now() tells.
    void BreakOffExe() { Drop(m_run.order.manual ? m_run.order.actuator : nullptr); }
    State Now() const;
    const CoilOrder& Order() const { return m_run.order; }
    bool MoreFollow() const { return Now() == State::Running && !m_next.empty(); }

    // ---- For the controller
    // All readings have come anew since the last write. Nothing: there is no order, or it has just ended.
    std::optional<CoilWrite> BuildCoilWrite();
    void OnWritten(bool confirmed);
    void OnReadingsSkipped();

private:
    void Drop(const CoilActuator* replaced);
    void BeginNext();
    CoilWrite ModeWrite();
    std::optional<CoilWrite> Pulse();
    void End(State how);

    struct Run {
        CoilOrder order;
        int writes = 0;
        bool pressedKey = false, awaitsEcho = false;
        int nearest = 0, idleSteps = 0; // least distance to the target so far, and pulses since then
    } m_run;
    State m_state = State::Idle;
    std::deque<CoilOrder> m_next;
    const int m_timeToReport;
};
