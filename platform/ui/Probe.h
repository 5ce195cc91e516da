#pragma once

#include "platform/ui/Window.h"

#include <functional>
#include <string>
#include <string_view>

// Works the windows as a person would: real pointer and key events through the window system's own path.
// Places are inside the given window. Each call handles what it brings about before it returns.
namespace Probe
{
void Move(Window& window, Point at);
void Press(Window& window, Point at, bool ctrl = false, bool shift = false);
void Release(Window& window, Point at);
void Click(Window& window, Point at);
void Click(Window& window); // its middle
void Drag(Window& window, Point from, Point to, bool ctrl = false, bool shift = false);
void Type(Window& window, std::string_view text); // also characters that an input method makes
void PressKey(Window& window, Key key, bool ctrl = false, bool shift = false);
void Wheel(Window& window, Point at, int steps); // positive: down
// The desktop moves the window and does not tell the program, as some do under Xwayland.
void MoveUntold(Window& window, Point by);
// Another program takes the focus.
void LeaveProgram();
// The desktop asks the program to end.
void EndSession();
// The dialog or message box that has all input now; null without one.
Window* Modal();
// Called over and over while any dialog has all input, until an empty one is set.
void WhileModal(std::function<void(Window& dialog)> act);
// Types a name into the file dialog that opens next, and presses Enter.
void NameFile(std::string name);
// Windows of their own on the screen that belong to this one, from the oldest to the newest; hidden ones too.
std::vector<Window*> PopUps(const Window& owner);
// Downloads trust this certificate (PEM) from now on, and no other.
void TrustCertificate(std::string_view certificate);
// Into the folder of pictures of this test run; the name without folder and extension.
void KeepPicture(Window& window, std::string_view name);
void KeepPicture(const Picture& picture, std::string_view name);
} // namespace Probe
