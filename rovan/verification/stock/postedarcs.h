#pragma once

#include <rovan/verification/VerifiedSimulation.h>
#include <rovan/verification/stock/arcs.h>

class vxArcAttribute;

namespace rovan
{

/// What moves say of their arcs.

/// The arc in the coordinates of the part that the tool works on, or of its stock.
[[nodiscard]] Arc GetPostedArc(VerifiedSimulation& simulation, const mkdKinematicObject& part,
                               const misc::vxstring& toolName, const vxArcAttribute& attribute);

/// What it means when the tool ends where it began, in the current move of the programme.
/// @param isWithinArc whether the step before ended a piece of the same arc
[[nodiscard]] ClosedArc GetPostedClosure(VerifiedSimulation& simulation, bool isWithinArc);

/// The same in a move of the host, for the axes of the current operation.
[[nodiscard]] ClosedArc GetHostClosure(VerifiedSimulation& simulation, const opCollection::vxRovanCoreMove& start,
                                       const opCollection::vxRovanCoreMove& end);

/// The same in a move that one of several streams makes at this place.
[[nodiscard]] ClosedArc GetStreamClosure(VerifiedSimulation& simulation,
                                         const opCollection::ReferenceStreamLocation& location);

/// The same in what it does of that move while the simulation makes the one with this number.
[[nodiscard]] ClosedArc GetStreamClosure(VerifiedSimulation& simulation,
                                         const opCollection::ReferenceStreamLocation& location,
                                         std::uint32_t nciNumber);

} // namespace rovan
