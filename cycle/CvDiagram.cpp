#include "cycle/CvDiagram.h"

#include "common/Names.h"
#include "platform/core/Text.h"
#include "proto/ItemCollector.h"
#include "proto/ItemPlace.h"
#include "proto/SystemState.h"
#include "proto/UnitReports.h"
#include "res/Ids.h"

#include <cmath>

using namespace Cycle;

namespace
{
constexpr int kMostOdu = 4, kMostIdu = 64;
constexpr int kOduPage = 1, kIduPage = int(Group::SpecialIdu); // groups of the item store
constexpr int kSummary = int(Section::Targets), kIduList = int(Section::IndoorUnits);
constexpr CV_ITEM_KEY kOperatingMode{int(Section::Model), 1, 1}; // 0 off, 1 cooling, 2 heating
constexpr CV_ITEM_KEY kIduRunMode{kIduList, 1, 103}, kIduFanStep{kIduList, 1, 104}, kIduAir{kIduList, 1, 106};

constexpr Font kLabelFont{Face::Sans, 9, 700};
constexpr ZtLook kValueLook{.font = kLabelFont, .align = kAlignRight | kAlignMiddle};
constexpr ZtLook kCellLook{.font = kLabelFont};
constexpr ZtLook kOnOffLook{.picture = IDB_CYCLEVIEW_COMP_ONOFF, .faces = 2};
constexpr ZtLook kLampLook{.picture = IDB_CYCLEVIEW_VALVE_ONOFF, .faces = 2};
constexpr ZtLook kStateLook{.font = kLabelFont, .text = kWhite, .align = kAlignLeft | kAlignMiddle};
constexpr ZtLook kNumberLook{.font = {Face::Sans, 11, 700}, .text = 0xA9B4BD};

std::optional<float> Stored(int group, CV_ITEM_KEY key)
{
    const ITEM_VALUE* const cell = g_ItemStore.Find(group, key.section, key.subSection, key.Row(), key.Column());
    return cell ? cell->Number(key.valueIndex) : std::nullopt;
}

// No decoder tells it during a playback, but the summary of the older combination units is recorded.
bool FirstIsCooler()
{
    const ITEM_VALUE* const side = g_ItemStore.Find(kOduPage, kSummary, 1, 4, 6);
    return g_bCoolerSide || (side && side->posted == "TXT_SET_CONNECT_COOLLER");
}

// The key of another unit than the first.
CV_ITEM_KEY OfUnit(CV_ITEM_KEY key, int unit, int summaryStep = 1)
{
    if (key.section == kSummary)
        key.valueIndex += unit * summaryStep;
    else if (key.section == kIduList)
        key.code = 100 * (unit + 1) + key.Column();
    else
        key.code += unit;
    return key;
}

int Whole(std::optional<float> value)
{
    return value && *value > -1e6f && *value < 1e6f ? int(*value) : 0;
}

// A card has room for five digits and a point.
std::string Figure(const char* before, std::optional<float> value)
{
    const double number = value.value_or(0);
    const double shown = std::abs(number) < 1000 ? number : std::round(10 * number) / 10;
    return value ? before + Format("%G", shown) : std::string();
}

Colour ColourOfIduMode(int mode)
{
    constexpr Colour kCooling = Rgb(0, 255, 255), kHeating = Rgb(255, 0, 0), kFanOnly = Rgb(0, 255, 0);
    constexpr Colour kColours[] = {kWhite, kCooling, kHeating, kFanOnly, kWhite, kCooling, kHeating, kFanOnly};
    return mode >= 0 && mode < int(std::size(kColours)) ? kColours[mode] : kWhite;
}

bool Step(int& index, int direction, int count)
{
    const int old = index;
    index = count > 0 ? (index + direction + count) % count : 0;
    return index != old;
}
} // namespace

CCvDiagram::CCvDiagram(const DiagramModel& model, int oduCount, int iduCount)
    : m_model(model), m_nOduCount(std::clamp(oduCount, 0, kMostOdu)), m_nIduCount(std::clamp(iduCount, 0, kMostIdu))
{
    if (model.pages == Pages::One) // whatever the system reports
        m_nOduCount = model.HasTwoCircuits() ? 2 : 1;
}

void CCvDiagram::OnCreate()
{
    Resize(kSheet);
    m_circuit.reset();
    ChooseCircuit();
    UpdateBackground();
}

void CCvDiagram::ChooseCircuit()
{
    const bool second = m_model.HasTwoCircuits()             ? m_nOduIndex == 1
                        : m_model.pages == Pages::WithCooler ? FirstIsCooler() || m_nOduIndex == 1
                                                             : false;
    if (m_circuit && second == m_second)
        return;
    m_second = second;
    m_circuit.emplace(second ? m_model.second() : m_model.circuit());
    m_background = {};
    Invalidate();
    CreateChildren();
}

void CCvDiagram::CreateChildren()
{
    m_icons.clear();
    m_readings.clear();
    m_lamps.clear();
    m_iduLines.clear();
    auto add = [this](auto& windows, int first, Rect place, const ZtLook& look) {
        const int number = first + int(windows.size());
        windows.emplace_back().Create(number, this, place, look);
    };
    for (const Cycle::Icon& icon : m_circuit->icons)
        add(m_icons, kIcons, icon.Place(), {.picture = StripOf(icon.kind).picture, .faces = StripOf(icon.kind).frames});
    for (const Reading& reading : m_circuit->readings) {
        const bool onOff = reading.what.spot.gauge == Gauge::OnOff;
        add(m_readings, kReadings, reading.ValuePlace(), onOff ? kOnOffLook : reading.bare ? kCellLook : kValueLook);
        m_readings.back().Show(!onOff);
    }
    for (const Lamp& lamp : m_circuit->lamps)
        add(m_lamps, kLamps, Around(lamp.centre, 16, 16), kLampLook);
    for (const Cycle::IduLine& line : m_circuit->iduLines)
        add(m_iduLines, kIduLines, line.place, line.tells == Cycle::IduLine::Number ? kNumberLook : kStateLook);
}

// ---- The background

void CCvDiagram::UpdateBackground()
{
    const int unit = Column() < g_System.UnitOfODU ? Column() : 0; // or a second circuit
    const std::optional<float> mode = IsSilent(OduId(unit)) ? std::nullopt : Stored(kOduPage, kOperatingMode);
    const bool reversible = m_circuit->Reversible();
    if (Change(m_heating, reversible && mode >= 2) | Change(m_tellsFlow, reversible && mode >= 0 && mode <= 2) |
        Change(m_units, DisplayUnits::Chosen())) {
        m_background = {};
        Invalidate();
    }
}

void CCvDiagram::OnPaint(Canvas& canvas)
{
    if (m_circuit->pipes.empty())
        return canvas.Draw(GetPicture(Background()), {});
    // Not the shared picture of that number: the models that share it differ in their captions.
    if (!m_background) {
        m_background = Picture(kSheet);
        Canvas sheet(m_background);
        const bool unknown = m_circuit->Reversible() && !m_tellsFlow;
        PaintCircuit(sheet, unknown ? m_circuit->WithoutMode() : *m_circuit, m_heating, m_units);
        if (m_tellsFlow)
            PaintFlowCaption(sheet, m_heating);
        for (const IduArea& area : m_circuit->iduAreas)
            if (Idu(area.slot) >= m_nIduCount)
                PaintVeil(sheet, area.place);
    }
    canvas.Draw(m_background, {});
}

// ---- Values

int CCvDiagram::Column() const
{
    return m_model.HasTwoCircuits() ? 0 : m_nOduIndex;
}

std::optional<float> CCvDiagram::ValueOf(const Binding& what, int slot) const
{
    switch (what.owner) {
    case Owner::Odu:
        return m_nOduCount > 0 ? Stored(kOduPage, OfUnit(what.key, Column(), m_model.summaryStep)) : std::nullopt;
    case Owner::Idu:
    case Owner::IduPage:
        if (Idu(slot) >= m_nIduCount)
            return {};
        return Stored(what.owner == Owner::Idu ? kOduPage : kIduPage, OfUnit(what.key, Idu(slot)));
    }
    return {};
}

void CCvDiagram::UpdateValues()
{
    if (!Exists())
        return;
    ChooseCircuit();
    UpdateBackground();
    RefreshReadings();
    RefreshIcons();
    RefreshLamps();
    RefreshIduLines();
}

void CCvDiagram::RefreshReadings()
{
    auto window = m_readings.begin();
    for (const Reading& reading : m_circuit->readings) {
        const std::optional<float> value = ValueOf(reading.what, reading.slot);
        const bool onOff = reading.what.spot.gauge == Gauge::OnOff;
        if (onOff)
            window->SetBkIndex(value.value_or(0) != 0);
        else
            window->SetText(Figure("", value));
        window++->Show(reading.what.ShownIn(m_heating) && (value || !onOff));
    }
}

void CCvDiagram::RefreshLamps()
{
    auto window = m_lamps.begin();
    for (const Lamp& lamp : m_circuit->lamps) {
        const bool ofIdu = lamp.what.owner == Owner::IduPage; // of the first unit, whichever is shown
        const std::optional<float> value = ofIdu ? Stored(kIduPage, lamp.what.key) : ValueOf(lamp.what);
        window->SetBkIndex(Whole(value));
        window++->Show(value && lamp.what.ShownIn(m_heating));
    }
}

int CCvDiagram::GetAnimationPeriod(IconKind kind, float value)
{
    constexpr int kFastest = 100;
    if (value <= 0)
        return value < 0 ? kFastest : 0;
    if (kind == IconKind::Fan) // rpm
        return value < 300 ? 600 : value < 700 ? 300 : value < 1500 ? 150 : kFastest;
    return value < 50 ? 600 : value < 90 ? 400 : kFastest; // Hz
}

void CCvDiagram::RefreshIcons()
{
    auto next = m_icons.begin();
    for (const Cycle::Icon& icon : m_circuit->icons) {
        IconWindow& window = *next++;
        const IconStrip& strip = StripOf(icon.kind);
        if (!icon.follows) {
            window.SetAnimation(strip.period);
            continue;
        }
        const CV_ITEM_KEY key = OfUnit(icon.follows->key, Column());
        const ITEM_VALUE* const value = g_ItemStore.Find(1, key.section, key.subSection, key.Row(), key.Column());
        if (Change(window.alert, value && value->colour == kAlert))
            window.SetBkImageList(window.alert ? strip.alertPicture : strip.picture,
                                  window.alert ? strip.alertFrames : strip.frames);
        const std::optional<float> speed = ValueOf(*icon.follows);
        const int period = icon.moves ? GetAnimationPeriod(icon.kind, speed.value_or(0)) : 0;
        window.SetAnimation(period);
        if (icon.kind != IconKind::CompressorBar)
            continue;
        window.Show(speed.has_value()); // an empty bar says that it has stopped
        if (period == 0)
            window.SetBkIndex(0);
    }
}

void CCvDiagram::Rest()
{
    for (IconWindow& icon : m_icons)
        icon.SetAnimation(0);
}

void CCvDiagram::RefreshIduLines()
{
    auto next = m_iduLines.begin();
    for (const Cycle::IduLine& line : m_circuit->iduLines) {
        CZtStatic& window = *next++;
        const int idu = Idu(line.slot);
        auto stored = [idu](CV_ITEM_KEY key) { return Stored(kOduPage, OfUnit(key, idu)); };
        if (idu >= m_nIduCount) {
            window.SetText("");
        } else if (line.tells == Cycle::IduLine::Number) {
            window.SetText(std::to_string(idu + 1));
        } else {
            const std::optional<float> step = stored(kIduFanStep); // -1: the unit is not there
            window.SetText(line.tells == Cycle::IduLine::Air ? Figure("IDU : ", stored(kIduAir))
                                                             : Figure("FAN STEP:", step >= 0 ? step : std::nullopt));
            window.SetTextColor(ColourOfIduMode(Whole(stored(kIduRunMode))));
        }
    }
}

// ---- Pages

bool CCvDiagram::StepOduPage(int direction)
{
    if (!Step(m_nOduIndex, direction, m_nOduCount))
        return false;
    UpdateValues();
    return true;
}

bool CCvDiagram::StepIduPage(int direction)
{
    if (!Step(m_nIduPage, direction, CeilDiv(m_nIduCount, m_model.iduPerPage)))
        return false;
    m_background = {}; // other slots may be empty
    Invalidate();
    UpdateValues();
    return true;
}
