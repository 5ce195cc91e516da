#include "app/CommMonitor.h"

#include "app/DialogLooks.h"
#include "common/TextTable.h"
#include "platform/core/Text.h"

namespace
{
constexpr int kQueueTimer = 1000;
constexpr int kLinkGroup = 17;
constexpr std::uint32_t kBadCode = 0x08000000;

constexpr ZtLook kCaption{.font = {Face::Sans, 9, 600}, .text = 0xC8C8C8, .align = kAlignMiddle};
constexpr ZtLook kButtonLook{.picture = IDB_DIALOG_FDD_BT, .faces = 2, .font = {Face::Sans, 10, 500}, .text = kWhite};
constexpr ZtLook kLogLook{.font = {Face::Sans, 10, 400}, .text = kWhite, .ground = 0x474747, .insets = {10, 10, 10, 0}};

constexpr ZtRow kRows[] = {
    {ZtKind::Button, CCommMonitor::kClose, Rect::At(474, 5, 0, 0), &kCloseLook},
    {ZtKind::Button, CCommMonitor::kOk, Rect::At(423, 40, 0, 0), &kButtonLook, "TXT_BTN_OK"},
    {ZtKind::Button, CCommMonitor::kClear, Rect::At(423, 71, 0, 0), &kButtonLook, "TXT_BTN_CLEAR"},
    {ZtKind::Button, CCommMonitor::kRun, Rect::At(423, 102, 0, 0), &kButtonLook},
    {ZtKind::Label, 1, Rect::At(13, 40, 20, 20), &kCaption, "Rx"},
    {ZtKind::Label, 2, Rect::At(221, 40, 20, 20), &kCaption, "Tx"},
    {ZtKind::Label, CCommMonitor::kQueue, Rect::At(423, 400, 72, 20), &kCaption, "C : 0"},
};
} // namespace

void CCommMonitor::OnCreate()
{
    SetTitle(GetText("TXT_PIC_COMMCHECK"));
    SetBkImage(IDB_DIALOG_COMM_BG);
    m_sheet.Create(*this, kRows, GetText);
    m_received.Create(kReceived, this, {35, 40, 199, 424}, kLogLook);
    m_sent.Create(kSent, this, {243, 40, 407, 424}, kLogLook);
    for (CZtLogEdit* const log : {&m_received, &m_sent}) {
        log->LimitText(10000);
        ZtLoadScroll(*log, IDB_COMSCR_SCROLLBAR);
    }
    SetRunning(true);
}

void CCommMonitor::SetRunning(bool running)
{
    m_running = running;
    m_sheet.Button(kRun).SetText(GetText(running ? "TXT_BTN_STOP" : "TXT_BTN_START"));
}

void CCommMonitor::RouteItem(ITEM_MSG& item)
{
    if (item.nGroup != kLinkGroup) {
        item.SetFlags(kBadGroup);
        return;
    }
    if (m_running) {
        if (item.nCode != 1 && item.nCode != 2) {
            item.SetFlags(kBadCode);
            return;
        }
        (item.nCode == 1 ? m_received : m_sent).LogPrintf("%s\n\n", item.GetText().c_str());
    }
    item.SetFlags(0);
}

void CCommMonitor::OnShow(bool shown)
{
    CZtDialog::OnShow(shown);
    if (shown)
        SetTimer(kQueueTimer, 300);
    else
        KillTimer(kQueueTimer);
}

void CCommMonitor::OnTimer(int)
{
    m_sheet.Label(kQueue).SetText(Format("C : %d", g_ItemQueue.GetCount()));
}

void CCommMonitor::OnCommand(int number)
{
    switch (number) {
    case kClose:
    case kOk:
        Post(kCloseMessage);
        break;
    case kClear:
        m_received.Clear();
        m_sent.Clear();
        break;
    case kRun:
        SetRunning(!m_running);
        break;
    }
}
