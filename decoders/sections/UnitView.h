#pragma once

#include "common/SensorTable.h"
#include "decoders/sections/OduCommon.h"

// What a row of the 13- and 14-byte families may look at: the record of a unit, which holds the codes of its sensors,
// and the curves.
template <class Unit>
struct UnitView {
    const Unit& o;
    const CRefrigTable& match;
    const CSensorTable& sensor;

    Cell Air(int code) const { return F1(sensor.m_aAir[code]); }
    Cell Pipe(int code) const { return F1(sensor.m_aPipe[code]); }
    Cell Discharge(int code) const { return F1(sensor.m_aDischarge[code]); }
    Cell Suction() const { return F1(sensor.m_aSuction[o.suction]); }
    Cell Condensing() const { return F1(match.m_aHighSatTemp[o.high]); }
    Cell Evaporating() const { return F1(match.m_aLowSatTemp[o.low]); }
    Cell DischargeSuperheat(int code, int flag = Measure::kIsDifference) const
    {
        return F1(sensor.m_aDischarge[code] - match.m_aHighSatTemp[o.high], kNormal, flag);
    }
};

template <class Unit>
std::array<OduTargets, kMostOdu> TargetsFromCodes(const std::array<Unit, kMostOdu>& units, const CRefrigTable& match,
                                                  const CSensorTable& sensor)
{
    std::array<OduTargets, kMostOdu> all;
    for (int n = 0; n < kMostOdu; ++n) {
        const Unit& o = units[n];
        OduTargets& t = all[n] = TargetsOf(o, match, sensor);
        t.liquidPipe = At(sensor.m_aPipe, o.liquidPipe);
        t.iduPipes = At(sensor.m_aPipe, o.iduPipes);
    }
    return all;
}
