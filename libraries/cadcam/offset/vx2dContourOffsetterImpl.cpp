/*
 * Carries closed contours through the whole offset, from the checks to the finished loops.
 * OffsetClosedContours brings them into a working frame, derives the tolerances there and calls
 * Offset, which builds the graph, moves the edges, trims the pieces and joins them. If a loop
 * stays open, Offset runs a second time with wider tolerances, and only then is the result checked
 * and taken back out of the frame. Distance, input error and tolerances must all be in the units
 * of the frame while Offset runs.
 */
#include <cadcam/offset/vx2dContourOffsetterImpl.h>

#include <cadcam/contours/splitatextremumpoints.h>
#include <cadcam/curves/copygeometry.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/errors/raising.h>
#include <cadcam/offset/WorkingFrame.h>
#include <cadcam/offset/joinchains.h>
#include <cadcam/offset/moveboundary.h>
#include <cadcam/offset/polygonizebylength.h>
#include <cadcam/offset/repairloopjunctions.h>
#include <cadcam/offset/trimpieces.h>
#include <cadcam/values/tolerances.h>

#include <misc/core/vxRangeException.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>

namespace cadcam::vx2dContourOffsetterImpl
{
namespace
{

using Contour = vx2dContour<double>;
using Curves = std::vector<boost::shared_ptr<vx2dGeometry<double>>>;

constexpr double Epsilon = std::numeric_limits<double>::epsilon();

bool AreClosed(const std::vector<Contour>& contours)
{
    return std::ranges::all_of(contours,
                               [](const Contour& contour)
                               {
                                   const double length = contour.GetLength();
                                   // A length of 0 passes without a test for closure, since such a
                                   // contour is a single point. An infinite length or NaN fails.
                                   return length == 0 || (std::isfinite(length) && contour.IsClosed());
                               });
}

void ValidateInput(const std::vector<Contour>& contours)
{
    if (!AreClosed(contours))
        ThrowAt(u"cadcam::vx2dContourOffsetterImpl::ValidateInput", u"Doesn't support open contours.");
}

void ValidateOutput(const std::vector<Contour>& contours)
{
    if (!AreClosed(contours))
        ThrowAt(u"cadcam::vx2dContourOffsetterImpl::ValidateOutput", u"Produces open contour by unknown mistake.");
}

double GetScale(const std::vector<Contour>& contours)
{
    double scale = 0;
    for (const Contour& contour : contours)
        scale = std::max(scale, cadcam::GetScale(contour));
    return scale;
}

double GetLargestCoordinate(const std::vector<Contour>& contours)
{
    double largest = 0;
    // Boxes that are not initialized have no usable corners and are left out; without any box the
    // result is 0.
    for (const Contour& contour : contours)
        if (const auto box = contour.GetBoundingBox(); box.IsInitialized())
            largest =
                std::max({largest, std::abs(box.min.x), std::abs(box.min.y), std::abs(box.max.x), std::abs(box.max.y)});
    return largest;
}

std::vector<Contour> Convert(const std::vector<Contour>& contours, auto convert)
{
    std::vector<Contour> converted;
    converted.reserve(contours.size());
    std::ranges::transform(contours, std::back_inserter(converted), convert);
    return converted;
}

/// Two curves that touch at a small angle may be a rounding error apart over a length that is many times as large:
/// about the root of the error times their radius.
/// @param inputError how rough the coordinates were that the contours came in
OffsetTolerances GetTolerances(const std::vector<Contour>& contours, double distance, double inputError)
{
    constexpr double LargestRadius = 1000 * WorkingFrame::Size; // of an arc that doesn't count as a line

    const double rounding = (std::min(GetScale(contours), LargestRadius) + distance) * Epsilon;
    // The root makes this far larger than the rounding itself. A scale of 100 and a distance of 10
    // give a rounding of about 2.4e-14, but a vertex tolerance of about 2e-6 and a joint of about
    // 3e-5. Rough input takes over when 4 times its error is larger.
    const double vertex = std::max(4 * std::sqrt((distance + rounding) * rounding), 4 * inputError);
    return {.distance = 5.75 * rounding, .overlap = 80 * rounding, .vertex = vertex, .joint = 15 * vertex};
}

/// Whether a part as short as this belongs to the boundary is a matter of rounding. Only many of them in a row count.
Curves MergeShortCurves(const Curves& curves, double tolerance)
{
    Curves merged;
    Curves shortOnes;
    // The long curves pass unchanged. The order along the boundary is lost here, which is fine
    // because the caller chains the result anew.
    for (const auto& curve : curves)
        (IsZeroLength(*curve, tolerance) ? shortOnes : merged).push_back(curve);
    for (const Contour& chain : JoinChains(shortOnes, tolerance / 2))
    {
        const Contour lines = PolygonizeByLength(chain, 2 * tolerance);
        // With a tolerance of 0.01, a chain that comes out shorter than 0.02 is dropped. Offset
        // then joins the neighbours with the joint tolerance, 15 times as wide as this one.
        if (lines.GetLength() < 2 * tolerance - Rounding)
            continue;
        for (const auto& line : lines.GetElements())
            merged.push_back(CopyGeometry<boost::shared_ptr>(*line));
    }
    return merged;
}

std::vector<Contour> Offset(const std::vector<Contour>& contours, double distance, const OffsetTolerances& tolerances)
{
    const vx2dContourOffsetGraph graph(contours, tolerances.vertex);
    std::vector<OffsetPiece> pieces = GetOffsetEdges(graph, distance);
    std::ranges::move(GetOffsetJunctionArcs(graph, distance), std::back_inserter(pieces));
    // This has to come before the trimming: a stretch where two sides meet lies at the full
    // distance from both, so both copies could pass the test there.
    pieces = RemoveOverlaps(pieces, tolerances);
    // Moving needs the sign to choose the side, but closeness is measured without one.
    const Curves boundary = TrimPieces(pieces, graph, std::abs(distance), tolerances);

    std::vector<Contour> loops;
    for (const Contour& loop : JoinChains(MergeShortCurves(boundary, tolerances.vertex), tolerances.joint))
    {
        // Loops no larger than the joint tolerance are leftovers of the cutting, not boundaries.
        if (IsZeroLength(loop, tolerances.joint))
            continue;
        loops.push_back(SplitAtExtremumPoints(loop, tolerances.vertex));
        // The repair works in place and comes after the split, so it sees the neighbours that the
        // result will have.
        RepairLoopJunctions(loops.back(), tolerances.joint);
    }
    return loops;
}

} // namespace

std::vector<Contour> OffsetClosedContours(const std::vector<Contour>& contours, double distance)
{
    constexpr double Largest = std::numeric_limits<double>::max();

    ValidateInput(contours);
    if (!std::isfinite(distance))
        throw misc::vxRangeException<double>(-Largest, Largest, distance, 0);
    const double inputError = GetLargestCoordinate(contours) * Epsilon;
    // For coordinates around 1e6 the input error is about 2.2e-10, so distances up to about 3.6e-9
    // only copy the contours. For coordinates around 1, Rounding is the larger limit.
    if (std::abs(distance) <= std::max(Rounding, 16 * inputError) || contours.empty())
        return CopyContours(contours);

    const WorkingFrame frame(contours, std::abs(distance));
    const std::vector<Contour> entered =
        Convert(contours, [&](const Contour& contour) { return frame.Enter(contour); });
    // The sign survives the scaling, so a negative distance still shrinks the region.
    const double enteredDistance = frame.GetFactor() * distance;
    OffsetTolerances tolerances = GetTolerances(entered, std::abs(enteredDistance), frame.GetFactor() * inputError);
    std::vector<Contour> loops = Offset(entered, enteredDistance, tolerances);
    if (!AreClosed(loops)) // rounding has left a gap somewhere that isn't worth giving up for
    {
        // The second run starts again from the entered contours and discards the first loops. Only
        // the tolerances for joining ends are widened; those for distance and overlap stay, so the
        // choice of what is too close is as strict as before.
        tolerances.vertex *= 10;
        tolerances.joint *= 10;
        loops = Offset(entered, enteredDistance, tolerances);
    }
    // Checks the outcome of either run; no loops at all also pass, since nothing may be left of
    // the region.
    ValidateOutput(loops);
    loops = Convert(loops, [&](const Contour& loop) { return frame.Leave(loop); });
    // Loops without elements would look like single points to a caller that offsets the result
    // again.
    std::erase_if(loops, [](const Contour& loop) { return loop.GetElements().empty(); });
    return loops;
}

} // namespace cadcam::vx2dContourOffsetterImpl
