#pragma once

#include <platform/export.h>

class vxRovanSimulationCollisionEvent;
class vxRovanSimulationEvent;
class vxRovanSimulationOutOfRangeEvent;
class vxRovanSimulationProximityEvent;
class vxRovanSimulationVerifierCollision;
class vxRovanSimulationVerifierExcess;
class vxRovanSimulationVerifierGouge;
class vxRovanSimulationWarningEvent;

/// Tells the kinds of events in a report apart.
class ROVAN_API vxRovanSimulationEventVisitor
{
public:
    virtual ~vxRovanSimulationEventVisitor() = default;
    virtual void Visit(const vxRovanSimulationWarningEvent& event) const = 0;
    virtual void Visit(const vxRovanSimulationVerifierExcess& event) const = 0;
    virtual void Visit(const vxRovanSimulationVerifierGouge& event) const = 0;
    virtual void Visit(const vxRovanSimulationVerifierCollision& event) const = 0;
    virtual void Visit(const vxRovanSimulationOutOfRangeEvent& event) const = 0;
    virtual void Visit(const vxRovanSimulationProximityEvent& event) const = 0;
    virtual void Visit(const vxRovanSimulationCollisionEvent& event) const = 0;

    /// Comes for kinds that nobody knows.
    /// @throws misc::vxException "Unexpected class visited", unless it is overridden
    virtual void Visit(const vxRovanSimulationEvent& event) const;
};
