#include "proto/ItemPosting.h"

#include "common/Capacity.h"
#include "common/PressureUnits.h"
#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <limits>
#include <vector>

CItemPosting g_ItemQueue;

namespace
{
constexpr std::size_t kHeadLength = 16;

// Right-aligned in `width` characters, padded with blanks.
void PutNumber(char* at, int width, int value, unsigned modulo)
{
    unsigned rest = unsigned(value) % modulo;
    for (int i = width - 1; i >= 0; --i, rest /= 10)
        at[i] = rest || i == width - 1 ? char('0' + rest % 10) : ' ';
}

int TakeNumber(const char* at, int width)
{
    int value = 0;
    for (int i = 0; i < width; ++i)
        if (at[i] != ' ')
            value = value * 10 + (at[i] - '0');
    return value;
}

int Truncated(double value)
{
    if (!(value > -2147483648.0))
        return std::isnan(value) ? 0 : std::numeric_limits<int>::min();
    return value < 2147483647.0 ? int(value) : std::numeric_limits<int>::max();
}

// Two decimals, the rest cut off. The small addition keeps 4.35 from becoming 4.34 for want of a binary form.
double Cut(double value)
{
    return std::trunc(value * 100 + std::copysign(1e-6 * std::max(1.0, std::abs(value)), value)) / 100;
}

// The numbers of a value text, with the separators between them.
struct Values {
    std::array<double, 4> value{};
    std::array<char, 4> separator{};
    std::array<bool, 4> dash{}; // in the place of a number
};

Values ReadValues(ITEM_MSG& item)
{
    Values read;
    auto take = [&](std::string_view text) {
        const int n = item.nValues++;
        read.dash[n] = text == "-";
        read.value[n] = ParseReal(text);
        item.fValue[n] = float(read.value[n]);
        item.nValue[n] = Truncated(read.value[n]);
    };
    auto bad = [&] { item.SetFlags(kBadValues); };

    std::string_view rest = item.text;
    for (item.nValues = 0;;) {
        const std::size_t end = rest.find_first_of("/\n");
        if (end == 0) {
            bad();
            break;
        }
        take(rest.substr(0, end));
        if (end == rest.npos)
            break;
        if (item.nKind >= kIduMode || item.nValues == 4) {
            bad();
            break;
        }
        read.separator[item.nValues] = rest[end];
        rest.remove_prefix(end + 1);
        while (!rest.empty() && (rest.front() == ' ' || (rest.front() >= '\t' && rest.front() <= '\r')))
            rest.remove_prefix(1);
        if (rest.empty()) {
            bad();
            break;
        }
    }
    return read;
}

// The ratings behind a capacity code, by what the connected system reports.
CapacityTable CapacityTableOf(const ITEM_MSG& item)
{
    const ModelType& model = CurrentModel();
    if (model.Has(Feature::SingleCapacity))
        return CapacityTable::Single;
    if (model.Has(Feature::ShowcaseCapacity)) {
        const auto& recorded = g_SpecialIduPlayList[kSHOWCASE];
        const bool showcase = g_bPlayback ? std::ranges::count(recorded, item.nRow + 1) > 0 : item.nUnit == 1;
        return showcase ? CapacityTable::Showcase : CapacityTable::IduStandard;
    }
    return g_bAltCapacityTable ? CapacityTable::IduAlternative : CapacityTable::IduStandard;
}

bool IsCapacity(const ITEM_MSG& item)
{
    return item.nKind == kCapacity || item.nKind == kCapacityB;
}

// The value in the engineer's units; false when it is shown as it came.
bool Convert(const ITEM_MSG& item, double& value)
{
    if (IsCapacity(item)) {
        if (g_Setup.Calory != 0)
            return false;
        value = CapacityKw(item.nKind == kCapacity ? CapacityTableOf(item) : CapacityTable::Showcase, Truncated(value));
        return true;
    }
    const UnitScale scale = ScaleOf(item.nKind);
    value = scale.Show(value);
    return scale != UnitScale();
}

void ConvertValues(ITEM_MSG& item, const Values& read)
{
    for (int n = 0; n < item.nValues; ++n) {
        double value = read.value[n];
        if (!Convert(item, value))
            return;
        const bool dash = read.dash[n] || (IsCapacity(item) && value == 0); // a code without a rating
        value = dash ? 0 : Cut(value);
        item.fConverted[n] = float(value);
        item.nConvertedValue[n] = Truncated(value);
        char text[340];
        char* end = std::to_chars(text, text + sizeof text, value, std::chars_format::fixed, 2).ptr;
        if (n == 0)
            item.converted.clear();
        else
            item.converted += read.separator[n];
        item.converted += dash ? "-" : std::string_view(text, end);
    }
    item.bConverted = item.nValues > 0;
}

void CheckRange(ITEM_MSG& item, int low, int high, ItemError error)
{
    for (int n = 0; n < item.nValues; ++n)
        if (item.nValue[n] < low || item.nValue[n] > high)
            item.SetFlags(error);
}
} // namespace

UnitScale ScaleOf(int kind, const DISPLAY_UNITS& units)
{
    switch (kind) {
    case kTemperature:
        return units.Temp == 1 ? kFahrenheit : UnitScale();
    case kDifference:
        return units.Temp == 1 ? kFahrenheitSteps : UnitScale();
    case kPressure:
        return PressureUnitOf(units.Press).scale;
    case kFlow:
        return units.Flux == 1 ? kGallonsPerMinute : UnitScale();
    default:
        return {};
    }
}

int ITEM_MSG::GetInt(int index) const
{
    if (nKind >= kTextKey)
        return index == 0 ? ParseInt(GetText()) : 0;
    if (index < 0 || index >= nValues)
        return 0;
    return bConverted ? nConvertedValue[index] : nValue[index];
}

void ITEM_MSG::Blank()
{
    const bool icon = nKind == kIduMode || nKind == kIduFan;
    if (!icon)
        nKind = kLiteral;
    nUnit = bConverted = 0;
    nValues = 1;
    nValue = {icon ? -1 : 0};
    fValue = {float(nValue[0])};
    text = icon ? "-1" : "";
}

std::uint32_t ITEM_MSG::SetFlags(std::uint32_t bits)
{
    if (bits & 1)
        status = 1;
    else
        status = (status | bits) & ~1u;
    return status;
}

// A ring of messages. Slots keep their memory, so a full cycle of the largest system allocates nothing.
struct CItemPosting::Queue {
    std::vector<std::string> slot = std::vector<std::string>(1024);
    std::size_t first = 0, count = 0;

    std::string& Add()
    {
        if (count == slot.size()) {
            std::rotate(slot.begin(), slot.begin() + std::ptrdiff_t(first), slot.end());
            first = 0;
            slot.resize(slot.size() * 2);
        }
        return slot[(first + count++) % slot.size()];
    }
};

CItemPosting::CItemPosting() : m_queue(std::make_unique<Queue>()) {}
CItemPosting::~CItemPosting() = default;

void CItemPosting::Post(const ItemAddress& item, std::string_view text)
{
    char head[kHeadLength];
    PutNumber(head, 2, item.group, 100);
    PutNumber(head + 2, 2, item.section, 100);
    PutNumber(head + 4, 2, item.sub, 100);
    PutNumber(head + 6, 4, item.code, 10000);
    PutNumber(head + 10, 2, item.kind, 100);
    PutNumber(head + 12, 2, item.unit, 100);
    PutNumber(head + 14, 2, item.flag, 100);

    std::lock_guard lock(m_lock);
    if (m_queue->count >= kLimit)
        return;
    m_queue->Add().assign(head, kHeadLength).append(text);
}

int CItemPosting::Pop(ITEM_MSG& item)
{
    char head[kHeadLength];
    {
        std::lock_guard lock(m_lock);
        if (m_queue->count == 0)
            return 0;
        std::string& message = m_queue->slot[m_queue->first];
        message.copy(head, kHeadLength);
        item.text.assign(message, kHeadLength);
        m_queue->first = (m_queue->first + 1) % m_queue->slot.size();
        --m_queue->count;
    }
    item.status = 1;
    item.nColour = 0;
    item.bConverted = 0;
    item.nGroup = TakeNumber(head, 2);
    item.nSection = TakeNumber(head + 2, 2);
    item.bMarker = item.nGroup == 99 && item.nSection == 99;
    if (item.bMarker)
        return 1;
    item.nSub = TakeNumber(head + 4, 2);
    item.nCode = TakeNumber(head + 6, 4);
    item.nKind = TakeNumber(head + 10, 2);
    item.nUnit = TakeNumber(head + 12, 2);
    item.nFlag = TakeNumber(head + 14, 2);
    item.nSubIndex = item.nSub - 1;
    item.nRow = item.nCode / 100 - 1;
    item.nColumn = item.nCode % 100 - 1;
    item.nValues = 1;
    item.fValue = item.fConverted = {};
    item.nValue = item.nConvertedValue = {};

    if (item.nGroup < 1 || item.nGroup > 17)
        item.SetFlags(kBadGroup);
    if (item.nUnit >= 80 && item.nKind >= kTextKey && item.nKind <= kLiteral)
        item.nColour = item.nUnit;
    else if (item.nUnit > 8)
        item.SetFlags(kBadUnit);

    if (item.nKind < kTextKey)
        ConvertValues(item, ReadValues(item));
    switch (item.nKind) {
    case kOnOff:
        CheckRange(item, std::numeric_limits<int>::min(), 2, kBadOnOff);
        break;
    case kIduMode:
        CheckRange(item, -1, 7, kBadMode);
        break;
    case kIduFan:
        CheckRange(item, -1, 6, kBadFan);
        break;
    case kTextKey:
        item.converted = ::GetText(item.text);
        item.bConverted = 1;
        if (item.converted.empty())
            item.SetFlags(kNoText);
        break;
    default:
        if (item.nKind > kLiteral)
            item.SetFlags(kBadKind);
    }
    return 1;
}

void CItemPosting::KeepFirst(int count)
{
    std::lock_guard lock(m_lock);
    m_queue->count = std::min<std::size_t>(m_queue->count, count);
}

int CItemPosting::GetCount() const
{
    std::lock_guard lock(m_lock);
    return int(m_queue->count);
}

void CItemPosting::SetNotify(Receiver* window, int message)
{
    m_window = window;
    m_message = message;
}

void CItemPosting::Notify()
{
    if (m_window)
        m_window->Send(m_message);
}
