#include "proto/ModelTable.h"

#include "platform/core/Text.h"
#include "proto/FrameBytes.h"

#include <iterator>

namespace
{
using enum Feature;
using Kind = ProtocolKind;
using Odu = OduWindow;
using Idu = IduWindow;
using Line = IduLine;
using First = FirstRequest;
using namespace Type;

constexpr Feature kFiles = BlackBox | Report; // transfers that end in a file

// 13-byte requests. Their controllers ask by themselves.
constexpr ModelProtocol Page13(Kind kind, Feature features, Idu window = Idu::Older)
{
    return {kind, Framing::Page13, Line::Frames, First::None, Odu::Vanta3, window, features};
}

constexpr ModelProtocol kVanta2 = Page13(Kind::Vanta2, TakesCommands | kFiles);
constexpr ModelProtocol kPixo = Page13(Kind::Pixo, TakesCommands | kFiles);
constexpr ModelProtocol kNeritPixo = Page13(Kind::NeritPixo, TakesCommands | kFiles);
constexpr ModelProtocol kNerit2 = Page13(Kind::Nerit2, TakesCommands | kFiles);
constexpr ModelProtocol kNerit2Kadri = Page13(Kind::Nerit2Kadri, TakesCommands | kFiles);
constexpr ModelProtocol kOrbel4 = Page13(Kind::Orbel4, TakesCommands | kFiles);
constexpr ModelProtocol kOrbel3 = Page13(Kind::Orbel3, TakesCommands);
constexpr ModelProtocol kVanta3 = Page13(Kind::Vanta3, TakesCommands);
constexpr ModelProtocol kKadri3 = Page13(Kind::Kadri3, TakesCommands);
constexpr ModelProtocol kUnitary = Page13(Kind::Unitary, TakesCommands);
constexpr ModelProtocol kJorin = Page13(Kind::Jorin, TakesCommands);
constexpr ModelProtocol kMchiller = Page13(Kind::Mchiller, TakesCommands, Idu::None);

// clang-format off

constexpr ModelProtocol kSingle = {Kind::SingleP, Framing::Page13, Line::AsUnit,
    First::None, Odu::SingleP, Idu::None};
constexpr ModelProtocol kSingleTemp = {Kind::SingleT, Framing::Page13, Line::AsUnit,
    First::None, Odu::SingleP, Idu::None};
constexpr ModelProtocol kSinglePress = {Kind::SingleP, Framing::Page13, Line::AsUnit,
    First::None, Odu::SingleP, Idu::IfReported, TakesCommands};
constexpr ModelProtocol kResidence = {Kind::SingleP, Framing::Page13, Line::Frames,
    First::None, Odu::SingleP, Idu::Older, TakesCommands};

// 14-byte requests
constexpr ModelProtocol kVanta4 = {Kind::Vanta4, Framing::Page14, Line::Packets,
    First::Page100OduLink, Odu::Vanta4, Idu::Older, TakesCommands | AsksData};
constexpr ModelProtocol kKadri4 = {Kind::Kadri4, Framing::Page14, Line::Packets,
    First::Page100OduLink, Odu::Vanta4, Idu::Older, TakesCommands | AsksData};
constexpr ModelProtocol kNerit4 = {Kind::Nerit4, Framing::Page14, Line::Frames,
    First::Page100OduLink, Odu::Nerit4, Idu::Older, TakesCommands | AsksData};
constexpr ModelProtocol kNerit4Kadri = {Kind::Nerit4Kadri, Framing::Page14, Line::Frames,
    First::Page100OduLink, Odu::Nerit4, Idu::Older, TakesCommands | AsksData | BlackBox};
constexpr ModelProtocol kSKadri = {Kind::SKadri, Framing::Page14, Line::Frames,
    First::Page100OduLink, Odu::Vanta4, Idu::Older, TakesCommands | AsksData | kFiles};
constexpr ModelProtocol kGHP2 = {Kind::GHP2, Framing::Page14, Line::Frames,
    First::Page100OduLink, Odu::GHP2, Idu::Older, TakesCommands | AsksData | kFiles};
constexpr ModelProtocol kPixo4 = {Kind::Pixo4, Framing::Page14, Line::Frames,
    First::Page100OduLink, Odu::Vanta4, Idu::Older, TakesCommands | kFiles};
constexpr ModelProtocol kJorin2 = {Kind::Jorin2, Framing::Page14, Line::Frames,
    First::Page100, Odu::Vanta4, Idu::Older, TakesCommands | BlackBox};
constexpr ModelProtocol kMchillerWater = {Kind::MchillerWater, Framing::Page14, Line::Frames,
    First::Page100, Odu::Nerit4, Idu::None, TakesCommands | AsksData | kFiles};
constexpr ModelProtocol kMchillerVanta = {Kind::MchillerVanta, Framing::Page14, Line::Frames,
    First::Page100, Odu::Vanta4, Idu::None, TakesCommands | AsksData | kFiles};

// CRC-16 frames
constexpr ModelProtocol kVanta5 = {Kind::Vanta5, Framing::Crc16, Line::Packets,
    First::Page11, Odu::Vanta5, Idu::Newer, TakesCommands | kFiles};
constexpr ModelProtocol kKadri5 = {Kind::Kadri5, Framing::Crc16, Line::Packets,
    First::Page11, Odu::Vanta5, Idu::Newer, TakesCommands | kFiles};
constexpr ModelProtocol kVanta5AR = {Kind::Vanta5AR, Framing::Crc16, Line::Packets,
    First::Page11, Odu::Vanta5, Idu::Newer, TakesCommands | kFiles};
constexpr ModelProtocol kKadri5AR = {Kind::Kadri5AR, Framing::Crc16, Line::Packets,
    First::Page11, Odu::Vanta5, Idu::Newer, TakesCommands | kFiles};
constexpr ModelProtocol kVantaJorin = {Kind::VantaJorin, Framing::Crc16, Line::Frames,
    First::Page11, Odu::Jorin, Idu::Newer, TakesCommands | kFiles};
constexpr ModelProtocol kNerit4A = {Kind::Nerit4A, Framing::Crc16, Line::Frames,
    First::Page100, Odu::Nerit5, Idu::Newer, TakesCommands | kFiles};
constexpr ModelProtocol kVIZ2 = {Kind::VIZ2, Framing::Crc16, Line::Frames,
    First::Page11, Odu::Vanta5, Idu::Newer, TakesCommands | kFiles | CircuitHeaders};
constexpr ModelProtocol kQTCShell2 = {Kind::QTCShell2, Framing::Crc16, Line::Frames,
    First::Page100, Odu::QTC, Idu::None, TakesCommands | kFiles | TwoUnitHeaders};
constexpr ModelProtocol kQTCPixo = {Kind::QTCPixo, Framing::Crc16, Line::Frames,
    First::Page100, Odu::QTC, Idu::None, TakesCommands | kFiles | TwoUnitHeaders};
constexpr ModelProtocol kSystemBoiler = {Kind::SystemBoiler, Framing::Crc16, Line::None,
    First::Page11, Odu::Vanta5, Idu::Refused, TakesCommands | BlackBox};
constexpr ModelProtocol kGHP3 = {Kind::GHP3, Framing::Crc16Low, Line::Frames,
    First::Page11, Odu::GHP3, Idu::Ghp3, TakesCommands | kFiles | InfoBeforeReport};

// Modbus
constexpr ModelProtocol kTurboChiller = {Kind::TurboChiller, Framing::Modbus, Line::None,
    First::Registers, Odu::TurboChiller, Idu::None, TakesCommands};
constexpr ModelProtocol kABSChiller = {Kind::ABSChiller, Framing::Modbus, Line::None,
    First::Registers, Odu::ABSChiller, Idu::None, TakesCommands};
constexpr ModelProtocol kScrewChiller = {Kind::ScrewChiller, Framing::Modbus, Line::None,
    First::Registers, Odu::ABSChiller, Idu::None, TakesCommands};

// clang-format on

// Features that go together
constexpr Feature kIdus = IduControl | ValveControl;
constexpr Feature kFileItems = ReportItem | BlackBoxItem;
constexpr Feature kUnitInfo = FddInfo | ProductInfo | OduInfo | IduInfo;
constexpr Feature kEngine3 = kIdus | kFileItems | Engine | FddInfo | ProductInfo | OduInfo | AmountEntry | GuideGhp3;
constexpr Feature kAeris5Plain =
    kIdus | kFileItems | AnyAeris5 | AmountEntry | ModelList | FddInfo | ProductInfo | InfoBeforeReport;
constexpr Feature kAeris5 = kAeris5Plain | kUnitInfo | WaterAndRoom;
constexpr Feature kSmall = CompactTrends | SingleCapacity;

constexpr const char* kNoFolder = "";

// clang-format off

constexpr ModelType kTypes[] = {
    // family, model, most outdoor, indoor and heat-recovery units
    {AerisII_MM,       "Aeris H/P",      "Aeris II m+m",         {3, 50, 0},  kVanta2,        kIdus | kFileItems},
    {AerisII_MS,       "Aeris H/P",      "Aeris II m+s",         {3, 50, 0},  kVanta2,        kIdus | kFileItems},
    {2},
    {HighTemp,         "Mareno V",       "High Temp",            {1, 1, 0},   kPixo,          kIdus | BlackBoxItem},
    {Pixo,             "Aeris S",        "Pixo",                 {1, 50, 0},  kPixo,          kIdus | BlackBoxItem | WaterAndRoom},
    {NeritS,           "Aeris Nerit",    "Nerit S (Pixo)",       {1, 64, 0},  kNeritPixo,     kIdus | BlackBoxItem},
    {NeritII,          "Aeris Nerit",    "Nerit II",             {3, 50, 0},  kNerit2,        kIdus | BlackBoxItem},
    {NeritII_HR,       "Aeris Nerit",    "Nerit II HR",          {3, 50, 16}, kNerit2Kadri,   kIdus | BlackBoxItem},
    { 8},
    { 9},
    {Monobloc,         "Mareno V",       "Split& Monobloc",      {1, 1, 0},   kSingle,        kSmall | FaultDiagnosis},
    {CondensingUnit,   "Refrigeration",  "Condensing Unit",      {1, 12, 0},  kSingle,        kSmall},
    {SinglePressure,   "Single&Multi",   "Pressure",             {1, 12, 0},  kSinglePress,
     kSmall | CompactAxes | IduControl | ReportItem | FaultDiagnosis | AutoCheck},
    {SingleTemp,       "Single&Multi",   "Temp",                 {1, 12, 0},  kSingleTemp,    kSmall | CompactAxes},
    {Package,          "Single Package", "Single Package",       {2, 1, 0},   kUnitary,       kIdus | BlackBoxItem},
    {PackageS,         "Single Package", "Single Package S",     {1, 1, 0},   kSingle,        kSmall | CompactAxes | IduControl},
    {QTC,              "Chiller",        "QTC",                  {1, 1, 0},   kMchiller,      BlackBoxItem},
    {Jorin,            "Refrigeration",  "Jorin",                {2, 64, 0},  kJorin,         kIdus | ShowcaseCapacity},
    {Orbel,            "Aeris Orbel",    "N. A. Orbel",          {1, 50, 0},  kOrbel4,        kIdus | kFileItems},
    {OrbelIII,         "Aeris Orbel",    "Orbel III",            {1, 50, 0},  kOrbel3,        kIdus},
    {OrbelIII_3P,      "Aeris Orbel",    "Orbel III 3P",         {1, 50, 0},  kOrbel3,        kIdus},
    {AerisIII_HR,      "Aeris H/R",      "Aeris III HR",         {4, 64, 16}, kKadri3,        kIdus | kFileItems},
    {AerisIII,         "Aeris H/P",      "Aeris III",            {4, 64, 0},  kVanta3,        kIdus | kFileItems},
    {AerisIV,          "Aeris H/P",      "Aeris IV",             {4, 64, 0},  kVanta4,        kIdus | kFileItems},
    {NeritIV,          "Aeris Nerit",    "Nerit IV",             {4, 64, 0},  kNerit4,        kIdus | BlackBoxItem | kUnitInfo},
    {AerisIV_HR,       "Aeris H/R",      "Aeris IV HR",          {4, 64, 16}, kKadri4,        kIdus | kFileItems},
    {GHP_II,           "GHP",            "GHP Vanta& II",        {3, 64, 0},  kGHP2,          kIdus | BlackBoxItem},
    {QTCWater,         "Chiller",        "QTC Water",            {4, 1, 0},   kMchillerWater, BlackBoxItem},
    {QTCVanta,         "Chiller",        "QTC Vanta",            {4, 1, 0},   kMchillerVanta, BlackBoxItem},
    {QTCShell,         "Chiller",        "QTC Shell&Tube",       {1, 1, 0},   kMchillerVanta, BlackBoxItem},
    {AerisIV_Plus,     "Aeris H/P",      "Aeris IV Plus",        {4, 64, 0},  kVanta4,        kIdus | kFileItems},
    {GHP_III,          "GHP",            "GHP Vanta III",        {3, 64, 0},  kGHP3,          kEngine3},
    {AerisS,           "Aeris S",        "Aeris S",              {1, 64, 0},  kPixo4,
     kIdus | kFileItems | kUnitInfo | ModelList | GuideS | WaterAndRoom},
    {AerisS_HS,        "Aeris S",        "Aeris S HS",           {1, 64, 0},  kPixo4,
     kIdus | BlackBoxItem | WaterAndRoom, "Aeris S"},
    {AerisM,           "Aeris M",        "Aeris M",              {1, 64, 0},  kPixo4,         kIdus | BlackBoxItem, kNoFolder},
    {AerisS_HR,        "Aeris S",        "Aeris S HR",           {1, 64, 16}, kSKadri,
     kIdus | kFileItems | HruControl | WaterAndRoom},
    {NeritIV_HR,       "Aeris Nerit",    "Nerit IV HR",          {4, 64, 16}, kNerit4Kadri,   kIdus | BlackBoxItem | kUnitInfo},
    {Residence,        "Aeris S",        "Residence",            {1, 12, 0},  kResidence,
     kIdus | CompactTrends | CompactAxes | WaterAndRoom},
    {Turbo2C,          "Chiller",        "Turbo Chiller 2C",     {1, 1, 0},   kTurboChiller},
    {Turbo1C,          "Chiller",        "Turbo Chiller 1C",     {1, 1, 0},   kTurboChiller},
    {AbsorptionS1,     "Chiller",        "Absorption S1",        {1, 1, 0},   kABSChiller},
    {AbsorptionS2,     "Chiller",        "Absorption S2",        {1, 1, 0},   kABSChiller},
    {Absorption2Steam, "Chiller",        "Absorption 2-Steam",   {1, 1, 0},   kABSChiller}, // double-stage steam
    {AbsorptionM,      "Chiller",        "Absorption M",         {1, 1, 0},   kABSChiller},
    {Absorption1Steam, "Chiller",        "Absorption 1-Steam",   {1, 1, 0},   kABSChiller},
    {AbsorptionHP,     "Chiller",        "Absorption HP",        {1, 1, 0},   kABSChiller}, // heat pump
    {ScrewAir,         "Chiller",        "Screw Air",            {1, 1, 0},   kScrewChiller},
    {Screw,            "Chiller",        "Screw Chiller",        {1, 1, 0},   kScrewChiller},
    {SlimJorin,        "Refrigeration",  "Slim Jorin",           {2, 64, 0},  kJorin2,        kIdus | BlackBoxItem},
    {PackageII,        "Single Package", "Single Package II",    {1, 1, 0},   kVIZ2,          kIdus | BlackBoxItem},
    {PackageII_B,      "Single Package", "Single Package II B",  {1, 1, 0},   kVIZ2,          kIdus | BlackBoxItem | TwoCircuits},
    {NeritIV_A,        "Aeris Nerit",    "Nerit IV A",           {4, 64, 0},  kNerit4A,       kIdus | BlackBoxItem | WaterAndRoom},
    {Aeris5_HR,        "Aeris H/R",      "Aeris 5 HR",           {4, 64, 16}, kKadri5,        kAeris5 | HruControl},
    {Aeris5,           "Aeris H/P",      "Aeris 5",              {4, 64, 0},  kVanta5,        kAeris5},
    {Aeris5_A,         "Aeris H/P",      "Aeris 5 A",            {4, 64, 0},  kVanta5,        kAeris5Plain},
    {QTCShellII,       "Chiller",        "QTC Shell&Tube II",    {2, 1, 0},   kQTCShell2,     BlackBoxItem},
    {Aeris5_H,         "Aeris H/P",      "Aeris 5 H",            {4, 64, 0},  kVanta5,        kAeris5Plain | SingleActuatorValues},
    {Kesto5,           "Aeris Kesto",    "Aeris 5",              {4, 64, 0},  kVanta5AR,      kAeris5},
    {Kesto5_HR,        "Aeris Kesto",    "Aeris 5 HR",           {4, 64, 16}, kKadri5AR,      kAeris5 | HruControl},
    {VantaJorin,       "Refrigeration",  "Vanta Jorin",          {2, 64, 0},  kVantaJorin,
     kIdus | BlackBoxItem | CheckPoints, kNoFolder},
    {VantaJorin_R,     "Refrigeration",  "Vanta Jorin R",        {2, 64, 0},  kVantaJorin,
     kIdus | BlackBoxItem | CheckPoints, kNoFolder},
    {QTCVantaII,       "Chiller",        "QTC Vanta II",         {2, 1, 0},   kQTCShell2,     BlackBoxItem},
    {SystemBoiler,     "Mareno V",       "SystemBoiler 2nd",     {4, 64, 0},  kSystemBoiler,  kIdus | BlackBoxItem},
    {GHP_III_Beta,     "GHP",            "GHP Vanta III Beta",   {3, 64, 0},  kGHP3,          kEngine3, "GHP Vanta III"},
    {GHP_III_HW,       "GHP",            "GHP Vanta III HW",     {3, 64, 0},  kGHP3,
     kIdus | BlackBoxItem | Engine, "GHP Vanta III"},
    {VantaCDU,         "Refrigeration",  "Vanta CDU",            {2, 64, 0},  kJorin2,        kIdus | BlackBoxItem},
    {CDU2,             "Refrigeration",  "CDU2",                 {1, 12, 0},  kSingle,        kSmall, "CDU R"},
    {CDU_R,            "Refrigeration",  "CDU R",                {1, 12, 0},  kSingle,        kSmall},
    {Davedu,           "Single Package", "Davedu Vidivov OD O1", {1, 1, 0},   kVIZ2,
     kIdus | BlackBoxItem, "Vizudi Dovuduv EZ E2"},
    {Vizudi,           "Single Package", "Vizudi Dovuduv EZ E2", {1, 1, 0},   kVIZ2,          kIdus | BlackBoxItem | TwoCircuits},
    {QTCPixo,          "Chiller",        "QTC Pixo",             {1, 1, 0},   kQTCPixo,       BlackBoxItem, kNoFolder},
    {Aeris5_UXC,       "Aeris H/P",      "Aeris 5 UXC",          {4, 64, 0},  kVanta5,        kAeris5, "Aeris 5"},
};

// Names that settings and recordings may hold beside those above.
constexpr struct {
    const char* family;
    const char* model;
    int type;
} kOtherNames[] = {
    {"Aeris H/P",   "Aeris V",         Aeris5},
    {"Aeris H/P",   "Aeris V A",       Aeris5_A},
    {"Aeris H/R",   "Aeris V HR",      Aeris5_HR},
    {"Aeris Pixo",  "Pixo",            Pixo},
    {"Aeris Jorin", "Jorin",           Jorin},
    {"Aeris Jorin", "Condensing Unit", CondensingUnit},
    {"GHP",         "GHP Vanta",       GHP_II},
    {"GHP",         "GHP III",         GHP_III},
    {"Chiller",     "Turbo Chiller",   Turbo1C},      // the unit tells whether it has one or two compressors
    {"Chiller",     "VUZ Ivorara",     AbsorptionS1}, // any absorption chiller: the unit tells which
};

// The lists of the model dialog, in Korean and in all other languages.
enum class Where { Everywhere, Korean, Abroad };
using enum Where;

struct OfferedModel {
    const char* name = nullptr;
    Where where = Everywhere;
};

constexpr struct OfferedFamily {
    const char* name;
    Where where;
    bool iduLine; // else the outdoor-unit link alone
    OfferedModel models[10];
} kFamilies[] = {
    {"Aeris H/P", Everywhere, true,
     {{"Aeris 5"}, {"Aeris IV"}, {"Aeris IV Plus", Korean}, {"Aeris III"}, {"Aeris II m+m"}, {"Aeris II m+s"}}},
    {"Aeris H/R", Everywhere, true, {{"Aeris 5 HR"}, {"Aeris IV HR"}, {"Aeris III HR"}}},
    {"Aeris Kesto", Everywhere, true, {{"Aeris 5"}, {"Aeris 5 HR"}}},
    {"Aeris Nerit", Everywhere, true,
     {{"Nerit IV A"}, {"Nerit IV"}, {"Nerit IV HR"}, {"Nerit S (Pixo)", Abroad}, {"Nerit II"}, {"Nerit II HR"}}},
    {"Aeris S", Everywhere, true,
     {{"Residence"}, {"Aeris S"}, {"Aeris S HS", Korean}, {"Aeris S HR", Abroad}, {"Pixo"}}},
    {"Aeris M", Korean, true, {{"Aeris M"}}},
    {"Aeris Orbel", Korean, true, {{"N. A. Orbel"}, {"Orbel III"}, {"Orbel III 3P"}}},
    {"GHP", Everywhere, true, {{"GHP Vanta III"}, {"GHP Vanta& II"}}},
    {"Chiller", Everywhere, false,
     {{"Turbo Chiller", Korean}, {"VUZ Ivorara", Korean}, {"Screw Chiller", Korean}, {"QTC Water"}, {"QTC Vanta"},
      {"QTC Shell&Tube"}, {"QTC"}, {"QTC Vanta II"}, {"QTC Pixo"}}},
    {"Mareno V", Everywhere, false, {{"Split& Monobloc"}, {"High Temp"}, {"SystemBoiler 2nd"}}},
    {"Single Package", Korean, false, {{"Single Package II"}, {"Single Package"}}},
    {"Single&Multi", Everywhere, false, {{"Pressure"}, {"Temp"}}},
    {"Refrigeration", Abroad, false,
     {{"Vanta Jorin"}, {"Slim Jorin"}, {"Jorin"}, {"Condensing Unit"}, {"Vanta CDU"}}},
};

// Product codes of the identity frames.
constexpr struct {
    int page;
    int code;
    int type;
    int places = 4; // how many outdoor units the frame has room for
} kProducts[] = {
    {100,   1, AerisIV},
    {100,   6, GHP_II},
    {100,  20, NeritIV},
    {100,  21, NeritIV_A},
    {100,  25, NeritIV_HR},
    {100,  30, AerisIV_HR},
    {100,  40, GHP_II},
    {100,  50, AerisS},
    {100,  55, AerisS_HR},
    {100,  59, AerisS_HS},
    {100,  60, QTCWater},
    {100,  70, QTCVanta},
    {100,  75, QTCShell},
    {100,  80, SlimJorin},
    {100,  85, SlimJorin},
    {100,  86, VantaCDU},
    {100,  90, PackageII, 2},
    {100, 110, AerisM},
    {100, 129, AerisIV_Plus},
    { 11,  75, QTCShellII, 2},
    { 11, 100, VantaJorin},
    { 11, 105, VantaJorin},
    { 11, 130, Aeris5},
    { 11, 135, Kesto5},
    { 11, 140, SystemBoiler},
    { 11, 150, Aeris5_HR},
    { 11, 155, Kesto5_HR},
};

// They tell the product of another type, so every start begins with that one. Their decoder must find them by a later
// page: a variant that no page names would stay the plain model.
constexpr struct Variant {
    int type, tells;
} kVariants[] = {{Aeris5_A, Aeris5}, {Aeris5_H, Aeris5}, {Aeris5_UXC, Aeris5}, {VantaJorin_R, VantaJorin}};

// clang-format on

constexpr bool RowsStandAtTheirNumber()
{
    for (int i = 0; i < int(std::size(kTypes)); ++i) {
        if (kTypes[i].type != i)
            return false;
    }
    return true;
}
static_assert(std::size(kTypes) == kModelTypes && RowsStandAtTheirNumber());

constexpr ModelType kNoModel;

constexpr bool IsOffered(Where where, bool korean)
{
    return where == Everywhere || where == (korean ? Korean : Abroad);
}
} // namespace

bool ModelType::ShowsOutdoorValues() const
{
    using enum ProtocolKind;
    constexpr ProtocolKind kEarlier[] = {Vanta2, Pixo,   Orbel3, Orbel4, Unitary, Vanta3,  Kadri3,
                                         Vanta4, Kadri4, SKadri, Pixo4,  VIZ2,    SingleP, SingleT};
    return std::ranges::find(kEarlier, protocol.kind) == std::end(kEarlier);
}

const ModelType& GetModelType(int type)
{
    return type >= 0 && type < int(std::size(kTypes)) ? kTypes[type] : kNoModel;
}

int FindModelType(std::string_view family, std::string_view model)
{
    family = Trim(family);
    model = Trim(model);
    const auto isMeant = [&](const auto& row) {
        return EqualNoCase(row.model, model) && EqualNoCase(row.family, family);
    };
    for (const ModelType& row : kTypes) {
        if (row.Exists() && isMeant(row))
            return row.type;
    }
    for (const auto& row : kOtherNames) {
        if (isMeant(row))
            return row.type;
    }
    return MTYPE_NONE;
}

std::vector<std::string_view> OfferedFamilies(bool korean, int currentType)
{
    const std::string_view current = GetModelType(currentType).family;
    std::vector<std::string_view> names;
    for (const OfferedFamily& family : kFamilies) {
        if (IsOffered(family.where, korean) || family.name == current)
            names.push_back(family.name);
    }
    return names;
}

std::vector<std::string_view> OfferedModels(std::string_view family, bool korean, int currentType)
{
    const ModelType& current = GetModelType(currentType);
    std::vector<std::string_view> names;
    bool hasCurrent = !current.Exists() || !EqualNoCase(family, current.family);
    for (const OfferedFamily& row : kFamilies) {
        if (!EqualNoCase(family, row.name))
            continue;
        for (const OfferedModel& model : row.models) {
            if (!model.name || !IsOffered(model.where, korean))
                continue;
            names.push_back(model.name);
            hasCurrent = hasCurrent || FindModelType(family, model.name) == currentType;
        }
    }
    if (!hasCurrent)
        names.push_back(current.model);
    return names;
}

bool OffersIduLine(std::string_view family)
{
    return std::any_of(std::begin(kFamilies), std::end(kFamilies),
                       [&](const OfferedFamily& row) { return row.iduLine && EqualNoCase(family, row.name); });
}

// Page 100: product in byte 3, a block of 6 bytes for each outdoor unit from byte 4, then the counts of indoor and
// heat-recovery units. Page 11: product in byte 4, blocks of 12 bytes from byte 5. A unit that is there begins with a
// byte other than 0.
int ReadProduct(std::span<const std::uint8_t> bytes)
{
    const FrameBytes frame = bytes;
    const int page = frame[2];
    if (frame[0] != 2 || IdentityFrameLength(page) == 0 || frame.size() < IdentityFrameLength(page))
        return -1;
    return page * 256 + frame[page == 100 ? 3 : 4];
}

std::optional<UnitIdentity> ReadIdentityFrame(std::span<const std::uint8_t> bytes, int idu)
{
    const FrameBytes frame = bytes;
    const int told = ReadProduct(bytes);
    const int first = frame[2] == 100 ? 4 : 5;
    const int step = frame[2] == 100 ? 6 : 12;
    for (const auto& product : kProducts) {
        if (told != product.page * 256 + product.code)
            continue;
        const int idus = frame[first + 4 * step];
        UnitCounts counts = {0, idus ? std::max(idus, idu) : 0, frame[first + 4 * step + 1]};
        for (int unit = 0; unit < product.places; ++unit)
            if (frame[first + unit * step] != 0)
                counts.odu = unit + 1; // one in front of it has no power
        const UnitCounts& most = GetModelType(product.type).most;
        return UnitIdentity{
            product.type,
            {std::min(counts.odu, most.odu), std::min(counts.idu, most.idu), std::min(counts.hru, most.hru)}};
    }
    return std::nullopt;
}

bool CanBeType(std::span<const std::uint8_t> identityFrame, int type)
{
    const auto* const variant = std::ranges::find(kVariants, type, &Variant::type);
    const int told = variant == std::end(kVariants) ? type : variant->tells;
    if (const auto identity = ReadIdentityFrame(identityFrame))
        return identity->type == told;
    // Where the frame names a product that is not known here, it is none that is.
    const int page = ReadProduct(identityFrame) / 256;
    return std::ranges::none_of(kProducts, [&](const auto& p) { return p.page == page && p.type == told; });
}
