/*
 * Lets code act on the concrete kind of a graphic object without casts: AcceptVisitor passes
 * *this, whose static type selects the overload. Forward declarations suffice for references, and
 * a new kind needs an overload in every concrete visitor.
 */
#pragma once

namespace mmedia
{

template <class T>
class vx3dArcGraphic;
class vx3dCustomGraphic;
class vx3dGeometryGraphic;
class vx3dGroupGraphic;
template <class T>
class vx3dShapeGraphic;
class vxMeshGraphic;
class vxPointGridGraphic;

/// Tells apart the kinds of vx3dGraphicObject.
class vx3dGraphicObjectVisitor
{
public:
    virtual ~vx3dGraphicObjectVisitor() = default;

    virtual void Visit(vx3dGroupGraphic& group) = 0;
    virtual void Visit(vx3dCustomGraphic& custom) = 0;
    virtual void Visit(vx3dShapeGraphic<float>& shape) = 0;
    virtual void Visit(vx3dGeometryGraphic& geometry) = 0;
    virtual void Visit(vxMeshGraphic& mesh) = 0;
    virtual void Visit(vxPointGridGraphic& grid) = 0;
    virtual void Visit(vx3dArcGraphic<float>& arc) = 0;
};

} // namespace mmedia
