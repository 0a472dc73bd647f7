#pragma once

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/verification/VerifiedSimulation.h>

#include <engines/collision/vxRigidFrame.h>

#include <optional>
#include <vector>

namespace rovan
{

/// Where the stock will see the tool at the ends of the moves that are left of the current operation: to the last bit,
/// unless something but the programme moves the machine. That isn't moved meanwhile.
/// @param count of so many moves at most
/// @returns nothing where the machine has a wire
[[nodiscard]] std::vector<vxRigidFrame> ForeseeWay(VerifiedSimulation& simulation, const mkdHeldTool& tool,
                                                   const mkdStockGeometry& stock, std::size_t count);

/// Where the part would see the tool if the machine, as it is set up now, stood where that operation has left it.
/// @param last in the operation
/// @returns nothing where no move says that, and where the machine has a wire
[[nodiscard]] std::optional<vxRigidFrame> FindPlaceAfter(VerifiedSimulation& simulation, const mkdHeldTool& tool,
                                                         const mkdPolygonalGeometry& part,
                                                         const opCollection::MovePlace& last);

/// Whether the tool would touch nothing there of what it must not touch, but for stocks. What has no shape that could
/// be checked touches nothing.
[[nodiscard]] bool HasRoomAfter(VerifiedSimulation& simulation, const mkdHeldTool& tool,
                                const opCollection::MovePlace& last);

/// From the coordinates of what stands there.
[[nodiscard]] mkdKinematicObject::Matrix GetMatrix(const vxRigidFrame& frame);

} // namespace rovan
