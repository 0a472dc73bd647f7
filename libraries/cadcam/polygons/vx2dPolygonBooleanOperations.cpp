#include <cadcam/polygons/vx2dPolygonBooleanOperations.h>

#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/polygons/SharedCorners.h>
#include <cadcam/polygons/chordtolerance.h>
#include <cadcam/polygons/restorearcs.h>
#include <cadcam/polygons/selfcrossings.h>

#include <misc/core/vxException.h>

// The only file that knows Boost's polygons: they take long to compile.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized"
#include <boost/geometry.hpp>
#include <boost/geometry/geometries/multi_polygon.hpp>
#include <boost/geometry/geometries/point_xy.hpp>
#include <boost/geometry/geometries/polygon.hpp>
#include <boost/multiprecision/cpp_bin_float.hpp>
#pragma GCC diagnostic pop

#include <algorithm>
#include <cmath>
#include <exception>
#include <utility>

namespace cadcam::vx2dPolygonBooleanOperations
{
namespace
{

using Contour = vx2dContour<double>;
using PolyLine = vx2dPolyLine<double>;
using Region = vx2dMultipleClosedPolyLine<double>;

/// Outlines that cross at a very small angle need more digits than a double has: with those alone, one in a hundred
/// pairs of shapes that lie side by side loses a part.
using Number = boost::multiprecision::cpp_bin_float_quad;

/// As Boost has them by default: closed, the outer ring clockwise, the inner ones counter-clockwise.
using Polygon = boost::geometry::model::polygon<boost::geometry::model::d2::point_xy<Number>>;
using Ring = Polygon::ring_type;
using MultiPolygon = boost::geometry::model::multi_polygon<Polygon>;

/// Corners closer than this part of the whole size are one.
constexpr double RelativeTolerance = 1e-7;

/// However large the tolerance of arcs: else small shapes would vanish.
constexpr double MaximumRelativeTolerance = 1e-4;

/// Areas of areas must still be numbers.
constexpr double MaximumSize = 1e75;

misc::vxException MakeFault(const misc::vxstring& description)
{
    return {0, u"Exception from boost::geometry: " + description};
}

SharedCorners ShareCorners(const std::vector<Region>& first, const std::vector<Region>& second, double tolerance)
{
    std::vector<vxTPoint2d<double>> corners;
    vx2dBoundingBox<double> box;
    for (const auto* regions : {&first, &second})
        for (const PolyLine& boundary : GetAllContours(*regions))
        {
            corners.insert(corners.end(), boundary.GetPoints().begin(), boundary.GetPoints().end());
            box.Extend(boundary.GetBoundingBox());
            const std::vector<vxTPoint2d<double>> crossings = GetSelfCrossings(boundary.GetPoints());
            corners.insert(corners.end(), crossings.begin(), crossings.end());
        }
    const double size = std::max(box.GetSizeX(), box.GetSizeY());
    const auto isNumber = [](const auto& corner) { return std::isfinite(corner.x) && std::isfinite(corner.y); };
    if (!std::ranges::all_of(corners, isNumber) || !(size < MaximumSize)) // else even good areas would get lost
        throw MakeFault(u"Coordinates are out of range");
    return {corners, std::max(RelativeTolerance * size, std::min(MaximumRelativeTolerance * size, tolerance))};
}

/// Empty when less than a triangle is left without the points that lie in the same place.
PolyLine ToPolyLine(const Ring& ring)
{
    PolyLine polyLine;
    for (const auto& point : ring)
        AppendDistinct(polyLine.GetPoints(), {static_cast<double>(point.x()), static_cast<double>(point.y())});
    if (polyLine.GetPoints().size() < 3)
        return {};
    polyLine.Close();
    return polyLine;
}

Region ToRegion(const Polygon& polygon)
{
    std::vector<PolyLine> boundaries = {ToPolyLine(polygon.outer())};
    if (boundaries.front().GetPoints().empty())
        return {};
    for (const Ring& ring : polygon.inners())
        if (PolyLine hole = ToPolyLine(ring); !hole.GetPoints().empty())
            boundaries.push_back(std::move(hole));
    std::vector<std::uint64_t> inclusionNumbers(boundaries.size(), 1);
    inclusionNumbers.front() = 0;
    return {boundaries, inclusionNumbers};
}

MultiPolygon Combine(const MultiPolygon& first, const MultiPolygon& second, vx2dBooleanOperation operation)
{
    MultiPolygon result;
    switch (operation)
    {
    case vx2dBooleanOperation::Intersection:
        boost::geometry::intersection(first, second, result);
        return result;
    case vx2dBooleanOperation::Difference:
        boost::geometry::difference(first, second, result);
        return result;
    case vx2dBooleanOperation::SymmetricDifference:
    {
        result = Combine(first, second, vx2dBooleanOperation::Difference);
        const MultiPolygon others = Combine(second, first, vx2dBooleanOperation::Difference);
        result.insert(result.end(), others.begin(), others.end());
        return result;
    }
    case vx2dBooleanOperation::Union:
        boost::geometry::union_(first, second, result);
        return result;
    }
    throw misc::vxException(0, u"Operation is not defined.");
}

MultiPolygon ApplyToPolygons(const MultiPolygon& first, const MultiPolygon& second, vx2dBooleanOperation operation)
{
    try
    {
        return Combine(first, second, operation);
    }
    catch (const misc::vxException&)
    {
        throw;
    }
    catch (const std::exception& error)
    {
        throw MakeFault(misc::vxstring(error.what()));
    }
    catch (...)
    {
        throw misc::vxException(0, u"Unknown exception from boost.geometry");
    }
}

Ring ToRing(const std::vector<vxTPoint2d<double>>& points)
{
    Ring ring;
    for (const auto& [x, y] : points)
        ring.emplace_back(x, y);
    return ring;
}

Ring Share(const Ring& ring, const SharedCorners& corners)
{
    std::vector<vxTPoint2d<double>> points;
    for (const auto& point : ring)
        points.push_back({static_cast<double>(point.x()), static_cast<double>(point.y())});
    return ToRing(corners.Connect(points));
}

/// For areas that are combined further: Boost puts new corners very close to the old ones, and later trips over them.
MultiPolygon CombineShared(const SharedCorners& corners, const MultiPolygon& first, const MultiPolygon& second,
                           vx2dBooleanOperation operation)
{
    MultiPolygon shared;
    for (const Polygon& polygon : ApplyToPolygons(first, second, operation))
    {
        Polygon area;
        area.outer() = Share(polygon.outer(), corners);
        if (area.outer().empty())
            continue;
        for (const Ring& hole : polygon.inners())
            if (Ring ring = Share(hole, corners); !ring.empty())
                area.inners().push_back(std::move(ring));
        shared.push_back(std::move(area));
    }
    return shared;
}

/// What is covered at least once, what at least twice, and so on.
using Layers = std::vector<MultiPolygon>;

void Cover(Layers& layers, MultiPolygon area, const SharedCorners& corners)
{
    for (MultiPolygon& layer : layers)
    {
        if (area.empty())
            return;
        MultiPolygon coveredAgain = CombineShared(corners, layer, area, vx2dBooleanOperation::Intersection);
        layer = CombineShared(corners, layer, area, vx2dBooleanOperation::Union);
        area = std::move(coveredAgain);
    }
    if (!area.empty())
        layers.push_back(std::move(area));
}

/// Two at a time, so that each area is gone through a few times only, however many there are.
Layers Pile(const std::vector<Polygon>& areas, const SharedCorners& corners)
{
    std::vector<Layers> piles;
    for (const Polygon& area : areas)
        piles.push_back({{area}});
    for (std::size_t step = 1; step < piles.size(); step *= 2)
        for (std::size_t index = 0; index + step < piles.size(); index += 2 * step)
            for (MultiPolygon& layer : piles[index + step])
                Cover(piles[index], std::move(layer), corners);
    return piles.empty() ? Layers() : std::move(piles.front());
}

/// What an outline runs around, more often in one direction than in the other. Boost loses all of it when the outline
/// crosses itself, or touches itself on its way to a hole, so each loop is taken by itself.
MultiPolygon ToArea(const PolyLine& outline, const SharedCorners& corners)
{
    std::vector<Polygon> clockwise;
    std::vector<Polygon> counterClockwise;
    for (const std::vector<vxTPoint2d<double>>& loop : SplitIntoLoops(corners.Connect(outline.GetPoints())))
    {
        Polygon polygon;
        polygon.outer() = ToRing(loop);
        const bool isClockwise = boost::geometry::area(polygon) > 0;
        if (!isClockwise)
            std::ranges::reverse(polygon.outer());
        (isClockwise ? clockwise : counterClockwise).push_back(std::move(polygon));
    }

    Layers there = Pile(clockwise, corners);
    Layers back = Pile(counterClockwise, corners);
    if (there.empty() || back.empty())
        return there.empty() && back.empty() ? MultiPolygon() : std::move((there.empty() ? back : there).front());
    there.resize(std::max(there.size(), back.size()));
    back.resize(there.size());
    Layers area;
    for (std::size_t index = 0; index < there.size(); ++index)
    {
        Cover(area, CombineShared(corners, there[index], back[index], vx2dBooleanOperation::Difference), corners);
        Cover(area, CombineShared(corners, back[index], there[index], vx2dBooleanOperation::Difference), corners);
    }
    return area.empty() ? MultiPolygon() : std::move(area.front());
}

MultiPolygon ToArea(const Region& region, const SharedCorners& corners)
{
    MultiPolygon area;
    std::vector<Polygon> holes;
    for (std::size_t index = 0; index < region.GetContoursCount(); ++index)
    {
        MultiPolygon enclosed = ToArea(region.GetContour(index), corners);
        if (!region.IsHole(index))
            area = std::move(enclosed);
        else
            holes.insert(holes.end(), enclosed.begin(), enclosed.end());
    }
    return holes.empty() ? area
                         : CombineShared(corners, area, Pile(holes, corners).front(), vx2dBooleanOperation::Difference);
}

/// Boost takes only areas that lie apart, and else loses some, so those that may touch are united first.
MultiPolygon ToMultiPolygon(const std::vector<Region>& regions, const SharedCorners& corners)
{
    MultiPolygon polygons;
    std::vector<vx2dBoundingBox<double>> boxes;
    for (const Region& region : regions)
    {
        const MultiPolygon area = ToArea(region, corners);
        vx2dBoundingBox<double> box;
        for (std::size_t index = 0; index < region.GetContoursCount(); ++index)
            box.Extend(region.GetContour(index).GetBoundingBox());
        const auto mayTouch = [&](const auto& other) { return other.Intersects(box, 2 * corners.GetTolerance()); };
        if (std::ranges::any_of(boxes, mayTouch))
            polygons = CombineShared(corners, polygons, area, vx2dBooleanOperation::Union);
        else
            polygons.insert(polygons.end(), area.begin(), area.end());
        boxes.push_back(box);
    }
    return polygons;
}

/// @param tolerance how far lines may run from their arcs. Two rows of lines that were made from the same arc, but
/// begin at different places, become one, instead of crossing each other thousands of times
std::vector<Region> CombineRegions(std::vector<Region> first, std::vector<Region> second,
                                   vx2dBooleanOperation operation, double tolerance)
{
    for (std::vector<Region>* regions : {&first, &second})
        RegroupMultipleClosedPolyLines(*regions, 2); // an island in a hole becomes a region of its own
    const SharedCorners corners = ShareCorners(first, second, tolerance);

    std::vector<Region> result;
    for (const Polygon& polygon :
         ApplyToPolygons(ToMultiPolygon(first, corners), ToMultiPolygon(second, corners), operation))
        result.push_back(ToRegion(polygon));
    return result;
}

} // namespace

std::vector<Contour> Apply(const std::vector<Contour>& first, const std::vector<Contour>& second,
                           vx2dBooleanOperation operation, double tolerance)
{
    vx2dBoundingBox<double> box;
    for (const auto* contours : {&first, &second})
        for (const Contour& contour : *contours)
            box.Extend(contour.GetBoundingBox());
    tolerance = LimitChordTolerance(tolerance, box);

    const std::vector<PolyLine> boundaries =
        GetAllContours(CombineRegions(CreateMultipleClosedPolyLines(PolygonizeContours(first, tolerance), 0, false),
                                      CreateMultipleClosedPolyLines(PolygonizeContours(second, tolerance), 0, false),
                                      operation,
                                      tolerance));
    std::vector<Contour> sources = CopyContours(first);
    sources.insert(sources.end(), second.begin(), second.end());
    return RestoreArcs(PolyLinesToContours(boundaries), sources, tolerance);
}

std::vector<PolyLine> ApplyToPolyLines(const std::vector<PolyLine>& first, const std::vector<PolyLine>& second,
                                       vx2dBooleanOperation operation)
{
    return GetAllContours(ApplyToRegions(
        CreateMultipleClosedPolyLines(first, 0, false), CreateMultipleClosedPolyLines(second, 0, false), operation));
}

std::vector<Region> ApplyToRegions(std::vector<Region> first, std::vector<Region> second,
                                   vx2dBooleanOperation operation)
{
    return CombineRegions(std::move(first), std::move(second), operation, 0);
}

} // namespace cadcam::vx2dPolygonBooleanOperations
