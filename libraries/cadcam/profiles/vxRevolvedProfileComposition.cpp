#include <cadcam/profiles/vxRevolvedProfileComposition.h>

#include <cadcam/contours/vx2dContourGapCloser.h>
#include <cadcam/contours/vxPolyLineArcFitter.h>
#include <cadcam/curves/meeting/pointlocation.h>
#include <cadcam/polygons/chordtolerance.h>
#include <cadcam/polygons/orienting.h>
#include <cadcam/polygons/vx2dPolygonBooleanOperations.h>
#include <cadcam/profiles/connectpieces.h>
#include <cadcam/profiles/profilesegments.h>
#include <cadcam/profiles/profilesteps.h>
#include <cadcam/profiles/vxRevolvedProfileNormalization.h>
#include <cadcam/profiles/vxRevolvedProfileValidation.h>
#include <cadcam/values/tolerances.h>

#include <misc/core/numbertext.h>
#include <misc/messages/debugwarning.h>

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace cadcam::vxRevolvedProfileComposition
{
namespace
{

using namespace vxRevolvedProfileNormalization;
using namespace vxRevolvedProfileValidation;

using Line = vx2dLine<double>;
using PolyLine = vx2dPolyLine<double>;

/// Where a piece comes from.
enum class Source
{
    Caller,
    Union ///< its neighbours are known to lie beside it
};

/// Two pieces in one contour.
struct Combination
{
    Contour contour;
    misc::vxstring fault; ///< empty when the pieces have become one
};

bool AddPiece(Contour& composite, Contour piece, double tolerance, Source source);

void EnsureNormed(Contour& profile, double tolerance, Scattered scattered)
{
    if (!IsNormedProfile(profile, tolerance))
        Normalize(profile, tolerance, scattered);
}

/// For normed profiles: whether one begins on the axis where the other ends, and neither reaches into the other's
/// height. Then they fit without a closer look, as the parts of most tools do.
bool IsStacked(const Contour& lower, const Contour& upper)
{
    return !lower.GetElements().empty() && !upper.GetElements().empty() &&
           lower.GetEndPoint() == upper.GetStartPoint() && IsAscending(lower) && IsAscending(upper);
}

/// Makes a normed profile a closed region that reaches a little across the axis, so that regions of solid bodies
/// overlap or touch there.
void CloseForComposition(Contour& profile)
{
    if (profile.GetElements().empty())
        return;
    const Point start = profile.GetStartPoint();
    const Point end = profile.GetEndPoint();
    if (start == end)
        return;
    const Point top{end.x - 1, end.y};
    const Point bottom{start.x - 1, start.y};
    profile.PushBack(Line(end, top));
    profile.PushBack(Line(top, bottom));
    profile.PushBack(Line(bottom, start));
}

PolyLine ToClosedPolyLine(const Contour& contour, double chordTolerance = ChordTolerance)
{
    PolyLine polyLine = PolygonizeProfile(contour, chordTolerance);
    if (!polyLine.GetPoints().empty() && !polyLine.IsClosed())
        polyLine.Close();
    return polyLine;
}

/// Puts arcs in the place of many short lines.
Contour RefitArcs(const Contour& contour, double tolerance)
{
    const vxPolyLineArcFitter fitter{.maxRadius = GetBoundingBoxDiagonal(contour.GetBoundingBox()) / 2,
                                     .mergeLines = true};
    return vx2dContourGapCloser::CloseGaps(fitter.Fit2dPolyline(contour, tolerance), tolerance, true);
}

misc::vxstring CountParts(const std::vector<Contour>& parts)
{
    return misc::ToString(parts.size()) + u" disjoint parts";
}

/// What a union drops would be missing from every later collision check.
bool IsSmaller(const std::vector<Contour>& pieces, const Contour& a, const Contour& b, double tolerance)
{
    vx2dBoundingBox<double> box = a.GetBoundingBox();
    box.Extend(b.GetBoundingBox());
    vx2dBoundingBox<double> boxOfPieces;
    for (const Contour& piece : pieces)
        boxOfPieces.Extend(piece.GetBoundingBox());
    return GetBoundingBoxDiagonal(boxOfPieces) < GetBoundingBoxDiagonal(box) - 10 * tolerance;
}

/// What is left between faces that nearly meet: it isn't wider than the tolerance.
bool IsSliver(const Contour& piece, double tolerance)
{
    const PolyLine outline = ToClosedPolyLine(piece, tolerance);
    return outline.GetPoints().empty() || std::abs(GetSignedArea(outline)) <= tolerance * outline.GetLength() / 2;
}

/// Puts the pieces of a union together.
Combination Assemble(std::vector<Contour> pieces, bool hadArcs, double tolerance)
{
    Combination united;
    for (Contour& piece : pieces)
    {
        if (hadArcs && !ContainsArcs(piece))
            piece = RefitArcs(piece, tolerance);
        Normalize(piece, tolerance, Scattered::Bridge);
        if (!AddPiece(united.contour, std::move(piece), tolerance, Source::Union))
            united.fault = CountParts(pieces);
    }
    return united;
}

/// Runs clockwise, as unions do: only then do they get back the whole of an arc.
Contour ToRegion(const Contour& piece, double tolerance)
{
    Contour region = piece;
    EnsureNormed(region, tolerance, Scattered::Bridge);
    CloseForComposition(region);
    RemoveFolds(region, tolerance, Shrinking::Allowed); // no region has lines without an area
    if (!region.GetElements().empty() && region.IsClosed())
        Orient(region, true);
    return region;
}

/// For two pieces that may overlap.
Combination Combine(const Contour& a, const Contour& b, double tolerance, Source source)
{
    const Contour closedA = ToRegion(a, tolerance);
    const Contour closedB = ToRegion(b, tolerance);
    const PolyLine outlineA = ToClosedPolyLine(closedA);
    const PolyLine outlineB = ToClosedPolyLine(closedB);
    // A piece hardly larger than the tolerance may not become a region.
    if (!AreClosedPolylinesOverlapping(outlineA, outlineB) || !closedA.IsClosed() || !closedB.IsClosed())
        return {Concatenate(a, b), u"disjoint parts"};

    const auto hasArea = [](const PolyLine& outline) { return std::abs(GetSignedArea(outline)) > Rounding; };
    if (!hasArea(outlineA))
        return vxIsIntersect::IsSomePartInside(outlineA, outlineB)
                   ? Combination{b, {}}
                   : Combination{Concatenate(b, a), u"degenerated part"};
    if (!hasArea(outlineB))
        return vxIsIntersect::IsSomePartInside(outlineB, outlineA)
                   ? Combination{a, {}}
                   : Combination{Concatenate(a, b), u"degenerated part"};

    std::vector<Contour> pieces =
        vx2dPolygonBooleanOperations::Apply({closedA}, {closedB}, vx2dBooleanOperation::Union, tolerance);
    if (pieces.size() > 1)
        std::erase_if(pieces, [&](const Contour& piece) { return IsSliver(piece, tolerance); });
    // Pieces of a union that come apart again only touch, and would do so for ever.
    if (IsSmaller(pieces, closedA, closedB, tolerance) || (source == Source::Union && pieces.size() > 1))
        return {Concatenate(a, b), CountParts(pieces)};
    return Assemble(std::move(pieces), ContainsArcs(a) || ContainsArcs(b), tolerance);
}

/// The chains that a composite consists of when not all of its pieces could be joined.
std::vector<Contour> SplitAtGaps(const Contour& composite, double tolerance)
{
    const auto isApart = [&](const Point& end, const Point& start)
    { return GetSquaredLength(start - end) > tolerance * tolerance; };
    std::vector<Contour> parts;
    for (const Contour::Element& element : composite.GetElements())
    {
        if (parts.empty() || isApart(parts.back().GetEndPoint(), element->GetStartPoint()))
            parts.emplace_back();
        parts.back().PushBack(element);
    }
    return parts;
}

/// Looks at each part of the composite by itself. To normalize them together would put them together piece by piece
/// again, and do so once more for each of these pieces.
Combination CombineWithParts(const Contour& composite, Contour piece, double tolerance, Source source)
{
    const std::vector<Contour> parts = SplitAtGaps(composite, tolerance);
    if (parts.size() == 1)
        return Combine(composite, piece, tolerance, source);

    Contour apart;
    for (const Contour& part : parts)
    {
        Combination combination = Combine(part, piece, tolerance, source);
        if (combination.fault.empty())
            piece = std::move(combination.contour);
        else
            apart = Concatenate(std::move(apart), part);
    }
    const bool isJoined = apart.GetElements().empty();
    return {Concatenate(std::move(apart), std::move(piece)), isJoined ? u"" : u"disjoint parts"};
}

/// For pieces at the same height.
bool AddBeside(Contour& composite, Contour piece, double tolerance, Source source)
{
    const vx2dBoundingBox<double> box = composite.GetBoundingBox();
    const vx2dBoundingBox<double> pieceBox = piece.GetBoundingBox();
    const bool isOutside = IsClosedWithinTolerance(composite, tolerance) && box.min.x >= pieceBox.max.x - Rounding;
    const bool isInside = IsClosedWithinTolerance(piece, tolerance) && pieceBox.min.x >= box.max.x - Rounding;
    if (isOutside || isInside)
    {
        misc::WriteDebugWarning(u"cadcam::vxRevolvedProfileComposition::AddToCompositeProfile",
                                u"horizontal non-overlapping profiles could not be connected");
        composite = isOutside ? Concatenate(std::move(piece), std::move(composite))
                              : Concatenate(std::move(composite), std::move(piece));
        return false;
    }

    Combination combination = CombineWithParts(composite, std::move(piece), tolerance, source);
    composite = std::move(combination.contour);
    if (combination.fault.empty())
        return true;
    misc::WriteDebugWarning(u"cadcam::vxRevolvedProfileComposition::CombineOverlappingProfiles",
                            u"unconnected profile with " + combination.fault);
    return false;
}

bool AddPiece(Contour& composite, Contour piece, double tolerance, Source source)
{
    if (piece.GetElements().empty())
        return true;
    if (composite.GetElements().empty())
    {
        composite = std::move(piece);
        return true;
    }
    if (ConnectSharedEnds(composite, piece))
        return true;

    const vx2dBoundingBox<double> box = composite.GetBoundingBox();
    const vx2dBoundingBox<double> pieceBox = piece.GetBoundingBox();
    const double gapAbove = pieceBox.min.y - box.max.y;
    const double gapBelow = box.min.y - pieceBox.max.y;
    if (gapAbove > tolerance)
        composite = Stack(std::move(composite), std::move(piece), tolerance);
    else if (gapBelow > tolerance)
        composite = Stack(std::move(piece), std::move(composite), tolerance);
    else if (std::abs(gapAbove) <= tolerance)
        composite = Join(std::move(composite), std::move(piece), tolerance);
    else if (std::abs(gapBelow) <= tolerance)
        composite = Join(std::move(piece), std::move(composite), tolerance);
    else
        return AddBeside(composite, std::move(piece), tolerance, source);
    return true;
}

/// Whether the whole has less area than its pieces, closed along the axis. What is lost would be missing from every
/// later collision check.
bool IsSomethingLost(const Contour& whole, const Contour& a, const Contour& b, double tolerance)
{
    const PolyLine outlines[] = {
        ToClosedPolyLine(whole, tolerance), ToClosedPolyLine(a, tolerance), ToClosedPolyLine(b, tolerance)};
    const auto getArea = [](const PolyLine& outline) { return std::abs(GetSignedArea(outline)); };
    const vx2dBoundingBox<double> box = a.GetBoundingBox();
    const vx2dBoundingBox<double> otherBox = b.GetBoundingBox();
    const bool areApart = box.min.y >= otherBox.max.y - tolerance || otherBox.min.y >= box.max.y - tolerance;
    const double area = getArea(outlines[1]);
    const double otherArea = getArea(outlines[2]);
    const double chordTolerance = LimitChordTolerance(tolerance, whole.GetBoundingBox());
    const double slack = 10 * chordTolerance * (outlines[1].GetLength() + outlines[2].GetLength());
    return getArea(outlines[0]) < (areApart ? area + otherArea : std::max(area, otherArea)) - slack;
}

/// For normed pieces that may lie in any way to each other.
bool AddAnyhow(Contour& composite, const Contour& piece, double tolerance)
{
    const Contour before = composite;
    Contour closed = piece;
    CloseForComposition(composite);
    CloseForComposition(closed);
    if (!AddPiece(composite, std::move(closed), tolerance, Source::Caller) || !Normalize(composite, tolerance))
        return false;
    if (!IsSomethingLost(composite, before, piece, tolerance))
        return true;
    composite = Concatenate(before, piece);
    return false;
}

} // namespace

bool AddProfile(Contour& composite, const Contour& piece, double tolerance)
{
    const bool isFirst = composite.GetElements().empty();
    if (isFirst)
        composite = Contour(piece);
    if (isFirst || piece.GetElements().empty())
        return Normalize(composite, tolerance);

    Contour added = piece;
    EnsureNormed(composite, tolerance, Scattered::Compose);
    EnsureNormed(added, tolerance, Scattered::Compose);
    if (IsStacked(composite, added))
        composite = Concatenate(std::move(composite), std::move(added));
    else if (!AddAnyhow(composite, added, tolerance))
        return false;
    Simplify(composite, tolerance, Shrinking::Allowed); // faces between pieces that stand on each other
    return true;
}

bool AddToCompositeProfile(Contour& composite, Contour piece, double tolerance)
{
    return AddPiece(composite, std::move(piece), tolerance, Source::Caller);
}

} // namespace cadcam::vxRevolvedProfileComposition
