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

bool TakeTexts(const std::string& path)
{
    CIniFile file;
    if (!file.Load(path))
        return false;
    if (const CIniFile::Section* texts = file.FindSection("TEXT"))
        for (const auto& [key, text] : *texts)
            if (!text.empty())
                SetText(key, text);
    return true;
}
} // namespace

int LoadTextTable(std::string_view fileName)
{
    Table().clear();
    TakeTexts(JoinPath(ExecutableFolder(), fileName));
    const std::string path = JoinPath(ProgramFolder(), fileName);
    if (!TakeTexts(path)) {
        MessageBoxF("%s Error!\n%s: %s", std::string(fileName).c_str(), path.c_str(), LastFileError().c_str());
        return 0;
    }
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
