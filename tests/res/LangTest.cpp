// The shipped language file against the program: what the code asks for is there, and every text can be used where
// it stands. The file is read here by its plain lines, without the program's own reader.

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <regex>
#include <set>
#include <string>

namespace
{

namespace fs = std::filesystem;

std::string ReadAll(const fs::path& path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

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
    const std::regex formats("TXT_TOOMANY_GRAPH(_ITEM)?|TXT_MONTAB_NEWGRAPH_[1-5]");
    // Rows with two values: recordings give such a label two columns.
    const std::regex twoValues("TXT_INV[12]_TARGETTING_N_TRACE");
    for (const auto& [key, text] : m_texts) {
        SCOPED_TRACE(key + "=" + text);
        const bool quoted = text.size() > 2 && text.front() == '"' && text.back() == '"';
        EXPECT_NE(text.find_first_not_of(" \t\r\""), std::string::npos) << "empty";
        EXPECT_TRUE(quoted || text.find_first_of(";\"") == std::string::npos) << "cut by the reader";
        const bool format = std::regex_match(key, formats);
        EXPECT_EQ(Count(text, "%d"), format ? 1u : 0u);
        EXPECT_EQ(Count(text, "%"), format ? 1u : 0u);
        const std::size_t slash = text.find('/');
        EXPECT_EQ(slash != std::string::npos && slash > 0, std::regex_match(key, twoValues));
    }
}

TEST_F(LangFile, HoldsEveryKeyOfTheCode)
{
    const std::regex named(R"re("(TXT_\w+)")re");
    const fs::path root = SOURCE_DIR;
    std::set<std::string> missing;
    for (auto entry = fs::recursive_directory_iterator(root); entry != fs::recursive_directory_iterator(); ++entry) {
        const std::string name = entry->path().filename();
        if (entry->is_directory()) {
            if (name == "tests" || name == "bench" || name.starts_with(".") || name.starts_with("build"))
                entry.disable_recursion_pending();
            continue;
        }
        if (entry->path().extension() != ".cpp" && entry->path().extension() != ".h")
            continue;
        std::string code = ReadAll(entry->path());
        code = std::regex_replace(code, std::regex(R"(//[^\n]*)"), "");
        for (std::sregex_iterator match(code.begin(), code.end(), named), end; match != end; ++match) {
            const std::string key = (*match)[1];
            // The code adds the rest to a key that ends so.
            if (!key.ends_with('_') && !m_texts.contains(key))
                missing.insert(key + " (" + fs::relative(entry->path(), root).string() + ")");
        }
    }
    for (const std::string& key : missing)
        ADD_FAILURE() << "no text for " << key;
}

} // namespace
