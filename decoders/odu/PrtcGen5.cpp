#include "decoders/odu/PrtcGen5.h"

#include "common/Messages.h"
#include "decoders/odu/UnitInfo.h"
#include "proto/Model.h"
#include "proto/VFrame.h"

// Outdoor-unit link: byte 1 length, 2 command code, 3 index, data from byte 4 on.
//   10      sub-model in byte 4
//   11      software versions: ModelSection.cpp
//   12      main page of a unit: Gen5Odu.cpp
//   13      drives: Drives.cpp
//   14, 15  controls, protections: EmergencyTable.cpp
//   31      noise: NoiseBands.h
//   32, 38  refrigerant check: FaultDetection.cpp
//   36, 37  operating times, product texts: UnitInfo.h
//   41, 43  indoor units
//   42      heat-recovery units: HeatRecovery.cpp
//
// Indoor-unit line: pages 0 to 15 belong to the outdoor units, four each (Gen5Odu.cpp); 64 + n is heat-recovery unit n,
// 120 + n indoor unit n.

namespace
{
enum Command {
    kModel = 10,
    kVersions = 11,
    kMain = 12,
    kDrives = 13,
    kStepControl = 14,
    kEmergency = 15,
    kNoise = 31,
    kFdd = 32,
    kOperatingTimes = 36,
    kProductTexts = 37,
    kInitialMass = 38,
    kIdu = 41,
    kHru = 42,
    kIduComm = 43,
};
constexpr int kHruIndex = 100; // byte 3 of a heat-recovery unit's page

constexpr int kOduPageEnd = 16, kModelPageEnd = 21, kHruPage = 64, kHruPageEnd = 81, kIduPage = 120, kPageEnd = 201;

constexpr PrtcGen5::Class kVanta5{"PrtcVanta5", 0, false, true, 302};
constexpr PrtcGen5::Class kVanta5AR{"PrtcVanta5AR", 57, false, false};
constexpr PrtcGen5::Class kKadri5{"PrtcKadri5", 52, true, true};
constexpr PrtcGen5::Class kKadri5AR{"PrtcKadri5AR", 58, true, false};
} // namespace

PrtcVanta5::PrtcVanta5() : PrtcGen5(kVanta5) {}
PrtcVanta5AR::PrtcVanta5AR() : PrtcGen5(kVanta5AR) {}
PrtcKadri5::PrtcKadri5() : PrtcGen5(kKadri5) {}
PrtcKadri5AR::PrtcKadri5AR() : PrtcGen5(kKadri5AR) {}

PrtcGen5::PrtcGen5(const Class& model)
    : m_class(model), m_odu(m_cMatch), m_noise(model.heatRecovery ? NoiseBands::kUnknown : 0)
{
    if (m_class.heatRecovery)
        m_hru.emplace(5);
    SetMultiLang();
    m_odu.PostGraphs(Type());
    ChooseRefrigerant(m_cMatch, m_class.name);
}

void PrtcGen5::SetMultiLang() const
{
    m_odu.PostLabelsBefore();
    m_idu.SetIDUMultiLang();
    if (m_hru)
        m_hru->SetHRUMultiLang();
    m_odu.PostLabelsAfter(Type());
    FaultDetection::PostLabels(m_class.initialMass);
}

// ---- Pages

void PrtcGen5::DecodeModelPage(FrameBytes frame)
{
    int type = m_class.type;
    if (!type) {
        const int subModel = frame[g_Setup.bIduLink ? 12 : 4];
        type = subModel == 12 ? 54 : subModel == 15 ? 56 : 53;
    }
    if (!Identify(type))
        return;
    SetMultiLang();
    if (!m_hru)
        m_odu.PostGraphs(type);
}

void PrtcGen5::DecodeMainDataPage(FrameBytes frame, int unit)
{
    if (unit < 0 || unit >= kMostOdu)
        return;
    m_odu.m_unit[std::size_t(unit)].DecodeMainPage(frame);
    SendToView(kViewReportItem, frame.bit(4, 7));
    if (m_class.type || Type() == 54 || frame[1] != 90 || frame[78] != 0xC0)
        return;
    m_odu.m_unit[std::size_t(unit)].DecodeSecondExchanger(frame);
    SetModelByName(GetModelType(71).family, GetModelType(71).model);
    m_odu.PostSecondExchangerLabels();
}

void PrtcGen5::DecodeCommandPage(FrameBytes frame, int code, int index)
{
    switch (code) {
    case kModel:
        DecodeModelPage(frame);
        break;
    case kVersions:
        for (int n = 0; n < kMostOdu; ++n) {
            OduVersion& version = m_odu.m_unit[std::size_t(n)].version;
            version.Decode(frame, n);
            g_OduVersion[std::size_t(n)] = version.Eeprom();
        }
        break;
    case kMain:
        DecodeMainDataPage(frame, index);
        break;
    case kDrives:
        if (index >= 0 && index < 4 * kMostOdu)
            m_odu.m_unit[std::size_t(index / 4)].drives.Decode(frame, index % 4);
        break;
    case kStepControl:
        m_odu.m_control.DecodeStepControlPage(frame);
        break;
    case kEmergency:
        m_odu.m_control.DecodeEmergencyPage(frame);
        break;
    case kNoise:
        m_noise.Decode(frame);
        break;
    case kFdd:
        m_fdd.DecodeFddPage(frame);
        break;
    case kOperatingTimes:
        if (index == 100)
            SetODUOpTimeData(frame.From(4));
        else if (index == 101 && SetIDUOpTimeData(frame[4], frame.From(6)))
            g_IduOpTimeCount = frame[5];
        break;
    case kProductTexts:
        if (SetODUSerialNumberData(frame[3] - 100, frame, frame[3] + 1))
            g_ProductInfoPage = frame[3] + 1;
        break;
    case kInitialMass:
        if (m_class.initialMass)
            m_fdd.DecodeInputMass(frame);
        break;
    case kIdu:
        m_idu.DecodeIduRow(frame);
        m_idu.DecodeIduDetail(frame);
        break;
    case kHru:
        if (m_hru)
            m_hru->DecodeCommandPage(frame);
        break;
    case kIduComm:
        m_idu.DecodeIduCommList(frame);
        break;
    default:
        break;
    }
}

void PrtcGen5::DecodePage(FrameBytes frame, int page)
{
    if (page < 0 || page >= kPageEnd)
        return;
    if (page < kOduPageEnd) {
        Gen5Unit& unit = m_odu.m_unit[std::size_t(page / 4)];
        switch (page % 4) {
        case 0:
            if (unit.DecodeSummaryPage(frame) && g_IdentifyCount < 5)
                DecodeModelPage(frame);
            break;
        case 1:
            unit.DecodeStatePage(frame);
            break;
        case 2:
            unit.DecodeSensorPage(frame);
            break;
        default:
            unit.DecodeElectricPage(frame);
        }
    } else if (m_hru && page > kHruPage && page < kHruPageEnd) {
        m_hru->DecodeLineFrame(frame);
    } else {
        m_idu.DecodeIduRow(frame);
        m_idu.DecodeIduDetail(frame);
    }
}

void PrtcGen5::SetIduAttributeData(const CVFrameParser& packet)
{
    const FrameBytes address = packet.Address2();
    const int last = address[address.size() - 1];
    constexpr int kIduAddress = 100, kHruNetwork = 0x80;
    if (last > kIduAddress) {
        m_idu.SetIduAttributeData(packet);
        m_idu.SetIduSection(last - kIduAddress);
    } else if (m_hru && address[address.size() - 2] == kHruNetwork) {
        m_hru->SetHruAttributeData(packet);
        m_hru->SetHruSection(last + 1);
    }
}

// ---- Items

void PrtcGen5::SetModelSection(int unit)
{
    m_odu.SetModelSection(unit, GetModelType(Type()).model, !m_hru);
}

void PrtcGen5::SetFddSections() const
{
    m_fdd.SetFddSection(m_class.testRunCode);
    if (m_class.initialMass)
        m_fdd.SetFddValueRow();
}

void PrtcGen5::SetUnitSections(int unit)
{
    m_odu.SetOnOffSection(Type(), unit);
    m_odu.SetActuatorSection(Type(), unit);
    m_odu.SetSensorSection(Type(), unit);
    m_odu.SetEmergencySection(unit);
}

void PrtcGen5::SetParser(FrameBytes frame, int code, int index)
{
    if (g_Setup.bIduLink)
        PostLinePage(code);
    else
        PostCommandPage(frame, code, index);
}

void PrtcGen5::PostLinePage(int page)
{
    if (page == kAll) {
        m_odu.SetTargetSection();
        for (int n = 0; n < OduCount(); ++n) {
            SetUnitSections(n);
            m_odu.SetLimitSection(n);
        }
        m_idu.SetIduSections();
        SetModelSection(0);
        if (m_hru)
            m_hru->SetHruSections();
    } else if (page >= 0 && page < kOduPageEnd) {
        const int unit = page / 4;
        if (unit >= OduCount())
            return;
        m_odu.SetTargetSection();
        SetUnitSections(unit);
        if (unit == 0)
            SetModelSection(0);
        m_odu.SetLimitSection(unit);
    } else if (page >= kOduPageEnd && page < kModelPageEnd) {
        SetModelSection(0);
    } else if (m_hru && page > kHruPage && page < kHruPageEnd) {
        m_hru->SetHruSection(page - kHruPage);
    } else {
        m_idu.SetIduSection(page - kIduPage);
    }
}

void PrtcGen5::PostCommandPage(FrameBytes frame, int code, int index)
{
    switch (code) {
    case kVersions:
        SetModelSection(0);
        break;
    case kMain:
        m_odu.SetTargetSection();
        SetUnitSections(index);
        SetModelSection(0);
        SetFddSections();
        break;
    case kDrives:
        m_odu.SetSensorSection(Type(), index < 0 ? index : index / 4);
        m_odu.SetLimitSection(index < 0 ? index : index / 4);
        break;
    case kStepControl:
    case kEmergency:
        m_odu.SetEmergencySection(0);
        break;
    case kNoise:
        if (index >= 0 && index < OduCount())
            m_noise.Post();
        break;
    case kFdd:
        m_fdd.SetFddSection(m_class.testRunCode);
        break;
    case kInitialMass:
        if (m_class.initialMass)
            m_fdd.SetFddValueRow();
        break;
    case kIdu:
        m_idu.SetIduSection(frame[4]);
        break;
    case kHru:
        if (m_hru && frame[3] == kHruIndex)
            m_hru->SetHruSection(index);
        break;
    case kAll:
        if (!m_hru)
            g_IdentifyCount = 0;
        m_odu.SetTargetSection();
        for (int n = 0; n < OduCount(); ++n) {
            SetUnitSections(n);
            m_odu.SetLimitSection(n);
            SetModelSection(n);
        }
        if (OduCount() > 0)
            m_noise.Post();
        SetFddSections();
        m_idu.SetIduSections();
        if (m_hru)
            m_hru->SetHruSections();
        break;
    default:
        break;
    }
}
