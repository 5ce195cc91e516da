#include "tests/peer/PeerSystem.h"

#include "platform/core/File.h"
#include "platform/core/Text.h"
#include "proto/VFrame.h"
#include "tests/peer/PeerFraming.h"

#include <algorithm>

namespace
{
bool IsHex(std::string_view text)
{
    return !text.empty() && text.size() % 2 == 0 && text.find_first_not_of("0123456789abcdefABCDEF") == text.npos;
}

// "390:1=7A": an attribute of a packet, by tag and width.
bool ReadItem(std::string_view word, std::string_view value, PeerBytes& bytes)
{
    std::vector<std::uint8_t> item;
    const int width = ParseInt(word.substr(word.find(':') + 1));
    if (width < 0 || width > 3 || !IsHex(value))
        return false;
    CVItem{ParseInt(word), width, ParseHex(value)}.Encode(item);
    for (const std::uint8_t byte : item)
        bytes.push_back({byte});
    return true;
}
} // namespace

bool ReadPeerBytes(std::string_view text, PeerBytes& bytes, std::string* why)
{
    std::size_t place = bytes.size();
    const auto put = [&](PeerByte byte) {
        if (place >= bytes.size())
            bytes.resize(place + 1);
        bytes[place++] = byte;
    };
    while (!(text = Trim(text)).empty()) {
        if (text[0] == '"') {
            const std::size_t end = text.find('"', 1);
            if (end == text.npos)
                return false;
            for (const char c : text.substr(1, end - 1))
                put({std::uint8_t(c)});
            text.remove_prefix(end + 1);
            continue;
        }
        std::string_view word = text.substr(0, text.find_first_of(" \t"));
        text.remove_prefix(word.size());
        if (word == "..") {
            put({PeerByte::kAny});
            continue;
        }
        if (word[0] == '@') {
            put({.repeats = ParseInt(word.substr(1))});
            continue;
        }
        if (word.size() == 5 && word[2] == '/' && IsHex(word.substr(0, 2)) && IsHex(word.substr(3))) {
            put({.value = ParseHex(word.substr(0, 2)), .mask = ParseHex(word.substr(3))});
            continue;
        }
        int swing = 0;
        if (const std::size_t wave = word.find('~'); wave != word.npos) {
            swing = ParseInt(word.substr(wave + 1));
            word = word.substr(0, wave);
        }
        if (const std::size_t equal = word.find('='); equal != word.npos) {
            const std::string_view value = word.substr(equal + 1);
            if (word.starts_with("len=")) {
                const auto length = std::size_t(std::clamp(ParseInt(value), 0, 4096));
                if (length < bytes.size()) {
                    if (why)
                        *why = Format("byte %zu is behind the end", bytes.size() - 1);
                    return false;
                }
                bytes.resize(length);
                continue;
            }
            if (word[0] != 'b') {
                if (!ReadItem(word.substr(0, equal), value, bytes))
                    return false;
                bytes.back().swing = swing;
                place = bytes.size();
                continue;
            }
            place = std::size_t(std::clamp(ParseInt(word.substr(1)), 0, 4096));
            word = value;
        }
        if (!IsHex(word))
            return false;
        for (; !word.empty(); word.remove_prefix(2))
            put({ParseHex(word.substr(0, 2)), word.size() == 2 ? swing : 0});
    }
    return true;
}

std::string HexText(std::span<const std::uint8_t> bytes)
{
    std::string text;
    for (const std::uint8_t byte : bytes)
        text += Format(text.empty() ? "%02X" : " %02X", unsigned(byte));
    return text;
}

bool Begins(std::span<const std::uint8_t> frame, const PeerBytes& head)
{
    return frame.size() >= head.size() && std::equal(head.begin(), head.end(), frame.begin(), [](PeerByte a, int b) {
               return a.value == PeerByte::kAny || a.value == (b & a.mask);
           });
}

std::string PeerSystem::Read(std::string_view text)
{
    std::vector<PeerBytes>* frames = nullptr;
    int number = 0;
    for (std::string_view line : Split(text, '\n')) {
        ++number;
        line = Trim(line.substr(0, line.find('#')));
        if (line.empty())
            continue;
        const std::string_view word = line.substr(0, line.find(' '));
        const std::string_view rest = Trim(line.substr(word.size()));
        std::string why;
        const auto wrong = [&] {
            return "line " + std::to_string(number) + ": " + std::string(line) + (why.empty() ? "" : ": ") + why;
        };
        PeerBytes bytes;
        if (word == "framing") {
            framing = rest;
        } else if (word == "registers" || word == "coil") {
            if (!(word == "coil" ? registers.ReadCoil(rest) : registers.ReadValues(rest)))
                return wrong();
        } else if (word == "like") {
            like = rest;
        } else if (word == "setting" && rest.find('=') != rest.npos) {
            settings[std::string(rest.substr(0, rest.find('=')))] = rest.substr(rest.find('=') + 1);
        } else if (word == "on" && ReadPeerBytes(rest, bytes)) {
            auto answer = std::ranges::find_if(answers, [&](const Answer& a) { return a.head == bytes; });
            if (answer == answers.end())
                answer = answers.insert(answer, Answer{bytes, {}});
            frames = &answer->turns.emplace_back();
        } else if (word == "send" && frames && ReadPeerBytes(rest, bytes, &why) && !bytes.empty()) {
            const PeerFraming* const link = FindPeerFraming(framing);
            why = link ? link->room.Fault(int(bytes.size()) - 1) : "the framing must stand before it";
            if (!why.empty())
                return wrong();
            frames->push_back(bytes);
        } else if (word == "also" && frames && ReadPeerBytes(rest, bytes)) {
            const auto other = std::ranges::find(answers, bytes, &Answer::head);
            if (other == answers.end() || &other->turns.back() == frames)
                return wrong();
            frames->insert(frames->end(), other->turns.back().begin(), other->turns.back().end());
        } else {
            return wrong();
        }
    }
    return "";
}

std::string PeerSystem::Load(const std::string& path)
{
    const auto text = ReadWholeFile(path);
    const std::string wrong = text ? Read(*text) : "cannot be read";
    if (!wrong.empty())
        return path + ", " + wrong;
    if (like.empty())
        return "";

    const std::string otherPath = JoinPath(FolderOf(path), like + ".peer");
    PeerSystem other;
    if (const auto otherText = ReadWholeFile(otherPath);
        !otherText || !other.Read(*otherText).empty() || !other.like.empty())
        return path + ", like " + like + ": that is no whole system";
    registers.values.merge(other.registers.values);
    registers.coils.merge(other.registers.coils);
    for (Answer& answer : other.answers)
        if (std::ranges::count(answers, answer.head, &Answer::head) == 0)
            answers.push_back(std::move(answer));
    return "";
}
