#include "common/IniFile.h"

#include "platform/core/File.h"
#include "platform/core/Text.h"

#include <algorithm>

namespace
{
constexpr char Lower(char c)
{
    return c >= 'A' && c <= 'Z' ? char(c + 32) : c;
}

bool IsBlank(char c)
{
    return c == ' ' || c == '\t';
}

bool IsQuote(char c)
{
    return c == '"' || c == '\'';
}

// The text up to its closing quotation mark, or nothing when there is none. `line` goes on behind it.
bool TakeQuoted(std::string_view& line, std::string_view& text)
{
    const std::size_t end = line.find(line.front(), 1);
    text = line.substr(1, end == line.npos ? line.npos : end - 1);
    line.remove_prefix(end == line.npos ? line.size() : end + 1);
    return end != line.npos;
}

bool SplitKeyValue(std::string_view line, std::string_view& key, std::string_view& value)
{
    if (IsQuote(line.front())) {
        if (!TakeQuoted(line, key))
            return false;
    } else {
        const std::size_t end = line.find('=');
        if (end == line.npos)
            return false;
        key = Trim(line.substr(0, end));
        line.remove_prefix(end);
    }
    auto skipBlanks = [&] {
        while (!line.empty() && IsBlank(line.front()))
            line.remove_prefix(1);
    };
    skipBlanks();
    if (key.empty() || line.empty() || line.front() != '=')
        return false;
    line.remove_prefix(1);
    skipBlanks();
    if (!line.empty() && IsQuote(line.front()))
        TakeQuoted(line, value);
    else
        value = Trim(line.substr(0, line.find(';')));
    return true;
}
} // namespace

std::size_t CIniFile::Hash::operator()(std::string_view name) const
{
    std::size_t hash = 14695981039346656037ull;
    for (const char c : name)
        hash = (hash ^ std::uint8_t(Lower(c))) * 1099511628211ull;
    return hash;
}

bool CIniFile::Equal::operator()(std::string_view a, std::string_view b) const
{
    return EqualNoCase(a, b);
}

bool CIniFile::Load(std::string_view path)
{
    Clear();
    const auto bytes = ReadWholeFile(path, kLimit);
    if (!bytes)
        return false;
    ParseBuffer(*bytes);
    return true;
}

void CIniFile::ParseBuffer(std::string_view bytes)
{
    Clear();
    std::string text;
    if (bytes.starts_with("\xFF\xFE"))
        text = ToUtf8(bytes, Encoding::Utf16);
    else
        text = ToUtf8(bytes.substr(0, bytes.find('\0')), Encoding::Utf8);

    Section* section = nullptr;
    std::string_view rest = std::string_view(text).substr(0, text.find('\0'));
    while (!rest.empty()) {
        const std::size_t end = std::min(rest.find('\n'), rest.size());
        std::string_view line = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 1, rest.size()));
        while (!line.empty() && std::uint8_t(line.front()) <= ' ')
            line.remove_prefix(1);
        while (!line.empty() && std::uint8_t(line.back()) <= ' ')
            line.remove_suffix(1);
        if (line.empty() || line.front() == ';')
            continue;

        if (line.front() == '[' && line.back() == ']') {
            const std::string_view name = Trim(line.substr(1, line.size() - 2));
            section = name.empty() ? nullptr : &m_sections[std::string(name)];
        } else if (section) {
            std::string_view key = line, value;
            if (line.find('=') == line.npos || SplitKeyValue(line, key, value))
                (*section)[std::string(key)] = value;
        }
    }
}

const CIniFile::Section* CIniFile::FindSection(std::string_view name) const
{
    const auto found = m_sections.find(name);
    return found == m_sections.end() ? nullptr : &found->second;
}

const std::string* CIniFile::Find(std::string_view section, std::string_view key) const
{
    const Section* in = FindSection(section);
    if (!in)
        return nullptr;
    const auto found = in->find(key);
    return found == in->end() ? nullptr : &found->second;
}

std::string CIniFile::GetString(std::string_view section, std::string_view key, std::string_view missing) const
{
    const std::string* value = Find(section, key);
    return value && !value->empty() ? *value : std::string(missing);
}

int CIniFile::GetInt(std::string_view section, std::string_view key, int missing) const
{
    const std::string* value = Find(section, key);
    return value ? ParseInt(*value) : missing;
}

std::string IniValue(std::string_view value)
{
    std::string text(value);
    std::replace_if(
        text.begin(), text.end(), [](char c) { return std::uint8_t(c) < ' '; }, ' ');
    if (text.find('"') == text.npos)
        return '"' + text + '"';
    if (text.find('\'') != text.npos)
        std::replace(text.begin(), text.end(), '"', '\'');
    const char quote = text.find('"') == text.npos ? '"' : '\'';
    return quote + text + quote;
}
