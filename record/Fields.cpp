#include "record/Fields.h"

#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "platform/core/TimeStamp.h"

#include <algorithm>
#include <ranges>

namespace
{
bool NamesPair(std::string_view label)
{
    return label.find('/', 1) != label.npos;
}

// Another Lang.ini may have commas and line breaks in its labels.
std::string OneName(std::string label)
{
    std::ranges::replace_if(
        label, [](char c) { return c == ',' || c == '\n' || c == '\r'; }, ' ');
    return label;
}

bool HasCircuitErrors(int modelType)
{
    return GetModelType(modelType).protocol.kind == ProtocolKind::QTCShell2;
}

// What stands before and behind the first separator.
std::pair<std::string_view, std::string_view> Halves(std::string_view text, char separator)
{
    const std::size_t at = text.find(separator);
    return {text.substr(0, at), at == text.npos ? std::string_view() : text.substr(at + 1)};
}
} // namespace

void AppendFields(std::string& line, std::string_view text, int fields)
{
    // The store has put commas between numbers; texts of several units still are "a/b\nc/d".
    const bool asPosted = text.find('\n') != text.npos;
    line += ',';
    for (const char c : text) {
        if (c == ',' || c == '\n' || (c == '/' && asPosted))
            line += --fields > 0 ? ',' : '/';
        else if (c != '\r' && c != '\0')
            line += c;
    }
    if (fields > 1)
        line.append(fields - 1, ',');
}

void JoinFields(std::string& text, Fields fields)
{
    text = fields.front();
    for (std::size_t n = 1; n < fields.size() && !text.empty(); ++n)
        if (!fields[n].empty())
            text.append(1, n % 2 ? '/' : '\n').append(fields[n]);
}

bool HasFields(Fields line, std::size_t count)
{
    return line.size() >= count && std::ranges::all_of(line.subspan(count), &std::string_view::empty);
}

std::string RecordedTime(std::string_view field)
{
    constexpr TimeStamp kHalfDay = 12 * 60 * 60;
    constexpr int kAllParts = 3;
    const bool afternoon = field.ends_with(" PM");
    if (!afternoon && !field.ends_with(" AM"))
        return std::string(field);
    return ZtGetStrTimeStamp(ZtStrToTimeStamp(field) % kHalfDay + afternoon * kHalfDay, kAllParts);
}

std::string MakeColumnHead(std::vector<RecordItem>& items)
{
    const std::string error = GetText("TXT_INFO_ERROR");
    std::string head(kColumnHeadBegin);
    for (const std::string& name : {GetText("TXT_INFO_DRIVING_MODE"), error, error + GetText("TXT_INFO_ERROR_UNIT")})
        head += ',' + OneName(name);

    for (RecordItem& item : items) {
        const std::string label = OneName(item.fixedName ? GetText(item.fixedName) : item.label.Text());
        item.width = item.mayPair && NamesPair(label) ? 2 : 1;
        for (int field = 0; field < item.Fields(); ++field) {
            head += ',';
            if (label.empty())
                continue;
            head += item.before + label + item.after;
            if (const int unit = field / item.width; item.spread > 1)
                head += unit == 0 ? "_M" : Format("_S%d", unit);
        }
    }
    return head;
}

std::size_t ReadColumnHead(std::string_view head, std::vector<RecordItem>& items, bool endsEarly)
{
    const std::vector<std::string_view> names = Split(head, ',');
    std::size_t at = kFixedFields;
    for (RecordItem& item : items) {
        const bool pair = item.mayPair && at + 1 < names.size() && NamesPair(names[at]) && names[at + 1] == names[at];
        item.width = pair ? 2 : 1;
        at += item.Fields();
    }
    return HasFields(names, endsEarly ? std::min(at, names.size()) : at) ? at : 0;
}

bool IsFromSpreadsheet(const std::vector<std::string>& headerLines, std::string_view columnHead)
{
    const auto commas = [](std::string_view line) {
        bool quoted = false;
        return std::ranges::count_if(line, [&](char c) {
            quoted ^= c == '"';
            return c == ',' && !quoted;
        });
    };
    return !headerLines.empty() &&
           (!headerLines.back().ends_with(',') ||
            std::ranges::all_of(headerLines, [&](auto& line) { return commas(line) == commas(columnHead); }));
}

std::string AsRecorded(std::string_view saved, char separator, bool isRow)
{
    std::vector<std::string> fields(1);
    bool quoted = false;
    for (std::size_t at = 0; at < saved.size(); ++at) {
        const char c = saved[at];
        if (quoted && saved.substr(at).starts_with("\"\""))
            fields.back() += saved[++at];
        else if (c == '"' && (quoted || fields.back().empty()))
            quoted = !quoted;
        else if (c == separator && !quoted)
            fields.emplace_back();
        else
            fields.back() += c;
    }

    const bool wholeLine = fields[0].find(',') != std::string::npos;
    std::string line;
    for (std::string& field : fields) {
        if (&field != &fields[0])
            line += wholeLine ? separator : ',';
        if (wholeLine || field.find(',') == std::string::npos) {
            line += field;
        } else if (isRow) {
            std::ranges::replace(field, ',', '.');
            line += field;
        } else {
            line += '"' + field + '"';
        }
    }
    if (wholeLine)
        line.resize(line.find_last_not_of(separator) + 1);
    return line;
}

bool KeepsValues(std::string_view row)
{
    const auto isNumber = [](std::string_view text) { // or the units at a pipe, "1.2.0.0", or an address, "0a"
        if (text.find_first_not_of("0123456789ABCDEFabcdef") == text.npos)
            return true;
        text.remove_prefix(std::min(text.find_first_not_of("+- "), text.size()));
        return text.find_first_not_of("0123456789.") == text.npos && std::ranges::count(text, '.') != 2;
    };
    const auto isKept = [&](std::string_view field) {
        if (field.find_first_of("0123456789") == field.npos)
            return true;
        const char first = ToLower(field.substr(0, 1))[0];
        if (first >= 'a' && first <= 'z') // "CH12", "TXT_PUMP1"
            return field.find_first_of(" .-") == field.npos;
        return std::ranges::all_of(Split(field, '/'), isNumber);
    };
    const std::vector<std::string_view> fields = Split(row, ',');
    return fields.size() > kTimeField &&
           RecordedTime(fields[kTimeField]).find_first_not_of("0123456789:") == std::string::npos &&
           std::ranges::all_of(fields | std::views::drop(kModeField), isKept);
}

void AppendError(std::string& line, std::string_view text, int modelType)
{
    std::string code, unit;
    if (text.empty()) {
        // no error
    } else if (HasCircuitErrors(modelType)) {
        const auto add = [&](std::string_view circuit) { // "12-A", "12 A" or nothing
            circuit = Trim(circuit);
            if (circuit.empty())
                return;
            code += circuit.substr(0, circuit.find_last_of("- "));
            unit += circuit.back();
        };
        const auto [first, second] = Halves(text, ',');
        add(first);
        code += '/';
        unit += '/';
        add(second);
    } else {
        const auto [before, behind] = Halves(text, '-');
        code = before;
        if (!behind.empty())
            unit = behind.back();
    }
    AppendFields(line, code, 1);
    AppendFields(line, unit, 1);
}

std::string ErrorText(std::string_view code, std::string_view unit, int modelType)
{
    const auto one = [](std::string_view number, std::string_view of) {
        return of.empty() ? std::string(number) : std::string(number) + '-' + std::string(of);
    };
    if (!HasCircuitErrors(modelType) || code.find('/') == code.npos)
        return one(code, unit);
    const auto codes = Halves(code, '/'), units = Halves(unit, '/');
    if (codes.first.empty() && codes.second.empty())
        return "";
    return one(codes.first, units.first) + ", " + one(codes.second, units.second);
}
