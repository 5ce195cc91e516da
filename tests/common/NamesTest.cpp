#include "common/Names.h"

#include <gtest/gtest.h>

#include <string>

TEST(Names, KeysByTheLowByteOfACode)
{
    const struct {
        const char* (*key)(int code);
        int code;
        std::string expected;
    } cases[] = {
        {GetFddStateKey, 266, "TXT_FDD_STANDBY"},
        {GetFddModeKey, 3, "TXT_MODE_FDD_AUTO"},
        {GetFddModeKey, 0, "TXT_FDD_DEFAULT"},
        {GetFddResultKey, 7, "TXT_FDD_E07"},
        {GetFddResultKey2, 7, "TXT_FDD_DEFAULT"},
        {GetFddResultKey, 9, "TXT_FDD_WAIT"},
        {GetFddResultKey2, 9, "TXT_FDD_DEFAULT"},
        {GetFddResultKey, 15, "TXT_FDD_DEFAULT"},
        {GetFddResultKey2, 271, "TXT_FDD_E15"},
        {GetEevReportKey, 2, "TXT_REPORT_EEV_MESSAGE1_CF"},
        {GetReportMessageKey, 1, "TXT_REPORT_MESSAGE3_DISABLE"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.key(c.code), c.expected) << c.code;
}
