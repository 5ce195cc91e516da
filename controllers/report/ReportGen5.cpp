// The test-run report of the current generation, in its full and its compact form. Byte 3 is the number of the page,
// words have their high byte first.
//
//   page 1      full form alone. 4 to 11: a bit for each indoor unit that is to be checked; 12 to 23: four versions;
//               24: a word; 26: the initial charge, 0.1 kg
//   page 2 - 5  M, S1, S2, S3: see kUnitValues and kUnitElectrics
//   page 6      the results: see kResults and the tables after it. 16: mode; 20: fault of the test run, 29 its reason;
//               26: error of a unit, bits 4 to 2 of 27 that unit
//   page 7      nothing

#include "controllers/report/Reports.h"

#include "common/SensorTable.h"
#include "common/Version.h"
#include "controllers/report/ItrHtml.h"
#include "platform/core/Clock.h"
#include "proto/TransferState.h"

#include <algorithm>

using namespace reading;

namespace
{
constexpr int kHeadPage = 1, kMasterPage = 2, kLastUnitPage = 5, kResultPage = 6;

// Places on the page of the results
constexpr int kAirAt = 14, kModeAt = 16, kFaultAt = 20, kVerdictsAt = 21, kErrorAt = 26, kErrorUnitAt = 27,
              kReasonAt = 29;
constexpr int kHeating = 2;
constexpr int kFaultIndoorUnits = 3, kFaultWithReason = 5, kReasonIndoorUnits = 6;

// Fields that are looked at or written again
constexpr int kFault = 39, kCharge = 46, kOutdoorValves = 47, kIndoorValves = 48, kChargeVerdict = 49;
constexpr int kInSystem = 187, kFirstModel = 196, kFirstSerial = 200;

// ---- Measured values

// Code 0 is a sensor that is not there, here and below. The factor is rounded first: a half may go down.
template <auto At>
std::string Pressure(const Reading& r)
{
    const int kPa = (r.refrigerant.*At)(r.Byte());
    const UnitScale scale = *FilePressureUnit().inFiles;
    return !r.Byte() ? "-" : scale == UnitScale() ? std::to_string(kPa) : Format("%.1f", kPa * scale.Show(1));
}

constexpr Conversion HighPressure = Pressure<&CRefrigTable::HighPressure8>;
constexpr Conversion LowPressure = Pressure<&CRefrigTable::LowPressure8>;

std::string Discharge(const Reading& r)
{
    return r.Byte() ? Format("%.1f", UsersDegrees(g_DischargeSensorTable[r.Byte()])) : "-";
}

std::string FormatTableValue(int code)
{
    return code == 0 ? "-" : Format("%.1f", UsersDegrees(g_AirSensorTable[code] * 0.1));
}

std::string Air(const Reading& r)
{
    return FormatTableValue(r.Byte());
}

std::string ThreeAirs(const Reading& r)
{
    return FormatTableValue(r.bytes[24]) + " / " + Air(r) + " / " + FormatTableValue(r.bytes[25]);
}

std::string Difference(const Reading& r)
{
    return Format("%.1f", r.bytes.s16be(r.place) * 0.1 * (InFahrenheit() ? 1.8 : 1));
}

std::string WordTenths(const Reading& r)
{
    return Format("%.1f", r.bytes.u16be(r.place) / 10.0);
}

// Pounds go with degrees F.
std::string MassOf(int tenths)
{
    return InFahrenheit() ? Format("%.2f lbs", float(tenths / 10.0 * 2.20462f)) : Format("%.2f kg", tenths / 10.0);
}

std::string Mass(const Reading& r)
{
    return MassOf(r.bytes.u16be(r.place));
}

std::string SignedMass(const Reading& r)
{
    return MassOf(r.bytes.s16be(r.place));
}

template <Conversion Text>
std::string OfUnit(const Reading& r)
{
    return Measured(r.bytes, 4, 28).size() ? Text(r) : "-";
}

std::string NotAvailable(const Reading&)
{
    return ReportText("TXT_NA");
}

// ---- The head

std::string Now(const Reading&)
{
    return ReportDate(NowLocal());
}

template <std::string SETUP_INFO::*Text>
std::string Setting(const Reading&)
{
    return EscapeHtml(g_Setup.*Text);
}

std::string FamilyAndModel(const Reading&)
{
    return EscapeHtml(g_Setup.Model1 + " / " + g_Setup.Model2);
}

std::string ProgramVersion(const Reading&)
{
    return kVersion;
}

std::string JoinVersions(std::array<std::string, 4> versions)
{
    std::ranges::replace(versions, "0.0.0", "-"); // that unit is not there
    return EscapeHtml(versions[0] + " / " + versions[1] + " / " + versions[2] + " / " + versions[3]);
}

std::string FourVersions(const Reading& r)
{
    const auto version = [&r](int at) {
        return Format("%d.%d.%d", r.bytes[r.place + at], r.bytes[r.place + at + 1], r.bytes[r.place + at + 2]);
    };
    return JoinVersions({version(0), version(3), version(6), version(9)});
}

std::string UnitVersions(const Reading&)
{
    return g_OduVersion[0].empty() ? "" : JoinVersions(g_OduVersion); // they come together
}

void Nameplates(FrameBytes)
{
    std::ranges::transform(g_OduModelText, g_ItrText.begin() + kFirstModel, EscapeHtml);
    std::ranges::transform(g_OduSerialText, g_ItrText.begin() + kFirstSerial, EscapeHtml);
}

constexpr std::string_view kEmptyList = " <br>";

// The list waits in the field of the indoor valves for the page of the results.
std::string IndoorUnitList(const Reading& r)
{
    std::string list;
    for (int unit = 0; unit < 64; ++unit)
        if (r.bytes.bit(r.place + unit / 8, unit % 8))
            AddName(list, Format("IDU%d", unit + 1));
    return std::string(kEmptyList) + list;
}

// ---- The results

std::string Mode(const Reading& r)
{
    constexpr const char* kModes[] = {"OFF", "COOLING", "HEATING"};
    return r.Byte() <= kHeating ? kModes[r.Byte()] : ReportText("TXT_REPORT_ERROR_MESSAGE2");
}

// Normal, too little, too much. Every other code: it cannot be judged.
bool ChargeIsJudged(int code)
{
    return code == 0 || code == 2 || code == 3;
}

std::string ChargeVerdict(const Reading& r)
{
    return ReportText(r.Byte() == 0   ? "TXT_REPORT_MESSAGE4"
                      : r.Byte() == 2 ? "TXT_REPORT_MESSAGE2"
                      : r.Byte() == 3 ? "TXT_REPORT_MESSAGE1"
                                      : "TXT_REPORT_MESSAGE3");
}

std::string JudgedCharge(const Reading& r)
{
    return ChargeIsJudged(r.bytes[21]) ? SignedMass(r) : "-";
}

std::string ValveVerdict(const Reading& r)
{
    return ReportText(r.Byte() == 0   ? "TXT_REPORT_EEV_MESSAGE2"
                      : r.Byte() == 1 ? "TXT_REPORT_EEV_MESSAGE3"
                                      : "TXT_REPORT_EEV_MESSAGE1");
}

// The valves of the outdoor units regulate only while they heat.
std::string ValveVerdictInHeating(const Reading& r)
{
    return r.bytes[kModeAt] == kHeating ? ValveVerdict(r) : ReportText("TXT_FDD_DEFAULT");
}

std::string ValveVerdictAndList(const Reading& r)
{
    return ValveVerdict(r) + g_ItrText[kIndoorValves];
}

std::string UnitsToCheck(const Reading& r)
{
    const bool blamed =
        r.Byte() == kFaultIndoorUnits || (r.Byte() == kFaultWithReason && r.bytes[kReasonAt] == kReasonIndoorUnits);
    return blamed ? ReportText("TXT_REPORT_NEWITR_IDU_CHECK") + "\n" + g_ItrText[kIndoorValves] : "-";
}

std::string UnitsToCheckIfAny(const Reading& r)
{
    return g_ItrText[kIndoorValves].size() > kEmptyList.size() ? UnitsToCheck(r) : "-";
}

std::string CompactFault(const Reading& r)
{
    constexpr int kMessageOf[] = {1, 2, 2, 2, 3, 4, 2, 4, 4};
    return r.Byte() < int(std::size(kMessageOf))
               ? ReportText(Format("TXT_REPORT_ERROR_MESSAGE%d", kMessageOf[r.Byte()]))
               : "-";
}

// "CH21(S2) / E05", and below it the reason where the fault has one.
std::string FaultText(FrameBytes b, const char* seventhReason)
{
    const int fault = b[kFaultAt], error = b[kErrorAt], reason = b[kReasonAt];
    if (!fault && !error)
        return ReportText("TXT_REPORT_ERROR_MESSAGE1");

    constexpr const char* kUnits[] = {"(M)", "(S1)", "(S2)", "(S3)", "", "", "", ""};
    std::string text = (error ? Format("CH%d", error) : "-") + kUnits[b.bits(kErrorUnitAt, 2, 3)] + " / " +
                       (fault ? Format("E%02d", fault) : "-");
    if (fault == kFaultWithReason && !error) {
        text += "<br>";
        if (reason >= 1 && reason <= 7)
            text += ReportText(reason == 7 ? seventhReason : Format("TXT_REPORT_NEWITR_E05_REASON_%02d", reason));
    }
    return text;
}

std::string Fault(const Reading& r)
{
    return FaultText(r.bytes, "TXT_REPORT_NEWITR_E05_REASON_07_VANTA5");
}

std::string EngineFault(const Reading& r)
{
    return FaultText(r.bytes, "TXT_REPORT_NEWITR_E05_REASON_07");
}

void NoVerdicts()
{
    for (int field : {kCharge, kOutdoorValves, kIndoorValves, kChargeVerdict})
        g_ItrText[field] = "-";
}

// A test run that was broken off has judged nothing.
void NoVerdictsAfterFault(FrameBytes b)
{
    if (b[kFaultAt] || b[kErrorAt])
        NoVerdicts();
}

// The compact report shows what was judged before the fault. But three zeros would read "normal".
void NoZerosAfterFault(FrameBytes b)
{
    if (b[kFaultAt] && !b.Any(kVerdictsAt, 3))
        NoVerdicts();
}

// Before the first test run the page tells at most which units there are, and a verdict of 0 would read "normal".
void NoResultsYet(FrameBytes b)
{
    if (!Measured(b, kAirAt, kErrorAt).size())
        for (int field : {kFault, kCharge, kOutdoorValves, kIndoorValves, kChargeVerdict, kInSystem})
            g_ItrText[field] = "-";
}

// The criteria name their unit of measure. Keys with A: kPa and degrees C, with B: psi and degrees F.
template <int Number>
std::string PressureCriterion(const Reading&)
{
    return ReportText(Format("TXT_REPORT_ITR_G4JUDGEMENT_%c%d", InPsi() ? 'B' : 'A', Number));
}

template <int Generation, int Number>
std::string DegreesCriterion(const Reading&)
{
    return ReportText(Format("TXT_REPORT_ITR_G%dJUDGEMENT_%c%d", Generation, InFahrenheit() ? 'B' : 'A', Number));
}

constexpr int kNoByte = 0;

// clang-format off

// ---- Page 1

constexpr ReportLabel kHeadLabels[] = {
    { 0, "TXT_REPORT_NEWITR_HEADER0"},
    { 1, "TXT_REPORT_NEWITR_HEADER1"},
    { 3, "TXT_INFO_PRODUCT_INFO"},
    { 5, "TXT_MODELSELECT_SITEINFO"},
    { 6, "TXT_REPORT_NEWITR_HEADER6"},
    { 7, "TXT_REPORT_NEWITR_HEADER7"},
    { 8, "TXT_REPORT_NEWITR_HEADER8"},
    { 9, "TXT_MODELSELECT_MODELCOMBI"},
    {10, "TXT_INFO_DISTRIBUTOR"},
    {12, "TXT_REPORT_NEWITR_HEADER12"},
    {15, "TXT_INFO_INSTALLER"},
    {19, "TXT_INFO_MODEL_INFO"},
    {21, "TXT_IDU_STR"},
    {23, "TXT_INFO_SITENAME"},
    {25, "TXT_HRU_NUMBER"},
    {27, "TXT_REPORT_NEWITR_HEADER27"},
};
constexpr ReportValue kHead[] = {
    { 2, kNoByte, Now},
    { 4, kNoByte, Setting<&SETUP_INFO::Model2>},
    {11, kNoByte, Setting<&SETUP_INFO::Distributor>},
    {16, kNoByte, Setting<&SETUP_INFO::Installer>},
    {20, kNoByte, Setting<&SETUP_INFO::ModelName>},
    {24, kNoByte, Setting<&SETUP_INFO::SiteName>},
};

constexpr ReportLabel kFullHeadLabels[] = {
    {  5, "TXT_ITR_TITLE_SITE_MODEL_INFO"},
    {186, "TXT_REPORT_NEWITR_HEADER186"},
    {188, "TXT_REPORT_NEWITR_HEADER188"},
    {190, "TXT_REPORT_NEWITR_HEADER190"},
    {192, "TXT_REPORT_NEWITR_HEADER192"},
    {194, "TXT_REPORT_NEWITR_HEADER194"},
    {204, "TXT_REPORT_NEWITR_HEADER204"},
    {206, "TXT_FDD_INFO_INIT_INPUT_MASS"},
    {208, "TXT_REPORT_NEWITR_HEADER208"},
};
constexpr ReportValue kFullHead[] = {
    {kIndoorValves, 4, IndoorUnitList},
    {193, 12,      FourVersions},
    {189, 24,      WordBE},
    {207, 26,      Mass},
    {195, kNoByte, UnitVersions},
    {205, kNoByte, ProgramVersion},
};

constexpr ReportValue kBothModels[] = {{4, kNoByte, FamilyAndModel}};
constexpr ReportLabel kEngineTitle[] = {{0, "TXT_REPORT_GHP3ITR_HEADER0"}};

// ---- Pages 2 to 5

constexpr ReportLabel kUnitLabels[] = {
    { 51, "TXT_REPORT_NEWITR_HEADER51"},
    { 52, "TXT_REPORT_NEWITR_HEADER52"},
    { 53, "TXT_HEADER_MASTER"},
    { 54, "TXT_HEADER_SLAVE1"},
    { 55, "TXT_HEADER_SLAVE2"},
    { 56, "TXT_HEADER_SLAVE3"},
    { 57, "TXT_AUTOCHK_JUDGMENT"},
    { 58, "TXT_REPORT_NEWITR_HEADER58", 4},
    { 59, "TXT_REPORT_NEWITR_HEADER59", 4},
    { 60, "TXT_REPORT_NEWITR_HEADER60", 4},
    { 61, "TXT_REPORT_NEWITR_HEADER61", 4},
    { 74, "TXT_SIDU_CASECADE_HIGH_PRESSURE"},
    { 88, "TXT_SIDU_CASECADE_LOW_PRESSURE"},
    {102, "TXT_MAIN_EEV"},
    {115, "TXT_REPORT_NEWITR_HEADER115"},
    {121, "TXT_REPORT_NEWITR_HEADER121"},
    {127, "TXT_REPORT_NEWITR_HEADER127"},
    {133, "TXT_REPORT_NEWITR_HEADER133"},
    {139, "TXT_REPORT_NEWITR_HEADER139"},
};
constexpr ReportValue kUnitValues[] = {
    { 75,  4, OfUnit<HighPressure>, 3},
    { 76,  5, OfUnit<HighPressure>, 3},
    { 77,  6, OfUnit<HighPressure>, 3},
    { 89,  7, OfUnit<LowPressure>,  3},
    { 90,  8, OfUnit<LowPressure>,  3},
    { 91,  9, OfUnit<LowPressure>,  3},
    {103, 10, OfUnit<Times<8>>,     3},
    {104, 11, OfUnit<Times<8>>,     3},
    {105, 12, OfUnit<Times<8>>,     3},
    {116, 13, OfUnit<Difference>,   1},
    {122, 15, OfUnit<Difference>,   1},
    {128, 17, OfUnit<Difference>,   1},
    {134, 19, OfUnit<Discharge>,    1},
    {140, 20, OfUnit<Discharge>,    1},
};

constexpr ReportLabel kElectricLabels[] = {
    {144, "TXT_CHILLER_VOLTAGE"},
    {158, "TXT_CHILLER_CURRENT"},
    {172, "TXT_INV1_UP_CURRENT"},
    {178, "TXT_INV2_UP_CURRENT"},
};
constexpr ReportValue kUnitElectrics[] = {
    {145, 21, OfUnit<Times<5>>, 3},
    {146, 22, OfUnit<Times<5>>, 3},
    {147, 23, OfUnit<Times<5>>, 3},
    {159, 24, OfUnit<Fifths>,   3},
    {160, 25, OfUnit<Fifths>,   3},
    {161, 26, OfUnit<Fifths>,   3},
    {173, 27, OfUnit<Fifths>,   1},
    {179, 28, OfUnit<Fifths>,   1},
};

// An engine drives the compressors of a gas heat pump.
constexpr ReportLabel kNoElectrics[] = {
    {144, "TXT_NA"}, {145, "TXT_NA", 3}, {146, "TXT_NA", 3}, {147, "TXT_NA", 3},
    {158, "TXT_NA"}, {159, "TXT_NA", 3}, {160, "TXT_NA", 3}, {161, "TXT_NA", 3},
    {172, "TXT_NA"}, {173, "TXT_NA", 1},
    {178, "TXT_NA"}, {179, "TXT_NA", 1},
};

// The compact heat-recovery unit has one compressor.
constexpr ReportLabel kNoSecondCompressor[] = {{140, "TXT_NA", 1}, {179, "TXT_NA", 1}};

// ---- Page 6

constexpr ReportLabel kResultLabels[] = {
    { 28, "TXT_REPORT_NEWITR_HEADER28"},
    { 29, "TXT_AIR_TEMP"},
    { 30, "TXT_REPORT_NEWITR_HEADER30"},
    { 31, "TXT_REPORT_NEWITR_HEADER31"},
    { 34, "TXT_INFO_DRIVING_MODE"},
    { 36, "TXT_REPORT_NEWITR_HEADER36"},
    { 38, "TXT_INFO_ERROR"},
    { 40, "TXT_REPORT_NEWITR_HEADER40"},
    { 41, "TXT_REPORT_NEWITR_HEADER41"},
    { 42, "TXT_REPORT_NEWITR_HEADER42"},
    { 43, "TXT_REPORT_NEWITR_HEADER43"},
    { 44, "TXT_REPORT_NEWITR_HEADER44"},
    { 45, "TXT_REPORT_NEWITR_HEADER45"},
    { 50, "TXT_REPORT_NEWITR_HEADER50"},
    {157, "TXT_REPORT_ITR_G4JUDGEMENT_B127"},
    {171, "TXT_REPORT_ITR_G4JUDGEMENT_B128"},
    {177, "TXT_REPORT_ITR_G4JUDGEMENT_B125"},
    {183, "TXT_REPORT_NEWITR_HEADER183"},
};
constexpr ReportValue kResults[] = {
    { 13, 6,       Number},
    { 14, 7,       Number},
    { 17, 8,       Number},
    { 18, 9,       Number},
    { 22, 12,      Number},
    { 26, 13,      Number},
    { 35, kModeAt, Mode},
    { 87, kNoByte, PressureCriterion<123>},
    {101, kNoByte, PressureCriterion<124>},
    {120, kNoByte, DegreesCriterion<4, 129>},
    {126, kNoByte, DegreesCriterion<4, 130>},
    {132, kNoByte, DegreesCriterion<4, 131>},
    {138, kNoByte, DegreesCriterion<4, 126>},
    {184, kNoByte, DegreesCriterion<5, 12>},
    {185, kNoByte, DegreesCriterion<5, 15>},
};

constexpr ReportLabel kCompactResultLabels[] = {{32, "TXT_INNERTEMP"}};
constexpr ReportValue kCompactResults[] = {
    {kCharge,        4,        WordTenths},
    {33,             kAirAt,   Air},
    {37,             15,       Air},
    {kFault,         kFaultAt, CompactFault},
    {kChargeVerdict, 21,       ChargeVerdict},
    {kOutdoorValves, 22,       ValveVerdict},
    {kIndoorValves,  23,       ValveVerdict},
};

constexpr ReportValue kOlderCriteria[] = {
    {184, kNoByte, DegreesCriterion<4, 12>},
    {185, kNoByte, DegreesCriterion<4, 15>},
};

constexpr ReportLabel kFullResultLabels[] = {{32, "TXT_REPORT_NEWITR_HEADER32"}};
constexpr ReportValue kFullResults[] = {
    {kInSystem,      4,        Mass},
    {191,            10,       Number},
    {33,             kAirAt,   ThreeAirs},
    {37,             15,       Air},
    {kOutdoorValves, 22,       ValveVerdictInHeating},
};
constexpr ReportValue kFullVerdicts[] = {
    {kCharge,        18,       JudgedCharge},
    {kFault,         kFaultAt, Fault},
    {209,            kFaultAt, UnitsToCheck},
    {kChargeVerdict, 21,       ChargeVerdict},
    {kIndoorValves,  23,       ValveVerdictAndList},
};
constexpr ReportValue kEngineVerdicts[] = {
    {kCharge,        kNoByte,  Dash},
    {kFault,         kFaultAt, EngineFault},
    {209,            kFaultAt, UnitsToCheckIfAny},
    {kChargeVerdict, kNoByte,  Dash},
    {kIndoorValves,  23,       ValveVerdictAndList},
    {157,            kNoByte,  NotAvailable},
    {171,            kNoByte,  NotAvailable},
    {177,            kNoByte,  NotAvailable},
};

// ---- The forms

constexpr ReportPage kHeadOfAll     = {kHeadPage,   kHeadPage,     kHeadLabels,       kHead};
constexpr ReportPage kHeadOfFull    = {kHeadPage,   kHeadPage,     kFullHeadLabels,   kFullHead, Nameplates};
constexpr ReportPage kUnits         = {kMasterPage, kLastUnitPage, kUnitLabels,       kUnitValues};
constexpr ReportPage kElectrics     = {kMasterPage, kLastUnitPage, kElectricLabels,   kUnitElectrics};
constexpr ReportPage kResultsOfAll  = {kResultPage, kResultPage,   kResultLabels,     kResults};
constexpr ReportPage kResultsOfFull = {kResultPage, kResultPage,   kFullResultLabels, kFullResults};
constexpr ReportPage kCompactOnly   = {kResultPage, kResultPage,   kCompactResultLabels, kCompactResults, NoZerosAfterFault};
constexpr ReportPage kVerdicts      = {kResultPage, kResultPage,   {}, kFullVerdicts, NoVerdictsAfterFault};
constexpr ReportPage kNoTestRun     = {kResultPage, kResultPage,   {}, {},            NoResultsYet};

constexpr ReportPage kCompact[] = {
    kHeadOfAll,
    kUnits, kElectrics,
    kResultsOfAll, kCompactOnly, kNoTestRun,
};
constexpr ReportPage kSKadri[] = {
    kHeadOfAll,
    kUnits, kElectrics, {kMasterPage, kLastUnitPage, kNoSecondCompressor},
    kResultsOfAll, kCompactOnly, kNoTestRun,
    {kResultPage, kResultPage, {}, kOlderCriteria},
};
constexpr ReportPage kFull[] = {
    kHeadOfAll, kHeadOfFull,
    kUnits, kElectrics,
    kResultsOfAll, kResultsOfFull, kVerdicts, kNoTestRun,
};
constexpr ReportPage kFullAR[] = {
    kHeadOfAll, kHeadOfFull, {kHeadPage, kHeadPage, {}, kBothModels},
    kUnits, kElectrics,
    kResultsOfAll, kResultsOfFull, kVerdicts, kNoTestRun,
};
constexpr ReportPage kGasHeatPump[] = {
    kHeadOfAll, kHeadOfFull, {kHeadPage, kHeadPage, kEngineTitle},
    kUnits, {kMasterPage, kLastUnitPage, kNoElectrics},
    kResultsOfAll, kResultsOfFull, {kResultPage, kResultPage, {}, kEngineVerdicts, NoVerdictsAfterFault}, kNoTestRun,
};
// clang-format on
} // namespace

constexpr ReportTable kReportFull = {kFull, WriteNewItrHtml};
constexpr ReportTable kReportFullAR = {kFullAR, WriteNewItrHtml};
constexpr ReportTable kReportGHP3 = {kGasHeatPump, WriteNewItrHtml};
constexpr ReportTable kReportCompact = {kCompact, WriteItrHtml3};
constexpr ReportTable kReportSKadri = {kSKadri, WriteItrHtml3};
