#pragma once

#include <mmedia/objects/vxPointGridGraphic.h>

#include <array>

namespace mmedia
{

/// Draws a grid of points as bands, each from one row to the next, or from one column to the next.
class PointGridStrips
{
public:
    /// @throws misc::vxException "Not supported" for a grid that is to be simplified in both directions
    explicit PointGridStrips(const vxPointGridGraphic& graphic);

    void Draw();

private:
    using Point = vxPointGrid::Point;

    /// How much the surface rises from a point to the next and to the one before, at both sides of the band.
    using Rises = std::array<float, 4>;

    [[nodiscard]] const Point& Get(std::size_t band, std::size_t place) const;
    [[nodiscard]] float GetRise(std::size_t band, std::size_t from, std::size_t to) const;
    [[nodiscard]] bool IsEven(std::size_t band, std::size_t place);
    void DrawBand(std::size_t band);
    void DrawPair(std::size_t band, std::size_t place, const Point& normal) const;

    const vxPointGrid& m_grid;
    vxPointGridGraphic::Settings m_settings;
    std::size_t m_step;
    std::size_t m_bandCount; ///< rows, or columns when rows are left out
    std::size_t m_length;
    Rises m_rises{}; ///< at the last point that was drawn
};

} // namespace mmedia
