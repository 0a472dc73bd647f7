#include <rovan/shell/position/Metrics.h>

#include <rovan/control/modes/vxRovanLengthBasedMode.h>
#include <rovan/control/modes/vxRovanMoveBasedMode.h>
#include <rovan/control/modes/vxRovanTimeBasedMode.h>
#include <rovan/errors/vxRovanException.h>
#include <rovan/shell/core/notbuilt.h>

namespace shell
{

std::shared_ptr<vxRovanSimulationController> Metrics::GetSimulationController()
{
    if (!m_core.controller)
        m_core.controller = MakeController(m_core.settings.metrics);
    return m_core.controller;
}

std::shared_ptr<vxRovanSimulationController> Metrics::MakeController(Kind kind) const
{
    switch (kind)
    {
    case Kind::MoveBased:
        return std::make_shared<vxRovanMoveBasedMode>(m_core.simulation);
    case Kind::TimeBased:
        return std::make_shared<vxRovanTimeBasedMode>(m_core.simulation);
    case Kind::LengthBased:
        return std::make_shared<vxRovanLengthBasedMode>(m_core.simulation);
    }
    throw exceptions::vxRovanException(0, u"Unknown simulation metrics, please revisit code");
}

void Metrics::Tick()
{
    GetSimulationController()->Tick();
}

void Metrics::SetSimulationMetrics(Kind /*kind*/)
{
    ThrowNotBuilt();
}

void Metrics::SetSimulationSpeed(std::int16_t /*speed*/)
{
    ThrowNotBuilt();
}

void Metrics::SetTicking(bool isTicking)
{
    if (isTicking)
        m_timer.Resume();
    else
        m_timer.Suspend();
}

void Metrics::SetStepTimerPeriod(std::uint32_t period)
{
    m_timer.SetPeriod(period);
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
    m_times = {};
    m_lengths = {};
}

double Metrics::TimeAt(const Core::Move& /*move*/) const
{
    ThrowNotBuilt();
}

} // namespace shell
