/*
 * Draws one half of the blade as an outline, moves it inwards by the inset, mirrors it into a
 * closed polygon and gives that its thickness. The outline is offset only within its own plane, so
 * the inset is taken off the thickness separately. Dimensions that don't fit together end in an
 * exception before the step that would need them.
 */
#include <cadcam/toolmeshes/sawblademesh.h>

#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/offset/offsetprofile.h>
#include <cadcam/solidmeshes/prism.h>
#include <cadcam/toolprofiles/OutlinePen.h>
#include <cadcam/tools/revolved/degrees.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

namespace
{

void Require(bool isRight, const char16_t* message)
{
    if (!isRight)
        throw misc::vxException(0, message);
}

/// How far the corner turns beyond a right angle, in degrees, to lead on to the end of the top.
/// @param centre of the corner
double GetLean(const vxTPoint2d<double>& centre, double radius, const vxTPoint2d<double>& top)
{
    // The straight line to the top touches the circle of the corner. For a radius of 1 and a top 2
    // straight above the centre, the first angle is 0 and the second asin(1/2), a lean of 30
    // degrees. A ratio above 1 means that the top lies within the circle, from where no such line
    // exists.
    const vxTPoint2d<double> way = top - centre;
    const double ratio = radius / GetLength(way);
    Require(ratio <= 1,
            u" Tool can not be constructed. The upper tool width is to small for the choosen tool height. ");
    return (std::atan2(-way.x, way.y) + std::asin(ratio)) / misc::RadiansPerDegree;
}

/// One half of the blade: x across its width, y along it from the tip.
vx2dContour<double> DrawHalfBlade(const vxChainSawTool& saw, double inset, double extension)
{
    const double radius = saw.GetCornerRadius();
    const double length = saw.GetBladeLength();
    // In nose mode 1 the corner radius replaces the half width, which leaves no flat piece at the
    // tip.
    const double halfWidth = saw.GetNoseMode() == 1 ? radius : saw.GetBladeWidth() / 2;
    const double upperHalfWidth = saw.GetBladeUpperWidth() / 2;
    const double tipHalfWidth = halfWidth - radius;
    Require(tipHalfWidth >= 0 && upperHalfWidth >= inset && halfWidth >= inset,
            u" Lower/ upper blade width is not big enough for the coll det tolernace.");

    OutlinePen pen({0, 0});
    pen.LineTo({tipHalfWidth, 0});
    // Comes first because the other cases need room for at least a quarter circle. Here the corner
    // stops at the blade's length: a radius of 10 and a length of 5 give acos(0.5), or 60 degrees.
    if (radius >= length)
    {
        pen.Corner(radius, std::acos(1 - length / radius) / misc::RadiansPerDegree);
    }
    else if (extension > 0 && halfWidth >= upperHalfWidth)
    {
        pen.Corner(radius, 90); // a longer blade doesn't get narrower
    }
    else if (saw.GetStraightMode() != 0)
    {
        const vxTPoint2d<double> top = {upperHalfWidth, length};
        pen.Corner(radius, 90 + GetLean({tipHalfWidth, radius}, radius, top));
        pen.LineTo(top);
    }
    else
    {
        // The corner already reaches up to its radius, so the straight piece can't end lower. With
        // a length of 100, a value of 60 draws the side upright to 60 and then slanting to the
        // upper width; 120 is cut to 100, without a slant.
        const double straightEnd = std::max(saw.GetStraightBladeLength(), radius);
        pen.Corner(radius, 90);
        pen.LineTo({halfWidth, std::min(straightEnd, length)});
        if (straightEnd < length)
            pen.LineTo({upperHalfWidth, length});
    }
    // Adds the extension. For a lengthened blade that doesn't get narrower, it draws the whole
    // side above the corner.
    pen.FlankTo(length + extension);
    pen.LineTo({0, pen.GetEnd().y});
    return pen.GetOutline();
}

/// Both halves, as one polygon.
vx2dPolyLine<double> MakeOutline(const vx2dContour<double>& half, double chordTolerance)
{
    // Going back through the points keeps the polygon running one way round. Points on the axis
    // aren't repeated: (0, 0), (4, 0), (4, 9), (0, 9) gain only (-4, 9) and (-4, 0).
    std::vector<vxTPoint2d<double>> points = PolygonizeGeometry(half, chordTolerance).GetPoints();
    for (std::size_t i = points.size(); i > 0; --i)
        if (const vxTPoint2d<double> point = points[i - 1]; point.x != 0)
            points.push_back({-point.x, point.y});
    vx2dPolyLine<double> outline(std::move(points));
    outline.Close();
    return outline;
}

} // namespace

vxTMesh<float> CreateSawBladeMesh(const vxChainSawTool& saw, const ToolMeshPrecision& precision, double extension)
{
    Require(precision.chordTolerance > 1e-6, u" Profile Tolerance must be greater than zero. ");
    // The blade is centred on its plane: a thickness of 6 and an inset of 0.5 let it reach from
    // -2.5 to 2.5.
    const double halfThickness = saw.GetBladeThickness() / 2 - precision.inset;
    Require(halfThickness >= 0, u" Blade thickness is not big enough for the coll det tolernace.");

    const vx2dContour<double> half =
        OffsetProfileContour(DrawHalfBlade(saw, precision.inset, extension),
                             {.chordTolerance = precision.chordTolerance, .distance = precision.inset});
    const vx2dPolyLine<double> outline = MakeOutline(half, precision.chordTolerance);
    const vxTMesh<double> blade = CreatePrismMesh(
        {&outline, 1}, {.axis = ExtrusionAxis::Y, .start = -halfThickness, .end = halfThickness}, saw.GetUnits());
    vxTMesh<float> mesh(saw.GetUnits());
    blade.CopyInto(mesh);
    return mesh;
}

} // namespace cadcam
