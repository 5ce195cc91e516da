#include "ztlib/ZtDraw.h"

#include "platform/core/Text.h"

#include <algorithm>

int ZtCalcPointFont(int points)
{
    return points < 1 ? 0 : Font{.points = points}.Pixels();
}

Size ZtCalcText(std::string_view text, unsigned align, const Font& font)
{
    std::string line(text);
    if (align & kAlignOneLine)
        std::ranges::replace(line, '\n', ' ');
    return MeasureText(line, font);
}

Font ZtFittingFont(std::string_view text, Font font, int width)
{
    while (font.points > 6 && MeasureText(text, font).width > width)
        --font.points;
    return font;
}

std::string ZtShortenText(std::string_view text, const Font& font, int width)
{
    if (MeasureText(text, font).width <= width)
        return std::string(text);
    const auto cut = [text](std::size_t characters) { return std::string(FirstChars(text, characters)) + "\u2026"; };
    std::size_t characters = 0;
    while (characters < text.size() && MeasureText(cut(characters + 1), font).width <= width)
        ++characters;
    return cut(characters);
}

void ZtDrawBorder(Canvas& canvas, Rect rect, int width, Colour colour)
{
    canvas.Frame(rect, width, colour);
}

void ZtFillRect(Canvas& canvas, Rect rect, Colour colour, const Rect* exclude)
{
    if (exclude)
        canvas.FillAround(rect, *exclude, colour);
    else
        canvas.Fill(rect, colour);
}

Picture ZtCopyBitmap(const Picture& source, Size size, Point from)
{
    const Rect part = {from.x, from.y, source.Extent().width, source.Extent().height};
    if (part.Empty() || size.width < 1 || size.height < 1)
        return {};
    Picture copy(size, source.Scale());
    Canvas(copy).Stretch(source, part, Rect::At({}, size));
    return copy;
}

int ZtGetCharCount(std::string_view text, std::string_view set)
{
    int count = 0;
    while (!text.empty()) {
        const std::string_view character = FirstChars(text, 1);
        count += set.find(character) != set.npos;
        text.remove_prefix(character.size());
    }
    return count;
}

ZtFilePath ZtSplitFilePath(std::string_view path)
{
    // Without a folder a drive may still stand before the name.
    std::size_t end = path.find_last_of("\\/");
    if (end == path.npos)
        end = path.find(':');
    const std::string_view name = path.substr(end + 1); // npos + 1 is the beginning
    const std::size_t dot = std::min(name.rfind('.'), name.size());
    return {std::string(path.substr(0, end + 1)), std::string(name.substr(0, dot)), std::string(name.substr(dot))};
}
