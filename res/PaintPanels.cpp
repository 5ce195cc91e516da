#include "res/Paint.h"

#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "res/Grids.h"

#include <algorithm>

using namespace Look;

namespace
{
constexpr Font kTitleFont = {Face::Sans, 10, 700}, kHeadFont = {Face::Sans, 9, 700}, kTextFont = {Face::Sans, 9, 400};
constexpr unsigned kLeftMiddle = kAlignLeft | kAlignMiddle;
constexpr Colour kDarkLine = 0x6C6C6C;
constexpr int kTitleHeight = 29;

void TitleBar(Canvas& canvas, int width, const char* key)
{
    canvas.Fill({0, 0, width, kTitleHeight}, kTitle);
    canvas.Fill({0, 0, 4, kTitleHeight}, kAccent);
    if (key)
        Words(canvas, {14, 0, width - 60, kTitleHeight}, key, kTitleFont, kWhite, kLeftMiddle);
}

// Ground, title bar and the line around a pop-up, which tells it from the window below.
void PopUp(Canvas& canvas, const PictureFace& face, const char* key, Colour ground = kGround)
{
    canvas.Fill(face.place, ground);
    canvas.Frame(face.place, 1, kTitle);
    TitleBar(canvas, face.place.right, key);
}

void Panel(Canvas& canvas, Rect r)
{
    canvas.Fill(r, kPage);
    canvas.Frame(r, 1, 0xB4B4B4);
}

// A dark strip for a white heading that a control writes.
void HeadBand(Canvas& canvas, Rect r)
{
    canvas.Fill(r, kButton);
}

void FieldFrame(Canvas& canvas, Rect r)
{
    canvas.Fill(r, kValue);
    canvas.Frame(r, -1, kLine);
}

// The mark of the program: a rotor on a disc.
void Mark(Canvas& canvas, double x, double y, double size)
{
    canvas.Ellipse(x, y, size, size, kAccent);
    const double inset = size * 0.13;
    Rotor({canvas, x + inset, y + inset, size - 2 * inset, kWhite, kAccent}, 3, 15);
}
} // namespace

// ---- Start

void RunModeGround(Canvas& canvas, const PictureFace& face)
{
    constexpr int kHead = 196;
    const Rect r = face.place;
    canvas.Fill(r, kGround);
    canvas.Fill({0, 0, r.right, kHead}, kTitle);
    canvas.Fill({0, kHead, r.right, kHead + 4}, kAccent);
    Mark(canvas, 96, 52, 92);
    Words(canvas, {212, 50, 560, 106}, "TXT_PIC_PROGRAM", {Face::Latin, 36, 700}, kWhite, kLeftMiddle);
    Words(canvas, {214, 108, 580, 146}, "TXT_PIC_INFO_TEXT", {Face::Sans, 10, 400}, 0xBEBEBE, kAlignLeft | kAlignLines);
    Words(canvas, {0, 214, r.right, 246}, "TXT_PIC_RUNMODE", {Face::Sans, 13, 700}, kText);
    int x = 96; // under each button what it is for
    for (const char* hint :
         {"TXT_PIC_MONITORING_HINT", "TXT_PIC_VIEWING_HINT", "TXT_PIC_MANUAL_HINT", "TXT_PIC_UPDATE_HINT"}) {
        Words(canvas, {x - 8, 356, x + 95, 392}, hint, kTextFont, 0x5E5E5E, kAlignCentre | kAlignLines);
        x += 107;
    }
    // One outdoor unit with its indoor units.
    constexpr Colour kPale = 0xBDBDBD;
    const IconPen outdoor = {canvas, 96, 412, 60, kPale, kGround};
    Icons::OutdoorUnit(outdoor);
    canvas.Fill({152, 452, 482, 454}, kPale);
    for (const int unit : {220, 300, 380, 460}) {
        canvas.Fill({unit + 20, 440, unit + 22, 452}, kPale);
        Icons::IndoorUnit({canvas, double(unit), 410, 42, kPale, kGround});
    }
    canvas.Frame(r, 1, kTitle);
}

void RunModeButton(Canvas& canvas, const PictureFace& face)
{
    struct Choice {
        int number;
        Icon icon;
        const char* word;
    };
    constexpr Choice kChoices[] = {
        {IDB_DIALOG_COMMSELECT_BT_MONITORING, Icons::Monitor, "TXT_PIC_MONITORING"},
        {IDB_DIALOG_COMMSELECT_BT_LOADING, Icons::Recording, "TXT_PIC_VIEWING"},
        {IDB_DIALOG_COMMSELECT_BT_PDFDOWN, Icons::Manual, "TXT_PIC_MANUAL"},
        {IDB_DIALOG_COMMSELECT_BT_UPGRADE, Icons::Update, "TXT_PIC_UPDATE"},
    };
    const Colour colour = ButtonBox(canvas, face);
    const Rect r = face.place;
    for (const Choice& choice : kChoices) {
        if (choice.number != face.row.number)
            continue;
        choice.icon(Centred(canvas, {r.left, r.top + 8, r.right, r.top + 58}, 38, colour));
        Words(canvas, {r.left + 3, r.top + 58, r.right - 3, r.bottom - 8}, choice.word, kTitleFont, colour);
    }
}

// ---- Main window

void MainTitle(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, kTitle);
    Mark(canvas, 6, 5, 19);
    Words(canvas, {28, 0, 70, kTitleHeight}, "TXT_PIC_PROGRAM", {Face::Latin, 11, 700}, kWhite, kLeftMiddle);
}

void StatusGround(Canvas& canvas, const PictureFace& face)
{
    const Rect r = face.place;
    Panel(canvas, r);
    for (const int y : {8, 130, 362, 502}) {
        const Rect head = Rect::At(6, y, 129, 21);
        canvas.Fill(head, 0xDADADA);
        canvas.Fill(Rect::At(head.left, head.top, 3, 21), kAccent);
    }
    for (const Rect field : kStatusFields)
        FieldFrame(canvas, field);
    Mark(canvas, 34, 683, 22);
    Words(canvas, {61, 682, 120, 706}, "TXT_PIC_PROGRAM", {Face::Latin, 13, 700}, kText, kLeftMiddle);
}

// ---- Settings

void ModelGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_MODEL");
    struct Group {
        Rect place;
        Icon icon;
        int head = 0; // height of the head line that the icon stands in; 0: it stands beside the whole group
    };
    constexpr Group kGroups[] = {
        {{24, 74, 296, 178}, Icons::OutdoorUnit}, {{308, 74, 580, 178}, Icons::Drop},
        {{24, 186, 296, 330}, Icons::Units},      {{308, 186, 580, 330}, Icons::Site, 30},
        {{24, 338, 296, 424}, Icons::Link},       {{308, 338, 580, 424}, Icons::Port},
    };
    for (const Group& group : kGroups) {
        Panel(canvas, group.place);
        const Rect all = group.place;
        const Rect place = {all.left, all.top, all.left + 92, group.head ? all.top + group.head : all.bottom};
        group.icon(Centred(canvas, place, group.head ? 22 : 44, 0x8E8E8E, kPage));
    }
}

void RecordingOptionsGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_SAVEOPTION");
    Panel(canvas, {8, 35, 384, 96});
}

void UnitsGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_UNITS");
    struct Quantity {
        Rect place;
        int words; // width in front of the radios
        const char* key;
    };
    constexpr Quantity kQuantities[] = {
        {{8, 37, 172, 93}, 74, "TXT_PIC_UNIT_TEMP"},
        {{176, 37, 342, 93}, 66, "TXT_PIC_UNIT_PRESS"},
        {{8, 97, 172, 153}, 74, "TXT_PIC_UNIT_FLUX"},
        {{176, 97, 342, 153}, 66, "TXT_PIC_UNIT_CALORY"},
    };
    for (const Quantity& q : kQuantities) {
        Panel(canvas, q.place);
        Words(canvas, {q.place.left + 7, q.place.top, q.place.left + q.words, q.place.bottom}, q.key,
              {Face::Sans, 8, 700}, kText, kLeftMiddle);
    }
}

// ---- Graphs

void GraphGround(Canvas& canvas, const PictureFace& face)
{
    struct Group {
        Rect place;
        const char* key;
    };
    constexpr Group kGroups[] = {
        {{9, 512, 313, 580}, "TXT_PIC_GRAPH_SETTING"},
        {{9, 588, 313, 656}, "TXT_PIC_GRAPH_HANDLING"},
        {{319, 512, 429, 656}, "TXT_PIC_GRAPH_ANALYSIS"},
        {{435, 512, 775, 656}, "TXT_PIC_GRAPH_BUFTIME"},
    };
    canvas.Fill(face.place, kPage);
    for (const Group& group : kGroups) {
        canvas.Frame(group.place, 1, kLine);
        const Rect head = {group.place.left + 9, group.place.top + 4, group.place.right - 9, group.place.top + 22};
        Words(canvas, head, group.key, kHeadFont, kQuiet, kLeftMiddle);
    }
}

void GraphItemsGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_GRAPH_ITEMS", kPage);
}

void GraphAxesGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_GRAPH_AXES", kPage);
    canvas.Fill({12, 62, 368, 63}, kEdge);
    canvas.Fill({12, 354, 368, 355}, kLine);
}

void GraphColoursGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_GRAPH_COLOUR", kPage);
}

// ---- Update, utility windows

void DownloadGround(Canvas& canvas, const PictureFace& face)
{
    canvas.Fill(face.place, kDark);
    canvas.Frame(face.place, 1, kTitle);
    canvas.Fill({0, 0, face.place.right, 4}, kAccent);
}

void EngineGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_ADDITIONAL", kPage);
}

void AbbreviationsTitle(Canvas& canvas, const PictureFace& face)
{
    TitleBar(canvas, face.place.right, "TXT_PIC_ABBREVIATIONS");
}

void LinkMonitorGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_COMMCHECK", 0x3E3E3E);
    canvas.Frame({35, 40, 199, 424}, -1, kDarkLine);
    canvas.Frame({243, 40, 407, 424}, -1, kDarkLine);
}

void ProgramGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_INFO", kPage);
    Mark(canvas, 24, 88, 52);
    Words(canvas, {88, 82, 330, 132}, "TXT_PIC_PROGRAM", {Face::Latin, 28, 700}, kText, kLeftMiddle);
    canvas.Fill({24, 178, 326, 179}, kLine);
    Words(canvas, {24, 190, 326, 250}, "TXT_PIC_INFO_TEXT", kTextFont, kQuiet, kAlignLeft | kAlignLines);
}

void PlayerGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_PLAYER", kPage);
    FieldFrame(canvas, Rect::At(30, 73, 78, 20));
    FieldFrame(canvas, Rect::At(125, 73, 25, 20));
    canvas.Text({109, 73, 124, 93}, "×", {Face::Latin, 11, 700}, kQuiet, kAlignCentre | kAlignMiddle);
}

// ---- Control windows

void PlainTitle(Canvas& canvas, const PictureFace& face)
{
    const bool valves = face.row.number == IDB_DIALOG_IDULEVCONTROL_TITLE;
    TitleBar(canvas, face.place.right, valves ? "TXT_PIC_IDULEVCONTROL" : nullptr);
}

void HelpSheet(Canvas& canvas, const PictureFace& face)
{
    const char* key = face.row.number == IDB_HELP_ODU_VANTA3   ? "TXT_PIC_HELP_VANTA3"
                      : face.row.number == IDB_HELP_ODU_VANTA4 ? "TXT_PIC_HELP_VANTA4"
                      : face.row.number == IDB_HELP_HRU        ? "TXT_PIC_HELP_HRU"
                                                               : "TXT_PIC_HELP_SINGLEP";
    constexpr int kLeft = 24, kHeight = 22, kGap = 12;
    constexpr Font kHelpFont = {Face::Sans, 10, 400}, kNameFont = {Face::Sans, 10, 700};
    const int right = face.place.right - 16;
    PopUp(canvas, face, "TXT_PIC_HELP", kPage);
    const std::vector<std::string_view> lines = Split(GetText(key), '\n');
    // "name: meaning" stands in two columns.
    auto nameOf = [](std::string_view line) {
        const std::size_t colon = line.find(": ");
        const bool step = line.size() > 3 && line[1] == '.';
        return colon < 40 && !step ? line.substr(0, colon) : std::string_view();
    };
    int column = 0;
    for (const std::string_view line : lines)
        column = std::max(column, MeasureText(nameOf(line), kNameFont).width);
    int y = kTitleHeight + 16;
    for (const std::string_view& line : lines) {
        if (line.empty()) {
            y += kGap;
            continue;
        }
        const Rect place = {kLeft, y, right, y + kHeight};
        const std::string_view name = nameOf(line);
        if (&line == &lines.front()) { // what to mind before all else
            canvas.Fill({kLeft - 8, y - 4, right, y + kHeight + 4}, kAccentLight);
            canvas.Fill({kLeft - 8, y - 4, kLeft - 4, y + kHeight + 4}, kAccent);
            canvas.Text(place.Shrunk(4, 0), line, kNameFont, kText, kLeftMiddle);
        } else if (!name.empty()) {
            canvas.Text(place, name, kNameFont, kText, kLeftMiddle);
            canvas.Text({kLeft + column + 16, y, right, y + kHeight}, line.substr(name.size() + 2), kHelpFont, kText,
                        kLeftMiddle);
        } else if (line.size() > 3 && line[1] == '.') { // a step: "1. ..."
            canvas.Ellipse(kLeft, y + 3, 16, 16, kButton);
            canvas.Text(Rect::At(kLeft, y + 3, 16, 16), line.substr(0, 1), {Face::Latin, 8, 700}, kWhite,
                        kAlignCentre | kAlignMiddle);
            canvas.Text({kLeft + 24, y, right, y + kHeight}, line.substr(3), kHelpFont, kText, kLeftMiddle);
        } else {
            canvas.Text(place, line, kHelpFont, kText, kLeftMiddle);
        }
        y += kHeight;
    }
}

void IndoorUnitsGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_IDUCONTROL");
    // Two tables of eight rows: unit, room, setting, mode, fan.
    constexpr int kTop = 94, kRow = 36, kRight = 331;
    for (const int x : {0, kRight}) {
        const Rect table = {x + 10, kTop - 21, x + 335, kTop + 8 * kRow};
        canvas.Fill(table, kValue);
        HeadBand(canvas, {table.left, table.top, table.right, kTop - 1});
        for (int row = 1; row < 8; ++row)
            canvas.Fill({table.left, kTop + row * kRow - 1, table.right, kTop + row * kRow}, kLine);
        for (const int line : {142, 193, 243, 293})
            canvas.Fill({line + x, kTop - 1, line + x + 1, table.bottom}, kLine);
        canvas.Frame(table, 1, kButton);
    }
    // Mode, fan and temperature.
    for (const Rect group : {Rect{10, 392, 298, 496}, Rect{302, 392, 495, 496}, Rect{499, 392, 666, 496}}) {
        Panel(canvas, group);
        HeadBand(canvas, {group.left, group.top, group.right, 413});
    }
    Panel(canvas, {10, 504, 666, 544});
    canvas.Fill({338, 510, 339, 538}, kLine);
    Panel(canvas, {10, 551, 666, 619});
}

void BranchSetGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_HRUSET");
    Panel(canvas, {12, 75, 138, 300});
    HeadBand(canvas, {12, 75, 138, 97});
    for (int pipe = 0; pipe < 4; ++pipe) {
        const int y = 83 * pipe;
        Panel(canvas, {150, 50 + y, 470, 125 + y});
        canvas.Fill({150, 50 + y, 154, 125 + y}, kButton);
        canvas.Fill({164, 86 + y, 460, 87 + y}, kLine);
    }
}

void BranchSearchGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_HRUSEARCH");
    for (int unit = 0; unit < 16; ++unit) {
        const int x = 54 + 114 * (unit % 4), y = 45 + 123 * (unit / 4);
        const Rect panel = {x - 40, y - 5, x + 70, y + 114};
        Panel(canvas, panel);
        canvas.Fill({panel.left + 1, panel.top + 1, panel.right - 1, panel.top + 20}, 0xDEDEDE);
        canvas.Fill({panel.left + 6, y + 58, panel.right - 6, y + 59}, kLine);
    }
    // Mode of the search, units that only cool or heat, start.
    for (const Rect group : {Rect{476, 31, 606, 271}, Rect{476, 276, 606, 384}, Rect{476, 389, 606, 500}}) {
        Panel(canvas, group);
        HeadBand(canvas, {group.left, group.top, group.right, group.top + 21});
    }
}

void FaultCheckGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_FDD", kDark);
    canvas.Fill({14, 42, 586, 262}, 0x3E3E3E);
    canvas.Frame({14, 42, 586, 262}, 1, kDarkLine);
    Icons::OutdoorUnit({canvas, 170, 82, 130, 0x7C7C7C, 0x3E3E3E});
    Icons::CheckPoint({canvas, 330, 92, 104, 0x9A9A9A, 0x3E3E3E});
}

void SensorCheckGround(Canvas& canvas, const PictureFace& face)
{
    PopUp(canvas, face, "TXT_PIC_AUTOCHECK");
    for (const Rect unit : {Rect{12, 42, 340, 134}, Rect{339, 42, 668, 134}}) {
        Panel(canvas, unit);
        HeadBand(canvas, {unit.left, unit.top, unit.right, 65});
    }
    for (int unit = 0; unit < 16; ++unit) {
        const int column = unit % 8, y = 139 + 104 * (unit / 8);
        const int left = column ? 20 + 80 * column : 12, right = column < 7 ? 101 + 80 * column : 668;
        Panel(canvas, {left, y, right, y + 104});
        HeadBand(canvas, {left, y, right, y + 21});
    }
    // What the lamps mean.
    struct Meaning {
        int picture;
        const char* key;
    };
    constexpr Meaning kMeanings[] = {
        {IDB_DIALOG_AUTO_CHK_ALARM_NORMAL, "TXT_PIC_LAMP_NORESULT"},
        {IDB_DIALOG_AUTO_CHK_ALARM_OK, "TXT_PIC_LAMP_PASSED"},
        {IDB_DIALOG_AUTO_CHK_ALARM_NG, "TXT_PIC_LAMP_FAILED"},
        {IDB_DIALOG_AUTO_CHK_ALARM_NG2, "TXT_PIC_LAMP_IDLE"},
    };
    Panel(canvas, {12, 408, 668, 530});
    int y = 418;
    for (const Meaning& meaning : kMeanings) {
        const PictureRow& row = *FindPicture(meaning.picture);
        CheckLamp(canvas, {row, Rect::At(32, y, 20, 20), 'N'});
        Words(canvas, {62, y, 640, y + 20}, meaning.key, kTextFont, kText, kLeftMiddle);
        y += 26;
    }
    Panel(canvas, {12, 538, 668, 610});
}

void GridWindowGround(Canvas& canvas, const PictureFace& face)
{
    struct GridWindow {
        int number;
        const char* key;
        Rect grid;
    };
    constexpr Rect kUsual = {4, 32, 394, 602}, kWide = {6, 54, 618, 654};
    constexpr GridWindow kWindows[] = {
        {IDB_DIALOG_EMER_CONTROL, "TXT_PIC_EMERGENCY", kUsual},
        {IDB_DIALOG_NOISE_BG, "TXT_PIC_NOISE", kUsual},
        {IDB_DIALOG_MISC_BG, "TXT_PIC_MISC", kUsual},
        {IDB_DIALOG_FDDINFO_BG, "TXT_PIC_FDDINFO", {4, 32, 406, 602}},
        {IDB_DIALOG_SPECIALIDU, "TXT_PIC_SPECIALIDU", kWide},
        {IDB_DIALOG_HRU, "TXT_PIC_HRU", kWide},
        {IDB_DLG_DIAGNOSIS_BG, "TXT_PIC_CHECKPOINT", {4, 32, 550, 380}},
    };
    for (const GridWindow& window : kWindows) {
        if (window.number != face.row.number)
            continue;
        PopUp(canvas, face, window.key, kDark);
        canvas.Fill(window.grid, kValue);
        canvas.Frame(window.grid, -1, kDarkLine);
    }
}
