#include "common/PressureUnits.h"
#include "controllers/blackbox/BlackBoxFile.h"
#include "controllers/blackbox/BlackBoxes.h"
#include "platform/core/Text.h"
#include "tests/controllers/FileTest.h"

namespace
{
using namespace Type;

using BlackBoxFiles = FileTest;

struct Case {
    std::vector<int> types; // the first names the expected file
    const BlackBoxTable& table;
    std::vector<int> lengths;       // of the frames of a record of the largest system
    int metricUnits, imperialUnits; // outdoor units in the two downloads
};
const Case kCases[] = {
    {{Aeris5}, kBlackBoxVanta5, {187}, 4, 1},
    {{Aeris5_A}, kBlackBoxVanta5, {187}, 2, 1},
    {{Aeris5_H}, kBlackBoxVanta5, {187}, 2, 1},
    {{Aeris5_UXC}, kBlackBoxVanta5, {187}, 1, 2},
    {{Aeris5_HR}, kBlackBoxKadri5, {187}, 3, 1},
    {{Kesto5}, kBlackBoxVanta5AR, {187}, 2, 1},
    {{Kesto5_HR}, kBlackBoxKadri5AR, {187}, 2, 1},
    {{VantaJorin}, kBlackBoxVantaJorin, {187}, 2, 1},
    {{VantaJorin_R}, kBlackBoxVantaJorin, {187}, 2, 1},
    {{NeritIV_A}, kBlackBoxNerit4A, {187}, 2, 1},
    {{SystemBoiler}, kBlackBoxSystemBoiler, {187}, 4, 1},
    {{QTCPixo}, kBlackBoxQTCPixo, {63, 63}, 2, 1},
    {{QTCShellII}, kBlackBoxQTCShell2, {63, 63}, 2, 1},
    {{QTCVantaII}, kBlackBoxQTCShell2, {63, 63}, 2, 1},
    {{PackageII, PackageII_B}, kBlackBoxVIZ2, {64}, 1, 1},
    {{Davedu, Vizudi}, kBlackBoxVIZ2, {64}, 1, 1},
    {{GHP_III, GHP_III_HW}, kBlackBoxGHP3, {72, 24, 72, 72}, 3, 1},
    {{GHP_III_Beta}, kBlackBoxGHP3, {74, 24, 74, 74}, 2, 1},
    {{AerisS_HR}, kBlackBoxSKadri, {44}, 1, 1},
    {{AerisS, AerisS_HS}, kBlackBoxPixo4, {44}, 1, 1},
    {{AerisM}, kBlackBoxPixo4, {44}, 1, 1},
    {{SlimJorin}, kBlackBoxJorin2, {44, 44}, 2, 1},
    {{VantaCDU}, kBlackBoxJorin2, {44, 44}, 2, 1},
    {{QTCVanta}, kBlackBoxMchillerVanta, {44}, 4, 1},
    {{QTCShell}, kBlackBoxMchillerVanta, {44}, 1, 1},
    {{QTCWater}, kBlackBoxMchillerWater, {44, 44, 44, 44}, 4, 1},
    {{NeritIV_HR}, kBlackBoxNerit4Kadri, {44, 44, 44, 44}, 4, 1},
    {{GHP_II}, kBlackBoxGHP2, {44, 44, 44, 44}, 3, 1},
};

TEST_F(BlackBoxFiles, EveryColumnOfEveryModelInBothUnitsOfMeasure)
{
    for (const int type : TypesWithBlackBox(false))
        if (const Case* const c = CaseOf(type, kCases, "Add it to kCases of tests/controllers/BlackBoxTest.cpp.")) {
            const std::string path = m_home / Format("%d.csv", type);
            g_Proto.nModelType = type;
            m_refrigerant.Build("R410A", GetModelType(type).HasTenBitReadings());
            for (bool imperial : {false, true}) {
                g_Setup.Temp = g_GhpCtRange = imperial;
                g_Setup.Press = imperial ? 1 : type % 2 * 2; // kgf/cm2 counts as kPa
                g_System.UnitOfODU = imperial ? c->imperialUnits : c->metricUnits;
                BlackBoxFile file(c->table, m_refrigerant, path);
                for (int record = 0; record < 4; ++record) {
                    for (std::size_t part = 0; part < c->lengths.size(); ++part) {
                        sample::Bytes frame = sample::RecordFrame(c->lengths[part], record, int(part));
                        if (&c->table == &kBlackBoxJorin2) // a heat pump, then a cooler
                            frame[4] = part == 0 ? 0x05 : 0x45;
                        file.AddPart(FrameBytes(frame));
                    }
                    ASSERT_TRUE(file.SaveBlackBox(record));
                }
            }
            ExpectBlackBox(path, type, c->types[0]);
        }
    EXPECT_TRUE(s_told.empty());
}

// A file may know fewer units than the screen, but names none above the values of another.
TEST_F(BlackBoxFiles, PressuresAreInTheUnitThatTheHeadNames)
{
    using Fields = std::vector<std::string_view>;
    for (const Case& c : kCases) {
        const int type = c.types[0];
        g_Proto.nModelType = type;
        m_refrigerant.Build("R410A", GetModelType(type).HasTenBitReadings());
        std::vector<double> kPa;
        for (int choice = 0; choice < kPressureChoices; ++choice) {
            SCOPED_TRACE(Format("type %d, %s", type, kPressureUnits[choice].name));
            g_Setup.Press = choice;
            const std::string path = m_home / Format("%d-%d.csv", type, choice);
            BlackBoxFile file(c.table, m_refrigerant, path);
            for (std::size_t part = 0; part < c.lengths.size(); ++part)
                file.AddPart(FrameBytes(sample::RecordFrame(c.lengths[part], 0, int(part))));
            ASSERT_TRUE(file.SaveBlackBox(0));

            const std::string text = ReadWholeFile(path).value();
            const Fields lines = Split(text, '\n');
            ASSERT_GE(lines.size(), 4u);
            const Fields names = Split(lines[2], ','), values = Split(lines[3], ',');
            const auto unit = std::ranges::find_if(kPressureUnits, [&](const PressureUnit& u) {
                return lines[1].find(Format(": %s ", u.name)) != lines[1].npos;
            });
            ASSERT_NE(unit, std::end(kPressureUnits)) << lines[1];
            std::vector<double> pressures;
            for (std::size_t n = 0; n < std::min(names.size(), values.size()); ++n)
                if (names[n].starts_with("High pressure") || names[n].starts_with("Low pressure"))
                    pressures.push_back(ParseReal(values[n]));
            if (choice == 0)
                kPa = pressures;
            ASSERT_EQ(pressures.size(), kPa.size());
            for (std::size_t n = 0; n < kPa.size(); ++n) // the files round the factor, and some cut off what is left
                EXPECT_NEAR(pressures[n], unit->scale.Show(kPa[n]), 1.3);
        }
    }
}

TEST_F(BlackBoxFiles, BytesThatHaveNotComeAreNoValues)
{
    g_Proto.nModelType = GHP_III;
    g_System.UnitOfODU = 2;
    BlackBoxFile file(kBlackBoxGHP3, m_refrigerant, m_home / "box.csv");
    file.AddPart(FrameBytes(sample::Bytes{2, 8, 0x3D, 0, 0, 0x40, 0xFF, 0xFF})); // one value, then the check
    ASSERT_TRUE(file.SaveBlackBox(0));

    std::string line = "\r\n1,1,0,0,0,0";
    for (int column = 5; column < 65 + 9 + 65; ++column)
        line += ",-";
    EXPECT_TRUE(ReadWholeFile(m_home / "box.csv")->ends_with(line + "\r\n"));
}

TEST_F(BlackBoxFiles, AUnitThatHadNoPowerHasNoValues)
{
    const struct {
        int type;
        const BlackBoxTable& table;
        std::vector<int> lengths;
        int part, first; // where the zeros of the second unit begin
    } cases[] = {
        {Aeris5, kBlackBoxVanta5, {187}, 0, 50},         {VantaJorin, kBlackBoxVantaJorin, {187}, 0, 50},
        {QTCPixo, kBlackBoxQTCPixo, {63, 63}, 1, 5},     {QTCShellII, kBlackBoxQTCShell2, {63, 63}, 1, 5},
        {GHP_III, kBlackBoxGHP3, {72, 24, 72}, 2, 5},    {NeritIV_HR, kBlackBoxNerit4Kadri, {44, 44, 44, 44}, 1, 4},
        {GHP_II, kBlackBoxGHP2, {44, 44, 44, 44}, 1, 4},
    };
    g_System.UnitOfODU = 2;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type);
        g_Proto.nModelType = c.type;
        BlackBoxRecord record;
        for (int part = 0; part < int(c.lengths.size()); ++part) {
            record.parts.push_back(sample::RecordFrame(c.lengths[part], 0, part));
            if (part == c.part)
                std::fill(record.parts[part].begin() + c.first, record.parts[part].end() - 2, 0);
        }
        BlackBoxLine line(m_refrigerant);
        c.table.FormatBlackBoxRow(line, record);
        const std::string head = line.Names();
        const auto names = Split(head, ','), fields = Split(line.Fields(), ',');
        int sensors = 0;
        for (std::size_t n = 0; n < names.size(); ++n) {
            if (names[n] == "Operation Mode" && c.part == 1 && c.first == 5)
                EXPECT_EQ(fields[n], "-") << "the second unit would tell it";
            if (!names[n].starts_with("T Suction("))
                continue;
            ++sensors;
            EXPECT_EQ(fields[n] == "-",
                      names[n].ends_with("(S1)") || names[n].ends_with("(A2)") || names[n].ends_with("(B2)"))
                << names[n];
        }
        EXPECT_GE(sensors, 2);
    }
    g_Proto.nModelType = SlimJorin; // a new board has few records
    BlackBoxLine line(m_refrigerant);
    kBlackBoxJorin2.FormatBlackBoxRow(line, {{sample::Bytes(44)}});
    EXPECT_EQ(line.Fields().find_first_not_of(",-"), std::string::npos) << line.Fields();
}

TEST_F(BlackBoxFiles, ValuesStandUnderTheirOwnNames)
{
    g_Proto.nModelType = SlimJorin;
    BlackBoxFile file(kBlackBoxJorin2, m_refrigerant, m_home / "box.csv");
    const std::vector<std::vector<int>> records = {{0x44}, {0x44}, {0x05, 0x45}}; // the heat pump comes later
    for (int record = 0; record < int(records.size()); ++record) {
        for (const int sides : records[record]) {
            sample::Bytes frame = sample::RecordFrame(44, record, 0);
            frame[4] = std::uint8_t(sides);
            file.AddPart(FrameBytes(frame));
        }
        ASSERT_TRUE(file.SaveBlackBox(record));
    }
    const std::string text = ReadWholeFile(m_home / "box.csv").value();
    const auto lines = Split(text, '\n');
    ASSERT_EQ(lines.size(), 3 + 2 + 3 + 1 + 1u);
    for (const auto& [names, line] : {std::pair{2, 3}, {2, 4}, {7, 8}})
        EXPECT_EQ(std::ranges::count(lines[names], ','), std::ranges::count(lines[line], ',')) << line;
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
