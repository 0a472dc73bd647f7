#pragma once

#include <cadcam/tools/base/vxTool.h>

namespace cadcam
{

/// Encloses chosen parts of a tool, each of which stands on those below it, chosen or not. Add them from the tip
/// upwards.
class ROVAN_API PartBoxStack
{
public:
    using Box = vx3dBoundingBox<double>;

    explicit PartBoxStack(ToolParts::Mask parts) noexcept : m_parts(parts) {}

    /// A part in its own frame. Without a body it takes up no height.
    void Add(Box box, ToolParts::Part part)
    {
        if (!box.IsInitialized())
            return;
        if (m_stack.IsInitialized())
        {
            box.min.z += m_stack.max.z;
            box.max.z += m_stack.max.z;
        }
        AddPlaced(box, part);
    }

    /// A part where it stands in the tool.
    void AddPlaced(const Box& box, ToolParts::Part part)
    {
        m_stack.Extend(box);
        if ((m_parts & part) != 0)
            m_chosen.Extend(box);
    }

    /// The arbor and the holder of the tool, which stand on everything else.
    void AddArborAndHolder(const vxTool& tool)
    {
        Add(tool.GetArbor().GetBoundingBox(tool.GetUnits()), ToolParts::Arbor);
        Add(tool.GetHolder().GetBoundingBox(tool.GetUnits()), ToolParts::Holder);
    }

    [[nodiscard]] const Box& GetBox() const noexcept { return m_chosen; }

private:
    ToolParts::Mask m_parts;
    Box m_stack;
    Box m_chosen;
};

} // namespace cadcam
