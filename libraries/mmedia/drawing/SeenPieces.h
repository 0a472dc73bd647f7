#pragma once

#include <mmedia/drawing/SurfaceCells.h>

#include <cadcam/values/BoundingBox.h>
#include <cadcam/values/vxMatrix.h>

#include <array>
#include <cstddef>
#include <vector>

namespace mmedia
{

/// Finds an order in which transparent things hide each other rightly: what lies behind comes first.
///
/// Where a plane lies between two boxes, it tells which one is behind, however far these reach towards the viewer: a
/// part stands on a table, though the table's corner is nearer. Where one box lies in the other, the back of the outer
/// one comes first, and its front last; but if its surface isn't before the inner one, as with a bed that is open
/// above, both come first.
class SeenPieces
{
public:
    using Box = cadcam::vx3dBoundingBox<float>;
    using Matrix = cadcam::vxMatrix<float, 4, 4>;
    using Point = cadcam::vxTPoint3d<float>;

    enum class Piece
    {
        All,
        Back,
        Front
    };

    /// @param toView from the box's coordinates to the viewer's, where z runs towards him. Without shearing
    /// @param surface that fills the box, and lives as long as this; null where it isn't known
    void Add(const Box& box, const Matrix& toView, Piece piece, const SurfaceCells* surface = nullptr);

    /// @returns numbers of pieces, counted from 0 as they were added
    [[nodiscard]] std::vector<std::size_t> SortFromBehind() const;

private:
    struct Seen
    {
        Point center;
        std::array<Point, 3> directions; ///< of the box's edges, as long as 1
        std::array<float, 3> halves;     ///< of the edges' lengths
        Point reach;                     ///< from the middle, as the viewer's picture lies
        float height;                    ///< of what is drawn
        Piece piece;
        const SurfaceCells* surface;

        /// How far the box reaches from its middle.
        [[nodiscard]] float GetReach(const Point& direction) const;
    };

    [[nodiscard]] static bool IsBehind(const Seen& a, const Seen& b);
    [[nodiscard]] static bool IsBehindWithin(const Seen& a, const Seen& b);
    [[nodiscard]] static bool IsBefore(const Seen& outer, const Seen& inner);
    void AppendWithThoseBehind(std::size_t piece, const std::vector<std::size_t>& byHeight, std::vector<bool>& isTaken,
                               std::vector<std::size_t>& sorted) const;

    std::vector<Seen> m_pieces;
};

} // namespace mmedia
