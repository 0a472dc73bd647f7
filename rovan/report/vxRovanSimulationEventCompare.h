#pragma once

#include <rovan/report/vxRovanSimulationEventVisitor.h>

/// Whether two events of a report tell of the same thing at the same place:
///
///     const vxRovanSimulationEventCompare compare(first);
///     second.AcceptVisitor(compare);
///     if (compare.Equals()) ...
///
/// What users have written at the move doesn't count.
class ROVAN_API vxRovanSimulationEventCompare final : public vxRovanSimulationEventVisitor
{
public:
    /// @param reference must live as long as this object
    explicit vxRovanSimulationEventCompare(const vxRovanSimulationEvent& reference) : m_reference(reference) {}

    /// False before an event has been visited.
    [[nodiscard]] bool Equals() const noexcept { return m_isEqual; }

    void Visit(const vxRovanSimulationWarningEvent& event) const override;
    void Visit(const vxRovanSimulationVerifierExcess& event) const override;
    void Visit(const vxRovanSimulationVerifierGouge& event) const override;
    void Visit(const vxRovanSimulationVerifierCollision& event) const override;
    void Visit(const vxRovanSimulationOutOfRangeEvent& event) const override;
    void Visit(const vxRovanSimulationProximityEvent& event) const override;
    void Visit(const vxRovanSimulationCollisionEvent& event) const override;
    using vxRovanSimulationEventVisitor::Visit;

private:
    template <class Event>
    void Compare(const Event& event) const;

    const vxRovanSimulationEvent& m_reference;
    mutable bool m_isEqual = false;
};
