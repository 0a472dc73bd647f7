/*
 * Turns shapes, meshes and curves into solids that hold a DT shape and its placement.
 * ObjectConverter sorts objects by kind: it builds meshes itself, and leaves shapes to
 * ShapeConverter and curves to ConvertCurve. Plane geometry has its own entry, which lifts the
 * points into space first. All of them end in MakeSolid. Round shapes are built about the y axis
 * and around the origin, so their frames put y along the centre line and the origin halfway.
 */
#include <engines/collision/solids/converting.h>

#include <cadcam/curves/visitgeometry.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx2dPoint.h>
#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/curves/vx3dLine.h>
#include <cadcam/curves/vx3dPoint.h>
#include <cadcam/curves/vx3dPolyLine.h>
#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/shapes/vxBox.h>
#include <cadcam/shapes/vxClosedTorus.h>
#include <cadcam/shapes/vxCylinder.h>
#include <cadcam/shapes/vxSphere.h>
#include <cadcam/shapes/vxTruncatedCone.h>
#include <cadcam/values/vectors.h>

namespace solid
{
namespace
{

using Matrix = cadcam::vxMatrix<double, 4, 4>;
using Pieces = std::vector<std::vector<DT_Point>>;

// Callers can see these numbers in the exception. Curves of an unsupported kind get 0 instead.
enum Errors : std::uint32_t
{
    EmptyMesh = 10000,
    EmptyPlanePolyLine = 10001,
    EmptyPolyLine = 10003
};

// Being noreturn, it can stand alone in lambdas that have to return a solid.
[[noreturn]] void RefuseCurve()
{
    throw misc::vxException(0, u"[SolidObjectCreator]: Geometry objects not implemented yet");
}

template <class Solid>
misc::vxAutoPointer<Solid> MakeSolid(DT_ShapeHandle shape, const Matrix& placement)
{
    // The solid has to exist before its shape is set, since DT_CreateObject is given its address.
    auto made = misc::MakeAutoPointer<Solid>();
    made->SetShape(shape, DT_CreateObject(made.Get(), shape));
    made->SetShapePlacement(placement);
    return made;
}

SolidPointer MakeSimple(DT_ShapeHandle shape, const Matrix& placement = {})
{
    return MakeSolid<vxCollSolidObject>(shape, placement);
}

/// Of the sum of two shapes.
SolidPointer MakeSum(DT_ShapeHandle first, DT_ShapeHandle second, const Matrix& placement)
{
    const auto made = MakeSolid<vxCollSolidComplexObject>(DT_NewMinkowski(first, second), placement);
    // The sum shares the contents of both shapes but does not take over their handles, so these go
    // to holders that are kept with the solid.
    made->SetComponentShapes(
        {misc::MakeAutoPointer<vxCollShapeHolder>(first), misc::MakeAutoPointer<vxCollShapeHolder>(second)});
    return made;
}

// The axes and the origin are the columns, written out row by row: a point (a, b, c) of the body
// lands at origin + a * x + b * y + c * z.
Matrix MakeFrame(const DT_Point& x, const DT_Point& y, const DT_Point& z, const DT_Point& origin) noexcept
{
    return Matrix({x.x, y.x, z.x, origin.x, x.y, y.y, z.y, origin.y, x.z, y.z, z.z, origin.z, 0, 0, 0, 1});
}

/// Has its y axis along the line from one point to the other, and its origin in the middle.
Matrix MakeCentreLineFrame(const DT_Point& from, const DT_Point& to)
{
    // The two points have to differ, as nothing else gives the direction of y.
    const DT_Point y = cadcam::GetNormalized(to - from);
    const DT_Point middle = 0.5 * (from + to);
    // The cross product is zero only when the line runs along the x axis. For y = (0, 1, 0) it is
    // (0, 0, 1), which becomes x, and z is then (-1, 0, 0). How the frame is turned about y
    // doesn't matter to bodies that are round about it.
    if (const DT_Point across = Cross({1, 0, 0}, y); GetLength(across) != 0)
    {
        const DT_Point x = cadcam::GetNormalized(across);
        return MakeFrame(x, y, cadcam::GetNormalized(Cross(x, y)), middle);
    }
    // Along the x axis another helper direction is needed: y = (1, 0, 0) gives z = (0, -1, 0) and
    // x = (0, 0, -1), again with Cross(x, y) = z.
    const DT_Point z = cadcam::GetNormalized(Cross(y, {0, 0, 1}));
    return MakeFrame(cadcam::GetNormalized(Cross(y, z)), y, z, middle);
}

class ShapeConverter final : public cadcam::vx3dShapeVisitor<double>
{
public:
    // Converts at once, so that the result is ready after construction. The members are
    // initialised before the body runs, so Visit may already write to m_result.
    explicit ShapeConverter(const cadcam::vx3dShape<double>& shape) { shape.AcceptVisitor(*this); }

    [[nodiscard]] const SolidPointer& GetResult() const noexcept { return m_result; }

private:
    void Visit(const cadcam::vxBox<double>& box) override
    {
        const DT_Point size = box.GetSize();
        const bool isFlat = size.x == 0 || size.y == 0 || size.z == 0;
        // Has the same centre, axis and angle, so its edges point the same way, but none has
        // length 0.
        const cadcam::vxBox<double> unit(box.GetCenter(), 1, 1, 1, box.GetAxis(), box.GetAngle());
        const cadcam::vxBox<double>& measured = isFlat ? unit : box; // a flat one has no edge to tell the direction
        const DT_Point corner = measured.GetCorner(false, false, false);
        // The sizes are those of the real box even when the directions come from the unit one.
        // DT_NewBox reaches half of each size to both sides, hence the centre as origin.
        m_result = MakeSimple(DT_NewBox(size.x, size.y, size.z),
                              MakeFrame(cadcam::GetNormalized(measured.GetCorner(true, false, false) - corner),
                                        cadcam::GetNormalized(measured.GetCorner(false, true, false) - corner),
                                        cadcam::GetNormalized(measured.GetCorner(false, false, true) - corner),
                                        box.GetCenter()->GetPoint()));
    }
    void Visit(const cadcam::vxCylinder<double>& cylinder) override
    {
        m_result = MakeSimple(DT_NewCylinder(cylinder.GetRadius(), cylinder.GetHeight()), GetFrame(cylinder));
    }
    // A disc without height, grown by a ball, becomes a full body with a rounded rim and no hole.
    // It reaches outwards by the ring radius plus that of the ball.
    void Visit(const cadcam::vxClosedTorus<double>& torus) override
    {
        const DT_Point& from = torus.GetCenter1()->GetPoint();
        const DT_Point& to = torus.GetCenter2()->GetPoint();
        m_result = MakeSum(DT_NewCylinder(torus.GetRingRadius(), 0),
                           DT_NewSphere(GetLength(to - from)),
                           MakeCentreLineFrame(from, to));
    }
    /// A disc that grows by a whole cone.
    void Visit(const cadcam::vxTruncatedCone<double>& cone) override
    {
        // DT_NewCone has its tip towards +y, so the frame must run from the wide end to the narrow
        // one; otherwise the cone would stand on its head. Radii 5 and 2 give a disc of radius 2
        // and a cone of radius 3: together 5 at the base and 2 at the tip. With equal radii the
        // cone shrinks to a line, and the sum is a cylinder.
        const bool isUpsideDown = cone.GetRadius1() < cone.GetRadius2();
        const double wide = std::max(cone.GetRadius1(), cone.GetRadius2());
        const double narrow = std::min(cone.GetRadius1(), cone.GetRadius2());
        const DT_Point& first = cone.GetCenter1()->GetPoint();
        const DT_Point& second = cone.GetCenter2()->GetPoint();
        m_result = MakeSum(DT_NewCylinder(narrow, 0),
                           DT_NewCone(wide - narrow, cone.GetHeight()),
                           isUpsideDown ? MakeCentreLineFrame(second, first) : MakeCentreLineFrame(first, second));
    }
    void Visit(const cadcam::vxSphere<double>& sphere) override
    {
        // A ball looks the same however it is turned, so moving it is enough.
        m_result =
            MakeSimple(DT_NewSphere(sphere.GetRadius()), Matrix::CreateTranslation(sphere.GetCenter()->GetPoint()));
    }

    template <class Shape>
    static Matrix GetFrame(const Shape& shape)
    {
        return MakeCentreLineFrame(shape.GetCenter1()->GetPoint(), shape.GetCenter2()->GetPoint());
    }

    SolidPointer m_result;
};

// The last lambda takes the kinds of curve that none of the others fits, and refuses them.
SolidPointer ConvertCurve(const cadcam::vx3dGeometry<double>& curve)
{
    return cadcam::VisitGeometry(
        curve,
        [](const cadcam::vx3dPolyLine<double>& polyLine)
        {
            if (polyLine.GetPoints().size() < 2)
                throw misc::vxException(EmptyPolyLine,
                                        u"An empty 3d polyline was passed for cadcam to solid conversion");
            // Each line becomes a piece of its own with two points, so that neighbours repeat the
            // corner they share.
            Pieces pieces;
            for (const auto& line : polyLine.GetLines())
                pieces.push_back({line.GetStartPoint(), line.GetEndPoint()});
            return MakeSimple(DT_NewComplexShape(std::move(pieces)));
        },
        [](const cadcam::vx3dLine<double>& line)
        { return MakeSimple(DT_NewLineSegment(line.GetStartPoint(), line.GetEndPoint())); },
        [](const cadcam::vx3dPoint<double>& point) { return MakeSimple(DT_NewPoint(point.GetPoint())); },
        [](const cadcam::vx3dGeometry<double>&) -> SolidPointer { RefuseCurve(); });
}

class ObjectConverter final : public cadcam::vx3dObjectVisitor<double>
{
public:
    // The placement is set before the visitor runs, because the Visit for meshes reads it.
    ObjectConverter(const cadcam::vx3dObject<double>& object, const Matrix& placement) : m_placement(placement)
    {
        object.AcceptVisitor(*this);
    }

    [[nodiscard]] const SolidPointer& GetResult() const noexcept { return m_result; }

private:
    void Visit(const cadcam::vx3dShape<double>& shape) override { m_result = ShapeConverter(shape).GetResult(); }
    void Visit(const cadcam::vx3dGeometry<double>& curve) override { m_result = ConvertCurve(curve); }
    void Visit(const cadcam::vxTMesh<double>& mesh) override
    {
        // Checked before anything is built, as a shape without corners would have no extent.
        if (mesh.GetNumberOfTriangles() == 0)
            throw misc::vxException(EmptyMesh, u"An empty mesh was passed for cadcam to solid conversion");
        // One piece for each triangle, with its three corners in the coordinates of the mesh; the
        // placement moves them afterwards.
        Pieces pieces;
        for (std::size_t i = 0; i < mesh.GetNumberOfTriangles(); ++i)
            pieces.push_back(
                {mesh.GetTriangleVertex(i, 0), mesh.GetTriangleVertex(i, 1), mesh.GetTriangleVertex(i, 2)});
        m_result = MakeSimple(DT_NewComplexShape(std::move(pieces)), m_placement);
    }

    // Only a reference: the matrix has to outlive the converter, which holds for the temporary in
    // ConvertToSolid.
    const Matrix& m_placement;
    SolidPointer m_result;
};

DT_Point ToSpace(const cadcam::vxTPoint2d<double>& point) noexcept
{
    return {point.x, point.y, 0};
}

} // namespace

SolidPointer ConvertToSolid(const cadcam::vx3dObject<double>& object, const Matrix& placement)
{
    // The result is copied out before the temporary converter, to which the reference belongs, is
    // destroyed.
    return ObjectConverter(object, placement).GetResult();
}

SolidPointer ConvertToSolid(const cadcam::vx2dGeometry<double>& geometry)
{
    return cadcam::VisitGeometry(
        geometry,
        [](const cadcam::vx2dPolyLine<double>& polyLine)
        {
            // Only a polyline without points is refused here, while the one in space needs at
            // least two.
            if (polyLine.GetPoints().empty())
                throw misc::vxException(EmptyPlanePolyLine,
                                        u"An empty 2d polyline was passed for cadcam to solid conversion");
            Pieces pieces;
            for (const auto& line : polyLine.GetLines())
                pieces.push_back({ToSpace(line.GetStartPoint()), ToSpace(line.GetEndPoint())});
            return MakeSimple(DT_NewComplexShape(std::move(pieces)));
        },
        [](const cadcam::vx2dLine<double>& line)
        { return MakeSimple(DT_NewLineSegment(ToSpace(line.GetStartPoint()), ToSpace(line.GetEndPoint()))); },
        [](const cadcam::vx2dPoint<double>& point) { return MakeSimple(DT_NewPoint(ToSpace(point.GetPoint()))); },
        [](const cadcam::vx2dGeometry<double>&) -> SolidPointer { RefuseCurve(); });
}

} // namespace solid
