#include "tests/record/Recordings.h"

#include <csignal>
#include <filesystem>
#include <functional>
#include <map>
#include <random>
#include <sys/resource.h>
#include <sys/stat.h>

// ---- From set to set

TEST_F(Recordings, TheNextSetAfter64800Rows)
{
    Connect(Type::AerisIV, {1, 1, 0});
    Record(64803);
    EXPECT_EQ(Names(), "Site_IDU1-2.csv Site_IDU1.csv Site_ODU1-2.csv Site_ODU1.csv Site_ODU2-2.csv Site_ODU2.csv");
    const auto first = Lines("Site_IDU1.csv"), second = Lines("Site_IDU1-2.csv");
    ASSERT_EQ(first.size(), 7u + 64800);
    ASSERT_EQ(second.size(), 7u + 3);
    EXPECT_TRUE(std::equal(first.begin(), first.begin() + 7, second.begin()));
    EXPECT_TRUE(second[7].starts_with("64801,21:00:00,"));

    ASSERT_TRUE(player.Open(folder.Path(), "Site"));
    const int density = int(FileSize(folder / "Site_ODU1.csv") / 1048576 + 1), entries = 64800 / density;
    ASSERT_EQ(density, 6);
    EXPECT_EQ(player.GetEntryCount(), entries + 3);
    for (const int entry : {5000, entries + 1, 1, entries - 1, 0, entries}) {
        ASSERT_TRUE(player.SeekRow(entry));
        EXPECT_EQ(player.GetEntry(), entry);
        ASSERT_TRUE(player.Step());
        const int row = entry < entries ? 1 + entry * density : 64801 + entry - entries;
        EXPECT_EQ(kAir.Text() + '/' + kRoom.Text(), Format("%d/%d", row, row));
    }
    EXPECT_FALSE(player.SeekRow(entries + 3));

    ASSERT_TRUE(player.SeekRow(entries - 1));
    EXPECT_TRUE(Play().ends_with("64799/64799 64800/64800 64801/64801 64802/64802 64803/64803"));
    EXPECT_TRUE(player.IsEnded() && !player.HasError());
    ASSERT_TRUE(player.Rewind() && player.Step());
    EXPECT_EQ(kAir.Text(), "1");

    player.Close();
    ASSERT_TRUE(player.Open(folder.Path(), "site", 2));
    EXPECT_EQ(Play(), "64801/64801 64802/64802 64803/64803");

    // The second set is left over when the name is used again.
    player.Close();
    Record(2);
    ASSERT_TRUE(player.Open(folder.Path(), "Site"));
    EXPECT_EQ(Play(), "1/1 2/2");
}

TEST_F(Recordings, UnitsThatShowUpLateBeginANewSet)
{
    Connect(Type::Aeris5_HR, {1, 8, 1});
    ASSERT_TRUE(recorder.BeginRecording(folder.Path(), "Site"));
    Put(kAir, "1");
    ASSERT_TRUE(recorder.WriteRow());
    g_System.SpecialIduCount[kWHU] = 1;
    g_SpecialIduList[kWHU][1] = 4;
    bExistNEWHRU = 1;
    Put(kAir, "2");
    Put({5, 1, 1, 3, 2}, "45");
    ASSERT_TRUE(recorder.WriteRow() && recorder.WriteRow() && recorder.CloseFiles());
    EXPECT_TRUE(Lines("Site_SIDU1-2.csv").at(7).starts_with("2,09:00:00,,,,,45,"));

    int changes = 0;
    player.onOtherSystem = [&] { ++changes; };
    ASSERT_TRUE(player.Open(folder.Path(), "Site"));
    EXPECT_FALSE(player.Header().system.newHru);
    EXPECT_EQ(Play(), "1/ 2/ 2/");
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(player.Header().system.special[kWHU], std::vector{4});

    RemoveFile(folder / "Site_HR1-2.csv");
    ASSERT_TRUE(player.Rewind());
    EXPECT_EQ(Play(), "1/");
    EXPECT_EQ(player.ErrorFile(), "Site_HR1-2");
}

// ---- When writing fails

TEST_F(Recordings, AKilledProgramLosesTheLastRowAtMost)
{
    Connect(Type::AerisIV, {1, 1, 0});
    EXPECT_EXIT(
        {
            recorder.BeginRecording(folder.Path(), "Site");
            for (const char* value : {"1", "2", "3"}) {
                Put(kAir, value);
                Put(kRoom, value);
                recorder.WriteRow();
            }
            raise(SIGKILL);
        },
        testing::KilledBySignal(SIGKILL), "");
    ASSERT_TRUE(player.Open(folder.Path(), "Site"));
    EXPECT_EQ(Play(), "1/1 2/2 3/3");

    // In the middle of the last line, where its values are cut.
    const std::string whole = Bytes("Site_ODU1.csv");
    for (const std::size_t missing : {1, 2, 30, 80}) {
        player.Close();
        Write("Site_ODU1.csv", whole.substr(0, whole.size() - missing));
        ASSERT_TRUE(player.Open(folder.Path(), "Site"));
        EXPECT_EQ(Play(), "1/1 2/2") << missing;
    }
}

TEST_F(Recordings, AFullDiskEndsTheRecordingAndLeavesItsRows)
{
    Connect(Type::AerisIV, {1, 1, 0});
    Put(kAir, "5");
    Put(kRoom, "6");
    ASSERT_TRUE(recorder.BeginRecording(folder.Path(), "Site") && recorder.WriteRow() && recorder.WriteRow());
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{rlim_t(FileSize(folder / "Site_ODU1.csv") + 40), before.rlim_max};
    const auto handler = signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    const bool written = recorder.WriteRow();
    setrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, handler);

    EXPECT_FALSE(written || recorder.IsRecording() || recorder.WriteRow());
    EXPECT_TRUE(recorder.HasError());
    ASSERT_TRUE(player.Open(folder.Path(), "Site"));
    EXPECT_EQ(Play(), "5/6 5/6");
}

TEST_F(Recordings, AFolderThatIsMissing)
{
    Connect(Type::AerisIV, {1, 1, 0});
    EXPECT_FALSE(recorder.BeginRecording(folder / "stick", "Site"));
    EXPECT_EQ(recorder.ErrorFile(), "Site_ODU1");
    MakeFolder(folder / "stick");
    ASSERT_TRUE(recorder.BeginRecording(folder / "stick", "Site") && recorder.WriteRow());
    EXPECT_FALSE(recorder.HasError());
    std::filesystem::remove_all(folder / "stick");
    EXPECT_FALSE(recorder.WriteRow() || recorder.IsRecording());
}

// ---- When other programs write to its files

TEST_F(Recordings, WhatAnotherProgramSavesOrDeletesTakesNoRowsAway)
{
    Connect(Type::AerisIV, {1, 1, 0});
    int row = 0;
    const auto write = [&](int rows) {
        for (const int last = row + rows; row < last; clock.Advance(2000)) {
            Put(kAir, std::to_string(++row));
            Put(kRoom, std::to_string(row));
            ASSERT_TRUE(recorder.WriteRow());
        }
    };
    enum class How { Replaces, Deletes, WritesOver };
    const struct {
        const char* file;
        How how;
        int more; // rows until the recording is stopped
        const char* seen;
    } kCases[] = {
        {"Site_ODU1.csv", How::Replaces, 2, "1/1 2/2 3/3 4/4 5/5 6/6 7/7 8/8"},
        {"Site_IDU1.csv", How::Replaces, 2, "1/1 2/2 3/3 4/4 5/5 6/6 7/7 8/8"},
        {"Site_ODU1.csv", How::Replaces, 0, "1/1 2/2 3/3 4/4 5/5 6/6"},
        {"Site_IDU1.csv", How::Deletes, 2, "1/1 2/2 3/3 4/4 5/5 6/6 7/7 8/8"},
        {"Site_IDU1.csv", How::WritesOver, 2, "1/1 2/2 3/3 4/ 5/ 6/ 7/7 8/8"}, // nobody has the others any more
        {"Site_ODU1.csv", How::WritesOver, 0, "1/1 2/2 3/3"},
    };
    for (const auto& c : kCases) {
        SCOPED_TRACE(Format("%s, %d, %d", c.file, int(c.how), c.more));
        row = 0;
        ASSERT_TRUE(recorder.BeginRecording(folder.Path(), "Site"));
        write(3);
        const std::string opened = Bytes(c.file);
        write(3);
        if (c.how == How::WritesOver) {
            Write(c.file, opened);
        } else {
            RemoveFile(folder / c.file);
            if (c.how == How::Replaces)
                Write(c.file, opened);
        }
        write(c.more);
        ASSERT_TRUE(recorder.CloseFiles());
        ASSERT_TRUE(player.Open(folder.Path(), "Site", FileExists(folder / "Site_ODU1.csv") ? 1 : 2));
        EXPECT_EQ(Play(), c.seen);
        EXPECT_EQ(player.GetEntryCount(), row - (c.how == How::WritesOver && c.more == 0 ? 3 : 0));
        player.Close();
        for (const std::string& name : ListFolder(folder.Path()))
            RemoveFile(folder / name);
    }
}

// He takes the next set for a superfluous copy.
TEST_F(Recordings, PlaysPastASetThatWasDeletedWhileItRan)
{
    Connect(Type::AerisIV, {1, 1, 0});
    ASSERT_TRUE(recorder.BeginRecording(folder.Path(), "Site"));
    for (const char* row : {"1", "2", "3"}) {
        Put(kAir, row);
        ASSERT_TRUE(recorder.WriteRow());
        RemoveFile(folder / (*row == '1' ? "Site_IDU1.csv" : *row == '2' ? "Site_ODU1-2.csv" : "none"));
    }
    ASSERT_TRUE(recorder.CloseFiles() && player.Open(folder.Path(), "Site"));
    EXPECT_EQ(Play(), "1/ 2/ 3/");
}

TEST_F(Recordings, TwoWindowsUnderOneName)
{
    Connect(Type::AerisIV, {1, 1, 0});
    CDataSave other;
    Put(kAir, "100");
    ASSERT_TRUE(recorder.BeginRecording(folder.Path(), "Site") && recorder.WriteRow());
    clock.Advance(2000);
    ASSERT_TRUE(other.BeginRecording(folder.Path(), "Site"));
    for (const char* row : {"1", "2", "3"}) {
        Put(kAir, row);
        ASSERT_TRUE(other.WriteRow());
        Put(kAir, std::string("10") + row);
        ASSERT_TRUE(recorder.WriteRow());
        clock.Advance(2000);
    }
    ASSERT_TRUE(recorder.CloseFiles() && other.CloseFiles());
    ASSERT_TRUE(player.Open(folder.Path(), "Site"));
    EXPECT_EQ(Play(), "1/ 2/ 3/");
    player.Close();
    ASSERT_TRUE(player.Open(folder.Path(), "Site", 2));
    EXPECT_EQ(Play(), "100/ 101/ 102/ 103/");
}

// ---- Files from outside

TEST_F(Recordings, HeadersThatAreRefused)
{
    const struct {
        const char *table, *what, *by;
    } kCases[] = {
        {"ODU1", "1Unit", "5Unit"},
        {"ODU1", "1Unit", "0Unit"},
        {"ODU1", "1Unit", "2Unit"}, // not what the columns are
        {"ODU1", "IDU NUM:,12", "IDU NUM:,0"},
        {"ODU1", "IDU NUM:,12", "IDU NUM:,65"},
        {"ODU1", "IDU NUM:,12", "IDU NUM:,99999999999"},
        {"ODU1", "Hrunit NUM:,0", "Hrunit NUM:,65"},
        {"ODU1", "Hrunit NUM:,0", "Hrunit NUM:,-1"},
        {"ODU1", "DXC:,0", "DXC:,-1"},
        {"ODU1", "DXC:,0", "DXC:,2;1"},
        {"ODU1", "DXC:,0", "DXC:,1;65"},
        {"ODU1", "DXC:,0", "DXC:,1;-1"},
        {"ODU1", "SHOWCASE:,", ""},
        {"ODU1", "Aeris 5", "Aeris 500"},
        {"ODU1", "siter,time", "number,time"},
        {"ODU2", "09:00:00, 2026", "08:00:00, 2026"}, // of another recording
        {"IDU2", "IDU NUM:,12", "IDU NUM:,11"},
        {"IDU1", "IDU1 Data", "IDU2 Data"}, // renamed
        {"IDU2", "Zazer", "\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n"},
    };
    Connect(Type::Aeris5, {1, 12, 0});
    Record(2);
    const auto refused = [&](const std::string& name) {
        return !player.Open(folder.Path(), "Site") && player.ErrorFile() == name && !g_bRecordingLoaded;
    };
    for (const auto& c : kCases) {
        const std::string name = Format("Site_%s", c.table), good = Bytes(name + ".csv");
        Change(name + ".csv", c.what, c.by);
        EXPECT_TRUE(refused(name)) << c.by;
        player.Close();
        Write(name + ".csv", good);
    }

    const std::string good = Bytes("Site_ODU1.csv");
    std::string many = ":,33";
    for (int n = 1; n <= 33; ++n)
        many += ";1";
    Change("Site_ODU1.csv", "DXC:,0,FAU:,0", "DXC" + many + ",FAU" + many);
    EXPECT_TRUE(refused("Site_ODU1"));
    Write("Site_ODU1.csv", good);

    RemoveFile(folder / "Site_FDD.csv"); // may be missing
    ASSERT_TRUE(player.Open(folder.Path(), "Site"));
    EXPECT_EQ(Play(), "1/1 2/2");
    player.Close();
    RemoveFile(folder / "Site_IDU2.csv");
    EXPECT_TRUE(refused("Site_IDU2"));
    mkfifo((folder / "Site_IDU2.csv").c_str(), 0600);
    EXPECT_TRUE(refused("Site_IDU2"));
}

TEST_F(Recordings, RowsPlayAsFarAsTheyAreGood)
{
    const struct {
        const char *table, *what;
        std::string by;
        const char* seen;
    } kCases[] = {
        {"IDU1", "\n2,09", "\nx,09", "1/1 2/ 3/3"},
        {"ODU1", "\n2,09", "\nx,09", "1/1 3/3"},
        {"IDU1", "\n2,09:00:02,", "\n2,09:00:02", "1/1 2/ 3/3"}, // a field too few
        {"ODU1", "\n2,09", std::string("\n2,\0", 4), "1/1 3/3"},
        {"ODU1", "\n2,09", '\n' + std::string(20000, '\xFF') + "\n2,09", "1/1 2/2 3/3"},
        {"ODU1", "\n3,09", "\n4294967295,09", "1/1 2/2 3/"},
        {"ODU1", "\n3,09", "\n99999999999999999999,09", "1/1 2/2"},
        {"IDU1", "\r\n", ",,,\n", "1/1 2/2 3/3"}, // saved by a spreadsheet
    };
    Connect(Type::AerisIV, {1, 1, 0});
    Record(3);
    for (const auto& c : kCases) {
        const std::string name = Format("Site_%s.csv", c.table), good = Bytes(name);
        Change(name, c.what, c.by);
        ASSERT_TRUE(player.Open(folder.Path(), "Site"));
        EXPECT_EQ(Play(), c.seen) << c.what;
        player.Close();
        Write(name, good);
    }

    // Far more than could be read in the time of a test.
    std::filesystem::resize_file(folder / "Site_ODU1.csv", std::uintmax_t(1) << 38);
    ASSERT_TRUE(player.Open(folder.Path(), "Site"));
    EXPECT_EQ(Play(), "1/1 2/2 3/3");
}

TEST_F(Recordings, AStickThatIsPulledOutIsNotTheEndOfTheRecording)
{
    Connect(Type::Aeris5, {1, 1, 0});
    Record(200);
    ASSERT_TRUE(player.Open(folder.Path(), "Site"));
    std::filesystem::resize_file(folder / "Site_ODU1.csv", 12'000);
    while (player.Step()) {
    }
    EXPECT_EQ(player.ErrorFile(), "Site_ODU1");
}

TEST_F(Recordings, TheSecondOfTwoJoinedFilesIsNotLeftOutWithoutAWord)
{
    Connect(Type::Aeris5, {1, 1, 0});
    for (const int more : {2, 4}) {
        Record(3);
        std::map<std::string, std::string> first;
        for (const std::string& name : ListFolder(folder.Path()))
            first[name] = Bytes(name);
        Record(more);
        for (const auto& [name, bytes] : first)
            Write(name, bytes + Bytes(name));
        ASSERT_TRUE(player.Open(folder.Path(), "Site"));
        EXPECT_EQ(Play(), "1/1 2/2 3/3") << more;
        EXPECT_EQ(player.ErrorFile(), "Site_ODU1") << more;
        player.Close();
    }
}

// One makes all lines equally long, another one those of each block of sixteen, a third one cuts each line. "2." is a
// number to them, and "2;5;17" may be three. Where a semicolon parts the fields, each line is a single one, or all are
// parted by it.
TEST_F(Recordings, ThoseThatASpreadsheetHasSavedPlay)
{
    constexpr int kRows = 40;
    const auto save = [this](const std::string& name, std::size_t block) {
        std::vector<std::vector<std::string>> lines;
        for (const std::string& line : Lines(name)) {
            std::vector<std::string>& fields = lines.emplace_back(1);
            bool quoted = false;
            for (const char c : line) {
                quoted ^= c == '"';
                if ((c == ',' || c == ';') && !quoted)
                    fields.emplace_back();
                else
                    fields.back() += c;
            }
            for (std::string& field : fields)
                if (field.size() > 1 && field.ends_with('.'))
                    field.pop_back();
            while (fields.back().empty())
                fields.pop_back();
        }
        std::string saved;
        for (std::size_t at = 0; at < lines.size(); at += block) {
            const std::span part(&lines[at], std::min(block, lines.size() - at));
            const std::size_t width =
                std::ranges::max_element(part, {}, [](auto& line) { return line.size(); })->size();
            for (std::vector<std::string>& line : part) {
                line.resize(width);
                for (const std::string& field : line)
                    saved += (&field == &line[0] ? "" : ",") + field;
                saved += "\r\n";
            }
        }
        Write(name, saved);
    };
    const auto quote = [](std::string text, std::string_view ifItHas) {
        if (text.find_first_of(ifItHas) == text.npos)
            return text;
        ReplaceAll(text, "\"", "\"\"");
        return '"' + text + '"';
    };
    const auto saveWholeLines = [&](const std::string& name, std::string_view quoted) {
        std::string saved;
        for (const std::string& line : Lines(name)) {
            const auto cells = Split(line, ';');
            for (const std::string_view cell : cells)
                saved += quote(std::string(cell), quoted) + (&cell == &cells.back() ? "" : ";");
            saved += cells.size() > 1 ? "\r\n" : ";;\r\n";
        }
        Write(name, saved);
    };
    // Where it reads the fields as they are, and writes "45,5".
    const auto saveWithDecimalCommas = [&](const std::string& name, const std::string& separator) {
        const std::vector<std::string> lines = Lines(name);
        const std::size_t width = Split(lines.back(), ',').size();
        std::string saved;
        for (const std::string& line : lines) {
            std::vector<std::string> cells(1);
            bool quoted = false;
            for (const char c : line)
                if (c == '"')
                    quoted = !quoted;
                else if (c == ',' && !quoted)
                    cells.emplace_back();
                else
                    cells.back() += c;
            cells.resize(std::max(cells.size(), width));
            for (std::string& cell : cells) {
                if (cell == "45.5")
                    cell = "45,5";
                saved += quote(cell, separator + '"') + (&cell == &cells.back() ? "\r\n" : separator);
            }
        }
        Write(name, saved);
    };
    constexpr CellPlace kLastOfHru{7, 1, 1, 45, 3}, kLast{1, 8, 2, 4, 2};
    Connect(Type::Aeris5_HR, {1, 12, 2});
    bExistNEWHRU = 1;
    g_System.SpecialIduCount[kWHU] = 2;
    g_SpecialIduList[kWHU][1] = 5;
    g_SpecialIduList[kWHU][2] = 17;
    Label({1, 5, 1, 1, 1}, "Outdoor air");
    Label({7, 1, 1, 45, 1}, "Last of a heat-recovery unit");
    Put(kLastOfHru, "45.5");
    Put({1, 2, 1, 10, 12}, "0a"); // the address of its central control
    Record(kRows);
    const RecordedSystem system = ConnectedSystem();
    std::string all;
    for (int row = 1; row <= kRows; ++row)
        all += (row > 1 ? " " : "") + Format("%d/%d", row, row);
    const std::vector<std::string> names = ListFolder(folder.Path());
    std::map<std::string, std::string> good;
    for (const std::string& name : names)
        good[name] = Bytes(name);
    const auto expectAll = [&](const std::string& what) {
        SCOPED_TRACE(what);
        ASSERT_TRUE(player.Open(folder.Path(), "Site")) << player.ErrorFile();
        EXPECT_EQ(player.Header().system, system);
        EXPECT_EQ(Play(), all);
        ASSERT_TRUE(player.Rewind() && player.Step());
        EXPECT_EQ(kLastOfHru.Text() + '|' + kLast.Text(), "45.5|");
        player.Close();
    };
    for (const std::size_t block : {100, 16, 1}) {
        for (const std::string& name : names) {
            Write(name, good[name]);
            save(name, block);
        }
        expectAll(Format("lines as long as those of %zu", block));
    }
    const struct {
        const char* what;
        std::function<void(const std::string&)> save;
    } kForms[] = {
        {"a line is a cell", [&](const std::string& name) { saveWholeLines(name, "\""); }},
        {"a line is a quoted cell", [&](const std::string& name) { saveWholeLines(name, "\","); }},
        {"semicolons", [&](const std::string& name) { saveWithDecimalCommas(name, ";"); }},
        {"quoted numbers", [&](const std::string& name) { saveWithDecimalCommas(name, ","); }},
    };
    for (const auto& form : kForms)
        for (const bool many : {true, false}) {
            for (const std::string& name : names) {
                Write(name, good[name]);
                if (many || name == "Site_ODU1.csv")
                    form.save(name);
            }
            expectAll(std::string(form.what) + (many ? "" : " in one file"));
        }

    // Where "45.5" is no number, it may be a date.
    for (const char* date : {"22. Mai", "Nov 67", "janv.-35", "07.05.26", "2026-05-07"}) {
        for (const std::string& name : names)
            Write(name, good[name]);
        saveWithDecimalCommas("Site_HR1.csv", ";");
        const std::string saved = Bytes("Site_HR1.csv");
        Write("Site_HR1.csv", std::string(saved).replace(saved.rfind("45,5"), 4, date));
        ASSERT_TRUE(player.Open(folder.Path(), "Site"));
        EXPECT_TRUE(player.SeekRow(kRows - 2) && player.Step());
        EXPECT_EQ(kLastOfHru.Text(), "45.5");
        EXPECT_TRUE(player.Step());
        EXPECT_EQ(kLastOfHru.Text(), "") << date;
        player.Close();
        Change("Site_HR1.csv", "45,5", date);
        EXPECT_FALSE(player.Open(folder.Path(), "Site")) << date;
        EXPECT_EQ(player.ErrorFile(), "Site_HR1");
    }
    Write("Site_HR1.csv", good["Site_HR1.csv"]);
    saveWithDecimalCommas("Site_ODU1.csv", ";");
    Change("Site_ODU1.csv", ";09:00:02;", ";09:00:02 vorm.;");
    ASSERT_TRUE(player.Open(folder.Path(), "Site"));
    EXPECT_TRUE(Play().starts_with("1/1 3/3 "));
}

TEST_F(Recordings, AValueOfAnotherTimeDoesNotStay)
{
    Connect(Type::AerisIV, {1, 1, 0});
    ASSERT_TRUE(recorder.BeginRecording(folder.Path(), "Site") && recorder.WriteRow());
    Put(kAir, "35");
    ASSERT_TRUE(recorder.WriteRow() && recorder.CloseFiles());
    ASSERT_TRUE(player.Open(folder.Path(), "Site") && player.Step());
    EXPECT_EQ(kAir.Text(), "");
    EXPECT_EQ(kRoom.Find()->nCount, 0); // an empty field is no item
}

TEST_F(Recordings, RandomAndCutBytes)
{
    Connect(Type::Aeris5_HR, {2, 2, 1});
    g_System.SpecialIduCount[kDXC] = 1;
    Record(4);
    const std::vector<std::string> names = ListFolder(folder.Path());
    std::mt19937 random(11);
    int played = 0;
    for (int round = 0; round < 400; ++round) {
        const std::string name = round % 2 ? "Site_ODU1.csv" : names[random() % names.size()], good = Bytes(name);
        std::string bytes = good;
        for (int n = 0; n < 3; ++n)
            bytes[random() % bytes.size()] = random() % 2 ? char(random()) : ",\n;9/\""[random() % 6];
        Write(name, round % 5 ? bytes : bytes.substr(0, random() % bytes.size()));
        if (player.Open(folder.Path(), "Site")) {
            player.SeekRow(int(random() % 2));
            int steps = 0;
            while (player.Step())
                ASSERT_LE(++steps, 8);
            ++played;
        } else {
            EXPECT_TRUE(player.HasError());
        }
        player.Close();
        Write(name, good);
    }
    EXPECT_GT(played, 50);
}
