#include "app/Menus.h"
#include "proto/LinkState.h"
#include "tests/app/WholeProgram.h"
#include "tests/support/SampleFiles.h"
#include "tools/info/InfoDialogs.h"

// From the menu to the file: the whole program with a unit at its port.
namespace
{
constexpr int kBlackBoxItem = 2;
using Texts = std::vector<std::string>;

// But for those that tell where a file lies.
Texts Others(Texts boxes)
{
    std::erase_if(boxes, [](const std::string& text) { return text.starts_with(GetText("TXT_FILE_SAVED")); });
    return boxes;
}

// A frame of a black-box record.
struct RecordPart {
    int key; // byte 4 of request and reply
    int length;
};

struct Site {
    int type;
    const char* model; // as the head of the black box names it
    const char* reportModel;
    std::string form; // empty: it has no report
    int units[2];     // in the two downloads of the expected file
    std::vector<RecordPart> parts = {{0, 187}};
};

void PrintTo(const Site& site, std::ostream* out)
{
    *out << site.type;
}

class SavedFiles : public WholeProgram, public testing::WithParamInterface<Site>
{
protected:
    void SetUp() override
    {
        WholeProgram::SetUp();
        PeerSystem system = System(std::to_string(GetParam().type));
        std::erase_if(system.answers, [](const auto& old) { return old.head.size() > 2 && old.head[2].value == 0x3D; });
        for (int record = 0; record < 17; ++record)
            for (int n = 0; const RecordPart& part : GetParam().parts)
                Answer(system, {0x3D, record, part.key}, sample::RecordFrame(part.length, record, n++));
        for (int page = 1; page <= 7; ++page)
            Answer(system, {0x3F, page}, sample::ReportPage(page));
        for (int n = 1; n <= 4; ++n) {
            sample::Bytes texts(36);
            std::ranges::copy(Format("ODU<%d>", n), texts.begin() + 4);
            std::ranges::copy(Format("S&N%d", n), texts.begin() + 19);
            Answer(system, {0x25, 99 + n}, texts);
        }

        system.settings.insert({{"Distributor", "Kim & Sons"},
                                {"Installer", "<b>Lee"},
                                {"ModelName", "%ITR_205"},
                                {"SiteName", "서울 타워"}});
        Plug(system, "Lab=1\n");
    }

    // In place of what the page file says. The reply repeats what is `asked`, from byte 2 on.
    static void Answer(PeerSystem& system, std::initializer_list<int> asked, const sample::Bytes& frame)
    {
        PeerBytes head = {{2}, {8}}, reply = {{2}, {0}};
        for (int byte : asked) {
            head.push_back({byte});
            reply.push_back({byte});
        }
        for (std::size_t place = reply.size(); place < frame.size() - 2; ++place)
            reply.push_back({frame[place]});
        std::erase_if(system.answers, [&](const auto& answer) { return answer.head == head; });
        system.answers.push_back({head, {{reply}}});
    }

    void ChooseInMenu(int item)
    {
        auto& menu = const_cast<CZtTinyCombo&>(dynamic_cast<CTitleBar&>(*View().Children()[0]).GetMenu(kReportMenu));
        Probe::Click(menu);
        ASSERT_TRUE(menu.IsDropList());
        Probe::Click(menu.GetList(), {20, 13 + 20 * item});
        Advance(100);
    }

    // The samples repeat after four records.
    static std::string ExpectedBlackBox()
    {
        std::string four = sample::Expected(Format("blackbox-%d.csv", GetParam().type)), all;
        ReplaceAll(four, "Family/", "");
        ReplaceAll(four, "info: Model", std::string("info: ") + GetParam().model);
        const auto lines = Split(four, '\n');
        for (int first : {0, 7}) {
            for (int n = 0; n < 3; ++n)
                all += std::string(lines[first + n]) + "\n";
            for (int record = 0; record < 17; ++record)
                all += std::to_string(record + 1) + std::string(lines[first + 3 + record % 4].substr(1)) + "\n";
        }
        return all;
    }
};

TEST_P(SavedFiles, ByteForByte)
{
    Launch();
    AwaitFirstData();
    ASSERT_EQ(g_Proto.nModelType, GetParam().type);

    for (bool imperial : {false, true}) {
        g_Setup.Temp = g_Setup.Press = g_GhpCtRange = imperial;
        const int units = std::exchange(g_System.UnitOfODU, GetParam().units[imperial]);
        file = home / "box.CSV";
        ChooseInMenu(kBlackBoxItem);
        g_System.UnitOfODU = units;
        if (GetParam().form.empty())
            continue;

        file = home / "report.HTML";
        RemoveFile(file);
        ChooseInMenu(kReportItem);
        sample::Fields fields = sample::ExpectedFields(GetParam().form, imperial);
        EXPECT_TRUE(g_ItrText[2].starts_with("Monday, March 02 09:0")) << g_ItrText[2];
        fields[2] = g_ItrText[2];
        fields[4] = GetParam().reportModel;
        if (GetParam().form == "ghp3") // its models and serial numbers are those of the page file
            std::ranges::copy(std::array{"GH3100A3", "GH3100A3", "", "", "G31A0001", "G31A0002", "", ""}, &fields[196]);
        if (!fields[195].empty())
            fields[195] = units == 2 ? "3.4.1 / 3.5.1 / - / -" : "3.4.1 / - / - / -";
        EXPECT_EQ(ReadWholeFile(file).value_or(""), sample::ExpectedHtml("sample3.html", fields));
    }
    yes = false; // then the file stays as it is
    file = home / "box.CSV";
    ChooseInMenu(kBlackBoxItem);
    EXPECT_EQ(ReadWholeFile(file).value_or(""), ExpectedBlackBox());

    EXPECT_EQ(Others(boxes), Texts(2, GetText("TXT_ADD_TO_FILE") + "\n\nbox.CSV")) << "not for a new file";
    EXPECT_EQ(unit->m_complaints, std::vector<std::string>());
    EXPECT_TRUE(unit->m_commands.empty());
}

const Site kSystems[] = {
    {Type::Aeris5, "Aeris 5", "Aeris 5", "full", {4, 1}},
    {Type::Aeris5_HR, "Aeris 5 HR", "Aeris 5 HR", "full", {3, 1}},
    {Type::Kesto5, "Aeris Kesto/Aeris 5", "Aeris Kesto / Aeris 5", "full", {2, 1}},
    {Type::Kesto5_HR, "Aeris Kesto/Aeris 5 HR", "Aeris Kesto / Aeris 5 HR", "full", {2, 1}},
    {Type::VantaJorin, "Vanta Jorin", "Vanta Jorin", "compact", {2, 1}},
    {Type::NeritIV_A, "Nerit IV A", "Nerit IV A", "compact", {2, 1}},
    {Type::SystemBoiler, "SystemBoiler 2nd", "", "", {4, 1}},
    {Type::QTCPixo, "QTC Pixo", "QTC Pixo", "compact", {2, 1}, {{0, 63}, {1, 63}}},
    {Type::QTCShellII, "QTC Shell&Tube II", "QTC Shell&amp;Tube II", "compact", {2, 1}, {{0, 63}, {1, 63}}},
    {Type::Davedu, "Davedu Vidivov OD O1", "Davedu Vidivov OD O1", "compact", {1, 1}, {{0, 64}}},
    {Type::GHP_III, "GHP Vanta III", "GHP Vanta III", "ghp3", {3, 1}, {{0, 72}, {0x10, 24}, {1, 72}, {2, 72}}},
};
INSTANTIATE_TEST_SUITE_P(Type, SavedFiles, testing::ValuesIn(kSystems), testing::PrintToStringParamName());

using FileNames = WholeProgram;

TEST_F(FileNames, WhatFollowsADotIsSeldomAnExtension)
{
    Start("53");
    const auto save = [this](int item, const char* typed) {
        file = home / typed;
        View().OnMenuCommand(kReportMenu, item);
        Advance(100);
        return std::exchange(boxes, {});
    };
    const std::tuple<int, const char*, const char*> files[] = {
        {kReportItem, "site 26.12.2026", "site 26.12.2026.HTML"},
        {kBlackBoxItem, "site 26.12.2026", "site 26.12.2026.CSV"},
        {kBlackBoxItem, "House.North", "House.North.CSV"},
        {kBlackBoxItem, "box.txt", "box.txt"},
    };
    for (const auto& [item, typed, name] : files) {
        EXPECT_EQ(save(item, typed), Texts{GetText("TXT_FILE_SAVED") + "\n" + home / name});
        EXPECT_TRUE(FileExists(home / name)) << name;
    }

    yes = false;
    ReplaceWholeFile(home / "site 26.12.2026.HTML", "older");
    EXPECT_EQ(save(kReportItem, "site 26.12.2026"), Texts{GetText("TXT_REPLACE_FILE") + "\n\nsite 26.12.2026.HTML"});
    EXPECT_EQ(save(kBlackBoxItem, "site 26.12.2026"), Texts{GetText("TXT_ADD_TO_FILE") + "\n\nsite 26.12.2026.CSV"});
    EXPECT_EQ(ReadWholeFile(home / "site 26.12.2026.HTML"), "older");
}

// ---- Several like units on one site

class NextUnit : public WholeProgram, public testing::WithParamInterface<int>
{
protected:
    // To a unit whose serial numbers begin with NEW and whose EEPROM has the version x.99.x.
    void MoveCable()
    {
        PeerSystem system = System(std::to_string(GetParam()));
        for (PeerSystem::Answer& answer : system.answers)
            for (PeerBytes& frame : answer.turns[0]) {
                const int code = frame[2].value;
                if (code == 0x0B || code == 0x64)
                    frame[code == 0x0B ? 10 : 8].value = 99;
                else if ((code == 0x25 || code == 0x40 || code == 0x8C) && frame[19].value)
                    frame[19].value = 'N', frame[20].value = 'E', frame[21].value = 'W';
            }
        line.reset();
        unit.emplace(system);
        line.emplace(g_Parser.m_CommPort, *unit);
        Advance(15'000);
    }
    void LoseProductTexts()
    {
        for (const int code : {0x25, 0x40, 0x8C, 0x8D})
            unit->Disturb({.head = {{2}, {PeerByte::kAny}, {code}}, .times = 1000});
    }
    std::string Report()
    {
        file = home / "report.HTML";
        RemoveFile(file);
        View().OnMenuCommand(kReportMenu, kReportItem);
        Advance(100);
        return ReadWholeFile(file).value_or("");
    }
    static bool Has(const std::string& text, const char* part) { return text.find(part) != text.npos; }
};

TEST_P(NextUnit, HasItsOwnNumbersInItsReport)
{
    Start(std::to_string(GetParam()), "Lab=1\n");
    ASSERT_EQ(g_Proto.nModelType, GetParam());
    const std::string first = g_OduSerialText[0];
    ASSERT_TRUE(Has(Report(), (">" + first + "<").c_str()));

    MoveCable();
    View().PauseDisplay(); // it is no reason to leave them out
    std::string report = Report();
    EXPECT_TRUE(Has(report, ">NEWA0001<"));
    EXPECT_TRUE(Has(report, ".99."));
    View().PauseDisplay();

    LoseProductTexts();
    report = Report();
    EXPECT_TRUE(Has(report, ".99."));
    EXPECT_FALSE(Has(report, "A0001"));
    EXPECT_EQ(Others(boxes), Texts());
    EXPECT_EQ(unit->m_complaints, std::vector<std::string>());
    EXPECT_TRUE(unit->m_commands.empty());
}

INSTANTIATE_TEST_SUITE_P(Type, NextUnit,
                         testing::Values(Type::AerisS, Type::Aeris5, Type::Aeris5_A, Type::Kesto5_HR, Type::GHP_III,
                                         Type::GHP_III_HW),
                         testing::PrintToStringParamName());

using NextUnitsWindow = NextUnit;

TEST_P(NextUnitsWindow, ShowsNoSerialNumberOfTheLast)
{
    using W = DlgODUSerialNum;
    Start(std::to_string(GetParam()));
    const auto openedFor = [this](int ms) {
        View().OpenTool(Tool::OduInfo);
        Advance(ms);
        W& window = *Find<W>();
        EXPECT_TRUE(window.Child(W::kUpdate)->IsEnabled()) << "the read has ended";
        EXPECT_EQ(window.Sheet().Edit(W::kHours + 4).GetText(), CurrentModel().Has(Feature::Engine) ? "" : "9120");
        const std::string serial = window.Sheet().Edit(W::kSerial).GetText();
        Probe::Click(*window.Child(W::kClose));
        return serial;
    };
    EXPECT_EQ(openedFor(10'000), Format("%c%dA0001", GetParam() == Type::GHP_III ? 'G' : 'S', GetParam()));
    View().OpenTool(Tool::OduInfo);
    Advance(10'000);
    line.reset();
    Advance(20'000);
    EXPECT_NE(Find<W>()->Sheet().Edit(W::kSerial).GetText(), "") << "he may note it at his desk";
    MoveCable();
    EXPECT_EQ(Find<W>()->Sheet().Edit(W::kSerial).GetText(), "") << "it was left open";
    EXPECT_EQ(Find<W>()->Sheet().Edit(W::kHours + 4).GetText(), "");
    for (const int hours : {0x24, 0x82}) // a unit that is sending does not hear the first request
        unit->Disturb({.head = {{2}, {PeerByte::kAny}, {hours}}, .times = 1});
    EXPECT_EQ(openedFor(10'000), "NEWA0001");
    View().OpenTool(Tool::OduInfo);
    g_Parser.SaveModelInfo(); // he wants the list at once
    EXPECT_EQ(openedFor(10'000), "NEWA0001");
    EXPECT_EQ(boxes, std::vector<std::string>());
    LoseProductTexts();
    EXPECT_EQ(openedFor(60'000), "");
    EXPECT_EQ(boxes, std::vector{GetText("TXT_TRANSFER_TIMEOUT")});
    EXPECT_EQ(unit->m_complaints, std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(Type, NextUnitsWindow, testing::Values(Type::NeritIV, Type::Aeris5, Type::GHP_III),
                         testing::PrintToStringParamName());
} // namespace
