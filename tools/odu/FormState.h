#pragma once

#include "tools/odu/ControlForm.h"

#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string_view>

// One box or edit of a form. Names: "M" for a unit; "PC" and "INV" for panel and group, with the title of the panel
// before them where the name is taken ("Relay/PC"); "INV/INV1 S2" for a cell; "INV Auto Set/Timer:" for a step.
struct FormControl {
    enum Role { kUnit, kMaster, kGroup, kCell, kStep, kStepField, kWish };
    static constexpr int kNone = -1;

    Role role = kUnit;
    std::string name, caption;
    FormUse use = FormUse::Open;
    int unit = kNone;  // its column, or the unit that it chooses
    int panel = kNone; // place in the form's table
    int step = kNone;  // likewise
    const FormGroup* group = nullptr;
    const FormRow* row = nullptr;
    int gate = kNone, unless = kNone; // the boxes that open and close it

    bool IsEdit() const { return role == kStepField || (row && row->kind != FormRow::kSwitch); }
};

// Digits; with `tenths` a point and one more may follow. The result is in tenths; nothing for any other text.
std::optional<int> ParseEntry(std::string_view text, bool tenths = false);

// What stands in the boxes and edits of a form, without a window. Copies share the table.
class FormState
{
public:
    static constexpr const char* kTimer = "Timer:";
    static constexpr const char* kHzStep = "HZ Step:";
    static constexpr const char* kDefrost = "Defrosting";
    static constexpr const char* kOilReturn = "Oil Return";

    explicit FormState(ControlForm form);
    const ControlForm& Form() const;
    std::span<const FormControl> Controls() const; // their places are their numbers
    int Find(std::string_view name) const;         // a name that the table lacks is a fault of the program

    // A box keeps its state while it is disabled, and the frames carry it.
    bool Checked(int control) const { return m_entries[control].checked; }
    const std::string& Text(int control) const { return m_entries[control].text; }
    bool Enabled(int control) const;
    void SetCheck(int control, bool checked);
    void SetText(int control, std::string_view text);
    void Advance(int control, int value);  // by an automatic step: nobody has typed that
    void Turn(int control, int direction); // by its spin button
    void Spread(int control);

    // The values that the units report, over what has been typed, and nothing ticked. A field whose unit has not
    // reported since the last gap is empty, and waits for it.
    void ShowReadings();
    // What has come since, for the fields that nobody has typed into since they were opened, and that are not being
    // forced by `sent`. True: one has changed.
    bool FollowReadings(const FormState* sent = nullptr);
    // "M, S1": units that would get a value which still waits. Empty: none.
    std::string AwaitedUnits() const;

    // As the screen calls it, with its unit.
    std::string NameOf(int control) const;
    // The values that cannot be sent.
    std::vector<int> WrongValues() const;
    // "Hotgas S1": taken over since `before`, without a value or a tick in any of its boxes, and for all that is known
    // it runs. Some frames have those of all units, and no unit tells how many there are: `more` counts on the most.
    std::set<std::string> SwitchedOff(const FormState* before, bool more = false) const;
    // A value that is forced as its frame carries it: not each has room for tenths, and some count in steps.
    void ShowCarried(int control);
    // `sent` as it stands here now: what is new is left out.
    FormState Updated(const FormState& sent) const;
    // As a command: this control has its way with an actuator.
    bool Forces(int control) const;
    // It is a part of the command, and stands otherwise there; but not because its unit has reported since.
    bool Differs(const FormState& other, int control) const;

    // ---- For the frame functions
    bool Checked(std::string_view name) const { return Checked(Find(name)); }
    std::vector<int> ChosenUnits() const;
    bool AnyMaster() const;
    std::uint8_t Byte(std::string_view name) const; // a value, divided as its row says
    int Whole(std::string_view name) const;
    int Tenths(std::string_view name) const; // the digit behind the point
    // Adds the boxes and values of a panel, those of one unit's column, where the table places them.
    void Pack(ControlFrame& frame, int panel, int unit) const;

private:
    struct Table;
    struct Entry {
        bool checked = false;
        std::string text;
        // What the unit reports is still to come, or stands here; so does what a step has reached.
        enum { kEntered, kAwaited, kRead } source = kEntered;
        bool operator==(const Entry& other) const { return checked == other.checked && text == other.text; }
    };
    bool Chosen(int unit) const;
    bool IsReported(int control) const;            // the model reports this value
    bool IsOff(int control) const;                 // so its unit reports
    std::optional<int> InRange(int control) const; // its value in tenths; else nothing

    std::shared_ptr<const Table> m_table;
    std::vector<Entry> m_entries;
};
