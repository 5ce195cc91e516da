#include "decoders/sections/NoiseBands.h"

#include "proto/ItemTable.h"

namespace
{
constexpr Table kNoise{Group::Noise};
constexpr const char* kBands[] = {"25F",   "31.5F", "40F",   "50F",   "63F",   "80F",   "100F",  "125F",   "160F",
                                  "200F",  "250F",  "315F",  "400F",  "500F",  "630F",  "800F",  "1000F",  "1250F",
                                  "1600F", "2000F", "2500F", "3150F", "4000F", "5000F", "6300F", "Overall"};
} // namespace

void NoiseBands::Decode(FrameBytes frame)
{
    constexpr int kFirst = 4, kCheck = 2;
    for (std::size_t i = 0; i < m_level.size(); ++i)
        if (kFirst + int(i) < frame.size() - kCheck)
            m_level[i] = frame[kFirst + int(i)];
}

void NoiseBands::Post() const
{
    int row = 0;
    for (int level : m_level)
        PostCell(kNoise, ++row * 100 + 2, kWhole.kind, level == kUnknown ? Literal("-") : D(level));
}

void NoiseBands::PostLabels()
{
    int row = 0;
    for (const char* band : kBands)
        PostLabel(kNoise, ++row * 100 + 1, kBare, band);
}
