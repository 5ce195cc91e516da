#include "proto/ModelTable.h"

#include "platform/core/Text.h"
#include "tests/support/IdentityFrame.h"

#include <gtest/gtest.h>

#include <set>
#include <string>

namespace
{
// "3 12-14" for the types that pass the test.
std::string TypesWith(bool (*passes)(const ModelType&))
{
    std::string list;
    for (int type = 0; type < kModelTypes; ++type) {
        if (!passes(GetModelType(type)))
            continue;
        const int first = type;
        while (type + 1 < kModelTypes && passes(GetModelType(type + 1)))
            ++type;
        list += (list.empty() ? "" : " ") + std::to_string(first);
        if (type > first)
            list += "-" + std::to_string(type);
    }
    return list;
}

template <Feature F>
bool Has(const ModelType& model)
{
    return model.Has(F);
}
} // namespace

TEST(ModelTable, NamesLeadToTheirTypeAndBack)
{
    std::set<std::string> names;
    for (int type = 0; type < kModelTypes; ++type) {
        const ModelType& model = GetModelType(type);
        if (type == 2 || type == 8 || type == 9) {
            EXPECT_FALSE(model.Exists());
            continue;
        }
        ASSERT_TRUE(model.Exists()) << type;
        EXPECT_TRUE(names.insert(std::string(model.family) + "/" + model.model).second) << type;
        EXPECT_EQ(type, FindModelType(" " + ToLower(model.family) + "\t", ToUpper(model.model) + "  "));
    }

    const struct {
        const char* family;
        const char* model;
        int type;
    } cases[] = {
        {"Aeris H/P", "Aeris 5", Type::Aeris5},
        {"Aeris Kesto", "Aeris 5", Type::Kesto5},
        {"Aeris H/R", "Aeris V HR", Type::Aeris5_HR},
        {"Aeris Pixo", "Pixo", Type::Pixo},
        {"Aeris Jorin", "Jorin", Type::Jorin},
        {"GHP", "GHP III", Type::GHP_III},
        {"Chiller", "Turbo Chiller", Type::Turbo1C},
        {"Aeris H/R", "Aeris II HR", -1},
        {"Aeris H/P", "Aeris 5 HR", -1},
        {"Aeris RHP", "Aeris 5", -1},
        {"Aeris H/P", "", -1},
        {"", "", -1},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.type, FindModelType(c.family, c.model)) << c.family << "/" << c.model;
}

TEST(ModelTable, NumbersWithoutAModelAreHarmless)
{
    for (int type : {-1, 2, 8, 9, kModelTypes, 255, -2147483647}) {
        const ModelType& model = GetModelType(type);
        EXPECT_FALSE(model.Exists()) << type;
        EXPECT_EQ((UnitCounts{0, 0, 0}), model.Limit({4, 64, 16})) << type;
        EXPECT_EQ(2400, model.Baud()) << type;
        EXPECT_STREQ("", model.ManualFolder()) << type;
        EXPECT_FALSE(model.Has(Feature(0xFFFFFFFF))) << type;
    }
}

TEST(ModelTable, UnitCountsStayWithinTheModel)
{
    EXPECT_EQ((UnitCounts{4, 64, 0}), GetModelType(Type::Aeris5).Limit({9, 99, 5}));
    EXPECT_EQ((UnitCounts{1, 1, 0}), GetModelType(Type::Aeris5).Limit({0, -3, -1}));
    EXPECT_EQ((UnitCounts{3, 50, 16}), GetModelType(Type::NeritII_HR).Limit({4, 64, 20}));
    EXPECT_EQ((UnitCounts{1, 1, 0}), GetModelType(Type::PackageS).Limit({2, 12, 1}));
    EXPECT_EQ((UnitCounts{2, 12, 3}), GetModelType(Type::Aeris5_HR).Limit({2, 12, 3}));
}

// The rows name a controller's protocol and groups of features. Here the same facts stand the other way round, by what
// they decide. TitleBarTest.cpp has those that only open an item of a menu.
TEST(ModelTable, TypesByWhatTheyDo)
{
    using M = const ModelType&;
    const struct {
        const char* what;
        bool (*passes)(M);
        const char* types;
    } cases[] = {
        {"link at 9600 baud", [](M m) { return m.Baud() == 9600; }, "31 49-64 68-71"},
        {"link at 19200 baud", [](M m) { return m.Baud() == 19200; }, "38-47"},
        {"10-bit readings", [](M m) { return m.HasTenBitReadings(); }, "49-62 68-71"},
        {"probe of the indoor-unit line", [](M m) { return m.protocol.iduLine == IduLine::Packets; },
         "23 25 30 52-54 56-58 71"},
        {"identified anew on the outdoor-unit link only",
         [](M m) { return m.protocol.firstRequest == FirstRequest::Page100OduLink; }, "23-26 30 32-36"},
        {"controllers that ask by themselves",
         [](M m) { return m.Exists() && m.protocol.firstRequest == FirstRequest::None; }, "0-1 3-7 10-22 37 66-67"},
        {"black box within 1500 ticks", [](M m) { return m.BlackBoxTicks() == 1500; }, "23-36 48 63-65"},
        {"heat-recovery units", [](M m) { return m.most.hru > 0; }, "7 21 25 35-36 52 58"},
        {"no window for the indoor units", [](M m) { return m.Exists() && m.protocol.iduWindow == IduWindow::None; },
         "10-11 13 15-16 27-29 38-47 55 61 66-67 70"},
        {"commands to indoor units", Has<Feature::TakesCommands>, "0-1 3-7 12 14 16-65 68-71"},
        {"report item", Has<Feature::ReportItem>, "0-1 12 18 21-23 25 30-32 35 52-54 56-58 63 71"},
        {"information before the report", Has<Feature::InfoBeforeReport>, "31 52-54 56-58 63-64 71"},
        {"report that can be read", Has<Feature::Report>, "0-1 3-7 18 26-29 31-35 49-61 63-64 68-71"},
        {"black box that can be read", Has<Feature::BlackBox>, "0-1 3-7 18 26-29 31-36 48-65 68-71"},
        {"compact trend graphs", Has<Feature::CompactTrends>, "10-13 15 37 66-67"},
        {"compact detail graphs", Has<Feature::CompactAxes>, "12-13 15 37"},
        {"capacity of single units", Has<Feature::SingleCapacity>, "10-13 15 66-67"},
        {"water and room at once", Has<Feature::WaterAndRoom>, "4 32-33 35 37 51-53 57-58 71"},
        {"no manual", [](M m) { return m.Exists() && !*m.ManualFolder(); }, "34 59-60 70"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.types, TypesWith(c.passes)) << c.what;
}

TEST(ModelTable, IdentityFrames)
{
    const struct {
        int page, product;
        std::vector<int> units;
        int idus, hrus;
        int type;
        UnitCounts counts;
    } cases[] = {
        {100, 1, {0, 1}, 12, 9, Type::AerisIV, {2, 12, 0}},
        {100, 30, {0, 1, 2, 3}, 64, 16, Type::AerisIV_HR, {4, 64, 16}},
        {100, 40, {0}, 5, 0, Type::GHP_II, {1, 5, 0}},
        {100, 75, {0}, 1, 0, Type::QTCShell, {1, 1, 0}}, // the same product code means another model on each page
        {11, 75, {0, 2, 3}, 1, 0, Type::QTCShellII, {1, 1, 0}}, // two modules at most: what stands behind them are no
                                                                // units
        {11, 105, {0, 1}, 20, 0, Type::VantaJorin, {2, 20, 0}},
        {11, 130, {0, 2}, 200, 0, Type::Aeris5, {3, 64, 0}}, // slave 1 has no power, and slave 2 is to be seen
        {11, 135, {0}, 3, 0, Type::Kesto5, {1, 3, 0}},
        {11, 155, {}, 0, 3, Type::Kesto5_HR, {0, 0, 3}}, // it still counts
    };
    for (const auto& c : cases) {
        const auto frame = IdentityFrame(c.page, c.product, c.units, c.idus, c.hrus);
        const auto identity = ReadIdentityFrame(frame);
        ASSERT_TRUE(identity) << c.page << " " << c.product;
        EXPECT_EQ(c.type, identity->type);
        EXPECT_EQ(c.counts, identity->counts) << c.page << " " << c.product;
        EXPECT_FALSE(ReadIdentityFrame(std::span(frame).first(frame.size() - 1)));
    }

    auto frame = IdentityFrame(100, 1, {0}, 12, 0);
    EXPECT_EQ(ReadIdentityFrame(frame, {1, 9, 0})->counts.idu, 12);
    EXPECT_EQ(ReadIdentityFrame(frame, {1, 13, 0})->counts.idu, 13) << "one has no power, and is not counted";
    EXPECT_EQ(ReadIdentityFrame(IdentityFrame(100, 1, {0}, 0, 0), {1, 3, 0})->counts.idu, 0) << "it still counts";
    frame[0] = 3;
    EXPECT_FALSE(ReadIdentityFrame(frame));
    EXPECT_FALSE(ReadIdentityFrame(IdentityFrame(100, 2, {0}, 12, 0)));  // unknown product
    EXPECT_FALSE(ReadIdentityFrame(IdentityFrame(11, 1, {0}, 12, 0)));   // known on the other page
    EXPECT_FALSE(ReadIdentityFrame(IdentityFrame(12, 130, {0}, 12, 0))); // another page
    EXPECT_FALSE(ReadIdentityFrame({}));
}

TEST(ModelTable, ListsOfTheModelDialog)
{
    using Names = std::vector<std::string_view>;
    EXPECT_EQ((Names{"Aeris H/P", "Aeris H/R", "Aeris Kesto", "Aeris Nerit", "Aeris S", "GHP", "Chiller", "Mareno V",
                     "Single&Multi", "Refrigeration"}),
              OfferedFamilies(false, MTYPE_NONE));
    EXPECT_EQ((Names{"Aeris 5", "Aeris IV", "Aeris III", "Aeris II m+m", "Aeris II m+s"}),
              OfferedModels("Aeris H/P", false, MTYPE_NONE));
    EXPECT_TRUE(OfferedModels("Aeris RHP", true, 53).empty());
    EXPECT_TRUE(OffersIduLine("Aeris Nerit"));
    EXPECT_FALSE(OffersIduLine("Chiller"));

    // Whatever is connected, it is in the lists, once, and every entry can be chosen.
    for (bool korean : {true, false}) {
        for (int type = -1; type < kModelTypes; ++type) {
            int found = 0;
            for (std::string_view family : OfferedFamilies(korean, type)) {
                const Names models = OfferedModels(family, korean, type);
                EXPECT_FALSE(models.empty()) << family;
                for (std::string_view model : models) {
                    const int offered = FindModelType(family, model);
                    EXPECT_TRUE(GetModelType(offered).Exists()) << family << "/" << model;
                    found += offered == type;
                }
            }
            EXPECT_EQ(GetModelType(type).Exists() ? 1 : 0, found) << type;
        }
    }
}
