#pragma once

#include <memory>

namespace platform
{

class MessageQueue;

/// The end of something that one thread does and another waits for.
///
/// Whoever waits still handles what is sent to his windows, so the two can't wait for each other.
class Completion
{
public:
    void Signal();

    /// To be called by one thread only. Once it is back, the object may go.
    void Wait();

private:
    bool m_done = false;
    std::shared_ptr<MessageQueue> m_waiting;
};

} // namespace platform
