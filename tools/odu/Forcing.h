#pragma once

#include "platform/core/Receiver.h"
#include "proto/ForcedState.h"
#include "tools/odu/FormState.h"

#include <functional>

class Controller;
struct SendArea;

// The controller that takes commands now. Null: there is none, and the engineer has been told why.
using ControllerSource = Controller* (*)();
Controller* CommandedController();

// What a control dialog does, without its window: EXE, the automatic steps, and the end of it all.
// Whatever ends the forcing also unticks the steps, so that nothing begins again by itself.
class Forcing : public Receiver
{
public:
    explicit Forcing(ControlForm form, ControllerSource source = CommandedController);
    ~Forcing() override;

    FormState& State() { return m_state; }
    const FormState& State() const { return m_state; }
    // The form as the units get it; nothing while they are left alone.
    const std::optional<FormState>& Sent() const { return m_sent; }
    bool Repeats() const { return m_sent && !m_state.Form().heatRecovery; } // until he ends it; others go out once
    // A command that is given only once has gone out, and nothing has been done since.
    bool Delivered() const { return m_delivered; }
    // A step is ticked that will send the form without an EXE, and nothing has been changed since.
    bool BeginsByItself() const;
    bool HeldBack() const;           // what is being sent does not go out just now
    std::string WaitingWish() const; // defrost or oil return, until it has gone out
    std::string LeftForced() const;  // the heat-recovery units that have not been released

    void Open(); // the window
    void Click(int box);
    void Execute();
    bool WantsDefrost() const; // or oil return
    void ExecuteDefrost();
    void Stop();
    void Watch(); // notes what has gone out since the last tick

    std::function<void()> m_onChange; // after what a timer has done

protected:
    void OnTimer(int id) override;

private:
    struct RunningStep {
        int max = 0, step = 0;
        double target = 0;
    };

    int& Pending() const;
    SendArea& AreaOf(Controller& controller) const;
    Controller* Reach() const;
    void TellRefusal(const std::string& why) const;
    std::string ReleasedGroups() const;
    std::string Question(const std::set<std::string>& off, bool more) const;
    void ForgetQuestions();
    bool CheckNew();
    bool Send(const FormState& state, bool anew);
    void NoteHruOrder(const FormState& state);

    void Arm(std::optional<FormState> form);
    bool StartStep(int number);
    void EndStep(int number);
    void Step(int number);
    int NextValue(int number, int value) const;

    FormState m_state;
    ControllerSource m_source;
    std::optional<FormState> m_sent;
    std::optional<FormState> m_armed; // the form when a step that needs no EXE was ticked
    std::vector<RunningStep> m_steps; // the timer of a step has its number
    bool m_delivered = false;
    std::optional<FormState> m_seen;   // at the last EXE that was taken: he knows what he had taken over by then
    std::set<std::string> m_told;      // what has been switched off after a question
    bool m_asked = false;              // the same order, sent again, is taken
    std::set<std::string> m_named;     // unless more has come on since
    std::int64_t m_checked = 0;        // ms; the last EXE
    decltype(g_HruForced) m_releasing; // their release is on the way
};
