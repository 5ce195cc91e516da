#pragma once

#include "proto/SystemState.h"
#include "record/RecordHeader.h"

// The part of the shared state that describes the system. For a playback that of the recording takes its place.
// The port and its speed are no part of it: the link stays as it is.
class SystemDescription
{
public:
    SystemDescription() = default;
    static SystemDescription Live();
    static SystemDescription Of(const RecordHeader& header);

    void Apply() const;            // all but the display units
    void ApplyUnits() const;       // the engineer may choose others during a playback
    bool OtherSaveOptions() const; // and he may have changed these

private:
    SETUP_INFO m_setup;
    SYSTEM_INFO m_counts;
    int m_type = MTYPE_NONE, m_newHru = 0, m_levels = 0, m_newCapacities = 0, m_dataVersion = 0;
    decltype(g_SpecialIduKind) m_kinds{};
    decltype(g_SpecialIduList) m_lists{};
    decltype(g_SpecialIduPlayList) m_playLists{};
};

// After the decoder of a recorded system has been made: the labels that it posts only with its values, and the
// recording's versions and site.
void PostRecordedCaptions(const RecordHeader& header);
