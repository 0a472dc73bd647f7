#pragma once

#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <vector>

namespace tpgraphic
{

/// Of a mill, a drill or a wire; 0 when nobody knows.
[[nodiscard]] float GetDiameter(const vxRovanToolData& tool, measures::vxUnitsFactory::Units units);

/// How wide the material is that a tool lays down in each operation of the programme; 0 where it lays none.
[[nodiscard]] std::vector<float> GetLaidWidths(const opCollection::vxRovanOperationListImpl& programme,
                                               const misc::vxstring& toolName, measures::vxUnitsFactory::Units units);

} // namespace tpgraphic
