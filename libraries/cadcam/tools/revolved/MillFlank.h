#pragma once

namespace cadcam
{

/// The flank of a mill that widens from the tip upwards.
struct MillFlank
{
    double taperAngle;      ///< between the flank and the axis, in degrees
    double outsideDiameter; ///< where it is widest
};

} // namespace cadcam
