#include "res/Paint.h"

#include "common/TextTable.h"

using namespace Look;

namespace
{
CircuitPainter g_circuits = nullptr;

constexpr Colour kSteel = 0x5C6B77, kSteelLight = 0xC9D1D7;
} // namespace

void SetCircuitPainter(CircuitPainter painter)
{
    g_circuits = painter;
}

void CycleTitle(Canvas& canvas, const PictureFace& face)
{
    const Rect r = face.place;
    canvas.Fill(r, kPage);
    Words(canvas, {r.left, r.top, r.right, r.bottom - 8}, "TXT_VWTAB_CYCLEVIEW", {Face::Sans, 16, 700}, kText);
    canvas.Fill(Rect::At(r.left + r.Width() / 2 - 24, r.bottom - 6, 48, 3), kAccent);
}

void PageButton(Canvas& canvas, const PictureFace& face)
{
    const Rect r = face.place;
    const bool normal = face.state == 'N';
    if (normal)
        LightButton(canvas, face);
    else
        DarkButton(canvas, face);
    const Colour arrow = normal ? kAccent : kWhite;
    Icons::Left(Centred(canvas, {r.left, r.top, r.left + 16, r.bottom}, 12, arrow));
    Icons::Right(Centred(canvas, {r.right - 16, r.top, r.right, r.bottom}, 12, arrow));
    canvas.Fill({r.left + 15, r.top + 6, r.left + 16, r.bottom - 6}, normal ? kLine : 0x9A9A9A);
    canvas.Fill({r.right - 16, r.top + 6, r.right - 15, r.bottom - 6}, normal ? kLine : 0x9A9A9A);
}

void TurningFan(Canvas& canvas, const PictureFace& face)
{
    // The frames together turn by one blade, so that the strip runs on without a jump.
    constexpr int kBlades = 4;
    const bool alert = face.row.number == IDB_CYCLEVIEW_FAN_RED;
    const Colour blades = alert ? kAlert : kSteel;
    canvas.Fill(face.place, kPage);
    const IconPen pen = Centred(canvas, face.place, 66, alert ? 0xF4B3BC : kSteelLight);
    pen.Disc(12, 12, 12);
    pen.Cut().Disc(12, 12, 11.2);
    IconPen rotor = Centred(canvas, face.place, 58, blades);
    Rotor(rotor, kBlades, 90.0 / kBlades * face.Frame());
    rotor.colour = kPage;
    rotor.Disc(12, 12, 1);
}

void Vessel(Canvas& canvas, const PictureFace& face)
{
    struct Content {
        int number;
        const char* word;
        Colour colour;
    };
    constexpr Content kContents[] = {
        {IDB_CYCLEVIEW_ACC, "TXT_PIC_ACCUMULATOR", kSuction},
        {IDB_CYCLEVIEW_REC, "TXT_PIC_RECEIVER", kLiquid},
        {IDB_CYCLEVIEW_OS, "TXT_PIC_OIL_SEPARATOR", kOil},
    };
    const Content* content = kContents;
    while (content->number != face.row.number)
        ++content;
    // A standing vessel with round ends; the liquid swings between the two frames.
    const double left = face.place.left + 8.5, top = face.place.top + 2.5, width = 41, height = 78, round = 14;
    canvas.RoundRect(left, top, width, height, round, kWhite);
    const double surface = top + 46, swing = face.Frame() ? 4 : -4;
    std::vector<PointF> liquid = {{left, surface}};
    Curve(liquid, {left + width / 3, surface + swing}, {left + width * 2 / 3, surface - swing},
          {left + width, surface});
    liquid.push_back({left + width, top + height - round});
    Curve(liquid, {left + width, top + height - round / 2.2}, {left + width - round / 2.2, top + height},
          {left + width - round, top + height});
    liquid.push_back({left + round, top + height});
    Curve(liquid, {left + round / 2.2, top + height}, {left, top + height - round / 2.2}, {left, top + height - round});
    canvas.Shape(liquid, Mix(content->colour, kWhite, 70));
    canvas.StrokeRoundRect(left, top, width, height, round, 2, kSteel);
    const Rect word = {int(left) + 3, int(top) + 18, int(left + width) - 2, int(top) + 36};
    Words(canvas, word, content->word, {Face::Latin, 9, 700}, kText);
}

void OnOff(Canvas& canvas, const PictureFace& face)
{
    const bool on = face.Frame();
    canvas.Fill(face.place, on ? kGood : 0x9A9A9A);
    Words(canvas, face.place, on ? "TXT_PIC_ON" : "TXT_PIC_OFF", {Face::Latin, 9, 700}, kWhite);
}

void CompressorBar(Canvas& canvas, const PictureFace& face)
{
    // Five blocks; the bright one runs from left to right.
    const bool alert = face.row.number == IDB_CYCLEVIEW_COMP_PROGRESS_RED;
    const int running = alert ? 0 : face.Frame();
    canvas.Fill(face.place, kValue);
    canvas.Frame(face.place, 1, alert ? kAlert : kEdge);
    for (int i = 0; i < 5; ++i) {
        const int behind = running ? (running - 1 - i + 5) % 5 : 0;
        const Colour block = alert ? kAlert : running ? Mix(kGood, kWhite, 45 * behind) : 0xDCDCDC;
        canvas.Fill(Rect::At(face.place.left + 3 + 7 * i, face.place.top + 3, 6, 7), block);
    }
}

namespace
{
// The end of a shell with its tubes, of a turbo chiller.
void Shell(Canvas& canvas, Rect place, double size, Colour tubes)
{
    const double x = place.left + (place.Width() - size) / 2, y = place.top + (place.Height() - size) / 2;
    canvas.Ellipse(x, y, size, size, kSteel);
    canvas.Ellipse(x + 3, y + 3, size - 6, size - 6, kWhite);
    const double cx = x + size / 2, cy = y + size / 2;
    for (int row = -1; row <= 1; ++row) {
        const int count = row == 0 ? 5 : 4;
        for (int i = 0; i < count; ++i) {
            const double tx = cx + (i - (count - 1) / 2.0) * 12, ty = cy + row * 11;
            canvas.Ellipse(tx - 4, ty - 4, 8, 8, tubes);
            canvas.Ellipse(tx - 2, ty - 2, 4, 4, kWhite);
        }
    }
}
} // namespace

void Evaporator(Canvas& canvas, const PictureFace& face)
{
    Shell(canvas, face.place, 82, kCool);
    // Vapour rises above the tubes.
    const double cx = face.place.left + face.place.Width() / 2.0, cy = face.place.top + face.place.Height() / 2.0;
    for (int i = 0; i < 3; ++i) {
        const double y = cy - 18 - 5 * ((face.Frame() + i) % 3);
        canvas.Ellipse(cx - 15 + 12 * i, y, 5, 5, kSuction);
    }
}

void Condenser(Canvas& canvas, const PictureFace& face)
{
    Shell(canvas, face.place, 82, kHeat);
    // Drops fall under the tubes.
    const double cx = face.place.left + face.place.Width() / 2.0, cy = face.place.top + face.place.Height() / 2.0;
    for (int i = 0; i < 3; ++i) {
        const double y = cy + 16 + 5 * ((face.Frame() + i) % 3);
        canvas.Ellipse(cx - 15 + 12 * i, y, 5, 6, kLiquid);
    }
}

void Motor(Canvas& canvas, const PictureFace& face)
{
    // Seen from the side, standing: the ribs move across the body.
    const double x = face.place.left + 3, y = face.place.top + 7;
    canvas.RoundRect(x + 11, y - 6, 8, 75, 2, 0x8896A1);
    canvas.RoundRect(x, y, 30, 63, 4, kSteel);
    canvas.Clip({int(x) + 3, int(y) + 5, int(x) + 27, int(y) + 58});
    for (int i = -1; i < 6; ++i)
        canvas.RoundRect(x + 3, y + 5 + 11 * i + 2.2 * face.Frame(), 24, 4.4, 0, kSteelLight);
    canvas.Unclip();
}

void Valve(Canvas& canvas, const PictureFace& face)
{
    // A round lamp suits a valve in a pipe of any direction, and a pump or a switch as well.
    const bool on = face.Frame();
    const double x = face.place.left, y = face.place.top;
    canvas.Ellipse(x + 1, y + 1, 14, 14, on ? 0x0C6B29 : kSteel);
    canvas.Ellipse(x + 2.5, y + 2.5, 11, 11, on ? 0x5FF07E : kWhite, on ? 0x17BD45 : 0xD9DEE2);
}

void CircuitGround(Canvas& canvas, const PictureFace& face)
{
    const Rect r = face.place;
    canvas.Fill(r, kPage);
    if (g_circuits && g_circuits(canvas, face.row.number, r.Extent()))
        return;
    canvas.Frame(r, 1, kLine);
    const bool none = face.row.number == IDB_CYNULL_COLD_BK;
    const std::string text = none ? GetText("TXT_PIC_NO_DIAGRAM") : std::string(face.row.shows);
    Rotor(Centred(canvas, {r.left, r.top, r.right, r.bottom - 60}, 90, 0xDEDEDE), 4, 0);
    canvas.Text({r.left, r.top + r.Height() / 2 + 36, r.right, r.top + r.Height() / 2 + 66}, text,
                {Face::Sans, 11, 600}, kQuiet, kAlignCentre | kAlignMiddle);
}
