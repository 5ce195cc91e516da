#pragma once

#include <functional>
#include <string>

// What the hub asks of the engineer. The main program shows windows; tests answer by script.
class HubWindows
{
public:
    virtual ~HubWindows() = default;
    // Shows the settings as they are and lets the engineer confirm or change them. OK sets g_bModelChosen and applies
    // names, counts and link itself; true then.
    virtual bool ChooseModel() = 0;
    // Runs until `done` says so, `ticks` have passed (50 ms each) or the engineer cancels.
    enum class End { Done, TimeUp, Cancelled };
    virtual End ShowProgress(const std::string& text, int ticks, const std::function<bool()>& done) = 0;
    // `extension`: "CSV" or "HTML". Of a file that exists the engineer is told what becomes of it.
    // Empty: he has changed his mind.
    enum class OldFile { Replaced, AddedTo };
    virtual std::string AskFile(const std::string& extension, OldFile old) = 0;
    // Run modes 3 and 4.
    virtual void RunManualDownload() = 0;
    virtual void RunProgramUpdate() = 0;
    // Shows or hides the control window of the outdoor units.
    virtual void ToggleOduControl() = 0;
    // What the control windows have sent ends here; an open one would say that it goes on.
    virtual void CloseControlWindows() = 0;
    virtual void CloseProgram() = 0;
};
