#include "common/Capacity.h"

#include <span>

namespace
{
struct Rating {
    int code;
    double kw;
};

constexpr Rating kSingle[] = {
    {4, 1.2},   {5, 1.5},    {7, 2.0},    {8, 2.3},    {9, 2.3},    {10, 3.0},   {12, 3.2},   {14, 4.0},  {15, 4.4},
    {17, 5.0},  {18, 5.2},   {20, 5.9},   {21, 6.0},   {24, 7.2},   {28, 8.3},   {30, 8.8},   {31, 9.0},  {36, 10.5},
    {38, 11.0}, {41, 12.0},  {42, 12.3},  {48, 14.1},  {54, 16.0},  {60, 17.6},  {75, 22.0},  {78, 23.0}, {90, 26.0},
    {96, 29.0}, {100, 30.0}, {120, 35.0}, {150, 44.0}, {180, 53.0}, {210, 62.0}, {240, 70.0},
};

constexpr Rating kShowcase[] = {
    {5, 1.5}, {10, 2.9}, {15, 4.4}, {20, 5.8}, {23, 7.3}, {30, 8.8}, {36, 10.5},
};

constexpr Rating kIduAlternative[] = {
    {4, 1.2},   {5, 1.7},   {6, 1.8},   {7, 2.2},   {8, 2.2},   {9, 2.8},   {10, 2.9},  {11, 3.2},   {12, 3.6},
    {13, 3.9},  {14, 4.0},  {15, 4.5},  {16, 4.9},  {17, 5.1},  {18, 5.6},  {20, 6.0},  {21, 6.2},   {22, 6.2},
    {23, 6.6},  {24, 7.1},  {25, 7.2},  {28, 8.2},  {30, 9.0},  {31, 9.0},  {36, 10.6}, {38, 11.0},  {42, 12.3},
    {44, 13.0}, {48, 14.1}, {54, 15.8}, {60, 17.4}, {75, 23.0}, {76, 22.4}, {96, 28.0}, {100, 30.0}, {152, 46.4},
};

constexpr Rating kIduStandard[] = {
    {4, 1.2},   {5, 1.6},   {7, 2.0},   {8, 2.3},   {9, 2.3},   {10, 2.9},  {11, 3.2},   {12, 3.2},
    {14, 4.0},  {15, 4.0},  {16, 4.9},  {17, 5.1},  {18, 5.2},  {20, 5.8},  {21, 6.0},   {22, 6.0},
    {24, 7.2},  {28, 8.3},  {30, 8.7},  {31, 9.0},  {36, 10.0}, {38, 11.0}, {42, 13.0},  {44, 13.0},
    {48, 14.5}, {54, 15.8}, {60, 17.4}, {75, 23.0}, {76, 25.2}, {96, 29.0}, {100, 30.0}, {152, 46.4},
};

std::span<const Rating> Ratings(CapacityTable table)
{
    switch (table) {
    case CapacityTable::Single:
        return kSingle;
    case CapacityTable::Showcase:
        return kShowcase;
    case CapacityTable::IduAlternative:
        return kIduAlternative;
    case CapacityTable::IduStandard:
        return kIduStandard;
    }
    return {};
}
} // namespace

double CapacityKw(CapacityTable table, int code)
{
    for (const Rating& rating : Ratings(table))
        if (rating.code == code)
            return rating.kw;
    return 0;
}
