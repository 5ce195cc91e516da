#pragma once

#include "proto/ModelTable.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

// The frame by which an outdoor unit tells what it is, amid data and noise.
struct IdentitySearch {
    std::vector<std::uint8_t> frame; // empty: it has not come
    int useless = 0;                 // bytes in front of it, or that can be no part of it
    bool otherFrames = false;        // the unit sends, but has not told
};
IdentitySearch FindIdentity(std::span<const std::uint8_t> bytes);

// Which machine is at the port? Judges what the unit there tells, and nothing else: to ask, to wait and to show dialogs
// is the hub's part.
class MachineWatch
{
public:
    // ---- Until a model is confirmed

    enum class Word {
        Unclear,    // a product that is not known here, or none: it is asked on
        Unknown,    // such a product, but it cannot be what the engineer has chosen
        Agrees,     // with his choice; a silent unit does too
        LeavesOpen, // nothing is chosen yet, or something else than it tells
    };
    // An identity frame, or none when the unit stays silent. `choice`: what the engineer has chosen already.
    Word Hear(std::span<const std::uint8_t> frame, const std::optional<UnitIdentity>& choice);
    // From now on this is the machine: what the unit has told, also if the engineer has chosen against its word. His
    // model is the measure only where it has not told.
    void Confirm(const UnitIdentity& model);

    // ---- Afterwards, when the cable may have been moved

    void Doubt(); // begins anew
    void Trust() { m_doubts.reset(); }
    bool Doubts() const { return m_doubts.has_value(); }

    enum class Verdict {
        Same,
        Another,
        AskAgain, // another one, but a single frame may be noise
        Starting, // product 0: it has just started and does not know yet what it is
    };
    // A unit that tells 0 for 15 s is another one; but nobody knows how long it may need, so that ends no recording.
    Verdict Judge(std::span<const std::uint8_t> frame, std::int64_t now, bool recording);
    // Other frames have come. A unit that sends, but does not tell when it is asked, never tells.
    // True: the first ones since the doubts began or it told.
    bool HearData();
    bool SendsUntold() const { return m_doubts && m_doubts->sendsUntold; }
    // Every fourth question is the controller's own, for a unit may know no other.
    bool AsksForData();

    // The unit tells numbers of units that are neither the confirmed ones nor those that were entered, and that the
    // engineer has not been told yet.
    bool AreNews(const UnitCounts& told, const UnitCounts& entered);

private:
    bool IsOther(std::span<const std::uint8_t> frame) const;

    struct DoubtsSinceGap {
        int other = -1;         // product that was told last, and is not that of the machine
        std::int64_t since = 0; // it was told for the first time
        bool sendsUntold = false;
        int questions = 0;
    };

    int m_product = -1;   // of the machine, as it names it: ReadProduct
    UnitIdentity m_model; // what that is, else the engineer's choice
    UnitCounts m_noted;   // he knows of these other numbers
    std::optional<DoubtsSinceGap> m_doubts;
};
