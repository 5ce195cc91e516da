#include "controllers/report/DataList.h"

#include "platform/core/Text.h"

#include <algorithm>
#include <cmath>

namespace
{
bool IsWhole(float value)
{
    constexpr float kBeyondInt = 0x1p31f;
    return value == std::trunc(value) && std::abs(value) < kBeyondInt;
}
} // namespace

DataItem::DataItem(int id, Unit unit, float value)
    : m_id(id), m_unit(unit), m_value(IsWhole(value) ? Value(int(value)) : Value(value))
{
}

std::string DataItem::GetValueText() const
{
    if (const int* whole = std::get_if<int>(&m_value))
        return std::to_string(*whole);
    if (const float* real = std::get_if<float>(&m_value))
        return Format("%g", *real);
    return std::get<std::string>(m_value);
}

std::string DataItem::ToText() const
{
    constexpr const char* kTypes[] = {"INT", "FLOAT", "STRING"};
    constexpr const char* kUnits[] = {"NULL", "C", "F", "KPA", "PSI", "KW", "KBTUH", "KG", "POUND"};
    if (!IsValid())
        return "Error Data";
    std::string text = Format("ID:%d,", m_id);
    if (m_unit != Unit::None)
        text += Format("UNIT:%s,", m_unit < Unit::Reserved ? kUnits[int(m_unit)] : "");
    return text + Format("TYPE:%s,DATA:", kTypes[m_value.index()]) + GetValueText();
}

DataItem DataList::Find(int id) const
{
    const auto found = std::ranges::find(m_items, id, &DataItem::Id);
    return found != m_items.end() ? *found : DataItem(-1, DataItem::Unit::NotFound, -1);
}
