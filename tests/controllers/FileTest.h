#pragma once

#include "common/Messages.h"
#include "common/RefrigTable.h"
#include "platform/core/Clock.h"
#include "proto/SystemState.h"
#include "tests/support/ModelTypes.h"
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

    // The types whose black box is read in frames, or by the replies of the 13-byte link.
    static std::vector<int> TypesWithBlackBox(bool page13)
    {
        return TypesThat([=](const ModelType& model) {
            return model.Has(Feature::BlackBox) && (model.protocol.framing == Framing::Page13) == page13;
        });
    }
    static void ExpectBlackBox(const std::string& written, int type, int typeOfFile)
    {
        const std::string name = Format("/tests/controllers/expected/blackbox-%d.csv", typeOfFile);
        const auto expected = ReadWholeFile(SOURCE_DIR + name);
        ASSERT_TRUE(expected) << "What must come out of type " << type << " belongs into " << name.substr(1);
        EXPECT_EQ(ReadWholeFile(written).value(), *expected) << "type " << type;
    }

    static inline std::vector<std::string> s_told;
    ManualClock m_clock;
    TempFolder m_home;
    CRefrigTable m_refrigerant;
};
