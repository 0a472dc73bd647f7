#pragma once

#include <cadcam/mesh/vxTMesh.h>

/// A line about which something turns.
struct TurningAxis
{
    cadcam::vxTPoint3d<float> centre; ///< any point of it
    cadcam::vxTPoint3d<float> direction;

    bool operator==(const TurningAxis&) const = default;
};

/// The solid that a mesh sweeps as it turns, as a closed mesh that faces outwards. A bore stays open.
///
/// It is never smaller than the mesh. Where this is neither round nor runs along the axis, it may be larger: by what
/// the mesh changes over a 250th of its mean size, and 4 mm at most.
/// @returns an empty mesh for one that encloses nothing
/// @throws vxcadcamException NullVector for a direction without length
[[nodiscard]] cadcam::vxTMesh<float> RevolveMesh(const cadcam::vxTMesh<float>& mesh, const TurningAxis& axis);
