#include "record/RecordNames.h"

#include "platform/core/File.h"
#include "platform/core/Text.h"
#include "proto/State.h"

#include <algorithm>

std::string StripTableSuffix(std::string_view name)
{
    constexpr std::string_view kSuffix = "_ODU1";
    if (ToUpper(name).ends_with(kSuffix))
        name.remove_suffix(kSuffix.size());
    return std::string(name);
}

std::string MakeFilePrefix(std::string_view folder, std::string_view base)
{
    return JoinPath(folder, base.empty() ? "" : std::string(base) + '_');
}

std::string MakeTableFileName(std::string_view prefix, std::string_view table, int set)
{
    return std::string(prefix).append(table) + (set > 1 ? Format("-%d.csv", set) : ".csv");
}

std::string NamePartOf(std::string_view path)
{
    const std::string name = FileNameOf(path);
    return EqualNoCase(ExtensionOf(name), "csv") ? name.substr(0, name.rfind('.')) : name;
}

int TakeSetNumber(std::string& name)
{
    constexpr int kHighest = 1'000'000'000; // leaves room to count on
    const std::size_t dash = name.find_last_not_of("0123456789");
    if (dash == name.npos || dash == 0 || dash + 1 == name.size() || name[dash] != '-')
        return 1;
    const int set = std::clamp(ParseInt(name.substr(dash + 1)), 1, kHighest);
    name.resize(dash);
    return set;
}

std::string GetDataFolder()
{
    if (!g_RecordFolder.empty())
        return g_RecordFolder;
    const std::string folder = JoinPath(ProgramFolder(), "Data");
    return MakeFolder(folder) ? folder : ProgramFolder();
}

FileQuestion DataFileQuestion(const char* caption)
{
    return {.caption = caption,
            .filterName = "Data Files(*.csv)",
            .pattern = "*_ODU1*.csv",
            .extension = "csv",
            .folder = GetDataFolder()};
}
