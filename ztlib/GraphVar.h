#pragma once

// What the sources of CZtGraph share, and its tests look into. Nobody else includes it.

#include "ztlib/GraphLines.h"
#include "ztlib/ZtGraph.h"
#include "ztlib/ZtPlotQueue.h"

#include <vector>

struct GraphRange {
    float low = 0, high = 0, span = 0, step = 0;
    void Set(float from, float to, int divisions)
    {
        low = from;
        high = to;
        span = to - from;
        step = span / float(divisions);
    }
    friend bool operator==(const GraphRange&, const GraphRange&) = default;
};

// The x scale, and the y scale that all groups share.
struct GraphScale {
    GraphRange home; // as the owner has set it
    GraphRange visible;
    GraphRange reference; // as last set by anybody; of x it goes on with the newest row while the view stays behind
    GraphRange unzoomed;  // where the end of a zoom leads
    float dataLow = 0, dataHigh = 0;
    float lowTick = 0, highTick = 0; // whole steps just outside the data
    int divisions = 1;
    void FindTicks(float step);
};

// Series that share a y axis.
struct GraphGroup {
    int code = 0;
    std::vector<int> series;
    GraphRange home;
    GraphRange fitted;  // moved and widened to hold the values
    GraphRange taken;   // the fitted range that the view stands on: a view that is held keeps its own
    GraphRange visible; // the part of it that the shared scale shows
    float dataLow = 0, dataHigh = 0;
};

struct GraphLook {
    int border = 0;
    Colour borderColour = kBlack;
    int plotBorder = 0;
    Colour plotBorderColour = Rgb(68, 68, 68);
    Colour grid = kBlack;
    int tick = 0;
    Colour tickColour = kBlack;
    int left = 0, top = 0, right = 0, bottom = 0;
    Colour ground = kFaceColour;
    Colour plotGround = kBlack;
    Colour trace = Rgb(0, 0, 200);
    Colour text = kBlack;
    Font font;
    int labelHeight = 16;
    Font nameFont;
    int nameHeight = 16;
    std::string xName;
    Colour xNameColour = kBlack;
    int xFormat = 0;
};

// With one decimal, cut off.
std::string GraphValueLabel(float v);

struct GraphLabel {
    int left = 0, width = 0;
    std::string text;
    friend bool operator==(const GraphLabel&, const GraphLabel&) = default;
};

struct CGraphVar {
    explicit CGraphVar(CZtGraph& graph) : owner(graph) {}

    CZtGraph& owner;
    GraphLook look;
    int notifyMessage = 0;
    int maxSeries = 0;
    CZtPlotQueue* queue = nullptr;
    bool rowsWait = false; // and a message that takes them up
    int rows = 0;          // stored, as last taken up

    // ---- Series and scales (GraphScales.cpp)
    std::vector<AXIS_INFO> series;
    std::vector<GraphGroup> groups;
    GraphScale x, y;
    float anchorLow = 0, anchorHigh = 0; // x range that Rescalex measures from
    bool autoAdjust = true;
    bool hold = false;        // the view stays where Gotox has put it
    bool moved = false;       // the view no longer follows the newest row
    bool zoomed = false;      // always moved too
    bool fittedLater = false; // a range was fitted while the view was held

    enum class Result { Refused, Same, Changed };
    Result SetX(float a, float b);
    Result SetY(float a, float b);
    int SetBoth(float x1, float y1, float x2, float y2); // or none. -1: refused, else what has changed: 1 y, 2 x
    bool MoveAxis(GraphScale& scale, float delta);
    bool IsHeld() const { return moved || zoomMode || panMode; }
    bool Store(int index, AXIS_INFO info);
    void SetHome(GraphGroup& group, float low, float high);
    void FindGroups();
    const GraphGroup& GroupOf(const AXIS_INFO& info) const;
    void SetDivisions(int inX, int inY);
    void Fit(GraphGroup& group); // and show it so
    bool Adjust(GraphGroup& group);
    void TakeFitted();
    void Derive();
    void FindYData();
    void SetRows(int count);
    void TakeRows();
    float Drawn(const AXIS_INFO& info, float v) const;
    float OnSharedScale(const GraphGroup& group, float v) const;
    void Empty();

    void Notify(int notice, int part, Param value);
    void Changed(int axes); // tells the owner and moves the trace

    // ---- Drawing (GraphDraw.cpp)
    Rect plot;     // less the padding
    Rect data;     // where the lines are
    int bands = 0; // width of all axes that are shown
    bool stale = true;
    Picture ground, picture; // without and with lines and x labels
    GraphLines lines;
    std::vector<GraphLines::Line> lineTable;
    std::vector<GraphLabel> xLabels;

    void Redraw(); // at the next painting
    void Layout();
    bool HasDataArea() const { return data.Width() >= 2 && data.Height() >= 2; }
    void Draw();
    int GridX(int i) const;
    int FirstRowX() const; // where row 0 is or would be
    void DrawGround();
    void DrawBands(Canvas& canvas);
    void DrawXLabels();
    std::vector<GraphLabel> FindXLabels() const;
    std::string GetStrXLabel(float value) const;
    GraphLines::Area Area();
    GraphLines::Rows Rows();
    void FollowRows(); // draws only what has come
    void DrawOverlays(Canvas& canvas) const;

    // ---- Zoom, move and trace (GraphView.cpp)
    bool zoomMode = false, panMode = false, traceMode = false;
    bool pressed = false;              // inside the data area
    bool dragX = false, dragY = false; // the cross
    bool panning = false;
    bool band = false;
    Point pressPoint, bandFrom, bandTo;

    Point cross, snapped; // the point on the traced line, dashed while it differs
    int traceColumn = -1; // of the queue; none: -1
    int traceRow = -1;
    float traceValue = 0;
    bool traceNewest = false;
    int traceAnchor = 0; // pixel column that the trace keeps when rows go by
    int toldRow = -1;
    TimeStamp traceTime = -1, toldTime = -1;

    float XAt(int px) const;
    float YAt(int py) const;
    int PixelX(float v) const;
    int PixelY(float v) const;
    Point Inside(Point p) const;
    bool ZoomTo(float x1, float y1, float x2, float y2);
    bool ResetView();
    int RowAt(int px, bool strict) const;
    bool TraceAt(int row);
    bool TraceNearest(int row, float yValue);
    void PlaceTrace(const AXIS_INFO& info, int row);
    void SetCross(Point to);
    void RefreshTrace();
    void EndTraceDrag();
    void LoseTrace(); // its line has gone
    void InvalidateCross() const;
    void EndPress();
};
