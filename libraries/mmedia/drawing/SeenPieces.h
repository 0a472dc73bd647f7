#pragma once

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
/// part stands on a table, though the table's corner is nearer. Where one box lies in the other, the pieces go by their
/// heights, so that the back of a housing comes before what it holds, and its front after that.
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
    void Add(const Box& box, const Matrix& toView, Piece piece);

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

        /// How far the box reaches from its middle.
        [[nodiscard]] float GetReach(const Point& direction) const;
    };

    [[nodiscard]] static bool IsBehind(const Seen& a, const Seen& b);
    void AppendWithThoseBehind(std::size_t piece, const std::vector<std::size_t>& byHeight, std::vector<bool>& isTaken,
                               std::vector<std::size_t>& sorted) const;

    std::vector<Seen> m_pieces;
};

} // namespace mmedia
