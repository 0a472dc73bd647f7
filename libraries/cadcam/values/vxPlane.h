#pragma once

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxException.h>

#include <cmath>
#include <optional>

namespace cadcam
{

/// The points p with Dot(normal, p) = offset. Of float or double.
template <class T>
class ROVAN_API vxPlane
{
public:
    /// @param point any point of the plane
    /// @throws misc::vxException "Can't build plane." when the normal is no longer than 1e-12, or 1e-6 in float
    vxPlane(const vxTPoint3d<T>& normal, const vxTPoint3d<T>& point)
    {
        const T length = GetLength(normal);
        if (!(length > RoundingOf<T>))
            throw misc::vxException(0, u"Can't build plane.");
        m_normal = {normal.x / length, normal.y / length, normal.z / length};
        m_offset = Dot(m_normal, point);
    }

    /// Has the length 1.
    [[nodiscard]] const vxTPoint3d<T>& GetNormal() const noexcept { return m_normal; }
    [[nodiscard]] T GetOffset() const noexcept { return m_offset; }

private:
    vxTPoint3d<T> m_normal;
    T m_offset;
};

/// The point that the planes have in common; none when any two are parallel, or all to one line.
template <class T>
[[nodiscard]] std::optional<vxTPoint3d<T>> IntersectThreePlanes(const vxPlane<T>& a, const vxPlane<T>& b,
                                                                const vxPlane<T>& c) noexcept
{
    const vxTPoint3d<T> acrossA = Cross(b.GetNormal(), c.GetNormal());
    const vxTPoint3d<T> acrossB = Cross(c.GetNormal(), a.GetNormal());
    const vxTPoint3d<T> acrossC = Cross(a.GetNormal(), b.GetNormal());
    const T determinant = Dot(a.GetNormal(), acrossA);
    if (!(std::abs(determinant) > RoundingOf<T>))
        return std::nullopt;
    const vxTPoint3d<T> sum = a.GetOffset() * acrossA + b.GetOffset() * acrossB + c.GetOffset() * acrossC;
    return vxTPoint3d<T>{sum.x / determinant, sum.y / determinant, sum.z / determinant};
}

} // namespace cadcam
