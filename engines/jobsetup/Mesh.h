#pragma once

#include <cadcam/mesh/vxTMesh.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

#include <array>
#include <cstdint>

namespace vxJobSetup
{

/// What a part looks like.
struct ROVAN_API Mesh
{
    using Triangles = misc::vxAutoPointer<cadcam::vxTMesh<double>>;

    Mesh(Triangles meshTriangles, misc::vxstring meshName)
        : triangles(std::move(meshTriangles)), name(std::move(meshName))
    {
    }

    Triangles triangles;
    misc::vxstring name;
    std::array<std::uint8_t, 3> colour{}; ///< red, green and blue
};

/// The same triangles for who calculates with them.
[[nodiscard]] ROVAN_API cadcam::vxTMesh<double> ToDouble(const cadcam::vxTMesh<float>& mesh);

} // namespace vxJobSetup
