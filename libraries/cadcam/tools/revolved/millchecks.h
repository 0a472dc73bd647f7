#pragma once

/// Checks that several kinds of mills, drills and taps share. Angles are in degrees.
namespace cadcam::millchecks
{

/// @throws vxcadcamException 2105 for a diameter of 0
void CheckDiameter(double diameter);

} // namespace cadcam::millchecks
