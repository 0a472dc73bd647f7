#pragma once

#include <rovan/machine/model/ToolPartDisplays.h>
#include <rovan/machine/model/mkdKinematicTree.h>

#include <map>

namespace rovan
{

/// What a tree knows of an object by its name.
struct ROVAN_API vxMapValue
{
    using dicts = mkdObjectType;
    using toolComponents = ToolPartDisplays::Part;

    mkdObjectType type{};
    mkdKinematicTree::Position position;
};

/// In the order of the names' characters, capitals first.
using vxNameMap = std::map<misc::vxstring, vxMapValue>;

} // namespace rovan
