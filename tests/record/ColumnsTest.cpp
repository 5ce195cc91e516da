#include "common/Messages.h"
#include "decoders/odu/Decoders.h"
#include "platform/core/File.h"
#include "platform/core/Text.h"
#include "proto/Checks.h"
#include "proto/Model.h"
#include "record/RecordTables.h"

#include <gtest/gtest.h>

#include <map>

// columns.txt keeps which value stands where in the recordings that engineers have: a line for each list of columns,
// with two letters made of the key of each name, and the types that have it.
namespace
{
using Names = std::vector<std::string>;

struct Variant {
    const char* name;
    bool newer; // heat-recovery units of the newer kind, or levels of a turbo chiller
    bool onLine;
};
constexpr Variant kVariants[] = {{"", false, false}, {"new", true, false}, {"line", false, true}};

// By table; a special indoor unit has a list by its kind.
std::map<std::string, Names> ColumnsOf(int type, const Variant& variant)
{
    ResetState();
    g_ItemQueue.RemoveAll();
    SetModelType(type);
    g_Setup.Ref = "R410A";
    g_Setup.bIduLink = variant.onLine;
    bExistNEWHRU = g_bChillerLevels = variant.newer;
    g_bPlayback = g_bRecordingLoaded = 1; // then no unit need report
    RecordedSystem system{.type = type, .counts = CurrentModel().Limit({1, 1, 1}), .newHru = variant.newer};
    g_System.UnitOfODU = 1;
    g_System.UnitOfHRU = system.counts.hru;
    for (int kind = kAWHP; kind <= kSHOWCASE; ++kind)
        g_SpecialIduPlayList[kind][0] = g_System.UnitOfIDU = kind;
    MakeDecoder(type)->SetParser({}, Decoder::kAll, Decoder::kAll);
    for (int kind = kAWHP; kind <= kSHOWCASE; ++kind)
        system.special[kind].resize(g_System.SpecialIduCount[kind]);

    std::map<CellPlace, std::string> texts;
    for (ITEM_MSG item; g_ItemQueue.Pop(item);)
        texts[{item.nGroup, item.nSection, item.nSub, item.nCode / 100, item.nCode % 100}] = item.text;
    std::map<std::string, Names> columns;
    for (const RecordTable* const table : TablesOf(system)) {
        std::string list = table->name;
        for (const RecordItem& item : ItemsOf(system, *table)) {
            const std::string name = item.fixedName ? item.fixedName : texts[item.label];
            if (table->kind == TableKind::SpecialIdu && item.label.row == 1)
                list = name;
            columns[list].push_back(name);
        }
    }
    ResetState();
    return columns;
}

std::string MarkOf(const std::string& name)
{
    const int sum = Crc16Xmodem({reinterpret_cast<const std::uint8_t*>(name.data()), name.size()});
    return name.empty() ? ".." : Format("%c%c", 'a' + sum % 26, 'a' + sum / 26 % 26);
}

// What an older recording would show wrongly; empty: nothing.
std::string Misread(std::string_view marks, const Names& names)
{
    if (marks.size() != 2 * names.size())
        return "there are more or fewer columns, so no older file opens";
    for (std::size_t n = 0; n < names.size(); ++n)
        if (const auto mark = marks.substr(2 * n, 2); mark != ".." && mark != MarkOf(names[n]))
            return (names[n].empty() ? "nothing" : names[n]) + " stands where another value was";
    return "";
}

TEST(RecordedColumns, StayWhereOlderRecordingsHaveThem)
{
    SetMessageTeller([](const std::string&) {});
    std::map<std::string, std::map<std::string, Names>> systems;
    std::map<std::string, std::string> lines;
    for (int type = 0; type < kModelTypes; ++type)
        for (const Variant& variant : kVariants) {
            if (!GetModelType(type).Exists())
                continue;
            const std::string plain = std::to_string(type), system = plain + variant.name;
            systems[system] = ColumnsOf(type, variant);
            for (const auto& [list, names] : systems[system]) {
                std::string marks;
                for (const std::string& name : names)
                    marks += MarkOf(name);
                if (system == plain || names != systems[plain][list])
                    lines[list + ' ' + marks] += ' ' + system;
            }
        }
    SetMessageTeller(nullptr);

    const std::string file = SOURCE_DIR "/tests/record/columns.txt", kept = ReadWholeFile(file).value_or("");
    std::string misread;
    for (const std::string_view line : Split(kept, '\n')) {
        const auto words = Split(line, ' ');
        for (std::size_t n = 2; n < words.size(); ++n) {
            const std::string list(words[0]), system(words[n]);
            if (const std::string what = Misread(words[1], systems[system][list]); !what.empty())
                misread += "\n  type " + system + ", " + list + ": " + what;
        }
    }
    if (!misread.empty())
        FAIL()
            << "A recording does not name its values: they are found by their place. Those that engineers have would "
               "show values under wrong names:"
            << misread
            << "\nPut a new row behind the last one that these types have in its table on the screen. A row whose "
               "value is no longer reported stays, with \"-\".\n"
               "Only where the same value has got another key: delete the lines with these types from "
            << file << ", and run this test again.";

    std::string now;
    for (const auto& [list, types] : lines)
        now += list + types + '\n';
    if (now != kept) {
        const std::string fresh = JoinPath(ExecutableFolder(), "columns.txt");
        ASSERT_TRUE(ReplaceWholeFile(fresh, now));
        FAIL() << "There are new columns, and all others have kept their places. Let the next change keep these too:\n"
                  "  cp "
               << fresh << ' ' << file;
    }
}
} // namespace
