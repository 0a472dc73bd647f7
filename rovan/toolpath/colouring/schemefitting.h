#pragma once

#include <rovan/toolpath/settings/vxToolpathColorScheme.h>

/// Gives the colours of a scheme the values that a programme has. The colours keep their order.
namespace tpgraphic
{

/// @throws vxRovanToolpathExceptionHandler 204 for less than two
void RequireSeveralColours(const vxToolpathColorScheme& scheme);

struct ValueRange
{
    float lowest;
    float highest;
};

/// Evenly over the range, which goes on above its highest value where the steps would be smaller than the least one.
/// @throws vxRovanToolpathExceptionHandler 204 for a scheme without colours
void FitToRange(vxToolpathColorScheme& scheme, const ValueRange& range, double leastStep = 0);

/// The same; but for a range of a single value, this and the first colour are all that is left.
/// @throws vxRovanToolpathExceptionHandler 204 for a scheme without colours
void FitToRangeOrValue(vxToolpathColorScheme& scheme, const ValueRange& range);

/// Evenly to both sides of 0, which keeps its colour. When nothing changes, 0 and the first colour are left.
/// @param largest how far the values go to either side
/// @throws vxRovanToolpathExceptionHandler 204 for a scheme without colours
void FitToChanges(vxToolpathColorScheme& scheme, float largest);

} // namespace tpgraphic
