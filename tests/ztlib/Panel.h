#pragma once

#include "ztlib/ZtDialog.h"

#include <functional>
#include <vector>

// A pop-up that keeps what its controls tell it.
class Panel : public CZtDialog
{
public:
    Panel() { CreatePopup(nullptr, 600, 400); }

    std::vector<int> commands;
    std::vector<std::pair<int, Param>> messages; // the other ones, with their first or only value
    std::function<void(int number)> onCommand;
    std::function<void(int message)> onMessage;

protected:
    void OnCommand(int number) override
    {
        commands.push_back(number);
        if (const auto handler = onCommand)
            handler(number);
    }
    Param OnMessage(int message, Param a, Param b) override
    {
        if (message != kCommandMessage && message >= kScrollMessage) {
            messages.emplace_back(message, message == kScrollMessage ? a : b);
            if (onMessage)
                onMessage(message);
        }
        return CZtDialog::OnMessage(message, a, b);
    }
};

// Pictures of one colour a face: number 100 * faces + width of a face, each 10 pixels high.
constexpr Colour kFaces[] = {0x101010, 0x202020, 0x303030, 0x404040};
// Track of 20 rows; below it a thumb 19 pixels wide, then the gauge.
constexpr int kSliderPicture = 5000;
constexpr int kScrollPicture = 6000; // cells of 16 pixels
constexpr Colour kTrack = 0x505050, kThumb = 0x606060, kGauge = 0x707070;

inline Picture PlainPicture(int number)
{
    if (number == kSliderPicture) {
        Picture picture({300, 30}, 1);
        Canvas canvas(picture);
        canvas.Fill({0, 0, 300, 20}, kTrack);
        canvas.Fill({0, 20, 19, 30}, kThumb);
        canvas.Fill({19, 20, 300, 30}, kGauge);
        return picture;
    }
    if (number == kScrollPicture)
        return Picture({144, 64}, 1);
    const int faces = number / 100, width = number % 100;
    if (faces < 1 || width < 1)
        return {};
    Picture picture({faces * width, 10}, 1);
    Canvas canvas(picture);
    for (int i = 0; i < faces; ++i)
        canvas.Fill(Rect::At(i * width, 0, width, 10), kFaces[i % 4]);
    return picture;
}

// The face that a control shows now.
inline int FaceOf(Window& control)
{
    const Colour colour = control.Snapshot().At({0, 0});
    for (int i = 0; i < 4; ++i)
        if (kFaces[i] == colour)
            return i;
    return -1;
}
