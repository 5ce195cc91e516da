#pragma once

#include "controllers/link/Link.h"

#include <functional>
#include <utility>

// A transfer asks for one thing after the other. What does not come within a second is asked for again, and in the end
// it gives up. Other pages may still be on their way, so only silence makes it ask again: a burst of data can last
// longer than all its requests, and a unit need not listen while it sends. A line that never gets quiet is
// not waited for.
class TransferSteps
{
public:
    static constexpr int kUsualRequests = 4;

    // `running`: its flag in TransferState.h; whoever clears that ends it. `ask` writes the request of the present
    // step. `giveUp` ends it, or goes on with the next step.
    TransferSteps(
        int& running, std::function<void()> ask, std::function<void()> giveUp,
        std::function<int()> mostRequests = [] { return kUsualRequests; })
        : m_running(running), m_ask(std::move(ask)), m_giveUp(std::move(giveUp)),
          m_mostRequests(std::move(mostRequests))
    {
    }

    bool Runs() const { return m_running; }
    void AskNext();  // the first step, or one after a step that has come
    void AskAgain(); // or gives up
    void OnTick(const Link& link);

private:
    int& m_running;
    std::function<void()> m_ask, m_giveUp;
    std::function<int()> m_mostRequests; // for the present step
    int m_requests = 0;
    int m_sinceRequest = 0, m_sinceStep = 0; // ms
};
