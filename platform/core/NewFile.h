#pragma once

#include <string>
#include <string_view>

// Takes the place of a file when it is whole: it is written beside it under another name, and then renamed.
class NewFile
{
public:
    NewFile() = default;
    ~NewFile() { Discard(); }
    NewFile(const NewFile&) = delete;
    NewFile& operator=(const NewFile&) = delete;

    bool Open(std::string_view path);
    bool Write(std::string_view bytes);
    bool Commit();
    void Discard(); // the old one stays

private:
    int m_handle = -1;
    std::string m_target, m_temporary;
};
