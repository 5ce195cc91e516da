#pragma once

#include "monitor/MonMiniGraph.h"
#include "ztlib/ZtStatic.h"

// Names the lines of the trend graph above it.
class CMonIndexStrip : public CZtStatic
{
public:
    bool Create(Window* parent, int x, int y);
    void SetLegend(std::vector<CMonMiniGraph::Line> lines);

protected:
    void OnPaint(Canvas& canvas) override;

private:
    std::vector<CMonMiniGraph::Line> m_lines;
};
