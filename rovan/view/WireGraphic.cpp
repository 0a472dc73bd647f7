/*
 * Draws the wire of a held tool as a closed cylinder along the z axis, from 0 to the length of the
 * wire. Box, looks and mesh are fetched from the tool at each call, so a wire that was stretched
 * since the last frame is shown as it is now. The box and the drawing each check that the tool
 * still holds a wire before they cast it.
 */
#include <rovan/view/WireGraphic.h>

#include <rovan/kinematics/wires.h>

#include <cadcam/tools/queries/casttool.h>

#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <numbers>

namespace rovan
{
namespace
{

constexpr int LeastSlices = 10;

struct QuadricDeleter
{
    void operator()(GLUquadric* quadric) const { gluDeleteQuadric(quadric); }
};

} // namespace

WireGraphic::Box WireGraphic::GetBoundingBox() const
{
    if (!HoldsWire(m_tool))
        return {}; // another tool has taken its place since the last frame
    const auto wire = cadcam::CastToWireTool(m_tool.GetTool());
    const auto radius = static_cast<float>(wire->GetDiameter() / 2);
    using Point = cadcam::vxTPoint3d<float>;
    Box box;
    box.Extend(Point{-radius, -radius, 0});
    box.Extend(Point{radius, radius, static_cast<float>(wire->GetLength())});
    return box;
}

const mmedia::vxAppearance& WireGraphic::GetAppearance() const
{
    return m_tool.GetCuttingPartAppearance();
}

mmedia::vxAppearance& WireGraphic::GetAppearance()
{
    // The tool is const here, so callers get a copy that is filled anew at each call. What they
    // change in it doesn't reach the tool.
    m_copy = m_tool.GetCuttingPartAppearance();
    return m_copy;
}

void WireGraphic::Draw()
{
    if (!HoldsWire(m_tool))
        return;
    const auto wire = cadcam::CastToWireTool(m_tool.GetTool());
    const double radius = wire->GetDiameter() / 2;
    // A finer tolerance gives more slices, within 10 to 100: 0.1 gives 31, 0.5 would give 6 and so
    // becomes 10, 0.01 would give 314 and becomes 100. The limit is applied before the cast, since
    // a tolerance of 0 makes this infinite.
    const double slices = std::numbers::pi / std::atan(m_tool.GetMeshTolerance());
    const int sliceCount = slices > LeastSlices ? static_cast<int>(std::min(slices, 100.0)) : LeastSlices;

    const std::unique_ptr<GLUquadric, QuadricDeleter> quadric(gluNewQuadric());
    gluQuadricNormals(quadric.get(), GLU_SMOOTH);
    gluQuadricOrientation(quadric.get(), GLU_OUTSIDE);
    gluCylinder(quadric.get(), radius, radius, wire->GetLength(), sliceCount, 1);
    glPushMatrix();
    glTranslated(0, 0, wire->GetLength());
    gluDisk(quadric.get(), 0, radius, sliceCount, 1);
    glPopMatrix();
    // The bottom disk lies at z = 0 and has to face down, away from the wire, so its normals are
    // turned round.
    gluQuadricOrientation(quadric.get(), GLU_INSIDE);
    gluDisk(quadric.get(), 0, radius, sliceCount, 1);
}

} // namespace rovan
