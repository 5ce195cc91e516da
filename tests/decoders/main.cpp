#include "common/TextTable.h"
#include "platform/core/File.h"
#include "tests/decoders/DecoderCases.h"

#include <cstdio>
#include <cstdlib>

// decoder_cases FILE...
int main(int count, char** arguments)
{
    setenv("VARO_HOME", SOURCE_DIR "/res", 1);
    if (!LoadTextTable("Lang.ini"))
        return 2;
    int failures = count < 2;
    for (int i = 1; i < count; ++i) {
        const auto text = ReadWholeFile(arguments[i]);
        const CaseReport report = RunDecoderCases(text.value_or(""));
        for (const std::string& failure : report.failures)
            std::printf("%s %s\n", arguments[i], failure.c_str());
        std::printf("%s: %d cases, %d checks, %zu failures\n", arguments[i], report.cases, report.checks,
                    report.failures.size());
        failures += !report.failures.empty() || report.checks == 0;
    }
    return failures ? 1 : 0;
}
