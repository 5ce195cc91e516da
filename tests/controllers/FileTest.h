#pragma once

#include "common/Messages.h"
#include "common/RefrigTable.h"
#include "platform/core/Clock.h"
#include "proto/SystemState.h"
#include "tests/support/SampleFiles.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

// For what turns frames into files, without a link.
class FileTest : public testing::Test
{
protected:
    void SetUp() override
    {
        ResetState();
        SetClock(&m_clock);
        m_home.AsHome();
        Ship("Lang.ini");
        ASSERT_TRUE(LoadTextTable("Lang.ini"));
        s_told.clear();
        SetMessageTeller([](const std::string& text) { s_told.push_back(text); });
        g_Setup.Model1 = "Family";
        g_Setup.Model2 = "Model";
        m_refrigerant.Build("R410A", true);
    }
    void TearDown() override { SetMessageTeller(nullptr); }

    // Into the program folder.
    void SetFile(const char* name, const std::string& text) { ASSERT_TRUE(ReplaceWholeFile(m_home / name, text)); }
    void Ship(const char* name) { SetFile(name, ReadWholeFile(JoinPath(SOURCE_DIR "/res", name)).value()); }

    static inline std::vector<std::string> s_told;
    ManualClock m_clock;
    TempFolder m_home;
    CRefrigTable m_refrigerant;
};
