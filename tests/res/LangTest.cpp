// The shipped language file against the program: what the code asks for is there, and every text can be used where
// it stands. The file is read here by its plain lines, without the program's own reader.

#include "tests/res/SourceLines.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <string>

namespace
{

namespace fs = std::filesystem;

std::size_t Count(const std::string& text, const std::string& part)
{
    std::size_t count = 0;
    for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + part.size()))
        ++count;
    return count;
}

class LangFile : public testing::Test
{
protected:
    void SetUp() override
    {
        std::ifstream file(fs::path(SOURCE_DIR) / "res/Lang.ini");
        ASSERT_TRUE(file);
        for (std::string line; std::getline(file, line);) {
            const std::size_t equals = line.find('=');
            if (!line.starts_with("TXT_") || equals == std::string::npos)
                continue;
            const std::string key = line.substr(0, equals);
            EXPECT_TRUE(m_texts.emplace(key, line.substr(equals + 1)).second) << key << " stands there twice";
        }
        ASSERT_GT(m_texts.size(), 1000u);
    }

    std::map<std::string, std::string> m_texts;
};

TEST_F(LangFile, EveryTextCanBeUsed)
{
    // A larger file is refused at the start.
    EXPECT_LT(fs::file_size(fs::path(SOURCE_DIR) / "res/Lang.ini"), 1'000'000u);

    // The code puts a number into these, and into no other.
    const std::set<std::string> formats = {
        "TXT_TOOMANY_GRAPH",     "TXT_TOOMANY_GRAPH_ITEM", "TXT_MONTAB_NEWGRAPH_1", "TXT_MONTAB_NEWGRAPH_2",
        "TXT_MONTAB_NEWGRAPH_3", "TXT_MONTAB_NEWGRAPH_4",  "TXT_MONTAB_NEWGRAPH_5",
    };
    // Rows with two values: recordings give such a label two columns.
    const std::set<std::string> twoValues = {"TXT_INV1_TARGETTING_N_TRACE", "TXT_INV2_TARGETTING_N_TRACE"};
    for (const auto& [key, text] : m_texts) {
        SCOPED_TRACE(key + "=" + text);
        const bool quoted = text.size() > 2 && text.front() == '"' && text.back() == '"';
        EXPECT_NE(text.find_first_not_of(" \t\r\""), std::string::npos) << "empty";
        EXPECT_TRUE(quoted || text.find_first_of(";\"") == std::string::npos) << "cut by the reader";
        const bool format = formats.contains(key);
        EXPECT_EQ(Count(text, "%d"), format ? 1u : 0u);
        EXPECT_EQ(Count(text, "%"), format ? 1u : 0u);
        const std::size_t slash = text.find('/');
        EXPECT_EQ(slash != std::string::npos && slash > 0, twoValues.contains(key));
    }
}

TEST_F(LangFile, HoldsEveryKeyOfTheCode)
{
    std::set<std::string> missing;
    ForEachSourceLine([&](const fs::path& file, const std::string& line) {
        for (std::size_t at = line.find("\"TXT_"); at != std::string::npos; at = line.find("\"TXT_", at + 1)) {
            const std::size_t end = line.find('"', at + 1);
            const std::string key = line.substr(at + 1, end - at - 1);
            // The code adds a name or a number to a key that is only a beginning.
            const bool beginning = key.ends_with('_') || key.find('%') != std::string::npos;
            if (!beginning && !m_texts.contains(key) && !m_texts.contains(key + "1"))
                missing.insert(key + " (" + fs::relative(file, SOURCE_DIR).string() + ")");
        }
    });
    for (const std::string& key : missing)
        ADD_FAILURE() << "no text for " << key;
}

} // namespace
