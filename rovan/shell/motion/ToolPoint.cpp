#include <rovan/shell/motion/ToolPoint.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

ToolPoint::Setting ToolPoint::GetCurrentRTCPModeSetting() const
{
    ThrowNotBuilt();
}

void ToolPoint::DisableRTCPSetting(const opCollection::CoreMoves::Position& /*move*/)
{
    ThrowNotBuilt();
}

void ToolPoint::ResetRTCPStatus()
{
    ThrowNotBuilt();
}

void ToolPoint::SynchronizeRTCP()
{
    ThrowNotBuilt();
}

void ToolPoint::Keep(const opCollection::MovePlace& /*previous*/, const opCollection::MovePlace& /*next*/,
                     Core::Move& /*partialMove*/)
{
    ThrowNotBuilt();
}

void ToolPoint::Forget() {}

} // namespace shell
