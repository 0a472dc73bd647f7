/*
 * Works out which polygon lies in which, and what follows from that. Polygons are sorted by area,
 * so the first larger one found around a polygon is also the smallest. The result is a list of
 * links in which an outermost polygon points to itself. Following the links gives the inclusion
 * numbers and the outermost polygon of each group. Selecting and orienting need only the inclusion
 * numbers, and calculate them without validation when they get none.
 */
#include <cadcam/polygons/nesting.h>

#include <cadcam/contours/vx2dSelfIntersectionChecker.h>
#include <cadcam/curves/meeting/pointlocation.h>
#include <cadcam/polygons/orienting.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>
#include <utility>

namespace cadcam
{
namespace
{

using Box = vx2dBoundingBox<double>;
using Indexes = std::vector<std::uint64_t>;
using PolyLine = vx2dPolyLine<double>;

/// Polygons whose boxes lie further apart have nothing to do with each other.
constexpr double Reach = 1e-10;

std::vector<Box> GetBoxes(const Polygons& polygons)
{
    std::vector<Box> boxes(polygons.size());
    std::ranges::transform(polygons, boxes.begin(), &PolyLine::GetBoundingBox);
    return boxes;
}

/// The indexes of the polygons from the smallest area to the largest.
Indexes SortByArea(const Polygons& polygons)
{
    std::vector<std::pair<double, std::uint64_t>> areas;
    areas.reserve(polygons.size());
    for (const PolyLine& polygon : polygons)
    {
        const double area = std::abs(GetSignedArea(polygon));
        // NaN has no place in an order and would make the sort undefined, so such a polygon counts
        // as the largest. The index is the size before the pair is added; it also settles equal
        // areas, so that the earlier polygon comes first.
        areas.emplace_back(std::isnan(area) ? std::numeric_limits<double>::infinity() : area, areas.size());
    }
    std::ranges::sort(areas);
    Indexes order(areas.size());
    std::ranges::transform(areas, order.begin(), &std::pair<double, std::uint64_t>::second);
    return order;
}

/// The outermost polygon round this one.
std::uint64_t FindRoot(const Indexes& containing, std::uint64_t index)
{
    // This ends because links lead only to polygons later in the order by area, or to the polygon
    // itself.
    while (containing[index] != index)
        index = containing[index];
    return index;
}

// Counts the links from each polygon up to the outermost one: {0, 0, 1} gives 0, 1 and 2.
Indexes CountContaining(const Indexes& containing)
{
    Indexes counts(containing.size());
    for (std::uint64_t i = 0; i < containing.size(); ++i)
        for (std::uint64_t inner = i; containing[inner] != inner; inner = containing[inner])
            ++counts[i];
    return counts;
}

Indexes CompleteInclusionNumbers(const Polygons& polygons, Indexes inclusionNumbers)
{
    // An empty list stands for numbers not given, which is why it isn't refused as one of the
    // wrong size.
    if (inclusionNumbers.empty())
        return CalculateInclusionNumbers(polygons, false);
    if (inclusionNumbers.size() != polygons.size())
        throw misc::vxException(0, u"Contour vector and inclusion number vector must have the same size.");
    return inclusionNumbers;
}

Polygons Select(const Polygons& polygons, Indexes inclusionNumbers, bool isInner)
{
    inclusionNumbers = CompleteInclusionNumbers(polygons, std::move(inclusionNumbers));
    Polygons selected;
    for (std::size_t i = 0; i < polygons.size(); ++i)
        if ((inclusionNumbers[i] != 0) == isInner)
            selected.push_back(polygons[i]);
    return selected;
}

} // namespace

std::vector<std::uint64_t> CalculateContainingPolygons(const Polygons& polygons, bool validate)
{
    if (validate)
        for (const PolyLine& polygon : polygons)
            if (vx2dSelfIntersectionChecker::HasSelfIntersection(polygon))
                throw misc::vxException(0, u"Input polygon must not have selfintersections.");

    const Indexes order = SortByArea(polygons);
    const std::vector<Box> boxes = GetBoxes(polygons);
    Indexes containing(polygons.size());
    std::iota(containing.begin(), containing.end(), std::uint64_t(0));
    // Looks only at polygons later in the order, so of two with the same area only the second can
    // contain the first.
    for (auto inner = order.begin(); inner != order.end(); ++inner)
        for (auto outer = inner + 1; outer != order.end(); ++outer)
        {
            const PolyLine& polygon = polygons[*inner];
            // Boxes that lie apart spare the costly test. A polygon without points isn't ruled out
            // this way; the test below decides about it.
            if (!polygon.GetPoints().empty() && !boxes[*inner].Intersects(boxes[*outer], Reach))
                continue;
            // Comes before the test, so that a polygon partly inside is refused instead of being
            // sorted in somehow. Pairs beyond the smallest polygon around this one are not looked
            // at.
            if (validate)
                ValidateNestedPolygons(polygons[*outer], polygon);
            if (IsPolygonInsidePolygon(polygons[*outer], polygon))
            {
                containing[*inner] = *outer;
                break;
            }
        }
    return containing;
}

std::vector<std::uint64_t> CalculateInclusionNumbers(const Polygons& polygons, bool validate)
{
    return CountContaining(CalculateContainingPolygons(polygons, validate));
}

std::vector<PolygonGroup> GroupPolygonsByInclusion(const Polygons& polygons, std::uint64_t modulus, bool validate)
{
    Indexes containing = CalculateContainingPolygons(polygons, validate);
    // Has to see the links before the modulus cuts some of them, or siblings that become roots
    // would go unchecked.
    if (validate)
        ValidateSiblingPolygons(polygons, containing);
    Indexes inclusionNumbers = CountContaining(containing);
    if (modulus != 0)
        for (std::uint64_t i = 0; i < polygons.size(); ++i)
        {
            // With a modulus of 2 the depths 0, 1, 2, 3 become 0, 1, 0, 1. The island at depth 2
            // then points to itself and begins a group, which the hole at depth 3 joins through
            // its unchanged link.
            inclusionNumbers[i] %= modulus;
            if (inclusionNumbers[i] == 0)
                containing[i] = i;
        }

    std::vector<PolygonGroup> groups;
    Indexes groupOfRoot(polygons.size());
    // All groups must exist before any is filled, since a polygon may come earlier in the list
    // than its root. Entries of groupOfRoot for other polygons stay 0 and are never read.
    for (std::uint64_t i = 0; i < polygons.size(); ++i)
        if (containing[i] == i)
        {
            groupOfRoot[i] = groups.size();
            groups.emplace_back();
        }
    for (std::uint64_t i = 0; i < polygons.size(); ++i)
    {
        PolygonGroup& group = groups[groupOfRoot[FindRoot(containing, i)]];
        group.polygons.push_back(polygons[i]);
        group.inclusionNumbers.push_back(inclusionNumbers[i]);
    }
    return groups;
}

Polygons GetInnerPolygons(const Polygons& polygons, std::vector<std::uint64_t> inclusionNumbers)
{
    return Select(polygons, std::move(inclusionNumbers), true);
}

Polygons GetOuterPolygons(const Polygons& polygons, std::vector<std::uint64_t> inclusionNumbers)
{
    return Select(polygons, std::move(inclusionNumbers), false);
}

void OrientByInclusion(Polygons& polygons, bool outerClockwise, std::vector<std::uint64_t> inclusionNumbers)
{
    inclusionNumbers = CompleteInclusionNumbers(polygons, std::move(inclusionNumbers));
    // Even depths run as outerClockwise says, odd ones the other way: if it is false, depth 0
    // becomes counter-clockwise and depth 1 clockwise.
    for (std::size_t i = 0; i < polygons.size(); ++i)
        Orient(polygons[i], (inclusionNumbers[i] % 2 == 0) == outerClockwise);
}

void ValidateNestedPolygons(const PolyLine& outer, const PolyLine& inner)
{
    if (outer.GetPoints().empty() || inner.GetPoints().empty())
        return;
    if (!outer.IsClosed())
        throw misc::vxException(0, u"Outer contour must be closed.");
    if (!inner.IsClosed())
        throw misc::vxException(0, u"Inner contour must be closed.");
    // Lying wholly inside or wholly outside is fine; only both at once means that the outlines
    // cross.
    if (vxIsIntersect::IsSomePartInside(inner, outer) && vxIsIntersect::IsSomePartOutside(inner, outer))
        throw misc::vxException(0, u"Contours must not have intersection.");
}

void ValidateSiblingPolygons(const Polygons& polygons, const std::vector<std::uint64_t>& containing)
{
    const std::vector<Box> boxes = GetBoxes(polygons);
    // Outermost polygons point to themselves and must be left out: with {0, 0, 0} all entries
    // agree, yet only 1 and 2 are siblings, while 0 is the polygon around them.
    const auto areSiblings = [&](std::uint64_t a, std::uint64_t b)
    { return containing[a] == containing[b] && containing[a] != a && containing[b] != b; };
    for (std::uint64_t a = 0; a < polygons.size(); ++a)
        for (std::uint64_t b = a + 1; b < polygons.size(); ++b)
            if (areSiblings(a, b) && boxes[a].Intersects(boxes[b]) &&
                vxIsIntersect::IsSomePartInside(polygons[a], polygons[b]))
                throw misc::vxException(0, u"Contours must not have common area.");
}

} // namespace cadcam
