#pragma once

#include <mmedia/objects/vx3dGraphicObjectBase.h>

namespace mmedia
{

/// The mesh, shape or curve that the object shows, whatever its kind; shared with it. Empty for a group, a grid of
/// points and an arc. Of a custom graphic it is what that was made of, also while it draws something else.
[[nodiscard]] vx3dGraphicObjectBase::GeometryPointer GetGeometryMesh(vx3dGraphicObject& object);

} // namespace mmedia
