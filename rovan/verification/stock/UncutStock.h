#pragma once

#include <rovan/verification/TargetGroup.h>
#include <rovan/verification/VerifiedSimulation.h>

namespace rovan
{

/// The shape with which a stock begins: a mesh, or a stock that was saved beside the file of one.
struct UncutStock
{
    TargetGroup::Mesh mesh; ///< null unless it has triangles
    misc::vxstring file;    ///< of vxRovanVerifier::SaveWorkpieceFile, in place of the mesh

    [[nodiscard]] bool Exists() const noexcept { return mesh || !file.empty(); }
};

/// Looks at the stock first, then at what shows how it was.
[[nodiscard]] UncutStock FindUncutStock(VerifiedSimulation& simulation, const TargetGroup& group);

} // namespace rovan
