// The cycle page in its window, fed through the item store.

#include "tests/support/PageTest.h"
#include "common/TextTable.h"
#include "cycle/CycleView.h"
#include "platform/ui/Probe.h"
#include "proto/UnitReports.h"
#include "res/Pictures.h"
#include "tests/cycle/SampleValues.h"
#include "tests/support/ModelTypes.h"
#include "tests/support/SampleSystem.h"

#include <stdexcept>

namespace Cycle
{
namespace
{
class Page : public PageTest
{
protected:
    void TearDown() override
    {
        page.reset();
        PageTest::TearDown();
    }

    void Open(int type, int odu = 1, int idu = 1)
    {
        g_Proto.nModelType = type;
        g_System.UnitOfODU = odu;
        g_System.UnitOfIDU = idu;
        page = std::make_unique<CCycleView>();
        page->Create(&window, 0, 0, 1119, 699);
    }
    static void FileItems()
    {
        for (ITEM_MSG item; g_ItemQueue.Pop(item);)
            g_ItemStore.Store(item);
    }

    CCvDiagram& Diagram() { return *page->Diagram(); }
    const Circuit& Drawn() { return Diagram().ShownCircuit(); }
    std::string Name() { return Diagram().Model().name; }

    // The window of the first entry of a list that fits.
    template <class List, class Fits>
    CZtStatic& Find(int first, const List& list, Fits fits)
    {
        const auto found = std::ranges::find_if(list, fits);
        if (found == list.end())
            throw std::runtime_error("not in the diagram");
        return static_cast<CZtStatic&>(*Diagram().Child(first + int(found - list.begin())));
    }
    CZtStatic& Label(const Spot& spot, int slot = 0)
    {
        return Find(CCvDiagram::kReadings, Drawn().readings,
                    [&](const Reading& r) { return &r.what.spot == &spot && r.slot == slot; });
    }
    std::string Text(const Spot& spot, int slot = 0) { return Label(spot, slot).GetText(); }
    CZtStatic& LampOf(const Spot& spot)
    {
        return Find(CCvDiagram::kLamps, Drawn().lamps, [&](const Lamp& l) { return &l.what.spot == &spot; });
    }
    CZtStatic& IconOf(IconKind kind)
    {
        return Find(CCvDiagram::kIcons, Drawn().icons, [&](const Icon& i) { return i.kind == kind; });
    }
    CZtStatic& Line(IduLine::Tells tells, int slot)
    {
        return Find(CCvDiagram::kIduLines, Drawn().iduLines,
                    [&](const IduLine& l) { return l.tells == tells && l.slot == slot; });
    }
    static bool Has(const Picture& picture, Colour colour)
    {
        for (int y = 0; y < picture.Extent().height; ++y)
            for (int x = 0; x < picture.Extent().width; ++x)
                if (picture.At({x, y}) == colour)
                    return true;
        return false;
    }

    // Whether the end of the legend says which flow is shown.
    bool TellsFlow()
    {
        const Picture sheet = Diagram().Snapshot();
        for (int x = kSheet.width - 60; x < kSheet.width - 12; ++x)
            if (const int y = (kLegendTop + kSheet.height) / 2; sheet.At({x, y}) != sheet.At({kSheet.width - 2, y}))
                return true;
        return false;
    }

    std::string Click(int button, int x)
    {
        Probe::Click(*page->Child(button), {x, 15});
        return static_cast<CZtButton*>(page->Child(button))->GetText();
    }
    std::string NextOdu() { return Click(CCycleView::kOduPage, 150); }

    std::unique_ptr<CCycleView> page;
};

TEST_F(Page, EveryTypeShowsWhatTheStoreHasAndNothingElse)
{
    // Numbers of the outdoor unit, lamps and icons. The indoor units are counted apart.
    struct Holds {
        std::vector<int> types;
        int numbers, lamps, icons;
    };
    // clang-format off
    using namespace Type;
    const Holds kHolds[] = {
        {{AerisII_MM, AerisII_MS, AerisIII_HR, AerisIII}, 20, 4, 4}, {{AerisIV, AerisIV_HR}, 21, 7, 8},
        {{AerisIV_Plus}, 24, 8, 8}, {{Aeris5, Kesto5, Kesto5_HR}, 22, 9, 8}, {{Aeris5_A}, 24, 6, 8},
        {{Aeris5_H}, 24, 9, 8}, {{Aeris5_HR, Aeris5_UXC}, 25, 9, 8}, {{AerisS_HR}, 14, 0, 5}, {{VantaCDU}, 12, 2, 4},
        {{CDU2}, 9, 1, 4}, {{CDU_R}, 9, 1, 5}, {{OrbelIII, OrbelIII_3P}, 10, 1, 4}, {{Orbel}, 11, 1, 3},
        {{Residence}, 12, 1, 4}, {{AerisM}, 13, 0, 5}, {{Package}, 14, 1, 4}, {{PackageS}, 9, 0, 3},
        {{NeritII, NeritII_HR}, 16, 4, 5}, {{NeritIV}, 11, 1, 3}, {{NeritIV_A}, 18, 5, 6}, {{NeritIV_HR}, 11, 2, 3},
        {{NeritS}, 10, 1, 2}, {{Jorin}, 12, 1, 4}, {{SlimJorin}, 11, 1, 4}, {{VantaJorin}, 22, 2, 8},
        {{VantaJorin_R}, 14, 2, 6}, {{QTCPixo}, 19, 5, 5}, {{QTCShellII}, 29, 2, 10}, {{QTCVantaII}, 28, 6, 10},
        {{SystemBoiler}, 10, 1, 5}, {{QTC}, 21, 0, 8}, {{QTCShell}, 19, 1, 7}, {{QTCVanta}, 25, 2, 8},
        {{QTCWater}, 16, 1, 2}, {{AbsorptionS1, AbsorptionS2, AbsorptionM}, 10, 0, 0}, {{Absorption2Steam}, 11, 0, 0},
        {{Absorption1Steam}, 9, 0, 0}, {{ScrewAir}, 4, 1, 0}, {{Screw}, 6, 0, 0}, {{Turbo2C, Turbo1C}, 17, 0, 3},
        {{CondensingUnit}, 6, 1, 2}, {{GHP_II}, 22, 14, 4}, {{GHP_III}, 25, 10, 4}, {{GHP_III_Beta}, 22, 10, 4},
        {{GHP_III_HW}, 29, 10, 4}, {{HighTemp, Pixo, AerisS, AerisS_HS}, 12, 1, 5}, {{Monobloc}, 12, 14, 4},
        {{SinglePressure}, 12, 1, 4}, {{SingleTemp}, 9, 1, 4}, {{PackageII, PackageII_B}, 12, 0, 3},
        {{Davedu, Vizudi}, 14, 1, 3}, {{MTYPE_NONE, 2, 8, 9, AbsorptionHP, 255}, 0, 0, 0},
    };
    // clang-format on
    for (const int type : TypesThat(AnyModel))
        CaseOf(type, kHolds, "Count what its circuit shows, and enter it in tests/cycle/PageTest.cpp: kHolds.");
    for (const Holds& holds : kHolds)
        for (const int type : holds.types) {
            SCOPED_TRACE(type);
            g_ItemStore.ClearAll();
            Open(type, 1, 8);
            EXPECT_EQ(Diagram().Inside().Extent(), kSheet);
            EXPECT_EQ(std::ranges::count(Drawn().readings, Owner::Odu, [](const Reading& r) { return r.what.owner; }),
                      holds.numbers);
            EXPECT_EQ(int(Drawn().lamps.size()), holds.lamps);
            EXPECT_EQ(int(Drawn().icons.size()), holds.icons);

            for (const bool stored : {false, true}) {
                if (stored)
                    StoreSampleValues(Drawn(), false, 8);
                page->Refresh();
                int number = CCvDiagram::kReadings;
                for (const Reading& reading : Drawn().readings) {
                    const auto& label = static_cast<CZtStatic&>(*Diagram().Child(number++));
                    const bool shows =
                        reading.what.spot.gauge == Gauge::OnOff ? label.IsShown() : !label.GetText().empty();
                    EXPECT_EQ(shows, stored) << reading.what.Caption();
                }
            }
        }
}

// A key that is one row off would show the number of a neighbour under this caption.
TEST_F(Page, UnitsOfMeasureAreThoseOfTheDecoders)
{
    constexpr int kPulseRow = 10, kRpmRow = 11, kHertzRow = 12;
    const std::map<Gauge, int> kQuantity = {{Gauge::Temperature, kTemperature},
                                            {Gauge::Pressure, kPressure},
                                            {Gauge::Pulses, kPulseRow},
                                            {Gauge::Rpm, kRpmRow},
                                            {Gauge::Hertz, kHertzRow}};
    int compared = 0;
    for (const DiagramModel& model : AllDiagrams()) {
        g_ItemStore.ClearAll();
        const SampleSystem system(model.types.front(), 1, 1);
        FileItems();
        for (const Binding& binding : model.circuit().bindings) {
            const CV_ITEM_KEY key = binding.key;
            const int column = key.section == 1 ? key.Column() - 1 : key.Column();
            const int quantity = g_ItemStore.GetColour(1, key.section, key.subSection, key.Row(), column);
            if (binding.owner != Owner::Odu || quantity == 0 || !kQuantity.contains(binding.spot.gauge))
                continue;
            ++compared;
            EXPECT_EQ(quantity, kQuantity.at(binding.spot.gauge)) << model.types.front() << " " << binding.Caption();
        }
    }
    EXPECT_GT(compared, 150);
}

TEST_F(Page, ShowsARunningSystemInTheChosenUnits)
{
    SampleSystem system(Type::Aeris5, 2, 10);
    system.Report(0);
    FileItems();
    Open(Type::Aeris5, 2, 10);
    EXPECT_EQ(Text(kInverter1), "55.7") << "the actual frequency, not its target of 62";
    EXPECT_EQ(Text(kMainEev), "1200");
    Advance(700);
    Probe::KeepPicture(*page, "cycle-53");

    StoreItem({5, 1, 202}, "10.0", kTemperature);
    page->Refresh();
    EXPECT_EQ(Text(kSuction), "10");
    const Picture before = Diagram().Snapshot();
    g_Setup.Temp = 1;
    g_Setup.Press = 2;
    system.Report(0);
    FileItems();
    StoreItem({5, 1, 202}, "10.0", kTemperature);
    page->Refresh();
    EXPECT_EQ(Text(kSuction), "50");
    const Picture after = Diagram().Snapshot();
    const Rect value = Label(kSuction).Place();
    int changed = 0;
    for (int x = value.right; x < value.right + 20; ++x)
        for (int y = value.top; y < value.bottom; ++y)
            changed += before.At({x, y}) != after.At({x, y});
    EXPECT_GT(changed, 0) << "the unit beside the number";
    Probe::KeepPicture(*page, "cycle-53-other-units");
}

TEST_F(Page, TheLongestValuesFitTheirPlaces)
{
    const std::map<Gauge, const char*> kLongest = {
        {Gauge::Temperature, "-38.4"}, {Gauge::Difference, "-38.4"}, {Gauge::Pressure, "3962.09"},
        {Gauge::Pulses, "2500"},       {Gauge::Hertz, "120.5"},      {Gauge::Rpm, "3600"},
        {Gauge::Percent, "100"},       {Gauge::Plain, "65535"},      {Gauge::OnOff, "1"},
    };
    const auto fits = [this](int first, std::size_t count) {
        for (int number = first; number < first + int(count); ++number) {
            const auto& label = static_cast<CZtStatic&>(*Diagram().Child(number));
            EXPECT_TRUE(label.Fits()) << label.GetText();
        }
    };
    for (const int units : {0, 1, 2}) {
        g_Setup.Temp = units > 0;
        g_Setup.Press = units;
        for (const DiagramModel& model : AllDiagrams()) {
            SCOPED_TRACE(Format("type %d, units %d", model.types.front(), units));
            Open(model.types.front(), 2, 8);
            for (int side = 0; side < 2; ++side, Diagram().StepOduPage(1)) {
                StoreSampleValues(Drawn(), false, 8);
                for (const Binding& what : Drawn().bindings) {
                    const char* const value = &what.spot == &kExhaust ? "612.4" : kLongest.at(what.spot.gauge);
                    const int kind = what.spot.gauge == Gauge::Temperature ? kTemperature
                                     : what.spot.gauge == Gauge::Pressure  ? kPressure
                                                                           : kNumber;
                    StoreItem(what.key, Format("%s/%s", value, value), kind);
                }
                page->Refresh();
                fits(CCvDiagram::kReadings, Drawn().readings.size());
                fits(CCvDiagram::kIduLines, Drawn().iduLines.size());
            }
            if (model.types.front() == Type::ScrewAir)
                Probe::KeepPicture(*page, Format("cycle-46-units-%d", units));
        }
    }
}

TEST_F(Page, PagesThroughOutdoorUnits)
{
    StoreItem({1, 1, 104}, "2700/2800\n2900");
    StoreItem({5, 1, 202}, "1.5");
    StoreItem({5, 1, 203}, "-2.5");
    StoreItem({5, 1, 204}, "-", kLiteral);
    StoreItem({3, 1, 403}, "1");
    Open(Type::Aeris5, 3);
    EXPECT_EQ(Text(kHighPressure) + " " + Text(kSuction), "2700 1.5");
    EXPECT_EQ(LampOf(kEqualiserValve).GetBkIndex(), 0);
    for (const int between : {15, 80, 144})
        EXPECT_EQ(Click(CCycleView::kOduPage, between), "Outdoor unit 1");
    EXPECT_EQ(Click(CCycleView::kOduPage, 145), "Outdoor unit 2");
    EXPECT_EQ(Text(kHighPressure) + " " + Text(kSuction), "2800 -2.5");
    EXPECT_EQ(LampOf(kEqualiserValve).GetBkIndex(), 1);
    NextOdu();
    page->Refresh();
    EXPECT_EQ(Text(kHighPressure) + " " + Text(kSuction), "2900 ") << "a dash is no number";
    EXPECT_EQ(NextOdu(), "Outdoor unit 1");
    EXPECT_EQ(Click(CCycleView::kOduPage, 14), "Outdoor unit 3");

    Open(Type::Aeris5, 9);
    EXPECT_EQ(Click(CCycleView::kOduPage, 5), "Outdoor unit 4");
    Open(Type::Aeris5, 0);
    EXPECT_EQ(NextOdu(), "Outdoor unit 1");
    Open(Type::QTCVantaII, 2); // two circuits a unit
    NextOdu();
    EXPECT_EQ(Text(kHighPressure), "2900");
}

// The mode is that of the system, but of this unit nothing is known.
TEST_F(Page, TellsNoFlowOfASilentUnit)
{
    Open(Type::Aeris5, 2);
    StoreMode(1);
    NoteAbsent(OduId(1));
    page->Refresh();
    EXPECT_TRUE(TellsFlow());
    NextOdu();
    EXPECT_FALSE(TellsFlow());
    NoteReport(OduId(1));
    page->Refresh();
    EXPECT_TRUE(TellsFlow());
}

TEST_F(Page, PagesThroughIndoorUnits)
{
    for (int idu = 1; idu <= 12; ++idu) {
        StoreItem({2, 1, 100 * idu + 3}, idu == 9 ? "6" : "1", kIduMode);
        StoreItem({2, 1, 100 * idu + 4}, idu == 10 ? "-1" : "2", kIduFan);
        StoreItem({2, 1, 100 * idu + 5}, idu == 10 ? "" : std::to_string(100 + idu));
        StoreItem({2, 1, 100 * idu + 6}, "24.50", kTemperature);
        StoreItem({2, 1, 100 * idu + 7}, "7", kTemperature);
        StoreItem({2, 1, 100 * idu + 8}, "8", kTemperature);
    }
    Open(Type::Aeris5, 1, 10);
    EXPECT_EQ(Text(kIduEev, 7) + " " + Text(kIduPipeIn, 7) + " " + Text(kIduPipeOut, 7), "108 7 8");
    EXPECT_EQ(Line(IduLine::Air, 0).GetText() + " " + Line(IduLine::Fan, 0).GetText(), "IDU : 24.5 FAN STEP:2");
    EXPECT_TRUE(Has(Line(IduLine::Fan, 0).Snapshot(), Rgb(0, 255, 255)));

    EXPECT_EQ(Click(CCycleView::kIduPage, 150), "IDU page 2");
    EXPECT_EQ(Line(IduLine::Number, 0).GetText() + " " + Text(kIduEev, 0), "9 109");
    EXPECT_TRUE(Has(Line(IduLine::Air, 0).Snapshot(), Rgb(255, 0, 0)));
    EXPECT_EQ(Text(kIduEev, 1) + Line(IduLine::Fan, 1).GetText(), "") << "a unit that does not answer";
    EXPECT_EQ(Text(kIduEev, 2) + Line(IduLine::Air, 2).GetText(), "") << "beyond the count";
    EXPECT_EQ(Click(CCycleView::kIduPage, 150), "IDU page 1");

    Open(Type::Aeris5, 1, 8);
    EXPECT_EQ(Click(CCycleView::kIduPage, 150), "IDU page 1");
    Open(Type::HighTemp, 1, 3); // one unit a page
    EXPECT_EQ(Click(CCycleView::kIduPage, 5), "IDU page 3");
}

TEST_F(Page, IconsAndLampsFollowTheirValues)
{
    Open(Type::Aeris5);
    for (const auto& [rpm, period] : {std::pair{299, 600}, {300, 300}, {700, 150}, {1500, 100}, {-5, 100}, {0, 0}}) {
        StoreItem({4, 1, 402}, std::to_string(rpm));
        page->Refresh();
        EXPECT_EQ(IconOf(IconKind::Fan).GetAnimation(), period) << rpm;
    }
    CZtStatic& bar = IconOf(IconKind::CompressorBar);
    for (const auto& [hertz, period] : {std::pair{49, 600}, {50, 400}, {90, 100}}) {
        StoreItem({4, 1, 102}, "0/" + std::to_string(hertz));
        page->Refresh();
        EXPECT_EQ(bar.GetAnimation(), period) << hertz;
    }
    Advance(200);
    EXPECT_EQ(bar.GetBkIndex(), 2);
    StoreItem({4, 1, 102}, "60/0");
    page->Refresh();
    EXPECT_EQ(bar.GetAnimation() + bar.GetBkIndex(), 0);

    for (const bool alert : {true, false}) {
        StoreItem({4, 1, 102}, "60/60", kNumber, alert ? kAlert : kForced);
        StoreItem({4, 1, 402}, "500", kNumber, alert ? kAlert : kForced);
        page->Refresh();
        EXPECT_EQ(Has(bar.Snapshot(), 0xE00020), alert);
        EXPECT_EQ(Has(IconOf(IconKind::Fan).Snapshot(), 0xE00020), alert);
    }
    for (const auto& [value, frame] : {std::pair{"1.7", 1}, {"0.9", 0}, {"1", 1}, {"2", 0}}) {
        StoreItem({3, 1, 102}, value);
        page->Refresh();
        EXPECT_EQ(LampOf(kOilReturnValve).GetBkIndex(), frame) << value;
    }

    StoreItem({3, 1, 702}, "0.5");
    StoreItem({4, 1, 202}, "60");
    Open(Type::AerisIII);
    EXPECT_EQ(Label(kFixed1).GetBkIndex(), 1);
    Open(Type::AerisS_HS); // its bar only alerts
    EXPECT_EQ(IconOf(IconKind::CompressorBar).GetAnimation(), 0);
}

TEST_F(Page, TheModeChoosesThePicture)
{
    Open(Type::SinglePressure);
    for (const auto& [mode, heats] : {std::pair{0, false}, {2, true}, {1, false}, {3, true}, {-1, false}}) {
        StoreMode(mode);
        page->Refresh();
        EXPECT_EQ(Diagram().Background(), heats ? IDB_CYSINGLE_HEAT_BK : IDB_CYSINGLE_COLD_BK) << mode;
        const Flow gas = mode == 3 || mode == -1 ? Flow::Unknown : heats ? Flow::HotGas : Flow::Suction;
        EXPECT_EQ(Diagram().Snapshot().At({700, 282}), ColourOf(gas)) << mode;
        EXPECT_EQ(Label(kHighPressure).IsShown(), heats);
        EXPECT_EQ(Label(kLowPressure).IsShown(), !heats);
    }
    StoreMode(2);
    Open(Type::VantaCDU); // it only cools
    EXPECT_EQ(Diagram().Snapshot().At({700, 282}), ColourOf(Flow::Suction));

    for (const auto& [type, gasLine] : {std::pair{Type::QTCShellII, Point{440, 282}}, {Type::QTCPixo, {700, 282}}}) {
        Open(type);
        for (const int mode : {1, 2}) {
            StoreMode(mode);
            page->Refresh();
            EXPECT_EQ(Diagram().Snapshot().At(gasLine), ColourOf(mode == 2 ? Flow::HotGas : Flow::Suction)) << type;
        }
    }
}

TEST_F(Page, ShowsNoStateThatNobodyReported)
{
    const auto noticed = [&] {
        return std::ranges::any_of(page->Children(), [](Window* child) {
            const auto* const label = dynamic_cast<CZtStatic*>(child);
            return label && label->IsShown() && label->GetText() == GetText("TXT_NO_OUTDOOR_VALUES");
        });
    };
    for (const int playback : {1, 0}) {
        g_bPlayback = playback;
        Open(Type::AerisIV, 1, 4);
        EXPECT_TRUE(noticed());
    }
    Probe::KeepPicture(*page, "cycle-23");

    Open(Type::Aeris5);
    EXPECT_FALSE(noticed());
    for (const bool reported : {false, true}) {
        if (reported) {
            StoreMode(1);
            StoreItem({3, 1, 102}, "0");
            StoreItem({4, 1, 102}, "0/0");
        }
        page->Refresh();
        EXPECT_EQ(TellsFlow(), reported);
        EXPECT_EQ(Diagram().Snapshot().At({700, 282}), ColourOf(reported ? Flow::Suction : Flow::Unknown));
        EXPECT_EQ(LampOf(kOilReturnValve).IsShown(), reported);
        EXPECT_EQ(IconOf(IconKind::CompressorBar).IsShown(), reported);
    }
    StoreMode(7);
    page->Refresh();
    EXPECT_FALSE(TellsFlow()) << "no mode that is known";
}

TEST_F(Page, CombinationsAndPackagesHaveTwoSides)
{
    StoreItem({4, 1, 503}, "77");
    Open(Type::Jorin, 2);
    EXPECT_EQ(Diagram().Background(), IDB_CYJORIN_COLD_BK);
    NextOdu();
    EXPECT_EQ(Diagram().Background(), IDB_CYCOOLER_COLD_BK);
    EXPECT_EQ(Text(kEconomiserEev), "77");
    NextOdu();
    EXPECT_EQ(Diagram().Background(), IDB_CYJORIN_COLD_BK);
    g_bCoolerSide = 1; // of the first unit
    page->Refresh();
    for (int step = 0; step < 2; ++step, NextOdu())
        EXPECT_EQ(Diagram().Background(), IDB_CYCOOLER_COLD_BK);
    g_bCoolerSide = 0; // in a playback only the summary tells
    for (const bool cooler : {true, false}) {
        StoreItem({1, 1, 406}, cooler ? "TXT_SET_CONNECT_COOLLER" : "TXT_SET_CONNECT_AERIS");
        page->Refresh();
        EXPECT_EQ(Diagram().Background(), cooler ? IDB_CYCOOLER_COLD_BK : IDB_CYJORIN_COLD_BK);
    }

    StoreItem({1, 1, 204}, "800/900");
    StoreItem({5, 1, 202}, "1");
    StoreItem({5, 2, 202}, "2");
    StoreItem({5, 1, 2002}, "55");
    StoreItem({3, 2, 402}, "1");
    Open(Type::Vizudi, 1);
    EXPECT_EQ(Text(kLowPressure) + " " + Text(kSuction) + " " + Text(kHumidity), "800 1 55");
    EXPECT_EQ(NextOdu(), "Outdoor unit 2");
    EXPECT_EQ(Text(kLowPressure) + " " + Text(kSuction) + " " + Text(kHumidity), "900 2 55");
    EXPECT_EQ(LampOf(kOilLevel).GetBkIndex(), 1);
    Open(Type::Davedu, 2);
    EXPECT_EQ(NextOdu(), "Outdoor unit 1");
}

TEST_F(Page, FollowsAVariantThatIsToldLate)
{
    auto becomes = [&](int type) {
        g_Proto.nModelType = type;
        page->Refresh();
        return Name();
    };
    Open(Type::Aeris5);
    EXPECT_EQ(becomes(52), "CCvVanta5") << "an identification builds the page anew";
    EXPECT_EQ(becomes(71), "CCvVanta5_34HP");
    Open(Type::VantaCDU);
    EXPECT_EQ(becomes(67), "CCvCDUR");
    EXPECT_EQ(becomes(66), "CCvCDUR");
    Open(Type::GHP_III);
    becomes(64);
    EXPECT_EQ(Diagram().Background(), IDB_CYGHP3_HW_COLD_BK);
}

TEST_F(Page, RestsWhileHidden)
{
    StoreItem({4, 1, 402}, "500");
    Open(Type::Aeris5);
    page->Show(false);
    StoreItem({4, 1, 402}, "800");
    page->Refresh();
    EXPECT_EQ(Text(kFan1), "500");
    EXPECT_EQ(IconOf(IconKind::Fan).GetAnimation() + IconOf(IconKind::Accumulator).GetAnimation(), 0);
    page->Show();
    EXPECT_EQ(Text(kFan1), "800");
    EXPECT_EQ(IconOf(IconKind::Fan).GetAnimation(), 150);
    EXPECT_EQ(IconOf(IconKind::Accumulator).GetAnimation(), 700);
}
} // namespace
} // namespace Cycle
