#pragma once

#include <rovan/machine/model/mkdDynamicGeometry.h>

namespace rovan
{

/// Supports the free end of a turned part.
class ROVAN_API mkdTailStock final : public mkdKind<mkdTailStock, mkdObjectType::TailStock, mkdDynamicGeometry>
{
public:
    mkdTailStock(misc::vxstring name, const Mesh& mesh, misc::vxstring fileName, Units units)
        : mkdKind(std::move(name), mesh, std::move(fileName), units)
    {
    }
};

} // namespace rovan
