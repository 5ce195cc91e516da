#pragma once

#include "ztlib/ZtPlotQueue.h"

// The rows behind the curves: one every two seconds, or for each row of a recording.
class SampleQueue : public CZtPlotQueue
{
public:
    // Before the values of a row are put. After a jump in time, as when the computer has slept or another place of a
    // recording is shown, the curves do not go on but have a gap that can be seen.
    void BeginRow();
    void EndRow(); // with the time of the item store
    // Another machine may have hung on the cable before the last silence (BreakNumber): its rows go.
    void ForgetOtherMachine();
    // Seconds from row to row, with the gaps between. Rows that are still to come count too.
    int Duration(int from, int to) const;
    // Takes the rows of a queue with the same columns.
    void GoOnFrom(const SampleQueue& former, int firstRow = 0);

private:
    int m_break = 0;
    int m_since = 0; // rows
};
