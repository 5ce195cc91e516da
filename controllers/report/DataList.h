#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

// One value of a report with named fields. Its id says what it is: ReportNames.h.
class DataItem
{
public:
    enum class Unit : std::uint8_t { None, C, F, Kpa, Psi, Kw, Kbtuh, Kg, Pound, Reserved, NotFound = 255 };

    // A whole number is kept as an integer, and so is written with all its digits.
    DataItem(int id, float value) : DataItem(id, Unit::None, value) {}
    DataItem(int id, Unit unit, float value);
    DataItem(int id, std::string text) : m_id(id), m_value(std::move(text)) {}

    void SetInt(int value) { m_value = value; }
    void SetFloat(float value) { m_value = value; }
    void SetString(std::string text) { m_value = std::move(text); }

    int Id() const { return m_id; }
    bool IsValid() const { return m_id >= 0; }
    std::string GetValueText() const;
    std::string ToText() const; // "ID:1000,UNIT:C,TYPE:FLOAT,DATA:23.5"

private:
    using Value = std::variant<int, float, std::string>;

    int m_id;
    Unit m_unit = Unit::None;
    Value m_value;
};

class DataList
{
public:
    void AddItem(DataItem item) { m_items.push_back(std::move(item)); }
    void Clear() { m_items.clear(); }

    // The first with this id. Without one, an item that is not valid.
    DataItem Find(int id) const;
    const std::vector<DataItem>& Items() const { return m_items; }

private:
    std::vector<DataItem> m_items;
};
