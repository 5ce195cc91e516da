#pragma once

#include "controllers/link/FrameReader.h"
#include "controllers/link/LinkController.h"

// What the cores of the CRC-16 and the 14-byte link have in common: one request brings all data in a burst of pages,
// and the end of the burst the next request.
class BurstController : public LinkController
{
protected:
    using LinkController::LinkController;

    // `lastPage`: of each burst. `firstData`: bursts until the first complete data set.
    void TakePages(FrameReader& pages, int lastPage, int firstData);

    // ---- What a core adds
    virtual bool TakeRead(FrameBytes page) = 0; // for what is read beside the data; false: nothing is
    virtual void Decode(FrameBytes page) = 0;
    virtual void FollowUp(int code, bool huntFailed) = 0;
    virtual bool NothingFollows(int code) const = 0; // after this page, though it was spoilt
};
