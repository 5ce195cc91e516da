#include "platform/ui/Application.h"

#include "platform/core/File.h"
#include "platform/core/Text.h"
#include "platform/ui/Native.h"

#include <QMimeDatabase>
#include <QProcess>
#include <QStandardPaths>
#include <QUrl>

#include <cstdlib>
#include <optional>

namespace
{
std::function<std::string(const std::string&, const std::vector<std::string>&)> s_startHook;

// How readers are told the page. "%d" is the page, "%s" the path.
struct Reader {
    std::string_view program;
    std::vector<std::string_view> arguments;
};

const Reader* FindReader(std::string_view program)
{
    static const Reader readers[] = {
        {"evince", {"--page-index=%d", "%s"}},
        {"atril", {"--page-index=%d", "%s"}},
        {"okular", {"-p", "%d", "%s"}},
        {"zathura", {"-P", "%d", "%s"}},
        {"xpdf", {"%s", "%d"}},
        {"mupdf", {"%s", "%d"}},
        {"qpdfview", {"%s#%d"}},
    };
    for (const Reader& reader : readers) {
        if (reader.program == program)
            return &reader;
    }
    return nullptr;
}

// The value of a key in one section of a desktop's file of settings.
std::string ReadKey(const std::string& path, std::string_view section, std::string_view key)
{
    const std::optional<std::string> text = ReadWholeFile(path, 1 << 22);
    bool inside = false;
    for (std::string_view line : Split(text ? std::string_view(*text) : std::string_view(), '\n')) {
        line = Trim(line);
        if (line.starts_with('['))
            inside = line == section;
        else if (inside && line.starts_with(key) && Trim(line.substr(key.size())).starts_with('='))
            return std::string(Trim(line.substr(line.find('=') + 1)));
    }
    return {};
}

// "kde-reader.desktop" may also lie at "kde/reader.desktop".
std::string FindEntry(std::string name)
{
    for (;;) {
        const QString path = QStandardPaths::locate(QStandardPaths::ApplicationsLocation, ToQt(name));
        if (!path.isEmpty())
            return FromQt(path);
        const std::size_t dash = name.find('-');
        if (dash == std::string::npos)
            return {};
        name[dash] = '/';
    }
}

// The desktop entry of the program for this kind of file: the user's choice, the system's, then any that offers it.
std::string RegisteredEntry(const std::string& kind)
{
    const QStringList config = QStandardPaths::standardLocations(QStandardPaths::GenericConfigLocation);
    const QStringList data = QStandardPaths::standardLocations(QStandardPaths::ApplicationsLocation);
    std::vector<std::string> lists;
    const char* const desktops = std::getenv("XDG_CURRENT_DESKTOP");
    for (const QString& folder : config + data) {
        for (const std::string_view desktop : Split(desktops ? desktops : "", ':')) {
            if (!desktop.empty())
                lists.push_back(JoinPath(FromQt(folder), ToLower(desktop) + "-mimeapps.list"));
        }
        lists.push_back(JoinPath(FromQt(folder), "mimeapps.list"));
    }
    auto first = [&](const std::string& list, const char* section) -> std::string {
        const std::string names = ReadKey(list, section, kind);
        for (const std::string_view name : Split(names, ';')) {
            if (const std::string entry = name.empty() ? "" : FindEntry(std::string(name)); !entry.empty())
                return entry;
        }
        return {};
    };
    for (const char* const section : {"[Default Applications]", "[Added Associations]"}) {
        for (const std::string& list : lists) {
            if (std::string entry = first(list, section); !entry.empty())
                return entry;
        }
    }
    for (const QString& folder : data) {
        if (std::string entry = first(JoinPath(FromQt(folder), "mimeinfo.cache"), "[MIME Cache]"); !entry.empty())
            return entry;
    }
    return {};
}
} // namespace

std::string StartProgram(const std::string& path, const std::vector<std::string>& arguments)
{
    if (s_startHook)
        return s_startHook(path, arguments);
    QStringList list;
    for (const std::string& argument : arguments)
        list << ToQt(argument);
    return QProcess::startDetached(ToQt(path), list) ? "" : "\"" + path + "\" cannot be started.";
}

std::string OpenDocument(const std::string& path, int page)
{
    const std::string file = SystemPath(path);
    if (!FileExists(file))
        return "The file \"" + file + "\" is missing.";
    // Not every desktop has the list of file kinds installed.
    const std::string kind = EqualNoCase(ExtensionOf(file), "pdf")
                                 ? "application/pdf"
                                 : FromQt(QMimeDatabase().mimeTypeForFile(ToQt(file)).name());
    const std::string entry = RegisteredEntry(kind);
    QStringList command = QProcess::splitCommand(ToQt(ReadKey(entry, "[Desktop Entry]", "Exec")));
    if (command.isEmpty())
        return "No program is registered that opens \"" + FileNameOf(file) + "\".";

    const std::string program = FromQt(command.takeFirst());
    std::vector<std::string> arguments;
    if (const Reader* const reader = page > 0 ? FindReader(FileNameOf(program)) : nullptr) {
        for (const std::string_view form : reader->arguments) {
            std::string argument(form);
            ReplaceAll(argument, "%d", std::to_string(page));
            ReplaceAll(argument, "%s", file);
            arguments.push_back(argument);
        }
        return StartProgram(program, arguments);
    }
    bool named = false;
    for (const QString& part : command) {
        const std::string argument = FromQt(part);
        if (argument == "%f" || argument == "%F" || argument == "%u" || argument == "%U") {
            arguments.push_back(argument == "%u" || argument == "%U"
                                    ? FromQt(QUrl::fromLocalFile(ToQt(file)).toString(QUrl::FullyEncoded))
                                    : file);
            named = true;
        } else if (!argument.starts_with('%')) {
            arguments.push_back(argument);
        }
    }
    if (!named)
        arguments.push_back(file);
    return StartProgram(program, arguments);
}

void SetStartHook(std::function<std::string(const std::string&, const std::vector<std::string>&)> hook)
{
    s_startHook = std::move(hook);
}
