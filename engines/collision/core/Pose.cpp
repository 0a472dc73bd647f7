#include <engines/collision/core/Pose.h>

namespace collision
{

Pose GetRelativePose(const Pose& body, const Pose& seenFrom) noexcept
{
    Pose relative;
    const auto& b = body.rotation;
    for (std::size_t column = 0; column < 3; ++column)
    {
        const Vector axis = seenFrom.TurnBack({b(0, column), b(1, column), b(2, column)});
        relative.rotation(0, column) = axis.x;
        relative.rotation(1, column) = axis.y;
        relative.rotation(2, column) = axis.z;
    }
    relative.position = seenFrom.PlaceBack(body.position);
    return relative;
}

} // namespace collision
