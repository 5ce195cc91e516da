#pragma once

#include "platform/core/Receiver.h"
#include "proto/HubWindows.h"
#include "proto/ModelTable.h"

class CProtoParser;

// The longer reads that the engineer starts from menus and tool windows: the file name, the start of the transfer, its
// progress window, and what follows it. The controller does the asking.
class Services : public Receiver
{
public:
    explicit Services(CProtoParser& hub) : m_hub(hub) {}

    // They run windows of their own and return when these have closed.
    void SaveBlackBox();
    void SaveItrReport();
    void SaveModelInfo();
    void ReadProductInfo(); // before the report of the models that send it first

    // False: the unit cannot be asked.
    bool RequestProductInfo();
    bool RequestOduInfo();
    bool RequestIduOpTime();
    void EndProductInfo();
    void EndIduOpTime();

    void OnProductInfoEnded(); // what has waited for it, follows
    void EndAll();             // the controller goes

protected:
    Param OnMessage(int step, Param, Param) override;

private:
    // Steps that open a window or a file begin after the handling of the present frame.
    enum Next : int { kNothing, kNextReport, kNextModelList };

    bool CanTransfer(Feature feature, const char* unknown) const;
    std::string AskFile(const char* extension, HubWindows::OldFile old) const; // empty: none, or it was refused
    bool RunTransfer(const char* text, int ticks, const char* unfinished = nullptr, const std::string& grown = {});
    void EndTransfers();

    CProtoParser& m_hub;
    bool m_bAskingReport = false;
    int m_nProgress = 0;    // progress windows that are open
    int m_nNext = kNothing; // a step that waits for them to close
};
