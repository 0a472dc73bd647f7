#pragma once

#include <rovan/machine/model/mkdPolygonalGeometry.h>

namespace rovan
{

/// @param type of an object that has a mesh, but no held tool; others give a polygonal geometry
/// @param associatedHeadName see mkdWireEDMHead
[[nodiscard]] ROVAN_API misc::vxAutoPointer<mkdPolygonalGeometry>
MakePart(mkdObjectType type, const misc::vxstring& name, const mkdPolygonalGeometry::Mesh& mesh,
         const misc::vxstring& fileName, const misc::vxstring& associatedHeadName, mkdKinematicObject::Units units);

} // namespace rovan
