#pragma once

#include <misc/numbers/vxTAbstractCoordSystem3d.h>

namespace geoDef
{

/// A plane in space with two axes. What a point has beyond them is ignored.
template <class T>
class ROVAN_API vxTijCoordSystem3d final : public vxTAbstractCoordSystem3d<T>
{
public:
    using Base = vxTAbstractCoordSystem3d<T>;
    using Vector = typename Base::Vector;

    vxTijCoordSystem3d(const Vector& origin, const Vector& i, const Vector& j) : Base(origin), m_i(i), m_j(j) {}

    [[nodiscard]] const Vector& GetI() const { return m_i; }
    [[nodiscard]] const Vector& GetJ() const { return m_j; }

    [[nodiscard]] Vector ProjectOnAxes(const Vector& point) const override
    {
        return Dot(point, m_i) * m_i + Dot(point, m_j) * m_j - this->GetOrigin();
    }
    [[nodiscard]] Vector ToGlobal(const Vector& local) const override
    {
        return this->GetOrigin() + local.x * m_i + local.y * m_j;
    }
    [[nodiscard]] misc::vxAutoPointer<Base> Clone() const override
    {
        return misc::MakeAutoPointer<vxTijCoordSystem3d>(*this);
    }
    void AcceptVisitor(vxTCSGetter3dIntf<T>& visitor) const override { visitor.Visit(*this); }

private:
    Vector m_i;
    Vector m_j;
};

} // namespace geoDef
