#include "app/VARO8.h"

#include "app/CommSelect.h"
#include "app/ModelSelect.h"
#include "app/ProgressDlg.h"
#include "common/Messages.h"
#include "common/TextTable.h"
#include "controllers/Controllers.h"
#include "decoders/odu/Decoders.h"
#include "platform/core/File.h"
#include "platform/core/Text.h"
#include "platform/ui/Application.h"
#include "platform/ui/Dialogs.h"
#include "proto/ProtoParser.h"
#include "proto/SettingsFile.h"
#include "proto/State.h"
#include "res/Pictures.h"

#include <algorithm>
#include <utility>

namespace
{
void TellInBox(const std::string& text)
{
    ShowMessage(text);
}

// Everything that the windows need before the first of them is made. Settings that are missing have defaults.
bool StartUp()
{
    SetMessageTeller([](const std::string& text) { ShowMessageNow(text); });
    if (!LoadTextTable("Lang.ini"))
        return false;
    SetMessageTeller(TellInBox);
    InstallPictures();
    g_bRebuilding = 1; // until the main window has its pages
    LoadSettings();
    return true;
}
} // namespace

bool CVARO8::InitInstance()
{
    if (!StartUp())
        return false;
    CCommSelect().DoModal(nullptr);
    if (!m_frame.Create())
        return false;
    m_frame.m_onClose = [this] { OnClose(); };
    // Without a link this asks for the model before the main window can be seen.
    g_Parser.Start(*this, {MakeDecoder, MakeController, IdentifyRequest});
    const bool download = g_RunMode == kRunManualDownload || g_RunMode == kRunProgramUpdate;
    if (!download && !g_bModelChosen && !g_Parser.m_CommPort.IsOpen()) {
        ExitInstance();
        return false;
    }
    m_view.Create(&m_frame);
    m_frame.SetPage(&m_view);
    m_frame.Show();
    if (!download)
        CUpdater::RemoveDownloads();
    return true;
}

void CVARO8::OnClose()
{
    if (std::exchange(m_closing, true))
        return;
    if (m_view.MayClose() && m_view.Updater().InstallAccepted()) {
        SetMessageTeller([](const std::string&) {}); // the question has named all that they would tell
        CloseControlWindows();
        SetMessageTeller(TellInBox);
        if (g_bRecording)
            m_view.ToggleRecording();
        AwaitMessages(); // the disk may be full, say
        Application::Quit();
    }
    m_closing = false;
}

void CVARO8::ExitInstance()
{
    g_Parser.Stop();
    m_frame.DestroyWindow();
    SetMessageTeller(nullptr);
}

bool CVARO8::ChooseModel()
{
    return CModelSelect().DoModal(&m_frame) != 0;
}

HubWindows::End CVARO8::ShowProgress(const std::string& text, int ticks, const std::function<bool()>& done)
{
    return CProgressDlg(text, ticks, done).DoModal(&m_frame);
}

std::string CVARO8::AskFile(const std::string& extension, OldFile old)
{
    FileQuestion question;
    question.filterName = "Unit INFO EXCEL DATA FILE (*." + extension + ")";
    question.pattern = "*." + extension;
    question.extension = extension;
    // The dialog takes the end of "site 26.12.2026" or "House.North" for an extension, and adds none.
    const auto whole = [&](const std::string& typed) {
        constexpr std::string_view kExtensions[] = {"", "csv", "txt", "html", "htm"};
        return std::ranges::count(kExtensions, ToLower(ExtensionOf(typed))) ? typed : typed + "." + extension;
    };
    question.mayReplace = [&](const std::string& typed) {
        const std::string ask = GetText(old == OldFile::AddedTo ? "TXT_ADD_TO_FILE" : "TXT_REPLACE_FILE");
        return !FileExists(whole(typed)) || AskYesNo(ask + "\n\n" + FileNameOf(whole(typed)));
    };
    return whole(AskSaveFile(&m_frame, question));
}

void CVARO8::RunManualDownload()
{
    m_view.Updater().RunManualDownload();
}

void CVARO8::RunProgramUpdate()
{
    m_view.Updater().RunProgramUpdate();
}

void CVARO8::ToggleOduControl()
{
    m_view.OpenTool(Tool::OduControl);
}

void CVARO8::CloseControlWindows()
{
    m_view.CloseControlWindows();
}

void CVARO8::CloseProgram()
{
    m_frame.Post(kCloseMessage);
}
