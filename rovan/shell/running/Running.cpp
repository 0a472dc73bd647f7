#include <rovan/shell/running/Running.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

void Running::RunSimulation(bool /*stopsAtProgramStops*/)
{
    ThrowNotBuilt();
}

void Running::PauseSimulation()
{
    ThrowNotBuilt();
}

void Running::RestartSimulation()
{
    ThrowNotBuilt();
}

void Running::GoToProgrammeInitialPosition()
{
    ThrowNotBuilt();
}

void Running::AnnounceLoadWarnings()
{
    ThrowNotBuilt();
}

} // namespace shell
