#pragma once

#include "monitor/UxLabel.h"
#include "proto/ItemPosting.h"
#include "ztlib/ZtDialog.h"

#include <array>
#include <functional>
#include <string>
#include <vector>

// The indoor units: eight on a page. Of their 18 values one page of columns shows the first nine, the other one the
// rest. Which columns show the mode and the fan as icons is told by their headings.
class CMonTblSec2 : public CZtDialog
{
public:
    // onUnit: the first cell of an indoor unit was clicked; counted from 0.
    CMonTblSec2(int units, std::function<void(int unit)> onUnit);

    std::uint32_t SetItem(ITEM_MSG& item);                   // 0: taken
    static constexpr std::uint32_t kNoIconCode = 0x04000000; // a text for a column of icons

    int StepPage(int direction); // round about; returns the page shown, from 0
    int ToggleColumnPage();      // returns the page of columns shown, from 0

protected:
    void OnCreate() override;
    void OnCommand(int number) override;

private:
    static constexpr int kRows = 8, kCells = 10, kColumns = 19;

    struct Value {
        std::string text;
        int state = 0;
    };
    struct Unit {
        std::array<Value, kColumns> values;
        int mode = 0, fan = 0; // frames of their icons; 0: blank
    };
    struct Icons {
        int column = -1; // that they stand for
        std::array<CUxLabel, kRows> rows;
    };

    int CellOf(int column) const; // -1: on the other page of columns
    void ShowHeading(int column);
    void ShowValue(int unit, int column);
    void ShowAll();
    void PlaceIcons();

    const int m_unitCount;
    const std::function<void(int)> m_onUnit;
    int m_page = 0, m_columnPage = 0;
    std::array<std::string, kColumns> m_headings;
    std::vector<Unit> m_units; // whole pages: those beyond the last unit stay blank
    std::array<CUxLabel, kCells> m_headingCells;
    std::array<std::array<CUxLabel, kCells>, kRows> m_cells;
    Icons m_modeIcons, m_fanIcons;
};
