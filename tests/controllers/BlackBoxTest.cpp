#include "controllers/blackbox/BlackBoxFile.h"
#include "controllers/blackbox/BlackBoxes.h"
#include "proto/ModelTable.h"
#include "tests/controllers/FileTest.h"

namespace
{
using BlackBoxFiles = FileTest;

struct Case {
    std::vector<int> types; // the first names the expected file
    const BlackBoxTable& table;
    std::vector<int> lengths;       // of the frames of a record of the largest system
    int metricUnits, imperialUnits; // outdoor units in the two downloads
};

TEST_F(BlackBoxFiles, EveryColumnOfEveryModelInBothUnitsOfMeasure)
{
    const Case cases[] = {
        {{53}, kBlackBoxVanta5, {187}, 4, 1},
        {{54}, kBlackBoxVanta5, {187}, 2, 1},
        {{56}, kBlackBoxVanta5, {187}, 2, 1},
        {{71}, kBlackBoxVanta5, {187}, 1, 2},
        {{52}, kBlackBoxKadri5, {187}, 3, 1},
        {{57}, kBlackBoxVanta5AR, {187}, 2, 1},
        {{58}, kBlackBoxKadri5AR, {187}, 2, 1},
        {{59}, kBlackBoxVantaJorin, {187}, 2, 1},
        {{60}, kBlackBoxVantaJorin, {187}, 2, 1},
        {{51}, kBlackBoxNerit4A, {187}, 2, 1},
        {{62}, kBlackBoxSystemBoiler, {187}, 4, 1},
        {{70}, kBlackBoxQTCPixo, {63, 63}, 2, 1},
        {{55, 61}, kBlackBoxQTCShell2, {63, 63}, 2, 1},
        {{49, 50}, kBlackBoxVIZ2, {64}, 1, 1},
        {{68, 69}, kBlackBoxVIZ2, {64}, 1, 1},
        {{31, 64}, kBlackBoxGHP3, {72, 24, 72, 72}, 3, 1},
        {{63}, kBlackBoxGHP3, {74, 24, 74, 74}, 2, 1},
        {{35}, kBlackBoxSKadri, {44}, 1, 1},
        {{32, 33}, kBlackBoxPixo4, {44}, 1, 1},
        {{34}, kBlackBoxPixo4, {44}, 1, 1},
        {{48}, kBlackBoxJorin2, {44, 44}, 2, 1},
        {{65}, kBlackBoxJorin2, {44, 44}, 2, 1},
        {{28}, kBlackBoxMchillerVanta, {44}, 4, 1},
        {{29}, kBlackBoxMchillerVanta, {44}, 1, 1},
        {{27}, kBlackBoxMchillerWater, {44, 44, 44, 44}, 4, 1},
        {{36}, kBlackBoxNerit4Kadri, {44, 44, 44, 44}, 4, 1},
        {{26}, kBlackBoxGHP2, {44, 44, 44, 44}, 3, 1},
    };
    for (const Case& c : cases)
        for (int type : c.types) {
            const std::string path = m_home / Format("%d.csv", type);
            g_Proto.nModelType = type;
            m_refrigerant.Build("R410A", GetModelType(type).HasTenBitReadings());
            for (bool imperial : {false, true}) {
                g_Setup.Temp = g_GhpCtRange = imperial;
                g_Setup.Press = imperial ? 1 : type % 2 * 2; // kgf/cm2 counts as kPa
                g_System.UnitOfODU = imperial ? c.imperialUnits : c.metricUnits;
                BlackBoxFile file(c.table, m_refrigerant, path);
                for (int record = 0; record < 4; ++record) {
                    for (std::size_t part = 0; part < c.lengths.size(); ++part) {
                        sample::Bytes frame = sample::RecordFrame(c.lengths[part], record, int(part));
                        if (&c.table == &kBlackBoxJorin2) // a heat pump, then a cooler
                            frame[4] = part == 0 ? 0x05 : 0x45;
                        file.AddPart(FrameBytes(frame));
                    }
                    ASSERT_TRUE(file.SaveBlackBox(record));
                }
            }
            EXPECT_EQ(ReadWholeFile(path).value(), sample::Expected(Format("blackbox-%d.csv", c.types[0])))
                << "type " << type;
        }
    EXPECT_TRUE(s_told.empty());
}

TEST_F(BlackBoxFiles, BytesThatHaveNotComeAreNoValues)
{
    g_Proto.nModelType = 31;
    g_System.UnitOfODU = 2;
    BlackBoxFile file(kBlackBoxGHP3, m_refrigerant, m_home / "box.csv");
    file.AddPart(FrameBytes(sample::Bytes{2, 8, 0x3D, 0, 0, 0x40, 0xFF, 0xFF})); // one value, then the check
    ASSERT_TRUE(file.SaveBlackBox(0));

    std::string line = "\r\n1,1,0,0,0,0";
    for (int column = 5; column < 65 + 9 + 65; ++column)
        line += ",-";
    EXPECT_TRUE(ReadWholeFile(m_home / "box.csv")->ends_with(line + "\r\n"));
}

TEST_F(BlackBoxFiles, TheHeadsOfTheEarlierSeriesNameNoUnitsOfMeasure)
{
    static constexpr BlackBoxColumn kColumns[] = {{"Fan(@)", 1, reading::Times<10>}};
    const auto row = [](BlackBoxLine& line, const BlackBoxRecord& record) { line.Add(kColumns, record.Part(0), "M"); };
    for (const auto secondLine : {BlackBoxTable::Columns, BlackBoxTable::Nothing}) {
        const BlackBoxTable table = {.FormatBlackBoxRow = row, .secondLine = secondLine};
        BlackBoxFile file(table, m_refrigerant, m_home / "box.csv");
        file.AddPart(FrameBytes(sample::Bytes{'X', 7}));
        ASSERT_TRUE(file.SaveBlackBox(0));
    }
    EXPECT_EQ(ReadWholeFile(m_home / "box.csv").value(),
              "Black Box Data,Time Interval:10sec,,System info: Model\r\nCount,Fan(M)\r\n1,70\r\n"
              "Black Box Data,Time Interval:10sec,,System info: Model\r\nCount\r\n,Fan(M)\r\n1,70\r\n");
}

TEST_F(BlackBoxFiles, AFullDiskIsTold)
{
    BlackBoxFile file(kBlackBoxVanta5, m_refrigerant, "/dev/full");
    file.AddPart(FrameBytes(sample::RecordFrame(187, 0, 0)));
    EXPECT_FALSE(file.SaveBlackBox(0));
    EXPECT_EQ(s_told, std::vector{GetText("TXT_BLACK_BOX_NOT_WRITTEN") + "\n/dev/full\nNo space left on device"});
}
} // namespace
