#pragma once

#include <rovan/machine/model/mkdKinematicObject.h>

#include <mmedia/objects/vx3dCustomGraphic.h>

namespace rovan
{

/// Stands in for an object without a shape, so that coordinates can be shown where it is. The object must outlive it.
class PlaceGraphic final : public mmedia::vx3dCustomGraphic
{
public:
    explicit PlaceGraphic(const mkdKinematicObject& object) : m_object(object) {}

    [[nodiscard]] bool IsDynamic() const override { return true; }
    [[nodiscard]] Box GetBoundingBox() const override { return {}; }
    [[nodiscard]] const Matrix& GetTransformation() const override { return m_object.GetTransform(); }

private:
    const mkdKinematicObject& m_object;
};

} // namespace rovan
