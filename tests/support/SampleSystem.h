#pragma once

#include "decoders/odu/Decoders.h"
#include "proto/ItemPosting.h"
#include "proto/SystemState.h"

#include <array>
#include <cstdint>
#include <memory>

// A running system of the CRC-16 families with its decoder: for pictures and measurements that need all tables full of
// values as they come from real units.
class SampleSystem
{
public:
    SampleSystem(int type, int odu, int idu)
    {
        g_Proto.nModelType = type;
        g_Setup.Ref = "R410A";
        g_System.UnitOfODU = odu;
        g_System.UnitOfIDU = idu;
        m_decoder = MakeDecoder(type); // posts its labels
    }

    // One polling cycle; the values move a little from step to step.
    void Report(int step)
    {
        for (int odu = 0; odu < g_System.UnitOfODU; ++odu)
            ReportOdu(odu, step);
        for (int idu = 1; idu <= g_System.UnitOfIDU; ++idu)
            ReportIdu(idu, step);
    }

    // Drive 0 or 1 of a compressor reports a fault.
    int faultyOdu = -1, faultyDrive = 0;

private:
    using Frame = std::array<std::uint8_t, 100>;

    static void Put(Frame& f, int at, int code)
    {
        f[at] = std::uint8_t(code);
        f[std::size_t(at) + 1] = std::uint8_t(code >> 8);
    }

    void Send(Frame& f, int command, int index)
    {
        f[0] = 2;
        f[1] = 84;
        f[2] = std::uint8_t(command);
        f[3] = std::uint8_t(100 + index);
        const FrameBytes frame(f.data(), f.size());
        m_decoder->DecodeCommandPage(frame, command, index);
        m_decoder->SetParser(frame, command, index);
    }

    void ReportOdu(int odu, int step)
    {
        const int moved = (step + 3 * odu) % 17;
        for (int drive = 0; drive < 4; ++drive) {
            Frame f{};
            f[6] = 0x0F;
            f[8] = drive == faultyDrive && odu == faultyOdu;
            f[9] = 56;
            f[10] = std::uint8_t(52 + moved);
            f[11] = std::uint8_t(60 + moved);
            f[12] = 220;
            f[13] = std::uint8_t(80 + moved);
            f[17] = odu == 1 && drive == 0 ? 2 : 0;
            f[18] = 50;
            f[22] = 31;
            Send(f, 13, 4 * odu + drive);
        }
        Frame f{0, 0, 0, 0, std::uint8_t(1 + 4 * odu), 62, 60, 54, 52, 80, 78, 80, 77, 0, 45, 20, 0, 0x93, 0x50, 0x03};
        f[6] = std::uint8_t(55 + moved);
        f[8] = std::uint8_t(48 + moved);
        const int valves[] = {1200 + 11 * moved, 300, 100 + moved, 40, 200, 480};
        for (int i = 0; i < 6; ++i)
            Put(f, 20 + 2 * i, valves[i]);
        // High and low pressure with their targets, outdoor air, suction, discharge, then pipes.
        const int codes[] = {
            440, 408 + 2 * moved, 256, 262 - moved, 500,         560 + moved, 400, 420 + moved, 470, 480, 500,
            530, 540 - moved,     560, 480,         490 + moved, 470};
        for (int i = 0; i < 17; ++i)
            Put(f, 32 + 2 * i, codes[i]);
        f[64] = 55;
        f[65] = std::uint8_t(0x37 + moved % 3);
        f[70] = 128;
        Send(f, 12, odu);
    }

    void ReportIdu(int n, int step)
    {
        const int moved = (step + n) % 13;
        Frame f{};
        f[4] = std::uint8_t(n);
        f[7] = std::uint8_t(n % 5 == 4 ? 0 : 0x0D + 0x10 * (1 + n % 3)); // stopped or cooling
        f[9] = std::uint8_t(8 + n % 12);
        Put(f, 10, n % 5 == 4 ? 0 : 400 + 20 * moved);
        f[12] = std::uint8_t(120 + moved);
        f[13] = std::uint8_t(165 - moved);
        f[14] = std::uint8_t(150 - moved);
        f[15] = 55;
        f[16] = n == 6 ? 5 : 0;
        f[18] = std::uint8_t(n);
        Send(f, 41, n);
    }

    std::unique_ptr<Decoder> m_decoder;
};
