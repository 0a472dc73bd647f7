#pragma once

#include <engines/verifier/core/Skin.h>

namespace verifier
{

/// From the line about which a stock turns.
struct Distances
{
    double low;
    double high;

    [[nodiscard]] bool Touch(const Distances& other) const noexcept { return low <= other.high && other.low <= high; }
};

/// A piece of a body between two planes across the line. All its sections are alike. Tools along the line have few of
/// such pieces.
struct Slab
{
    using Point = cadcam::vxTPoint2d<double>;

    /// Where a plane across the line meets a face. The body lies on its left.
    struct Side
    {
        Point from;
        Point to;
        double stray = 0; ///< how far those may run from it that it has taken the place of
    };

    int first; ///< of the columns in whose middle it has this section
    int last;
    std::vector<Side> section = {};

    // Around the section
    Point middle = {};
    Point size = {};   ///< half of a box
    double radius = 0; ///< of a circle
};

/// Cuts a body across the line, in the middle of columns.
/// @param points of the faces: x along the line, y and z from there
/// @param size of a column
[[nodiscard]] std::vector<Slab> CutSlabs(const std::vector<Vector>& points, const std::vector<Skin::Face>& faces,
                                         double size, int first, int last);

/// How far from the line the slab is once it has moved across it, from the nearest place to the furthest.
[[nodiscard]] std::vector<Distances> FindDistances(const Slab& slab, const Slab::Point& shift);

/// The slab is no nearer to the line and no further from it. This is found sooner.
[[nodiscard]] Distances FindLimits(const Slab& slab, const Slab::Point& shift);

}
