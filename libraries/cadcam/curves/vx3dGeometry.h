#pragma once

#include <cadcam/curves/vx3dObject.h>

namespace cadcam
{

template <class T>
class vx3dArc;
template <class T>
class vx3dLine;
template <class T>
class vx3dPoint;
template <class T>
class vx3dPolyLine;

/// Tells apart the kinds of vx3dGeometry. For a few lines of code VisitGeometry is handier.
template <class T>
class ROVAN_API vx3dGeometryConstVisitor
{
public:
    virtual ~vx3dGeometryConstVisitor() = default;

    virtual void Visit(const vx3dPolyLine<T>& polyLine) = 0;
    virtual void Visit(const vx3dArc<T>& arc) = 0;
    virtual void Visit(const vx3dLine<T>& line) = 0;
    virtual void Visit(const vx3dPoint<T>& point) = 0;
};

/// A curve in space that runs from its start to its end point, or a single point. In float or double.
template <class T>
class ROVAN_API vx3dGeometry : public vx3dObject<T>
{
public:
    using Number = T;
    using Point = vxTPoint3d<T>;

    void AcceptVisitor(vx3dObjectVisitor<T>& visitor) const final { visitor.Visit(*this); }
    virtual void AcceptVisitor(vx3dGeometryConstVisitor<T>& visitor) const = 0;

    /// Always that of the curve as it is now. The next call may change the box that this one refers to.
    [[nodiscard]] const vx3dBoundingBox<T>& GetBoundingBox() const final;

    [[nodiscard]] virtual Point GetStartPoint() const = 0;
    [[nodiscard]] virtual Point GetEndPoint() const = 0;

    /// False for a polyline without points.
    [[nodiscard]] virtual bool IsValid() const { return true; }

    [[nodiscard]] virtual T GetLength() const = 0;

    /// Lets the curve run the other way.
    /// @throws misc::vxException "Not implemented" for a point
    virtual void Reverse();

protected:
    vx3dGeometry() = default;
    vx3dGeometry(const vx3dGeometry&) = default;
    vx3dGeometry& operator=(const vx3dGeometry&) = default;

private:
    [[nodiscard]] virtual vx3dBoundingBox<T> ComputeBoundingBox() const = 0;

    mutable vx3dBoundingBox<T> m_boundingBox; ///< what GetBoundingBox has given out last
};

extern template class vx3dGeometry<float>;
extern template class vx3dGeometry<double>;

} // namespace cadcam
