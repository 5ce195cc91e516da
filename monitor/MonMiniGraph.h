#pragma once

#include "monitor/GraphItems.h"
#include "monitor/SampleQueue.h"
#include "proto/ItemPosting.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtGraph.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class CZtTabCtrl;

// A trend graph of the monitoring page. What it shows is proposed by the decoder: a list of items, each with a colour.
// Items of the indoor-unit list are sampled for every indoor unit, and the lines of one unit are shown.
class CMonMiniGraph : public CZtDialog
{
public:
    // Its own place among the tabs, which it names after what it draws.
    CMonMiniGraph(int index, CZtTabCtrl& tabs);

    // "11010401, 11020405": section, sub-section, row (2), column (2), number within the cell, colour digit.
    // With another list, as when the unit tells another type than was chosen, the curves begin anew. 0: taken.
    std::uint32_t SetPreset(ITEM_MSG& item);
    enum PresetError : std::uint32_t {
        kNoPreset = 0x00100000,
        kPresetTooLong = 0x00004000,
        kBadPreset = 0x00002000,
        kNoAxis = 0x00001000, // the values of that row are not drawn, or its label has not come yet
    };
    void PushSample();
    // What it has drawn, for the graph that takes its place: this goes on with it when it is given the same list.
    struct History {
        struct Entry {
            GRAPH_ITEM item;
            int type = 0;
            std::string name; // key of its label
            Colour colour = kBlack;
            friend bool operator==(const Entry&, const Entry&) = default;
        };
        std::vector<Entry> entries;
        std::unique_ptr<SampleQueue> queue;
    };
    History TakeHistory();
    void GoOnWith(History history) { m_former = std::move(history); }
    void ShowUnit(int unit); // from 0
    void DisplayUnitsChanged(const DISPLAY_UNITS& before);

    struct Line {
        Colour colour = kBlack;
        std::string name;
    };
    std::vector<Line> GetLegend() const; // one for each colour

    const CZtGraph& GetGraph() const { return m_graph; }
    const CZtPlotQueue& GetQueue() const { return m_queue; }

protected:
    void OnCreate() override;
    void OnSize(Size size) override;

private:
    static constexpr int kIduSection = 2;

    using Entry = History::Entry;
    static std::optional<Entry> ParseEntry(std::string_view text);
    bool IsPerUnit() const { return !m_entries.empty() && m_entries[0].item.section == kIduSection; }
    void AddLines();

    const int m_index;
    CZtTabCtrl& m_tabs;
    int m_unitCount = 0; // indoor units
    int m_unit = -1;     // shown
    int m_whole = 0;     // rows with all values, one after the other
    int m_waits = 0;     // rows left out before the first one
    std::vector<Entry> m_entries;
    SampleQueue m_queue;
    History m_former;
    CZtGraph m_graph;
};
