#pragma once

#include <rovan/machine/editing/vxRovanMDefNode.h>
#include <rovan/machine/model/ToolPartDisplays.h>
#include <rovan/machine/model/mkdObjectTypes.h>

#include <optional>

/// What the types of records stand for.
namespace rovan
{

using NodeType = vxRovanMDefNode::NodeType;

[[nodiscard]] NodeType GetNodeType(mkdObjectType type) noexcept;
/// Empty for a type without objects of its own.
[[nodiscard]] std::optional<mkdObjectType> GetObjectType(NodeType type) noexcept;
/// Empty for all but the parts of held tools.
[[nodiscard]] std::optional<ToolPartDisplays::Part> GetToolPart(NodeType type) noexcept;

} // namespace rovan
