#pragma once

#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <vector>

namespace tpgraphic
{

/// How wide the material is that a tool lays down in each operation of the programme; 0 where it lays none.
[[nodiscard]] std::vector<float> GetLaidWidths(const opCollection::vxRovanOperationListImpl& programme,
                                               const misc::vxstring& toolName, measures::vxUnitsFactory::Units units);

} // namespace tpgraphic
