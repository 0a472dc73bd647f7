#pragma once

#include <platform/file.h>

#include <chrono>
#include <optional>

/// For the sources of this folder only.
namespace platform
{

/// One descriptor that tells a thread's loop whether something waits.
class MessageDescriptor
{
public:
    using Clock = std::chrono::steady_clock;

    MessageDescriptor();

    [[nodiscard]] int Get() const noexcept { return m_watcher.GetDescriptor(); }

    /// Readable now or else from that time on, and whenever something that it watches is.
    void Announce(bool now, Clock::time_point later) noexcept;

    /// Whether it was announced that something waits now.
    [[nodiscard]] bool IsSet() const noexcept { return m_eventSet; }

    /// False when the limit has passed before it was readable.
    [[nodiscard]] bool Wait(std::optional<std::chrono::milliseconds> limit) const;

    void Watch(int descriptor);
    void Forget(int descriptor) noexcept;

private:
    File m_event; ///< set while something waits
    File m_alarm; ///< goes off at the announced time
    File m_watcher;
    bool m_eventSet = false;
    Clock::time_point m_alarmTime = Clock::time_point::max();
};

} // namespace platform
