#pragma once

#include <rovan/engine/vxDemsaPlugin.h>

#include <mmedia/objects/vx3dCustomGraphic.h>

namespace rovan
{

/// An object of the machine as the simulation engine has it: where it stands there, with its shape and colours. A stock
/// shows what the engine has cut. Both must outlive it.
class vxDemsaGraphicNode final : public mmedia::vx3dCustomGraphic
{
public:
    vxDemsaGraphicNode(const vxDemsaPlugin& engine, const mkdKinematicObject& object)
        : m_engine(engine), m_object(object)
    {
    }

    /// In the machine's coordinates, in which it is drawn, too.
    [[nodiscard]] Box GetBoundingBox() const override;
    [[nodiscard]] bool IsDynamic() const override { return true; }
    [[nodiscard]] bool IsPreTransformed() const override { return true; }

    /// @throws misc::vxException: looks are changed through the object
    void SetAppearance(const mmedia::vxAppearance& appearance) override;
    using vx3dCustomGraphic::SetAppearance;

    void Draw() override;

private:
    const vxDemsaPlugin& m_engine;
    const mkdKinematicObject& m_object;
};

} // namespace rovan
