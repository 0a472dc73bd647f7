#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/solids/vxSolidDefinition.h>

#include <vector>

namespace cadcam
{

/// Outlines drawn in a plane across one of the tool's axes. Their points are (u, v) there, and w counts along the axis:
/// across x the tool's coordinates are (w, u, v), across y (u, w, v), across z (u, v, w).
template <class Outline>
struct vxExtrusionProfile
{
    std::vector<Outline> elements;
    double planeOffset = 0;                   ///< w of the plane
    vxTPoint3d<double> planeAxis = {0, 1, 0}; ///< with a 1 for the axis, exactly; else it counts as y
};

/// What outlines cover when they are moved along a vector.
class ROVAN_API vxExtrudedSolidDefinition final : public vxSolidDefinition
{
public:
    using Profile = vxExtrusionProfile<vx2dContour<double>>;
    using Polygons = vxExtrusionProfile<vx2dPolyLine<double>>;

    /// No body.
    explicit vxExtrudedSolidDefinition(Units units);

    /// Expects closed outlines; RepairOutlines makes them from ones with gaps.
    /// @param extrusionVector in the coordinates of the profile: (u, v, w)
    /// @throws vxcadcamException EmptyContour for an outline without points
    vxExtrudedSolidDefinition(Profile profile, const vxTPoint3d<double>& extrusionVector, Units units);

    /// Equal units, outlines and extrusion vectors, exactly. Where the plane lies doesn't count.
    bool operator==(const vxExtrudedSolidDefinition& other) const;

    [[nodiscard]] const Profile& GetProfile() const noexcept { return m_profile; }
    /// @throws vxcadcamException EmptyContour for an outline without points; the solid stays as it was
    void SetProfile(Profile profile);

    /// A closed polygon for every outline that covers an area, its arcs drawn to within a ten thousandth of its size.
    [[nodiscard]] const Polygons& GetPolygons() const noexcept { return m_polygons; }

    [[nodiscard]] const vxTPoint3d<double>& GetExtrusionVector() const noexcept { return m_extrusionVector; }
    void SetExtrusionVector(const vxTPoint3d<double>& vector) noexcept { m_extrusionVector = vector; }

    [[nodiscard]] SolidKind GetKind() const noexcept override { return SolidKind::Extruded; }
    /// Empty also when the plane lies across none of the axes.
    [[nodiscard]] vx3dBoundingBox<double> GetBoundingBox() const override;

private:
    void Scale(Units newUnits, const double& factor) override;

    Profile m_profile;
    Polygons m_polygons; // made when the profile is set, since threads that share a tool ask for them at the same time
    vxTPoint3d<double> m_extrusionVector;
};

} // namespace cadcam
