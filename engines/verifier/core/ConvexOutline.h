#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/values/vxTPoint3d.h>

#include <optional>
#include <span>
#include <vector>

namespace verifier
{

/// Half the outline of a convex body that is round about an axis: how far a place is from its surface follows from its
/// distance to the axis (the radius) and its height alone.
///
/// Outside, the nearest point of the surface lies on one line, arc or corner, and all others give less; inside, it is
/// the other way round with signs. So the signed distance is simply the greatest of what the pieces tell. A line tells
/// it everywhere, an arc only between the two directions in which its ends face. A corner is an arc without radius.
struct ConvexOutline
{
    struct Direction
    {
        float radius;
        float height;
    };

    struct Line
    {
        Direction normal;
        float offset; ///< of the line from the origin, along the normal
    };

    struct Arc
    {
        Direction centre;
        float radius;
        Direction firstNormal; ///< counter-clockwise, less than half a turn to the last one
        Direction lastNormal;
    };

    /// Where the body stands in the tool.
    struct Axis
    {
        cadcam::vxTPoint3d<double> foot;
        cadcam::vxTPoint3d<double> direction = {0, 0, 1}; ///< of length 1

        bool operator==(const Axis&) const = default;
    };

    std::vector<Line> lines;
    std::vector<Arc> arcs;
    double bottom = 0;
    double top = 0;
    double radius = 0; ///< where the body is widest
    Axis axis;

    /// Of a flat shape, how far the true body reaches along the tool's y axis.
    struct Thickness
    {
        double from = 0;
        double to = 0;
        double tolerance = 0; ///< how far what is worked out from it may run from the true body

        bool operator==(const Thickness&) const = default;
    };
    Thickness thickness;
    bool hasFlatTop = false; ///< the last line is that of its end, and the last arc its corner
};

/// Whether a body has a hollow around its axis or is a ring, so that it can't be divided into convex ones.
[[nodiscard]] bool IsHollow(const cadcam::vx2dGeometry<double>& outline, double tolerance);

/// Convex bodies that fill what the outline encloses when it turns about the axis, x being the radius and y the height.
/// They overlap where they meet, so that nothing stays between them.
/// @param outline from the axis up to the axis, not hollow
/// @param tolerance how far they may run from hollow arcs
[[nodiscard]] std::vector<ConvexOutline> MakeConvexOutlines(const cadcam::vx2dGeometry<double>& outline,
                                                            double tolerance);

/// Flat convex shapes that fill what closed outlines enclose; here x is no radius, but may lie on both sides of 0. They
/// overlap a little where they meet.
/// @param outlines of which one may lie inside another
/// @param polygons the same outlines, for when they enclose no convex area
/// @param overlap by how much
[[nodiscard]] std::vector<ConvexOutline> MakeConvexShapes(std::span<const cadcam::vx2dContour<double>> outlines,
                                                          std::span<const cadcam::vx2dPolyLine<double>> polygons,
                                                          double overlap);

/// The same for a single convex area.
/// @param corners counter-clockwise
/// @returns nothing for an area without width
[[nodiscard]] std::optional<ConvexOutline> MakeFlatShape(std::span<const cadcam::vxTPoint2d<double>> corners);

/// Half of a flat shape that lies on both sides of y = 0, so that its edge there bounds nothing.
/// @param corners of a convex area above that line, counter-clockwise
/// @returns nothing for an area without width
[[nodiscard]] std::optional<ConvexOutline> MakeHalfShape(std::span<const cadcam::vxTPoint2d<double>> corners);

}
