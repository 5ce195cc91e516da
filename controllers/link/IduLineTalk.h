#pragma once

#include "controllers/link/FrameReader.h"
#include "controllers/link/IduOrder.h"
#include "controllers/link/Link.h"
#include "controllers/link/PageGate.h"
#include "proto/VFrame.h"

#include <array>

// The four bytes that command one indoor unit (from 1).
using PackCommand = std::array<std::uint8_t, 4> (*)(int unit, const IDU_COMMAND& command);

// Which polls are answered while no command waits.
enum class IdleAnswer { InTurn /* 1, 4, 3, 2, 1 ... */, FirstPoll, EveryPoll, None };

// What a model class does on the indoor-unit line.
struct LineRules {
    PackCommand pack = nullptr;
    int firstData = 5;   // frames of indoor unit 1 until the first complete data set
    int iduPage = 120;   // the decoder knows indoor unit n as this page + n
    int pagesOfUnit = 4; // of each outdoor unit, from page 0 on
    IdleAnswer idle = IdleAnswer::InTurn;
    int firstGroup = 0;        // number of the group of the indoor units 1 to 4
    bool targetFirst = false;  // packets: the address of the unit stands before our own
    bool sortsHeads = false;   // 'Y' frames have a CRC-16; other senders are passed over, and are no fault
    bool decodes = true;       // else the line is only answered
    bool tellsRubbish = false; // a long run of bad frames, in a box
};

// The answer to a poll: the selected ones of the units 4g+1 to 4g+4. Unit n stands at n - 1.
std::array<std::uint8_t, 20> BuildPollAnswer(int group, std::span<const IDU_COMMAND> commands, PackCommand pack,
                                             int firstGroup = 0);
std::array<std::uint8_t, 20> BuildEmptyAnswer();

// Listens to the outdoor unit and the indoor units on their line, and answers the polls of the outdoor unit with the
// engineer's commands.
//
// Plain frames, 1200 baud, 20 bytes with two sums:
//   0      'X' poll and data of the outdoor unit; 'Y'; 1 to 64 an indoor unit; 65 to 80 a heat-recovery unit
//   1      of an 'X' frame: number of its page + 1 in bits 0 to 5
// Packets, 9600 baud: see VFrame.h.
class IduLineTalk
{
public:
    IduLineTalk(Link& link, const LineRules& rules, IduOrder& order);

    void OnFrames();
    void OnPackets();
    bool HasValues() const { return m_gate.IsOpen(); }

    // Takes the commands as they stand now, whatever the engineer changes in his window meanwhile.
    void RestartCommands();
    // The next unit's command as a packet. True while more remain.
    bool SendNextPacket();

private:
    bool PassesCheck(Bytes frame) const;
    bool IsForeign(int sender) const;
    bool HasCrc(int sender) const;
    void TakeFrame(FrameBytes frame);
    void TakePacket(const CVFrameParser& packet);
    void TakeOduPage(FrameBytes frame, int page);
    void Answer(int poll);
    bool AnswersIdle(int poll);
    void SendCommandPacket(const Frame& target, IduUnits units, int like); // one of them
    void OnWritten(bool sent, IduUnits units);                             // their commands
    bool SameForAll() const;
    int Units() const;
    std::array<std::uint8_t, 4> Pack(int unit) const { return m_rules.pack(unit, m_order.Commands()[unit - 1]); }

    Link& m_link;
    LineRules m_rules;
    FrameReader m_frames;
    PageGate m_gate;
    IduOrder& m_order;
    bool m_announced = false; // packets: the line has been told that commands follow
    int m_nIduPoll = 1;       // poll that gets the next idle answer
    int m_badFrames = 0;      // one after the other
    int m_blamedFrames = 0;   // those of them that did not come at a doubtful speed
    int m_badSearches = 0;
};
