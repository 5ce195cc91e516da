#pragma once

#include "platform/ui/Net.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"

// A file that the update server publishes.
struct UPDATE_FILE {
    std::string url, path, sha256, version; // no version: none is told
    const char *offer, *ready;              // keys of the texts before and after the download
    int seconds;                            // that it may take
};

// Offers a file, loads and checks it, and asks whether it is to be used.
class CUpdateControl : public CZtDialog
{
public:
    enum Number : int { kText = 1, kDetail, kTrack, kBar, kOk = 1502, kCancel };

    explicit CUpdateControl(UPDATE_FILE file) : m_file(std::move(file)) {}
    // True: the file lies at its path, it is the published one, and the engineer wants it. Else there is none.
    bool DoModal(Window* owner);

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    void OnTimer(int id) override;

private:
    void Ask(const char* question, const std::string& url);
    void ShowDetail(const std::string& text);
    void Load();
    void Fail(const std::string& reason);

    const UPDATE_FILE m_file;
    Download m_download;
    bool m_failed = false;
    int m_ticks = 0;
    ZtSheet m_sheet;
};
