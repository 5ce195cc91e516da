#pragma once

#include "controllers/CommandFrames.h"
#include "proto/CommandState.h"
#include "proto/VFrame.h"

class CCommPort;
class Decoder;

// What a model class does on the indoor-unit line.
struct LineRules {
    int firstData = 5;        // frames of indoor unit 1 until the first complete data set
    bool emptiesRing = false; // at a bad frame; else it goes on with the next byte
    PackCommand pack = PackIDUCommand;
    bool targetFirst = false; // packets: the address of the unit stands before our own
};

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
    explicit IduLineTalk(const LineRules& rules) : m_rules(rules) {}

    void OnFrames(CCommPort& link, Decoder& decoder);
    void OnPackets(CCommPort& link, Decoder& decoder);

    // Begins to send the commands as they stand now, whatever the engineer changes in his window meanwhile.
    void RestartCommands()
    {
        m_commands = g_IDUCommand;
        m_nIduCursor = m_nIduPass = 0;
    }
    // The next unit's command as a packet. True while more remain.
    bool SendNextPacket(CCommPort& link);

private:
    // Passes over the commands. A line that comes back in its other form must not send them again.
    static constexpr int kAllSent = 2;

    void TakePage(Decoder& decoder, FrameBytes frame, int page);
    void TakePacket(Decoder& decoder, const CVFrameParser& packet);
    void Answer(CCommPort& link, FrameBytes frame);
    void SendCommandPacket(CCommPort& link, const Frame& target, int unit);
    bool SameForAll() const;
    std::array<std::uint8_t, 4> Pack(int unit) const { return m_rules.pack(unit, m_commands[unit - 1]); }

    LineRules m_rules;
    decltype(g_IDUCommand) m_commands;
    int m_nIduCursor = 0; // group of four units answered next; unit served next in packets
    int m_nIduPass = kAllSent;
    int m_nIduPoll = 1;   // poll that gets the next idle answer
    unsigned m_pages = 0; // of the outdoor units that have come, by bits
    int m_held = 0;       // pages that were not shown
    int m_badFrames = 0;  // one after the other
    int m_badSearches = 0;
};

// A good page has come: the link is alive, and the pages are decoded unless the engineer has paused the display.
bool BeginDecoding();
// The link has failed in one of the ways that the status panel shows.
void LinkFailed(int status);
// Tells the view once a connection that all values are there.
void AnnounceFirstData();
