/*
 * Keeps a profile together with what is derived from it: a polyline, the largest radius and the
 * lowest height. A contour, a list of points and a diameter with a length all end in SetProfile,
 * which normalizes the profile and hands it to KeepProfile. Scaling goes straight to KeepProfile
 * with the stored profile. Only KeepProfile assigns these four members, so they stay in step and
 * the getters can return them as they are.
 */
#include <cadcam/solids/vxRevolvedSolidDefinition.h>
#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/making/flattening.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/making/transforming.h>
#include <cadcam/polygons/chordtolerance.h>
#include <cadcam/profiles/vxRevolvedProfileNormalization.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

namespace
{

constexpr double ChordTolerance = 0.01F;

vx2dContour<double> MakeProfile(std::span<const vxTPoint2d<double>> points)
{
    std::vector<vxTPoint2d<double>> distinct;
    for (const vxTPoint2d<double>& point : points)
        AppendDistinct(distinct, point);
    return ToContour(vx2dPolyLine<double>(std::move(distinct)));
}

vx2dContour<double> MakeCylinderProfile(double diameter, double length)
{
    constexpr double SmallestSize = 1e-6;
    if (std::abs(diameter) <= SmallestSize || std::abs(length) <= SmallestSize)
        return {};
    // A diameter of 10 and a length of 50 give one line from (5, 0) to (5, 50). It goes through
    // the same normalization as other profiles.
    const vxTPoint2d<double> wall[] = {{diameter / 2, 0}, {diameter / 2, length}};
    return MakeProfile(wall);
}

} // namespace

vxRevolvedSolidDefinition::vxRevolvedSolidDefinition(Units units) : vxSolidDefinition(units) {}

vxRevolvedSolidDefinition::vxRevolvedSolidDefinition(const vx2dContour<double>& profile, Units units)
    : vxSolidDefinition(units)
{
    SetProfile(profile);
}

vxRevolvedSolidDefinition::vxRevolvedSolidDefinition(std::span<const vxTPoint2d<double>> profile, Units units)
    : vxRevolvedSolidDefinition(MakeProfile(profile), units)
{
}

vxRevolvedSolidDefinition::vxRevolvedSolidDefinition(double diameter, double length, Units units)
    : vxRevolvedSolidDefinition(MakeCylinderProfile(diameter, length), units)
{
}

bool vxRevolvedSolidDefinition::operator==(const vxRevolvedSolidDefinition& other) const
{
    if (this == &other)
        return true;
    if (GetUnits() != other.GetUnits() || m_profile.GetElements().size() != other.m_profile.GetElements().size())
        return false;

    // Arcs that differ by less than the tolerance may be drawn with one point more or less.
    const auto& points = m_polyLine.GetPoints();
    const auto& otherPoints = other.m_polyLine.GetPoints();
    // With 12 and 13 points the thirteenth is not compared, and std::equal never reads past the
    // shorter list. Because of the tolerance, equality isn't transitive: a may equal b and b equal
    // c while a and c differ.
    const std::size_t common = std::min(points.size(), otherPoints.size());
    return std::equal(points.begin(),
                      points.begin() + static_cast<std::ptrdiff_t>(common),
                      otherPoints.begin(),
                      [](const auto& a, const auto& b) { return GetLength(a - b) <= 1e-6; });
}

void vxRevolvedSolidDefinition::SetProfile(const vx2dContour<double>& profile)
{
    KeepProfile(vxRevolvedProfileNormalization::ToNormedProfile(profile, ProfileGap));
}

vx2dPolyLine<double> vxRevolvedSolidDefinition::GetPolyline(double chordTolerance) const
{
    return PolygonizeGeometry(m_profile, chordTolerance);
}

vx3dBoundingBox<double> vxRevolvedSolidDefinition::GetBoundingBox() const
{
    const vx2dBoundingBox<double> box = m_profile.GetBoundingBox();
    if (!box.IsInitialized())
        return {};
    // A radius of 5, a lowest height of 2 and a profile 30 high give the box from (-5, -5, 2) to
    // (5, 5, 32).
    return GetSegmentBoundingBox<vxTPoint3d<double>>({-m_maxRadius, -m_maxRadius, m_minHeight},
                                                     {m_maxRadius, m_maxRadius, m_minHeight + box.GetSizeY()});
}

void vxRevolvedSolidDefinition::Scale(Units /*newUnits*/, const double& factor)
{
    // The polyline is drawn afresh rather than scaled, because the chord tolerance is a length in
    // the solid's units: scaling the points by 25.4 would scale their distance from the arcs as
    // well.
    KeepProfile(ScaleContour(m_profile, factor));
}

void vxRevolvedSolidDefinition::KeepProfile(vx2dContour<double> profile)
{
    // Drawing the profile comes before the first assignment to a member, so an exception here
    // leaves the solid as it was. It also has to come before the profile is moved from.
    vx2dPolyLine<double> polyLine =
        PolygonizeGeometry(profile, LimitChordTolerance(ChordTolerance, profile.GetBoundingBox()));
    const vx2dBoundingBox<double> box = polyLine.GetBoundingBox();
    // A profile that lies wholly at negative x gets the radius 0, not a negative one.
    m_maxRadius = box.IsInitialized() ? std::max(0.0, box.max.x) : 0;
    m_minHeight = box.IsInitialized() ? box.min.y : 0;
    m_profile = std::move(profile);
    m_polyLine = std::move(polyLine);
}

} // namespace cadcam
