/*
 * Turns a depth image into boxes around the visible surface, each with a level of refinement.
 * SliceFinder cuts the picture into tiles and each tile into slices by depth. Unprojection takes
 * the pixels of a slice back into the coordinates of the drawing, where they extend its box and
 * yield the smallest pixel size, from which GetLevel derives the level. ComputeRefineRegions then
 * arranges the slices in batches, coarse levels first.
 */
#include <verifierutil/refineregions.h>

#include <cadcam/values/vxMatrix.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <limits>
#include <numbers>
#include <optional>

namespace VerifierUtil
{
namespace
{

using Matrix = cadcam::vxMatrix<double, 4, 4>;
using Vector = cadcam::vxTPoint3d<double>;
using RegionBox = cadcam::vx3dBoundingBox<float>;

constexpr int FinestLevel = 32;
constexpr double PixelsOfCell = 5;
constexpr int TilesAcross = 32; ///< into which the picture is divided, also upwards
constexpr int SliceCount = 32;  ///< into which a tile is, by depth

/// A part of the surface at about the same depth.
struct Slice
{
    RegionBox box;
    int level = 1;
};

/// Normalised coordinates: from -1 to 1 along each axis of the picture.
class Unprojection
{
public:
    explicit Unprojection(const mmedia::ProjectionState& view)
        : m_projection(GetInverse(Matrix(view.projection))),
          m_all(GetInverse(Matrix::Multiply(Matrix(view.modelView), Matrix(view.projection))))
    {
    }

    /// In the coordinates in which things were drawn.
    [[nodiscard]] Vector Get(double x, double y, double z) const
    {
        const auto get = [&](std::size_t i)
        { return x * m_all(0, i) + y * m_all(1, i) + z * m_all(2, i) + m_all(3, i); };
        return 1 / get(3) * Vector{get(0), get(1), get(2)};
    }

    /// From the viewer, straight ahead.
    [[nodiscard]] double GetDistance(double z) const
    {
        // The third coordinate divided by the fourth, as in Get, but without x and y. The sign is
        // turned because the viewer looks along negative z in OpenGL.
        return -(m_projection(2, 2) * z + m_projection(3, 2)) / (m_projection(2, 3) * z + m_projection(3, 3));
    }

private:
    /// OpenGL's order is that of the transposed matrix, whose inverse is the transposed inverse.
    [[nodiscard]] static Matrix GetInverse(const Matrix& matrix)
    {
        // A matrix without an inverse becomes all zeros, with which Get and GetDistance divide
        // zero by zero and give no number.
        return matrix.GetDeterminant() == 0 ? Matrix(std::array<double, 16>{}) : matrix.GetInverse();
    }

    Matrix m_projection;
    Matrix m_all;
};

/// @param pixel the size that one has there
int GetLevel(double pixel, double precision)
{
    // With a precision of 1 and a pixel of 0.03, 1 / 0.15 is rounded up to 7 and then to the next
    // power of two, 8. A pixel of no size or a result that is no number gives 1, and the cap is
    // applied before the cast, so that huge values are never converted.
    const double wanted = std::ceil(precision / (PixelsOfCell * pixel));
    if (!(wanted > 1) || !std::isfinite(wanted))
        return 1;
    return wanted >= FinestLevel ? FinestLevel : static_cast<int>(std::bit_ceil(static_cast<unsigned>(wanted)));
}

class SliceFinder
{
public:
    // Depths run from 0 to 1 but normalised ones from -1 to 1, hence the factor of 2. With 16 bits
    // the step is 2 / 65535; with 24 bits the lower bound of 1e-6 takes over and makes it 2e-6.
    // The capture is kept by reference and has to outlive the finder.
    SliceFinder(const DepthCapture& capture, double precision)
        : m_capture(capture),
          m_precision(precision),
          m_unprojection(capture.view),
          m_width(capture.view.viewport[2]),
          m_height(capture.view.viewport[3]),
          m_step(2 * std::max(1e-6, 1 / (std::exp2(capture.depthBits > 0 ? capture.depthBits : 24) - 1)))
    {
    }

    [[nodiscard]] std::vector<Slice> Find()
    {
        // Rounds up, so that at most 32 tiles lie side by side and none has a width of 0, with
        // which the loops would not advance. A width of 1000 gives tiles of 32 pixels, the last
        // one narrower.
        const int tileWidth = (m_width - 1) / TilesAcross + 1;
        const int tileHeight = (m_height - 1) / TilesAcross + 1;
        for (int y = 0; y < m_height; y += tileHeight)
            for (int x = 0; x < m_width; x += tileWidth)
                AddTile({x, y, std::min(x + tileWidth, m_width), std::min(y + tileHeight, m_height)});
        // Gives the slices away, so a finder is good for one search.
        return std::move(m_slices);
    }

private:
    /// Some pixels of the picture.
    struct Tile
    {
        int left;
        int bottom;
        int right; ///< the first one beyond
        int top;
    };

    struct DepthRange
    {
        float nearest;
        float farthest;
    };

    [[nodiscard]] float GetDepth(int x, int y) const
    {
        return m_capture
            .depths[static_cast<std::size_t>(y) * static_cast<std::size_t>(m_width) + static_cast<std::size_t>(x)];
    }
    // Gives the left border of a pixel; that of pixel + 1 is its right one. In a width of 100,
    // pixel 0 is at -1 and pixel 100 at 1.
    [[nodiscard]] double GetX(int pixel) const { return 2.0 * pixel / m_width - 1; }
    [[nodiscard]] double GetY(int pixel) const { return 2.0 * pixel / m_height - 1; }

    /// Without the farthest hundredth: a single pixel far away must not stretch the tile.
    [[nodiscard]] std::optional<DepthRange> FindRange(const Tile& tile)
    {
        m_depths.clear();
        for (int y = tile.bottom; y < tile.top; ++y)
            for (int x = tile.left; x < tile.right; ++x)
                if (const float depth = GetDepth(x, y); depth < 1)
                    m_depths.push_back(depth);
        if (m_depths.empty())
            return {};
        // Of 250 depths 247 are kept, and of a single one that one. After nth_element nothing
        // before the last kept depth is farther than it, so the nearest is searched only up to
        // there.
        const std::size_t kept = std::max<std::size_t>(1, m_depths.size() * 99 / 100);
        const auto last = m_depths.begin() + static_cast<std::ptrdiff_t>(kept - 1);
        std::ranges::nth_element(m_depths, last);
        return DepthRange{*std::min_element(m_depths.begin(), last + 1), *last};
    }

    void AddTile(const Tile& tile)
    {
        const std::optional<DepthRange> range = FindRange(tile);
        if (!range)
            return;
        // Starts one step nearer than the nearest depth, as the boxes of AddPixel do.
        const double near = 2.0 * range->nearest - 1 - m_step;
        const double start = m_unprojection.GetDistance(near);
        const double length = m_unprojection.GetDistance(2.0 * range->farthest - 1 - m_step) - start;
        const double diagonal = GetLength(m_unprojection.Get(GetX(tile.left), GetY(tile.bottom), near) -
                                          m_unprojection.Get(GetX(tile.right), GetY(tile.top), near));
        // A slice is about as deep as the tile is wide, unless 32 of these would not span the
        // depth. With a side of 4 and a length of 64 it is 4 deep and 16 slices are filled; with a
        // length of 320 it is 10 deep.
        const double thickness = std::max(diagonal / std::numbers::sqrt2, length / SliceCount);

        std::array<SeenSlice, SliceCount> slices;
        for (int y = tile.bottom; y < tile.top; ++y)
            for (int x = tile.left; x < tile.right; ++x)
            {
                const float depth = GetDepth(x, y);
                if (depth > range->farthest)
                    continue;
                const double place = (m_unprojection.GetDistance(2.0 * depth - 1 - m_step) - start) / thickness;
                // The farthest depth can come out at exactly 32, one beyond the last slice, hence
                // the upper bound.
                const double number = place > 0 ? std::min(place, SliceCount - 1.0) : 0; // also when it is no number
                AddPixel(x, y, depth, slices[static_cast<std::size_t>(number)]);
            }
        for (const SeenSlice& slice : slices)
            if (slice.HasVolume())
                m_slices.push_back({slice.box, GetLevel(slice.smallestPixel, m_precision)});
    }

    struct SeenSlice
    {
        RegionBox box;
        double smallestPixel = std::numeric_limits<double>::max();

        [[nodiscard]] bool HasVolume() const
        {
            constexpr float least = 1e-6F;
            const auto isThick = [&](auto axis) { return box.max.*axis - box.min.*axis > least; };
            return box.IsInitialized() && std::ranges::all_of(cadcam::Axes<cadcam::vxTPoint3d<float>>, isThick);
        }
    };

    void AddPixel(int x, int y, float depth, SeenSlice& slice) const
    {
        const double z = 2.0 * depth - 1;
        // Each pixel counts as a block from one step before its depth to one step behind, which
        // gives depth even to a surface that faces the viewer. Its size is taken at the front,
        // where perspective makes it smaller; dividing the diagonal by the root of 2 gives the
        // side of a square.
        for (const double height : {z - m_step, z + m_step})
        {
            const Vector corner = m_unprojection.Get(GetX(x), GetY(y), height);
            const Vector opposite = m_unprojection.Get(GetX(x + 1), GetY(y + 1), height);
            slice.box.Extend(cadcam::vxTPoint3d<float>(corner));
            slice.box.Extend(cadcam::vxTPoint3d<float>(opposite));
            if (height < z)
                slice.smallestPixel = std::min(slice.smallestPixel, GetLength(opposite - corner) / std::numbers::sqrt2);
        }
    }

    const DepthCapture& m_capture;
    double m_precision;
    Unprojection m_unprojection;
    int m_width;
    int m_height;
    double m_step; ///< the least difference between depths, twice
    std::vector<float> m_depths;
    std::vector<Slice> m_slices;
};

} // namespace

std::vector<RefineRegion> ComputeRefineRegions(const DepthCapture& capture, float precision)
{
    std::vector<Slice> slices;
    if (!capture.depths.empty())
        slices = SliceFinder(capture, precision).Find();

    std::vector<RefineRegion> regions;
    const auto getNextBatch = [&] { return regions.empty() ? 0 : regions.back().batch + 1; };
    int batch = 0;
    // A slice is listed once for each level up to its own: one of level 8 appears with 2, 4 and 8,
    // in batches 0, 1 and 2.
    for (int level = 2; level <= FinestLevel; level *= 2, ++batch)
        for (const Slice& slice : slices)
            if (slice.level >= level)
                regions.push_back({slice.box, level, batch});
    batch = getNextBatch();
    for (const Slice& slice : slices)
        regions.push_back({slice.box, -FinestLevel, batch});
    constexpr float endless = 1e30F;
    // Added even when there are no depths; it is then the only region and has batch 0.
    regions.push_back({{{-endless, -endless, -endless}, {endless, endless, endless}}, -FinestLevel, getNextBatch()});
    return regions;
}

}
