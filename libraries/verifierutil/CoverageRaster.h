#pragma once

#include <cadcam/values/BoundingBox.h>

#include <cstddef>
#include <vector>

namespace VerifierUtil
{

/// A stock as it is seen from above, in equal cells, of which tools sweep some.
class CoverageRaster
{
public:
    using Point = cadcam::vxTPoint2d<float>;
    using Box = cadcam::vx2dBoundingBox<float>;

    /// @param columns into which the stock is cut; the last one has no cells, nor has the last row
    CoverageRaster(const Box& stock, float columns, float rows);

    /// Marks what a tool sweeps that goes straight from one place to another: the cells that it touches at both ends,
    /// and those on its way of which it reaches a corner. A tool that stays where it is marks nothing.
    void Sweep(const Point& from, const Point& to, float diameter);

    /// No number when there are no cells.
    [[nodiscard]] float GetCoverage() const;

private:
    /// The cells of one direction.
    struct Axis
    {
        Axis(float low, float high, float divisor);

        [[nodiscard]] float GetStart(std::size_t cell) const { return start + static_cast<float>(cell) * size; }
        /// The last cell that begins before the place, or the first.
        [[nodiscard]] std::size_t Find(float place) const;

        float start;
        float size;
        float wantedCount; ///< need not be whole
        std::size_t count;
    };

    Axis m_x;
    Axis m_y;
    std::vector<bool> m_isCovered; ///< row by row
};

} // namespace VerifierUtil
