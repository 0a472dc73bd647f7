#pragma once

#include <engines/collision/core/Pose.h>

#include <optional>

namespace collision
{

/// What a matrix does to an object: it is stretched, or mirrored, in its own frame first, and then placed.
struct Placement
{
    using Stretch = cadcam::vxMatrix<double, 3, 3>;

    Pose pose;
    Stretch stretch; ///< exactly the identity for objects that keep their shape

    /// Nothing for a matrix that flattens objects, puts them out of reach, or holds something that is no number.
    /// @param known a stretch that is taken again when the matrix has it but for rounding
    [[nodiscard]] static std::optional<Placement> Find(const cadcam::vxMatrix<float, 4, 4>& matrix,
                                                       const Stretch& known = {});
};

}
