#pragma once

// What the sources of this folder share. Nobody else includes it.

#include "platform/ui/Canvas.h"

class QFont;
class QImage;
class QPainter;
class QString;

struct Canvas::Native {
    QPainter* painter = nullptr;
    double scale = 1; // device pixels to a logical one
    double opacity = 1;
    int clips = 0;
};

struct PictureAccess {
    static const QImage& Image(const Picture& picture);
    static Picture Make(const QImage& image);
};

QString ToQt(std::string_view text);
std::string FromQt(const QString& text);
const QFont& QtFont(const Font& font);
double ScreenScale(); // the highest of all screens
void WakePump();       // before every nested loop: the handler that opens it may hold up the queue
bool IsPaused();       // the program waits; no notices now
