/*
 * Gives the shared polyline base its form in space: the visitor call, the test for points and the
 * box.
 */
#pragma once

#include <cadcam/curves/PolyLineBase.h>

namespace cadcam
{

/// Points in space, joined by lines.
template <class T>
class ROVAN_API vx3dPolyLine final : public PolyLineBase<vx3dGeometry<T>, vx3dLine<T>>
{
public:
    using PolyLineBase<vx3dGeometry<T>, vx3dLine<T>>::PolyLineBase;

    using vx3dGeometry<T>::AcceptVisitor;
    void AcceptVisitor(vx3dGeometryConstVisitor<T>& visitor) const override { visitor.Visit(*this); }
    // A single point is enough, though it makes no line.
    [[nodiscard]] bool IsValid() const override { return !this->GetPoints().empty(); }

private:
    // The points suffice, since a straight line doesn't leave the box of its ends.
    [[nodiscard]] vx3dBoundingBox<T> ComputeBoundingBox() const override { return this->GetBoxOfPoints(); }
};

extern template class vx3dPolyLine<float>;
extern template class vx3dPolyLine<double>;

} // namespace cadcam
