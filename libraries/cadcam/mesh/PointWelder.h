#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <cstdint>
#include <vector>

namespace cadcam
{

/// Numbers points and gives those the same number that round to the same multiples of a precision. The first point of
/// a number keeps its exact place.
///
/// It looks points up by what they round to, in a table of numbers only: a closed mesh of millions of triangles needs
/// little more memory than its points.
class PointWelder
{
public:
    /// With a precision of 0 only equal points are one.
    explicit PointWelder(double precision);

    /// @throws misc::vxException 3511 for more points than 32 bits can number
    [[nodiscard]] std::uint32_t GetIndex(const vxTPoint3d<float>& point);

    /// The points in the order of their numbers. Nothing is left here.
    [[nodiscard]] std::vector<vxTPoint3d<float>> TakePoints();

private:
    double m_precision;
    std::vector<vxTPoint3d<float>> m_points;
    std::vector<std::uint32_t> m_table;
};

} // namespace cadcam
