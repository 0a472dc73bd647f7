/*
 * Compares the axis values of two moves as plain numbers and returns the indexes of the rotary
 * axes that differ by more than 180. From 350 to 10 counts as 340 and is reported; a difference of
 * exactly 180 is not.
 */
#include <rovan/operations/machinestate/wideturns.h>

#include <algorithm>
#include <cmath>

namespace rovan
{

std::vector<std::size_t> FindWideTurns(const vxMachineKinematicsProcessor& processor,
                                       std::span<const misc::vxstring> axisNames, std::span<const float> before,
                                       std::span<const float> now)
{
    constexpr float HalfTurn = 180;
    const vxNameMap& objects = processor.GetObjectMap();
    std::vector<std::size_t> axes;
    // The shortest list sets the end, so lists of unequal length are never read past it. Names
    // that the machine doesn't know are passed over.
    for (std::size_t axis = 0; axis < std::min({axisNames.size(), before.size(), now.size()}); ++axis)
        if (std::abs(now[axis] - before[axis]) > HalfTurn)
            if (const auto found = objects.find(axisNames[axis]);
                found != objects.end() && found->second.type == mkdObjectType::RotationalAxis)
                axes.push_back(axis);
    return axes;
}

} // namespace rovan
