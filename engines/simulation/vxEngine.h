#pragma once

#include <engines/simulation/PairCheck.h>
#include <engines/simulation/nodeclasses.h>

#include <algorithm>
#include <span>

namespace demsa
{

/// What an engine begins with; see vxSimulationOptions.
struct vxStartupInfo
{
    float collisionTolerance = 0;
    bool isCollisionCheckingEnabled = true;
    std::int32_t reflectionTextureMode = 0;
    bool isCuttingEnabled = false;
};

/// Makes parts of a machine. They belong to nothing until they get a parent.
class vxNodeFactory
{
public:
    [[nodiscard]] vxMachineItemNode Create(NodeType type)
    {
        return vxMachineItemNode(std::make_shared<Node>(++m_last, type));
    }

    [[nodiscard]] vxMachineItemNode CreateRootNode() { return Create(NodeType::Root); }
    [[nodiscard]] vxMachineItemNode CreateTransformationNode() { return Create(NodeType::Transformation); }
    [[nodiscard]] vxMachineItemNode CreateTranslationAxisNode() { return Create(NodeType::TranslationAxis); }
    [[nodiscard]] vxMachineItemNode CreateRotationAxisNode() { return Create(NodeType::RotationAxis); }
    [[nodiscard]] vxMachineItemNode CreateMachineGeometryNode() { return Create(NodeType::MachineGeometry); }
    [[nodiscard]] vxMachineItemNode CreateWireGuideNode() { return Create(NodeType::WireGuide); }
    [[nodiscard]] vxMachineItemNode CreateStockNode() { return Create(NodeType::Stock); }
    [[nodiscard]] vxMachineItemNode CreateToolNode() { return Create(NodeType::Tool); }
    [[nodiscard]] vxMachineItemNode CreateWireToolNode() { return Create(NodeType::WireTool); }

private:
    std::int32_t m_last = 0;
};

/// Keeps a machine as a tree of plain parts: moves its axes, cuts its stocks, and finds what touches.
///
///     const auto engine = demsa::CreateEngine({.collisionTolerance = 0.01F});
///     vxNodeFactory& factory = engine->GetNodeFactory();
///     engine->SetRootNode(factory.CreateRootNode());
///     const vxAxisNode x = factory.CreateTranslationAxisNode();
///     x.SetAxis({1, 0, 0});
///     x.SetParentNode(engine->GetRootNode());
///     engine->MoveAxes({{{x.GetId(), 10}}});
///
/// It knows nothing of simulations. One thread at a time may use it.
class vxEngine
{
public:
    struct AxisValue
    {
        std::int32_t node;
        float value; ///< degrees or a length
    };

    explicit vxEngine(const vxStartupInfo& info);

    [[nodiscard]] const vxSimulationOptions& GetSimulationOptions() const noexcept { return m_options; }
    void SetSimulationOptions(const vxSimulationOptions& options) { m_options = options; }

    [[nodiscard]] vxNodeFactory& GetNodeFactory() noexcept { return m_factory; }
    /// Invalid until there is one.
    [[nodiscard]] const vxMachineItemNode& GetRootNode() const noexcept { return m_root; }
    void SetRootNode(const vxMachineItemNode& root) { m_root = root; }

    // Invalid when there is none.

    [[nodiscard]] vxMachineItemNode FindNodeByName(const misc::vxstring& name) const;
    [[nodiscard]] vxMachineItemNode FindNodeById(std::int32_t id) const;

    // While the tree is edited, parts may be missing, so nothing is checked and nothing is cut.

    [[nodiscard]] bool IsTreeEditOpen() const noexcept { return m_isEditing; }
    void BeginTreeEdit() noexcept { m_isEditing = true; }
    /// Has wires reach to where their guides are now.
    void CommitTreeEdit();
    void EndTreeEdit() noexcept { m_isEditing = false; }

    /// Goes there on a straight way of all axes: tools cut what they meet, if that is enabled.
    /// @returns what touches at its end, and which parts of tools touched stocks on the way that they can't cut;
    /// nothing unless checks are enabled
    /// @throws misc::vxException for a stock that can't be cut, once, when the axes are there
    vxCollisionReport MoveAxes(std::span<const AxisValue> values);
    /// The same without a way between, and without looking for anything.
    void SetAxesValues(std::span<const AxisValue> values);

    /// What touches now, and comes too near.
    [[nodiscard]] vxCollisionReport CheckCollisions();
    void AddCollisionPair(std::int32_t first, std::int32_t second) { m_pairs.insert(std::minmax({first, second})); }
    void RemoveCollisionPairs() { m_pairs.clear(); }

    void Clear();
    /// Has pictures show all parts where they are now.
    void RefreshVisualization();

private:
    /// An axis that is to go somewhere.
    struct Motion
    {
        std::shared_ptr<Node> axis;
        float value;
    };
    using Motions = std::vector<Motion>;

    /// A tool that may cut a stock.
    struct Way
    {
        Node* tool;
        Node* stock;
        std::optional<CutStock::Spindle> spindle;
        vxRigidFrame from; ///< as seen from the stock
    };

    template <class Condition>
    [[nodiscard]] vxMachineItemNode Find(const Condition& isWanted) const;
    [[nodiscard]] PairCheck::Nodes ListNodes() const;
    [[nodiscard]] Motions FindAxes(std::span<const AxisValue> values) const;
    [[nodiscard]] std::vector<Way> ListWays() const;
    [[nodiscard]] std::size_t CountPieces(const Motions& motions) const;
    void CutOnWay(const Motions& motions);
    void AddContacts(const Node& stock, vxCollisionReport& report) const;
    void SetAxesValues(const Motions& motions);
    void Place();

    vxSimulationOptions m_options;
    vxNodeFactory m_factory;
    vxMachineItemNode m_root;
    bool m_isEditing = false;
    PairCheck::Pairs m_pairs;
    PairCheck m_check;
};

[[nodiscard]] misc::vxAutoPointer<vxEngine> CreateEngine(const vxStartupInfo& info);

} // namespace demsa
