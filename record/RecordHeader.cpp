#include "record/RecordHeader.h"

#include "common/Names.h"
#include "common/PressureUnits.h"
#include "common/TextTable.h"
#include "common/Version.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/SystemState.h"
#include "record/Fields.h"

#include <algorithm>
#include <ranges>

namespace
{
constexpr int kMarkedVersion = 5;
constexpr const char *kLevels = ",Levels", *kNewCapacities = ",New capacity codes";
constexpr const char* kSpecialKeys[] = {"", "AWHP:,", "DXC:,", "FAU:,", "GHU:,", "WHU:,", "CASCADE:,", "SHOWCASE:,"};

// ---- Writing

std::string OneLine(std::string text, char instead = ' ')
{
    std::ranges::replace_if(
        text, [](char c) { return c == '\n' || c == '\r'; }, instead);
    return text;
}

std::string UnitNames(int temperature, int pressure, int flow, int capacity)
{
    return Format("\"%s , %s , %s , %s\"", GetUnitName(kTemperatureUnit, temperature),
                  GetUnitName(kPressureUnit, pressure), GetUnitName(kFlowUnit, flow),
                  GetUnitName(kCapacityUnit, capacity));
}

// ---- Reading

// Goes through the lines from key to key. After a key that is missing it gives empty texts, and is no longer good.
class KeyReader
{
public:
    explicit KeyReader(std::span<const std::string> lines) : m_lines(lines) {}
    bool Good() const { return m_good; }
    std::string_view Rest() const { return m_rest; }

    // Behind the key, in the next line that has it. Gives what stands before it.
    std::string_view Line(std::string_view key)
    {
        m_rest = {};
        while (!m_lines.empty() && m_rest.find(key) == m_rest.npos) {
            m_rest = m_lines.front();
            m_lines = m_lines.subspan(1);
        }
        return Pass(m_rest.find(key), key);
    }

    // Behind the key, in this line.
    void Key(std::string_view key) { Pass(m_rest.find(key), key); }

    // Up to the key, and behind it. What the engineer has typed may hold commas, and even the key.
    std::string TextBefore(std::string_view key) { return ToUtf8(Pass(m_rest.rfind(key), key), Encoding::Utf8); }

    std::string_view Field()
    {
        const std::string_view field = m_rest.substr(0, m_rest.find(','));
        m_rest.remove_prefix(std::min(field.size() + 1, m_rest.size()));
        return field;
    }

    // One of a list.
    std::string_view Entry()
    {
        const std::string_view entry = m_rest.substr(0, m_rest.find_first_of(",;"));
        m_rest.remove_prefix(std::min(entry.size() + 1, m_rest.size()));
        return entry;
    }

    // A field without quotation marks and blanks.
    std::string Bare()
    {
        std::string field(Field());
        std::erase(field, '"');
        return std::string(Trim(field));
    }

    int Number(std::string_view text, int low, int high)
    {
        const int number = ParseInt(text);
        m_good = m_good && !text.empty() && text[0] >= '0' && text[0] <= '9' && number >= low && number <= high;
        return m_good ? number : 0;
    }

    // One field a unit, up to the next key. Before the units have answered there are fewer.
    std::string Versions()
    {
        std::vector<std::string> parts;
        while (!m_rest.empty() && !m_rest.substr(0, m_rest.find(',')).ends_with(':'))
            parts.push_back(Bare());
        std::string text;
        if (!parts.empty())
            JoinFields(text, std::vector<std::string_view>(parts.begin(), parts.end()));
        return text;
    }

private:
    std::string_view Pass(std::size_t at, std::string_view key)
    {
        m_good = m_good && at != m_rest.npos;
        const std::string_view before = m_good ? m_rest.substr(0, at) : std::string_view();
        m_rest = m_good ? m_rest.substr(at + key.size()) : std::string_view();
        return before;
    }

    std::span<const std::string> m_lines;
    std::string_view m_rest;
    bool m_good = true;
};

void ReadUnits(KeyReader& in, SETUP_INFO& setup)
{
    setup.Temp = in.Bare() != GetUnitName(kTemperatureUnit, 0);
    const std::string pressure = in.Bare();
    const auto unit = std::ranges::find(kPressureUnits, pressure, &PressureUnit::name);
    setup.Press = unit == std::end(kPressureUnits) ? 1 : int(unit - kPressureUnits);
    setup.Flux = in.Bare() != GetUnitName(kFlowUnit, 0);
    setup.Calory = in.Bare() != GetUnitName(kCapacityUnit, 0);
}

// "2;5;17": the count, then the addresses. A spreadsheet may have made fields of them.
void ReadSpecialUnits(KeyReader& in, RecordedSystem& system)
{
    int room = RecordedSystem::kMostUnits;
    for (int kind = kAWHP; kind <= kSHOWCASE; ++kind) {
        in.Key(kSpecialKeys[kind]);
        const int count = in.Number(in.Entry(), 0, room);
        for (int n = 0; n < count; ++n)
            system.special[kind].push_back(in.Number(in.Entry(), 0, RecordedSystem::kMostUnits));
        room -= count;
    }
}
} // namespace

RecordHeader BuildHeader()
{
    const DateTime now = NowLocal();
    RecordHeader header{.start = Format("%s, %s %02d %02d:%02d:%02d, %d", DayName(now.weekday), MonthName(now.month),
                                        now.day, now.hour, now.minute, now.second, now.year),
                        .dataVersion = g_DataVersion,
                        .system = ConnectedSystem(),
                        .setup = g_Setup};
    int item = kFirstVersionItem;
    for (std::string& version : header.versions)
        version = StatusCell(item++).Text();
    return header;
}

std::string HeaderBlock(const RecordHeader& header, std::string_view table)
{
    const SETUP_INFO& setup = header.setup;
    const RecordedSystem& system = header.system;
    const auto version = [&](int n) { return '"' + OneLine(header.versions[n], ',') + '"'; };
    std::string block;
    const auto line = [&](const std::string& text) { block.append(OneLine(text)).append(kLineEnd); };

    line(Format("Zazer %s Data,Time Interval = %d sec,Save Start Time:,\"%s\",,,,,%s%s%s%s", std::string(table).c_str(),
                setup.Period, header.start.c_str(), GetText("TXT_SAVE_WARNNING").c_str(),
                header.dataVersion == kMarkedVersion ? ",,,,,,,,,,,,Version5" : "", system.levels ? kLevels : "",
                system.newCapacities ? kNewCapacities : ""));
    line(Format("System Info:,%s,%s,%s,%dUnit,Default Unit:,%s,User's Unit:,%s", setup.Model1.c_str(),
                setup.Model2.c_str(), setup.Ref.c_str(), system.counts.odu, UnitNames(0, 0, 0, 1).c_str(),
                UnitNames(setup.Temp, setup.Press, setup.Flux, setup.Calory).c_str()));
    line("Distributor:," + setup.Distributor + ",Version:," + version(0) + ",VARO:," + kVersion + ",External:," +
         version(1));
    line("Installer:," + setup.Installer + ",EEPROM:," + version(2) + ",COMP:," + version(3) + ",FAN:," + version(4));
    line(Format("Model:,%s,IDU NUM:,%d,Connect:,%s", setup.ModelName.c_str(), system.counts.idu,
                setup.bIduLink ? "IDU" : "ODU"));

    std::string site =
        Format("Site:,%s,Hrunit NUM:,%d%s,", setup.SiteName.c_str(), system.counts.hru, system.newHru ? "." : "");
    for (int kind = kAWHP; kind <= kSHOWCASE; ++kind) {
        site += kSpecialKeys[kind] + std::to_string(system.special[kind].size());
        for (const int address : system.special[kind])
            site += ';' + std::to_string(address);
        site += ',';
    }
    line(site);
    return block;
}

std::optional<RecordHeader> ReadHeader(std::span<const std::string> lines)
{
    constexpr int kMost = RecordedSystem::kMostUnits;
    RecordHeader header;
    SETUP_INFO& setup = header.setup;
    RecordedSystem& system = header.system;
    KeyReader in(lines);

    if (const auto words = Split(in.Line("Time Interval = "), ' '); words.size() == 3) // "Zazer IDU1 Data,"
        header.table = words[1];
    header.dataVersion = in.Rest().find("Version5") != std::string_view::npos ? kMarkedVersion : 0;
    system.levels = in.Rest().find(kLevels) != std::string_view::npos;
    system.newCapacities = in.Rest().find(kNewCapacities) != std::string_view::npos;
    setup.Period = NormalizeSavePeriod(ParseInt(in.Field()));
    for (const std::string_view part : Split(in.Rest(), '"') | std::views::drop(1))
        if (header.start.empty()) // a spreadsheet may have doubled the quotation marks
            header.start = part;

    in.Line("System Info:,");
    setup.Model1 = in.Field();
    setup.Model2 = in.Field();
    setup.Ref = in.Field();
    system.type = FindModelType(setup.Model1, setup.Model2);
    system.counts.odu = in.Number(in.Field(), 1, RecordedSystem::kMostOdu);
    in.Key("User's Unit:,");
    ReadUnits(in, setup);

    in.Line("Distributor:,");
    setup.Distributor = in.TextBefore(",Version:,");
    header.versions[0] = in.Versions();
    in.Key("External:,");
    header.versions[1] = in.Versions();

    in.Line("Installer:,");
    setup.Installer = in.TextBefore(",EEPROM:,");
    header.versions[2] = in.Versions();
    in.Key("COMP:,");
    header.versions[3] = in.Versions();
    in.Key("FAN:,");
    header.versions[4] = in.Versions();

    in.Line("Model:,");
    setup.ModelName = in.TextBefore(",IDU NUM:,");
    system.counts.idu = in.Number(in.Field(), 1, kMost);
    setup.bIduLink = in.Field() == "Connect:" && !EqualNoCase(in.Field(), "ODU");

    in.Line("Site:,");
    setup.SiteName = in.TextBefore(",Hrunit NUM:,");
    const std::string_view hru = in.Field();
    system.counts.hru = in.Number(hru, 0, kMost);
    system.newHru = hru.find('.', 1) != hru.npos;
    ReadSpecialUnits(in, system);

    return in.Good() ? std::optional(std::move(header)) : std::nullopt;
}
