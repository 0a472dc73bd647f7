#pragma once

#include <rovan/verification/plugin/CutStocks.h>

#include <platform/WindowTimer.h>

#include <optional>

namespace rovan
{

/// Lets pieces that were taken out of the stocks fall away, bit by bit, while the host handles its messages.
class ChunkAnimation
{
public:
    /// Both live longer.
    ChunkAnimation(VerifiedSimulation& simulation, CutStocks& stocks) : m_simulation(simulation), m_stocks(stocks) {}

    /// Goes on until all have fallen. The calling thread does it.
    void Start();

private:
    /// Nobody sees the window: it has the timer's messages come to this thread.
    struct Clock
    {
        explicit Clock(ChunkAnimation& animation);

        platform::MessageWindow window;
        platform::WindowTimer timer;
    };

    void Advance();

    VerifiedSimulation& m_simulation;
    CutStocks& m_stocks;
    std::optional<Clock> m_clock;
};

} // namespace rovan
