#pragma once

#include <chrono>
#include <stop_token>

namespace vxVideo
{

/// By what a capture keeps its pace: the steady clock of the system, unless somebody has another one.
class CaptureClock
{
public:
    using Time = std::chrono::steady_clock::time_point;

    virtual ~CaptureClock() = default;

    [[nodiscard]] virtual Time Now() const;

    /// Returns at once for a time that has passed, and as soon as it is to stop.
    virtual void WaitUntil(Time time, const std::stop_token& stop) const;
};

} // namespace vxVideo
