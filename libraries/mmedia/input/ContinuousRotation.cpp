/*
 * Turns a view a step further with each timer tick while its swing is enabled. Start remembers the
 * arena and resumes the timer; Stop forgets it, suspends the timer and ends the swing. Step turns
 * the view from outside and sets a flag that makes the next Tick skip its own step.
 */
#include <mmedia/input/ContinuousRotation.h>

#include <utility>

namespace mmedia
{

ContinuousRotation::ContinuousRotation(Hold hold)
    : m_hold(std::move(hold)),
      m_ticks(
          [this](const platform::Message&)
          {
              Tick();
              return 0;
          }),
      m_timer(m_ticks.GetHandle(), Period)
{
}

void ContinuousRotation::Stop(const Arena& arena)
{
    const auto stop = [](const Arena& turning)
    {
        if (!turning || !turning->IsContinuousRotationEnabled())
            return;
        turning->EnableContinuousRotation(false);
        turning->SetContinuousRotationParameter(0);
        turning->HideCenterMarkerAndDraw();
        turning->ClearSnapAxis();
    };
    if (m_arena)
        m_timer.Suspend();
    stop(std::exchange(m_arena, nullptr));
    stop(arena);
}

void ContinuousRotation::Start(const Arena& arena)
{
    if (m_arena || !arena || !arena->IsContinuousRotationEnabled())
        return;
    m_arena = arena;
    m_timer.Resume();
}

void ContinuousRotation::Step(const Arena& arena)
{
    if (!arena || !arena->IsContinuousRotationEnabled())
        return;
    m_hasStepped = true;
    arena->RotateView(0, 0, 0);
}

void ContinuousRotation::Tick()
{
    const auto hold = m_hold();
    // A copy, because the step may lead to Stop, which clears m_arena.
    const Arena arena = m_arena;
    if (!std::exchange(m_hasStepped, false) && arena && arena->IsContinuousRotationEnabled())
        arena->RotateView(0, 0, 0);
}

} // namespace mmedia
