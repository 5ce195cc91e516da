#pragma once

#include "proto/IduOrders.h"

#include <optional>

// What START and STOP have ordered, in the hands of a controller. Each command goes to its unit as often as the link
// needs, within two minutes or not at all, and then never again.
class IduOrder
{
public:
    const IduCommands& Commands() const { return m_commands; } // of all units; those that wait are selected
    IduUnits Unsent() const;

    void Add(); // what g_IDUCommand addresses
    // For a frame that cannot leave it out: a unit that has no order goes on like this.
    void Follow(int n, const IduCodes& codes, IduSetting setting);
    // The group whose frame goes out next: what stops a unit before what starts one, then who has waited longest.
    // `marks`: frames command only the selected units of a group; else they wait for the others too.
    std::optional<int> NextGroup(IduUnits (*unitsOf)(int group), bool marks = true) const;
    void OnSent(IduUnits units, bool oftenEnough);
    void Drop(IduUnits units);
    // Whoever is in the room has the last word. So a START that does not leave at once ends when its room has been
    // switched since, a STOP only behind a pause or a read, and a repetition that would come late stays away.
    void YieldToRooms();
    IduUnits TakeLeftOut(); // the rooms that have got nothing of their order for that, and run otherwise; each once
    IduUnits Late() const;

private:
    struct Waiting {
        std::int64_t since = 0; // ms; a newer order for a unit that still waits keeps its turn
        std::int64_t given = 0; // ms
        int gap = 0;            // at that time
        bool known = false;     // what its unit did then: a change that is reported later came later
        std::int64_t sent = 0;  // ms; 0: not yet
        bool leftOut = false;
    };
    bool HasMissed(int n) const; // since its order

    IduCommands m_commands;
    std::array<Waiting, 64> m_waiting; // unit n stands at n - 1
};
