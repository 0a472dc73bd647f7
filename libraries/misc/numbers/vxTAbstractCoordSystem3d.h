#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/numbers/vxTVector3.h>

/// Curves as a shape in a coordinate system of their own: arcs of circles and helices.
namespace geoDef
{

template <class T>
class vxTijkCoordSystem3d;
template <class T>
class vxTijCoordSystem3d;

/// Reads a coordinate system whose class the caller doesn't know.
template <class T>
class ROVAN_API vxTCSGetter3dIntf
{
public:
    virtual void Visit(const vxTijkCoordSystem3d<T>& system) = 0;
    virtual void Visit(const vxTijCoordSystem3d<T>& system) = 0;
    virtual ~vxTCSGetter3dIntf() = default;
};

/// An origin and axes, which stay exactly as they were given: no length and no right angle is checked.
template <class T>
class ROVAN_API vxTAbstractCoordSystem3d
{
public:
    using Vector = mathdef::vxTVector3<T>;

    explicit vxTAbstractCoordSystem3d(const Vector& origin) : m_origin(origin) {}

    /// The part of the point, taken as a direction, that lies along the axes, less the origin.
    [[nodiscard]] virtual Vector ProjectOnAxes(const Vector& point) const = 0;

    /// The place in space of a point that is given along the axes.
    [[nodiscard]] virtual Vector ToGlobal(const Vector& local) const = 0;

    virtual ~vxTAbstractCoordSystem3d() = default;

    [[nodiscard]] virtual misc::vxAutoPointer<vxTAbstractCoordSystem3d> Clone() const = 0;
    virtual void AcceptVisitor(vxTCSGetter3dIntf<T>& visitor) const = 0;

    void SetOrigin(const Vector& origin) { m_origin = origin; }
    [[nodiscard]] const Vector& GetOrigin() const { return m_origin; }

protected:
    vxTAbstractCoordSystem3d(const vxTAbstractCoordSystem3d&) = default;
    vxTAbstractCoordSystem3d& operator=(const vxTAbstractCoordSystem3d&) = default;

private:
    Vector m_origin;
};

} // namespace geoDef
