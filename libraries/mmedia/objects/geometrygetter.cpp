/*
 * Finds the geometry behind a graphic object by sending it a visitor, whose overload for the
 * object's kind stores the pointer or leaves it empty.
 */
#include <mmedia/objects/geometrygetter.h>

#include <mmedia/objects/vx3dCustomGraphic.h>
#include <mmedia/objects/vx3dGeometryGraphic.h>
#include <mmedia/objects/vx3dShapeGraphic.h>
#include <mmedia/objects/vxMeshGraphic.h>

namespace mmedia
{
namespace
{

class vx3dGraphicObjectGeometryGetter final : public vx3dGraphicObjectVisitor
{
public:
    void Visit(vx3dGroupGraphic&) override {}
    // The qualified name calls the base's function directly, even if the custom graphic overrides
    // it.
    void Visit(vx3dCustomGraphic& custom) override { geometry = custom.vx3dGraphicObjectBase::GetGeometryObject(); }
    void Visit(vx3dShapeGraphic<float>& shape) override { geometry = shape.GetGeometryObject(); }
    void Visit(vx3dGeometryGraphic& curve) override { geometry = curve.GetGeometryObject(); }
    void Visit(vxMeshGraphic& mesh) override { geometry = mesh.GetGeometryObject(); }
    void Visit(vxPointGridGraphic&) override {}
    void Visit(vx3dArcGraphic<float>&) override {}

    vx3dGraphicObjectBase::GeometryPointer geometry;
};

} // namespace

vx3dGraphicObjectBase::GeometryPointer GetGeometryMesh(vx3dGraphicObject& object)
{
    // A new visitor for each call, so that kinds with an empty Visit return a null pointer and not
    // an earlier result.
    vx3dGraphicObjectGeometryGetter getter;
    object.AcceptVisitor(getter);
    return getter.geometry;
}

} // namespace mmedia
