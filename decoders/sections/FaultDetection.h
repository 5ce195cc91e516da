#pragma once

#include "proto/FrameBytes.h"
#include "proto/Reported.h"

#include <optional>

// Group 11: the check of the refrigerant amount. Command codes 32 and 38; layouts in FaultDetection.cpp.
class FaultDetection
{
public:
    void DecodeFddPage(FrameBytes frame);   // 32
    void DecodeInputMass(FrameBytes frame); // 38

    static void PostLabels(bool inputMass);
    // testRunCode: where the window of the automatic test run shows the mass.
    void SetFddSection(int testRunCode) const;
    void SetFddValueRow() const; // what code 38 brings

private:
    int m_state = 0, m_completed = 0;
    Reported<int> m_displayStep, m_step, m_remaining, m_result;
    int m_oduEev = 0, m_iduEev = 0, m_amount = 0; // judgements
    Reported<int> m_inputMass;                    // tenths
    int m_realMass = 0;                           // the same
    std::optional<int> m_initialMass;             // the same
    Reported<float> m_mass, m_percentage;         // right now
};
