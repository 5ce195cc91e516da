#pragma once

#include "proto/SystemState.h"
#include "tools/ToolDialog.h"

// Judges once a second what two outdoor and sixteen indoor units report about their own sensors and valves: passed
// after enough good samples in a row, failed for good at the first bad one. Sends nothing, and no menu opens it.
class CAutoCheck : public CToolDialog
{
public:
    static constexpr int kOdus = 2, kIdus = 16, kSensors = 3;
    // clang-format off
    enum Number : int {
        kMinimise = 1501, kClose, kStart = 1523, kSelectAll, kRefresh,
        // of unit 1; the others follow. An outdoor unit has lamps for three sensors
        kOduBox = 1504, kIduBox = 1506, kOduIcon = 100, kIduIcon = 110,
        kOduState = 130, kOduResult = 140, kIduState = 150, kIduResult = 170,
    };
    // clang-format on
    int PictureOf(int number) const; // of an icon or a lamp

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    void OnTimer(int) override;

private:
    struct Judgement {
        int samples = 0;
        bool failed = false;
    };
    void ShowPicture(int number, int picture);
    void ShowLamps(SELF_CHECK check, int stateLamp, int resultLamp);
    void JudgeIndoorUnit(int unit);
    void JudgeOutdoorUnit(int unit);
    void ResetJudgement();

    Judgement m_odu[kOdus], m_idu[kIdus];
    std::unordered_map<int, int> m_pictures;
    bool m_selectAll = false;
};
