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
        Unclear,     // a product that is not known here, or none: it is asked on
        Contradicts, // such a product, but it cannot be what the engineer has chosen
        Agrees,      // with his choice; a silent unit does too
        LeavesOpen,  // nothing is chosen yet, or something else than it tells
    };
    // An identity frame, or none when the unit stays silent. `choice`: what the engineer has chosen already.
    // `reporting`: as in ReadIdentityFrame.
    Word Hear(std::span<const std::uint8_t> frame, const std::optional<UnitIdentity>& choice,
              const UnitCounts& reporting = {});
    // From now on this is the machine: what the unit has told, also if the engineer has chosen against its word. His
    // model is the measure only where it has not told.
    void Confirm(const UnitIdentity& model);

    // ---- Afterwards: every identity frame is judged. It counts for more when the cable may have been moved.

    void Doubt(); // begins anew
    void Trust() { m_doubts.reset(); }
    bool Doubts() const { return m_doubts.has_value(); }

    enum class Verdict {
        Same,
        Another,
        AskAgain, // another one, but a single frame may be noise
        Starting, // product 0: it has just started and does not know yet what it is
    };
    // Without doubts 0 decides nothing. With them a unit that tells it for 15 s is another one, if the machine has ever
    // named itself; but nobody knows how long it may need, so that ends no recording.
    Verdict Judge(std::span<const std::uint8_t> frame, std::int64_t now, bool recording);
    bool IsNamed() const; // the machine has told its product
    // Other frames have come. A unit that sends, but does not tell when it is asked, never tells.
    // True: the first ones since the doubts began or it told.
    bool HearData(std::int64_t now);
    bool SendsUntold() const { return m_doubts && m_doubts->sendsUntold; }
    // Every fourth question is the controller's own, for a unit may know no other.
    bool AsksForData();

    // For a while the unit has told more units than are shown, and than the engineer knows of; or after doubts fewer,
    // for it may be another system. Only once until the next doubts, for a system may grow unit by unit.
    bool AreNews(const UnitCounts& told, const UnitCounts& shown, std::int64_t now);

private:
    bool IsOther(std::span<const std::uint8_t> frame) const;
    bool IsStarting(std::int64_t silence, std::int64_t now, bool recording); // for a unit that tells 0

    struct DoubtsSinceGap {
        std::int64_t heard = 0, nameless = 0; // when the unit was last heard, and since when it tells 0
        bool sendsUntold = false;
        int questions = 0;
    };

    int m_product = -1;   // of the machine, as it names it: ReadProduct
    int m_other = -1;     // that was told last, and is not that of the machine
    UnitIdentity m_model; // what the machine is, with the numbers that the engineer knows of; else his choice
    UnitCounts m_counts;  // told last
    std::int64_t m_countedSince = 0;
    bool m_countsAnew = false; // since the last doubts no number has stayed the same
    bool m_noted = false;      // since then he has been told of more
    std::optional<DoubtsSinceGap> m_doubts;
};
