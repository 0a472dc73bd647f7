#pragma once

#include <cadcam/curves/vx2dContour.h>

#include <vector>

namespace cadcam
{

/// Coordinates in which an outline lies near the origin and has about the size of a hundred, wherever it comes from.
/// Tolerances of calculations in the plane are made for that size.
///
/// The way there loses nothing: sizes are multiplied by a power of two, and an axis is moved only where all its
/// coordinates are so close together that their differences are exact.
class WorkingFrame
{
public:
    static constexpr double Size = 128; ///< no coordinate inside is larger

    /// @param reach how far around the contours the calculation goes
    WorkingFrame(const std::vector<vx2dContour<double>>& contours, double reach);

    /// How long a length of 1 is inside.
    [[nodiscard]] double GetFactor() const noexcept { return m_factor; }

    /// Elements of contours within contours come one by one.
    [[nodiscard]] vx2dContour<double> Enter(const vx2dContour<double>& contour) const;

    /// What is too small to be seen outside is left out; the rest joins as before.
    [[nodiscard]] vx2dContour<double> Leave(const vx2dContour<double>& contour) const;

private:
    vxTPoint2d<double> m_origin;
    double m_factor;
};

} // namespace cadcam
