#pragma once

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/toolmeshes/ToolMeshPrecision.h>
#include <cadcam/tools/base/vxTool.h>

#include <memory>

namespace cadcam
{

/// Makes the meshes in which a tool is shown and checked for collisions: its tip at the origin, its axis along z, in
/// its own units.
///
///     const vxToolMeshCreator creator(tool, {.chordTolerance = 0.01});
///     const vxTMesh<float> holder = creator.GetMesh(ToolParts::Holder);
///
/// What all parts need is worked out once. The creator no longer needs the tool.
class ROVAN_API vxToolMeshCreator
{
public:
    enum class Facing
    {
        Outwards,
        Inwards
    };

    /// @param extension by which the blade of a chain saw is longer than the tool says; the holder moves with its end
    /// @throws vxcadcamException CantConnectContours when the dimensions leave no body: such a tool can't be checked;
    /// misc::vxException with other numbers and texts for outlines that cross themselves, blades that can't be made,
    /// and saws of which only the thickness is known
    vxToolMeshCreator(const vxTool& tool, const ToolMeshPrecision& precision, double extension = 0);
    vxToolMeshCreator(vxToolMeshCreator&&) noexcept;
    vxToolMeshCreator& operator=(vxToolMeshCreator&&) noexcept;
    ~vxToolMeshCreator();

    /// The chosen parts where they stand in the tool, as one mesh; empty when they have no body.
    /// @param facing of what turns about the axis of a mill, drill, tap or wire. All else faces outwards
    [[nodiscard]] vxTMesh<float> GetMesh(ToolParts::Mask parts, Facing facing = Facing::Outwards) const;

    /// One way to make the meshes of a tool.
    class Method
    {
    public:
        virtual ~Method() = default;
        [[nodiscard]] virtual vxTMesh<float> GetMesh(ToolParts::Mask parts, Facing facing) const = 0;
    };

private:
    std::unique_ptr<const Method> m_method;
};

} // namespace cadcam
