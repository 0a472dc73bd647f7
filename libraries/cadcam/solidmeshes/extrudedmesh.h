#pragma once

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/solids/vxExtrudedSolidDefinition.h>

namespace cadcam
{

struct ExtrudedMeshOptions
{
    double chordTolerance = 0; ///< how far lines may run from the arcs whose place they take
    /// The solid grows by this in every direction; a negative one shrinks it. What an outline encloses as it grows is
    /// filled.
    double offset = 0;
};

/// The solid as closed meshes that face outwards, one for each outline: what lies inside another outline is a body of
/// its own, not a hole. A solid that shrinks by more than its height keeps a face without thickness in its middle.
/// @throws vxWMException CantTriangulate for an outline that crosses or touches itself; as OffsetContours
[[nodiscard]] vxTMesh<double> CreateExtrudedSolidMesh(const vxExtrudedSolidDefinition& solid,
                                                      const ExtrudedMeshOptions& options);

} // namespace cadcam
