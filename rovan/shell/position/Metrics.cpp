#include <rovan/shell/position/Metrics.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

std::shared_ptr<vxRovanSimulationController> Metrics::GetSimulationController()
{
    ThrowNotBuilt();
}

void Metrics::Tick()
{
    ThrowNotBuilt();
}

void Metrics::SynchronizePosition()
{
    ThrowNotBuilt();
}

void Metrics::SetSimulationMetrics(Kind /*kind*/)
{
    ThrowNotBuilt();
}

void Metrics::SetSimulationSpeed(std::int16_t /*speed*/)
{
    ThrowNotBuilt();
}

void Metrics::SetTicking(bool /*isTicking*/)
{
    ThrowNotBuilt();
}

void Metrics::SetStepTimerPeriod(std::uint32_t /*period*/)
{
    ThrowNotBuilt();
}

Metrics::TimeTable Metrics::GetTimeInfoPointer()
{
    ThrowNotBuilt();
}

Metrics::MovesCache Metrics::GetSimulationMovesCache()
{
    ThrowNotBuilt();
}

double Metrics::GetSimulationProgression(const Core::Move& /*move*/, double /*fraction*/, Kind /*kind*/)
{
    ThrowNotBuilt();
}

double Metrics::GetSimulationLength()
{
    ThrowNotBuilt();
}

void Metrics::TakeProgramme()
{
    ThrowNotBuilt();
}

void Metrics::Forget()
{
    ThrowNotBuilt();
}

double Metrics::TimeAt(const Core::Move& /*move*/) const
{
    ThrowNotBuilt();
}

} // namespace shell
