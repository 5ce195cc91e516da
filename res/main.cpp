// Writes all pictures as contact sheets: contact_sheet FOLDER [SCALE]

#include "common/TextTable.h"
#include "platform/core/Text.h"
#include "platform/ui/Application.h"
#include "res/Pictures.h"

#include <algorithm>
#include <cstdio>

namespace
{
constexpr int kSheetWidth = 1360, kSheetHeight = 2000, kGap = 14, kWords = 30;

struct Sheets {
    std::string folder;
    double scale;
    int written = 0, x = kGap, y = kGap, row = 0;
    Picture sheet;

    bool Finish()
    {
        if (!sheet)
            return true;
        const std::string path = Format("%s/pictures-%02d.png", folder.c_str(), ++written);
        const bool saved = sheet.Save(path);
        if (!saved)
            std::fprintf(stderr, "%s cannot be written\n", path.c_str());
        sheet = {};
        return saved;
    }

    bool Add(const PictureRow& row_)
    {
        const Picture picture = PaintPicture(row_.number, scale);
        const std::string name = Format("%s\n%d  %d x %d  %s", row_.name + 4, row_.number, row_.width, row_.height,
                                        row_.Faces() > 1 ? row_.faces : "");
        constexpr Font font = {Face::Sans, 7, 400};
        const int width = std::max(row_.width, MeasureText(name, font).width);
        if (x > kGap && x + width + kGap > kSheetWidth) {
            x = kGap;
            y += row + kGap;
            row = 0;
        }
        if (!sheet || (y > kGap && y + row_.height + kWords + kGap > kSheetHeight)) {
            if (!Finish())
                return false;
            sheet = Picture({kSheetWidth, kSheetHeight}, scale);
            Canvas(sheet).Fill({0, 0, kSheetWidth, kSheetHeight}, 0xBFCBD3);
            x = y = kGap;
            row = 0;
        }
        Canvas canvas(sheet);
        canvas.Draw(picture, {x, y});
        canvas.Text(Rect::At(x, y + row_.height + 3, width, kWords), name, font, kBlack, kAlignLeft);
        x += width + kGap;
        row = std::max(row, row_.height + kWords);
        return true;
    }
};
} // namespace

int main(int argc, char** argv)
{
    if (const std::string missing = Application::MissingDisplay(); !missing.empty()) {
        std::fprintf(stderr, "%s\n", missing.c_str());
        return 1;
    }
    Application application(argc, argv);
    if (argc < 2) {
        std::fprintf(stderr, "contact_sheet FOLDER [SCALE]\n");
        return 1;
    }
    if (!LoadTextTable("Lang.ini"))
        return 1;
    Sheets sheets = {argv[1], argc > 2 ? std::max(ParseReal(argv[2]), 1.0) : 1};
    for (const PictureRow& row : AllPictures()) {
        if (!sheets.Add(row))
            return 1;
    }
    return sheets.Finish() ? 0 : 1;
}
