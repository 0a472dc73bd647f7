#pragma once

#include <cadcam/values/BoundingBox.h>

namespace cadcam
{

template <class T>
class vx3dGeometry;
template <class T>
class vx3dShape;
template <class T>
class vxTMesh;

/// Tells apart what a vx3dObject is.
template <class T>
class ROVAN_API vx3dObjectVisitor
{
public:
    virtual ~vx3dObjectVisitor() = default;

    virtual void Visit(const vx3dShape<T>& shape) = 0;
    virtual void Visit(const vxTMesh<T>& mesh) = 0;
    virtual void Visit(const vx3dGeometry<T>& curve) = 0;
};

/// Anything that has a place in space: a mesh, a solid shape or a curve, in float or double.
template <class T>
class ROVAN_API vx3dObject
{
public:
    virtual ~vx3dObject() = default;

    virtual void AcceptVisitor(vx3dObjectVisitor<T>& visitor) const = 0;

    /// Worked out when it is first asked for. Ask before several threads read the object.
    [[nodiscard]] virtual const vx3dBoundingBox<T>& GetBoundingBox() const = 0;

protected:
    vx3dObject() = default;
    vx3dObject(const vx3dObject&) = default;
    vx3dObject& operator=(const vx3dObject&) = default;
};

} // namespace cadcam
