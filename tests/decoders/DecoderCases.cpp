#include "tests/decoders/DecoderCases.h"

#include "decoders/odu/Decoders.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/ItemPosting.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"
#include "proto/VFrame.h"
#include "tests/decoders/Fields.h"
#include "tests/peer/FrameRoom.h"

#include <algorithm>
#include <map>

namespace
{
using Words = std::vector<std::string>;

// Words part at blanks; a text in quotes is one word, and keeps its first quotation mark.
Words SplitLine(std::string_view line)
{
    Words words;
    for (std::size_t i = 0; i < line.size();) {
        if (line[i] == ' ' || line[i] == '\t' || line[i] == '\r') {
            ++i;
            continue;
        }
        if (line[i] == '#')
            break;
        const bool quoted = line[i] == '"';
        const std::size_t end = std::min(quoted ? line.find('"', i + 1) : line.find_first_of(" \t\r", i), line.size());
        words.emplace_back(line.substr(i, end - i));
        i = quoted ? end + 1 : end;
    }
    return words;
}

std::string Unquoted(const std::string& word)
{
    std::string text = word.starts_with('"') ? word.substr(1) : word;
    ReplaceAll(text, "\\n", "\n");
    return text;
}

std::string Quoted(std::string text)
{
    ReplaceAll(text, "\n", "\\n");
    return '"' + text + '"';
}

bool IsNumber(std::string_view word)
{
    return word.find_first_not_of("-0123456789") == word.npos && !word.empty();
}

bool IsHex(std::string_view word)
{
    return !word.empty() && word.size() % 2 == 0 && word.find_first_not_of("0123456789abcdefABCDEF") == word.npos;
}

// "02 50 0C" in order, or "b4=05 b10=3E01" by place; "len=20" sets the length. A whole frame in order may have its
// check. The result: what is wrong.
std::string ReadBytes(std::span<const std::string> words, FrameRoom room, std::vector<std::uint8_t>& bytes)
{
    bytes.clear();
    std::size_t place = 0, length = 0;
    bool inOrder = true;
    for (std::string_view word : words) {
        if (word.starts_with("len=")) {
            length = std::size_t(ParseInt(word.substr(4)));
            continue;
        }
        if (const std::size_t equal = word.find('='); word.starts_with('b') && equal != word.npos) {
            place = std::size_t(ParseInt(word.substr(1)));
            word.remove_prefix(equal + 1);
            inOrder = false;
        }
        if (!IsHex(word))
            return "these are no bytes";
        if (const std::string fault = room.Fault(int(place + word.size() / 2) - 1, inOrder); !fault.empty())
            return fault;
        for (; !word.empty(); word.remove_prefix(2), ++place) {
            bytes.resize(std::max(bytes.size(), place + 1));
            bytes[place] = std::uint8_t(ParseHex(word.substr(0, 2)));
        }
    }
    if (length && length < bytes.size())
        return Format("byte %zu is behind the end", bytes.size() - 1);
    bytes.resize(length ? length : std::max(bytes.size(), std::size_t(100)));
    return "";
}

struct Item {
    int kind = 0, unit = 0, flag = 0;
    std::string text;

    bool operator==(const Item&) const = default;
    std::string Describe() const
    {
        return "k" + std::to_string(kind) + " u" + std::to_string(unit) + " f" + std::to_string(flag) + " " +
               Quoted(text);
    }
};

std::vector<std::string> g_Boxes;

class Runner
{
public:
    CaseReport Run(std::string_view text)
    {
        SetClock(&m_clock);
        SetMessageTeller([](const std::string& box) { g_Boxes.push_back(box); });
        Begin("before the first case");
        for (std::string_view line : Split(text, '\n')) {
            ++m_line;
            m_words = SplitLine(line);
            if (!m_words.empty())
                Do();
        }
        m_decoder.reset();
        SetMessageTeller(nullptr);
        ResetState();
        g_ItemQueue.RemoveAll();
        return m_report;
    }

private:
    void Fail(const std::string& what)
    {
        m_report.failures.push_back("line " + std::to_string(m_line) + ", " + m_case + ": " + what);
    }
    void Check(const std::string& is, const std::string& expected)
    {
        ++m_report.checks;
        if (is != expected)
            Fail(m_words[0] + " is " + is + ", not " + expected);
    }
    const std::string& Word(std::size_t i) const
    {
        static const std::string kNone;
        return i < m_words.size() ? m_words[i] : kNone;
    }
    int Number(std::size_t i)
    {
        if (!IsNumber(Word(i)))
            Fail("a number is missing");
        return ParseInt(Word(i));
    }

    void Begin(const std::string& name)
    {
        m_decoder.reset();
        ResetState();
        g_ItemQueue.RemoveAll();
        g_Boxes.clear();
        m_items.clear();
        m_fed.clear();
        m_bytes.clear();
        m_case = name;
    }

    // Takes what was posted since the last call as that of one feeding line.
    void Drain()
    {
        m_fed.clear();
        for (ITEM_MSG item; g_ItemQueue.Pop(item);) {
            const std::string place = Format("%d.%d.%d %d", item.nGroup, item.nSection, item.nSub, item.nCode);
            m_items[place] = {item.nKind, item.nUnit, item.nFlag, item.text};
            m_fed.push_back({place, item.nKind != kTextKey, item.nKind == kTextKey && item.nColumn == 0});
        }
    }

    void MakeDecoder()
    {
        g_Proto.nModelType = Number(1);
        g_System.UnitOfODU = 1;
        g_System.UnitOfHRU = 0;
        g_Setup.Ref = "R410A";
        for (std::size_t i = 2; i < m_words.size(); ++i) {
            const auto parts = Split(m_words[i], '=');
            const std::string_view key = parts[0], value = parts.size() == 2 ? parts[1] : "";
            if (key == "odu")
                g_System.UnitOfODU = ParseInt(value);
            else if (key == "idu")
                g_System.UnitOfIDU = ParseInt(value);
            else if (key == "hru")
                g_System.UnitOfHRU = ParseInt(value);
            else if (key == "ref")
                g_Setup.Ref = value;
            else if (key == "link" && (value == "odu" || value == "idu"))
                g_Setup.bIduLink = value == "idu";
            else
                Fail("unknown key " + m_words[i]);
        }
        m_decoder.reset();
        m_items.clear();
        g_Boxes.clear();
        m_decoder = ::MakeDecoder(g_Proto.nModelType);
        if (!m_decoder)
            return Fail("no decoder for this type");
        m_decoder->SetParser({}, Decoder::kAll, Decoder::kAll);
        Drain();
    }

    // A page with `numbers` arguments in front of its bytes.
    void Feed(std::size_t numbers, FrameRoom room, void (*decode)(Decoder&, FrameBytes, int first, int second))
    {
        const int first = Number(1), second = numbers == 2 ? Number(2) : 0;
        if (decode) {
            const auto words = std::span(m_words).subspan(std::min(m_words.size(), numbers + 1));
            if (const std::string wrong = ReadBytes(words, room, m_bytes); !wrong.empty())
                return Fail(wrong);
        }
        if (!m_decoder)
            return Fail("no decoder");
        g_Boxes.clear();
        if (decode)
            decode(*m_decoder, FrameBytes(m_bytes), first, second);
        m_decoder->SetParser(FrameBytes(m_bytes), first, second);
        Drain();
    }

    // A list of attributes as a unit sends it in the packet mode.
    void FeedAttributes()
    {
        CVFrame frame;
        frame.address1 = {0, 0, 0, 0};
        // "hru3" is a heat-recovery unit, a number an indoor unit.
        if (Word(1).starts_with("hru"))
            frame.address2 = {0, 0, 0x80, std::uint8_t(ParseInt(Word(1).substr(3)) - 1)};
        else
            frame.address2 = {0, 0, 0, std::uint8_t(Number(1) + 100)};
        frame.type = {2, 1};
        for (std::size_t i = 2; i < m_words.size(); ++i) {
            const auto parts = Split(m_words[i], '=');
            if (parts.size() != 2 || !IsNumber(parts[0]) || !IsNumber(parts[1]))
                return Fail("no attribute: " + m_words[i]);
            const int value = ParseInt(parts[1]);
            frame.items.push_back({ParseInt(parts[0]), value < 16 ? 0 : value < 256 ? 1 : 2, value});
        }
        CVFrameParser packet;
        packet.Parse(frame.Build());
        if (!m_decoder)
            return Fail("no decoder");
        g_Boxes.clear();
        m_decoder->SetIduAttributeData(packet);
        Drain();
    }

    void CheckItem()
    {
        Item expected;
        for (std::size_t i = 3; i < m_words.size(); ++i) {
            const std::string& word = m_words[i];
            if (word.starts_with('"'))
                expected.text = Unquoted(word);
            else if (word[0] == 'k' || word[0] == 'u' || word[0] == 'f')
                (word[0] == 'k'   ? expected.kind
                 : word[0] == 'u' ? expected.unit
                                  : expected.flag) = ParseInt(word.substr(1));
            else
                Fail("unknown word " + word);
        }
        expected.unit %= 100; // an item has two digits for it
        const auto found = m_items.find(Word(1) + " " + Word(2));
        Check(found == m_items.end() ? "not there" : found->second.Describe(), expected.Describe());
    }

    void Do()
    {
        const std::string& word = m_words[0];
        if (word == "case") {
            ++m_report.cases;
            Begin(m_words.size() > 1 ? Word(1) : "?");
            for (std::size_t i = 2; i < m_words.size(); ++i)
                m_case += " " + m_words[i];
        } else if (word == "type")
            MakeDecoder();
        else if (word == "set") {
            if (!SetField(Word(1), Unquoted(Word(2))))
                Fail("unknown name " + Word(1));
        } else if (word == "command")
            Feed(2, kRoomCrc16,
                 [](Decoder& d, FrameBytes b, int code, int index) { d.DecodeCommandPage(b, code, index); });
        else if (word == "odupage")
            Feed(1, kRoomCrc16, [](Decoder& d, FrameBytes b, int page, int) { d.DecodeOduPage(b, page); });
        else if (word == "page")
            Feed(1, g_Setup.bIduLink ? kRoomLine : kRoom13,
                 [](Decoder& d, FrameBytes b, int page, int) { d.DecodePage(b, page); });
        else if (word == "reply")
            Feed(2, kRoomModbus,
                 [](Decoder& d, FrameBytes b, int function, int block) { d.DecodeModbusReply(b, function, block); });
        else if (word == "attributes")
            FeedAttributes();
        else if (word == "gap")
            BeginGap();
        else if (word == "wait")
            m_clock.Advance(1000 * ParseInt(Word(1)));
        else if (word == "parse")
            Feed(std::min<std::size_t>(m_words.size() - 1, 2), {}, nullptr);
        else if (word == "item")
            CheckItem();
        else if (word == "none") {
            const std::string place = Word(1) + " " + Word(2);
            Check(std::ranges::count(m_fed, place, &Fed::place) ? "there" : "nothing", "nothing");
        } else if (word == "posts" || word == "labels")
            Check(std::to_string(std::ranges::count(m_fed, true, word == "posts" ? &Fed::value : &Fed::label)),
                  Word(1));
        else if (word == "state")
            Check(GetField(Word(1)), Word(2).starts_with('"') ? Quoted(Unquoted(Word(2))) : Word(2));
        else if (word == "box") {
            const std::string box = Unquoted(Word(1));
            Check(std::ranges::count(g_Boxes, box) ? "shown" : "not shown", "shown");
        } else if (word == "boxes")
            Check(std::to_string(g_Boxes.size()), Word(1));
        else
            Fail("unknown word " + word);
    }

    struct Fed {
        std::string place;
        bool value, label;
    };

    ManualClock m_clock;
    CaseReport m_report;
    int m_line = 0;
    std::string m_case;
    Words m_words;
    std::unique_ptr<Decoder> m_decoder;
    std::vector<std::uint8_t> m_bytes;
    std::map<std::string, Item> m_items; // last one by place
    std::vector<Fed> m_fed;
};
} // namespace

CaseReport RunDecoderCases(std::string_view text)
{
    return Runner().Run(text);
}
