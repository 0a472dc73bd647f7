#pragma once

#include <rovan/machine/model/mkdPolygonalGeometry.h>

namespace rovan
{

/// The material as it was before the first cut.
class ROVAN_API mkdInitialStock final
    : public mkdKind<mkdInitialStock, mkdObjectType::InitialStock, mkdPolygonalGeometry>
{
public:
    mkdInitialStock(misc::vxstring name, const Mesh& mesh, misc::vxstring fileName, Units units)
        : mkdKind(std::move(name), mesh, std::move(fileName), units)
    {
    }
};

} // namespace rovan
