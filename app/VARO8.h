#pragma once

#include "app/MainFrame.h"
#include "app/VAROView.h"
#include "proto/HubWindows.h"

// The program: how it comes up and ends, and what the hub asks of the engineer.
//
//     CVARO8 varo;
//     if (varo.InitInstance())
//         application.Run();
class CVARO8 : public HubWindows
{
public:
    ~CVARO8() override { ExitInstance(); }

    // Texts, settings, run mode, link and main window. False: it cannot go on, and the engineer knows why.
    bool InitInstance();
    void ExitInstance(); // also at the end of the object

    CVAROView& View() { return m_view; }
    CMainFrame& Frame() { return m_frame; }

    bool ChooseModel() override;
    End ShowProgress(const std::string& text, int ticks, const std::function<bool()>& done) override;
    std::string AskFile(const std::string& extension, OldFile old) override;
    void RunManualDownload() override;
    void RunProgramUpdate() override;
    void ToggleOduControl() override;
    void CloseControlWindows() override;
    void CloseProgram() override;

private:
    void OnClose();

    CMainFrame m_frame;
    CVAROView m_view;
    bool m_closing = false; // its boxes are open
};
