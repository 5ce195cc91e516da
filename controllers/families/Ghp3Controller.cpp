#include "controllers/families/Ghp3Controller.h"

#include "proto/SystemState.h"

#include <algorithm>
#include <utility>

using namespace crc16;

namespace
{
constexpr int kKeyedRequests = 2; // the units do not acknowledge
constexpr int kInfoKey = '@';

// In the order in which they are served. A key stands in byte 4 or in byte 5.
constexpr struct Key {
    int* request;
    int first, second;
} kKeys[] = {
    {&g_MiscInfoRequest, 'A', 0}, {&g_EcuNameRequest, 0, 'B'}, {&g_EcuStateRequest, 0, 'C'},
    {&g_EcuNgRequest, 0, 'E'},    {&g_EcuDtcRequest, 0, 'D'},  {&g_EcuDtcClearRequest, 0, 'F'},
};
} // namespace

// Forcing leaves no request for a key. Were the codes cleared at its end, those that nobody has seen would go too; and
// the other tables would stay empty until then without a word.
void Ghp3Controller::OnTick()
{
    bool refused = false;
    for (const Key& key : kKeys)
        refused |= g_OduControlPending && std::exchange(*key.request, 0);
    if (refused)
        TellText("TXT_FORCE_BUSY");
    Crc16Controller::OnTick();
}

void Ghp3Controller::AskPage(int page)
{
    if (page != kAllData) { // a key would be lost there
        m_link.Write(BuildRequest(m_class.order, page, kFirstIndex, 0));
        return;
    }
    const Key* const found =
        std::ranges::find_if(kKeys, [](const Key& k) { return !g_OduControlPending && *k.request != 0; });
    Key key = found != std::end(kKeys) ? *found : Key{};
    if (key.request != m_keyed)
        m_keysSent = 0;
    m_keyed = key.request;
    if (m_keyed && ++m_keysSent > kKeyedRequests) {
        *std::exchange(m_keyed, nullptr) = 0;
        key = {};
    }
    m_link.Write(BuildRequest(m_class.order, page, kFirstIndex, key.first, key.second));
}

void Ghp3Controller::FollowUp(int code, bool huntFailed)
{
    if (code == kVersions && m_infoAsked && !m_commands.Forces()) { // after a lost page: only the data are missing
        RequestPage(kAllData);
    } else if (code == kVersions && !m_infoAsked) {
        m_infoAsked = true;
        g_ProductInfoRead = 1;
        StartProductInfo();
        m_info.AskAgain(); // at the start it goes out twice
    } else {
        // One that never tells its versions would leave a gap after each round. The hub still asks now and then.
        constexpr int kMostTries = 5;
        const bool asks = !m_infoAsked && m_versionTries < kMostTries;
        m_versionTries += code == kEndOfCycle;
        Crc16Controller::FollowUp(code, huntFailed || asks);
    }
}

bool Ghp3Controller::StartProductInfo()
{
    m_infoCame = false;
    m_info.AskNext();
    return true;
}

void Ghp3Controller::AskInfo()
{
    if (m_infoCame) { // the other units have nothing to tell
        EndInfo(true);
        return;
    }
    HoldData();
    m_link.Write(BuildRequest(m_class.order, kAllData, kFirstIndex, kInfoKey));
}

void Ghp3Controller::TakeInfo(FrameBytes frame)
{
    const int code = frame[2], unit = frame[3] - kFirstIndex;
    if (code == kEngineInfo) {
        Decode(frame);
        m_infoCame = true;
        if (unit + 1 >= g_System.UnitOfODU)
            EndInfo(true);
    } else if (code == kEndOfCycle) { // it has overlooked the key
        m_info.AskAgain();
    }
}
