#include "tests/peer/PeerTerminal.h"

#include <csignal>
#include <cstdio>

namespace
{
volatile std::sig_atomic_t g_stop = 0;

int Usage()
{
    std::fputs("peer SYSTEM.peer LINK [--bytes | --blocks N[,MS]] [--deaf] [--echo] [--fault FAULT]...\n"
               "  Answers as the outdoor unit that SYSTEM.peer describes, on a serial port named LINK.\n"
               "  --bytes   sends byte by byte, at the speed of the line\n"
               "  --blocks  the same in blocks of N bytes, or MS ms after the first, as a USB adapter does\n"
               "  --deaf    does not hear a request while it sends\n"
               "  --echo    hands back what is written, as a two-wire adapter does\n"
               "  --fault   e.g. 'lose', 'spoil good=3 times=2 02 .. 0E', 'silence ms=9000'\n",
               stderr);
    return 2;
}
} // namespace

int main(int argc, char** argv)
{
    std::vector<std::string> names;
    std::vector<PeerFault> faults;
    int blockBytes = 0, blockWait = 16;
    bool deaf = false, echoes = false;
    for (int n = 1; n < argc; ++n) {
        const std::string word = argv[n];
        PeerFault fault;
        if (word == "--bytes") {
            blockBytes = 1;
        } else if (word == "--blocks" && n + 1 < argc) {
            if (std::sscanf(argv[++n], "%d,%d", &blockBytes, &blockWait) < 1 || blockBytes < 1 || blockWait < 0)
                return Usage();
        } else if (word == "--deaf") {
            deaf = true;
        } else if (word == "--echo") {
            echoes = true;
        } else if (word == "--fault" && n + 1 < argc && PeerFault::Read(argv[++n], fault)) {
            faults.push_back(fault);
        } else if (!word.starts_with("--")) {
            names.push_back(word);
        } else {
            return Usage();
        }
    }
    if (names.size() != 2)
        return Usage();

    PeerSystem system;
    if (const std::string wrong = system.Load(names[0]); !wrong.empty() || !FindPeerFraming(system.framing)) {
        std::fprintf(stderr, "%s\n", wrong.empty() ? "no such framing" : wrong.c_str());
        return 1;
    }
    Peer peer(std::move(system));
    peer.UseBlocks(blockBytes, blockWait);
    peer.m_deafInBursts = deaf;
    peer.m_echoes = echoes;
    for (const PeerFault& fault : faults)
        peer.Disturb(fault);
    peer.m_log = [](const std::string& line) {
        std::puts(line.c_str());
        std::fflush(stdout);
    };

    PeerTerminal terminal(peer, names[1]);
    if (!terminal.Plug()) {
        std::fprintf(stderr, "%s cannot be made\n", names[1].c_str());
        return 1;
    }
    for (const int signal : {SIGINT, SIGTERM, SIGHUP})
        std::signal(signal, [](int) { g_stop = 1; });
    while (!g_stop)
        terminal.Serve(200);
    return peer.m_complaints.empty() ? 0 : 1;
}
