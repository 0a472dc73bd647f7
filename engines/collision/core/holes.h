#pragma once

#include <engines/collision/core/hashes.h>

#include <cadcam/mesh/vxTMesh.h>

#include <cstdint>
#include <map>
#include <vector>

namespace collision
{

using Points = std::vector<cadcam::vxTPoint3d<float>>;

/// Ways along edges that a surface lacks to be closed, by the points where they begin.
using Gaps = std::multimap<std::uint32_t, std::uint32_t>;

/// Triangles that close all gaps. Where edges only don't match, they are as narrow as the cracks.
[[nodiscard]] std::vector<Corners> CoverHoles(Gaps gaps, const Points& points);

[[nodiscard]] double GetArea(const Corners& triangle, const Points& points) noexcept;

}
