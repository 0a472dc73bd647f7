#pragma once

#include <rovan/machine/model/mkdHeldTool.h>

#include <engines/simulation/vxMachineItemNode.h>

#include <mmedia/objects/vx3dGraphicObjectCollection.h>

#include <array>

namespace rovan
{

/// Makes what is drawn of an object. Each view gets graphics of its own, and all of them show the same meshes.
class ObjectGraphics
{
public:
    using Object = mkdKinematicObject;

    struct Edges
    {
        bool areShown = true;
        float width = 1; ///< pixels

        bool operator==(const Edges&) const = default;
    };

    /// Works out the meshes, as far as the object has none that can be drawn. The object must outlive all graphics.
    /// @throws misc::vxException for a tool that has no mesh
    explicit ObjectGraphics(const Object& object);

    /// Empty for an object that has no shape now.
    /// @param node where the simulation engine has the object, to be drawn there; invalid for where it stands
    [[nodiscard]] mmedia::vx3dGraphicObjectCollection Make(const Edges& edges,
                                                           const demsa::vxMachineItemNode& node = {}) const;

private:
    using Mesh = mkdPolygonalGeometry::Mesh;

    const Object& m_object;
    const mkdHeldTool* m_tool;
    std::array<Mesh, ToolPartDisplays::AllParts.size()> m_toolParts; ///< null for those without a body
};

} // namespace rovan
