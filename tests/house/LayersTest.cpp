#include "platform/core/File.h"
#include "platform/core/Text.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <set>

// A folder uses the folders below it, as CMakeLists.txt lists them, and never one above or beside it.
namespace
{
using Texts = std::vector<std::string_view>;

std::string ReadSource(const std::string& path)
{
    return ReadWholeFile(JoinPath(SOURCE_DIR, path)).value_or("");
}

// Folder by folder all that it may use, itself included.
std::map<std::string, std::set<std::string>> ReadFolders()
{
    std::map<std::string, std::set<std::string>> folders;
    std::map<std::string, std::string> folderOf; // target
    const std::string text = ReadSource("CMakeLists.txt");
    for (const std::string_view line : Split(text, '\n')) {
        constexpr std::string_view kCall = "varo_folder(";
        if (!line.starts_with(kCall))
            continue;
        const Texts words = Split(line.substr(kCall.size(), line.find(')') - kCall.size()), ' ');
        const std::string folder(words.at(1));
        folderOf[std::string(words[0])] = folder;
        folders[folder].insert(folder);
        for (const std::string_view word : Texts(words.begin() + 2, words.end())) {
            if (const auto used = folderOf.find(std::string(word)); used != folderOf.end())
                folders[folder].insert(folders[used->second].begin(), folders[used->second].end());
        }
    }
    return folders;
}

struct Include {
    std::string_view line, path;
    bool ofSystem;
};

std::vector<Include> IncludesOf(std::string_view text)
{
    std::vector<Include> includes;
    for (std::string_view line : Split(text, '\n')) {
        line = Trim(line);
        const std::size_t begin = line.find_first_of("<\"");
        if (line.starts_with("#include") && begin != line.npos)
            includes.push_back(
                {line, line.substr(begin + 1, line.find_first_of(">\"", begin + 1) - begin - 1), line[begin] == '<'});
    }
    return includes;
}

bool IsQt(const Include& include)
{
    return include.ofSystem && include.path.size() > 1 && include.path[0] == 'Q' && include.path[1] >= 'A' &&
           include.path[1] <= 'Z';
}
} // namespace

TEST(House, FoldersUseOnlyWhatLiesBelowThem)
{
    const auto folders = ReadFolders();
    ASSERT_GE(folders.size(), 10u);
    int sources = 0;
    for (const auto& [folder, uses] : folders) {
        const std::filesystem::path top = JoinPath(SOURCE_DIR, folder);
        std::error_code noFolder;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(top, noFolder)) {
            const std::string name = entry.path().lexically_relative(top);
            if (ExtensionOf(name) != "cpp" && ExtensionOf(name) != "h")
                continue;
            ++sources;
            const std::string text = ReadSource(JoinPath(folder, name));
            const bool ofWindows = folder == "platform/ui";
            for (const Include& include : IncludesOf(text)) {
                const std::string from = FolderOf(include.path);
                EXPECT_TRUE(include.ofSystem || uses.contains(from) || uses.contains(FolderOf(from)))
                    << folder << "/" << name << " may not use this folder: " << include.line;
                EXPECT_TRUE(ofWindows || !IsQt(include))
                    << folder << "/" << name << " may not use the toolkit: " << include.line;
                if (from == "platform/ui" && !ofWindows) {
                    const std::string header = ReadSource(std::string(include.path));
                    for (const Include& inner : IncludesOf(header))
                        EXPECT_FALSE(IsQt(inner)) << folder << "/" << name << " gets the toolkit by: " << include.line;
                }
            }
            // Tests could not advance such a time.
            for (const char* clock : {"system_clock", "steady_clock", "sleep_for", "sleep(", "clock_gettime",
                                      "gettimeofday", "std::time(", "QElapsedTimer", "QDateTime::current"}) {
                EXPECT_TRUE(folder == "platform/core" || text.find(clock) == text.npos)
                    << folder << "/" << name << " has a time of its own: " << clock;
            }
            // They write through links.
            for (const char* writer : {"ofstream", "fopen", "QSaveFile", "<QFile>", "QSettings"}) {
                EXPECT_TRUE(folder == "platform/core" || text.find(writer) == text.npos)
                    << folder << "/" << name << " writes files past platform/core/File.h: " << writer;
            }
        }
    }
    EXPECT_GE(sources, 50);
}
