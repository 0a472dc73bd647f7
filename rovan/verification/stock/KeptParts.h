#pragma once

#include <rovan/verification/VerifiedSimulation.h>

#include <engines/verifier/vxRovanVerifier.h>

namespace rovan
{

/// Which pieces stay when a stock falls apart, as the programme says in its moves.
class KeptParts
{
public:
    using Move = opCollection::vxRovanCoreMove;
    using Points = std::vector<cadcam::vxTPoint3d<float>>;

    /// Moves that say so one after the other add to each other.
    /// @param isPartial the move ends on its way, and says nothing yet
    void Note(const VerifiedSimulation& simulation, const Move& move, bool isPartial, const misc::vxstring& stockName);

    /// Whether the last move has said so.
    [[nodiscard]] bool AreWaiting() const noexcept { return m_hasNewPersistent || !m_current.empty(); }

    /// Whether they belong to this stock for sure, and not to any that has them.
    [[nodiscard]] bool AreNamed() const noexcept { return m_areNamed; }

    /// Removes all other pieces: now, and of those that are to stay for good also when later cuts divide the stock.
    /// @throws misc::vxException when none of the stock lies where it is to be kept
    void Apply(VerifiedSimulation& simulation, vxRovanVerifier& verifier);

    /// The operation has changed. What was said for good stays.
    void BeginOperation();

private:
    bool Note(const vxEnrichedPostedMove& move, const misc::vxstring& stockName);

    Points m_current;
    Points m_persistent;
    bool m_hasNewPersistent = false;
    bool m_areNamed = false;
};

} // namespace rovan
