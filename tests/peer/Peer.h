#pragma once

#include "tests/peer/PeerFraming.h"
#include "tests/peer/PeerIndoorUnits.h"
#include "tests/peer/PeerSystem.h"

#include <deque>
#include <functional>
#include <random>

// What goes wrong with the replies of a unit.
struct PeerFault {
    enum Kind { kLose, kSpoil, kCut, kDelay, kNoise, kOtherPage, kSilence, kRubbish };
    Kind kind = kLose;
    PeerBytes head = {}; // of the replies it is about; empty: all
    int good = 0;        // so many of them stay as they are first
    int times = 1;
    int ms = 1000; // of a delay, a silence or rubbish

    // "lose", "spoil", "cut", "delay", "noise", "other", "silence" or "rubbish", then good=, times=, ms= where they
    // are not as above, then the head in the form of a page file.
    static bool Read(std::string_view text, PeerFault& fault);
};

// A simulated outdoor unit: requests in, replies with their times out. It knows no clock; all times are milliseconds
// of the caller's.
class Peer
{
public:
    explicit Peer(PeerSystem system);

    void Take(Bytes bytes, std::int64_t now);
    std::int64_t NextTime(std::int64_t now);          // of what it sends next; -1: nothing until it is asked
    std::vector<std::uint8_t> Give(std::int64_t now); // the next piece whose time has come; empty: none
    // The speed of the program's port. At another one than that of the link both sides get rubbish.
    void SetBaud(int baud) { m_baud = baud; }
    int Baud() const { return m_framing->baud; }

    PeerRegisters& Registers() { return m_system.registers; }
    PeerIndoorUnits& IndoorUnits() { return m_indoorUnits; }

    void Disturb(PeerFault fault) { m_faults.push_back(std::move(fault)); }
    void Heal() { m_faults.clear(); }
    std::function<bool(Bytes frame)> m_loses;         // these replies get lost too
    void Seed(unsigned seed) { m_random.seed(seed); } // of noise and rubbish
    unsigned m_lostPercent = 0;                       // of its frames, here and there
    bool m_deafInBursts = false;                      // a request that comes while it sends is lost
    bool m_finishesBursts = false;                    // a new request waits; else it ends what still goes out
    bool m_answersCommands = false;                   // with the data that it sends when asked; else it keeps silent
    bool m_echoes = false;                            // a two-wire adapter: the program hears itself first
    // As a USB adapter hands them over: the bytes pass at the speed of the line, the pages of a burst back to back, and
    // come in blocks of so many, or so many ms after the first one. 0 bytes: whole frames, with pauses between them.
    void UseBlocks(int bytes, int ms = 300) { m_blockBytes = bytes, m_blockWait = ms; }

    // What the program has sent and when, without the commands to the adapter.
    struct Request {
        std::int64_t time = 0;
        std::vector<std::uint8_t> bytes;
    };
    std::vector<Request> m_requests;
    std::vector<Request> m_commands; // those that make a unit do something
    std::vector<Request> m_adapterCommands;
    std::vector<std::string> m_complaints;
    std::function<void(const std::string& line)> m_log;

private:
    struct Piece {
        std::int64_t time;
        std::vector<std::uint8_t> bytes;
        std::int64_t begin; // of the answer that it belongs to
        bool echo = false;
    };

    void Log(char side, std::int64_t now, Bytes bytes, const std::string& remark = "") const;
    void Complain(const std::string& what, Bytes bytes, std::int64_t now);
    void Echo(Bytes bytes, std::int64_t now);
    void Answer(Bytes request, std::int64_t now);
    void MoveUp(std::int64_t now);
    PeerSystem::Answer* FindAnswer(Bytes request);
    PeerSystem::Answer* AnswerOfRegisters(Bytes request, std::int64_t now); // null: it has none
    // All frames of the next turn, after `begin`.
    void Send(PeerSystem::Answer& answer, Bytes request, std::int64_t begin);
    std::vector<std::uint8_t> Build(const PeerBytes& bytes, Bytes request, std::int64_t time) const;
    // Closes the frame. False: the reply gets lost.
    bool ApplyFaults(std::vector<std::uint8_t>& frame, std::int64_t& time);
    void Queue(std::vector<std::uint8_t> frame, std::int64_t time);
    void QueueRubbish(std::int64_t from, std::int64_t until);
    struct Block {
        std::size_t pieces;
        std::int64_t time;
    };
    Block NextBlock() const;
    bool OtherSpeed() const { return m_baud != 0 && m_baud != m_framing->baud; }

    PeerSystem m_system;
    const PeerFraming* m_framing;
    PeerIndoorUnits m_indoorUnits{m_system.framing};
    std::map<const PeerSystem::Answer*, std::size_t> m_turn;
    PeerSystem::Answer m_ofRegisters;
    std::vector<PeerFault> m_faults;
    std::deque<Piece> m_pieces;
    std::vector<std::uint8_t> m_waiting; // of a request that has not come whole
    std::int64_t m_begin = 0;            // of the answer in hand
    std::int64_t m_end = 0;              // of the last frame
    std::int64_t m_echoEnd = 0;
    std::int64_t m_silentUntil = 0;
    std::int64_t m_polled = -1'000'000; // when the last poll of the line ended
    std::int64_t m_received = 0;
    int m_baud = 0;
    int m_blockBytes = 0, m_blockWait = 0;
    std::mt19937 m_random{1};
};
