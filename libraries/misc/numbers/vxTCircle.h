#pragma once

#include <misc/numbers/vxTArcCircle.h>

namespace geoDef
{

/// A circle's size, without its place.
template <class T>
struct ROVAN_API vxTCircleBase
{
    T radius;
};

/// A circle in space, about the origin of its own system.
template <class T>
class ROVAN_API vxTCircle : public vxTGeometry2d<T>
{
public:
    using Location = vxTSpaceLocation<T>;

    vxTCircle(const vxTCircleBase<T>& base, const typename Location::CoordSystem& system,
              typename Location::Parent parent = nullptr)
        : vxTGeometry2d<T>(system, std::move(parent)), m_base(base)
    {
    }

    [[nodiscard]] const vxTCircleBase<T>& GetBase() const { return m_base; }

private:
    vxTCircleBase<T> m_base;
};

/// The points follow one another counter-clockwise about the normal of its plane.
/// @throws misc::vxException as MakeArcCircleFrom3Points
[[nodiscard]] inline vxTCircle<double> CreateCircleThroughPoints(const Vector& p1, const Vector& p2, const Vector& p3,
                                                                 vxTSpaceLocation<double>::Parent parent = nullptr)
{
    const vxTArcCircle<double> arc = MakeArcCircleFrom3Points(p1, p2, p3);
    return {{arc.GetBase().radius}, arc.GetCoordSystem(), std::move(parent)};
}

} // namespace geoDef
