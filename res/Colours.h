#pragma once

#include "platform/ui/Geometry.h"

// The colours of the program. The painters of its pictures and the windows that stand on them share these.

namespace Look
{
constexpr Colour kGround = 0xD5D5D5; // windows
constexpr Colour kPage = 0xF2F2F2;   // pages and panels: radios, switches and icons stand on it
constexpr Colour kLabel = 0xEAEDED;  // label cells
constexpr Colour kValue = 0xFFFFFF;  // value cells and fields
constexpr Colour kLine = 0xCACACA;   // between cells, around panels
constexpr Colour kEdge = 0xA6A6A6;   // around buttons, boxes and drop lists

constexpr Colour kTitle = 0x363636; // title bars: the close and minimise buttons stand on it
constexpr Colour kDark = 0x474747;  // windows with grids and logs
constexpr Colour kButton = 0x606060;
constexpr Colour kButtonHover = 0x7C7C7C;

constexpr Colour kText = 0x474747;
constexpr Colour kQuiet = 0x727272;
constexpr Colour kDisabled = 0xB9B9B9;
constexpr Colour kDisabledGround = 0xE4E4E4;

constexpr Colour kAccent = kHighlightColour;
constexpr Colour kAccentDark = 0xC20072;  // pressed, under white words
constexpr Colour kAccentLight = 0xFCD9EC; // pressed, under dark words

constexpr Colour kCool = 0x1B7FCC;
constexpr Colour kHeat = 0xE2541B;
constexpr Colour kWind = 0x1F9A83;
constexpr Colour kGood = 0x2B9E4B;
constexpr Colour kAlert = 0xE00020;
constexpr Colour kWarning = 0xF0A000;

// What pipes and vessels of a circuit hold.
constexpr Colour kHotGas = 0xDC3A2C, kLiquid = 0xF29A16, kSuction = 0x216FD2, kOil = 0x8B6B3A;
} // namespace Look
