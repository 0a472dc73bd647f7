#pragma once

#include <rovan/machine/model/mkdPolygonalGeometry.h>

namespace rovan
{

struct PartFile
{
    mkdPolygonalGeometry::Mesh mesh;
    cadcam::vxSTLColorInfo colors;
};

/// Reads an STL file as machines are read. A file that is missing or can't be read gives an empty mesh, since machines
/// name parts that are still to come; the log tells of it.
[[nodiscard]] PartFile ReadPartFile(const misc::vxstring& path, mkdPolygonalGeometry::Units units);

} // namespace rovan
