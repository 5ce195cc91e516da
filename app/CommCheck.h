#pragma once

#include "proto/ItemPosting.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtLogEdit.h"
#include "ztlib/ZtSheet.h"

// The bytes that the link receives and sends, as text. Logs from its creation on, hidden or not, until it is stopped.
class CCommCheck : public CZtDialog
{
public:
    std::uint32_t RouteItem(ITEM_MSG& item); // group 17; 0: taken

    enum Number : int { kClose = 1501, kOk, kClear, kRun, kReceived, kSent, kQueue = 100 };

protected:
    void OnCreate() override;
    void OnShow(bool shown) override;
    void OnCommand(int number) override;
    void OnTimer(int id) override;

private:
    void SetRunning(bool running);

    ZtSheet m_sheet;
    CZtLogEdit m_received, m_sent;
    bool m_running = false;
};
