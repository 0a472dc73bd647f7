#pragma once

#include <cadcam/curves/PolyLineBase.h>

namespace cadcam
{

/// Points of the plane, joined by lines.
template <class T>
class ROVAN_API vx2dPolyLine final : public PolyLineBase<vx2dGeometry<T>, vx2dLine<T>>
{
public:
    using PolyLineBase<vx2dGeometry<T>, vx2dLine<T>>::PolyLineBase;

    /// Appends the start and the end point of the curve. Each is left out when the last point is in the same place.
    void AppendGeometryEnds(const vx2dGeometry<T>& curve);

    void AcceptVisitor(vx2dGeometryVisitor<T>& visitor) override { visitor.Visit(*this); }
    void AcceptVisitor(vx2dGeometryConstVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] vx2dBoundingBox<T> GetBoundingBox() const override { return this->GetBoxOfPoints(); }
    [[nodiscard]] bool IsValid(T) const override { return !this->GetPoints().empty(); }
};

extern template class vx2dPolyLine<float>;
extern template class vx2dPolyLine<double>;

} // namespace cadcam
