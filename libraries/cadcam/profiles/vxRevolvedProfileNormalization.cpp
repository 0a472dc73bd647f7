/*
 * Brings an outline into normed form in a fixed order: loose points go, gaps are closed, what lies
 * left of the axis is cut off, nested contours are flattened and the direction is set, before the
 * ends are dealt with. There the ways part: a closed outline gets a new start and loses its lines
 * on the axis, an open one is led to the axis or closed. The steps change the contour in place and
 * rely on those before them. Crossings don't stop the work; Normalize looks for them before and
 * after.
 */
#include <cadcam/profiles/vxRevolvedProfileNormalization.h>

#include <cadcam/contours/vx2dContourGapCloser.h>
#include <cadcam/contours/vx2dContourSplit.h>
#include <cadcam/curves/making/flattening.h>
#include <cadcam/curves/making/newends.h>
#include <cadcam/curves/vx2dPoint.h>
#include <cadcam/polygons/orienting.h>
#include <cadcam/profiles/profilesegments.h>
#include <cadcam/profiles/profilesteps.h>
#include <cadcam/profiles/vxRevolvedProfileValidation.h>
#include <cadcam/values/tolerances.h>

#include <misc/messages/debugwarning.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace cadcam::vxRevolvedProfileNormalization
{
namespace
{

using namespace vxRevolvedProfileValidation;

using Line = vx2dLine<double>;

/// Keeps what lies right of the axis.
void CutAtAxis(Contour& profile, Scattered scattered)
{
    const vx2dBoundingBox<double> box = profile.GetBoundingBox();
    // Reaches one unit beyond the profile at both ends, so it passes all of it and has a length
    // even when the profile is flat.
    const Line axis({0, box.min.y - 1}, {0, box.max.y + 1});
    // Only a profile that was whole before is joined again here, within ProfileGap. For others the
    // caller does it with its own tolerance.
    const bool wasConnected = profile.IsValid(0);
    profile = intersect::SplitByLine(profile, axis, intersect::ImpossibleSplitOption::ToSecond).second;
    if (wasConnected && !profile.IsValid(0))
        MakeContinuous(profile, ProfileGap, scattered);
}

/// For a profile that the axis closes.
bool RunsClockwise(const Contour& profile)
{
    vx2dPolyLine<double> polyLine = PolygonizeProfile(profile);
    if (polyLine.GetPoints().size() < 3)
        return false;
    // The closing line runs along the axis, as both ends lie there. From (0, 0) over (5, 0) and
    // (5, 10) to (0, 10) the signed area is 50; the way back gives -50 and is clockwise.
    polyLine.Close();
    return GetSignedArea(polyLine) < 0;
}

// With both ends on the axis the area tells the direction. An open profile that ends elsewhere is
// turned only if it is connected and descends. Otherwise it stays until CompleteOpenProfile has
// led it to the axis and asks again.
void FixOrientation(Contour& profile)
{
    if (profile.IsClosed())
        return Orient(profile, false);

    const bool isOnAxis =
        std::abs(profile.GetStartPoint().x) <= Rounding && std::abs(profile.GetEndPoint().x) <= Rounding;
    if (isOnAxis ? RunsClockwise(profile) : profile.IsValid(0) && IsDescending(profile))
        profile.Reverse();
}

/// Fills a bore that is too narrow to matter.
void SnapNearAxisColumn(Contour& profile, double tolerance)
{
    // StartLeftmost must have run, so that the start tells the radius of the bore.
    const double column = profile.GetStartPoint().x;
    if (!(column > 0 && column < 0.1))
        return;
    // With a column at 0.05 and a tolerance of 0.01, (0.055, 3) becomes (0, 3), while (0.07, 3)
    // stays. Elements that share a corner move it alike and so still join.
    const auto snap = [&](const Point& point)
    { return std::abs(point.x - column) <= tolerance ? Point{0, point.y} : point; };
    for (Contour::Element& element : profile.GetElements())
    {
        const Point start = element->GetStartPoint();
        const Point end = element->GetEndPoint();
        if (snap(start) != start || snap(end) != end)
            element = ReconstructGeometry(*element, snap(start), snap(end));
    }
}

/// Moves ends that lie beside the axis onto it, and those beside height 0 to that height.
void SnapEndsToAxes(Contour& profile, double tolerance)
{
    const auto snap = [&](const Point& point)
    { return Point{std::abs(point.x) <= tolerance ? 0 : point.x, std::abs(point.y) <= tolerance ? 0 : point.y}; };
    const Point start = profile.GetStartPoint();
    const Point end = profile.GetEndPoint();
    if (snap(start) == start && snap(end) == end)
        return;

    auto& elements = profile.GetElements();
    // The new ends come in as points, and CloseGaps then joins them to the old ends.
    elements.insert(elements.begin(), misc::MakeAutoPointer<vx2dPoint<double>>(snap(start)));
    profile.PushBack(vx2dPoint<double>(snap(end)));
    profile = vx2dContourGapCloser::CloseGaps(profile, tolerance, true);
}

/// Takes the lines on the axis away from a closed profile that begins at its leftmost place: those who revolve it don't
/// need them.
void OpenAtAxis(Contour& profile, double tolerance)
{
    // The last condition spares a profile that lies wholly on the axis, of which nothing would
    // remain.
    if (!HasAxisSegment(profile, tolerance) || !profile.IsClosed() ||
        std::abs(profile.GetBoundingBox().max.x) <= Rounding)
        return;

    auto& elements = profile.GetElements();
    const auto isOffAxis = [&](const Contour::Element& element) { return !IsAxisLine(*element, tolerance); };
    // The start at the leftmost place puts the lines on the axis at the front or the back. In (0,
    // 0), (5, 0), (5, 10), (0, 10) and back, the last line goes, and the rest leads from the axis
    // up to the axis.
    elements.erase(elements.begin(), std::ranges::find_if(elements, isOffAxis));
    while (!elements.empty() && !isOffAxis(elements.back()))
        elements.pop_back();
    if (elements.empty())
        return;

    // The lines taken away lay on the axis only within the tolerance, so the new ends may still be
    // beside it.
    SnapEndsToAxes(profile, tolerance);
    RemoveFolds(profile, tolerance, Shrinking::Forbidden);
}

/// Leads the ends to the axis, or to each other when they are at the same height.
void CompleteOpenProfile(Contour& profile, double tolerance)
{
    const Point start = profile.GetStartPoint();
    const Point end = profile.GetEndPoint();
    if (GetSquaredLength(end - start) <= tolerance * tolerance)
        return;

    // At the same height, two lines to the axis would run over each other, so a single line joins
    // the ends instead.
    if (std::abs(start.y - end.y) <= tolerance)
    {
        profile.PushBack(Line(end, start));
        if (profile.IsClosed())
            Orient(profile, false);
        StartLeftmost(profile, VerticalEnd::Bottom, tolerance);
        return OpenAtAxis(profile, tolerance);
    }

    auto& elements = profile.GetElements();
    // A profile from (3, 0) to (2, 8) gets (0, 0) to (3, 0) in front and (2, 8) to (0, 8) at the
    // back. An end within the tolerance gets no line; SnapEndsToAxes moves it.
    if (std::abs(start.x) > tolerance)
        elements.insert(elements.begin(), misc::MakeAutoPointer<Line>(Point{0, start.y}, start));
    if (std::abs(end.x) > tolerance)
        profile.PushBack(Line(end, {0, end.y}));
    SnapEndsToAxes(profile, tolerance);
    if (NeedsReversal(profile)) // which only shows now that it reaches the axis
        FixOrientation(profile);
    Simplify(profile, tolerance, Shrinking::Forbidden);
}

void WarnAboutSize(const Contour& profile, double tolerance)
{
    const vx2dBoundingBox<double> box = profile.GetBoundingBox();
    if (tolerance >= box.GetSizeY() || box.max.x <= tolerance)
        misc::WriteDebugWarning(u"cadcam::vxRevolvedProfileNormalization::NormalizeProfile",
                                u"degenerated input profile with size below tolerance");
}

/// Crossings aside.
bool NormalizeProfile(Contour& profile, double tolerance, Scattered scattered)
{
    if (profile.GetElements().empty())
        return true;
    WarnAboutSize(profile, tolerance);

    if (ContainsPoints(profile))
        profile = RemovePoints(profile);
    if (!IsWellConnected(profile, tolerance))
        MakeContinuous(profile, tolerance, scattered);
    if (ExtendsLeftOfAxis(profile, tolerance))
    {
        CutAtAxis(profile, scattered);
        // The cut can leave pieces apart where the profile crossed the axis.
        if (!IsWellConnected(profile, tolerance))
            MakeContinuous(profile, tolerance, scattered);
    }
    if (ContainsContainers(profile))
        profile = vx2dContourUtils::FlattenContour(profile);
    if (NeedsReversal(profile))
        FixOrientation(profile);
    Simplify(profile, tolerance, Shrinking::Forbidden);
    // What follows needs a start point.
    if (profile.GetElements().empty())
        return true;

    if (profile.GetStartPoint() == profile.GetEndPoint())
    {
        // The order matters: the snap reads the column from the new start, and turns a narrow bore
        // into a line on the axis that OpenAtAxis then takes away.
        StartLeftmost(profile, VerticalEnd::Bottom, tolerance);
        SnapNearAxisColumn(profile, tolerance);
        OpenAtAxis(profile, tolerance);
    }
    else
        CompleteOpenProfile(profile, tolerance);
    return IsWellConnected(profile, tolerance);
}

} // namespace

bool Normalize(Contour& profile, double tolerance)
{
    return Normalize(profile, tolerance, Scattered::Compose);
}

// A crossing on the way in only gives a warning, as it may lie in a part that is cut off. One that
// is left at the end gives false, even when all is connected.
bool Normalize(Contour& profile, double tolerance, Scattered scattered)
{
    if (IsSelfIntersecting(profile))
        misc::WriteDebugWarning(u"cadcam::vxRevolvedProfileNormalization::Normalize",
                                u"input profile is self intersecting");
    const bool isConnected = NormalizeProfile(profile, tolerance, scattered);
    if (!IsSelfIntersecting(profile))
        return isConnected;
    misc::WriteDebugWarning(u"cadcam::vxRevolvedProfileNormalization::Normalize",
                            u"returning self intersecting profile");
    return false;
}

Contour ToNormedProfile(const Contour& profile, double tolerance)
{
    Contour normed = profile;
    if (!Normalize(normed, tolerance))
        misc::WriteDebugWarning(u"cadcam::vxRevolvedProfileNormalization::ToNormedProfile",
                                u"the profile could not be normalized");
    return normed;
}

} // namespace cadcam::vxRevolvedProfileNormalization
