/*
 * Repairs a profile so that each element begins where the one before it ends, chooses its first
 * element, and removes lines that run back on themselves. MakeContinuous tries the mildest remedy
 * first: closing small gaps, then turning elements round, and only then sorting them into chains,
 * which may be bridged or handed to AddToCompositeProfile. RemoveFolds calls it when taking out a
 * fold has opened a gap, and does so with Scattered::Bridge, so that it starts no composition.
 */
#include <cadcam/profiles/profilesteps.h>

#include <cadcam/contours/connectcontours.h>
#include <cadcam/contours/vx2dContourGapCloser.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/making/flattening.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/polygons/chordtolerance.h>
#include <cadcam/profiles/profilesegments.h>
#include <cadcam/profiles/vxRevolvedProfileComposition.h>
#include <cadcam/profiles/vxRevolvedProfileValidation.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace cadcam::vxRevolvedProfileNormalization
{
namespace
{

using namespace vxRevolvedProfileValidation;

using Curve = vx2dGeometry<double>;
using Line = vx2dLine<double>;

/// Both lie on one line and share some of it.
bool AreOverlappingLines(const Curve& a, const Curve& b, double tolerance)
{
    const auto isNear = [&](const Point& point, const Curve& line)
    {
        return vxMinSquaredDistance::Calculate(point, line.GetStartPoint(), line.GetEndPoint()).squaredDistance <
               tolerance * tolerance;
    };
    const auto liesOn = [&](const Curve& line, const Curve& other)
    { return isNear(line.GetStartPoint(), other) && isNear(line.GetEndPoint(), other); };
    const auto isInExtent = [&](const Point& point)
    { return IsInExtent(point, a.GetStartPoint(), a.GetEndPoint(), tolerance); };

    // The line that runs back may be shorter or longer than the first, so it is enough for either
    // to lie on the other. Distances must be below the tolerance, so nothing overlaps at a
    // tolerance of 0.
    return (liesOn(b, a) || liesOn(a, b)) && (isInExtent(b.GetStartPoint()) || isInExtent(b.GetEndPoint()));
}

/// The underside of a body: what folds back along it is another body that stands on it.
bool RunsStraightOutwards(const Curve& line, double tolerance)
{
    const Point way = line.GetEndPoint() - line.GetStartPoint();
    return std::abs(way.y) <= tolerance && way.x > tolerance;
}

bool IsFold(const Curve& a, const Curve& b, double tolerance, Shrinking shrinking)
{
    // AreOverlappingLines looks at end points alone, so arcs have to be ruled out before it.
    return vxGeometryUtils::IsLine(a) && vxGeometryUtils::IsLine(b) && AreOverlappingLines(a, b, tolerance) &&
           (shrinking == Shrinking::Allowed || !RunsStraightOutwards(a, tolerance));
}

/// Puts the direct way in the place of two elements, or nothing when they lead back to their start.
std::vector<Contour::Element> Unfold(std::vector<Contour::Element> elements, std::size_t index, double tolerance)
{
    const auto first = elements.begin() + static_cast<std::ptrdiff_t>(index);
    const Point start = first[0]->GetStartPoint();
    const Point end = first[1]->GetEndPoint();
    elements.erase(first, first + 2);
    // The lines (0,0)-(10,0) and (10,0)-(4,0) give way to (0,0)-(4,0); if the second ended at
    // (0,0), nothing would replace them.
    if (GetSquaredLength(end - start) > tolerance * tolerance)
        elements.insert(elements.begin() + static_cast<std::ptrdiff_t>(index), misc::MakeAutoPointer<Line>(start, end));
    return elements;
}

Contour CloseGaps(const Contour& profile, double tolerance)
{
    return vx2dContourGapCloser::CloseGaps(profile, tolerance, true);
}

/// What is no drawing of any parts would take minutes to be put together. A few elements take no time however they lie.
bool IsTangle(const std::vector<Contour>& chains)
{
    constexpr std::size_t Few = 50;
    std::size_t count = 0;
    for (const Contour& chain : chains)
        count += chain.GetElements().size();
    // Counting comes first, so up to 50 elements are spared the test for intersections.
    return count > Few && (chains.size() > Few || std::ranges::any_of(chains, IsSelfIntersecting));
}

/// Whether the elements lead in a circle but for one place. They make one chain, too, but that would be open there.
bool HasOneGap(const Contour& profile, double tolerance)
{
    // Beginning with the profile's end counts the way from the last element to the first, too:
    // three sides of a square, in order, have one gap.
    Point last = profile.GetEndPoint();
    std::size_t count = 0;
    for (const Contour::Element& element : profile.GetElements())
    {
        if (GetSquaredLength(element->GetStartPoint() - last) > tolerance * tolerance)
            ++count;
        last = element->GetEndPoint();
    }
    return count == 1;
}

/// For elements that don't follow each other, or have wide gaps between them.
Contour Reassemble(const Contour& profile, double tolerance, Scattered scattered)
{
    std::vector<Contour> chains = ConnectContours(vx2dContourUtils::FlattenContour(profile), tolerance);
    Contour bridged = CloseGaps(profile, tolerance);
    const bool isBridged = !IsSelfIntersecting(bridged);
    if (chains.size() == 1 && !(isBridged && HasOneGap(profile, tolerance)) && !IsSelfIntersecting(chains.front()))
        return std::move(chains.front());
    // Chains are composed only when there are several of them and direct bridges would make the
    // profile cross itself.
    if (scattered == Scattered::Bridge || chains.size() == 1 || isBridged || IsTangle(chains))
        return bridged;

    Contour composite;
    for (Contour& chain : chains)
    {
        if (NeedsReversal(chain))
            chain.Reverse();
        vxRevolvedProfileComposition::AddToCompositeProfile(composite, std::move(chain), tolerance);
    }
    return composite;
}

} // namespace

vx2dPolyLine<double> PolygonizeProfile(const Contour& profile, double chordTolerance)
{
    return PolygonizeGeometry(profile, LimitChordTolerance(chordTolerance, profile.GetBoundingBox()));
}

std::size_t FindLeftmostStart(const Contour& profile, VerticalEnd end, double tolerance)
{
    const auto& elements = profile.GetElements();
    std::size_t best = 0;
    for (std::size_t index = 0; index < elements.size(); ++index)
    {
        // Compares with the best start so far. For the starts (0,5), (0,0) and (3,0), Bottom gives
        // index 1, as the second lies 5 lower at the same x; Top stays at index 0.
        const Point way = elements[index]->GetStartPoint() - elements[best]->GetStartPoint();
        const double wayToEnd = end == VerticalEnd::Bottom ? -way.y : way.y;
        if (way.x < -tolerance || (std::abs(way.x) <= tolerance && wayToEnd >= -tolerance))
            best = index;
    }
    return best;
}

void StartLeftmost(Contour& profile, VerticalEnd end, double tolerance)
{
    auto& elements = profile.GetElements();
    // Only a closed contour can be rotated without tearing it open.
    if (elements.empty() || !profile.IsClosed())
        return;
    const auto first = static_cast<std::ptrdiff_t>(FindLeftmostStart(profile, end, tolerance));
    std::ranges::rotate(elements, elements.begin() + first);
}

void RemoveFolds(Contour& profile, double tolerance, Shrinking shrinking)
{
    profile = vx2dContourUtils::FlattenContour(profile);
    // Stays bound to the profile's own list, so it shows the new elements after each assignment to
    // the profile below.
    auto& elements = profile.GetElements();
    const bool wasConnected = profile.IsValid(0);
    const double smallestSize = GetBoundingBoxDiagonal(profile.GetBoundingBox()) - 2 * ProfileGap;

    // Each pass either moves on or takes out at least one element, so the loop ends.
    for (std::size_t index = 0; index + 1 < elements.size();)
    {
        if (!IsFold(*elements[index], *elements[index + 1], tolerance, shrinking))
        {
            ++index;
            continue;
        }
        Contour unfolded(Unfold(elements, index, tolerance));
        const auto& left = unfolded.GetElements();
        // The fold stays if the bounding box's diagonal would fall more than twice ProfileGap
        // below its first value, so small losses can't add up over many folds. A profile that
        // vanishes altogether is let through.
        if (shrinking == Shrinking::Forbidden && !left.empty() &&
            GetBoundingBoxDiagonal(unfolded.GetBoundingBox()) < smallestSize)
        {
            ++index;
            continue;
        }
        // Both lines went without a replacement. After (0,0)-(0,10), a spur to (5,10) and back,
        // and (0,10)-(0,0), removing the spur makes the outer two neighbours, and they are a fold
        // in turn.
        if (left.size() + 2 == elements.size() && index > 0)
            --index; // the one before has got a new neighbour
        profile = std::move(unfolded);
    }

    // A pair that was dropped can leave its neighbours up to the tolerance apart. Gaps that were
    // there from the beginning are not mended here.
    if (wasConnected && !profile.IsValid(0))
        MakeContinuous(profile, ProfileGap, Scattered::Bridge);
}

void Simplify(Contour& profile, double tolerance, Shrinking shrinking)
{
    RemoveFolds(profile, tolerance, shrinking);
    // Lines on both sides of a removed fold can now become one: (0,0)-(5,0) and (5,0)-(9,0), once
    // parted by a spur, end as (0,0)-(9,0).
    profile = MergeSegments(profile, tolerance);
}

void MakeContinuous(Contour& profile, double tolerance, Scattered scattered)
{
    if (profile.GetElements().empty())
        return;
    if (profile.IsValid(0))
    {
        // Elements that join exactly can still end just short of the start. A wider opening is
        // left, so an open profile stays open.
        const Point gap = profile.GetStartPoint() - profile.GetEndPoint();
        if (gap != Point{} && GetSquaredLength(gap) <= tolerance * tolerance)
            profile = CloseGaps(profile, tolerance);
        return;
    }

    // Turning elements may be all that is needed: after (0,0)-(5,0), the line (5,5)-(5,0) is
    // reversed and fits, which spares the search for chains.
    if (!profile.IsValid(tolerance))
        profile = AlignSegments(profile, tolerance);
    profile = profile.IsValid(tolerance) ? CloseGaps(profile, tolerance) : Reassemble(profile, tolerance, scattered);
}

} // namespace cadcam::vxRevolvedProfileNormalization
