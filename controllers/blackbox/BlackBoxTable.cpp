#include "controllers/blackbox/BlackBoxTable.h"

#include "common/SensorTable.h"
#include "proto/SystemState.h"

#include <algorithm>

void BlackBoxLine::Add(std::span<const BlackBoxColumn> columns, FrameBytes bytes, std::string_view unit)
{
    for (const BlackBoxColumn& column : columns) {
        if (!column.types.Has(g_Proto.nModelType))
            continue;
        ReplaceAll(m_names.emplace_back(column.name), "@", unit);
        m_fields += ',';
        m_fields += column.place < bytes.size() ? column.text({bytes, column.place, m_refrigerant}) : "-";
    }
}

void BlackBoxLine::Respell(std::string_view name, std::string_view as)
{
    if (const auto found = std::find(m_names.rbegin(), m_names.rend(), name); found != m_names.rend())
        *found = as;
}

std::string BlackBoxLine::Names() const
{
    std::string names;
    for (const std::string& name : m_names)
        names += ',' + name;
    return names;
}

namespace blackbox
{
namespace
{
std::string Temperature(double celsius)
{
    return Format("%.2f", UsersDegrees(celsius));
}
} // namespace

int OutdoorUnits(int most)
{
    return std::clamp(g_System.UnitOfODU, 1, most);
}

std::string HighPressure(const Reading& r)
{
    return UsersPressure(r.refrigerant.HighPressure8(r.Byte()), 2);
}

std::string LowPressure(const Reading& r)
{
    return UsersPressure(r.refrigerant.LowPressure8(r.Byte()), 2);
}

std::string DischargeCurve(const Reading& r)
{
    return Temperature(g_DischargeSensorTable[r.Byte()]);
}

std::string AirCurve(const Reading& r)
{
    return Temperature(g_AirSensorTable[r.Byte()] / 10.0);
}

std::string SuctionCurve(const Reading& r)
{
    return Temperature(g_SuctionSensorTable[r.Byte()] / 10.0);
}

std::string PipeCurve(const Reading& r)
{
    return Temperature(g_PipeSensorTable[r.Byte()] / 10.0);
}

std::string SignedDegrees(const Reading& r)
{
    return InFahrenheit() ? Temperature(r.bytes.s8(r.place)) : Signed(r);
}

std::string Difference(const Reading& r)
{
    return Format("%.1f", r.Byte() / 10.0 * (InFahrenheit() ? 1.8 : 1));
}

std::string WholeFifths(const Reading& r)
{
    return std::to_string(r.Byte() / 5);
}
} // namespace blackbox
