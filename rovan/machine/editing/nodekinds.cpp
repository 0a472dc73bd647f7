/*
 * Translates between types of records and kinds of objects or parts of held tools, by searching
 * two constant tables from the top. No type stands in both tables, so at most one of GetObjectType
 * and GetToolPart has an answer. A type in neither, such as a collision check, gets an empty one
 * from both.
 */
#include <rovan/machine/editing/nodekinds.h>

#include <algorithm>
#include <utility>

namespace rovan
{
namespace
{

using Node = vxRovanMDefNode;

// Read in both directions, so a type or a kind may have one row only: of two, the lower would
// never be found.
constexpr std::pair<NodeType, mkdObjectType> Objects[] = {
    {Node::TranslationalAxis, mkdObjectType::TranslationalAxis},
    {Node::RotationalAxis, mkdObjectType::RotationalAxis},
    {Node::Geometry, mkdObjectType::PolygonalGeometry},
    {Node::Tool, mkdObjectType::HeldTool},
    {Node::CoordinateTransform, mkdObjectType::CoordinateTransform},
    {Node::Workpiece, mkdObjectType::WorkPiece},
    {Node::Stock, mkdObjectType::StockGeometry},
    {Node::Toolpath, mkdObjectType::ToolpathGeometry},
    {Node::InitialStock, mkdObjectType::InitialStock},
    {Node::Fixture, mkdObjectType::Fixture},
    {Node::MountAdapter, mkdObjectType::MountAdapter},
    {Node::RevolvingSet, mkdObjectType::RevolvingSet},
    {Node::WireEDMHead, mkdObjectType::WireEDMHead},
    {Node::TailStock, mkdObjectType::TailStock},
};

constexpr std::pair<NodeType, ToolPartDisplays::Part> ToolParts[] = {
    {Node::ToolArbor, ToolPartDisplays::Arbor},
    {Node::ToolHolder, ToolPartDisplays::Holder},
    {Node::ToolCutting, ToolPartDisplays::Cutting},
    {Node::ToolNonCutting, ToolPartDisplays::NonCutting},
};

template <class Value, std::size_t Count>
std::optional<Value> Find(const std::pair<NodeType, Value> (&table)[Count], NodeType type) noexcept
{
    const auto* const row = std::ranges::find(table, type, &std::pair<NodeType, Value>::first);
    return row != std::end(table) ? std::optional(row->second) : std::nullopt;
}

} // namespace

NodeType GetNodeType(mkdObjectType type) noexcept
{
    // Relies on the kind having a row above, so a new kind of object needs one before it is passed
    // here. HeldTool gives Tool.
    return std::ranges::find(Objects, type, &std::pair<NodeType, mkdObjectType>::second)->first;
}

std::optional<mkdObjectType> GetObjectType(NodeType type) noexcept
{
    return Find(Objects, type);
}

std::optional<ToolPartDisplays::Part> GetToolPart(NodeType type) noexcept
{
    return Find(ToolParts, type);
}

} // namespace rovan
