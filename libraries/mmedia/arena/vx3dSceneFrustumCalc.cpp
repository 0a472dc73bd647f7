/*
 * Measures how much room visible objects take in a view, by carrying their points, or a box where
 * no points are at hand, into the directions of the view and extending one box by them. Add sets
 * the placement and the current object before the object picks the Visit for its kind, because the
 * visits read both.
 */
#include <mmedia/arena/vx3dSceneFrustumCalc.h>

#include <mmedia/objects/vx3dCustomGraphic.h>
#include <mmedia/objects/vx3dGeometryGraphic.h>
#include <mmedia/objects/vx3dGroupGraphic.h>
#include <mmedia/objects/vxMeshGraphic.h>

#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/curves/vx3dArc.h>
#include <cadcam/curves/vx3dPoint.h>

namespace mmedia
{

namespace
{

using Point = cadcam::vxTPoint3d<float>;

/// How far the lines that stand for an arc may run from it.
constexpr float ArcTolerance = 0.01f;

} // namespace

void vx3dSceneFrustumCalc::Add(vx3dGraphicObject& object)
{
    if (!object.IsVisible())
        return;
    m_placement = Matrix::Multiply(m_toView, object.GetTransformation());
    m_object = &object;
    object.AcceptVisitor(*this);
}

/// A group is drawn in one place, wherever its objects would stand on their own.
void vx3dSceneFrustumCalc::Visit(vx3dGroupGraphic& group)
{
    for (const auto& child : group.GetChildren())
    {
        // m_placement stays that of the group. Only m_object changes, since shapes and point grids
        // take their box from it.
        m_object = &*child;
        child->AcceptVisitor(*this);
    }
}

void vx3dSceneFrustumCalc::Visit(vx3dCustomGraphic& custom)
{
    // A pretransformed box lies in the scene already; m_placement would move it a second time.
    AddBox(custom.GetBoundingBox(), custom.IsPreTransformed() ? m_toView : m_placement);
}

void vx3dSceneFrustumCalc::Visit(vx3dGeometryGraphic& graphic)
{
    if (!graphic.GetGeometry())
        return;
    cadcam::VisitGeometry(
        *graphic.GetGeometry(),
        [this](const cadcam::vx3dPolyLine<float>& line) { AddPoints(line.GetPoints()); },
        [this](const cadcam::vx3dArc<float>& arc)
        { AddPoints(cadcam::Polygonize3dGeometry(arc, ArcTolerance).GetPoints()); },
        [this](const cadcam::vx3dGeometry<float>& other)
        { AddPoints(std::array{other.GetStartPoint(), other.GetEndPoint()}); });
}

void vx3dSceneFrustumCalc::Visit(vxMeshGraphic& graphic)
{
    const misc::vxAutoPointer<vxMeshGraphic::Mesh> mesh = graphic.GetMesh();
    if (!mesh)
        return;

    // Most parts of a machine lie well within what others reach to.
    Box around = mesh->GetBoundingBox();
    // The moved box encloses the mesh, so if it adds nothing to m_box, no point can. If it does,
    // the points decide, as its corners may reach further than they do.
    around.Transform(m_placement);
    Box together = m_box;
    together.Extend(around);
    if (together != m_box)
        AddPoints(mesh->GetPoints());
}

void vx3dSceneFrustumCalc::AddBox(Box box, const Matrix& placement)
{
    if (box.min == box.max)
        return;
    box.Transform(placement);
    m_box.Extend(box);
}

void vx3dSceneFrustumCalc::AddPoints(std::span<const Point> points)
{
    for (Point point : points)
    {
        point.Transform(m_placement);
        m_box.Extend(point);
    }
}

} // namespace mmedia
