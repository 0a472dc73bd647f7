#pragma once

#include <cadcam/errors/raising.h>
#include <cadcam/solids/vxContourTurningSolidDefinition.h>
#include <cadcam/solids/vxExtrudedSolidDefinition.h>
#include <cadcam/solids/vxMeshSolidDefinition.h>
#include <cadcam/solids/vxRevolvedSolidDefinition.h>
#include <cadcam/solids/vxTurningSolidDefinition.h>
#include <cadcam/solids/vxWireSolidDefinition.h>
#include <cadcam/values/kindcases.h>

namespace cadcam
{

/// Calls the case for what the solid is.
///
///     return VisitSolid(
///         solid,
///         [](const vxRevolvedSolidDefinition& revolved) { return revolved.GetMaxRadius(); },
///         [](const vxSolidDefinition&) { return 0.0; }); // all other kinds
///
/// @throws misc::vxException "Not implemented" for a kind without a case
template <class... Functions>
decltype(auto) VisitSolid(const vxSolidDefinition& solid, Functions&&... functions)
{
    // In the order of SolidKind.
    using Kinds = visiting::KindList<vxRevolvedSolidDefinition,
                                     vxExtrudedSolidDefinition,
                                     vxMeshSolidDefinition,
                                     vxTurningSolidDefinition,
                                     vxWireSolidDefinition,
                                     vxContourTurningSolidDefinition>;
    return visiting::VisitKindAt<Kinds, &ThrowNotImplemented>(
        static_cast<std::size_t>(solid.GetKind()) - 1, solid, std::forward<Functions>(functions)...);
}

} // namespace cadcam
