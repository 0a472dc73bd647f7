/*
 * Moves the axes of a node tree, cuts stocks on the way and gathers what touches. MoveAxes looks
 * up the axes once, has CutOnWay go there in small steps, then sets the exact end values and looks
 * for contacts last. Global matrices follow from the axis values, so Place has to run after
 * SetAxisValue before they are read. While cutting is enabled, contacts between a tool and a stock
 * come from the cuts themselves; the remaining pairs go to m_check.
 */
#include <engines/simulation/vxEngine.h>

#include <engines/collision/rigidframes.h>

#include <cadcam/tools/queries/vxToolTypes.h>
#include <cadcam/values/vectors.h>

#include <misc/core/Attempts.h>

#include <algorithm>
#include <cmath>

namespace demsa
{
namespace
{

/// The line about which an axis can turn the stock; nothing when that isn't along one of its coordinates.
std::optional<CutStock::Spindle> FindSpindle(const Node& stock)
{
    // A cosine, as the direction has length 1: 0.9999 allows a lean of about 0.8 degrees.
    constexpr float Aligned = 0.9999F;
    const Node* turning = stock.parent;
    // The nearest rotation axis above the stock decides; if that one is askew, those further up
    // are not tried.
    while (turning != nullptr && turning->type != NodeType::RotationAxis)
        turning = turning->parent;
    if (turning == nullptr)
        return {};
    // Leads from the axis's coordinates through the machine's to the stock's, in which the spindle
    // is given.
    const Matrix place = Matrix::Multiply(stock.global.GetInverse(), turning->global);
    Point direction = turning->axis.direction;
    direction.Transform(place, true);
    CutStock::Spindle spindle;
    spindle.centre = turning->axis.centre;
    spindle.centre.Transform(place);
    // The sign doesn't matter, and with length 1 no more than one coordinate can pass the limit.
    for (std::size_t axis = 0; axis < cadcam::Axes<Point>.size(); ++axis)
        if (std::abs(direction.*cadcam::Axes<Point>[axis]) > Aligned)
        {
            spindle.axis = static_cast<std::uint32_t>(axis);
            return spindle;
        }
    return {};
}

} // namespace

misc::vxAutoPointer<vxEngine> CreateEngine(const vxStartupInfo& info)
{
    return misc::MakeAutoPointer<vxEngine>(info);
}

vxEngine::vxEngine(const vxStartupInfo& info)
{
    m_options.SetCollisionTolerance(info.collisionTolerance);
    m_options.SetCollisionCheckingEnabled(info.isCollisionCheckingEnabled);
    m_options.SetReflectionTextureMode(info.reflectionTextureMode);
    m_options.SetCuttingEnabled(info.isCuttingEnabled);
}

template <class Condition>
vxMachineItemNode vxEngine::Find(const Condition& isWanted) const
{
    std::shared_ptr<Node> found;
    if (m_root.IsValidHandle())
        m_root.GetPImpl()->Visit(
            [&](Node& node)
            {
                // The visit goes on after a match, so without the null test a later node of the
                // same name would replace the first.
                if (found == nullptr && isWanted(node))
                    found = node.shared_from_this();
            });
    return vxMachineItemNode(found);
}

vxMachineItemNode vxEngine::FindNodeByName(const misc::vxstring& name) const
{
    return Find([&](const Node& node) { return node.name == name; });
}

vxMachineItemNode vxEngine::FindNodeById(std::int32_t id) const
{
    return Find([&](const Node& node) { return node.id == id; });
}

PairCheck::Nodes vxEngine::ListNodes() const
{
    PairCheck::Nodes nodes;
    if (m_root.IsValidHandle())
        m_root.GetPImpl()->Visit([&](Node& node) { nodes.emplace(node.id, node.shared_from_this()); });
    return nodes;
}

void vxEngine::CommitTreeEdit()
{
    Place();
}

void vxEngine::Place()
{
    if (!m_root.IsValidHandle())
        return;
    Node& root = *m_root.GetPImpl();
    root.Place();
    // Wires come last because they depend on where the guides at both ends have got to.
    StretchWires(root);
}

vxEngine::Motions vxEngine::FindAxes(std::span<const AxisValue> values) const
{
    const PairCheck::Nodes nodes = ListNodes();
    Motions motions;
    // Ids that are unknown or belong to something other than an axis are passed over silently.
    for (const auto& [id, value] : values)
        if (const auto found = nodes.find(id); found != nodes.end() && found->second->IsAxis())
            motions.push_back({found->second, value});
    return motions;
}

void vxEngine::SetAxesValues(std::span<const AxisValue> values)
{
    SetAxesValues(FindAxes(values));
}

void vxEngine::SetAxesValues(const Motions& motions)
{
    // All values are set before the one call of Place, so the tree is placed once for however many
    // axes.
    for (const auto& [axis, value] : motions)
        axis->SetAxisValue(value);
    Place();
    if (m_options.GetSynchronizeVisualAxis())
        RefreshVisualization();
}

vxCollisionReport vxEngine::MoveAxes(std::span<const AxisValue> values)
{
    const Motions motions = FindAxes(values);
    // A failed cut must not keep the axes from their goal, so its error is held until they are
    // there. When Finish raises it, no collision check follows.
    misc::Attempts attempts;
    if (m_options.GetCuttingEnabled() && !m_isEditing)
        attempts.Try([&] { CutOnWay(motions); });
    // Adding up steps can leave rounding errors, so the exact goals are set here. After a jump or
    // without cutting this is the whole move.
    SetAxesValues(motions);
    attempts.Finish();
    return m_options.GetCollisionCheckingEnabled() ? CheckCollisions() : vxCollisionReport();
}

std::vector<vxEngine::Way> vxEngine::ListWays() const
{
    std::vector<Node*> tools;
    std::vector<Node*> stocks;
    if (m_root.IsValidHandle())
        m_root.GetPImpl()->Visit(
            [&](Node& node)
            {
                if (node.tool)
                    tools.push_back(&node);
                else if (node.stock != nullptr)
                    stocks.push_back(&node);
            });
    std::vector<Way> ways;
    for (Node* const stock : stocks)
        for (Node* const tool : tools)
        {
            const bool isStanding = tool->tool->usage == vxSimulationTool::Standing ||
                                    cadcam::vxToolTypes::IsTurningTool(*tool->tool->tool);
            // The frame is the tool's place before the move, so the ways have to be listed before
            // any axis gets a new value.
            ways.push_back({tool,
                            stock,
                            isStanding ? FindSpindle(*stock) : std::nullopt,
                            FrameRelativeTo(stock->global, tool->global)});
        }
    return ways;
}

/// Cuts go straight from place to place, so where an axis turns, there is one about each degree.
/// @returns 0 for a jump
std::size_t vxEngine::CountPieces(const Motions& motions) const
{
    float angle = 0;
    float length = 0;
    for (const auto& [axis, value] : motions)
    {
        // The longest motion of each kind counts, not the sum: two axes that turn by 30 and 45
        // degrees together give 45.
        float& longest = axis->type == NodeType::RotationAxis ? angle : length;
        longest = std::max(longest, std::abs(value - axis->axis.value));
    }
    // A move of exactly the limit still cuts.
    if (angle > m_options.GetMaxMoveAngle() || length > m_options.GetMaxMoveLength())
        return 0;
    // Rounding up keeps each piece within one degree: 2.3 degrees make 3 pieces. A move without
    // turning has angle 0 and makes 1.
    return std::max<std::size_t>(1, static_cast<std::size_t>(std::ceil(angle)));
}

void vxEngine::CutOnWay(const Motions& motions)
{
    std::vector<Way> ways = ListWays();
    const std::size_t pieceCount = ways.empty() ? 0 : CountPieces(motions);
    if (pieceCount == 0)
        return;
    Motions steps = motions;
    // From here on the value is a step and no longer a goal: from 10 to 16 degrees in 6 pieces, it
    // is 1.
    for (auto& [axis, value] : steps)
        value = (value - axis->axis.value) / static_cast<float>(pieceCount);
    misc::Attempts attempts; // the other stocks are cut also when one can't be
    for (std::size_t piece = 0; piece < pieceCount; ++piece)
    {
        for (const auto& [axis, step] : steps)
            axis->SetAxisValue(axis->axis.value + step);
        Place();
        for (Way& way : ways)
        {
            // Seen from the stock, it makes no difference whether the tool or the stock moves. The
            // end of this piece is kept as the start of the next, so the pieces join without gaps.
            const vxRigidFrame to = FrameRelativeTo(way.stock->global, way.tool->global);
            const vxRigidFrame from = std::exchange(way.from, to);
            const CutStock::Spindle* const spindle = way.spindle ? &*way.spindle : nullptr;
            // A tool that moves along with the stock has equal frames and cuts nothing.
            if (!AreFramesEqual(from, to))
                attempts.Try([&] { way.stock->stock->Cut(way.tool->id, *way.tool->tool, from, to, spindle); });
        }
    }
    attempts.Finish();
}

vxCollisionReport vxEngine::CheckCollisions()
{
    if (m_isEditing)
        return {};
    const PairCheck::Nodes nodes = ListNodes();
    // A copy, because pairs that the cuts answer for are taken out below, while AddContacts and
    // later checks still need them in m_pairs.
    PairCheck::Pairs pairs = m_pairs;
    vxCollisionReport report;
    for (const auto& [id, node] : nodes)
        if (m_options.GetCuttingEnabled() && node->stock != nullptr)
        {
            const auto isCutting = [&](const auto& pair)
            {
                // The stock can be on either side of a pair, so the tool is looked for on the
                // other. Pairs without this stock are turned down in the next line.
                const auto tool = nodes.find(pair.first == id ? pair.second : pair.first);
                return (pair.first == id || pair.second == id) && tool != nodes.end() && tool->second->tool;
            };
            // A stock that is paired with no tool isn't asked, and its contacts stay where they
            // are.
            if (std::erase_if(pairs, isCutting) > 0)
                AddContacts(*node, report);
        }
    std::ranges::move(m_check.Check(pairs, nodes, m_options), std::back_inserter(report));
    return report;
}

void vxEngine::AddContacts(const Node& stock, vxCollisionReport& report) const
{
    for (const auto& [tool, parts] : stock.stock->TakeContacts())
        if (m_pairs.contains(std::minmax({tool, stock.id})))
            report.push_back({.firstNode = tool, .secondNode = stock.id, .firstParts = parts});
}

void vxEngine::Clear()
{
    // Marks the whole tree as removed, so handles that others still hold become invalid. The
    // factory goes on counting, so new nodes don't get old ids.
    m_root.RemoveNode();
    m_root = {};
    m_pairs.clear();
}

void vxEngine::RefreshVisualization()
{
    if (m_root.IsValidHandle())
        m_root.GetPImpl()->Visit([](Node& node) { node.visual = node.global; });
}

} // namespace demsa
