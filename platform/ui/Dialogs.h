#pragma once

#include "platform/ui/Window.h"

#include <functional>
#include <string>

// ---- Message boxes: a text and OK. One at a time; the others wait their turn.
// Opens as soon as the handler that runs now has returned.
void ShowMessage(std::string text, std::string caption = {});
// Waits for OK, with messages and timers going on. Not for use while a frame is being handled.
void ShowMessageNow(const std::string& text);
// Waits in the same way until the boxes that are open or wait their turn have been answered.
void AwaitMessages();
// Yes or no.
bool AskYesNo(const std::string& text);

// ---- Files. Empty: the engineer has changed his mind.
struct FileQuestion {
    std::string caption;
    std::string filterName; // "Unit INFO EXCEL DATA FILE (*.CSV)"
    std::string pattern;    // "*.CSV"
    std::string extension;  // added to a name without one
    std::string folder;     // where it starts; empty: among the files of the program
    std::string name;
    bool allFiles = true;                               // offers "ALL FILE (*.*)" too
    std::function<bool(const std::string&)> mayReplace; // own question instead of "replace the file?"
};
std::string AskSaveFile(Window* owner, const FileQuestion& question);
std::string AskOpenFile(Window* owner, const FileQuestion& question);

// ---- Answers for tests, in place of the desktop's dialogs.
struct DialogScript {
    std::function<void(const std::string& text, const std::string& caption)> message;
    std::function<bool(const std::string& text)> yesNo;
    std::function<std::string(const FileQuestion&, bool save)> file;
};
void SetDialogScript(DialogScript script); // an empty one puts the desktop's dialogs back
