#pragma once

#include <misc/numbers/vxTArcCircle.h>

namespace geoDef
{

/// A helix in its own system, about the third axis. Angles are in radians.
template <class T>
struct ROVAN_API vxTHelixBase
{
    T radius;
    T risePerRadian;
    T sweepAngle;
};

/// A helix in space.
template <class T>
class ROVAN_API vxTHelix : public vxTGeometry3d<T>
{
public:
    using Location = vxTSpaceLocation<T>;

    vxTHelix(const vxTHelixBase<T>& base, const typename Location::CoordSystem& system,
             typename Location::Parent parent = nullptr)
        : vxTGeometry3d<T>(system, std::move(parent)), m_base(base)
    {
    }

    [[nodiscard]] const vxTHelixBase<T>& GetBase() const { return m_base; }

    /// The place in space at an angle from the start.
    [[nodiscard]] mathdef::vxTVector3<T> GetPoint(T angle) const
    {
        return this->GetCoordSystem().ToGlobal(
            {m_base.radius * std::cos(angle), m_base.radius * std::sin(angle), m_base.risePerRadian * angle});
    }

private:
    vxTHelixBase<T> m_base;
};

/// The helix over the arc's circle and sweep. Without a rise its points are those of the arc.
[[nodiscard]] ROVAN_API vxTHelix<double> MakeHelixFromArc(const vxTArcCircle<double>& arc, double risePerRadian,
                                                          vxTSpaceLocation<double>::Parent parent = nullptr);

} // namespace geoDef
