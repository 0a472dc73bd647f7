#pragma once

#include <misc/numbers/vxTAbstractCoordSystem3d.h>

#include <utility>

namespace geoDef
{

/// Where a shape lies: a coordinate system of its own, and the location, if any, in which that one is given.
template <class T>
class ROVAN_API vxTSpaceLocation
{
public:
    using CoordSystem = vxTAbstractCoordSystem3d<T>;
    using Parent = misc::vxAutoPointer<const vxTSpaceLocation>;

    explicit vxTSpaceLocation(const CoordSystem& system, Parent parent = nullptr)
        : m_system(system.Clone()), m_parent(std::move(parent))
    {
    }

    virtual ~vxTSpaceLocation() = default;

    /// Copies the system; later changes to it don't reach this location.
    void SetCoordSystem(const CoordSystem& system) { m_system = system.Clone(); }
    [[nodiscard]] const CoordSystem& GetCoordSystem() const { return *m_system; }

    [[nodiscard]] const Parent& GetParent() const { return m_parent; }

private:
    misc::vxAutoPointer<const CoordSystem> m_system; // never changed, so copies of a location can share it
    Parent m_parent;
};

/// A shape with its place in space. Which of the two kinds it is tells whether it lies in a plane.
template <class T>
class ROVAN_API vxTGeometry : public vxTSpaceLocation<T>
{
public:
    using vxTSpaceLocation<T>::vxTSpaceLocation;
};

/// It lies in the plane of the first two axes of its system.
template <class T>
class ROVAN_API vxTGeometry2d : public vxTGeometry<T>
{
public:
    using vxTGeometry<T>::vxTGeometry;
};

/// It needs all three axes.
template <class T>
class ROVAN_API vxTGeometry3d : public vxTGeometry<T>
{
public:
    using vxTGeometry<T>::vxTGeometry;
};

} // namespace geoDef
