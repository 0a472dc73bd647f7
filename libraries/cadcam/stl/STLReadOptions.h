#pragma once

#include <platform/export.h>

namespace cadcam
{

/// What becomes of the facets of an STL file.
struct ROVAN_API STLReadOptions
{
    bool useFileNormals = false; ///< else, and where the file has none, they are computed from the corners
    bool mergeVertices = true;   ///< facets share points as by WeldMeshPoints; else each has three of its own
};

} // namespace cadcam
