/*
 * Keeps the outlines of an extruded solid together with polygons made from them. Both are set in
 * SetProfile, which the constructor and Scale go through, so that the polygons follow the
 * outlines. The bounding box is worked out from the outlines themselves, then turned from the
 * plane of the profile into the directions of the tool.
 */
#include <cadcam/solids/vxExtrudedSolidDefinition.h>
#include <cadcam/curves/isequal.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/making/transforming.h>
#include <cadcam/errors/vxcadcamException.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

namespace
{

std::vector<vx2dPolyLine<double>> MakePolygons(const std::vector<vx2dContour<double>>& outlines)
{
    constexpr std::size_t TrianglePoints = 4; // the first one comes again at the end
    std::vector<vx2dPolyLine<double>> polygons;
    for (const vx2dContour<double>& outline : outlines)
    {
        if (outline.GetElements().empty())
            continue;
        const vx2dBoundingBox<double> box = outline.GetBoundingBox();
        if (!box.IsInitialized())
            throw vxcadcamException(codes::EmptyContour);
        // The tolerance follows the size of the outline: a box of 30 by 40 has a diagonal of 50,
        // which gives 0.005. Large and small solids so get equally fine arcs.
        vx2dPolyLine<double> polygon = PolygonizeGeometry(outline, 0.0001 * GetBoundingBoxDiagonal(box));
        if (!polygon.IsClosed())
            polygon.Close();
        // Outlines that are too short drop out here, so polygons and outlines need not match by
        // index.
        if (polygon.GetPoints().size() >= TrianglePoints)
            polygons.push_back(std::move(polygon));
    }
    return polygons;
}

// Compares exactly, so an axis that is off by a rounding error doesn't count, and the bounding box
// stays empty.
bool LiesAcrossAxis(const vxTPoint3d<double>& planeAxis)
{
    return std::ranges::any_of(Axes<vxTPoint3d<double>>, [&](auto axis) { return std::abs(planeAxis.*axis) == 1; });
}

// Reorders coordinates without changing their signs. The point (1, 2, 3) becomes (3, 1, 2) for the
// axis (1, 0, 0), stays as it is for (0, 0, 1), and becomes (1, 3, 2) for (0, 1, 0).
vxTPoint3d<double> ToToolPoint(const vxTPoint3d<double>& point, const vxTPoint3d<double>& planeAxis)
{
    if (planeAxis.x == 1)
        return {point.z, point.x, point.y};
    if (planeAxis.z == 1 && planeAxis.y != 1)
        return point;
    return {point.x, point.z, point.y}; // as its mesh does for all other axes
}

} // namespace

vxExtrudedSolidDefinition::vxExtrudedSolidDefinition(Units units) : vxSolidDefinition(units) {}

vxExtrudedSolidDefinition::vxExtrudedSolidDefinition(Profile profile, const vxTPoint3d<double>& extrusionVector,
                                                     Units units)
    : vxSolidDefinition(units), m_extrusionVector(extrusionVector)
{
    SetProfile(std::move(profile));
}

bool vxExtrudedSolidDefinition::operator==(const vxExtrudedSolidDefinition& other) const
{
    // Outlines are compared in order, so the same ones in another order make a different solid.
    return this == &other || (GetUnits() == other.GetUnits() && m_extrusionVector == other.m_extrusionVector &&
                              std::ranges::equal(m_profile.elements,
                                                 other.m_profile.elements,
                                                 [](const auto& a, const auto& b) { return IsEqual(a, b); }));
}

void vxExtrudedSolidDefinition::SetProfile(Profile profile)
{
    // Comes before the move, which empties profile. If an outline can't be made into a polygon,
    // the exception leaves both members as they were.
    m_polygons = {MakePolygons(profile.elements), profile.planeOffset, profile.planeAxis};
    m_profile = std::move(profile);
}

vx3dBoundingBox<double> vxExtrudedSolidDefinition::GetBoundingBox() const
{
    const vxTPoint3d<double>& axis = m_profile.planeAxis;
    vx2dBoundingBox<double> outlines;
    for (const vx2dContour<double>& outline : m_profile.elements)
        outlines.Extend(outline.GetBoundingBox());
    if (!outlines.IsInitialized() || !LiesAcrossAxis(axis))
        return {};

    // Two opposite corners are enough, as coordinates are merely shifted and reordered. Outlines
    // from (0, 0) to (4, 2) with offset 1, vector (0, 0, 10) and axis (1, 0, 0) give a box from
    // (1, 0, 0) to (11, 4, 2).
    vx3dBoundingBox<double> box;
    for (const vxTPoint2d<double>& corner : {outlines.min, outlines.max})
    {
        const vxTPoint3d<double> start = {corner.x, corner.y, m_profile.planeOffset};
        box.Extend(ToToolPoint(start, axis));
        box.Extend(ToToolPoint(start + m_extrusionVector, axis));
    }
    return box;
}

void vxExtrudedSolidDefinition::Scale(Units /*newUnits*/, const double& factor)
{
    // The axis is a direction and keeps its length; the offset is a distance and grows with the
    // factor.
    Profile scaled = {{}, factor * m_profile.planeOffset, m_profile.planeAxis};
    for (const vx2dContour<double>& outline : m_profile.elements)
        scaled.elements.push_back(ScaleContour(outline, factor));
    // Makes the polygons anew from the scaled outlines. It may throw, so the vector is scaled
    // after it.
    SetProfile(std::move(scaled));
    m_extrusionVector = factor * m_extrusionVector;
}

} // namespace cadcam
