#include "proto/ItemTable.h"

#include "platform/core/Text.h"

#include <string_view>

Cell D(int value, int colour, int flag)
{
    return {std::to_string(value), colour, flag};
}

Cell F1(double value, int colour, int flag)
{
    return {Format("%.1f", value), colour, flag};
}

Cell F2(double value, int colour, int flag)
{
    return {Format("%.2f", value), colour, flag};
}

Cell Key(const char* key, int colour)
{
    return {key, colour, 0, kTextKey};
}

Cell Literal(std::string text)
{
    return {std::move(text), kNormal, 0, kLiteral};
}

Cell IfKnown(std::optional<int> value)
{
    return value ? D(*value) : Literal("-");
}

Cell IfKnown(Reported<int> value)
{
    return CellOf([&] { return D(value); });
}

void PostCell(const Table& t, int code, int kind, const Cell& cell)
{
    if (cell.none)
        return;
    g_ItemQueue.Post({t.group, t.section, t.sub, code, cell.kind < 0 ? kind : cell.kind, cell.colour, cell.flag},
                     cell.text);
}

void PostLabel(const Table& t, int code, Measure measure, const char* label)
{
    const int kind = std::string_view(label).starts_with("TXT_") ? kTextKey : kLiteral;
    g_ItemQueue.Post({t.group, t.section, t.sub, code, kind, measure.quantity, measure.flag}, label);
}
