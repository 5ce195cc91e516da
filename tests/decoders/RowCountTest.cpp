#include "common/Messages.h"
#include "decoders/odu/Decoders.h"
#include "proto/ItemPosting.h"
#include "proto/SystemState.h"
#include "tests/support/ModelTypes.h"

#include <gtest/gtest.h>

#include <functional>
#include <set>

namespace
{
using namespace Type;

struct Place {
    int group, section, sub;
};
// clang-format off
constexpr Place kPlaces[] = {{1, 1, 1}, {1, 3, 1}, {1, 3, 2}, {1, 4, 1}, {1, 4, 2}, {1, 5, 1}, {1, 5, 2}, {1, 8, 1},
                             {6, 1, 1}, {8, 1, 1}, {11, 1, 1},
                             {1, 8, 2}, {9, 1, 1}, {10, 1, 1}, {10, 2, 1}, {10, 3, 1}, {10, 3, 2}, {10, 4, 1}};
constexpr std::size_t kDiagnosis = 8, kNoise = 9, kRefrigerantCheck = 10, kFirstOfEngine = 12;
using Counts = std::array<std::size_t, std::size(kPlaces)>;

// Rows that an outdoor unit shows on its own link, by the places above. Section 1 has three values a row.
struct Model {
    std::vector<int> types;
    Counts rows;
    std::size_t diagnosisOnLine = 15; // 0: the model has no indoor-unit line
    bool noiseLabels = true;
    Counts blank = {}; // no page fills these, or a page must tell first how they are read
};
const Model kModels[] = {
    {{Aeris5},                         {11,  9,  8, 6, 6, 20, 17, 4, 43, 26, 14}},
    {{Aeris5_A},                       {11,  9,  4, 6, 6, 19, 17, 4, 43, 26, 14}},
    {{Aeris5_H},                       {11,  9,  6, 6, 6, 19, 17, 4, 43, 26, 14}},
    {{Aeris5_UXC},                     {11,  9,  8, 6, 6, 20, 20, 4, 43, 26, 14}},
    {{Kesto5},                         {11, 10,  7, 6, 6, 19, 17, 4, 43, 26, 13}},
    {{Aeris5_HR},                      {11, 10,  6, 6, 6, 20, 17, 4, 43, 26, 14}},
    {{Kesto5_HR},                      {11, 10,  7, 6, 6, 19, 17, 4, 43, 26, 13}},
    {{NeritIV_A},                      {11, 10,  4, 7, 0, 13, 10, 4, 36, 26}},
    {{VantaJorin},                     {12,  6,  0, 6, 5, 14, 15, 4, 42, 26}, 26, true, {0, 0, 0, 0, 0, 0, 0, 0, 11}},
    {{VantaJorin_R},                   {10,  6,  0, 6, 2, 14, 15, 4, 42, 26}, 26, true, {0, 0, 0, 0, 0, 0, 0, 0, 11}},
    {{QTCShellII, QTCVantaII},         {11,  7,  8, 6, 6, 19, 19, 4, 39, 26}, 15, false},
    {{QTCPixo},                        {11,  5,  5, 7, 1, 16, 10, 4, 39, 26}, 15, false},
    {{SystemBoiler},                   { 9,  3,  1, 5, 2,  7,  6, 4, 27}, 0},
    {{GHP_III},                        {12,  9,  9, 5, 6, 15, 19, 2, 36, 26, 14, 3, 10, 3, 3, 10, 8, 9}, 36},
    {{GHP_III_Beta},                   {12,  9, 10, 5, 6, 12, 19, 2, 36, 26, 14, 3, 10, 3, 3, 10, 8, 9}, 36},
    {{GHP_III_HW},                     {12, 10,  9, 5, 6, 19, 19, 2, 36, 26, 14, 3, 10, 3, 3, 10, 8, 9}, 36},
    {{NeritIV},                        {11,  8,  0, 4, 0,  9,  5, 4, 18}, 7},
    {{NeritIV_HR},                     {11,  9,  0, 4, 0,  9,  5, 4, 18}, 7},
    {{GHP_II},                         {12, 10, 10, 7, 7, 16, 16, 4, 41}, 32},
    {{QTCWater},                       {11,  5,  0, 5, 0, 15,  7, 4, 17}, 0},
    {{QTCVanta},                       {11, 10,  0, 7, 4, 16, 16, 4, 28}, 0},
    {{QTCShell},                       { 9,  8,  1, 6, 1, 14, 16, 4, 28}, 0},
    {{SlimJorin},                      { 9,  4,  0, 7, 0, 10,  4, 4, 34}, 5},
    {{VantaCDU},                       {11,  4,  0, 5, 1,  9,  4, 4, 34}, 5},
    {{NeritS},                         {11,  5,  0, 3, 0,  9,  5, 2,  8}, 8},
    {{NeritII},                        {11,  9,  2, 5, 0, 12,  6, 2,  9}, 9},
    {{NeritII_HR},                     {11,  9,  3, 5, 0, 12,  6, 2,  9}, 9},
    {{Jorin},                          {12,  5,  0, 6, 0, 13,  6, 1, 10}, 10},
    {{QTC},                            {11,  9,  0, 7, 1, 16,  9, 1,  5}, 5, true, {0, 0, 0, 2}},
    {{Turbo2C},                        {11, 10,  9, 6, 4, 16, 12, 0, 37}, 0},
    {{Turbo1C},                        { 9, 10,  2, 6, 0, 10,  6, 0, 37}, 0},
    {{AbsorptionS1, AbsorptionS2},     { 8, 10, 10, 3, 0, 10,  3, 0, 26}, 0},
    {{Absorption2Steam},               { 9, 10, 10, 3, 0, 10,  3, 0, 26}, 0},
    {{AbsorptionM},                    { 8, 10, 10, 3, 0, 10,  3, 0, 26}, 0},
    {{Absorption1Steam, AbsorptionHP}, { 9, 10, 10, 3, 0,  8,  3, 0, 26}, 0},
    {{ScrewAir},                       {12, 10, 10, 4, 0,  8,  6, 0, 24}, 0},
    {{Screw},                          {12, 10,  7, 4, 0,  8,  6, 0, 24}, 0},
};
// clang-format on

class RowCounts : public testing::TestWithParam<int>
{
protected:
    void SetUp() override
    {
        m_model =
            CaseOf(GetParam(), kModels,
                   "Count the rows of its tables in decoders/odu, and enter them in tests/decoders/RowCountTest.cpp: "
                   "kModels.");
        ASSERT_TRUE(m_model);
    }
    void Post(bool iduLink)
    {
        SetMessageTeller([](const std::string&) {});
        ResetState();
        g_ItemQueue.RemoveAll();
        g_Proto.nModelType = GetParam();
        g_Setup.Ref = "R410A";
        g_Setup.bIduLink = iduLink;
        g_System.UnitOfODU = 1;
        MakeDecoder(GetParam())->SetParser({}, Decoder::kAll, Decoder::kAll);

        std::array<std::set<int>, std::size(kPlaces)> labels, values;
        for (ITEM_MSG item; g_ItemQueue.Pop(item);)
            for (std::size_t i = 0; i < std::size(kPlaces); ++i) {
                const Place& at = kPlaces[i];
                if (item.nGroup != at.group || item.nSection != at.section || item.nSub != at.sub || item.nRow < 0 ||
                    (item.text.empty() && item.nGroup == 1))
                    continue;
                if (i == 0 ? item.nColumn % 2 == 0 : item.nColumn == 0)
                    labels[i].insert(item.nCode);
                else if (i == 0 || item.nColumn == 1)
                    values[i].insert(item.nCode);
            }
        for (std::size_t i = 0; i < std::size(kPlaces); ++i) {
            m_labels[i] = labels[i].size();
            m_values[i] = values[i].size();
        }
        SetMessageTeller(nullptr);
        ResetState();
    }

    Counts LabelsOf(Counts rows) const
    {
        if (!m_model->noiseLabels)
            rows[kNoise] = 0;
        return rows;
    }

    Counts ValuesOf(Counts rows) const
    {
        std::ranges::transform(rows, m_model->blank, rows.begin(), std::minus());
        return rows;
    }

    const Model* m_model = nullptr;
    Counts m_labels{}, m_values{};
};

TEST_P(RowCounts, EachRowHasItsLabelAndItsValue)
{
    Post(false);
    EXPECT_EQ(m_labels, LabelsOf(m_model->rows));
    EXPECT_EQ(m_values, ValuesOf(m_model->rows));
}

// What the outdoor unit tells only at its own connector is missing.
TEST_P(RowCounts, OnTheIndoorUnitLine)
{
    Post(true);
    Counts expected = m_model->rows;
    if (m_model->diagnosisOnLine == 0) {
        EXPECT_EQ(m_values, Counts{});
        return;
    }
    expected[kDiagnosis] = m_model->diagnosisOnLine;
    EXPECT_EQ(m_labels, LabelsOf(expected));
    std::fill(expected.begin() + kFirstOfEngine, expected.end(), 0);
    expected[kNoise] = expected[kRefrigerantCheck] = 0;
    EXPECT_EQ(m_values, ValuesOf(expected));
}

// Of the earlier series no outdoor values are known.
INSTANTIATE_TEST_SUITE_P(Models, RowCounts, testing::ValuesIn(TypesThat([](const ModelType& model) {
                             return model.ShowsOutdoorValues();
                         })),
                         [](const auto& type) { return "Type" + std::to_string(type.param); });
} // namespace
