#pragma once

#include "platform/ui/Probe.h"
#include "tools/odu/ODUControl.h"

#include <gtest/gtest.h>

// The engineer's hand on a control dialog; its controls go by the names of FormState.h.

inline Window& ControlOf(CODUControl& window, std::string_view name)
{
    return *window.Child(CODUControl::kFirstControl + window.State().Find(name));
}

inline void TypeOver(Window& edit, std::string_view text)
{
    Probe::Type(edit, "");
    Probe::PressKey(edit, Key::End);
    Probe::PressKey(edit, Key::Home, false, true);
    Probe::PressKey(edit, Key::Delete);
    Probe::Type(edit, text);
}

// "M|PC|INV|INV/INV1 M=60|EXE": clicks and entries, one after the other.
inline void Work(CODUControl& window, std::string_view steps)
{
    for (std::size_t end = 0; !steps.empty(); steps.remove_prefix(std::min(end + 1, steps.size()))) {
        end = std::min(steps.find('|'), steps.size());
        const std::string_view step = steps.substr(0, end), name = step.substr(0, step.find('='));
        Window& control = step == "EXE" ? *window.Child(CODUControl::kExe) : ControlOf(window, name);
        ASSERT_TRUE(control.IsEnabled()) << step;
        if (name == step)
            Probe::Click(control);
        else
            TypeOver(control, step.substr(name.size() + 1));
    }
}
