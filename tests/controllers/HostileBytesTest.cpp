#include "tests/controllers/HubTest.h"

#include "proto/Checks.h"
#include "proto/SystemState.h"
#include "proto/TransferState.h"

#include <random>

namespace
{
class HostileBytes : public HubTest
{
};

TEST_F(HostileBytes, HarmNobody)
{
    std::mt19937 random(7);
    std::vector<std::uint8_t> sent;
    g_Parser.m_CommPort.SetLine({nullptr, [&](Bytes frame) { sent.assign(frame.begin(), frame.end()); }});
    for (const int type : {Type::Aeris5_HR, Type::Aeris5, Type::Aeris5_A, Type::Aeris5_H, Type::Kesto5, Type::Kesto5_HR,
                           Type::VantaJorin, Type::VantaJorin_R, Type::Aeris5_UXC, Type::GHP_III, Type::PackageII,
                           Type::NeritIV_A, Type::QTCShellII, Type::SystemBoiler, Type::QTCPixo})
        for (const int way : {0, 1, 2}) { // outdoor-unit link, plain frames, packets
            const ModelProtocol& protocol = GetModelType(type).protocol;
            if ((way == 2 && protocol.iduLine != IduLine::Packets) || (way == 1 && protocol.iduLine == IduLine::None))
                continue;
            ResetState();
            SetModelType(type);
            g_Setup.Ref = "R410A";
            g_System.UnitOfODU = 4;
            g_System.UnitOfIDU = 64;
            g_System.UnitOfHRU = 16;
            g_Setup.bIduLink = way > 0;
            g_bModelChosen = type % 2; // else the hub looks for an identity frame first
            accepts = true;
            g_Parser.Start(*this, factories);
            g_bModelChosen = 1;
            g_Parser.CreateModelObjects();
            g_BlackBoxPath = home / "box.csv";
            g_Parser.CurrentController()->StartBlackBox(); // it has its file when a record comes
            g_Setup.bBaudSwitched = 1;
            g_Setup.nBaudRate = way == 2 ? 9600 : way == 1 ? 1200 : 9600;
            for (int n = 0; n < 1500; ++n) {
                std::vector<std::uint8_t> bytes(1 + random() % 100);
                std::ranges::generate(bytes, [&] { return std::uint8_t(random()); });
                if (n % 3 && bytes.size() > 20) { // a good frame with wild contents
                    const int codes[] = {10, 11, 12, 13, 14, 15, 31, 32, 36, 37, 38, 41, 42, 43, 61, 63, 64, 65, 68};
                    bytes[0] = way == 0 ? 2 : way == 2 ? 'V' : std::uint8_t(random() % 90);
                    if (way != 1)
                        bytes[1] = std::uint8_t(bytes.size());
                    if (way == 0)
                        bytes[2] = std::uint8_t(codes[random() % std::size(codes)]);
                    if (way == 0 && random() % 2)
                        bytes[3] = std::uint8_t(98 + random() % 12);
                    if (way == 2)
                        bytes[2] = 4, bytes[7] = 4, bytes[12] = 2, bytes[13] = std::uint8_t(random() % 20);
                    if (way == 1) {
                        bytes.resize(20);
                        SetPacket20Sums(std::span(bytes).first<20>());
                    } else {
                        bytes.resize(bytes.size() - 2);
                        protocol.framing == Framing::Crc16Low ? AddCrc16LE(bytes) : AddCrc16BE(bytes);
                    }
                }
                if (random() % 50 == 0)
                    g_BlackBoxMode = random() % 2, g_ItrMode = random() % 2, g_ProductInfoRead = random() % 2,
                    g_IduOpTimeRead = random() % 2;
                if (random() % 40 == 0)
                    g_Parser.Send(kSendMessage, int(random() % 7));
                g_Parser.m_CommPort.Arrive(bytes);
                HandleMessages(1000);
                if (random() % 20 == 0)
                    AdvanceTime(clock, 400);
                g_ItemQueue.RemoveAll();
            }
            EXPECT_FALSE(sent.empty());
            g_Parser.Stop();
        }
    g_Parser.m_CommPort.SetLine({});
}
} // namespace
