#pragma once

#include <span>

class CVAROView;

// The menus of the title bar as data: what they offer, when, and what it does.

struct MenuItem {
    const char* text;
    bool (*active)(); // null: always
    void (*run)(CVAROView& view);
    const char* textWhile = nullptr; // stands there while this flag is set
    const int* flag = nullptr;

    const char* Text() const { return flag && *flag ? textWhile : text; }
    bool IsActive() const { return !active || active(); }
};

struct Menu {
    const char* title;
    bool (*active)();
    std::span<const MenuItem> items;

    bool IsActive() const { return !active || active(); }
};

// The last one is there while g_bLabMenu is set; a recording has only its first kLabItemsOfRecording items.
constexpr int kMenus = 9, kLabMenu = 8, kLabItemsOfRecording = 2;
constexpr int kReportMenu = 7, kReportItem = 0;
extern const Menu g_Menus[kMenus];
