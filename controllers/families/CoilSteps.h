#pragma once

#include <optional>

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
};

struct CoilWrite {
    int coil = 0;
    bool on = false;
};

// Carries out one order, a write for each complete set of readings:
//   EXE     the mode coil, then pulses up or down until the position is within 1 of the target; a pump: one pulse
//   CLEAR   the mode coil, twice; done only when the chiller does not report manual operation any more
// g_OduControlPending stands as long as that takes. Whoever lowers it ends the order.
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

    void Start(CoilOrder order); // in place of the one before
    State Now() const;
    const CoilOrder& Order() const { return m_order; }

    // ---- For the controller
    // All readings have come anew since the last write. Nothing: there is no order, or it has just ended.
    std::optional<CoilWrite> BuildCoilWrite();
    void OnWritten(bool confirmed);
    void OnReadingsSkipped();

private:
    bool ReportsManual() const;
    CoilWrite ModeWrite() const;
    std::optional<CoilWrite> Pulse();
    void End(State how);

    CoilOrder m_order;
    State m_state = State::Idle;
    int m_writes = 0;
    bool m_awaitsEcho = false;
    int m_nearest = 0, m_idleSteps = 0; // least distance to the target so far, and pulses since then
};
