#pragma once

#include <platform/WindowEvent.h>

#include <cadcam/values/vxTPoint2d.h>

#include <array>
#include <optional>

namespace mmedia
{

/// Two fingers on a touch screen that take hold of the picture. They tremble, so what counts is the middle between each
/// two places that are told.
class TwoFingers
{
public:
    using Point = cadcam::vxTPoint2d<float>;
    using Places = std::array<platform::PixelPoint, 2>;

    struct Step
    {
        Point middle;   ///< of the fingers, in pixels
        Point shift;    ///< of the middle, to the right and down
        float zoom = 1; ///< of what is seen: below 1 when the fingers part
    };
    /// Nothing for most of the first places.
    [[nodiscard]] std::optional<Step> Move(const Places& places);

private:
    using Fingers = std::array<Point, 2>;

    std::optional<Fingers> m_waiting; ///< for the second of two places
    std::optional<Fingers> m_last;
};

} // namespace mmedia
