#pragma once

#include <rovan/machine/model/mkdKinematicObject.h>

#include <engines/simulation/vxEngine.h>

#include <mmedia/values/vxAppearance.h>

namespace rovan
{

/// Tells the simulation engine what the objects of a machine are.
class vxDemsaMkdObjectConverter
{
public:
    using Node = demsa::vxMachineItemNode;

    explicit vxDemsaMkdObjectConverter(demsa::vxNodeFactory& factory) : m_factory(factory) {}

    /// @param former that the object has had. It stays, with all that is known of it, if it is of the right kind
    /// @param guidesWire a head of an eroding machine names it as the one at the other end
    /// @returns invalid for what the engine needn't know: fixtures and tail stocks, what shows toolpaths or uncut
    /// stocks, and of stocks and parts what isn't wanted now
    [[nodiscard]] Node Convert(const mkdKinematicObject& object, const Node& former, bool guidesWire) const;

    /// Has the engine draw a part in these colours. Not for tools.
    void SetLook(const Node& node, const mmedia::vxAppearance& look) const;

    bool isCuttingDisabled = true; ///< then the engine has parts, else the stocks that they are cut from
    bool tellsOfToolParts = false; ///< when a tool touches something
    bool showsEdges = false;
    float edgeSize = 1;

private:
    [[nodiscard]] std::optional<demsa::NodeType> GetNodeType(const mkdKinematicObject& object, bool guidesWire) const;
    void Fill(const Node& node, const mkdKinematicObject& object) const;

    demsa::vxNodeFactory& m_factory;
};

/// How the engine is to use a tool.
[[nodiscard]] demsa::vxSimulationTool::Usage GetToolUsage(const cadcam::vxTool& tool);

} // namespace rovan
