#pragma once

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/view/ObjectLook.h>

#include <engines/simulation/vxMachineItemNode.h>

#include <mmedia/objects/vxMeshGraphic.h>

namespace rovan
{

/// A part of the machine as one view shows it. It stands where its object stands and looks as that does at the moment
/// of drawing, but for what the view wants to see of it. The object must outlive it.
class MachinePartGraphic final : public mmedia::vxMeshGraphic
{
public:
    using MeshPointer = misc::vxAutoPointer<Mesh>;

    /// The whole of an object that isn't a tool.
    explicit MachinePartGraphic(const mkdPolygonalGeometry& object);
    MachinePartGraphic(const mkdHeldTool& tool, ToolPartDisplays::Part part, const MeshPointer& mesh);

    void Show(const ChangingLook& look);
    /// Whether a user sees any difference.
    [[nodiscard]] bool CanTell(const ObjectLook& first, const ObjectLook& second) const;

    /// Draws it where the simulation engine has it; invalid for where its object stands.
    void StandWith(const demsa::vxMachineItemNode& node) { m_node = node; }
    [[nodiscard]] const Matrix& GetTransformation() const override
    {
        return m_node.IsValidHandle() ? m_node.GetGlobalVisualMatrix() : m_object.GetTransform();
    }
    [[nodiscard]] const mmedia::vxAppearance& GetAppearance() const override;
    [[nodiscard]] mmedia::vxAppearance& GetAppearance() override;

    /// @throws misc::vxException: looks are changed through the object
    void SetAppearance(const misc::vxAutoPointer<mmedia::vxAppearance>& appearance) override;
    void SetAppearance(const mmedia::vxAppearance& appearance) override;

private:
    const mkdGeometry& m_object;
    const mmedia::vxAppearance& m_source;    ///< of the object
    const ToolPartDisplays::Display* m_part; ///< null for what isn't a tool
    const char16_t* m_kind;                  ///< in messages
    demsa::vxMachineItemNode m_node;
    ChangingLook m_look;
    mutable mmedia::vxAppearance m_shown;
};

} // namespace rovan
