#pragma once

#include "common/IniFile.h"
#include "platform/ui/Net.h"
#include "platform/ui/Window.h"

#include <functional>

// Asks the update server of the settings what it publishes, and offers that. Without a server nothing is loaded.
// A file is started or opened only when it has the SHA-256 that server_info.ini names. VARO then ends.
class CUpdater : public Receiver
{
public:
    explicit CUpdater(Window& mainWindow) : m_main(mainWindow) {}

    static void RemoveDownloads(); // of an earlier run
    void CheckQuietly();           // while monitoring: shows nothing but a new version
    void RunProgramUpdate();
    void RunManualDownload();
    // VARO ends now: starts the installer that he has accepted. False, and told, when that fails.
    bool InstallAccepted();
    void Stop();

protected:
    void OnTimer(int id) override;

private:
    enum Timer : int { kWatchTimer, kRetryTimer };

    void FetchInfo(int tries, int pause);
    void DownloadServerInfo();
    enum class Answer { Came, Failed, Cancelled };
    Answer AwaitInfo();
    bool CheckUpdateVersion() const; // true: another one is published for our language
    void OfferProgram();

    Window& m_main;
    std::unique_ptr<Download> m_download; // while it runs
    CIniFile m_info;
    bool m_hasInfo = false, m_quiet = false, m_checked = false, m_offering = false;
    int m_tries = 0, m_pause = 0;
    std::function<std::string()> m_install; // tells an error
    std::string m_error;
};
