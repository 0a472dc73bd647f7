/*
 * Stops at the first number that is infinite or not a number; an empty span passes, having none.
 */
#include <post/kinematics/checknumbers.h>

#include <post/vxPostException.h>

#include <algorithm>
#include <cmath>

namespace post
{

void CheckNumbers(std::span<const double> numbers)
{
    if (!std::ranges::all_of(numbers, [](double number) { return std::isfinite(number); }))
        throw vxPostException(codes::InvalidVector);
}

} // namespace post
