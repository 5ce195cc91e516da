#include "res/Paint.h"

#include "common/TextTable.h"
#include "ztlib/ZtDraw.h"

#include <cstdlib>

using namespace Look;

void Words(Canvas& canvas, Rect place, const char* key, Font font, Colour colour, unsigned align)
{
    const std::string& text = GetText(key);
    canvas.Text(place, text, ZtFittingFont(text, font, place.Width()), colour, align);
}

// ---- Buttons

void DarkButton(Canvas& canvas, const PictureFace& face)
{
    const Rect r = face.place;
    canvas.Fill(r, face.state == 'P' ? kAccentDark : face.state == 'H' ? kButtonHover : kButton);
    if (face.state == 'H')
        canvas.Fill({r.left, r.bottom - 3, r.right, r.bottom}, kAccent);
}

Colour ButtonBox(Canvas& canvas, const PictureFace& face, Colour accent, Colour icon)
{
    const bool filled = face.state == 'P' || face.state == 'C', disabled = face.state == 'D';
    canvas.Fill(face.place, filled ? accent : disabled ? kDisabledGround : kValue);
    if (!filled)
        canvas.Frame(face.place, face.state == 'H' ? 2 : 1, face.state == 'H' ? accent : disabled ? kLine : kEdge);
    return filled ? kWhite : disabled ? kDisabled : face.state == 'H' ? accent : icon;
}

void LightButton(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, face.state == 'P' ? kAccentLight : kValue);
    canvas.Frame(face.place, face.state == 'H' ? 2 : 1, face.state == 'N' ? kEdge : kAccent);
}

void OkButton(Canvas& canvas, const PictureFace& face)
{
    DarkButton(canvas, face);
    Words(canvas, face.place, "TXT_BTN_OK", {Face::Sans, 10, 700}, kWhite);
}

void CancelButton(Canvas& canvas, const PictureFace& face)
{
    DarkButton(canvas, face);
    Words(canvas, face.place, "TXT_BTN_CANCEL", {Face::Sans, 10, 700}, kWhite);
}

// ---- Boxes to tick

void CheckBox(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, face.state == 'C' ? kAccent : face.state == 'D' ? kDisabledGround : kValue);
    if (face.state == 'C')
        Icons::Tick(Centred(canvas, face.place, face.place.Height() - 4, kWhite));
    else
        canvas.Frame(face.place, 1, face.state == 'D' ? kLine : 0x808080);
}

void Radio(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, kPage);
    const double x = face.place.left, y = face.place.top, size = face.place.Height();
    const Colour ring = face.state == 'C' ? kAccent : face.state == 'D' ? kLine : 0x808080;
    canvas.Ellipse(x + 0.5, y + 0.5, size - 1, size - 1, ring);
    const double line = face.state == 'C' ? 2 : 1.2;
    canvas.Ellipse(x + 0.5 + line, y + 0.5 + line, size - 1 - 2 * line, size - 1 - 2 * line,
                   face.state == 'D' ? kDisabledGround : kValue);
    if (face.state == 'C')
        canvas.Ellipse(x + size / 2 - 3.2, y + size / 2 - 3.2, 6.4, 6.4, kAccent);
}

void Switch(Canvas& canvas, const PictureFace& face)
{
    const double x = face.place.left, y = face.place.top, width = face.place.Width(), height = face.place.Height();
    canvas.Fill(face.place, kPage);
    const bool on = face.state == 'C', disabled = face.state == 'D';
    canvas.RoundRect(x + 1, y + 1, width - 2, height - 2, height / 2 - 1,
                     on         ? kAccent
                     : disabled ? 0xDADADA
                                : 0x8E8E8E);
    const double knob = height - 6;
    canvas.Ellipse(on ? x + width - 3 - knob : x + 3, y + 3, knob, knob, disabled ? kPage : kWhite);
}

// ---- Drop lists and menus

void DropList(Canvas& canvas, const PictureFace& face)
{
    const bool open = face.state == 'O', hover = face.state == 'H';
    canvas.Fill(face.place, open ? kDark : kValue);
    canvas.Frame(face.place, hover ? 2 : 1, open ? kDark : hover ? kAccent : kEdge);
    const Rect arrow = {face.place.right - 17, face.place.top, face.place.right - 2, face.place.bottom};
    (open ? Icons::Up : Icons::Down)(Centred(canvas, arrow, 9, open ? kWhite : hover ? kAccent : kQuiet));
}

void MenuTitle(Canvas& canvas, const PictureFace& face)
{
    const bool hover = face.state == 'H', open = face.state == 'O';
    canvas.Fill(face.place, hover ? kWhite : open ? kButton : kTitle);
    // Each title covers the last four pixels of the one before.
    const Rect arrow = {face.place.right - 17, face.place.top, face.place.right - 6, face.place.bottom};
    (open ? Icons::Up : Icons::Down)(Centred(canvas, arrow, 7,
                                             hover               ? kAccent
                                             : open              ? kWhite
                                             : face.state == 'D' ? 0x5E5E5E
                                                                 : 0x9C9C9C));
}

// ---- Tabs

void Tab(Canvas& canvas, const PictureFace& face)
{
    const Rect r = face.place;
    const bool active = face.state == 'A';
    canvas.Fill(r, active ? kValue : 0xE3E3E3);
    canvas.Frame(r, 1, kLine);
    canvas.Fill({r.left, r.bottom - (active ? 3 : 1), r.right, r.bottom}, active ? kAccent : kEdge);
}

void TabGround(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, kValue);
    canvas.Frame(face.place, 1, kLine);
    canvas.Fill({face.place.left, face.place.bottom - 3, face.place.right, face.place.bottom}, kAccent);
}

// ---- Fields and bars

void Field(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, kValue);
    canvas.Frame(face.place, 1, kEdge);
}

void DarkField(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, 0x2E2E2E);
    canvas.Frame(face.place, 1, kButtonHover);
}

void Trough(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, 0x262626);
    canvas.Frame(face.place, 1, kButtonHover);
}

void FullBar(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, kAccent);
}

void Slider(Canvas& canvas, const PictureFace& face)
{
    // The thumb stands one pixel below the upper edge of the track, and its middle on the groove.
    struct Bands {
        int number, track, thumb, start, length;
        bool gauge;
    };
    constexpr Bands kBands[] = {
        {IDB_BUFTIME_SLIDER, 25, 19, 10, 276, true},
        {IDB_VIEWTIME_SLIDER, 15, 19, 10, 276, false},
        {IDB_DFILE_SLIDER, 15, 22, 12, 404, false},
    };
    for (const Bands& b : kBands) {
        if (b.number != face.row.number)
            continue;
        const int height = face.row.height - b.track, middle = 1 + height / 2;
        const Rect groove = {b.start, middle - 2, b.start + b.length + b.thumb, middle + 3};
        canvas.RoundRect(groove.left, groove.top, groove.Width(), groove.Height(), 2.5, 0xA9A9A9);
        const double top = b.track + (b.gauge ? 3 : 0), tall = height - (b.gauge ? 6 : 0);
        canvas.RoundRect(0, top, b.thumb, tall, 3, kAccent);
        for (int x = b.thumb / 2 - 3; x <= b.thumb / 2 + 3; x += 3)
            canvas.RoundRect(x, top + tall / 2 - 3, 1, 6, 0, kWhite);
        if (b.gauge)
            canvas.Fill({b.thumb, b.track + middle - 3, face.row.width, b.track + middle + 2}, 0xF49BCB);
    }
}

void ScrollSkin(Canvas& canvas, const PictureFace& face)
{
    constexpr Icon kArrows[] = {Icons::Up, Icons::Down, nullptr, nullptr, Icons::Left, Icons::Right};
    constexpr Colour kTrack = 0x525252;
    const int cell = face.row.height / 4;
    for (int state = 0; state < 4; ++state) { // normal, hover, pressed, disabled
        const Colour thumb = std::array{0x9A9A9Au, 0xC8C8C8u, kAccent, 0x666666u}[std::size_t(state)];
        for (int column = 0; column < 9; ++column) {
            const Rect r = Rect::At(column * cell, state * cell, cell, cell);
            canvas.Fill(r, kTrack);
            if (column == 2 || column == 6) {
                // Caps of 3 pixels, a middle that is repeated, and a grip of 6 pixels before the second cap.
                const bool upright = column == 2;
                canvas.Fill(upright ? r.Shrunk(3, 0) : r.Shrunk(0, 3), thumb);
                for (int i = 0; i < 3; ++i) {
                    const int at = cell - 9 + 2 * i;
                    const Rect line = upright ? Rect::At(r.left + 5, r.top + at, cell - 10, 1)
                                              : Rect::At(r.left + at, r.top + 5, 1, cell - 10);
                    canvas.Fill(line, state == 2 ? kWhite : kTrack);
                }
            } else if (column < 6 && kArrows[column]) {
                if (state == 2)
                    canvas.Fill(r, kAccent);
                kArrows[column](Centred(canvas, r, 8, state == 2 ? kWhite : thumb));
            }
        }
    }
}

void Swatch(Canvas& canvas, const PictureFace& face)
{
    // The colour stands in the name: IDB_COLORTBL_RRGGBB.
    const std::string_view name = face.row.name;
    const auto colour = Colour(std::strtoul(name.data() + name.rfind('_') + 1, nullptr, 16));
    canvas.Fill(face.place, colour);
    canvas.Frame(face.place, 1, 0x808080);
    if (face.state == 'N')
        return;
    canvas.Frame(face.place, face.state == 'P' ? 4 : 3, kAccent);
    canvas.Frame(face.place.Shrunk(face.state == 'P' ? 4 : 3), 1, kWhite);
}
