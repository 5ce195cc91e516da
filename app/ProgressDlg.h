#pragma once

#include "proto/HubWindows.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"

// Runs while the units send something that takes long.
//
//     switch (CProgressDlg("Now saving black box data", 1600, done).DoModal(owner))
class CProgressDlg : public CZtDialog
{
public:
    // Asks `done` at each tick of 50 ms; after `ticks` of them the time is up.
    CProgressDlg(std::string text, int ticks, std::function<bool()> done);
    HubWindows::End DoModal(Window* owner);

    enum Number : int { kCancel = 2, kText = 3407, kBar };

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    void OnTimer(int id) override;
    void OnPaint(Canvas& canvas) override;

private:
    std::string m_text;
    int m_ticks;
    int m_tick = 0;
    std::function<bool()> m_isDone;
    bool m_done = false, m_timeUp = false;
    ZtSheet m_sheet;
};
