#pragma once

#include <engines/collision/core/Pose.h>
#include <engines/collision/core/Triangle.h>

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace collision
{

constexpr double FileRounding = 2e-6; ///< of the greatest coordinate: files often hold six digits

/// Whether it is more than a line, as nearly as files are rounded.
[[nodiscard]] bool HasArea(const Triangle& triangle) noexcept;

/// An edge that is passed more often one way than the other.
struct Rim
{
    Vector from;
    Vector to;
    int passes;                            ///< so much more often this way; below 0 for the other way
    std::array<std::uint32_t, 2> points{}; ///< the numbers of both ends, where these are asked for
};

/// Whether triangles enclose a space though their edges don't match: where one long edge meets several short ones, and
/// where corners that should be the same differ by rounding. All must face the same way.
/// @param rims all that the triangles have
[[nodiscard]] bool AreTight(std::vector<Rim> rims);

/// Ends of rims that differ by rounding only become the same point.
/// @returns for each point the one that stands for it; nothing when there are no such ends
[[nodiscard]] std::vector<std::uint32_t> JoinNearEnds(std::span<const cadcam::vxTPoint3d<float>> points,
                                                      std::span<const Rim> rims);

}
