#pragma once

#include "platform/ui/Window.h"

#include <memory>
#include <string>

class CZtPlotQueue;
struct CGraphVar;

// One line of a graph.
struct AXIS_INFO {
    int nColumn = 0;            // of the plot queue; shown once in a graph
    int nGroupCode = 0;         // lines with the same code share one y axis
    int nAxisWidth = 40;        // of the band with its labels, 16 to 100 pixels
    float fMin = 0, fMax = 100; // home range of the axis; that of the first line of a group counts
    bool bShowAxis = true;
    bool bShowGraph = true;
    bool bDigital = false;           // two levels: a value above 0 lies at the on level, any other at the off level
    int nOnLevel = 0, nOffLevel = 0; // 0 to 100, on the axis
    int nLineWidth = 1;              // 0: not drawn
    Colour crLine = kBlack;
    Colour crLabel = kBlack; // numbers of the axis
    Colour crAxis = kBlack;  // line above its name
    Colour crName = kBlack;
    std::string szName; // at most 15 characters
};

struct AXIS_RANGE {
    float fMin = 0, fMax = 0;
};

// What a graph posts to its parent, under the number given to Create: a = notice + part * 65536, b as told here.
enum GraphNotice {
    kGraphRange = 0, // b: 1 y, 2 x, 3 both have changed; 0x10000 more when new rows did it
    kGraphRows = 1,  // b: rows stored
    kGraphMouse = 2, // part 0 pressed, 1 released, 2 moved, 3 zoomed, 4 zoom ended, 5 move ended;
                     // b: 1 while the view does not follow the newest row
    kGraphTrace = 3, // part 0, b: 1 another value, 0 nothing traced any more; part 1, b: row, or -1
};

// Lines over time from the columns of a plot queue: x counts its rows from the oldest. Follows the newest row, fits the
// y ranges to the values, and can be zoomed, moved and read with a cross.
// Time goes with the pixels shown: a graph that is hidden keeps its ranges and notices up to date and draws nothing.
class CZtGraph : public Window
{
public:
    CZtGraph();
    ~CZtGraph() override;

    bool Create(Window* parent, int notifyMessage, int maxSeries, int x, int y, int width, int height);
    bool IsCreated() const { return Exists(); }
    int GetWidth() const { return Place().Width(); }
    int GetHeight() const { return Place().Height(); }
    // Leaves the former queue and drops all series. The queue must have been created; either may go first.
    bool SetQueue(CZtPlotQueue* queue);

    // ---- Look. Can be set before and after creation; what changes nothing repaints nothing.
    void SetBorder(int width, Colour colour);
    void SetPlotBorder(int width, Colour colour);
    void SetGrid(int xDivisions, int yDivisions, Colour colour);
    void SetRuler(int tickLength, Colour colour); // 0 to 16
    void SetPadding(int left, int top, int right, int bottom);
    void SetPadding(int all) { SetPadding(all, all, all, all); }
    void SetBkColor(Colour colour);
    void SetPlotBkColor(Colour colour);
    void SetTraceLineColor(Colour colour);
    void SetTextColor(Colour colour);
    bool SetFont(const Font& font);
    bool SetAxisNameFont(const Font& font);
    void SetXaxisName(std::string_view name);
    void SetXaxisNameColor(Colour colour);
    // 0 number of the row, 1 seconds, 2 minutes, 8 to 10 time since row 0, 11 to 13 time stamp of the row (10 and 13
    // as hh:mm:ss); 3 to 7 time stamps once there are rows, elapsed time before: 7 gives 13 and 8.
    void SetXLabelFormat(int format);

    // ---- Series, counted in the order of adding
    int AddAxisInfo(const AXIS_INFO& info); // -1: refused
    bool SetAxisInfo(int series, const AXIS_INFO& info);
    bool GetAxisInfo(int series, AXIS_INFO* info) const;
    bool DelAxisInfo(int series);
    void ClearAxisInfo();
    int GetAxisCount() const;
    int FindAxisIndex(int column) const;
    bool ShowGraph(int series, bool show);
    bool IsShowGraph(int series) const;
    bool SetLineColor(int series, Colour colour);

    // ---- Axis groups, in the order of their first series
    int GetAxisGroupCount() const;
    int GetAxisGroupCount(int group) const; // its series
    int GetAxisGroupCode(int group) const;  // -1 outside
    int FindAxisGroupIndex(int code) const;
    bool GetAxisRange(int group, AXIS_RANGE* range) const; // the home range, not the one fitted to the values
    bool SetAxisRange(int group, const AXIS_RANGE& range); // false when it is narrower than 1
    bool ShowAxis(int group, bool show);
    bool IsShowAxis(int group) const;
    bool SetAutoAdjust(bool on);

    // ---- View. x in rows; y on a scale that all groups share, its home range being that of every axis.
    bool SetRange(float x1, float y1, float x2, float y2);
    bool SetScale(float xSpan, float ySpan);
    bool GetRange(float* x1, float* y1, float* x2, float* y2) const; // each may be null
    float GetxMin() const;
    float GetxMax() const;
    float GetyMin() const;
    float GetyMax() const;
    float GetxScale() const; // span
    float GetyScale() const;
    float GetxCenter() const { return GetxScale() * 0.5f; } // half the span
    float GetyCenter() const { return GetyScale() * 0.5f; }

    using Window::Move;
    bool Move(float dx, float dy);
    bool Move(int direction, float amount); // 1, 5: y up; 4: y down; 2, 10: x on; 8: x back
    bool IsMovable(int mask) const;         // room to the 8 left, 4 top, 2 right, 1 bottom
    bool Gotox(float x);                    // and stays there until the newest row comes to its end
    bool Rescalex(float span);              // from the start of the view; negative: from its end

    // ---- Modes. Without them Shift zooms and Ctrl moves.
    bool SetZoom(bool on, bool reset);
    bool SetPanning(bool on); // excludes the two others
    bool SetTrace(bool on);
    bool GetZoom() const;
    bool GetPanning() const;
    bool GetTrace() const;
    bool IsZoomed() const;
    float GetTraceValue() const; // kNoValue over a gap

    void Plot();   // takes up new rows; Insert asks for it by itself
    void Update(); // draws everything anew

protected:
    // Runs at the end of Create: the place where a class gives itself its look.
    virtual void InitControl() {}

    Param OnMessage(int message, Param a, Param b) override;
    void OnPaint(Canvas& canvas) override;
    void OnSize(Size size) override;
    void OnDestroy() override;
    bool OnPress(const Pointer& p) override;
    void OnMove(const Pointer& p) override;
    void OnRelease(const Pointer& p) override;
    void OnCaptureLost() override;

private:
    friend class CZtPlotQueue;
    void OnQueueCleared();
    void OnQueueGone();

    std::unique_ptr<CGraphVar> m_var;
};
