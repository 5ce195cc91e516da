#include "proto/Services.h"

#include "common/TextTable.h"
#include "platform/core/File.h"
#include "proto/CommandState.h"
#include "proto/Model.h"
#include "proto/ModelList.h"
#include "proto/ProtoParser.h"
#include "proto/ReportTemplates.h"
#include "proto/TransferState.h"

#include <algorithm>
#include <utility>

namespace
{
// The read ends by itself. But a unit may answer each of its requests with all data, and those of many units last long.
constexpr int kInfoTicks = 3000;
} // namespace

void Services::OnProductInfoEnded()
{
    if (g_ItrAfterProductInfo)
        Post(kNextReport);
    else if (g_ModelInfoPending)
        Post(kNextModelList);
}

Param Services::OnMessage(int step, Param, Param)
{
    if (m_nProgress > 0) {
        m_nNext = step;
    } else if (step == kNextReport) {
        SaveItrReport();
    } else if (step == kNextModelList) {
        g_ModelInfoPending = 0;
        ExportSerialListCsv(g_ModelInfoPath);
    }
    return 0;
}

void Services::EndAll()
{
    if (AnyTransfer() || g_ItrAfterProductInfo) // the report that was to follow, too
        g_TransferFailed = kUnitSilent;
    EndTransfers();
    g_IduOpTimeRead = g_IduOpTimeIndex = 0;
    DropAll();
}

// Records and pages come through the outdoor unit alone. `unknown`: the key of what the engineer is told where the
// model has none. False: he has been told.
bool Services::CanTransfer(Feature feature, const char* unknown) const
{
    const char* refusal = nullptr;
    if (g_bPlayback || g_bNoLink)
        refusal = "TXT_NO_COMMAND_PLAYBACK";
    else if (!CurrentModel().Has(feature))
        refusal = unknown;
    else if (!m_hub.CurrentController()) // the model has just been chosen, and the unit is being asked
        refusal = "TXT_NO_COMMAND_LINK_DOWN";
    else if (g_Setup.bIduLink && CurrentModel().protocol.iduLine != IduLine::AsUnit)
        refusal = "TXT_ODU_LINK_ONLY";
    if (refusal)
        TellText(refusal);
    return !refusal;
}

// The dialog opens among the templates.
std::string Services::AskFile(const char* extension, HubWindows::OldFile old) const
{
    const std::string path = m_hub.Windows().AskFile(extension, old);
    const auto isChosen = [&](const char* name) { return IsSameFile(path, JoinPath(ProgramFolder(), name)); };
    if (std::ranges::none_of(kReportTemplates, isChosen))
        return path;
    TellText("TXT_FILE_IS_TEMPLATE", path);
    return "";
}

// Shows the progress until the transfer has ended. True: it has come to its end, and the file is written. Else the
// engineer has been told; about his file with the text of the key `unfinished`. `grown`: one that keeps what has come.
bool Services::RunTransfer(const char* text, int ticks, const char* unfinished, const std::string& grown)
{
    ++m_nProgress;
    const HubWindows::End end = m_hub.Windows().ShowProgress(text, ticks, [] { return !AnyTransfer(); });
    --m_nProgress;
    // The last reply may have come between the window's last look and its end.
    const bool brokenOff = end != HubWindows::End::Done && AnyTransfer();
    const bool silent = g_TransferFailed == kUnitSilent || (brokenOff && end == HubWindows::End::TimeUp);
    if (end != HubWindows::End::Done) {
        EndTransfers();
        // What the transfer has asked for last is no page. The data go on at once.
        m_hub.m_CommPort.Ring().Clear();
        m_hub.SendIdentifyRequest();
    }
    std::string told = silent ? GetText("TXT_TRANSFER_TIMEOUT") : "";
    if ((silent || brokenOff) && unfinished)
        told += (silent ? "\n" : "") + GetText(unfinished) + (FileExists(grown) ? '\n' + grown : "");
    if (!told.empty())
        MessageBoxF("%s", told.c_str());
    if (m_nNext)
        Post(std::exchange(m_nNext, 0));
    return !silent && !brokenOff && g_TransferFailed != kFileNotWritten;
}

// What was to follow does not come either.
void Services::EndTransfers()
{
    g_BlackBoxMode = g_ItrMode = g_ProductInfoRead = g_ItrInfoRead = 0;
    g_ProductInfoPage = g_ItrAfterProductInfo = g_ModelInfoPending = m_nNext = 0;
}

void Services::SaveBlackBox()
{
    if (!CanTransfer(Feature::BlackBox, "TXT_NO_BLACK_BOX") || RefusedWhileForcing())
        return;
    const std::string path = AskFile("CSV", HubWindows::OldFile::AddedTo);
    if (path.empty())
        return;
    g_BlackBoxPath = path;
    g_BlackBoxMode = 1;
    g_BlackBoxSubPage = g_BlackBoxRecord = g_TransferFailed = 0;
    // The link has gone on behind the file dialog, and may have got another controller.
    if (Controller* controller = m_hub.CurrentController(); !controller || !controller->StartBlackBox()) {
        g_BlackBoxMode = 0;
        TellText("TXT_NO_BLACK_BOX");
        return;
    }
    if (RunTransfer("Now saving Black box data", CurrentModel().BlackBoxTicks(), "TXT_BLACK_BOX_INCOMPLETE", path))
        TellText(g_TransferFailed == kSlaveSilent ? "TXT_BLACK_BOX_GAPS" : "TXT_FILE_SAVED", path);
}

void Services::SaveItrReport()
{
    if (m_bAskingReport)
        return;
    if (const Decoder* decoder = m_hub.CurrentDecoder(); decoder && decoder->AutoTestRuns()) {
        TellText("TXT_AUTO_TEST_NOTE");
        return;
    }
    if (!CanTransfer(Feature::Report, "TXT_NO_REPORT") || RefusedWhileForcing())
        return;
    const bool begun = g_ItrAfterProductInfo;
    m_bAskingReport = true;
    const std::string path = AskFile("HTML", HubWindows::OldFile::Replaced);
    m_bAskingReport = false;
    const bool lost = begun && !std::exchange(g_ItrAfterProductInfo, 0); // the link, behind the dialog
    g_TransferFailed = 0;
    if (path.empty())
        return;
    if (lost) {
        TellText("TXT_TRANSFER_TIMEOUT", GetText("TXT_REPORT_NOT_SAVED"));
        return;
    }
    g_ItrPath = path;
    g_ItrMode = 1;
    if (Controller* controller = m_hub.CurrentController(); !controller || !controller->StartItrReport()) {
        g_ItrMode = 0;
        TellText("TXT_NO_REPORT");
        return;
    }
    if (RunTransfer("Now saving ITR data", CurrentModel().ReportTicks(), "TXT_REPORT_NOT_SAVED"))
        TellText("TXT_FILE_SAVED", path);
}

bool Services::RequestProductInfo()
{
    Controller* controller = m_hub.CurrentController();
    if (!controller || g_Setup.bIduLink || !CurrentModel().Has(Feature::ProductInfo | Feature::InfoBeforeReport))
        return false;
    g_ProductInfoRead = 1;
    g_ProductInfoPage = 100;
    g_TransferFailed = 0;
    if (!controller->StartProductInfo())
        g_ProductInfoRead = g_ProductInfoPage = 0;
    return g_ProductInfoRead;
}

void Services::ReadProductInfo()
{
    if (!CanTransfer(Feature::InfoBeforeReport, "TXT_NO_REPORT") || RefusedWhileForcing())
        return;
    ClearReportedTexts(); // the cable may have been moved to a like unit
    g_ItrAfterProductInfo = 1;
    if (RequestProductInfo()) {
        RunTransfer("Receiving ODU data", kInfoTicks, "TXT_REPORT_NOT_SAVED");
    } else {
        g_ItrAfterProductInfo = 0;
        TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
    }
}

void Services::SaveModelInfo()
{
    if (!CanTransfer(Feature::ProductInfo, "TXT_NOT_SUPPORTED_FUCTION_ERR"))
        return;
    const std::string path = AskFile("CSV", HubWindows::OldFile::AddedTo);
    if (path.empty())
        return;
    ClearReportedTexts();
    g_ModelInfoPath = path;
    g_ModelInfoPending = 1;
    if (RequestProductInfo()) {
        RunTransfer("Now saving Model Info data", kInfoTicks);
    } else {
        g_ModelInfoPending = 0;
        TellText("TXT_NOT_SUPPORTED_FUCTION_ERR");
    }
}

bool Services::RequestOduInfo()
{
    Controller* controller = m_hub.CurrentController();
    return controller && !g_Setup.bIduLink && CurrentModel().Has(Feature::OduInfo) && controller->StartOduInfo();
}

bool Services::RequestIduOpTime()
{
    Controller* controller = m_hub.CurrentController();
    if (!controller || g_Setup.bIduLink || !CurrentModel().Has(Feature::IduInfo))
        return false;
    g_IduOpTimeRead = g_IduOpTimeIndex = 1;
    if (!controller->StartIduOpTime())
        EndIduOpTime();
    return g_IduOpTimeRead;
}

void Services::EndProductInfo()
{
    const bool ran = g_ProductInfoRead;
    g_ProductInfoRead = g_ProductInfoPage = 0;
    if (Controller* controller = m_hub.CurrentController(); controller && ran)
        controller->RequestControl();
}

void Services::EndIduOpTime()
{
    const bool ran = g_IduOpTimeRead;
    g_IduOpTimeRead = g_IduOpTimeIndex = 0;
    if (Controller* controller = m_hub.CurrentController(); controller && ran)
        controller->RequestControl(); // what has waited goes on, be it commands or the data
}
