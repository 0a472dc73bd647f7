#pragma once

#include <rovan/machine/editing/EditedSimulation.h>

/// How the parts of the machine are shown, as records say. Those of magazines aren't, nor are stocks without a
/// verifier.
///
/// Errors are vxRovanMachDefSemanticException 10 for an unknown name.
namespace rovan
{

/// Shows or hides a part.
void ApplyVisible(EditedSimulation& simulation, const vxRovanMDefNode& node);

/// Shows a part and lets it be seen through or not. A tool that can't be seen at all is hidden.
void ApplyTransparency(EditedSimulation& simulation, const vxRovanMDefNode& node);

/// Shows the part as transparent as the record says that it was defined, unless that is invisible and it is hidden.
void ResetTransparency(EditedSimulation& simulation, const vxRovanMDefNode& node);

/// How the visible parts of the housing are shown. Only what can be seen counts.
struct HousingLook
{
    bool isPartiallyVisible = false;
    bool isCompletelyTransparent = true; ///< also when nothing is visible, as is the next
    bool isCompletelyOpaque = true;
};
[[nodiscard]] HousingLook GetHousingLook(const EditedSimulation& simulation);

} // namespace rovan
