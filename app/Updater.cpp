#include "app/Updater.h"

#include "app/ProgressDlg.h"
#include "app/UpdateControl.h"
#include "common/Messages.h"
#include "common/TextTable.h"
#include "common/Version.h"
#include "platform/core/File.h"
#include "platform/core/Text.h"
#include "platform/ui/Application.h"
#include "platform/ui/Dialogs.h"
#include "proto/State.h"

#include <utility>

namespace
{
constexpr const char *kInfoFile = "server_info.ini", *kInstaller = "VARO_Install.exe", *kManuals = "Help.zip";
constexpr const char* kMain = "MAIN";

std::string Local(const char* name)
{
    return JoinPath(ProgramFolder(), name);
}

std::string OnServer(const std::string& path)
{
    std::string server = g_Setup.UpdateServer;
    server.resize(server.find_last_not_of('/') + 1);
    return (server.find("://") == server.npos ? "https://" : "") + server + "/Autoupdate/VARO/" + path;
}

// The Korean keys have no ending.
std::string KeyOfLanguage(const std::string& key)
{
    return IsKorean() ? key : key + "_" + GetText("TXT_LANG");
}

// Others may write to the folder of the downloads. So only bytes that have been checked here are used.
std::optional<std::string> ReadUnchanged(const std::string& path, const std::string& sha256)
{
    std::optional<std::string> bytes = ReadWholeFile(path);
    if (bytes && !EqualNoCase(Sha256Of(*bytes), sha256))
        bytes.reset();
    return bytes;
}

// What runs is a copy that no other user can change.
std::string StartInstaller(const UPDATE_FILE& file)
{
    const std::optional<std::string> bytes = ReadUnchanged(file.path, file.sha256);
    if (!bytes)
        return GetText("TXT_UPDATE_CHANGED");
    const std::string folder = MakePrivateFolder(), copy = JoinPath(folder, kInstaller);
    if (folder.empty() || !ReplaceWholeFile(copy, *bytes) || !MakeExecutable(copy))
        return GetText("TXT_UPDATE_NO_ROOM") + "\n" + LastFileError();
    const std::string error = StartProgram(copy, {});
    if (!error.empty())
        RemoveFile(copy);
    return error;
}
} // namespace

// The manuals stay: he may still be unpacking them.
void CUpdater::RemoveDownloads()
{
    for (const char* const name : {kInfoFile, kInstaller})
        RemoveFile(Local(name));
}

// ---- What the server publishes

void CUpdater::FetchInfo(int tries, int pause)
{
    m_tries = tries;
    m_pause = pause;
    m_hasInfo = false;
    DownloadServerInfo();
}

void CUpdater::DownloadServerInfo()
{
    KillTimer(kRetryTimer);
    RemoveFile(Local(kInfoFile));
    m_download = std::make_unique<Download>();
    m_download->Start(OnServer("high_version/") + kInfoFile, Local(kInfoFile), CIniFile::kLimit);
    SetTimer(kWatchTimer, 100);
}

void CUpdater::OnTimer(int id)
{
    if (id == kRetryTimer)
        return DownloadServerInfo();
    if (m_download->GetState() == Download::State::Running)
        return;
    m_hasInfo = false;
    m_error = m_download->Error();
    if (m_download->GetState() == Download::State::Done) {
        const std::optional<std::string> bytes = ReadUnchanged(Local(kInfoFile), m_download->Sha256());
        m_hasInfo = bytes.has_value();
        if (bytes)
            m_info.ParseBuffer(*bytes);
        else
            m_error = GetText("TXT_UPDATE_CHANGED");
    }
    Stop();
    if (!m_hasInfo && --m_tries > 0)
        SetTimer(kRetryTimer, m_pause);
    else if (m_quiet && CheckUpdateVersion())
        OfferProgram();
}

void CUpdater::Stop()
{
    KillTimer(kWatchTimer);
    KillTimer(kRetryTimer);
    m_download.reset();
}

CUpdater::Answer CUpdater::AwaitInfo()
{
    m_quiet = false;
    m_error = GetText("TXT_UPDATE_NO_SERVER");
    if (!g_Setup.UpdateServer.empty()) {
        m_error = GetText("TXT_UPDATE_TOO_SLOW");
        FetchInfo(3, 1000);
        constexpr int kHalfAMinute = 600; // ticks
        const HubWindows::End end = CProgressDlg(GetText("TXT_UPDATE_CHECK"), kHalfAMinute, [this] {
                                        return !m_download && !HasTimer(kRetryTimer);
                                    }).DoModal(&m_main);
        Stop();
        if (end == HubWindows::End::Cancelled)
            return Answer::Cancelled;
        if (m_hasInfo)
            return Answer::Came;
    }
    ShowMessageNow(GetText("TXT_UPDATE_CHECK_FAIL") + "\n" + m_error);
    return Answer::Failed;
}

bool CUpdater::CheckUpdateVersion() const
{
    return m_hasInfo && !m_info.GetString(kMain, KeyOfLanguage("FILE_NAME")).empty() &&
           m_info.GetString(kMain, "FILE_VERSION", kVersion) != kVersion;
}

// ---- The three occasions

void CUpdater::CheckQuietly()
{
    if (g_Setup.UpdateServer.empty())
        return;
    m_quiet = true;
    if (!std::exchange(m_checked, true))
        FetchInfo(5, 2000);
    else if (CheckUpdateVersion())
        OfferProgram();
}

void CUpdater::RunProgramUpdate()
{
    const Answer answer = AwaitInfo();
    if (answer == Answer::Came && CheckUpdateVersion())
        return OfferProgram();
    if (answer == Answer::Came)
        ShowMessageNow(m_info.GetString(kMain, "FILE_VERSION").empty() // a maintenance page, say
                           ? GetText("TXT_UPDATE_CHECK_FAIL") + "\n" + GetText("TXT_UPDATE_NO_VERSION")
                           : GetText("TXT_UPDATE_LATEST"));
    if (answer != Answer::Cancelled)
        m_main.Post(kCloseMessage);
}

void CUpdater::OfferProgram()
{
    if (g_bRecording) // the installation would end it
        return;
    if (std::exchange(m_offering, true)) // two windows would load into one file
        return;
    const UPDATE_FILE file = {OnServer("high_version/VARO_Install_" + GetText("TXT_LANG") + ".ext"),
                              Local(kInstaller),
                              m_info.GetString(kMain, KeyOfLanguage("FILE_SHA256")),
                              m_info.GetString(kMain, "FILE_VERSION"),
                              "TXT_UPDATE_NEWVERSION",
                              "TXT_UPDATE_RESTART",
                              500};
    g_UpdateAccepted = CUpdateControl(file).DoModal(&m_main);
    m_offering = false;
    if (g_UpdateAccepted)
        EndIfStarted(StartInstaller(file));
}

void CUpdater::RunManualDownload()
{
    if (AwaitInfo() != Answer::Came)
        return;
    // There are two archives, so a server that has both names a second hash.
    const std::string hash = m_info.GetString(kMain, "HELP_SHA256");
    const UPDATE_FILE file = {OnServer(IsKorean() ? "Help/KOR/" : "Help/ENG/") + kManuals,
                              Local(kManuals),
                              IsKorean() ? hash : m_info.GetString(kMain, "HELP_SHA256_ENG", hash),
                              "",
                              "TXT_UPDATE_NEWPDF",
                              "TXT_UPDATE_UNZIP",
                              300};
    g_UpdateAccepted = CUpdateControl(file).DoModal(&m_main);
    if (g_UpdateAccepted)
        EndIfStarted(ReadUnchanged(file.path, file.sha256) ? OpenDocument(file.path) : GetText("TXT_UPDATE_CHANGED"));
}

void CUpdater::EndIfStarted(const std::string& error)
{
    if (error.empty())
        m_main.Post(kCloseMessage);
    else
        MessageBoxF("%s", error.c_str());
}
