#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxException.h>

#include <type_traits>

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
        constexpr T ShortestNormal = std::is_same_v<T, float> ? T(1e-6) : T(1e-12);
        const T length = GetLength(normal);
        if (!(length > ShortestNormal))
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

} // namespace cadcam
