#pragma once

#include "platform/core/File.h"

#include <cstdlib>
#include <filesystem>

// An empty folder for one test, gone at its end. `AsHome` makes it the program folder as well.
class TempFolder
{
public:
    TempFolder()
    {
        std::string pattern = std::filesystem::temp_directory_path() / "varo-test-XXXXXX";
        m_path = mkdtemp(pattern.data());
    }
    ~TempFolder()
    {
        if (m_home)
            unsetenv("VARO_HOME");
        std::error_code none;
        std::filesystem::remove_all(m_path, none);
    }
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;

    void AsHome()
    {
        m_home = true;
        setenv("VARO_HOME", m_path.c_str(), 1);
    }
    const std::string& Path() const { return m_path; }
    std::string operator/(std::string_view name) const { return JoinPath(m_path, name); }

private:
    std::string m_path;
    bool m_home = false;
};
