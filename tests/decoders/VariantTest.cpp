#include "decoders/odu/Decoders.h"
#include "platform/core/Clock.h"
#include "proto/Checks.h"
#include "proto/FrameCodes.h"
#include "proto/ItemPosting.h"
#include "proto/LinkState.h"
#include "proto/Model.h"
#include "proto/UnitReports.h"
#include "tests/support/ModelTypes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <utility>
#include <vector>

// A variant that has just started tells 0 as its sub-model, as the plain model does for good.
TEST(Variants, HaveFiveMinutesToNameThemselves)
{
    ManualClock clock;
    SetClock(&clock);
    for (const int type : {Type::Aeris5_A, Type::Aeris5_H, Type::VantaJorin_R}) {
        SCOPED_TRACE(type);
        ResetState();
        SetModelByName(GetModelType(type).family, GetModelType(type).model);
        const auto decoder = MakeDecoder(type);
        const auto tellNothingFor = [&](int seconds) {
            for (int n = 0; n < seconds; ++n) {
                const std::array<std::uint8_t, 8> frame = {2, 8, crc16::kSubModel, 100, 0, 0, 0, 0};
                g_IdentifyCount = 0; // it is asked after each round of data
                decoder->DecodeCommandPage(Bytes(frame), crc16::kSubModel, 0);
                clock.Advance(1000);
            }
            return g_Proto.nModelType;
        };
        EXPECT_EQ(tellNothingFor(290), type);
        BeginGap(); // its power was off once more
        EXPECT_EQ(tellNothingFor(290), type);
        EXPECT_EQ(tellNothingFor(20), type == Type::VantaJorin_R ? Type::VantaJorin : Type::Aeris5);
    }
    ResetState();
}

namespace
{
// What stands on the pages of the outdoor unit: labels by their key, of the values only whether there is one.
using Shown = std::map<std::array<int, 4>, std::string>;

void TakeItems(Shown& shown)
{
    for (ITEM_MSG item; g_ItemQueue.Pop(item);) {
        if (item.nGroup != 1 || item.nSection == 6 || item.nSection == 7)
            continue;
        const bool label = item.nSection == 1 ? item.nColumn % 2 == 0 : item.nColumn == 0;
        const std::array place{item.nSection, item.nSub, item.nRow, item.nColumn};
        shown.erase(place);
        if (!item.text.empty())
            shown[place] = label ? item.text : "value";
    }
}

std::unique_ptr<Decoder> MakeUnit(int type, Shown& shown)
{
    ResetState();
    g_ItemQueue.RemoveAll();
    g_Setup.Ref = "R410A";
    g_System.UnitOfODU = 1;
    SetModelByName(GetModelType(type).family, GetModelType(type).model);
    auto decoder = MakeDecoder(type);
    decoder->SetParser({}, Decoder::kAll, Decoder::kAll);
    shown.clear();
    TakeItems(shown);
    return decoder;
}

struct Word { // a byte by which a unit may tell its variant
    int page, place, value;
    int length = 89;
};

std::vector<Word> AllWords()
{
    std::vector<Word> words;
    for (int value = 1; value < 256; ++value)
        words.push_back({10, 4, value});
    words.insert(words.end(), {{12, 78, 0xC0, 90}, {12, 4, 0x80}});
    for (int place = 5; place < 15; ++place)
        words.push_back({11, place, 1});
    return words;
}

// The types that the pages of a unit tell apart, the plain model first. No page changes any other type.
const std::vector<int> kToldByPages[] = {
    {Type::Aeris5, Type::Aeris5_A, Type::Aeris5_H, Type::Aeris5_UXC},
    {Type::VantaJorin, Type::VantaJorin_R},
    {Type::GHP_III, Type::GHP_III_Beta, Type::GHP_III_HW},
};

bool MayBecome(int type, int other)
{
    return std::ranges::any_of(kToldByPages, [&](const std::vector<int>& types) {
        return std::ranges::count(types, type) && std::ranges::count(types, other);
    });
}
} // namespace

// The engineer has chosen the plain model, and the unit tells later which one it is. Then the pages are those of a unit
// that was known from the start: no row of the other model stays. A type that is no such variant stays what it is.
TEST(Variants, ThatNameThemselvesLateShowTheirOwnRowsOnly)
{
    std::set<std::pair<int, int>> seen;
    for (const int type : TypesThat([](const ModelType& model) {
             return model.ShowsOutdoorValues() &&
                    (model.protocol.framing == Framing::Crc16 || model.protocol.framing == Framing::Crc16Low);
         })) {
        Shown shown;
        auto decoder = MakeUnit(type, shown);
        for (const Word& word : AllWords()) {
            std::vector<std::uint8_t> frame = {2, std::uint8_t(word.length), std::uint8_t(word.page), 100};
            frame.resize(std::size_t(word.length) + 2);
            frame[std::size_t(word.place)] = std::uint8_t(word.value);
            for (int time = 0; time < 2; ++time) // one frame may be spoilt
                decoder->DecodeCommandPage(Bytes(frame), word.page, 0);
            const int now = g_Proto.nModelType;
            if (now == type)
                continue;
            if (!MayBecome(type, now)) {
                const ModelType& model = GetModelType(type);
                ADD_FAILURE() << "A page turns type " << type << ", " << model.family << "/" << model.model
                              << ", into type " << now
                              << ". With a product code of its own it needs a protocol of its own, and a decoder that "
                                 "keeps the type: decoders/odu/Decoders.cpp. If only its pages name it, enter it in "
                                 "tests/decoders/VariantTest.cpp: kToldByPages.";
                break;
            }
            if (seen.insert({type, now}).second) {
                SCOPED_TRACE(std::to_string(type) + " becomes " + std::to_string(now));
                decoder->SetParser({}, Decoder::kAll, Decoder::kAll);
                TakeItems(shown);
                Shown fresh;
                MakeUnit(now, fresh);
                EXPECT_EQ(shown, fresh);
            }
            decoder = MakeUnit(type, shown);
        }
    }
    for (const std::vector<int>& types : kToldByPages)
        for (const int variant : types)
            EXPECT_TRUE(variant == types[0] || seen.contains({types[0], variant}))
                << types[0] << " never became " << variant;
    ResetState();
}
