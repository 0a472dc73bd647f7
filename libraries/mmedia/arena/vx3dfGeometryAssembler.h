#pragma once

#include <mmedia/objects/vx3dGraphicObjectVisitor.h>

#include <cadcam/curves/vx3dPolyLine.h>

#include <vector>

namespace mmedia
{

/// Collects the lines that users can point at: those of objects which draw themselves, such as toolpaths.
class vx3dfGeometryAssembler final : public vx3dGraphicObjectVisitor
{
public:
    using PolyLines = std::vector<misc::vxAutoPointer<cadcam::vx3dPolyLine<float>>>;

    void Visit(vx3dGroupGraphic&) override {}
    void Visit(vx3dCustomGraphic& custom) override;
    void Visit(vx3dShapeGraphic<float>&) override {}
    void Visit(vx3dGeometryGraphic&) override {}
    void Visit(vxMeshGraphic&) override {}
    void Visit(vxPointGridGraphic&) override {}
    void Visit(vx3dArcGraphic<float>&) override {}

    [[nodiscard]] const PolyLines& GetPolylines() const noexcept { return m_polylines; }

private:
    PolyLines m_polylines;
};

} // namespace mmedia
