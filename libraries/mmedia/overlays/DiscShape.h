#pragma once

#include <mmedia/overlays/OverlayTools.h>

namespace mmedia
{

/// The blue of discs, frames and separators.
inline constexpr misc::vxColor HighlightColor{0.368627f, 0.572549f, 0.690196f};

/// A disc behind a short text, with a thin ring around it. Lengths are in pixels.
class DiscShape
{
public:
    using Point = cadcam::vxTPoint2d<float>;

    explicit DiscShape(std::uint32_t radius) { SetRadius(radius); }

    void SetRadius(std::uint32_t radius);
    [[nodiscard]] std::uint32_t GetRadius() const noexcept { return m_radius; }

    /// Both in the current colour.
    void DrawFill(const Point& center) const;
    void DrawRing(const Point& center) const;

    /// Fill and ring as rulers and grids have them.
    void Draw(const Point& center) const;

private:
    std::uint32_t m_radius = 0;
    std::vector<Point> m_fan;  ///< the centre first
    std::vector<Point> m_ring; ///< an inner and an outer one in turn
};

} // namespace mmedia
