#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <unordered_map>

// A file of sections with KEY=value lines, read whole. Names are found without regard to the case of ASCII letters.
//
// A line that begins with ";" is a remark. A value ends at ";" unless it stands in quotation marks. A later line of the
// same key wins, a repeated section goes on. A line without "=" is a key with an empty value.
class CIniFile
{
public:
    static constexpr std::size_t kLimit = 1'000'000; // bytes

    bool Load(std::string_view path); // false: missing, unreadable or too large
    // UTF-8, or UTF-16 when it begins with FF FE. The first zero byte ends it.
    void ParseBuffer(std::string_view bytes);
    void Clear() { m_sections.clear(); }

    bool Has(std::string_view section, std::string_view key) const { return Find(section, key) != nullptr; }
    // An empty value counts as missing.
    std::string GetString(std::string_view section, std::string_view key, std::string_view missing = {}) const;
    int GetInt(std::string_view section, std::string_view key, int missing = 0) const;

    struct Hash {
        using is_transparent = void;
        std::size_t operator()(std::string_view name) const;
    };
    struct Equal {
        using is_transparent = void;
        bool operator()(std::string_view a, std::string_view b) const;
    };
    using Section = std::unordered_map<std::string, std::string, Hash, Equal>;
    const Section* FindSection(std::string_view name) const;

private:
    const std::string* Find(std::string_view section, std::string_view key) const;
    std::unordered_map<std::string, Section, Hash, Equal> m_sections;
};

// A value as it must stand in such a file, so that it comes back unchanged. Line breaks become blanks; a text that
// holds both kinds of quotation marks gets single ones throughout.
std::string IniValue(std::string_view value);
