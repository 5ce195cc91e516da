#pragma once

#include "platform/ui/Net.h"
#include "tools/ToolDialog.h"

// The export server: answers whatever its one TCP client sends with the text of ExportReply.h. It goes on while its
// window is hidden, and asks for no password: so it listens on this computer alone unless told otherwise.
class ExternalCommLink : public CToolDialog
{
public:
    enum Number : int { kAddress = 5556, kClient, kListen, kDisconnect, kPort, kTrouble };

protected:
    void OnCreate() override;
    void OnCommand(int number) override;

private:
    void Listen();
    void OnReceive();
    void ShowState(std::string_view trouble = {});

    ServerSocket m_server;
};
