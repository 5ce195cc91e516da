#include "platform/core/File.h"

#include "platform/core/NewFile.h"
#include "platform/core/Text.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <utility>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{
thread_local int s_error = 0;

bool Fail(int error = errno)
{
    s_error = error;
    return false;
}

// A path with a zero byte would name another file to the system.
bool IsPath(std::string_view path)
{
    return (!path.empty() && path.find('\0') == path.npos) || Fail(path.empty() ? ENOENT : EINVAL);
}

// Where the bytes for this path go. A link in its place is followed only to a file beside it: in a folder from somebody
// else it may lead to any file of the user's.
std::string PlaceOf(std::string_view path)
{
    namespace fs = std::filesystem;
    const fs::path own = SystemPath(path), folder = own.parent_path();
    std::error_code error;
    const fs::path real = fs::canonical(own, error);
    const bool beside = !error && fs::equivalent(real.parent_path(), folder.empty() ? "." : folder, error);
    return beside ? real : own;
}

int OpenHandle(std::string_view path, int flags)
{
    if (!IsPath(path))
        return -1;
    const bool reads = (flags & O_ACCMODE) == O_RDONLY;
    const std::string name = reads ? SystemPath(path) : PlaceOf(path);
    struct stat info;
    if (stat(name.c_str(), &info) == 0 && (S_ISDIR(info.st_mode) || S_ISFIFO(info.st_mode))) {
        Fail(S_ISDIR(info.st_mode) ? EISDIR : EINVAL); // a pipe could keep us waiting for ever
        return -1;
    }
    // A link that is not followed gives way to a new file, but nothing can be added to it.
    const auto givesWay = [&] { return errno == ELOOP && (flags & O_TRUNC) && unlink(name.c_str()) == 0; };
    int handle;
    do {
        handle = open(name.c_str(), flags | O_CLOEXEC | (reads ? 0 : O_NOFOLLOW), 0666);
    } while (handle < 0 && (errno == EINTR || givesWay()));
    if (handle < 0)
        Fail();
    return handle;
}

bool StatOf(std::string_view path, struct stat& info)
{
    return IsPath(path) && (stat(SystemPath(path).c_str(), &info) == 0 || Fail());
}

bool WriteAll(int handle, std::string_view bytes)
{
    while (!bytes.empty()) {
        const ssize_t n = write(handle, bytes.data(), bytes.size());
        if (n < 0 && errno != EINTR)
            return Fail();
        bytes.remove_prefix(std::max<ssize_t>(n, 0));
    }
    return true;
}

// On Linux the handle is gone after a close that was interrupted; nothing was lost.
bool CloseHandle(int handle)
{
    return close(handle) == 0 || errno == EINTR || Fail();
}

std::size_t LastSeparator(std::string_view path)
{
    return path.find_last_of("/\\");
}
} // namespace

std::string ProgramFolder()
{
    const char* const home = std::getenv("VARO_HOME");
    std::string folder = home && *home ? SystemPath(home) : ExecutableFolder();
    while (folder.size() > 1 && folder.ends_with('/'))
        folder.pop_back();
    return folder;
}

std::string ExecutableFolder()
{
    std::error_code none;
    return std::filesystem::read_symlink("/proc/self/exe", none).parent_path();
}

std::string JoinPath(std::string_view folder, std::string_view name)
{
    std::string path = SystemPath(folder);
    if (!path.empty() && !path.ends_with('/'))
        path += '/';
    const std::size_t first = path.empty() ? 0 : std::min(name.find_first_not_of("/\\"), name.size());
    return path + SystemPath(name.substr(first));
}

std::string SystemPath(std::string_view path)
{
    std::string own(path);
    std::ranges::replace(own, '\\', '/');
    return own;
}

std::string FileNameOf(std::string_view path)
{
    return std::string(path.substr(LastSeparator(path) + 1));
}

std::string FolderOf(std::string_view path)
{
    const std::size_t at = LastSeparator(path);
    return at == path.npos ? "" : SystemPath(path.substr(0, std::max<std::size_t>(at, 1)));
}

std::string ExtensionOf(std::string_view path)
{
    const std::string name = FileNameOf(path);
    const std::size_t dot = name.rfind('.');
    return dot == name.npos || dot == 0 ? "" : name.substr(dot + 1);
}

bool FileExists(std::string_view path)
{
    struct stat info;
    return StatOf(path, info) && !S_ISDIR(info.st_mode);
}

bool FolderExists(std::string_view path)
{
    struct stat info;
    return StatOf(path, info) && S_ISDIR(info.st_mode);
}

bool IsSameFile(std::string_view a, std::string_view b)
{
    namespace fs = std::filesystem;
    std::error_code error;
    const fs::path first = fs::weakly_canonical(SystemPath(a), error);
    const fs::path second = fs::weakly_canonical(SystemPath(b), error);
    return !first.empty() && (first == second || fs::equivalent(first, second, error));
}

bool MakeFolder(std::string_view path)
{
    if (!IsPath(path))
        return false;
    std::error_code error;
    std::filesystem::create_directories(SystemPath(path), error);
    return FolderExists(path) || Fail(error ? error.value() : EEXIST);
}

std::string MakePrivateFolder()
{
    std::error_code error;
    const std::string place = std::filesystem::temp_directory_path(error);
    std::string path = JoinPath(place, "varo-XXXXXX");
    const bool made = error ? Fail(error.value()) : mkdtemp(path.data()) || Fail();
    return made ? path : "";
}

bool RemoveFile(std::string_view path)
{
    return IsPath(path) && (unlink(SystemPath(path).c_str()) == 0 || Fail());
}

bool MakeExecutable(std::string_view path)
{
    return chmod(SystemPath(path).c_str(), S_IRWXU) == 0;
}

std::int64_t FileSize(std::string_view path)
{
    struct stat info;
    return StatOf(path, info) && !S_ISDIR(info.st_mode) ? info.st_size : -1;
}

std::string FindNoCase(std::string_view path)
{
    const std::string folder = FolderOf(path), wanted = FileNameOf(path);
    const std::vector<std::string> names = ListFolder(folder.empty() ? "." : folder);
    const bool exists = FileExists(path);
    if (exists && std::ranges::binary_search(names, wanted))
        return SystemPath(path);
    for (const std::string& name : names) {
        if (EqualNoCase(name, wanted) && FileExists(JoinPath(folder, name)))
            return JoinPath(folder, name);
    }
    return exists ? SystemPath(path) : "";
}

std::vector<std::string> ListFolder(std::string_view folder)
{
    std::vector<std::string> names;
    std::error_code error;
    for (std::filesystem::directory_iterator at(SystemPath(folder), error), end; !error && at != end;
         at.increment(error))
        names.push_back(at->path().filename());
    if (error)
        Fail(error.value());
    std::ranges::sort(names);
    return names;
}

std::optional<std::string> ReadWholeFile(std::string_view path, std::size_t limit)
{
    File file;
    if (!file.Open(path, File::Mode::Read))
        return std::nullopt;
    std::string bytes;
    // Files of the system tell no size, and others grow while they are read: up to the end, then.
    for (std::size_t chunk = std::clamp<std::int64_t>(file.Size() + 1, 4096, 1 << 24);;) {
        const std::size_t have = bytes.size();
        bytes.resize(have + chunk);
        const std::int64_t n = file.Read({bytes.data() + have, chunk});
        bytes.resize(have + std::max<std::int64_t>(n, 0));
        if (n < 0)
            return std::nullopt;
        if (bytes.size() > limit) {
            Fail(EFBIG);
            return std::nullopt;
        }
        if (n < static_cast<std::int64_t>(chunk))
            return bytes;
    }
}

bool ReplaceWholeFile(std::string_view path, std::string_view bytes)
{
    NewFile file;
    return file.Open(path) && file.Write(bytes) && file.Commit();
}

bool AppendToFile(std::string_view path, std::string_view bytes)
{
    const bool isNew = !FileExists(path);
    const int handle = OpenHandle(path, O_WRONLY | O_APPEND | O_CREAT);
    if (handle < 0)
        return false;
    const off_t size = lseek(handle, 0, SEEK_END);
    const bool written = WriteAll(handle, bytes);
    if (!written && size >= 0) [[maybe_unused]]
        const int cut = ftruncate(handle, size);
    const bool closed = CloseHandle(handle);
    if (written && closed)
        return true;
    const int error = s_error;
    if (written && size >= 0) // network drives tell of a full disk only now
        [[maybe_unused]]
        const int cut = truncate(PlaceOf(path).c_str(), size);
    if (isNew)
        RemoveFile(path);
    return Fail(error);
}

std::string LastFileError()
{
    if (s_error == ELOOP)
        return "It is a link that leads to another folder";
    const char* words = s_error ? strerrordesc_np(s_error) : nullptr; // English, whatever the desktop says
    return words ? words : "";
}

bool File::Open(std::string_view path, Mode mode)
{
    constexpr int kFlags[] = {O_RDONLY, O_WRONLY | O_CREAT | O_TRUNC, O_WRONLY | O_CREAT | O_APPEND, O_RDWR | O_CREAT};
    Close();
    m_failed = false;
    m_handle = OpenHandle(path, kFlags[static_cast<int>(mode)]);
    if (m_handle >= 0 && mode == Mode::Append)
        SeekEnd();
    return m_handle >= 0;
}

bool File::Close()
{
    if (m_handle < 0)
        return true;
    const bool closed = CloseHandle(m_handle);
    m_handle = -1;
    return closed && !m_failed;
}

std::int64_t File::Size() const
{
    struct stat info;
    return fstat(m_handle, &info) == 0 || Fail() ? info.st_size : -1;
}

std::int64_t File::Position() const
{
    const off_t position = lseek(m_handle, 0, SEEK_CUR);
    return position >= 0 || Fail() ? position : -1;
}

bool File::IsAt(std::string_view path) const
{
    struct stat own, there;
    return (fstat(m_handle, &own) == 0 || Fail()) && StatOf(path, there) && own.st_dev == there.st_dev &&
           own.st_ino == there.st_ino;
}

std::string File::LastingPath() const
{
    return Format("/proc/self/fd/%d", m_handle);
}

bool File::Seek(std::int64_t position)
{
    return lseek(m_handle, position, SEEK_SET) >= 0 || Fail();
}
bool File::SeekEnd()
{
    return lseek(m_handle, 0, SEEK_END) >= 0 || Fail();
}

std::int64_t File::Read(std::span<char> into)
{
    std::size_t have = 0;
    while (have < into.size()) {
        const ssize_t n = read(m_handle, into.data() + have, into.size() - have);
        if (n == 0)
            break;
        if (n < 0 && errno != EINTR) {
            Fail();
            return -1;
        }
        have += std::max<ssize_t>(n, 0);
    }
    return static_cast<std::int64_t>(have);
}

bool File::Write(std::string_view bytes)
{
    const bool written = WriteAll(m_handle, bytes);
    m_failed |= !written;
    return written;
}

bool NewFile::Open(std::string_view path)
{
    Discard();
    if (!IsPath(path) || (FolderExists(path) && !Fail(EISDIR)))
        return false;
    m_target = PlaceOf(path);
    struct stat old;
    const bool exists = lstat(m_target.c_str(), &old) == 0 && !S_ISLNK(old.st_mode);
    if (exists && !S_ISREG(old.st_mode))
        return Fail(EINVAL);
    if (exists && access(m_target.c_str(), W_OK) != 0) // renaming would not ask
        return Fail();

    static std::atomic<unsigned> count = 0;
    do {
        m_temporary = JoinPath(FolderOf(m_target), Format(".varo-%d-%u.tmp", getpid(), ++count));
        m_handle = OpenHandle(m_temporary, O_WRONLY | O_CREAT | O_EXCL);
    } while (m_handle < 0 && s_error == EEXIST);
    if (m_handle >= 0 && exists) { // an owner that we may not set stays ours
        [[maybe_unused]] const int owner = fchown(m_handle, old.st_uid, old.st_gid);
        fchmod(m_handle, old.st_mode & 0777);
    }
    return m_handle >= 0;
}

bool NewFile::Write(std::string_view bytes)
{
    return WriteAll(m_handle, bytes);
}

bool NewFile::Commit()
{
    const bool synced = fsync(m_handle) == 0 || errno == EINVAL || Fail();
    const bool closed = CloseHandle(std::exchange(m_handle, -1));
    if (!synced || !closed || (rename(m_temporary.c_str(), m_target.c_str()) != 0 && !Fail())) {
        unlink(m_temporary.c_str());
        return false;
    }
    // Only now the new name outlives a power cut. Some file systems cannot do this; the contents are right anyway.
    const std::string folder = FolderOf(m_target), place = folder.empty() ? "." : folder;
    if (const int at = open(place.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); at >= 0) {
        fsync(at);
        close(at);
    }
    return true;
}

void NewFile::Discard()
{
    if (m_handle < 0)
        return;
    close(std::exchange(m_handle, -1));
    unlink(m_temporary.c_str());
}
