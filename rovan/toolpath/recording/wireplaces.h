#pragma once

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>

#include <cadcam/values/BoundingBox.h>

/// A wire stands beside its lower guide, which is hidden by the part. So its toolpath runs where it leaves the part.
namespace tpgraphic
{

/// Encloses the workpiece and what it is cut from, as what carries them sees it. Empty when they have no shape.
[[nodiscard]] cadcam::vx3dBoundingBox<float> GetBoxOfWork(const rovan::vxMachineKinematicsProcessor& machine,
                                                          const misc::vxstring& workpieceName);

/// Where a line comes to the height of the side of the box that it points to. It may pass beside the box.
[[nodiscard]] cadcam::vxTPoint3d<float> GoToTopOf(const cadcam::vx3dBoundingBox<float>& box,
                                                  const cadcam::vxTPoint3d<float>& start,
                                                  const cadcam::vxTPoint3d<float>& direction);

} // namespace tpgraphic
