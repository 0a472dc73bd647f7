#pragma once

#include <rovan/engine/vxDemsaPlugin.h>
#include <rovan/shell/core/Core.h>
#include <rovan/shell/core/Scope.h>

#include <misc/core/ValueScope.h>

namespace shell
{

/// While it lives, the machine is set up: limits and big turns go unreported, and the simulation engine cuts nothing.
struct [[nodiscard]] SettingUp
{
    explicit SettingUp(Core& core) : jump(*core.engine), quiet(core.isSettingUp, true) {}

    rovan::vxDemsaVisualSyncGuard jump;
    misc::ValueScope<bool> quiet;
};

/// While it lives, all objects of the machine are placed, also where only kinematic lines are in use.
[[nodiscard]] inline auto FullPoses(Core& core)
{
    const bool before = core.processor.IsUsingKinematicLines();
    core.processor.SetUseKinematicLines(false);
    return Scope([&core, before](bool /*isFailing*/) { core.processor.SetUseKinematicLines(before); });
}

/// While it lives, a check looks at all pairs.
[[nodiscard]] inline auto FullCheck(Core& core)
{
    return misc::ValueScope(core.checksFully, true);
}

} // namespace shell
