#pragma once

#include <rovan/machine/model/mkdDynamicGeometry.h>

namespace rovan
{

/// The part as it shall be in the end.
class ROVAN_API mkdWorkPiece final : public mkdKind<mkdWorkPiece, mkdObjectType::WorkPiece, mkdDynamicGeometry>
{
public:
    mkdWorkPiece(misc::vxstring name, const Mesh& mesh, misc::vxstring fileName, Units units)
        : mkdKind(std::move(name), mesh, std::move(fileName), units)
    {
    }
};

} // namespace rovan
