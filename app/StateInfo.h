#pragma once

#include "proto/ItemPosting.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtSheet.h"

#include <vector>

// The panel at the right of the main window: what the outdoor unit does and is, the site, and the state of the link.
// Controllers, recorder and player reach it with PostToStatus. A press on the error opens the manual at its page.
class CStateInfo : public CZtDialog
{
public:
    // Items of group 1, section 6. 0: taken.
    std::uint32_t ShowInfoItem(ITEM_MSG& item);
    // Another one comes, and must not stand under the error and the versions of the last one.
    void ForgetUnit();

    static constexpr int kCaptions = 100, kFields = 200, kLines = 300; // first numbers of the labels

protected:
    void OnCreate() override;
    void OnDestroy() override;
    Param OnMessage(int message, Param a, Param b) override;
    void OnTimer(int id) override;
    bool OnPress(const Pointer& p) override;

private:
    void ShowLink(int code);
    void SetStatusLine(const std::string& text, bool on);

    ZtSheet m_labels;
    std::vector<std::string> m_lines; // below the state of the link
    int m_nCommErrors = 0;            // since the last good frame
    bool m_bBlinkOn = true;
};
