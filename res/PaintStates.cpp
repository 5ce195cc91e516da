#include "res/Paint.h"

#include "platform/core/Text.h"

using namespace Look;

namespace
{
// A sign on a filled disc: what is going on now.
void Badge(Canvas& canvas, Rect place, Icon icon, Colour colour, int size)
{
    const IconPen disc = Centred(canvas, place, size, colour);
    disc.Disc(12, 12, 12);
    icon(Centred(canvas, place, size * 5 / 8, kWhite, colour));
}

// Bars that grow from left to right, of which the first `lit` are filled. The width is 5 units for each of 3 bars.
void SpeedBars(const IconPen& pen, int lit)
{
    IconPen pale = pen;
    pale.colour = Mix(pen.colour, pen.ground, 185);
    for (int i = 0; i < 3; ++i)
        (i < lit ? pen : pale).Box(2.4 + 7.2 * i, 14.4 - 6 * i, 4.8, 7.2 + 6 * i);
}

struct Mode {
    char letter;
    Icon icon;
    Colour colour;
};
constexpr Mode kModes[] = {
    {'S', Icons::Power, kQuiet},
    {'C', Icons::Snow, kCool},
    {'H', Icons::Sun, kHeat},
    {'F', Icons::Fan, kWind},
};

const Mode* FindMode(char letter)
{
    for (const Mode& mode : kModes) {
        if (mode.letter == letter)
            return &mode;
    }
    return nullptr;
}
} // namespace

// ---- Cells of the monitoring page

// These three have no ground: at a broken enlargement it would cover the lines of the table.
void Lamp(Canvas& canvas, const PictureFace& face)
{
    const IconPen pen = Centred(canvas, face.place, 16, face.Frame() ? 0x9A9A9A : 0xC9C9C9);
    switch (face.Frame()) {
    case 0:
        return pen.Disc(12, 12, 2.6);
    case 1:
        return pen.Ring(12, 12, 9, 2.4);
    case 2:
        return Badge(canvas, face.place, Icons::Tick, kGood, 16);
    default: // strikes the eye among many discs
        canvas.Fill(face.place, kAlert);
        return Icons::Exclamation(Centred(canvas, face.place, 16, kWhite, kAlert));
    }
}

void ModeCode(Canvas& canvas, const PictureFace& face)
{
    if (face.Frame() == 0)
        return;
    const int code = face.Frame() - 1;
    const bool now = code & 4;
    // Both bits: the fan alone.
    const Mode* mode = FindMode("-CHF"[code & 3]);
    const Icon icon = mode ? mode->icon : Icons::Dash;
    const Colour colour = mode ? mode->colour : 0x9A9A9A;
    if (now)
        Badge(canvas, face.place, icon, colour, 18);
    else
        icon(Centred(canvas, face.place, mode ? 15 : 11, colour));
}

void FanCode(Canvas& canvas, const PictureFace& face)
{
    const int code = face.Frame() - 1;
    if (code == 0)
        Icons::Dash(Centred(canvas, face.place, 11, 0x9A9A9A));
    else if (code >= 1 && code <= 3)
        SpeedBars(Centred(canvas, face.place, 15, kWind), code);
    else if (code > 3)
        canvas.Text(face.place, Format("%d", code), {Face::Latin, 11, 700}, kWind, kAlignCentre | kAlignMiddle);
}

// ---- Rows of the indoor-unit windows

void SetMode(Canvas& canvas, const PictureFace& face)
{
    const char* order = face.row.number == IDB_DIALOG_IDUCONTROL_OPERMODE      ? "SFCH"
                        : face.row.number == IDB_DIALOG_IDUCONTROL_NEWOPERMODE ? "SCHF"
                                                                               : "C-F-HS";
    canvas.Fill(face.place, kValue);
    if (const Mode* mode = FindMode(order[face.Frame()]))
        mode->icon(Centred(canvas, face.place, 16, mode->colour));
}

void SetFan(Canvas& canvas, const PictureFace& face)
{
    const char* order = face.row.number == IDB_DIALOG_IDUCONTROL_WINMODE      ? "FCH"
                        : face.row.number == IDB_DIALOG_IDUCONTROL_NEWWINMODE ? "CHF"
                                                                              : "CFH";
    canvas.Fill(face.place, kValue);
    if (face.Frame() == 0)
        return Icons::Dash(Centred(canvas, face.place, 11, 0x9A9A9A));
    const int index = face.Frame() - 1;
    SpeedBars(Centred(canvas, face.place, 15, FindMode(order[index % 3])->colour), index / 3 + 1);
}

void FanSpeed(Canvas& canvas, const PictureFace& face)
{
    const int speed = face.row.number == IDB_DIALOG_IDUCONTROL_WIND_LOW   ? 1
                      : face.row.number == IDB_DIALOG_IDUCONTROL_WIND_MID ? 2
                                                                          : 3;
    const Colour colour = ButtonBox(canvas, face, kWind, kWind);
    const IconPen pen = Centred(canvas, face.place, 30, colour, face.state == 'P' ? kWind : kValue);
    Icons::Fan(pen.Inside(0, 1, 13));
    SpeedBars(pen.Inside(9, 5, 16), speed);
}

// ---- Units

namespace
{
// What leaves a unit: nothing, cold, warm air, or both.
struct Air {
    bool cool = false, heat = false;
    Colour Body() const { return cool && heat ? kText : cool ? kCool : heat ? kHeat : 0x9A9A9A; }
};
} // namespace

void UnitMode(Canvas& canvas, const PictureFace& face)
{
    const int number = face.row.number;
    const Air air = {number == IDB_DIALOG_IDUCONTROL_OPERATION_COOL, number == IDB_DIALOG_IDUCONTROL_OPERATION_HEAT};
    const double x = face.place.left + 4, y = face.place.top + (air.cool || air.heat ? 5 : 11);
    canvas.Fill(face.place, kValue);
    canvas.RoundRect(x, y, 32, 12, 2.5, air.Body());
    canvas.RoundRect(x + 4, y + 7.5, 24, 2, 1, kWhite);
    if (!air.cool && !air.heat)
        return;
    for (int i = 0; i < 3; ++i) {
        const double top = y + 15, middle = x + 6 + 10 * i;
        std::vector<PointF> wave = {{middle, top}};
        Curve(wave, {middle - 3, top + 3.5}, {middle + 3, top + 6.5}, {middle, top + 10});
        canvas.Stroke(wave, 2, air.Body());
    }
}

void BranchMode(Canvas& canvas, const PictureFace& face)
{
    const int number = face.row.number;
    const bool both = number == IDB_DIALOG_HRUSEARCH_OPERATION_MULTI;
    const Air air = {both || number == IDB_DIALOG_HRUSEARCH_OPERATION_COOL,
                     both || number == IDB_DIALOG_HRUSEARCH_OPERATION_HEAT};
    // A box with its pipes: two to the outdoor unit, four to the indoor units.
    const double x = face.place.left + 8, y = face.place.top + 6;
    canvas.Fill(face.place, kPage);
    const Colour left = air.cool ? kCool : air.Body(), right = air.heat ? kHeat : air.Body();
    for (int i = 0; i < 4; ++i)
        canvas.RoundRect(x + 2 + 6 * i, y + 15, 2, 8, 0, i < 2 ? left : right);
    canvas.RoundRect(x + 5, y - 4, 2, 6, 0, left);
    canvas.RoundRect(x + 17, y - 4, 2, 6, 0, right);
    canvas.RoundRect(x, y, 24, 16, 2, air.Body());
    if (air.cool && air.heat) {
        Icons::Snow({canvas, x + 1.5, y + 3, 10, kWhite});
        Icons::Sun({canvas, x + 12.5, y + 3, 10, kWhite});
    } else if (air.cool || air.heat) {
        (air.cool ? Icons::Snow : Icons::Sun)({canvas, x + 6, y + 2, 12, kWhite});
    } else {
        Icons::Dash({canvas, x + 7, y + 3, 10, kWhite});
    }
}

namespace
{
struct Result {
    int number;
    Icon icon;
    Colour colour;
};
constexpr Result kResults[] = {
    {IDB_DIALOG_AUTO_CHK_ODU_NORMAL, nullptr, 0x8C8C8C},    {IDB_DIALOG_AUTO_CHK_ODU_NG, Icons::Cross, kAlert},
    {IDB_DIALOG_AUTO_CHK_ODU_OK, Icons::Tick, kGood},       {IDB_DIALOG_AUTO_CHK_IDU_NORMAL, nullptr, 0x8C8C8C},
    {IDB_DIALOG_AUTO_CHK_IDU_NG, Icons::Cross, kAlert},     {IDB_DIALOG_AUTO_CHK_IDU_OK, Icons::Tick, kGood},
    {IDB_DIALOG_AUTO_CHK_ALARM_NORMAL, nullptr, 0xA0A0A0},  {IDB_DIALOG_AUTO_CHK_ALARM_NG, Icons::Cross, kAlert},
    {IDB_DIALOG_AUTO_CHK_ALARM_NG2, Icons::Dash, kWarning}, {IDB_DIALOG_AUTO_CHK_ALARM_OK, Icons::Tick, kGood},
};

const Result& ResultOf(int number)
{
    for (const Result& result : kResults) {
        if (result.number == number)
            return result;
    }
    return kResults[0];
}
} // namespace

void CheckedUnit(Canvas& canvas, const PictureFace& face)
{
    const Result& result = ResultOf(face.row.number);
    const int number = face.row.number;
    const bool outdoor = number == IDB_DIALOG_AUTO_CHK_ODU_NORMAL || number == IDB_DIALOG_AUTO_CHK_ODU_NG ||
                         number == IDB_DIALOG_AUTO_CHK_ODU_OK;
    const Rect r = face.place;
    canvas.Fill(r, kPage);
    (outdoor ? Icons::OutdoorUnit
             : Icons::IndoorUnit)({canvas, r.left + 6.0, r.top + 2.0, 31, result.icon ? kText : result.colour});
    const Rect sign = Rect::At(r.left + 37, r.top + 8, 20, 20);
    if (result.icon)
        return Badge(canvas, sign, result.icon, result.colour, 18);
    for (int i = 0; i < 3; ++i) // still counting
        canvas.Ellipse(sign.left + 1.5 + 6 * i, sign.top + 8, 4, 4, result.colour);
}

void CheckLamp(Canvas& canvas, const PictureFace& face)
{
    const Result& result = ResultOf(face.row.number);
    canvas.Fill(face.place, kPage);
    if (result.icon)
        Badge(canvas, face.place, result.icon, result.colour, 16);
    else
        Centred(canvas, face.place, 16, result.colour).Ring(12, 12, 9, 2.4);
}

void CellState(Canvas& canvas, const PictureFace& face)
{
    const int number = face.row.number;
    canvas.Fill(face.place, kValue);
    const bool alert = number == IDB_DIALOG_EMERGE_VALUE_R, on = number == IDB_DIALOG_EMERGE_VALUE_B;
    const Rect r = face.place;
    // Full green is "on" on the monitoring page, so "off" is only tinted, and both say what they mean.
    constexpr Colour kAtRest = 0xE6F1E8;
    canvas.RoundRect(r.left + 1, r.top + 1, r.Width() - 2, r.Height() - 2, 3, alert ? kAlert : on ? kCool : kAtRest);
    if (alert)
        Icons::Exclamation(Centred(canvas, r, 12, kWhite));
    else
        Words(canvas, r, on ? "TXT_PIC_ON" : "TXT_PIC_OFF", {Face::Sans, 8, on ? 700 : 400}, on ? kWhite : 0x5A6E5F,
              kAlignCentre | kAlignMiddle);
}
