/*
 * Listens to a simulation and sorts what it is told into faults and near misses, two sets that the
 * handlers fill and of which only the size of the first can be asked.
 */
#pragma once

#include <rovan/host/vxRovanFacade.h>

#include <set>
#include <string>

/// Writes down what goes wrong in a run, each thing once.
class Findings final : public vxRovanPluginNotificationHandler
{
public:
    // Keeps a reference, so the simulation must be there as long as events arrive.
    explicit Findings(vxRovanFacade& simulation) : m_simulation(simulation) {}

    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator operation, MoveIterator move,
                          const double& fraction) override;
    void OnProximityEvent(const vxRovProximityEvent& event, OperationIterator operation, MoveIterator move,
                          const double& fraction) override;
    void OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& kind) override;
    void OnGougeReport(vxRovanDeviationReport& report) override;
    void OnSimulationError(misc::vxException error) override;
    void OnLastSimulationStepCompleted() override { m_hasEnded = true; }

    // Stays false when the run stops before its last step.
    [[nodiscard]] bool HasEnded() const noexcept { return m_hasEnded; }
    /// Near misses don't count.
    [[nodiscard]] std::size_t CountFaults() const noexcept { return m_faults.size(); }

private:
    using Lines = std::set<std::string>;

    static void Write(const vxRovObjectInterferenceEvent& event, const char* verb, MoveIterator move, Lines& told);
    static void Write(MoveIterator move, const std::string& what, Lines& told);
    static void Write(const std::string& what, Lines& told);

    vxRovanFacade& m_simulation;
    // Holds different lines, so a fault told twice is counted once.
    Lines m_faults;
    Lines m_nearMisses;
    bool m_hasEnded = false;
};
