#include <rovan/shell/position/Navigation.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

void Navigation::SetCurrentOperation(Operation& /*operation*/, bool /*stepsOverLeadingSubMove*/)
{
    ThrowNotBuilt();
}

void Navigation::SetCurrentMove(const MovePlace& /*place*/)
{
    ThrowNotBuilt();
}

void Navigation::OnCurrentMoveChanged()
{
    ThrowNotBuilt();
}

void Navigation::HandleProgramStop()
{
    ThrowNotBuilt();
}

void Navigation::ApplyMove(const vxEnrichedPostedMove& /*move*/)
{
    ThrowNotBuilt();
}

void Navigation::GoNStepsFw(std::int32_t /*count*/)
{
    ThrowNotBuilt();
}

void Navigation::GoNStepsBk(std::int32_t /*count*/)
{
    ThrowNotBuilt();
}

void Navigation::GoToNextMove()
{
    ThrowNotBuilt();
}

void Navigation::GoToPrevMove()
{
    ThrowNotBuilt();
}

void Navigation::GoToNextOperation()
{
    ThrowNotBuilt();
}

void Navigation::GoToPrevOperation()
{
    ThrowNotBuilt();
}

bool Navigation::IsNextMoveAvailable() const
{
    ThrowNotBuilt();
}

bool Navigation::IsPrevMoveAvailable() const
{
    ThrowNotBuilt();
}

bool Navigation::IsNextOpAvailable() const
{
    ThrowNotBuilt();
}

bool Navigation::IsPrevOpAvailable() const
{
    ThrowNotBuilt();
}

void Navigation::SetCurrentMoveBySimulationProgression(double /*progression*/)
{
    ThrowNotBuilt();
}

void Navigation::SetCurrentMoveByTime(float /*time*/)
{
    ThrowNotBuilt();
}

void Navigation::MakeDetour(const std::function<void()>& /*walk*/)
{
    ThrowNotBuilt();
}

} // namespace shell
