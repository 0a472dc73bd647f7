/*
 * A window timer steps the falling chunks of all stocks about every 17 ms and has the picture
 * updated, until a step finds nothing moving and drops the clock.
 */
#include <rovan/verification/plugin/ChunkAnimation.h>

namespace rovan
{

ChunkAnimation::Clock::Clock(ChunkAnimation& animation)
    : window(
          [&animation](const platform::Message& /*message*/)
          {
              animation.Advance();
              return 0;
          }),
      timer(window.GetHandle(), {}, std::chrono::milliseconds(17), platform::WindowTimer::Overlap::None)
{
    timer.Start();
}

void ChunkAnimation::Start()
{
    if (!m_clock)
        m_clock.emplace(*this);
}

void ChunkAnimation::Advance()
{
    bool isMoving = false;
    // The step stands before the "or": behind it, one moving stock would keep the later ones from
    // being stepped.
    m_stocks.ForEach([&](vxRovanVerification& stock) { isMoving = stock.StepChunkAnimation() || isMoving; });
    m_simulation.FlushGraphUpdates();
    if (!isMoving)
        m_clock.reset();
}

} // namespace rovan
