#pragma once

#include <rovan/report/vxRovanSimulationReport.h>
#include <rovan/shell/core/Core.h>

#include <chrono>

class vxRovanShellCollisionControl;

/// Hears a whole run and writes it into a report. With the last move, or when the programme is unloaded, it leaves the
/// dispatcher.
class vxRovanReportCreatorNotificationHandler final : public vxRovanPluginNotificationHandler
{
public:
    using Report = misc::vxAutoPointer<vxRovanSimulationReport>;

    /// @param core must live as long as this object, and so must the checks and the progress
    /// @param progress hears of each move, and may abort the run; null when nobody waits for it
    vxRovanReportCreatorNotificationHandler(shell::Core& core, const vxRovanShellCollisionControl& checks,
                                            const Report& report, vxIProgressHandlerBase* progress);

    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator operation, MoveIterator move,
                          const double& fraction) override;
    void OnProximityEvent(const vxRovProximityEvent& event, OperationIterator operation, MoveIterator move,
                          const double& fraction) override;
    void OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& kind) override;
    void OnWarningMessage(const misc::vxWarningMessage& warning) override;
    void OnSimulationError(misc::vxException error) override;
    void OnChangedSimulationState(vxRovanSimulationStatus& status) override;
    void OnChangedToolPathPosition() override;
    void OnLastSimulationStepCompleted() override;
    void OnToolPathInvalidated() override { Leave(); }
    void OnBeginRestart() override;
    void OnGougeReport(vxRovanDeviationReport& report) override;
    void OnExcessReport(vxRovanDeviationReport& report) override;
    void OnRender() override;

    /// Whether a step has failed twice at the same place, so that the run would never end.
    [[nodiscard]] bool IsStuck() const noexcept { return m_isStuck; }

    /// Writes down what was counted on the way.
    void Finish();

private:
    using Clock = std::chrono::steady_clock;

    /// Of a move, or of none.
    struct Place
    {
        bool operator==(const Place&) const = default;

        const shell::Core::Move* move = nullptr;
        double fraction = 0;
    };

    [[nodiscard]] Place GetPlace() const noexcept { return {m_core.GetCurrentMove(), m_core.position.completion}; }
    template <class Event, class... Details>
    void AddEvent(const Place& place, const Details&... details);
    template <class Event>
    void AddDeviations(const vxRovanDeviationReport& report);
    void NoteLeftOut(const Place& place);
    void ReportLeftOut();
    void MeasureMemory();
    void Leave();

    shell::Core& m_core;
    const vxRovanShellCollisionControl& m_checks;
    const std::shared_ptr<const shell::Programme> m_programme; ///< whatever the host's progress handler does
    const Report m_report;
    vxIProgressHandlerBase* const m_progress;

    std::vector<unsigned int> m_positionCounts;                     ///< of the operations, by their index
    std::optional<Place> m_lastPlace;                               ///< handlers may hear of the same position again
    std::uint32_t m_reached = 1;                                    ///< up to which move all have been simulated
    std::vector<std::pair<std::uint32_t, std::uint32_t>> m_leftOut; ///< from and to, in order
    bool m_hasChecked = true;                                       ///< the checks were on at the last place
    std::optional<Place> m_failedAt;
    bool m_isStuck = false;

    std::optional<Clock::time_point> m_start;
    unsigned int m_renderCount = 0;
    unsigned int m_announcementCount = 0;
    std::uint64_t m_peakMemory = 0;
    Clock::time_point m_lastMeasurement;
};
