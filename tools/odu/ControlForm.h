#pragma once

#include "platform/ui/Geometry.h"
#include "proto/CommandState.h"
#include "proto/ModelTable.h"

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <vector>

// The table of a control dialog. It reads like the screen: panels, in each the groups of actuators, in each group its
// rows, and beside every box and row its place in the frame.
//
//     [x] PC                           M      S1           a panel: without its PC the unit does not obey
//     [x] INV      INV1             [ 60 ] [ 45 ]          a group takes actuators over, its rows say what they do
//                  INV2             [ 60 ] [ 45 ]

class FormState;
using ControlFrame = std::vector<std::uint8_t>; // without its check

constexpr int kNoByte = -1;

struct FrameBit {
    int byte = kNoByte, bit = 0;
    int next = 0; // where one frame serves all units: from the bit of a unit to that of the next
};

enum class FormUse {
    Open,
    Locked, // shown, but this model does not have it
    Hidden, // its values only fill their bytes
};
constexpr FormUse OpenIf(bool open)
{
    return open ? FormUse::Open : FormUse::Locked;
}
constexpr bool IsOneOf(int type, std::initializer_list<int> types)
{
    return std::ranges::find(types, type) != types.end();
}

// How a value goes into its frame.
struct ValueCoding {
    enum Width { kOneByte, kHighFirst, kLowFirst };
    const char* unit = "";
    int divisor = 1;
    Width width = kOneByte;
    bool tenths = false; // one decimal digit may be typed; not every frame has room for it
};
constexpr ValueCoding kFrequency{"Hz", 1, ValueCoding::kOneByte, true};
constexpr ValueCoding kFanSpeed{"rpm", 10};
constexpr ValueCoding kOpening{"pulses", 1, ValueCoding::kHighFirst};
constexpr ValueCoding OpeningBy(int divisor)
{
    return {"pulses", divisor};
}

struct SpinRange {
    int max = 0, step = 0, min = 0; // step 0: none
};

// What the unit reports in g_OduStatus.
enum class OduReading { None, Inv1, Inv2, Fan1, Fan2, MainEev, SubEev, SubcoolEev, FourthEev, ViEev1, ViEev2 };

struct FormRow {
    enum Kind { kSwitch, kValue, kSpread }; // kSpread: a text that a button copies into the values of its group
    static constexpr int kByHand = -2;      // as byte: the frame function of the dialog places it

    Kind kind = kSwitch;
    std::string caption;
    FrameBit place;
    ValueCoding coding;
    int max = 0;
    SpinRange spin;
    OduReading reading = OduReading::None; // shown when the window opens
    int circuit = 0;                       // whose reading it is, where a unit has two
    FormUse use = FormUse::Open;
    FormUse masterUse = FormUse::Open; // of the first column alone
    bool single = false;               // one cell instead of one a unit
    std::string under, unless;         // names of boxes: one opens it in place of its group, one closes it
    std::string note;
    std::string lamp; // the label of its line on the monitoring page
    int room = 0;     // the indoor unit that it belongs to

    // The largest value that the row takes and its bytes can carry.
    int Limit() const
    {
        const bool cut = place.byte != kNoByte && coding.width == ValueCoding::kOneByte;
        return cut ? std::min(max, 256 * coding.divisor - 1) : max;
    }

    FormRow If(bool open) const { return With(&FormRow::use, OpenIf(open)); }
    FormRow MasterIf(bool open) const { return With(&FormRow::masterUse, OpenIf(open)); }
    FormRow Single(std::string remark = {}) const { return With(&FormRow::single, true).With(&FormRow::note, remark); }
    FormRow OfSecondCircuit() const { return With(&FormRow::circuit, 1); }
    FormRow Under(std::string box) const { return With(&FormRow::under, box); }
    FormRow Unless(std::string box) const { return With(&FormRow::unless, box); }
    FormRow OfRoom(int unit) const { return With(&FormRow::room, unit); }

private:
    template <class T>
    FormRow With(T FormRow::*member, const T& value) const
    {
        FormRow row = *this;
        row.*member = value;
        return row;
    }
};
inline FormRow OnOffRow(std::string caption, FrameBit place, std::string lamp = {})
{
    return {.kind = FormRow::kSwitch, .caption = std::move(caption), .place = place, .lamp = std::move(lamp)};
}
inline FormRow ValueRow(std::string caption, int byte, ValueCoding coding, int max, SpinRange spin,
                        OduReading reading = OduReading::None)
{
    return {FormRow::kValue, std::move(caption), {byte}, coding, max, spin, reading};
}

// The entry of g_OduForceMarks that colours the values of a group on the monitoring page.
struct ForceMark {
    std::array<int, 4> ODU_FORCE_MARKS::*marks = nullptr;
    int entry = 0;
};

struct FormGroup {
    std::string caption; // empty: rows without a box of their own
    FrameBit place;
    FormUse use = FormUse::Open;
    std::vector<FormRow> rows;
    ForceMark mark;
    std::string note;
};

struct FormPanel {
    std::string title;
    std::string master; // caption of its PC; empty: it belongs to the first panel
    FrameBit place;
    std::vector<FormGroup> groups;
    bool right = false;    // stands in the right half
    bool allUnits = false; // its frame acts on every unit, chosen or not
};

// Changes values of the master by itself, once a period.
struct AutoStep {
    std::string caption;
    std::vector<std::string> cells; // names of the values
    int step = 0;
    std::string maxCaption;
    int max = 0;
    int period = 0; // seconds: the shortest, and the one offered
    enum Kind { kRamp, kFixedPeriod, kTemperature } kind = kRamp;
};
inline AutoStep CompressorRamp(std::vector<std::string> cells, int max, int period = 15)
{
    return {"INV Auto Set", std::move(cells), 2, "Max HZ:", max, period};
}
inline AutoStep FanRamp(std::vector<std::string> cells, int max)
{
    return {"FAN Auto Set", std::move(cells), 10, "Max RPM:", max, 5};
}

struct ControlForm {
    int type = 0; // of the model
    std::string family;
    Point corner;                     // on the screen
    int help = 0;                     // picture of the help sheet; 0: none
    std::vector<std::string> units;   // those to choose from; none: the frames serve all
    std::vector<std::string> columns; // none: every row has one cell, which serves all units
    std::vector<FormPanel> panels;
    std::vector<AutoStep> steps;
    // In the order of sending; none when nothing is to be forced. Null: the model takes no control frames.
    std::vector<ControlFrame> (*build)(const FormState& state) = nullptr;

    int circuits = 1;                  // of a unit; each has its record in g_OduStatus
    bool groupsByUnit = false;         // a group has a box for each unit
    bool stepIsExe = false;            // without an EXE, the first step sends the form as it stood at its tick
    bool digitsOnly = false;           // its fields take nothing else, but for those that may have tenths
    bool heatRecovery = false;         // the frames are for heat-recovery units
    FormUse defrost = FormUse::Hidden; // defrost and oil return
};

inline const std::vector<std::string> kFourUnits = {"M", "S1", "S2", "S3"}, kThreeUnits = {"M", "S1", "S2"};
