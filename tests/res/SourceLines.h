#pragma once

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <string>

// Every line of the program's own sources, without its comment.
inline void ForEachSourceLine(const std::function<void(const std::filesystem::path&, const std::string&)>& see)
{
    namespace fs = std::filesystem;
    for (auto entry = fs::recursive_directory_iterator(SOURCE_DIR); entry != fs::recursive_directory_iterator();
         ++entry) {
        const std::string name = entry->path().filename();
        if (entry->is_directory()) {
            if (name == "tests" || name == "bench" || name.starts_with(".") || name.starts_with("build"))
                entry.disable_recursion_pending();
            continue;
        }
        if (entry->path().extension() != ".cpp" && entry->path().extension() != ".h")
            continue;
        std::ifstream source(entry->path());
        for (std::string line; std::getline(source, line);) {
            line.resize(std::min(line.size(), line.find("//")));
            see(entry->path(), line);
        }
    }
}
