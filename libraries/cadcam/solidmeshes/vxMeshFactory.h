#pragma once

#include <cadcam/curves/vx3dPolyLine.h>
#include <cadcam/solidmeshes/revolvedmesh.h>

#include <span>

/// Meshes from the copies of a profile as it turns about an axis. Who has the profile itself calls CreateRevolvedMesh,
/// which is faster.
namespace vxMeshFactory
{

/// The ends of profiles to be closed by a disc, which may be combined with |.
enum Caps : std::uint32_t
{
    NoCaps = 0,
    StartCap = 1,
    EndCap = 2
};

/// Joins each copy of the profile to the next, and the last to the first. The mesh is closed when the profile is, or
/// when its ends have caps or lie on the axis. What has no area is left out.
/// @param silhouettes by increasing angle, all with the same number of points
/// @throws misc::vxException "vxMeshFactory::ValidateSilhouttes -> ..." for less than two copies, and copies that are
/// empty or don't match
template <class T>
[[nodiscard]] cadcam::vxTMesh<T> CreateMeshFromSilhouettes(std::span<const cadcam::vx3dPolyLine<T>> silhouettes,
                                                           std::uint32_t caps, measures::vxMeasurable::Units units,
                                                           const cadcam::Revolution& revolution = {});

} // namespace vxMeshFactory
