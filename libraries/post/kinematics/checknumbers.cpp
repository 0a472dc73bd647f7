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

void CheckPlace(const cadcam::vxTPoint3d<double>& place)
{
    constexpr double Furthest = 1e7;
    const auto isFar = [](double coordinate) { return !(std::abs(coordinate) <= Furthest); };
    if (isFar(place.x) || isFar(place.y) || isFar(place.z))
        throw vxPostException(codes::InvalidVector);
}

} // namespace post
