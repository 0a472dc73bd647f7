#pragma once

#include <rovan/shell/core/Core.h>

#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>

#include <vector>

namespace shell
{

/// Jaws that close or open with a move, and the axes that move them.
struct JawChange
{
    using Names = std::vector<misc::vxstring>;

    vxChuckJawsStateChangeAttribute command;
    Names jaws;
    Names axes; ///< each once

    /// One by one, and not by their chuck: then they go to where the programme has them, or to the part before that.
    [[nodiscard]] bool IsNamed() const { return command.GetRevolvingSetId().empty(); }
};

/// One for each chuck. With several streams, those of all that begin a move there.
/// @throws rovan::vxRovanMachDefSemanticException 10 for jaws that the machine doesn't have
[[nodiscard]] std::vector<JawChange> FindJawChanges(const Core& core, const Core::Move& move);

/// The axes of all of them.
[[nodiscard]] JawChange::Names FindJawAxes(const Core& core, const Core::Move& move);

} // namespace shell
