#pragma once

#include <chrono>
#include <cstdint>

namespace misc
{

/// Measures the time from Start to Stop. Until Stop all times are 0.
///
/// GetTotalSeconds counts the whole time in full seconds, GetSecondsOfMinute only what is beyond the last full minute,
/// and so on.
class vxStopClock
{
public:
    virtual ~vxStopClock() = default;

    virtual void Start();
    virtual void Stop();

    [[nodiscard]] virtual std::int64_t GetDays() const;
    [[nodiscard]] virtual std::int64_t GetHoursOfDay() const;
    [[nodiscard]] virtual std::int64_t GetMinutesOfHour() const;
    [[nodiscard]] virtual std::int64_t GetSecondsOfMinute() const;
    [[nodiscard]] virtual std::int64_t GetMillisecondsOfSecond() const;

    [[nodiscard]] virtual std::int64_t GetTotalHours() const;
    [[nodiscard]] virtual std::int64_t GetTotalMinutes() const;
    [[nodiscard]] virtual std::int64_t GetTotalSeconds() const;
    [[nodiscard]] virtual std::int64_t GetTotalMilliseconds() const;

protected:
    using Clock = std::chrono::steady_clock;

    Clock::time_point m_start;
    Clock::time_point m_stop;

private:
    template <class Unit>
    [[nodiscard]] std::int64_t Count() const
    {
        return std::chrono::duration_cast<Unit>(m_stop - m_start).count();
    }
};

} // namespace misc
