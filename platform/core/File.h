#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Paths may be written with "/" or "\\"; they turn into those of the system here and nowhere else.

// Without a separator at its end. The variable VARO_HOME names another one.
std::string ProgramFolder();
std::string ExecutableFolder(); // where the program itself lies, with what it brings along
std::string JoinPath(std::string_view folder, std::string_view name);
std::string SystemPath(std::string_view path);
std::string FileNameOf(std::string_view path);  // "a/b.csv": "b.csv"
std::string FolderOf(std::string_view path);    // "a/b.csv": "a"
std::string ExtensionOf(std::string_view path); // "a/b.csv": "csv"

bool FileExists(std::string_view path);
bool FolderExists(std::string_view path);
bool IsSameFile(std::string_view a, std::string_view b); // by whatever way they lead to it; it need not exist
bool MakeFolder(std::string_view path);                  // also true when it is there already
std::string MakePrivateFolder(); // a new temporary one that no other user can write to; empty: failed
bool RemoveFile(std::string_view path);
bool MakeExecutable(std::string_view path);   // for its owner
std::int64_t FileSize(std::string_view path); // -1 when missing
// The file of this name without regard to case, by the name that the folder has; empty when there is none.
std::string FindNoCase(std::string_view path);
std::vector<std::string> ListFolder(std::string_view folder); // names, sorted

// Nothing when the file cannot be read or is larger than `limit`.
std::optional<std::string> ReadWholeFile(std::string_view path, std::size_t limit = std::size_t(1) << 30);
// Writes a temporary file beside it and renames it, so that the old contents stand until the new ones do.
bool ReplaceWholeFile(std::string_view path, std::string_view bytes);
// Creates the file when it is missing. On failure nothing of the bytes stays in the file.
bool AppendToFile(std::string_view path, std::string_view bytes);

// What the last failed step of this thread was about, in words ("No space left on device").
std::string LastFileError();

// A file of bytes with 64-bit offsets. Every step reports its failure, closing too.
class File
{
public:
    enum class Mode { Read, Write, Append, Update }; // Write empties, Update keeps and reads too
    File() = default;
    ~File() { Close(); }
    File(const File&) = delete;
    File& operator=(const File&) = delete;

    bool Open(std::string_view path, Mode mode);
    bool IsOpen() const { return m_handle >= 0; }
    bool Close(); // false also when an earlier write was lost
    std::int64_t Size() const;
    std::int64_t Position() const;
    bool IsAt(std::string_view path) const; // false: another file has taken its place, or it has been deleted
    std::string LastingPath() const;        // leads to it also then, until it is closed
    bool Seek(std::int64_t position);
    bool SeekEnd();
    // Bytes read, 0 at the end, -1 on failure.
    std::int64_t Read(std::span<char> into);
    bool Write(std::string_view bytes); // all or failure

private:
    int m_handle = -1;
    bool m_failed = false;
};
