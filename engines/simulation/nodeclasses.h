#pragma once

#include <engines/simulation/vxMachineItemNode.h>

#include <cadcam/values/BoundingBox.h>

/// Handles that know what their part is. Each is made from any other handle, which must mean a part of that kind or be
/// invalid.
namespace demsa
{

/// Can be seen.
class vxGeometryNode : public vxMachineItemNode
{
public:
    vxGeometryNode(const vxMachineItemNode& node)
        : vxMachineItemNode(Cast(
              node,
              {NodeType::MachineGeometry, NodeType::Stock, NodeType::Tool, NodeType::WireGuide, NodeType::WireTool},
              u"GeometryNode"))
    {
    }

    /// The box has the machine's coordinates.
    [[nodiscard]] cadcam::vx3dBoundingBox<float> GetGlobalBoundingBox() const;
    [[nodiscard]] const vxDisplayInfo& GetDisplayInfo() const { return Read().display; }
    void SetDisplayInfo(const vxDisplayInfo& display) const
    {
        Change([&](Node& node) { node.display = display; });
    }

protected:
    /// Gives it another shape.
    template <class Edit>
    void Reshape(const Edit& edit) const
    {
        Change(
            [&](Node& node)
            {
                edit(node);
                ++node.shapeVersion;
            });
    }
};

class vxMachineGeometryNode : public vxGeometryNode
{
public:
    vxMachineGeometryNode(const vxMachineItemNode& node)
        : vxGeometryNode(Cast(node, {NodeType::MachineGeometry, NodeType::WireGuide}, u"MachineGeometryNode"))
    {
    }

    /// They make one part together.
    void SetMeshes(const std::vector<Mesh>& meshes) const;
};

/// Holds one end of a wire.
class vxWireGuideNode final : public vxMachineGeometryNode
{
public:
    vxWireGuideNode(const vxMachineItemNode& node)
        : vxMachineGeometryNode(Cast(node, {NodeType::WireGuide}, u"WireGuideNode"))
    {
    }

    /// The partner is the head to which the wire leads that this one carries.
    void SetPartner(const vxMachineItemNode& partner) const
    {
        Change([&](Node& node) { node.partner = partner.GetPImpl(); });
    }
};

/// Material that tools cut.
class vxStockNode final : public vxGeometryNode
{
public:
    vxStockNode(const vxMachineItemNode& node) : vxGeometryNode(Cast(node, {NodeType::Stock}, u"StockNode")) {}

    /// A new stock, of which nothing has been cut. The one that it has stays as it is.
    void SetStockMesh(const Mesh& mesh) const
    {
        if (Read().stock == nullptr || Read().stock->GetUncutMesh() != mesh)
            Reshape([&](Node& node) { node.stock = std::make_unique<CutStock>(mesh); });
    }
    void RemoveStock() const
    {
        Reshape([](Node& node) { node.stock.reset(); });
    }
    void ResetToInitialStock() const
    {
        if (Read().stock != nullptr)
            Reshape([](Node& node) { node.stock->Reset(); });
    }
    /// Goes on with what tools have left of the other one, if both were the same at first. That may be removed by now.
    void TakeOverCuts(const vxMachineItemNode& other) const
    {
        const std::shared_ptr<Node>& from = other.GetPImpl();
        if (Read().stock != nullptr && from != nullptr && from->stock != nullptr &&
            from->stock->GetUncutMesh() == Read().stock->GetUncutMesh())
            Reshape([&](Node& node) { node.stock = std::move(from->stock); });
    }
    /// What is left of it; null without a stock.
    [[nodiscard]] Mesh GetStockMesh() const { return Read().stock != nullptr ? Read().stock->GetMesh() : Mesh(); }
};

class vxToolNode : public vxGeometryNode
{
public:
    vxToolNode(const vxMachineItemNode& node)
        : vxGeometryNode(Cast(node, {NodeType::Tool, NodeType::WireTool}, u"ToolNode"))
    {
    }

    void SetTool(const vxSimulationTool& tool) const
    {
        Reshape([&](Node& node) { node.tool = tool; });
    }
    void ClearTools() const
    {
        Reshape([](Node& node) { node.tool.reset(); });
    }
    [[nodiscard]] const std::optional<vxSimulationTool>& GetTool() const { return Read().tool; }

    // Whether reports say which parts of it have touched something.

    void EnableToolComponentCollisionDetection() const
    {
        Change([](Node& node) { node.tellsOfComponents = true; });
    }
    void DisableToolComponentCollisionDetection() const
    {
        Change([](Node& node) { node.tellsOfComponents = false; });
    }
    [[nodiscard]] bool IsToolComponentCollisionDetectionEnabled() const { return Read().tellsOfComponents; }
};

/// Reaches from the guide that carries it to the other one.
class vxWireToolNode final : public vxToolNode
{
public:
    vxWireToolNode(const vxMachineItemNode& node) : vxToolNode(Cast(node, {NodeType::WireTool}, u"WireToolNode")) {}
};

class vxTransformationNode final : public vxMachineItemNode
{
public:
    vxTransformationNode(const vxMachineItemNode& node)
        : vxMachineItemNode(Cast(node, {NodeType::Transformation}, u"TransformationNode"))
    {
    }
};

class vxAxisNode : public vxMachineItemNode
{
public:
    vxAxisNode(const vxMachineItemNode& node)
        : vxMachineItemNode(Cast(node, {NodeType::RotationAxis, NodeType::TranslationAxis}, u"AxisNode"))
    {
    }

    /// @param direction of length 1
    void SetAxis(const Point& direction) const
    {
        Edit([&](vxAxisMotion& axis) { axis.direction = direction; });
    }
    void SetMinValue(float value) const
    {
        Edit([&](vxAxisMotion& axis) { axis.minimum = value; });
    }
    void SetMaxValue(float value) const
    {
        Edit([&](vxAxisMotion& axis) { axis.maximum = value; });
    }
    void SetInitialValue(float value) const
    {
        Edit([&](vxAxisMotion& axis) { axis.initialValue = value; });
    }
    /// Degrees or a length.
    void SetValue(float value) const
    {
        Edit([&](vxAxisMotion& axis) { axis.value = value; });
    }
    [[nodiscard]] float GetValue() const { return Read().axis.value; }
    [[nodiscard]] const vxAxisMotion& GetMotion() const { return Read().axis; }

protected:
    template <class Change>
    void Edit(const Change& change) const
    {
        vxMachineItemNode::Change(
            [&](Node& node)
            {
                change(node.axis);
                node.SetAxisValue(node.axis.value);
                node.Place();
            });
    }
};

class vxRotationAxisNode final : public vxAxisNode
{
public:
    vxRotationAxisNode(const vxMachineItemNode& node)
        : vxAxisNode(Cast(node, {NodeType::RotationAxis}, u"RotationAxisNode"))
    {
    }

    /// Any point of the line about which it turns.
    void SetRotationPoint(const Point& point) const
    {
        Edit([&](vxAxisMotion& axis) { axis.centre = point; });
    }
};

class vxTranslationAxisNode final : public vxAxisNode
{
public:
    vxTranslationAxisNode(const vxMachineItemNode& node)
        : vxAxisNode(Cast(node, {NodeType::TranslationAxis}, u"TranslationAxisNode"))
    {
    }
};

} // namespace demsa
