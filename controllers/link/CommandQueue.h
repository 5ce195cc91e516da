#pragma once

#include "controllers/link/IduOrder.h"
#include "controllers/link/Link.h"
#include "controllers/link/SendTwice.h"

#include <deque>
#include <functional>
#include <optional>

// How a class encodes the engineer's commands for the outdoor-unit link: whole frames, with their checks.
// A request without an encoder is not served.
struct CommandRules {
    IduUnits (*iduUnits)(int group) = nullptr;
    Frame (*iduFrame)(int group, const IduCommands& commands) = nullptr;
    IduCodes iduModes = {};
    bool marksIdus = true; // else its frames cannot leave a unit of the group out
    Frame (*valveFrame)(EevKind kind, int group) = nullptr;
    std::array<bool, kEevKinds> valveKinds{};
    Frame (*hruSystemPage)() = nullptr;
    Frame (*hruUnitPage)() = nullptr;
    Frame (*hruControl)(Frame slot) = nullptr; // from a slot of the send area
    Frame (*oduControl)(Frame slot) = nullptr;
    Frame (*defrost)(bool defrost, bool oilReturn) = nullptr;
};

// Which command goes out next on the outdoor-unit link, and how often. In this order:
//   indoor units                                  each frame twice in a row: see IduOrder
//   heat-recovery pages, valves                   each list twice
//   amount of refrigerant                         twice
//   control of heat-recovery units                the slots in turn, two turns for each slot or unit of the system
//   control of outdoor units                      the slots in turn, for as long as the window asks for it
//   defrost and oil return                        once
class CommandQueue
{
public:
    // `owner` has the send areas.
    CommandQueue(const CommandRules& rules, Controller& owner, IduOrder& order)
        : m_rules(rules), m_owner(owner), m_iduOrder(order)
    {
    }

    // They copy what the window has entered and raise their request. False: this class has no such command.
    bool TakeIduCommands();
    bool TakeHruSystemPage() { return m_hruSystem.Take(m_rules.hruSystemPage); }
    bool TakeHruUnitPage() { return m_hruUnit.Take(m_rules.hruUnitPage); }
    void TakeAmount(Frame frame);

    // Units that have no order go on as they run now. One that has fallen silent since goes on as it was heard last.
    void FollowNeighbours();

    bool ServesIdus() const { return m_rules.iduFrame; }
    bool Serves(EevKind kind) const { return m_rules.valveFrame && m_rules.valveKinds[int(kind)]; }
    bool Waits() const { return Forces() || CountedWaits(); } // a command that this class serves
    bool CountedWaits() const;                                // one that goes out a counted number of times
    bool Forces() const;                                      // frames that go out for as long as their window asks
    bool GoesBefore(const SendArea& area) const;              // a command waits that has its turn before these frames

    // The frame whose turn it is. Nothing: no command waits. Empty: the turn of a slot that is not to be sent.
    // Where `dataFollow` the commands a long list takes a minute, and so does the release of every kind of valve. What
    // is forced must not stop for so long, so its frames get a turn in between, and those of a new order get it sooner
    // where no order to a room waits.
    // `amidData`: the unit need not hear it. What forces goes round all the same, but the turn does not pass on.
    std::optional<Frame> Next(bool dataFollow, bool amidData);
    // That frame has gone out. A request ends with its last frame.
    void OnSent();
    // The frame before has been heard, though it went out amid data.
    void OnHeard();

private:
    // A page takes the place only of one for the same unit.
    struct HruPages {
        int& request;
        std::deque<Frame> turns = {}; // each page as often as it still goes out

        bool Take(Frame (*build)());
        std::optional<Frame> Next();
        void OnSent() { request = !turns.empty(); }
    };

    bool ValvesWait(EevKind kind) const { return Serves(kind) && EevRequest(kind); }
    bool AnyValvesWait() const;
    std::array<EevKind, kEevKinds> ValveKindsInTurn() const;
    bool HruControlWaits() const;
    bool WaitsBeforeControl() const; // what goes out before any control of units
    std::optional<int> NextIduGroup() const;
    std::optional<Frame> NextIduFrame();
    std::optional<Frame> NextValveFrame();
    void OnValvesSent(EevKind kind, int group);
    std::optional<Frame> NextAmount();
    std::optional<Frame> NextHruControl();
    std::optional<Frame> NextOduControl();
    int TurnAhead() const;
    std::optional<Frame> NextDefrost();

    CommandRules m_rules;
    Controller& m_owner;

    IduOrder& m_iduOrder;
    struct {
        SendTwice walk;
        int number = 0; // of the order that it walks over
    } m_valves[kEevKinds];
    Frame m_amount;
    int m_turns = 0; // of the others since then
    bool m_amidData = false;
    // Frames that force, since the last one that the unit can have heard; and which of them it did hear the last time.
    int m_ahead = 0, m_heardAt = 1;
    HruPages m_hruSystem{g_HruSystemRequest}, m_hruUnit{g_HruUnitRequest};
    std::function<void()> m_onSent; // notes what the units have once they have got the frame in hand
};
