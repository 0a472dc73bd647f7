#pragma once

#include <rovan/control/SimulationPosition.h>
#include <rovan/verification/plugin/CutBatches.h>

class vxIProgressDialogHandler;

namespace rovan
{

/// Has every move of the programme cut once and in order, wherever the simulation goes.
///
/// Going back leaves the stocks as they are. After a jump ahead, the simulation itself walks from the last place up to
/// which it was cut, and only the verification hears of that. A move is cut once it is whole, or up to where the
/// simulation stands when somebody wants to see the stock, or checks on the way.
class CutProgress
{
public:
    using Move = opCollection::vxRovanCoreMove;

    /// All live longer.
    /// @param atEnd is called when the last move of the programme has been cut
    CutProgress(VerifiedSimulation& simulation, CutStocks& stocks, CutBatches& batches, std::function<void()> atEnd)
        : m_simulation(simulation), m_stocks(stocks), m_batches(batches), m_atEnd(std::move(atEnd))
    {
    }
    CutProgress(const CutProgress&) = delete;
    CutProgress& operator=(const CutProgress&) = delete;

    /// What comes after this place is cut, what lies before it never is. The stocks are ready.
    void StartHere();
    void Forget();
    [[nodiscard]] bool IsStarted() const noexcept { return m_programme != nullptr; }

    /// Cuts up to where the simulation stands now.
    /// @throws exceptions::vxRovanException PositionChangedDuringVerification for a jump ahead within the walk
    void Follow();
    /// The stocks are wanted as they are now.
    /// @returns whether one has changed
    bool ExecuteCuts();
    /// For a move that the programme doesn't have, which the machine has just made. A phantom move only finishes what
    /// waits.
    /// @param start where the axes of the operation stood before
    void CutHostMove(const Move& start, const Move& move);

    /// The simulation walks to where it stands.
    [[nodiscard]] bool IsCatchingUp() const noexcept { return m_walk != nullptr; }
    /// The place has no operation while nothing is followed.
    [[nodiscard]] opCollection::MovePlace GetLastWholeMove() const;

    /// Has cuts named by the numbers that the host has given the operations, not by their order.
    void SetUsesOperationNumbers(bool uses) noexcept { m_usesOperationNumbers = uses; }

private:
    class Walk;

    [[nodiscard]] bool IsFollowing() const;
    [[nodiscard]] bool IsCutUpTo(const SimulationPosition& position) const noexcept;
    [[nodiscard]] bool IsNext(const SimulationPosition& position) const noexcept;
    [[nodiscard]] std::uint32_t GetReachedNumber() const noexcept
    {
        return m_reached.move.IsEnd() ? 0 : m_reached.move->GetNciNr();
    }

    void PlaceTools(const opCollection::vxRovanCoreOperation& operation);
    void PlaceToolsWhereCutsEnd();
    [[nodiscard]] bool IsMachineAt(const SimulationPosition& position) const;
    void Step(const SimulationPosition& position);
    void CutPiece();
    void CutTo(const SimulationPosition& position);
    void Reach(const SimulationPosition& position);
    void BeginOperation();
    void SendSpindleModes(const opCollection::vxRovanCoreOperation& operation);
    void CutMove(const vxRovanVerification::Step& step);
    void CutWay(const Move& start, const Move& end);
    [[nodiscard]] bool IsWithinArc() const;
    void FinishMove(bool endsOperation);
    void NoteLostCuts();
    void WarnOfLostCuts();
    void SortOutChunks();
    void FinishProgramme();

    void CatchUp(const SimulationPosition& position);
    void WalkTo(const SimulationPosition& position, vxIProgressDialogHandler* progress);

    VerifiedSimulation& m_simulation;
    CutStocks& m_stocks;
    CutBatches& m_batches;
    const std::function<void()> m_atEnd;
    bool m_usesOperationNumbers = false;

    std::shared_ptr<const opCollection::vxRovanOperationListImpl> m_programme; ///< null while nothing is followed
    SimulationPosition m_reached;                                              ///< up to where the stocks are cut
    std::uint32_t m_startCount = 0; ///< tells whether a handler has begun something else
    bool m_areToolsAway = false;    ///< a move of the host has been cut, and the programme hasn't gone on since
    const opCollection::vxRovanCoreOperation* m_spindlesOf = nullptr; ///< the stocks turn as this one says
    Walk* m_walk = nullptr;                                           ///< while the simulation catches up
    std::deque<std::uint32_t> m_lostCuts; ///< operations of which nobody has heard yet that much is lost
};

} // namespace rovan
