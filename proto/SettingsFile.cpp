#include "proto/SettingsFile.h"

#include "common/IniFile.h"
#include "common/Names.h"
#include "common/PressureUnits.h"
#include "common/TextTable.h"
#include "platform/core/File.h"
#include "platform/core/SerialPort.h"
#include "platform/core/Text.h"
#include "proto/ItemPosting.h"
#include "proto/Model.h"
#include "proto/SystemState.h"

#include <algorithm>

namespace
{
constexpr const char* kFileName = "VARO.ini";
constexpr const char* kDefaultPort = "/dev/ttyUSB0";

// Names that need no quotation marks stand without them, as people are used to.
std::string PlainValue(const std::string& value)
{
    const bool plain = Trim(value) == value && value.find_first_of(";\"'\r\n") == value.npos;
    return plain ? value : IniValue(value);
}
} // namespace

std::string PortName(std::string_view name)
{
    if (name.find('/') != name.npos)
        return std::string(name);
    const std::string bare(name.substr(0, name.find(':')));
    const bool onBoard = !SerialPort::DevicePath(bare).empty(); // "COM3"
    return onBoard || bare.empty() ? ToUpper(bare) : "/dev/" + bare;
}

int LoadSettings()
{
    CIniFile file;
    const bool read = file.Load(JoinPath(ProgramFolder(), kFileName));

    const char* setup = "Setup";
    if (!g_bModelChosen) {
        g_Setup.Model1 = file.GetString(setup, "Model1");
        g_Setup.Model2 = file.GetString(setup, "Model2");
    }
    g_Setup.Ref = file.GetString(setup, "Ref");
    g_Setup.Distributor = file.GetString(setup, "Distributor", GetText("TXT_SETUP_DISTRIBUTOR"));
    g_Setup.Installer = file.GetString(setup, "Installer", GetText("TXT_SETUP_INSTALLER"));
    g_Setup.ModelName = file.GetString(setup, "ModelName", GetText("TXT_SETUP_MODELNAME"));
    g_Setup.SiteName = file.GetString(setup, "SiteName", GetText("TXT_SETUP_SITENAME"));
    g_Setup.bIduLink = !EqualNoCase(file.GetString(setup, "Connect"), "ODU");
    g_Setup.nTold = file.GetInt(setup, "Told");
    g_Setup.Port = PortName(file.GetString(setup, "Port", kDefaultPort));
    g_bLabMenu = file.GetInt(setup, "Lab") != 0;

    g_Setup.Times = std::max(0, file.GetInt("Saving", "Times"));
    g_Setup.Period = NormalizeSavePeriod(file.GetInt("Saving", "Period", 2));
    g_Setup.PopUp = std::max(0, file.GetInt("Saving", "PopUp"));

    // A choice that does not exist would name one unit and show the values in another.
    const auto unit = [&file](const char* key, int choices, int missing = 0) {
        const int choice = file.GetInt("Unit", key, missing);
        return choice >= 0 && choice < choices ? choice : missing;
    };
    g_Setup.Temp = unit("Temp", 2);
    g_Setup.Press = unit("Press", kPressureChoices);
    g_Setup.Flux = unit("Flux", 2);
    g_Setup.Calory = unit("Calory", 2, 1);

    g_Setup.UpdateServer = file.GetString("Update", "Server");

    SetModelByName();
    const UnitCounts counts = CurrentModel().Limit(
        {file.GetInt(setup, "UnitOfODU", 4), file.GetInt(setup, "UnitOfIDU", 8), file.GetInt(setup, "UnitOfHRU", 16)});
    g_System.UnitOfODU = counts.odu;
    g_System.UnitOfIDU = counts.idu;
    g_System.UnitOfHRU = counts.hru;

    PostSetupHeaderItems();
    return read;
}

int SaveSettings()
{
    if (g_bPlayback)
        return 0;
    std::string text;
    auto line = [&text](const char* key, const std::string& value) { text += std::string(key) + '=' + value + "\r\n"; };
    auto number = [&line](const char* key, int value) { line(key, std::to_string(value)); };

    CIniFile file;
    file.Load(JoinPath(ProgramFolder(), kFileName));
    std::string family = g_Setup.Model1, model = g_Setup.Model2;
    if (family.empty()) { // another machine has come, and he has not said yet what it is
        family = file.GetString("Setup", "Model1");
        model = file.GetString("Setup", "Model2");
    }
    text += "[Setup]\r\n";
    line("Model1", PlainValue(family));
    line("Model2", PlainValue(model));
    line("Ref", PlainValue(g_Setup.Ref));
    number("UnitOfODU", g_System.UnitOfODU);
    number("UnitOfIDU", g_System.UnitOfIDU);
    number("UnitOfHRU", g_System.UnitOfHRU);
    number("Told", g_Setup.nTold);
    line("Distributor", IniValue(g_Setup.Distributor));
    line("Installer", IniValue(g_Setup.Installer));
    line("ModelName", IniValue(g_Setup.ModelName));
    line("SiteName", IniValue(g_Setup.SiteName));
    line("Connect", g_Setup.bIduLink ? "IDU" : "ODU");
    line("Port", PlainValue(PortName(g_Setup.Port)));
    if (file.Has("Setup", "Lab")) // no window has this key and the server: he may have written them just now
        number("Lab", file.GetInt("Setup", "Lab"));
    text += "\r\n[Saving]\r\n";
    number("Times", g_Setup.Times);
    number("Period", g_Setup.Period);
    number("PopUp", g_Setup.PopUp);
    text += "\r\n[Unit]\r\n";
    number("Temp", g_Setup.Temp);
    number("Press", g_Setup.Press);
    number("Flux", g_Setup.Flux);
    number("Calory", g_Setup.Calory);
    text += "\r\n[Update]\r\n";
    line("Server", PlainValue(file.GetString("Update", "Server")));

    if (!ReplaceWholeFile(JoinPath(ProgramFolder(), kFileName), text)) {
        MessageBoxF("%s Error! %s", kFileName, LastFileError().c_str());
        return 0;
    }
    PostSetupHeaderItems();
    return 1;
}

void PostSetupHeaderItems()
{
    auto post = [](int code, const std::string& text) { g_ItemQueue.Post({1, 6, 1, code, kLiteral, 0, 0}, text); };
    post(2, Format("%s , %s\n%s,%s", GetUnitName(kTemperatureUnit, g_Setup.Temp),
                   GetUnitName(kPressureUnit, g_Setup.Press), GetUnitName(kFlowUnit, g_Setup.Flux),
                   GetUnitName(kCapacityUnit, g_Setup.Calory)));
    post(10, g_Setup.Distributor);
    post(11, g_Setup.Installer);
    post(12, g_Setup.SiteName);
    post(13, g_Setup.ModelName);
}
