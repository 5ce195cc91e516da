#include "monitor/SampleQueue.h"

#include "proto/ItemCollector.h"
#include "proto/UnitReports.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace
{
constexpr int kGapRows = 60; // some pixels, also where two hours are shown
constexpr int kDay = 24 * 60 * 60;

// Seconds. A recording knows no day, and no time stamp knows the month: what seems to go back may be midnight. But it
// does go back when the clock is put right, and when another place of a recording is shown.
int TimeBetween(TimeStamp from, TimeStamp to)
{
    const int on = to - from, overMidnight = on % kDay + kDay;
    return on < 0 && overMidnight < -on ? overMidnight : on;
}
} // namespace

void SampleQueue::BeginRow()
{
    // A busy computer may leave out a row or two.
    constexpr int kMostMissing = 3;
    const TimeStamp now = g_ItemStore.GetTimeStamp();
    if (!IsEmpty() && std::abs(TimeBetween(GetTimeStamp(GetCount() - 1), now)) > kMostMissing * GetDataInterval()) {
        for (int column = 0; column < GetItemCount(); ++column)
            PutNoValue(column);
        for (int row = 0; row < kGapRows; ++row)
            Insert(now, false);
        m_since += kGapRows;
    }
    if (std::exchange(m_break, BreakNumber()) != m_break)
        m_since = 0;
}

void SampleQueue::EndRow()
{
    Insert(g_ItemStore.GetTimeStamp(), false);
    ++m_since;
}

int SampleQueue::Duration(int from, int to) const
{
    int seconds = 0;
    for (int row = from; row < to; ++row)
        seconds += std::max(TimeBetween(GetTimeStamp(row), GetTimeStamp(row + 1)), 0);
    return seconds;
}

void SampleQueue::GoOnFrom(const SampleQueue& former, int firstRow)
{
    for (int row = firstRow; row < former.GetCount(); ++row) {
        for (int column = 0; column < GetItemCount(); ++column) {
            PutNoValue(column);
            PutBuffer(column, former.GetData(column, row));
        }
        Insert(former.GetTimeStamp(row), false);
    }
    m_break = former.m_break;
    m_since = former.m_since;
}

void SampleQueue::ForgetOtherMachine()
{
    const int rows = m_break == BreakNumber() ? std::min(m_since, GetCount()) : 0;
    if (rows == GetCount())
        return;
    SampleQueue kept;
    kept.Create(std::max(rows, 1), GetItemCount(), GetDataInterval(), 1);
    kept.GoOnFrom(*this, GetCount() - rows);
    Clear();
    GoOnFrom(kept);
}
