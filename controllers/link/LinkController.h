#pragma once

#include "controllers/blackbox/BlackBoxFile.h"
#include "controllers/link/CommandQueue.h"
#include "controllers/link/IduLineTalk.h"
#include "controllers/link/TransferSteps.h"
#include "controllers/report/ReportTable.h"
#include "proto/TransferState.h"

#include <set>

// The files of a class: its tables of BlackBoxes.h and Reports.h. Null: it has no such file.
struct FileTables {
    const BlackBoxTable* blackBox = nullptr;
    const ReportTable* report = nullptr;
};

// What all cores do alike: commands in the place of requests, black box and report step by step, the indoor-unit line,
// and polling again after each of them. A core adds how its frames are read, what is asked next, and its encoders.
class LinkController : public Controller
{
public:
    void Attach(CCommPort& port, Decoder& decoder, ControllerHub& hub) final { m_link.Attach(port, decoder, hub); }

    void OnCommunication() override { m_line.OnFrames(); }
    void OnCommunicationFramed() override { m_line.OnPackets(); }
    bool HasValues() const override { return m_line.HasValues(); }

    void RequestPage(int page) override;
    void RequestControl() override;
    void Restart() final;
    void OnTick() override;

    void SendIDUCommands() override { m_commands.TakeIduCommands(); }
    void RestartIDUCommands() override { m_line.RestartCommands(); }
    bool SendIDUCommandsFramed() override { return m_line.SendNextPacket(); }
    void DropIduCommands(IduUnits units) override { m_iduOrder.Drop(units); }
    bool IduCommandsWait() const override { return m_iduOrder.Unsent().any(); }
    IduUnits UnsentIdus() const override { return m_iduOrder.Unsent(); }
    IduUnits TakeLeftOutIdus() override { return m_iduOrder.TakeLeftOut(); }
    IduUnits LateIdus() const override { return m_iduOrder.Late(); }
    bool ServesIdus() const override;
    bool BuildHruSystemPage() override { return m_commands.TakeHruSystemPage(); }
    bool BuildHruUnitPage() override { return m_commands.TakeHruUnitPage(); }
    bool Serves(EevKind kind) const override { return m_commands.Serves(kind); }
    bool HoldsBack(const SendArea& area) const override;

    bool StartBlackBox() override;
    bool StartItrReport() override;

protected:
    LinkController(const CommandRules& commands, const LineRules& line, FileTables files);

    // An indoor unit without power may not answer, and must not hide those behind it. It is asked once, the first one
    // twice, for it may be asked amid data, and none while commands wait. One that reports is asked a few times, and
    // when several of those are silent the read ends.
    int RequestsOfIdu(int n) const
    {
        return HasIduPower(n) ? 5 : IduCommandsWait() || m_commands.Waits() ? 0 : n == 1 ? 2 : 1;
    }
    bool EndsAtSilentIdu(int n) { return (m_silentIdus += HasIduPower(n)) > kMostSilentIdus; }
    static constexpr int kMostSilentIdus = 4;
    int m_silentIdus = 0; // of those that report, in the present read

    // ---- What a core adds
    virtual void AskPage(int page) = 0;            // writes the plain request
    virtual int DataPage() const = 0;              // with which polling goes on after commands and transfers
    virtual int IdentityPage() const { return 0; } // where units tell what they are
    virtual void AskAfterSilence() = 0;
    virtual void AskBlackBox() {} // for the part of the record that is expected
    virtual bool IsPartOfSlave() const { return false; }
    virtual void AskReport() {}
    virtual bool ReportWaits() const { return false; } // for what has to be read before its pages
    // A frame of the queue, for a core that has to put something into it.
    virtual bool WriteCommand(Frame frame) { return m_link.Write(frame); }

    // ---- What it calls
    // Every good part of a record and every good page of a report is handed over here, once and in order. This asks for
    // the next one, or ends the transfer.
    struct RecordForm {
        int parts = 1, lastRecord = 0;
    };
    void OnBlackBoxPart(FrameBytes part, RecordForm form);
    void OnBlackBoxExhausted(int number); // the unit says that this record is not there, or not the rest of it
    void OnReportPage(FrameBytes page, bool last);
    // In its place, for a report that is no ReportTable.
    void AskNextReportPage() { m_report.AskNext(); }
    void EndReport(TransferFailure failure);
    // Something else takes the place of the next request. When that is over, polling goes on by itself.
    void HoldData() { m_dataHeld = true; }
    // A unit or an adapter may queue requests. What comes before it tells who it is answers older ones: a new request
    // for each of them would keep the queue for ever, and all values as old as it is long.
    void OnPageCode(int code) { m_whoAwaited &= code != IdentityPage(); }
    bool AnswersOlder() const { return m_whoAwaited; }
    // The last page of the data has come, and commands go before the next request.
    void HoldDataForCommands();

    Link m_link;
    IduOrder m_iduOrder;
    CommandQueue m_commands;
    IduLineTalk m_line;

private:
    void AskData(int page);
    bool AskWho();                                                    // now and then, in place of the next data
    bool SendCommand(bool dataFollow = false, bool amidData = false); // false: none waits
    bool MustWait() const;
    bool ForcingHidesData() const;
    void AskStep(void (LinkController::*ask)());
    // Where a transfer ends, unless the hub ends it: when the engineer cancels, or the model changes.
    void EndBlackBox(TransferFailure failure);
    void OnBlackBoxSilent();

    FileTables m_files;
    std::optional<BlackBoxFile> m_blackBoxFile; // of the present download
    RecordForm m_recordForm;                    // of its last part
    std::set<int> m_silentParts;                // of each record; they are not asked for again
    TransferSteps m_blackBox, m_report;
    bool m_dataHeld = false;
    bool m_whoAwaited = false;
    std::optional<std::int64_t> m_dataAsked; // when, unless a transfer has begun since
    std::int64_t m_commandSent = 0;          // when
    bool m_turnDue = false;                  // of a command, as soon as the unit listens
};
