#pragma once

#include <mmedia/actions/viewactions.h>

#include <vector>

namespace mmedia
{
class duZACommandBuilder;
}
namespace rovan
{
class PictureHost;
}

using mmedia::ViewAction;

/// What users can do in the picture: move the view, and work with the machine.
[[nodiscard]] const std::vector<ViewAction>& GetViewActions();

/// The commands for work with the machine.
/// @param host outlives them
void AddMachineCommands(mmedia::duZACommandBuilder& commands, rovan::PictureHost& host);
