#pragma once

#include <rovan/machine/model/mkdHeldTool.h>

class TiXmlElement;

/// The element of a place that holds a tool. It says how the parts of tools look there, but not which tool it is: that
/// comes with the job. Until then there is a small mill.
namespace rovan
{

/// A place that holds the small mill.
/// @param fileName see mkdPolygonalGeometry
[[nodiscard]] misc::vxAutoPointer<mkdHeldTool> MakeTool(const misc::vxstring& name, const misc::vxstring& fileName,
                                                        const mkdHeldTool::Appearances& appearances,
                                                        mkdKinematicObject::Units units, bool buildMesh);

/// @param surface what is alike for all parts
[[nodiscard]] misc::vxAutoPointer<mkdHeldTool> ReadTool(const TiXmlElement& element, const misc::vxstring& name,
                                                        const mmedia::vxAppearance& surface,
                                                        mkdKinematicObject::Units units, float version, bool buildMesh);

void WritePartColors(TiXmlElement& element, const mkdHeldTool& tool);

} // namespace rovan
