/*
 * Goes once round a closed loop and reshapes neighbouring curves that meet elsewhere than at their
 * common end. For a faulty junction, RepairBeside works on copies of three successive curves and
 * cuts off more with each step, until both junctions are sound and no curve has changed its length
 * too much. Only then do the copies replace the curves in the loop. If no step succeeds, the three
 * curves stay as they were.
 */
#include <cadcam/offset/repairloopjunctions.h>

#include <cadcam/curves/copygeometry.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/making/arcs.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/meeting/vxIsIntersect.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>

namespace cadcam::vx2dContourOffsetterImpl
{
namespace
{

using Arc = vx2dArc<double>;
using Curve = vx2dGeometry<double>;
using CurvePointer = vx2dContour<double>::Element;
using Line = vx2dLine<double>;
using vxGeometryEvaluator::GetPointFromParameter;

/// Whether the curves meet anywhere but at the ends of both.
bool HaveInteriorIntersection(const Curve& a, const Curve& b)
{
    const double lengthOfA = a.GetLength();
    const double lengthOfB = b.GetLength();
    // The tolerance is divided by these lengths below.
    if (lengthOfA == 0 || lengthOfB == 0)
        return false;
    const double rounding = RelativeRounding * std::max(GetScale(a), GetScale(b));
    const auto isInside = [rounding](double parameter, double length)
    { return parameter > rounding / length && parameter < 1 - rounding / length; };
    // Being inside one of the two is enough, so the end of one curve that touches the middle of
    // the other counts too.
    return std::ranges::any_of(vxIsIntersect::GetIntersections(a, b),
                               [&](const vxIsIntersect::IntersectionPoint& found)
                               { return isInside(found.param1, lengthOfA) || isInside(found.param2, lengthOfB); });
}

/// Where to cut off a piece of this length, as a part of the arc.
double GetPart(const Arc& arc, double length)
{
    // An arc shorter than the length is cut at its middle instead. A length of 0.01 gives 0.1 for
    // an arc of 0.1, but 0.5 for one of 0.008.
    return length <= arc.GetLength() ? length / arc.GetLength() : 0.5;
}

void ShiftArcCentre(Arc& arc, double distance)
{
    // The centre moves along the bisector of the chord and so stays equally far from both ends.
    // For an arc of less than half a turn, a positive distance makes it bulge more and a negative
    // one flattens it.
    const auto outwards = GetNormalized(GetPointFromParameter(arc, 0.5) - arc.GetCenter());
    arc = Arc(arc.GetCenter() + distance * outwards, arc.GetStartPoint(), arc.GetEndPoint(), arc.IsClockwise());
}

void SeparateArcs(Arc& a, Arc& b, double length)
{
    const double larger = std::max(a.GetRadius(), b.GetRadius());
    // Arcs beside each other are both flattened. Otherwise the larger one gets the positive shift
    // and only the other is flattened. With radii 5 and 3, centres 6 apart are beside each other,
    // as 36 > 25, and centres 4 apart are not.
    const bool areBesideEachOther = GetSquaredLength(a.GetCenter() - b.GetCenter()) > larger * larger;
    const bool isALarger = a.GetRadius() > b.GetRadius();
    ShiftArcCentre(a, !areBesideEachOther && isALarger ? length : -length);
    ShiftArcCentre(b, !areBesideEachOther && !isALarger ? length : -length);
}

void ReshapeArcPair(Arc& a, Arc& b, double length)
{
    const double cutOfA = 1 - GetPart(a, length);
    const double cutOfB = GetPart(b, length);
    // The joint lies halfway between the two cut points, so it may be on neither arc. Each arc is
    // therefore laid anew through its outer end, the middle of what remains of it, and the joint.
    // It has to be found before a is overwritten.
    const auto joint = 0.5 * (GetPointFromParameter(a, cutOfA) + GetPointFromParameter(b, cutOfB));
    a = CreateArcThroughThreePoints(a.GetStartPoint(), GetPointFromParameter(a, cutOfA / 2), joint);
    b = CreateArcThroughThreePoints(joint, GetPointFromParameter(b, cutOfB + (1 - cutOfB) / 2), b.GetEndPoint());
    if (HaveInteriorIntersection(a, b))
        SeparateArcs(a, b, length);
}

/// Changes the end of the first and the start of the second curve, if they need it.
bool ShortenAtJunction(Curve& a, Curve& b, double length)
{
    if (!HaveInteriorIntersection(a, b))
        return false;
    return VisitPair(
        a,
        b,
        [](Line&, Line&) { return false; },
        [&](Arc& arc, Line& line)
        {
            // The arc stays on its circle and only gets shorter, while the line swings to the new
            // joint about its far end.
            const auto joint = GetPointFromParameter(arc, 1 - GetPart(arc, length));
            arc = Arc(arc.GetCenter(), arc.GetStartPoint(), joint, arc.IsClockwise());
            line.SetPoints(joint, line.GetEndPoint());
            return true;
        },
        [&](Line& line, Arc& arc)
        {
            const auto joint = GetPointFromParameter(arc, GetPart(arc, length));
            arc = Arc(arc.GetCenter(), joint, arc.GetEndPoint(), arc.IsClockwise());
            line.SetPoints(line.GetStartPoint(), joint);
            return true;
        },
        [&](Arc& first, Arc& second)
        {
            ReshapeArcPair(first, second, length);
            return true;
        });
}

/// An arc hardly longer than what was cut off may have turned into nearly a full circle.
bool HasKeptItsShape(const Curve& before, const Curve& after, double cutLength)
{
    constexpr double LargestChange = 10; // times what was cut off
    // With 0.02 cut off, a length may change by up to 0.2.
    return std::abs(after.GetLength() - before.GetLength()) <= LargestChange * cutLength;
}

/// Whether there is something to shorten.
bool IsFaulty(const Curve& a, const Curve& b)
{
    const bool areLines = vxGeometryUtils::IsLine(a) && vxGeometryUtils::IsLine(b);
    return !areLines && HaveInteriorIntersection(a, b);
}

void RepairBeside(CurvePointer& previous, CurvePointer& current, CurvePointer& next, double tolerance)
{
    constexpr int MostSteps = 49;

    for (int step = 1; step <= MostSteps; ++step)
    {
        // Each step starts from the unchanged curves, so cuts don't add up: with a tolerance of
        // 0.01, step 3 cuts 0.03 off the originals.
        const CurvePointer a = CopyGeometry(*previous);
        const CurvePointer b = CopyGeometry(*current);
        const CurvePointer c = CopyGeometry(*next);
        const double length = step * tolerance;
        // One step shortens at one junction only, and at the second just when nothing was changed
        // at the first.
        if (!ShortenAtJunction(*a, *b, length))
            ShortenAtJunction(*b, *c, length);
        const bool areSound = HasKeptItsShape(*previous, *a, length) && HasKeptItsShape(*current, *b, length) &&
                              HasKeptItsShape(*next, *c, length);
        // The middle curve belongs to both junctions, so a change at one can spoil the other.
        if (!areSound || HaveInteriorIntersection(*a, *b) || HaveInteriorIntersection(*b, *c))
            continue;
        previous = a;
        current = b;
        next = c;
        return;
    }
}

} // namespace

void RepairLoopJunctions(vx2dContour<double>& loop, double tolerance)
{
    auto& elements = loop.GetElements();
    const std::size_t count = elements.size();
    // With two curves, the previous and the next would be the same one, and its two copies would
    // overwrite each other.
    if (count <= 2)
        return;
    bool isFaultyBefore = IsFaulty(*elements.back(), *elements.front());
    for (std::size_t i = 0; i < count; ++i)
    {
        CurvePointer& current = elements[i];
        CurvePointer& next = elements[(i + 1) % count];
        bool isFaultyBehind = IsFaulty(*current, *next);
        if (isFaultyBefore || isFaultyBehind)
        {
            RepairBeside(elements[(i + count - 1) % count], current, next, tolerance);
            // The repair may have replaced both curves. The references see the new ones, and the
            // next round needs the result for its own junction before.
            isFaultyBehind = IsFaulty(*current, *next);
        }
        isFaultyBefore = isFaultyBehind;
    }
}

} // namespace cadcam::vx2dContourOffsetterImpl
