#pragma once

#include <cadcam/shapes/vx3dShape.h>

#include <cstdint>

namespace cadcam
{

/// The surfaces of a vxCenterlineShape, to be combined with |.
enum CenterlineSurfaces : std::uint32_t
{
    LateralSurface = 1,
    EndFace1 = 2, ///< at the first centre
    EndFace2 = 4,
    ClosedSurface = LateralSurface | EndFace1 | EndFace2
};

/// A round solid from one centre to another.
template <class T>
class ROVAN_API vxCenterlineShape : public vx3dShape<T>
{
public:
    using typename vx3dShape<T>::Point;
    using typename vx3dShape<T>::SharedPoint;

    /// Gives this shape centres of its own, while a copy that is constructed shares them.
    vxCenterlineShape& operator=(const vxCenterlineShape& other);

    [[nodiscard]] const SharedPoint& GetCenter1() const noexcept { return m_center1; }
    [[nodiscard]] const SharedPoint& GetCenter2() const noexcept { return m_center2; }

    /// The shape shares the points from now on.
    /// @throws misc::vxException "center1 and center2 should be not equal"; then nothing changes
    void SetCenters(const SharedPoint& center1, const SharedPoint& center2);
    void SetCenter1(const SharedPoint& center) { SetCenters(center, m_center2); }
    void SetCenter2(const SharedPoint& center) { SetCenters(m_center1, center); }

    /// CenterlineSurfaces. The others are neither drawn nor part of the surface area.
    [[nodiscard]] std::uint32_t GetSurfaces() const noexcept { return m_surfaces; }

    /// The distance of the centres.
    [[nodiscard]] T GetHeight() const;

protected:
    /// @throws misc::vxException "center1 and center2 should be not equal" when they are at most 1e-12 apart
    vxCenterlineShape(SharedPoint center1, SharedPoint center2, std::uint32_t surfaces);

    /// Reaches from the origin up along z.
    vxCenterlineShape(T height, std::uint32_t surfaces);
    vxCenterlineShape(const vxCenterlineShape&) = default;

    /// The surface area of the surfaces that the shape has.
    [[nodiscard]] T AddSurfaces(T endFace1, T endFace2, T lateralSurface) const noexcept;

private:
    SharedPoint m_center1;
    SharedPoint m_center2;
    std::uint32_t m_surfaces;
};

extern template class vxCenterlineShape<float>;
extern template class vxCenterlineShape<double>;

} // namespace cadcam
