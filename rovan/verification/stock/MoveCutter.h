#pragma once

#include <rovan/verification/VerifiedSimulation.h>
#include <rovan/verification/stock/StockTools.h>
#include <rovan/verification/stock/WireCuts.h>

namespace rovan
{

/// Tells the verifier of a stock what the tools do in the moves of the simulation.
class MoveCutter
{
public:
    /// Where the simulation has come to.
    struct Step
    {
        opCollection::vxRovanCoreMove move;
        bool isPartial = false; ///< it ends on the way of the move
        double position = 0;    ///< see vxRovanVerifier::SetCutTag
        misc::vxstring comment;
    };

    MoveCutter(const VerifiedSimulation& simulation, vxRovanVerifier& verifier)
        : m_simulation(simulation), m_verifier(verifier), m_wires(verifier)
    {
    }

    /// Whether the step ends a piece of an arc that is cut when all of the arc has been done.
    [[nodiscard]] bool IsPieceOfArc(const Step& step) const;

    /// With all tools, from where they were before.
    void Cut(const Step& step, StockTools& tools);
    /// Makes the cuts that were held back to be joined with the next ones.
    void Flush() { m_wires.Flush(); }
    /// Drops them.
    void Forget() noexcept { m_wires.Forget(); }

    /// See vxIRovanVerification.
    void SetFindsGougesAfterFastForward(bool finds) noexcept { m_findsGougesAfterFastForward = finds; }

    /// In the last step.
    [[nodiscard]] bool HasCutThread() const noexcept { return m_hasCutThread; }
    [[nodiscard]] std::uint32_t GetCutCount() const noexcept { return m_cutCount; }

private:
    [[nodiscard]] bool CutsWholeArcs(const Step& step) const;
    void Cut(const Step& step, const StockTool& tool);

    const VerifiedSimulation& m_simulation;
    vxRovanVerifier& m_verifier;
    WireCuts m_wires;
    bool m_hasCutThread = false;
    bool m_findsGougesAfterFastForward = true;
    std::uint32_t m_cutCount = 0;
};

} // namespace rovan
