/*
 * Refuses point lists with a coordinate that is too large, infinite or not a number, and raises
 * the one exception that other checks can share through ThrowInfiniteCoordinates.
 */
#include <cadcam/mesh/checkcoordinates.h>

#include <cadcam/errors/codes.h>
#include <cadcam/values/BoundingBox.h>
#include <cadcam/values/tolerances.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

void ThrowInfiniteCoordinates()
{
    throw misc::vxException(codes::InfiniteCoordinates, u"Operation failed because meshes have infinity points");
}

template <class T>
void CheckCoordinates(const std::vector<vxTPoint3d<T>>& points)
{
    const auto isPlaced = [](const vxTPoint3d<T>& point)
    {
        // A NaN fails this comparison as infinity does, so neither needs a test of its own; turned
        // round to a search for larger values, it would let NaN pass.
        return std::ranges::all_of(Axes<vxTPoint3d<T>>,
                                   [&](auto axis) { return std::abs(point.*axis) <= LargestCoordinate<T>; });
    };
    if (!std::ranges::all_of(points, isPlaced))
        ThrowInfiniteCoordinates();
}

// The template's body is visible only here, so each type that callers use has to be instantiated
// by name.
template void CheckCoordinates(const std::vector<vxTPoint3d<float>>&);
template void CheckCoordinates(const std::vector<vxTPoint3d<double>>&);

} // namespace cadcam
