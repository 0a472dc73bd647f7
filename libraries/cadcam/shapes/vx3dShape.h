#pragma once

#include <cadcam/curves/vx3dPoint.h>

#include <misc/core/vxAutoPointer.h>

#include <optional>

namespace cadcam
{

template <class T>
class vxBox;
template <class T>
class vxClosedTorus;
template <class T>
class vxCylinder;
template <class T>
class vxSphere;
template <class T>
class vxTruncatedCone;

/// Tells apart the kinds of vx3dShape. A vxCone is visited as the truncated cone that it is.
template <class T>
class ROVAN_API vx3dShapeVisitor
{
public:
    virtual ~vx3dShapeVisitor() = default;

    virtual void Visit(const vxBox<T>& box) = 0;
    virtual void Visit(const vxCylinder<T>& cylinder) = 0;
    virtual void Visit(const vxClosedTorus<T>& torus) = 0;
    virtual void Visit(const vxTruncatedCone<T>& cone) = 0;
    virtual void Visit(const vxSphere<T>& sphere) = 0;
};

/// A simple solid, in float or double.
///
/// It keeps the points that place it as they are handed in, shared with whoever else holds them. They must not be
/// empty.
template <class T>
class ROVAN_API vx3dShape : public vx3dObject<T>
{
public:
    using Point = vxTPoint3d<T>;
    using SharedPoint = misc::vxAutoPointer<vx3dPoint<T>>;

    void AcceptVisitor(vx3dObjectVisitor<T>& visitor) const final { visitor.Visit(*this); }
    virtual void AcceptVisitor(vx3dShapeVisitor<T>& visitor) const = 0;

    /// Stays as it was first asked for, also when a shared point has moved since.
    [[nodiscard]] const vx3dBoundingBox<T>& GetBoundingBox() const final;

    /// Lets the bounding box follow the points that have moved.
    void UpdateBoundingBox() const { m_boundingBox = ComputeBoundingBox(); }

    /// Every shape is.
    [[nodiscard]] bool IsValid() const noexcept { return true; }

    /// @throws misc::vxException "This function is not implemented yet." for a torus
    [[nodiscard]] virtual T GetVolume() const = 0;
    /// @throws misc::vxException "This function is not implemented yet." for a torus
    [[nodiscard]] virtual T GetSurfaceArea() const = 0;

protected:
    vx3dShape() = default;
    vx3dShape(const vx3dShape&) = default;
    vx3dShape& operator=(const vx3dShape&) = default;

    [[nodiscard]] static SharedPoint MakePoint(const Point& point)
    {
        return misc::MakeAutoPointer<vx3dPoint<T>>(point);
    }

    /// Checks what lies from one centre to the other.
    /// @throws misc::vxException "center1 and center2 should be not equal" when their distance isn't above the
    /// tolerance
    static void CheckDistance(const SharedPoint& center1, const SharedPoint& center2, T tolerance);

    /// What encloses two discs whose centres lie apart, at right angles to the line between them.
    [[nodiscard]] static vx3dBoundingBox<T> EncloseDiscs(const Point& center1, T radius1, const Point& center2,
                                                         T radius2) noexcept;

private:
    [[nodiscard]] virtual vx3dBoundingBox<T> ComputeBoundingBox() const = 0;

    mutable std::optional<vx3dBoundingBox<T>> m_boundingBox;
};

extern template class vx3dShape<float>;
extern template class vx3dShape<double>;

} // namespace cadcam
