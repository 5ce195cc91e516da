#pragma once

#include "platform/core/TimeStamp.h"
#include "ztlib/ZtCritical.h"

#include <cmath>
#include <vector>

class CZtGraph;

// Stands in a row where a column has no value: its line has a gap there. Known by std::isnan.
constexpr float kNoValue = NAN;

// One column of a plot queue.
struct PLOT_DATA {
    std::uint64_t dwUserData = 0; // for the caller alone
    float fMin = 0, fMax = 0;     // smallest and largest stored value; fMin > fMax while the rows hold none
    float fBuffer = 0;            // what the next Insert stores
    int nAtMin = 0, nAtMax = 0;   // rows that equal them: only when none is left, the column is searched
    float* pfData = nullptr;      // its ring
};

// The last rows of many columns, each row with its time stamp. Graphs that show columns are told of every new row;
// a queue that is emptied, built anew or destroyed tells them too.
//     queue.Create(7200, 3, 2, 1);
//     queue.PutBuffer(0, 21.5f);
//     queue.Insert(timeStamp, false);
class CZtPlotQueue
{
public:
    CZtPlotQueue() = default;
    ~CZtPlotQueue() { Destroy(); }
    CZtPlotQueue(const CZtPlotQueue&) = delete;
    CZtPlotQueue& operator=(const CZtPlotQueue&) = delete;

    // `interval`: seconds from row to row, for times beyond the stored rows. `graphs`: how many can show it.
    bool Create(int rows, int columns, int interval, int graphs);
    void Destroy();
    void Clear();
    bool IsCreated() const { return !m_columns.empty(); }
    bool IsEmpty() const { return m_count == 0; }
    bool IsFull() const { return m_count == m_capacity; }

    // A value that is not finite is refused. Values stay for the next rows, unless Insert clears them.
    bool PutBuffer(int column, float value);
    void PutNoValue(int column);
    // What a column holds, in another unit: times `factor` (above 0), plus `zero`. SetAxisRange makes a graph follow.
    void Rescale(int column, double factor, double zero);
    void ClearBuffer();
    // A negative time stamp: now. Returns the one that was stored.
    TimeStamp Insert(TimeStamp t, bool clearBuffers);

    int GetItemCount() const { return int(m_columns.size()); }
    int GetMaxCount() const { return m_capacity; }
    int GetDataInterval() const { return m_interval; }
    int GetCount() const { return m_count; }
    float GetData(int column, int row) const; // row 0 is the oldest; 0 outside
    // Rows before the first and after the last one are counted on by the interval.
    TimeStamp GetTimeStamp(int row) const;
    TimeStamp CalcTimeStamp(TimeStamp t, int rows) const;
    bool SetUserData(int column, std::uint64_t value);
    std::uint64_t GetUserData(int column) const;

    // For reading more than one value while another thread could write.
    void Lock() { m_lock.Lock(); }
    void Unlock() { m_lock.Unlock(); }

    // ---- The rings themselves. Row r stands at (front + r) % GetMaxCount().
    int GetFront() const { return m_front; }
    int GetRear() const { return m_rear; }
    const TimeStamp* GetQueueTimeStamp() const { return m_times.data(); }
    const PLOT_DATA* GetQueueData(int column) const; // null outside

    // ---- For graphs
    int RegisterNotify(CZtGraph* graph); // its place, -1 when all are taken
    bool UnregisterNotify(CZtGraph* graph);
    // Rows that this graph has not drawn, and where in the ring they begin.
    bool GetUntreatedInfo(const CZtGraph* graph, int* untreated, int* start) const;
    bool ClearUntreatedInfo(const CZtGraph* graph);

private:
    struct Notify {
        CZtGraph* graph = nullptr;
        int start = 0, untreated = 0;
    };
    const Notify* Find(const CZtGraph* graph) const;

    std::vector<PLOT_DATA> m_columns;
    std::vector<float> m_values; // column after column
    std::vector<TimeStamp> m_times;
    std::vector<Notify> m_graphs;
    int m_maxGraphs = 0;
    int m_capacity = 0, m_interval = 0;
    int m_count = 0, m_front = 0, m_rear = 0;
    mutable CZtCritical m_lock;
};
