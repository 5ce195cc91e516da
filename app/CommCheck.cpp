#include "app/CommCheck.h"

#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "res/Looks.h"

namespace
{
constexpr int kQueueTimer = 1000;
constexpr int kLinkGroup = 17;

constexpr ZtLook kCaption{.font = {Face::Sans, 9, 600}, .text = 0xC8C8C8, .align = kAlignMiddle};
constexpr ZtLook kButtonLook = ButtonLook(IDB_DIALOG_FDD_BT);
constexpr ZtLook kLogLook{
    .font = {Face::Sans, 10, 400}, .text = kWhite, .ground = Look::kDark, .insets = {10, 10, 10, 0}};

constexpr ZtRow kRows[] = {
    {ZtKind::Button, CCommCheck::kClose, Rect::At(474, 5, 0, 0), &kCloseLook},
    {ZtKind::Button, CCommCheck::kOk, Rect::At(423, 40, 0, 0), &kButtonLook, "TXT_BTN_OK"},
    {ZtKind::Button, CCommCheck::kClear, Rect::At(423, 71, 0, 0), &kButtonLook, "TXT_BTN_CLEAR"},
    {ZtKind::Button, CCommCheck::kRun, Rect::At(423, 102, 0, 0), &kButtonLook},
    {ZtKind::Label, 1, Rect::At(13, 40, 20, 20), &kCaption, "Rx"},
    {ZtKind::Label, 2, Rect::At(221, 40, 20, 20), &kCaption, "Tx"},
    {ZtKind::Label, CCommCheck::kQueue, Rect::At(423, 400, 72, 20), &kCaption, "C : 0"},
};
} // namespace

void CCommCheck::OnCreate()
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

void CCommCheck::SetRunning(bool running)
{
    m_running = running;
    m_sheet.Button(kRun).SetText(GetText(running ? "TXT_BTN_STOP" : "TXT_BTN_START"));
}

std::uint32_t CCommCheck::RouteItem(ITEM_MSG& item)
{
    if (item.nGroup != kLinkGroup)
        return item.SetFlags(kBadGroup);
    if (m_running) {
        if (item.nCode != 1 && item.nCode != 2)
            return item.SetFlags(kNoColumn);
        (item.nCode == 1 ? m_received : m_sent).LogPrintf("%s\n\n", item.GetText().c_str());
    }
    return item.SetFlags(0);
}

void CCommCheck::OnShow(bool shown)
{
    CZtDialog::OnShow(shown);
    if (shown)
        SetTimer(kQueueTimer, 300);
    else
        KillTimer(kQueueTimer);
}

void CCommCheck::OnTimer(int)
{
    m_sheet.Label(kQueue).SetText(Format("C : %d", g_ItemQueue.GetCount()));
}

void CCommCheck::OnCommand(int number)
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
