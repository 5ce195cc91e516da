#pragma once

#include "platform/ui/Canvas.h"
#include "res/Ids.h"

#include <span>
#include <string>

// All pictures of the program are drawn by code: a table says what there is, painters draw it at first use.

struct PictureFace;

struct PictureRow {
    int number;
    const char* name;  // "IDB_TITBTN_EXIT"
    int width, height; // all faces side by side
    // One letter a face, from the left: N normal, P pressed, H hover, D disabled, U unchecked, C checked, O open,
    // A active, I inactive; or 0, 1, 2 ... for the frames of a strip.
    const char* faces;
    bool clear; // has transparent places
    void (*paint)(Canvas& canvas, const PictureFace& face);
    const char* shows;

    int Faces() const { return int(std::char_traits<char>::length(faces)); }
};

std::span<const PictureRow> AllPictures();
const PictureRow* FindPicture(int number);

// Scale 0: that of the screen. Empty when there is no such picture.
Picture PaintPicture(int number, double scale);
// Makes GetPicture find them all.
void InstallPictures();

// Circuits are drawn by whoever places the labels on them. False: it has none, and the ground stays plain.
using CircuitPainter = bool (*)(Canvas& canvas, int number, Size size);
void SetCircuitPainter(CircuitPainter painter);
