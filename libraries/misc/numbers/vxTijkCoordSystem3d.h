#pragma once

#include <misc/numbers/vxTAbstractCoordSystem3d.h>

namespace geoDef
{

/// The full system with three axes.
template <class T>
class ROVAN_API vxTijkCoordSystem3d final : public vxTAbstractCoordSystem3d<T>
{
public:
    using Base = vxTAbstractCoordSystem3d<T>;
    using Vector = typename Base::Vector;

    vxTijkCoordSystem3d(const Vector& origin, const Vector& i, const Vector& j, const Vector& k)
        : Base(origin), m_i(i), m_j(j), m_k(k)
    {
    }

    [[nodiscard]] const Vector& GetI() const { return m_i; }
    [[nodiscard]] const Vector& GetJ() const { return m_j; }
    [[nodiscard]] const Vector& GetK() const { return m_k; }

    [[nodiscard]] Vector ProjectOnAxes(const Vector& point) const override
    {
        return Dot(point, m_i) * m_i + Dot(point, m_j) * m_j + Dot(point, m_k) * m_k - this->GetOrigin();
    }
    [[nodiscard]] Vector ToGlobal(const Vector& local) const override
    {
        return this->GetOrigin() + local.x * m_i + local.y * m_j + local.z * m_k;
    }
    [[nodiscard]] misc::vxAutoPointer<Base> Clone() const override
    {
        return misc::MakeAutoPointer<vxTijkCoordSystem3d>(*this);
    }
    void AcceptVisitor(vxTCSGetter3dIntf<T>& visitor) const override { visitor.Visit(*this); }

private:
    Vector m_i;
    Vector m_j;
    Vector m_k;
};

} // namespace geoDef
