#pragma once

#include <mmedia/objects/vx3dGraphicObject.h>

#include <span>

namespace mmedia
{

/// The smallest box around objects that has its sides along the directions of a view, not along those of the scene.
class vx3dSceneFrustumCalc final : private vx3dGraphicObjectVisitor
{
public:
    using Matrix = vx3dGraphicObject::Matrix;
    using Box = vx3dGraphicObject::Box;

    /// @param toView takes the scene to the directions of the view
    explicit vx3dSceneFrustumCalc(const Matrix& toView) : m_toView(toView) {}

    /// Nothing for a hidden object.
    void Add(vx3dGraphicObject& object);

    /// The box lies in the directions of the view.
    [[nodiscard]] const Box& GetBox() const noexcept { return m_box; }

private:
    void Visit(vx3dGroupGraphic& group) override;
    void Visit(vx3dCustomGraphic& custom) override;
    void Visit(vx3dShapeGraphic<float>&) override { AddBox(m_object->GetBoundingBox(), m_placement); }
    void Visit(vx3dGeometryGraphic& graphic) override;
    void Visit(vxMeshGraphic& graphic) override;
    void Visit(vxPointGridGraphic&) override { AddBox(m_object->GetBoundingBox(), m_placement); }
    void Visit(vx3dArcGraphic<float>&) override {} // nothing of it is drawn

    void AddBox(Box box, const Matrix& placement);
    void AddPoints(std::span<const cadcam::vxTPoint3d<float>> points);

    Matrix m_toView;
    Matrix m_placement;                    ///< of the object that is being added, in the view
    vx3dGraphicObject* m_object = nullptr; ///< that is being visited: the same, or one of its group
    Box m_box;
};

} // namespace mmedia
