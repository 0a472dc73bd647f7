#pragma once

#include <rovan/shell/running/Running.h>

namespace rovan::report
{
struct ProgrammeSummary;
}
class vxIProgressDialogHandler;
class vxRovanReportCreatorNotificationHandler;
class vxRovanSimulationReport;

/// Reports what happens while the whole programme is simulated.
class vxRovanReportCreator
{
public:
    using Report = misc::vxAutoPointer<vxRovanSimulationReport>;

    vxRovanReportCreator(shell::Core& core, const shell::Navigation::Rooms& rooms, shell::Navigation& navigation,
                         shell::Running& running)
        : m_core(core), m_rooms(rooms), m_navigation(navigation), m_running(running)
    {
    }

    /// Simulates all at once, while the caller waits. Only the report and the verification hear the simulation
    /// meanwhile. Afterwards, also when it fails, the simulation stands still where it stood before, and goes on as the
    /// host has set it.
    /// @param progress may be null. When it aborts the run, the report tells of the moves until then, and its running
    /// time is 0.
    /// @param atEnd is called when the whole programme has been simulated, unless it is empty
    /// @throws exceptions::vxRovanException NoOperationDefined
    [[nodiscard]] Report CreateReport(vxIProgressDialogHandler* progress, const std::function<void()>& atEnd);

    /// Goes back to the start. From there the report listens along with the others, until the programme ends.
    /// @throws exceptions::vxRovanException NoOperationDefined
    [[nodiscard]] Report FollowNextRun();

private:
    using Programme = std::shared_ptr<const shell::Programme>;

    [[nodiscard]] Programme GetProgramme() const;
    void Simulate(const Programme& programme, const Report& report, vxIProgressDialogHandler& progress,
                  const std::function<void()>& atEnd);
    void Restart(vxRovanReportCreatorNotificationHandler& handler);
    void Run(const Programme& programme, const vxRovanReportCreatorNotificationHandler& handler);
    void End();
    void ReturnTo(const Programme& programme, const shell::Navigation::PlaceByHand& place);

    [[nodiscard]] rovan::report::ProgrammeSummary Summarize(const Programme& programme);
    [[nodiscard]] Report MakeReport(const rovan::report::ProgrammeSummary& summary) const;

    shell::Core& m_core;
    shell::Navigation::Rooms m_rooms;
    shell::Navigation& m_navigation;
    shell::Running& m_running;
};
