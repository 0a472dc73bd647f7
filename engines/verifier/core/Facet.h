#pragma once

#include <cadcam/values/BoundingBox.h>

#include <array>

namespace verifier
{

using Vector = cadcam::vxTPoint3d<double>;

/// A triangle of the uncut stock, with what questions about it have in common.
class Facet
{
public:
    explicit Facet(const std::array<Vector, 3>& corners);

    [[nodiscard]] const std::array<Vector, 3>& GetCorners() const noexcept { return m_corners; }
    [[nodiscard]] const cadcam::BoundingBox<Vector>& GetBox() const noexcept { return m_box; }

    /// The normal has the length 1; a triangle without area has none.
    [[nodiscard]] const Vector& GetNormal() const noexcept { return m_normal; }

    /// The height above the plane of the triangle.
    [[nodiscard]] double GetHeight(const Vector& place) const noexcept { return Dot(place - m_corners[0], m_normal); }

    [[nodiscard]] double GetDistance(const Vector& place) const noexcept;

private:
    std::array<Vector, 3> m_corners;
    cadcam::BoundingBox<Vector> m_box;
    Vector m_normal;
    std::array<Vector, 3> m_inwards; ///< from the edge that begins at each corner, within the plane
};

}
