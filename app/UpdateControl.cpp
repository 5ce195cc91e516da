#include "app/UpdateControl.h"

#include "common/TextTable.h"
#include "platform/core/File.h"
#include "res/Looks.h"
#include "ztlib/ZtDraw.h"

namespace
{
using Dialog = CUpdateControl;
constexpr int kProgressTimer = 1504, kTick = 200; // ms
constexpr std::int64_t kLargestFile = std::int64_t(1) << 30;
constexpr Rect kBarPlace = Rect::At(29, 46, 311, 3), kDetailPlace = Rect::At(8, 38, 354, 20);

constexpr ZtLook kTextLook{.font = {Face::Sans, 9, 600}, .text = kWhite};
constexpr ZtLook kDetailLook{.font = {Face::Sans, 8, 400}, .text = 0xD0D0D0};
constexpr ZtLook kTrackLook{.picture = IDB_DIALOG_UPDATE_STATE_BG};
constexpr ZtLook kBarLook{.picture = IDB_DIALOG_UPDATE_PROGRESS};
constexpr ZtLook kOkLook{.picture = IDB_DIALOG_UPDATE_BT_OK, .faces = 3};
constexpr ZtLook kCancelLook{.picture = IDB_DIALOG_UPDATE_BT_CANCEL, .faces = 3};

constexpr ZtRow kRows[] = {
    {ZtKind::Label, Dialog::kText, Rect::At(1, 14, 368, 24), &kTextLook},
    {ZtKind::Label, Dialog::kDetail, kDetailPlace, &kDetailLook},
    {ZtKind::Label, Dialog::kTrack, Rect::At(27, 44, 0, 0), &kTrackLook},
    {ZtKind::Label, Dialog::kBar, kBarPlace, &kBarLook},
    {ZtKind::Button, Dialog::kOk, Rect::At(114, 65, 0, 0), &kOkLook},
    {ZtKind::Button, Dialog::kCancel, Rect::At(192, 65, 0, 0), &kCancelLook},
};
} // namespace

bool CUpdateControl::DoModal(Window* owner)
{
    const bool accepted = CreatePopup(owner, 0, 0, false, true) && RunModal() != 0;
    DestroyWindow();
    m_download.Cancel();
    if (!accepted)
        RemoveFile(m_file.path);
    return accepted;
}

void CUpdateControl::OnCreate()
{
    SetTitle("VARO Update");
    SetBkImage(IDB_DIALOG_UPDATE_BG);
    m_sheet.Create(*this, kRows);
    Ask(m_file.offer, m_file.url);
}

// Settings may come from somebody else, and with them the server and all texts. So it stands there before he says yes,
// and in front of them.
void CUpdateControl::Ask(const char* question, const std::string& url)
{
    const auto fits = [](const std::string& text) {
        return MeasureText(text, kDetailLook.font).width <= kDetailPlace.Width() * 3 / 5;
    };
    std::string host = HostOf(url), rest = host;
    while (!fits(host)) // its end tells whose it is
        host = "\u2026" + rest.erase(0, 1);
    std::string detail = "https://" + host;
    if (!m_file.version.empty())
        detail += "   " + GetText("TXT_UPDATE_VERSION") + " " + m_file.version;
    m_sheet.Label(kText).SetText(GetText(question));
    ShowDetail(detail);
}

// A line of text, or else the progress.
void CUpdateControl::ShowDetail(const std::string& text)
{
    m_sheet.Label(kDetail).SetText(ZtShortenText(text, kDetailLook.font, kDetailPlace.Width()));
    for (const int progress : {kTrack, kBar})
        m_sheet.Any(progress)->Show(text.empty());
}

void CUpdateControl::OnCommand(int number)
{
    if (number == kCancel || m_failed)
        EndModal(0);
    else if (m_download.GetState() == Download::State::Idle)
        Load();
    else if (!HasTimer(kProgressTimer)) // he has been told that it is there
        EndModal(1);
}

void CUpdateControl::Load()
{
    if (m_file.sha256.empty())
        return Fail(GetText("TXT_UPDATE_NO_HASH"));
    RemoveFile(m_file.path);
    m_download.Start(m_file.url, m_file.path, kLargestFile, m_file.sha256);
    m_sheet.Label(kText).SetText(GetText("TXT_UPDATE_LOADING"));
    m_sheet.Label(kBar).Resize({0, kBarPlace.Height()});
    ShowDetail("");
    m_sheet.Button(kOk).Enable(false);
    SetTimer(kProgressTimer, kTick);
}

void CUpdateControl::OnTimer(int)
{
    const int timePercent = ++m_ticks * kTick / (10 * m_file.seconds);
    if (m_download.GetState() == Download::State::Failed)
        return Fail(m_download.Error());
    if (m_download.GetState() == Download::State::Done) {
        KillTimer(kProgressTimer);
        m_sheet.Button(kOk).Enable();
        return Ask(m_file.ready, m_download.Source());
    }
    if (timePercent >= 100)
        return Fail(GetText("TXT_UPDATE_TOO_SLOW"));
    const int percent = m_download.Percent() >= 0 ? m_download.Percent() : timePercent;
    m_sheet.Label(kBar).Resize({kBarPlace.Width() * percent / 100, kBarPlace.Height()});
}

void CUpdateControl::Fail(const std::string& reason)
{
    m_failed = true;
    KillTimer(kProgressTimer);
    m_download.Cancel();
    m_sheet.Label(kText).SetText(GetText("TXT_UPDATE_CHECK_FAIL"));
    ShowDetail(reason);
    m_sheet.Button(kCancel).Show(false);
    m_sheet.Button(kOk).Move({153, 65});
    m_sheet.Button(kOk).Enable();
}
