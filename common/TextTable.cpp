#include "common/TextTable.h"

#include "common/IniFile.h"
#include "common/Messages.h"
#include "platform/core/File.h"
#include "platform/core/Text.h"

namespace
{
CIniFile::Section& Table()
{
    static CIniFile::Section table;
    return table;
}
} // namespace

int LoadTextTable(std::string_view fileName)
{
    CIniFile file;
    Table().clear();
    const std::string path = JoinPath(ProgramFolder(), fileName);
    if (!file.Load(path)) {
        MessageBoxF("%s Error!\n%s: %s", std::string(fileName).c_str(), path.c_str(), LastFileError().c_str());
        return 0;
    }
    if (const CIniFile::Section* texts = file.FindSection("TEXT"))
        for (const auto& [key, text] : *texts)
            SetText(key, text);
    return 1;
}

const std::string& GetText(std::string_view key)
{
    static const std::string kNone;
    const auto found = Table().find(key);
    return found == Table().end() ? kNone : found->second;
}

void SetText(std::string_view key, std::string_view text)
{
    std::string lines(text);
    ReplaceAll(lines, "\\n", "\n");
    ReplaceAll(lines, "\\r", "\r");
    Table()[std::string(key)] = std::move(lines);
}
