#pragma once

#include "proto/CommandState.h"
#include "tools/ToolDialog.h"

// Laboratory: forces the expansion valves, fans and drain pumps of the indoor units, and corrects their superheat.
// Execute and Cancel/Clear fill g_IduEevTable and raise the request of the chosen kind; Cancel/Clear also
// that of every other kind that the model has.
class CIDULEVControl : public CCommandDialog
{
public:
    static constexpr int kUnits = 64;
    // clang-format off
    enum Number : int {
        kMinimise = 1500, kClose,
        kSelectAll = 3403, kUnselectAll, kExecute, kSetAll = 3408, kCancel = 3412, kAllValue = 3710,
        kKind = 10, // in the order of EevKind
        // of unit 1; the others follow
        kBox = 100, kValue = 200, kMore = 300, kLess = 400,
    };
    // clang-format on

    // What may be typed, and how the frame carries it: typed / divisor + offset.
    struct Scale {
        int least, most, divisor = 1, offset = 0;
    };
    static Scale ScaleOf(EevKind kind); // for the connected model

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    bool IsSending() const override { return AnyEevRequest(); }
    void DropCommands() override;
    void FollowUnits() override;
    std::string LeftForced() const override;

private:
    EevKind Kind();
    bool IsSelected(int index) { return m_sheet.Check(kBox + index).GetCheck(); }
    int Typed(int index);
    bool MaySend();
    void Execute();
    void CancelClear();

    bool m_ownTicks = false;     // an order of the chosen kind has gone out with them
    bool m_toldReleased = false; // what the next Execute releases
};
