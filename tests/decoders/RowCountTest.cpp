#include "common/Messages.h"
#include "decoders/odu/Decoders.h"
#include "proto/ItemPosting.h"
#include "proto/SystemState.h"

#include <gtest/gtest.h>

#include <set>

namespace
{
struct Place {
    int group, section, sub;
};
constexpr Place kPlaces[] = {{1, 1, 1}, {1, 3, 1}, {1, 3, 2}, {1, 4, 1}, {1, 4, 2}, {1, 5, 1},
                             {1, 5, 2}, {1, 8, 1}, {6, 1, 1}, {8, 1, 1}, {11, 1, 1}};
constexpr std::size_t kDiagnosis = 8, kNoise = 9, kRefrigerantCheck = 10;
using Counts = std::array<std::size_t, std::size(kPlaces)>;

// Rows that an outdoor unit shows on its own link, by the places above. Section 1 has three values a row.
struct Model {
    int type;
    Counts rows;
};
constexpr Model kModels[] = {
    {53, {11, 9, 8, 6, 6, 20, 17, 4, 43, 26, 14}},  {54, {11, 9, 4, 6, 6, 19, 17, 4, 43, 26, 14}},
    {56, {11, 9, 6, 6, 6, 19, 17, 4, 43, 26, 14}},  {71, {11, 9, 8, 6, 6, 20, 20, 4, 43, 26, 14}},
    {57, {11, 10, 7, 6, 6, 19, 17, 4, 43, 26, 13}}, {52, {11, 10, 6, 6, 6, 20, 17, 4, 43, 26, 14}},
    {58, {11, 10, 7, 6, 6, 19, 17, 4, 43, 26, 13}},
};

class RowCounts : public testing::TestWithParam<Model>
{
protected:
    void Post(bool iduLink)
    {
        SetMessageTeller([](const std::string&) {});
        ResetState();
        g_ItemQueue.RemoveAll();
        g_Proto.nModelType = GetParam().type;
        g_Setup.Ref = "R410A";
        g_Setup.bIduLink = iduLink;
        g_System.UnitOfODU = 1;
        MakeDecoder(GetParam().type)->SetParser({}, Decoder::kAll, Decoder::kAll);

        std::array<std::set<int>, std::size(kPlaces)> labels, values;
        for (ITEM_MSG item; g_ItemQueue.Pop(item);)
            for (std::size_t i = 0; i < std::size(kPlaces); ++i) {
                const Place& at = kPlaces[i];
                if (item.nGroup != at.group || item.nSection != at.section || item.nSub != at.sub || item.nRow < 0 ||
                    item.text.empty())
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

    Counts m_labels{}, m_values{};
};

TEST_P(RowCounts, EachRowHasItsLabelAndItsValue)
{
    Post(false);
    EXPECT_EQ(m_labels, GetParam().rows);
    EXPECT_EQ(m_values, GetParam().rows);
}

// What the outdoor unit tells only at its own connector is missing.
TEST_P(RowCounts, OnTheIndoorUnitLine)
{
    Post(true);
    Counts expected = GetParam().rows;
    expected[kDiagnosis] = 15;
    EXPECT_EQ(m_labels, expected);
    expected[kNoise] = expected[kRefrigerantCheck] = 0;
    EXPECT_EQ(m_values, expected);
}

INSTANTIATE_TEST_SUITE_P(Models, RowCounts, testing::ValuesIn(kModels),
                         [](const auto& model) { return "Type" + std::to_string(model.param.type); });
} // namespace
