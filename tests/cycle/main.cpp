// cycle_sheets FOLDER [TYPE...]: writes the diagrams as pictures with values in them, for people to look at.

#include "common/TextTable.h"
#include "cycle/CvDiagram.h"
#include "platform/core/File.h"
#include "platform/ui/Application.h"
#include "proto/SystemState.h"
#include "res/Pictures.h"
#include "tests/cycle/SampleValues.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

namespace
{
bool WriteSheets(const Cycle::DiagramModel& model, const std::string& folder)
{
    constexpr int kIndoorUnits = 7;
    Window frame;
    frame.CreateWindow(WindowKind::Main, nullptr, Rect::At({}, Cycle::kSheet));
    CCvDiagram diagram(model, 2, kIndoorUnits);
    diagram.Create(&frame, 0, 0);
    for (const bool cooler : {false, true}) {
        if (cooler && model.pages != Cycle::Pages::WithCooler)
            break;
        g_bCoolerSide = cooler;
        diagram.UpdateValues();
        const Cycle::Circuit& circuit = diagram.ShownCircuit();
        for (const bool heating : {false, true}) {
            if (heating && !circuit.Reversible())
                continue;
            g_ItemStore.ClearAll();
            StoreSampleValues(circuit, heating, kIndoorUnits);
            diagram.UpdateValues();
            const char* const shows = cooler ? "cooler" : heating ? "heating" : "cooling";
            const std::string path = JoinPath(folder, Format("%02d-%s.png", model.types.front(), shows));
            if (!diagram.Snapshot().Save(path)) {
                std::fprintf(stderr, "cannot write %s\n", path.c_str());
                return false;
            }
        }
    }
    g_bCoolerSide = 0;
    return true;
}
} // namespace

int main(int count, char** values)
{
    if (count < 2) {
        std::fprintf(stderr, "usage: cycle_sheets FOLDER [TYPE...]\n");
        return 2;
    }
    setenv("QT_QPA_PLATFORM", "offscreen", 0);
    Application application(count, values);
    if (!LoadTextTable("Lang.ini")) {
        std::fprintf(stderr, "cannot read Lang.ini\n");
        return 1;
    }
    InstallPictures();
    std::error_code told; // by the first picture that cannot be written
    std::filesystem::create_directories(values[1], told);
    for (const Cycle::DiagramModel& model : Cycle::AllDiagrams()) {
        auto names = [&](const char* type) { return &Cycle::DiagramOf(ParseInt(type)) == &model; };
        if ((count == 2 || std::any_of(values + 2, values + count, names)) && !WriteSheets(model, values[1]))
            return 1;
    }
    return 0;
}
