#pragma once

#include "platform/core/Receiver.h"
#include "tools/odu/FormState.h"

#include <functional>

class Controller;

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
    // A command that is given only once has gone out, and nothing has been done since.
    bool Delivered() const { return m_delivered; }
    // A step is ticked that will send the form without an EXE.
    bool BeginsByItself() const;

    void Click(int box);
    void Type(int edit, std::string_view text);
    void Execute();
    bool WantsDefrost() const; // or oil return
    void ExecuteDefrost();
    void Stop();

    std::function<void()> m_onChange; // after what a timer has done

protected:
    void OnTimer(int id) override;

private:
    struct RunningStep {
        int max = 0, step = 0;
        double target = 0;
    };

    int& Pending() const;
    Controller* Reach() const;
    bool CheckRanges() const;
    bool Send(const FormState& state, bool anew);
    void Watch();

    bool StartStep(int number);
    void EndStep(int number);
    void Step(int number);
    int NextValue(int number, int value) const;

    FormState m_state;
    ControllerSource m_source;
    std::optional<FormState> m_sent;
    std::vector<RunningStep> m_steps; // the timer of a step has its number
    bool m_delivered = false;
    std::int64_t m_typingUntil = 0;
};
