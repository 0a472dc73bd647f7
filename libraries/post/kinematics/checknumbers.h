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

} // namespace post
