#include <engines/verifier/core/depthfit.h>

#include <engines/verifier/core/Block.h>

#include <algorithm>
#include <cmath>

namespace verifier
{
namespace
{

using CornerDepths = std::array<float, 8>;

/// How fast depths grow along each axis, and how great they are in the middle.
struct DepthPlane
{
    std::array<float, 3> slopes{};
    float middle = 0;
};

DepthPlane FitPlane(const CornerDepths& depths) noexcept
{
    const auto add = [&](std::size_t a, std::size_t b, std::size_t c, std::size_t d)
    { return depths[a] + depths[b] + depths[c] + depths[d]; };
    const float all = add(0, 1, 2, 3) + add(4, 5, 6, 7);
    return {{(2 * add(1, 3, 5, 7) - all) / 4, (2 * add(2, 3, 6, 7) - all) / 4, (2 * add(4, 5, 6, 7) - all) / 4},
            all / 8};
}

constexpr float CutOff = 0.9999F * Band;

/// The same without the corners whose depth is cut off.
std::optional<DepthPlane> FitPlaneToNear(const CornerDepths& depths) noexcept
{
    const auto isNear = [&](std::size_t corner) { return std::abs(depths[corner]) < CutOff; };
    DepthPlane plane;
    for (std::size_t axis = 0; axis < 3; ++axis)
    {
        float sum = 0;
        float count = 0;
        for (std::size_t corner = 0; corner < depths.size(); ++corner)
            if (const std::size_t next = corner | std::size_t{1} << axis;
                next != corner && isNear(corner) && isNear(next))
            {
                sum += depths[next] - depths[corner];
                ++count;
            }
        if (count == 0)
            return {};
        plane.slopes[axis] = sum / count;
    }
    float count = 0;
    for (std::size_t corner = 0; corner < depths.size(); ++corner)
        if (isNear(corner))
        {
            float middle = depths[corner];
            for (std::size_t axis = 0; axis < 3; ++axis)
                middle -= ((corner >> axis & 1) != 0 ? 0.5F : -0.5F) * plane.slopes[axis];
            plane.middle += middle;
            ++count;
        }
    plane.middle /= count;
    return plane;
}

} // namespace

/// Depths are distances, which grow by one from cell to cell. They grow more slowly where normals differ: the slope
/// is the middle of these, and shorter than any of them.
std::optional<DepthFit> FitToDepths(const CornerDepths& depths, float leastCosine) noexcept
{
    constexpr float rounding = 0.02F;
    float greatest = 0;
    for (const float depth : depths)
        greatest = std::max(greatest, std::abs(depth));
    const std::optional<DepthPlane> plane = greatest < CutOff ? FitPlane(depths) : FitPlaneToNear(depths);
    if (!plane)
        return {};
    const auto& [x, y, z] = plane->slopes;
    const float square = x * x + y * y + z * z;
    if (square < leastCosine * leastCosine || square > (1 + rounding) * (1 + rounding))
        return {};
    const float way = -plane->middle / square;
    const float scale = -1 / std::sqrt(square);
    const auto getPlace = [&](float slope) { return std::clamp(0.5F + way * slope, 0.0F, 1.0F); };
    return DepthFit{{getPlace(x), getPlace(y), getPlace(z)}, {scale * x, scale * y, scale * z}};
}

}
