#pragma once

#include "common/TextTable.h"
#include "res/Looks.h"

// The sections whose tables stand under tabs, on the monitoring page and in the item chooser: two tabs with several
// outdoor units, else one.
struct SectionTabs {
    int section;
    int picture;         // of a tab when there are two
    const char* caption; // of the only tab
    const char* captions[2];

    ZtLook Look(bool severalOdu) const { return TabLook(severalOdu ? picture : IDB_MONTAB_BIG); }
    const std::string& Caption(bool severalOdu, int tab) const { return GetText(severalOdu ? captions[tab] : caption); }
};

inline constexpr SectionTabs kSectionTabs[] = {
    {3, IDB_MONTAB_DEFAULT, "TXT_MONTAB_CYCLE", {"TXT_MONTAB_CYCLE1", "TXT_MONTAB_CYCLE2"}},
    {4, IDB_MONTAB_BIG, "TXT_MONTAB_ACTUATOR", {"TXT_MONTAB_ACTUATOR1", "TXT_MONTAB_ACTUATOR2"}},
    {5, IDB_MONTAB_BIG, "TXT_MONTAB_SENSOR", {"TXT_MONTAB_SENSOR1", "TXT_MONTAB_SENSOR2"}},
    {8, IDB_MONTAB_DEFAULT, "TXT_MONTAB_ADDINFO", {"TXT_MONTAB_ADDINFO1", "TXT_MONTAB_ADDINFO2"}},
};

// "M", "S1" ... by the outdoor unit, from 0.
inline const std::string& OduHeading(int odu)
{
    constexpr const char* kKeys[] = {"TXT_HEADER_MASTER", "TXT_HEADER_SLAVE1", "TXT_HEADER_SLAVE2",
                                     "TXT_HEADER_SLAVE3"};
    return GetText(kKeys[odu]);
}
