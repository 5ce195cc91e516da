#pragma once

#include "proto/ItemPosting.h"
#include "proto/UnitReports.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

// The latest value of one cell.
struct ITEM_VALUE {
    int nCount = 0;                     // 0: empty
    std::string posted;                 // as it came: in degrees C and kPa; several values are joined by ","
    int kind = 0, colour = 0, flag = 0; // with which it came; a label has only the flag
    std::array<float, 4> shown{};       // its numbers in the units that the engineer has chosen
    std::string key;                    // of a label: what it is called in every language
    std::optional<UnitId> of;           // whose report has brought it; of a label nobody's
    std::optional<std::int64_t> readAt; // ms; comes only on request

    // Nothing where the cell has no number: also a blank and a dash are none.
    std::optional<float> Number(int index) const;
    // The pages go on showing the last value. Under a new time, in a file or a curve, only a current one may stand, and
    // what comes only on request only once: `since` is the time of the row before.
    bool IsCurrent(std::int64_t since = 0) const;
};

// The latest value, label and colour of every cell that the pages show: read by the recorder, the diagrams and the
// graphs. The view files an item when its page has taken it.
//
// Readers count sub-section, row and column from 1, as item codes do; row 0 is the header of a column.
class CItemCollector
{
public:
    CItemCollector();
    ~CItemCollector();

    // again: in other display units, not of another report.
    void Store(const ITEM_MSG& item) { Store(item, ReporterOf(item), false); }
    void Store(const ITEM_MSG& item, std::optional<UnitId> reporter, bool again); // for who has asked for it before
    // Whose report brings this value. Nothing: it is a label, or comes only on request.
    static std::optional<UnitId> ReporterOf(const ITEM_MSG& item);
    // Posts all values once more, for other display units.
    void PostAgain() const;
    // Posts an empty value to each cell of the unit that has one; without a unit to those of all.
    void PostBlanks(std::optional<UnitId> unit = {}) const;
    // The same to each that came only on request: to all, or to those of one table.
    void PostBlanksOfReads(int group = 0, int section = 0) const;

    // Null outside the tables.
    const ITEM_VALUE* Find(int group, int section, int sub, int row, int column) const;
    // What the cell is called: the label of its row, the header of its column.
    const std::string& GetText(int group, int section, int sub, int row, int column) const;
    // The same for the program: the key of that text, in group 1.
    const std::string& GetKey(int section, int sub, int row, int column) const;
    // The quantity that its label names, less 80; 0: none.
    int GetColour(int group, int section, int sub, int row, int column) const;
    int GetColourByKey(const ItemAddress& item) const
    {
        return GetColour(item.group, item.section, item.sub, item.code / 100, item.code % 100);
    }
    // It is on, in a row whose label says that this is a fault.
    bool ReportsFault(const ITEM_MSG& item) const;
    // Target and trace in one cell.
    int HasSeveralValues(int group, int section, int sub, int row, int column) const;
    // The text with commas up to the given number of fields. False without such a cell.
    bool GetTextPadded(int group, int section, int sub, int row, int column, std::string& out, int fields) const;

    void ClearAll();

    void SetTimeStamp(int seconds); // negative: now
    int GetTimeStamp() const { return m_timeStamp; }

private:
    struct Grid;
    struct Grids;
    Grid* FindGrid(int group, int section) const;
    template <class Visit>
    void VisitValues(Visit visit) const;
    template <class Which>
    void PostBlanksWhere(Which which) const;
    const ITEM_VALUE* SpecialLabel(int row, int column, int& colour) const;

    std::unique_ptr<Grids> m_grids;
    int m_timeStamp = 0;
};
extern CItemCollector g_ItemStore;
