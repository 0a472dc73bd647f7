#pragma once

#include <chrono>
#include <cstdint>

/// How often the simulation did its costly work, and how long that took, for the report. Times are in milliseconds.
class vxRovanSimulationTimings
{
public:
    void StartCutting() noexcept { m_cutting.Start(); }
    void StopCutting() noexcept { m_cutting.Stop(); }
    /// Comes with each step, also when there is nothing to check, which then takes no time.
    void CountCollCheck() noexcept { ++m_collisionChecks.count; }
    void StartCollCheck() noexcept { m_collisionChecks.start = Work::Clock::now(); }
    void StopCollCheck() noexcept { m_collisionChecks.Stop(); }
    void StartOpChange() noexcept { m_operationChanges.Start(); }
    void StopOpChange() noexcept { m_operationChanges.Stop(); }

    [[nodiscard]] std::uint32_t GetCuttingCallCount() const noexcept { return m_cutting.count; }
    [[nodiscard]] std::uint32_t GetCuttingTime() const noexcept { return m_cutting.GetTime(); }
    [[nodiscard]] std::uint32_t GetCollCheckCallCount() const noexcept { return m_collisionChecks.count; }
    [[nodiscard]] std::uint32_t GetCollCheckTime() const noexcept { return m_collisionChecks.GetTime(); }
    [[nodiscard]] std::uint32_t GetOpChangeCallCount() const noexcept { return m_operationChanges.count; }
    [[nodiscard]] std::uint32_t GetOpChangeTime() const noexcept { return m_operationChanges.GetTime(); }

    /// The stock counts its cuts itself.
    [[nodiscard]] std::uint32_t GetNumberOfSimulatedCuts() const noexcept { return m_simulatedCuts; }
    void SetNumberOfSimulatedCuts(std::uint32_t count) noexcept { m_simulatedCuts = count; }

private:
    struct Work
    {
        using Clock = std::chrono::steady_clock;

        void Start() noexcept
        {
            ++count;
            start = Clock::now();
        }
        void Stop() noexcept { time += Clock::now() - start; }
        [[nodiscard]] std::uint32_t GetTime() const noexcept
        {
            return static_cast<std::uint32_t>(std::chrono::duration_cast<std::chrono::milliseconds>(time).count());
        }

        std::uint32_t count = 0;
        Clock::time_point start;
        Clock::duration time{}; ///< most cuts take less than a millisecond
    };

    Work m_cutting;
    Work m_collisionChecks;
    Work m_operationChanges;
    std::uint32_t m_simulatedCuts = 0;
};
