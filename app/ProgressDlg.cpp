#include "app/ProgressDlg.h"

#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/TransferState.h"
#include "res/Looks.h"

#include <utility>

namespace
{
constexpr Size kSize = {300, 108};
constexpr Rect kBarPlace = Rect::At(19, 42, 262, 11);

// Slow while the units are busy. Afterwards the rest of the bar runs through on a tenth of the scale.
enum Timer : int { kSlow = 1, kFast = 10 };

constexpr ZtLook kTextLook{.font = {Face::Sans, 9, 600}, .text = Look::kText, .align = kAlignMiddle};
constexpr ZtLook kBarLook{.picture = IDB_DATA_PROGRESS, .faces = 1};
constexpr ZtLook kButtonLook = ButtonLook(IDB_DIALOG_START_BT);

constexpr ZtRow kRows[] = {
    {ZtKind::Label, CProgressDlg::kText, Rect::At(18, 14, 264, 20), &kTextLook},
    {ZtKind::Label, CProgressDlg::kBar, kBarPlace, &kBarLook},
    {ZtKind::Button, CProgressDlg::kCancel, Rect::At(105, 66, 0, 0), &kButtonLook, "TXT_BTN_CANCEL"},
};
} // namespace

CProgressDlg::CProgressDlg(std::string text, int ticks, std::function<bool()> done)
    : m_text(std::move(text)), m_ticks(ticks), m_isDone(std::move(done))
{
}

HubWindows::End CProgressDlg::DoModal(Window* owner)
{
    m_tick = 0;
    m_done = m_timeUp = false;
    if (CreatePopup(owner, kSize.width, kSize.height, false, true)) {
        SetTimer(kSlow, 50);
        RunModal();
        DestroyWindow();
    }
    return m_done ? HubWindows::End::Done : m_timeUp ? HubWindows::End::TimeUp : HubWindows::End::Cancelled;
}

void CProgressDlg::OnCreate()
{
    SetTitle("VARO");
    SetBkColor(Look::kPage);
    SetBorder(1, Look::kText);
    m_sheet.Create(*this, kRows, GetText);
    m_sheet.Label(kText).SetText(m_text + "...............");
    m_sheet.Label(kBar).Resize({0, kBarPlace.Height()});
}

void CProgressDlg::OnPaint(Canvas& canvas)
{
    CZtDialog::OnPaint(canvas);
    canvas.Fill({0, 0, Inside().right, 4}, Look::kAccent);
    canvas.Fill(kBarPlace, kWhite);
    canvas.Frame(kBarPlace, -1, Look::kEdge);
}

void CProgressDlg::OnCommand(int number)
{
    if (number == kCancel)
        EndModal(0);
}

void CProgressDlg::OnTimer(int id)
{
    if (id == kSlow && m_isDone()) {
        m_done = true;
        KillTimer(kSlow);
        if (g_TransferFailed) { // a full bar would call it done
            EndModal(0);
            return;
        }
        SetTimer(kFast, 10);
        m_ticks /= 10;
        m_tick /= 10;
    }
    if (++m_tick > m_ticks) {
        m_timeUp = true;
        KillTimer(kSlow);
        KillTimer(kFast);
        Pause(100); // so that the full bar is seen
        EndModal(0);
        return;
    }
    const int percent = m_tick * 100 / m_ticks;
    m_sheet.Label(kBar).Resize({kBarPlace.Width() * percent / 100, kBarPlace.Height()});
    m_sheet.Label(kText).SetText(Format("%s...............%d%%", m_text.c_str(), percent));
}
