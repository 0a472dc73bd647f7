#pragma once

#include <cadcam/curves/vx2dContour.h>

#include <cstddef>
#include <optional>
#include <vector>

namespace cadcam
{

/// Finds chains among loose curves by the nearest ends. Serves ConnectContours.
class ContourPiecesConnector
{
public:
    using Elements = std::vector<vx2dContour<double>::Element>;

    /// @param pieces are reversed where a chain needs it, so they mustn't be shared with anybody
    ContourPiecesConnector(Elements pieces, double tolerance);

    /// Every piece lies in one chain. The first chain grows from the piece that starts furthest to the left, and from
    /// the lower one among those that do so within the tolerance.
    [[nodiscard]] std::vector<vx2dContour<double>> Connect();

private:
    using Point = vxTPoint2d<double>;

    struct PieceEnd
    {
        Point point;
        std::size_t piece;
        bool isEnd;
    };

    struct Neighbour
    {
        PieceEnd end;
        double distance;
    };

    [[nodiscard]] static bool IsBefore(const PieceEnd& a, const PieceEnd& b) noexcept;
    [[nodiscard]] vx2dContour<double> Grow(const PieceEnd& seed);
    [[nodiscard]] std::optional<Neighbour> FindNearest(const Point& point) const;
    void Append(Elements& side, const PieceEnd& end);

    Elements m_pieces;
    double m_tolerance;
    std::vector<PieceEnd> m_ends; ///< from left to right
    std::vector<bool> m_isUsed;   ///< for each piece
};

} // namespace cadcam
