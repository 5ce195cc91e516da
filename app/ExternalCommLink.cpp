#include "app/ExternalCommLink.h"

#include "app/ExportReply.h"
#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "tools/ToolLooks.h"

namespace
{
using Dialog = ExternalCommLink;
constexpr ZtLook kTroubleLook{.font = {Face::Sans, 9, 600}, .text = Look::kAlert, .align = kAlignLines};
constexpr ZtLook kClientLook{.font = {Face::Sans, 10, 700}, .text = Look::kText, .align = kAlignMiddle};
constexpr ZtLook kButtonLook = ButtonLook(IDB_DIALOG_START_BT);

constexpr ZtRow kRows[] = {
    {ZtKind::Label, 0, Rect::At(20, 46, 70, 24), &ToolLook::kLeftCaption, "Server IP"},
    {ZtKind::Edit, Dialog::kAddress, Rect::At(96, 46, 284, 24), &kFieldLook, "127.0.0.1"},
    {ZtKind::Label, 0, Rect::At(20, 78, 70, 24), &ToolLook::kLeftCaption, "Port"},
    {ZtKind::Edit, Dialog::kPort, Rect::At(96, 78, 90, 24), &kFieldLook, "61000"},
    {ZtKind::Label, 0, Rect::At(20, 110, 70, 24), &ToolLook::kLeftCaption, "Client IP"},
    {ZtKind::Label, Dialog::kClient, Rect::At(96, 110, 284, 24), &kClientLook},
    {ZtKind::Label, Dialog::kTrouble, Rect::At(20, 140, 370, 34), &kTroubleLook},
    {ZtKind::Button, Dialog::kListen, Rect::At(106, 180, 0, 0), &kButtonLook, "TXT_EXPORT_START"},
    {ZtKind::Button, Dialog::kDisconnect, Rect::At(204, 180, 0, 0), &kButtonLook, "TXT_EXPORT_STOP"},
};
} // namespace

void ExternalCommLink::OnCreate()
{
    SetGround(Size{400, 224}, GetText("TXT_MENU7_6_EXPORT"), {.minimise = 0});
    AddAll(kRows);
    SetEnterButton(kListen);
    m_server.onClient = [this] { ShowState(); };
    m_server.onData = [this](std::string_view) { OnReceive(); };
    ShowState();
}

void ExternalCommLink::OnCommand(int number)
{
    if (number == kListen) {
        Listen();
    } else if (number == kDisconnect) {
        m_server.Close();
        ShowState();
    }
    CToolDialog::OnCommand(number);
}

void ExternalCommLink::Listen()
{
    const int port = ParseInt(m_sheet.Edit(kPort).GetText());
    if (port < 1 || port > 65'535)
        ShowState("Please check the port number.");
    else if (!m_server.Listen(port, std::string(Trim(m_sheet.Edit(kAddress).GetText()))))
        ShowState("Unable to Listen on that port,please try another port\n" + m_server.Error());
    else
        ShowState();
}

void ExternalCommLink::OnReceive()
{
    if (!m_server.Send(BuildExportReply()))
        ShowState(GetText("TXT_EXPORT_UNREAD"));
}

void ExternalCommLink::ShowState(std::string_view trouble)
{
    const bool listens = m_server.Port() != 0;
    m_sheet.Label(kClient).SetText(m_server.HasClient() ? m_server.ClientName()
                                   : listens            ? "Listening For Connections!!!"
                                                        : "");
    m_sheet.Label(kTrouble).SetText(trouble);
    for (const int idleOnly : {kAddress, kPort, kListen})
        m_sheet.Any(idleOnly)->Enable(!listens);
    m_sheet.Button(kDisconnect).Enable(listens);
}
