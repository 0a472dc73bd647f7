/*
 * Joins two pieces of a profile into one contour: at an end they share, stacked along the axis, or
 * from their nearest corners. A closed contour ends where it starts, so it is first rotated to
 * start at the corner from which the connecting line shall run. Join chooses between stacking and
 * nearest corners. Concatenate only appends elements, so its callers must have made the ends meet.
 */
#include <cadcam/profiles/connectpieces.h>

#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/profiles/profilesteps.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

namespace cadcam::vxRevolvedProfileComposition
{
namespace
{

using namespace vxRevolvedProfileNormalization;

using Contour = vx2dContour<double>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;

bool AreSamePlace(const Point& a, const Point& b)
{
    // Both sides are squared, so points up to Rounding apart count as one.
    return GetSquaredLength(a - b) <= Rounding * Rounding;
}

void PushFront(Contour& contour, const Line& line)
{
    contour.GetElements().insert(contour.GetElements().begin(), misc::MakeAutoPointer<Line>(line));
}

Contour ConnectInOrder(Contour lower, Contour upper)
{
    const Point end = lower.GetEndPoint();
    const Point start = upper.GetStartPoint();
    // Ends that already meet get no line, which would have next to no length.
    if (!AreSamePlace(end, start))
        lower.PushBack(Line(end, start));
    return Concatenate(std::move(lower), std::move(upper));
}

/// Lets a closed contour begin where it is nearest to the other one; among several places, at the leftmost or highest.
void StartNearest(Contour& contour, const Contour& other)
{
    // An open contour can't be rotated without tearing it apart.
    if (!contour.IsClosed())
        return;
    auto& elements = contour.GetElements();
    auto best = elements.begin();
    // Larger than real distances, so the first element replaces it with its own.
    double bestDistance = 1e308;
    for (auto element = elements.begin(); element != elements.end(); ++element)
    {
        const Point start = (*element)->GetStartPoint();
        const Point bestStart = (*best)->GetStartPoint();
        const double distance = vxMinSquaredDistance::Calculate(start, other).squaredDistance;
        const bool isPreferred = start.x < bestStart.x - Rounding || start.y > bestStart.y + Rounding;
        if (distance < bestDistance - Rounding || (std::abs(distance - bestDistance) <= Rounding && isPreferred))
        {
            best = element;
            bestDistance = distance;
        }
    }
    // Keeps the cyclic order and thus the shape: A, B, C, D with C as best becomes C, D, A, B.
    std::ranges::rotate(elements, best);
}

/// Whether two solids that touch are apart at the axis. A line between their nearest corners would close the pocket.
bool IsHollowBetween(const Contour& lower, const Contour& upper, double tolerance)
{
    const auto getAxisHeight = [](const Contour& solid, VerticalEnd end)
    { return solid.GetElements()[FindLeftmostStart(solid, end, ProfileGap)]->GetStartPoint().y; };
    // Stricter than the test in Stack: with a tolerance of 0.01, a closed contour whose smallest x
    // is 0.005 is solid there but not here.
    const auto isSolid = [](const Contour& contour)
    { return contour.IsClosed() && contour.GetBoundingBox().min.x < 0; };
    // If the lower solid ends at height 10 and the upper one begins at 12, the gap of 2 counts as
    // hollow for any tolerance below 2.
    return isSolid(lower) && isSolid(upper) &&
           getAxisHeight(upper, VerticalEnd::Bottom) - getAxisHeight(lower, VerticalEnd::Top) > tolerance;
}

} // namespace

Contour Concatenate(Contour first, Contour second)
{
    std::ranges::move(second.GetElements(), std::back_inserter(first.GetElements()));
    return first;
}

bool ConnectSharedEnds(Contour& composite, Contour& piece)
{
    if (composite.IsClosed() && piece.IsClosed())
        return false; // one may lie inside the other

    const Point start = composite.GetStartPoint();
    const Point end = composite.GetEndPoint();
    // The composite's end takes precedence when the piece touches both of its ends.
    const bool isAtEnd = AreSamePlace(piece.GetStartPoint(), end) || AreSamePlace(piece.GetEndPoint(), end);
    if (!isAtEnd && !AreSamePlace(piece.GetEndPoint(), start) && !AreSamePlace(piece.GetStartPoint(), start))
        return false;

    // The piece must run in the composite's direction. For a composite from A to B, a piece from C
    // to B is reversed and appended, giving A, B, C; one from A to C is reversed and put in front,
    // giving C, A, B.
    if (isAtEnd ? !AreSamePlace(piece.GetStartPoint(), end) : !AreSamePlace(piece.GetEndPoint(), start))
        piece.Reverse();
    // The piece is moved from here; when false is returned, both contours are untouched.
    composite = isAtEnd ? Concatenate(std::move(composite), std::move(piece))
                        : Concatenate(std::move(piece), std::move(composite));
    return true;
}

Contour Stack(Contour lower, Contour upper, double tolerance)
{
    const bool isLowerSolid = lower.GetBoundingBox().min.x <= tolerance;
    const bool isUpperSolid = upper.GetBoundingBox().min.x <= tolerance;
    if (lower.IsClosed())
    {
        StartLeftmost(lower, VerticalEnd::Top, ProfileGap);
        const Point end = lower.GetEndPoint();
        // Goes level to the axis first. From (5, 10) to an upper start at (0, 12) the path is then
        // (0, 10), (0, 12) instead of a slanted line.
        if (isUpperSolid && !isLowerSolid)
            lower.PushBack(Line(end, {0, end.y}));
    }
    if (upper.IsClosed())
    {
        StartLeftmost(upper, VerticalEnd::Bottom, ProfileGap);
        const Point start = upper.GetStartPoint();
        // The mirrored case: the upper contour now starts on the axis at its own height, so the
        // connecting line ends there.
        if (isLowerSolid && !isUpperSolid)
            PushFront(upper, Line({0, start.y}, start));
    }
    return ConnectInOrder(std::move(lower), std::move(upper));
}

Contour Join(Contour lower, Contour upper, double tolerance)
{
    if (IsHollowBetween(lower, upper, tolerance))
        return Stack(std::move(lower), std::move(upper), tolerance);
    StartNearest(lower, upper);
    StartNearest(upper, lower);
    return ConnectInOrder(std::move(lower), std::move(upper));
}

} // namespace cadcam::vxRevolvedProfileComposition
