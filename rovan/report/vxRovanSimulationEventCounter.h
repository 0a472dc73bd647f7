/*
 * Counts the events of a list or map by kind, as a visitor that the constructor sends to each of
 * them. AcceptVisitor leads back to the Visit for the event's kind, which adds one to its counter.
 * A kind without a counter ends in the inherited Visit, whose exception leaves the constructor.
 */
#pragma once

#include <rovan/report/vxRovanSimulationEvent.h>

#include <misc/core/vxAutoPointer.h>

#include <list>
#include <map>

/// How many events of each kind there are.
class ROVAN_API vxRovanSimulationEventCounter final : public vxRovanSimulationEventVisitor
{
public:
    using Event = misc::vxAutoPointer<vxRovanSimulationEvent>;

    // Both throw misc::vxException "Accessing VX_NULL pointer" when one of them is null.

    explicit vxRovanSimulationEventCounter(const std::list<Event>& events)
    {
        // Visiting from the constructor works because the counters are initialised before its body
        // runs and the class is final, so the calls reach the overrides below.
        for (const Event& event : events)
            event->AcceptVisitor(*this);
    }
    explicit vxRovanSimulationEventCounter(const std::map<unsigned int, Event>& events)
    {
        // The keys play no part: an event stored under two of them counts twice.
        for (const auto& [number, event] : events)
            event->AcceptVisitor(*this);
    }

    [[nodiscard]] unsigned int GetCollisionsCount() const noexcept { return m_collisions; }
    [[nodiscard]] unsigned int GetProximitiesCount() const noexcept { return m_proximities; }
    [[nodiscard]] unsigned int GetOutOfRangeEventsCount() const noexcept { return m_outOfRange; }
    [[nodiscard]] unsigned int GetVerifierCollisionsCount() const noexcept { return m_verifierCollisions; }
    [[nodiscard]] unsigned int GetVerifierGougesCount() const noexcept { return m_gouges; }
    [[nodiscard]] unsigned int GetVerifierExcessesCount() const noexcept { return m_excesses; }
    [[nodiscard]] unsigned int GetWarningEventsCount() const noexcept { return m_warnings; }

    // Nothing resets the counters, so passing a finished counter to another event's AcceptVisitor
    // adds to its totals.
    void Visit(const vxRovanSimulationWarningEvent& /*event*/) const override { ++m_warnings; }
    void Visit(const vxRovanSimulationVerifierExcess& /*event*/) const override { ++m_excesses; }
    void Visit(const vxRovanSimulationVerifierGouge& /*event*/) const override { ++m_gouges; }
    void Visit(const vxRovanSimulationVerifierCollision& /*event*/) const override { ++m_verifierCollisions; }
    void Visit(const vxRovanSimulationOutOfRangeEvent& /*event*/) const override { ++m_outOfRange; }
    void Visit(const vxRovanSimulationProximityEvent& /*event*/) const override { ++m_proximities; }
    void Visit(const vxRovanSimulationCollisionEvent& /*event*/) const override { ++m_collisions; }
    using vxRovanSimulationEventVisitor::Visit;

private:
    // The counters are mutable because the visitor interface makes Visit const.
    mutable unsigned int m_collisions = 0;
    mutable unsigned int m_proximities = 0;
    mutable unsigned int m_outOfRange = 0;
    mutable unsigned int m_verifierCollisions = 0;
    mutable unsigned int m_gouges = 0;
    mutable unsigned int m_excesses = 0;
    mutable unsigned int m_warnings = 0;
};
