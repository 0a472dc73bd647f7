#pragma once

#include <rovan/machine/model/mkdHeldTool.h>

#include <mmedia/objects/vx3dCustomGraphic.h>

namespace rovan
{

/// The wire of a wire-cutting machine. It is stretched anew at each step, so it is drawn with the length that it has at
/// that moment.
class WireGraphic final : public mmedia::vx3dCustomGraphic
{
public:
    /// @param tool with a wire; must outlive this
    explicit WireGraphic(const mkdHeldTool& tool) : m_tool(tool) {}

    [[nodiscard]] bool IsDynamic() const override { return true; }
    [[nodiscard]] Box GetBoundingBox() const override;
    [[nodiscard]] const Matrix& GetTransformation() const override { return m_tool.GetTransform(); }
    [[nodiscard]] const mmedia::vxAppearance& GetAppearance() const override;
    [[nodiscard]] mmedia::vxAppearance& GetAppearance() override;

    void Draw() override;

private:
    const mkdHeldTool& m_tool;
    mmedia::vxAppearance m_copy;
};

} // namespace rovan
