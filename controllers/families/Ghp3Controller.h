#pragma once

#include "controllers/families/Crc16Controller.h"

// What the gas heat pumps of generation 3 do otherwise:
//   versions -> models and serial numbers -> all data
// and a key in a request for the data brings further pages, of the engine and its control unit.
class Ghp3Controller final : public Crc16Controller
{
public:
    explicit Ghp3Controller(const Crc16Class& of) : Crc16Controller(of, kMostInfoRequests) {}

    void OnTick() override;
    bool StartProductInfo() override;

private:
    static constexpr int kMostInfoRequests = 11;

    void AskPage(int page) override;
    void FollowUp(int code, bool huntFailed) override;
    void AskInfo() override;
    void TakeInfo(FrameBytes frame) override;

    int* m_keyed = nullptr; // the request whose key is going out
    int m_keysSent = 0;
    int m_versionTries = 0; // after a round of data
    bool m_infoAsked = false;
    bool m_infoCame = false; // of at least one unit, in the present read
};
