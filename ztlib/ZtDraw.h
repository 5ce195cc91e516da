#pragma once

#include "platform/ui/Canvas.h"

#include <string>
#include <string_view>

// Small helpers that windows share, beside what Canvas offers.

// Height in pixels of a font of this size; 0 below 1 point.
int ZtCalcPointFont(int points);
// How much room a text takes. With kAlignOneLine line feeds count as blanks.
Size ZtCalcText(std::string_view text, unsigned align, const Font& font);
// This font, or a smaller one in which the text finds room; below 6 points nobody could read it.
Font ZtFittingFont(std::string_view text, Font font, int width);
// The text, or as much of it as finds room before "…".
std::string ZtShortenText(std::string_view text, const Font& font, int width);
// width > 0: a frame just inside the rectangle, < 0: just outside.
void ZtDrawBorder(Canvas& canvas, Rect rect, int width, Colour colour);
void ZtFillRect(Canvas& canvas, Rect rect, Colour colour, const Rect* exclude = nullptr);
// A new picture of this size with all of the source from `from` on, stretched. Empty when there is nothing to copy.
Picture ZtCopyBitmap(const Picture& source, Size size, Point from = {});

// How many characters of the text occur in the set.
int ZtGetCharCount(std::string_view text, std::string_view set);

// "C:\\Data\\a.b.csv": folder "C:\\Data\\", name "a.b", extension ".csv".
struct ZtFilePath {
    std::string folder, name, extension;
};
ZtFilePath ZtSplitFilePath(std::string_view path);
