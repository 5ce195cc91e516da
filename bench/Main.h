#pragma once

#include "common/TextTable.h"
#include "platform/ui/Application.h"
#include "res/Pictures.h"

#include <benchmark/benchmark.h>

#include <cstdlib>

// The main function of a benchmark that opens windows: off-screen, with the program's texts and pictures.
inline int RunWithWindows(int count, char** values)
{
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    setenv("VARO_HOME", SOURCE_DIR "/res", 1);
    const Application application(count, values);
    if (!LoadTextTable("Lang.ini"))
        return 1;
    InstallPictures();
    benchmark::Initialize(&count, values);
    benchmark::RunSpecifiedBenchmarks();
    return 0;
}
