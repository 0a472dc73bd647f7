#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace cadcam
{

/// Rounds coordinates to the nearest multiple of a precision, halves away from zero.
///
/// The result is, to the last bit, the coordinate without the remainder that std::fmod gives, plus the precision when
/// that remainder is half of it or more. But fmod is slow, and as both are floats there is a faster way:
/// - From 2^24 times the precision on, neighbouring floats are so far apart that the multiple would round back to the
///   coordinate itself.
/// - Below, the multiple has no more than 24 + 25 bits and is exact in double.
/// - A quotient that is no exact half lies at least 2^-25 away from one, and is wrong by less than 2^-27. So adding a
///   trace more than a half brings every quotient to the right side.
class SnappingGrid
{
public:
    /// @param precision 0 for a grid on which every coordinate stays where it is
    explicit SnappingGrid(float precision) noexcept
        : m_precision(precision > 0 ? precision : 0),
          m_inverse(precision > 0 ? 1 / double(precision) : 0),
          m_lastSnapped(precision > 0 ? std::ldexp(1.0F, std::ilogb(precision) + 24) : 0)
    {
    }

    /// Zero is never negative. What is no finite number comes back as it is.
    [[nodiscard]] float Snap(float coordinate) const noexcept
    {
        constexpr double HalfAndTrace = 0.5 + 0x1p-26;
        const float magnitude = std::abs(coordinate);
        const bool isSnapped = magnitude <= m_lastSnapped;
        const double quotient = double(std::min(m_lastSnapped, magnitude)) * m_inverse;
        const double multiple = static_cast<std::int32_t>(quotient + HalfAndTrace) * m_precision;
        return std::copysign(isSnapped ? static_cast<float>(multiple) : magnitude, coordinate) + 0.0F;
    }

    [[nodiscard]] vxTPoint3d<float> Snap(const vxTPoint3d<float>& point) const noexcept
    {
        return {Snap(point.x), Snap(point.y), Snap(point.z)};
    }

private:
    double m_precision;
    double m_inverse;
    float m_lastSnapped; ///< larger coordinates stay where they are
};

} // namespace cadcam
