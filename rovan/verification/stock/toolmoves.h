#pragma once

#include <rovan/verification/VerifiedSimulation.h>

namespace rovan
{

/// Where the stream stands that moves the tool while the simulation makes a move. Null unless several work side by
/// side.
[[nodiscard]] const opCollection::ReferenceStreamLocation* FindToolLocation(const VerifiedSimulation& simulation,
                                                                            const opCollection::vxRovanCoreMove& move,
                                                                            const misc::vxstring& toolName);

/// What a tool does while the simulation makes a move: the move itself or, where several streams work side by side,
/// that of the stream which moves the tool.
[[nodiscard]] const vxEnrichedPostedMove& FindToolMove(const VerifiedSimulation& simulation,
                                                       const opCollection::vxRovanCoreMove& move,
                                                       const misc::vxstring& toolName);

/// Where the streams stand while the simulation makes a move; null unless several work side by side.
[[nodiscard]] const opCollection::StreamLocations* FindStreamLocations(const VerifiedSimulation& simulation,
                                                                       const opCollection::vxRovanCoreMove& move);

} // namespace rovan
