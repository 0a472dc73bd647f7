#pragma once

#include <cadcam/mesh/vxTMesh.h>

#include <cstdint>
#include <vector>

namespace cadcam
{

/// A surface made of flat or almost flat faces without dents.
struct FacetedSurface
{
    using Face = std::vector<std::uint32_t>; ///< corners, counter-clockwise for who looks from outside

    std::vector<vxTPoint3d<double>> points;
    std::vector<Face> faces;

    void Append(const FacetedSurface& other);
};

/// The surface as a mesh. Points closer together than a billionth of its size become one, and what thus loses its area
/// is left out: so faces may taper to nothing. Points without a face are left out, too.
/// @throws misc::vxException InfiniteCoordinates for coordinates beyond 3e38 or that are no numbers
[[nodiscard]] vxTMesh<float> CreateFacetedMesh(const FacetedSurface& surface, measures::vxMeasurable::Units units);

} // namespace cadcam
