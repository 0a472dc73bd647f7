#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <array>
#include <span>

namespace post
{

/// Poses come from outside, and arithmetic would carry on with whatever they hold.
/// @throws vxPostException InvalidVector for one that is infinite or no number
ROVAN_API void CheckNumbers(std::span<const double> numbers);
inline void CheckNumbers(const cadcam::vxTPoint3d<double>& vector)
{
    CheckNumbers(std::array{vector.x, vector.y, vector.z});
}

/// Beyond 1e7, the tip of a tool that turns would be kept on its path by steps without end.
/// @throws vxPostException InvalidVector for a place with a larger coordinate, or with one that is no number
ROVAN_API void CheckPlace(const cadcam::vxTPoint3d<double>& place);

} // namespace post
