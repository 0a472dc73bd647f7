/*
 * A concrete kind of geometry: mkdKind supplies type, visiting and cloning, and mkdDynamicGeometry
 * a version that rises with each new mesh.
 */
#pragma once

#include <rovan/machine/model/mkdDynamicGeometry.h>

namespace rovan
{

/// Holds the workpiece.
class ROVAN_API mkdFixture final : public mkdKind<mkdFixture, mkdObjectType::Fixture, mkdDynamicGeometry>
{
public:
    mkdFixture(misc::vxstring name, const Mesh& mesh, misc::vxstring fileName, Units units)
        : mkdKind(std::move(name), mesh, std::move(fileName), units)
    {
    }
};

} // namespace rovan
