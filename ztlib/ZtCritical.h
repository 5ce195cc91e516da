#pragma once

#include <atomic>
#include <mutex>

// A lock that its holder may take again. Works with std::lock_guard.
class CZtCritical
{
public:
    void Lock()
    {
        m_mutex.lock();
        ++m_depth;
    }
    void Unlock()
    {
        --m_depth;
        m_mutex.unlock();
    }
    bool IsLocked() const { return m_depth > 0; } // by some thread, at this moment
    void lock() { Lock(); }
    void unlock() { Unlock(); }

private:
    std::recursive_mutex m_mutex;
    std::atomic<int> m_depth = 0;
};
