#pragma once

#include <engines/collision/solids/vxCollSolidObject.h>

#include <cadcam/curves/vx2dGeometry.h>
#include <cadcam/curves/vx3dObject.h>

/// Makes collision solids of geometry.
namespace solid
{

using SolidPointer = misc::vxAutoPointer<vxCollSolidObject>;

/// @param placement only meshes take it: shapes and curves say themselves where they are
/// @throws misc::vxException 10000 for a mesh without triangles, 10003 for a polyline without a line;
/// "[SolidObjectCreator]: Geometry objects not implemented yet" for arcs
[[nodiscard]] SolidPointer ConvertToSolid(const cadcam::vx3dObject<double>& object,
                                          const cadcam::vxMatrix<double, 4, 4>& placement);

/// The solid lies in the plane z = 0.
/// @throws misc::vxException 10001 for a polyline without points; the text above for arcs and contours
[[nodiscard]] SolidPointer ConvertToSolid(const cadcam::vx2dGeometry<double>& geometry);

} // namespace solid
