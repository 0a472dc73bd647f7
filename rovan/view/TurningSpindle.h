#pragma once

#include <rovan/machine/model/mkdKinematicObject.h>

#include <misc/core/vxAutoPointer.h>

#include <optional>
#include <vector>

namespace rovan
{

/// What the picture shows of a spindle that turns its workpiece.
struct TurningSpindle
{
    using Object = misc::vxAutoPointer<const mkdKinematicObject>;
    using Point = cadcam::vxTPoint3d<float>;

    /// Seen along its axis, from the first end to the other, the spindle turns clockwise, or else the other way.
    struct Cylinder
    {
        Point from;
        Point to;
        float radius;

        bool operator==(const Cylinder&) const = default;
    };

    Object spindle;                   ///< or the stock that it turns
    std::optional<Cylinder> enclosed; ///< what stands out around the work, in the coordinates of the spindle
    bool isClockwise = true;
    std::vector<Object> parts;   ///< all that turn with it
    std::vector<Object> shields; ///< those that hide the work, since they sweep so much

    bool operator==(const TurningSpindle&) const = default;
};

} // namespace rovan
