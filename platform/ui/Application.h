#pragma once

#include "platform/ui/Geometry.h"

#include <functional>
#include <string>
#include <vector>

// The one connection to the desktop. Must exist before the first window and after the last one.
class Application
{
public:
    // Where the desktop enlarges so much that a window of the size `needed` finds no room, it is enlarged less.
    Application(int& argc, char** argv, Size needed = {});
    ~Application();
    // Handles windows, messages and timers until Quit.
    void Run();
    static void Quit();
    static void SetQuitHook(std::function<void()> hook); // for tests: called instead
    // Handles what waits now, once; for tests.
    static void Pump();
    // Where the program cannot reach a display this says so; asked before the object is made.
    static std::string MissingDisplay();
};

// While it is on, the desktop does not send the computer to sleep by itself. Where nobody answers nothing changes.
void StayAwake(bool on);
void SetAwakeHook(std::function<void(bool on)> hook); // for tests: called instead

// ---- Outside the program. Each returns an empty text, or what went wrong in words.

// With the program that the desktop has registered. Page 0: without a page. The reader gets path and page as
// arguments of their own; a reader that knows no pages opens the document at its beginning.
std::string OpenDocument(const std::string& path, int page = 0);
// Starts a program file with its arguments and does not wait for it.
std::string StartProgram(const std::string& path, const std::vector<std::string>& arguments);
// For tests: called instead of both.
void SetStartHook(
    std::function<std::string(const std::string& program, const std::vector<std::string>& arguments)> hook);
