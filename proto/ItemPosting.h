#pragma once

#include "common/Settings.h"
#include "common/UnitScale.h"
#include "platform/core/Receiver.h"

#include <array>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

// Every value on its way from a decoder to the screen is an item: where it belongs, how it is to be read, its text.
// As a message: "%2u%2u%2u%4u%2u%2u%2u%s" of group, section, sub-section, item code, kind, unit, flag, value text.

// How the value text is read.
enum ItemKind : int {
    kNumber = 0,
    kOnOff = 2,       // below 3
    kTemperature = 3, // degrees C
    kDifference = 4,  // K
    kPressure = 5,    // kPa
    kCapacityB = 6,   // capacity codes
    kCapacity = 7,
    kFlow = 8,     // m3/h
    kIduMode = 17, // -1 or 0 to 7
    kIduFan = 18,  // -1 or 0 to 6
    kTextKey = 19, // a TXT_ key
    kLiteral = 20, // a text as it stands
};

// The unit field: colours of a value, 0 to 8; from 80 on it names the quantity of a label.
enum ItemColour : int { kNormal = 0, kForced = 3, kCheckWatch = 4, kCheckBad = 5, kAlert = 8 };

// What the values of a kind are shown in. Capacities are no scale but a table: they stay as they are.
UnitScale ScaleOf(int kind, const DISPLAY_UNITS& units = g_Setup);

struct ItemAddress {
    int group = 0, section = 0, sub = 0, code = 0, kind = 0, unit = 0, flag = 0;
};

// An item read back, with its values in the display units of the engineer.
class ITEM_MSG
{
public:
    int nGroup = 0, nSection = 0, nSub = 0, nCode = 0, nKind = 0, nUnit = 0, nFlag = 0;
    int bMarker = 0;                          // end of a data set: group and section 99
    int nSubIndex = 0, nRow = 0, nColumn = 0; // from 0; -1: a header
    int nColour = 0;                          // 80 to 100 of a label, else 0
    std::string text;                         // as posted
    int nValues = 0;                          // 1 to 4
    std::array<float, 4> fValue{};
    std::array<int, 4> nValue{};
    std::string converted; // in display units
    std::array<float, 4> fConverted{};
    std::array<int, 4> nConvertedValue{};
    int bConverted = 0;
    std::uint32_t status = 1; // bit 0: good; errors below

    const std::string& GetText() const { return bConverted ? converted : text; }
    int GetInt(int index = 0) const;
    int GetLamp() const { return nUnit == kAlert ? 2 : GetInt(); } // 0 off, 1 on, 2 limit or alert
    void Blank();                                                  // there is no value for this place
    std::uint32_t SetFlags(std::uint32_t bits);
    std::uint32_t TestFlags(std::uint32_t mask) const { return status & ~mask; }
    bool Good() const { return status & 1; }
};

enum ItemError : std::uint32_t {
    kBadGroup = 0x80000000,
    kBadKind = 0x04000000,
    kBadUnit = 0x02000000,
    kBadOnOff = 0x01100000,
    kBadMode = 0x00900000,
    kBadFan = 0x00500000,
    kNoText = 0x00200000,
    kBadValues = 0x00080000,
};

// Why a window refuses an item: its tables have no such place.
enum PlaceError : std::uint32_t {
    kWrongSection = 0x40000000,
    kNoUnit = 0x20000000,
    kNoRow = 0x10000000,
    kNoColumn = 0x08000000,
};

// The one queue between the decoders and the main view. Any thread may post.
class CItemPosting
{
public:
    static constexpr int kLimit = 20000; // what comes on top is dropped

    void Post(const ItemAddress& item, std::string_view text);
    int Pop(ITEM_MSG& item); // 0: the queue is empty
    void RemoveAll() { KeepFirst(0); }
    void KeepFirst(int count); // takes back what was posted after them
    int GetCount() const;

    void SetNotify(Receiver* window, int message);
    void Notify(); // the window empties the queue before this returns

    // Items that the view has stored since the last marker.
    void CountStored() { ++m_stored; }
    int GetStored() const { return m_stored; }
    void ResetStored() { m_stored = 0; }

    CItemPosting();
    ~CItemPosting();

private:
    struct Queue;
    std::unique_ptr<Queue> m_queue;
    mutable std::recursive_mutex m_lock;
    Receiver* m_window = nullptr;
    int m_message = 0;
    int m_stored = 0;
};
extern CItemPosting g_ItemQueue;
