#include "decoders/odu/PrtcEarlier.h"

#include "decoders/sections/EarlierLabels.h"
#include "decoders/sections/HeatRecovery.h"
#include "decoders/sections/UnitInfo.h"
#include "proto/FrameCodes.h"
#include "proto/IduOrders.h"
#include "proto/LinkState.h"
#include "proto/ModelTable.h"
#include "proto/TransferState.h"

// All that is known of the pages of these outdoor units:
//
// PrtcPixo4, system page:  4 capacity; versions and the number of indoor units as in Page14Decoder.h
//   serial number of the outdoor unit:  4-18 product number, 19-33 serial number
//   of an indoor unit:  4 its number, 6-20 model, 21-35 serial number
// PrtcVIZ2, main page of Davedu and Vizudi:  29 indoor fan, in steps of 10 a minute

using namespace page14;

namespace
{
using enum PrtcEarlier::Pages;
using Kind = ProtocolKind;

// clang-format off
constexpr struct {
    Kind protocol;
    PrtcEarlier::Class is;
} kClasses[] = {
    {Kind::Vanta2,  {"PrtcVanta2",  kThreePages}},
    {Kind::Pixo,    {"PrtcPixo",    kThreePages}},
    {Kind::Orbel3,  {"PrtcOrbel3",  kThreePages}},
    {Kind::Orbel4,  {"PrtcOrbel4",  kFourPages, Page13Idus::kOneAPage}},
    {Kind::Unitary, {"PrtcUnitary", kFourPages, Page13Idus::kOneAPage}},
    {Kind::Vanta3,  {"PrtcVanta3",  kFourPages}},
    {Kind::Kadri3,  {"PrtcKadri3",  kFourPages}},
    {Kind::Vanta4,  {.name = "PrtcVanta4", .pages = kPages14, .versions = true}},
    {Kind::Kadri4,  {.name = "PrtcKadri4", .pages = kPages14, .versions = true, .hruLabels = true}},
    {Kind::SKadri,  {.name = "PrtcSKadri", .pages = kPages14, .hruLabels = true}},
    {Kind::Pixo4,   {.name = "PrtcPixo4",  .pages = kPages14, .serviceReads = true}},
    {Kind::VIZ2,    {"PrtcVIZ2",    kCommands}},
    {Kind::SingleP, {"PrtcSingleP", kPackage}},
    {Kind::SingleT, {"PrtcSingleT", kNoPages}},
};
// clang-format on

constexpr int kFirstShowcasePage = 105, kLastShowcasePage = 110;
constexpr int kTextLength = 15;
constexpr int kLinePage = 120, kLastLinePage = 200; // indoor unit n has 120 + n

bool HasShowcases(int modelType)
{
    return modelType == Type::CDU2 || modelType == Type::CDU_R;
}

bool HasIndoorFan(int modelType)
{
    return modelType == Type::Davedu || modelType == Type::Vizudi;
}
} // namespace

const PrtcEarlier::Class* PrtcEarlier::ClassOf(int modelType)
{
    for (const auto& row : kClasses)
        if (row.protocol == GetModelType(modelType).protocol.kind)
            return &row.is;
    return nullptr;
}

PrtcEarlier::PrtcEarlier(const Class& of, int modelType) : m_class(of), m_hasIndoorFan(HasIndoorFan(modelType))
{
    if (of.pages == kThreePages || of.pages == kFourPages)
        m_idus13.emplace(of.pages == kThreePages ? 3 : 4, of.idus);
    else if (of.pages == kCommands || HasShowcases(modelType))
        m_idu5.emplace();
    else if (of.pages != kNoPages)
        m_idus14.emplace();
    if (of.hruLabels)
        HeatRecovery(4).SetHRUMultiLang();
    PostEarlierLabels(modelType);
    ChooseRefrigerant(m_cMatch, of.name);
}

// ---- Pages

void PrtcEarlier::DecodeCommandPage(FrameBytes frame, int code, int)
{
    if (m_class.pages != kCommands)
        return;
    if (code == crc16::kSubModel) {
        ++g_IdentifyCount;
    } else if (code == crc16::kMainPage && m_hasIndoorFan) {
        m_indoorFan = frame[29];
    } else if (code == crc16::kIdu) {
        m_idu5->DecodeIduRow(frame);
        m_idu5->DecodeIduDetail(frame);
    } else if (code == crc16::kIduCounts) {
        m_idu5->DecodeIduCommList(frame);
    }
}

bool PrtcEarlier::IsShowcasePage(int page) const
{
    return m_class.pages == kPackage && m_idu5 && page >= kFirstShowcasePage && page <= kLastShowcasePage;
}

void PrtcEarlier::DecodeOduPage(FrameBytes frame, int page)
{
    if (IsShowcasePage(page))
        m_idu5->DecodeShowcasePage(frame, page - kFirstShowcasePage + 1);
    if (m_class.pages != kPages14)
        return;
    m_idus14->DecodeOduPage(frame, page);
    if (page == DecoderPage(kSystem))
        for (int n = 0; n < kMostOdu; ++n)
            m_version[n].Decode(frame, n);
    if (m_class.serviceReads)
        DecodeServicePage(frame, page);
}

void PrtcEarlier::DecodeServicePage(FrameBytes frame, int page)
{
    if (page == DecoderPage(kSystem)) {
        g_IduOpTimeCount = LastIdu(frame[kIduCountPlace]);
        g_OduCapacity = frame[4];
        g_MainSwVersion = m_version[0].ThreeNumbers();
        g_EepromSwVersion = m_version[0].Eeprom();
    } else if (page == DecoderPage(kIduTimes)) {
        ++g_IduOpTimeIndex;
    } else if (page == DecoderPage(kOduSerial)) {
        g_OduModelText[0] = FrameText(frame, 4, kTextLength);
        g_OduSerialText[0] = FrameText(frame, 19, kTextLength);
    } else if (const int n = frame[4]; page == DecoderPage(kIduSerial) && n >= 1 && n <= int(g_IduModelText.size())) {
        g_IduModelText[n - 1] = FrameText(frame, 6, kTextLength);
        g_IduSerialText[n - 1] = FrameText(frame, 21, kTextLength);
        g_IduSerialIndex = n + 1;
    }
}

void PrtcEarlier::DecodePage(FrameBytes frame, int page)
{
    if (m_idus13) {
        m_idus13->DecodePage(frame, page);
    } else if (m_idus14) {
        m_idus14->DecodeLinePage(frame, page);
    } else if (m_class.pages == kCommands && page > kLinePage && page <= kLastLinePage) {
        m_idu5->DecodeIduRow(frame);
        m_idu5->DecodeIduDetail(frame);
    }
}

// ---- Items

void PrtcEarlier::SetParser(FrameBytes frame, int code, int)
{
    if (code == kAll) {
        PostAll();
    } else if (m_idus13) {
        m_idus13->PostPage(code);
    } else if (g_Setup.bIduLink) {
        if (m_idus14)
            m_idus14->PostLinePage(code);
        else if (m_class.pages == kCommands)
            m_idu5->SetIduSection(code - kLinePage);
    } else if (m_class.pages == kPages14) {
        m_idus14->PostOduPage(frame, code);
        if (code == DecoderPage(kSystem))
            PostVersions();
    } else if (m_class.pages == kCommands && code == crc16::kIdu) {
        m_idu5->SetIduSection(frame[4]);
    } else if (m_class.pages == kCommands && code == crc16::kMainPage) {
        PostIndoorFan();
    } else if (IsShowcasePage(code)) {
        m_idu5->SetIduSection(frame[0]);
    }
}

void PrtcEarlier::PostAll()
{
    if (m_idus13)
        m_idus13->PostAll();
    if (m_idus14)
        m_idus14->PostAll();
    if (m_idu5)
        m_idu5->SetIduSections();
    if (!g_Setup.bIduLink)
        PostVersions();
    PostIndoorFan();
}

void PrtcEarlier::PostVersions() const
{
    if (!m_class.versions)
        return;
    PostVersionLine(kMainVersionLine, [this](int n) { return m_version[n].TwoNumbers(); });
    PostVersionLine(kEepromLine, [this](int n) { return m_version[n].Eeprom(); });
}

void PrtcEarlier::PostIndoorFan() const
{
    constexpr int kRow = 7; // "IDU fan actual"
    if (m_indoorFan)
        PostCell({Section::Actuators, 2}, kRow * 100 + 2, kRpm.kind, D(10 * *m_indoorFan));
}

void PrtcEarlier::SetIduAttributeData(const CVFrameParser& packet)
{
    if (m_idus14)
        m_idus14->TakeAttributes(packet);
}
