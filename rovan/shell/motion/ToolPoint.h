#pragma once

#include <rovan/shell/core/Core.h>
#include <rovan/shell/motion/StreamArcs.h>

namespace shell
{

/// Takes the tip of the tool where it belongs within a move, of which the axes only say where it ends: along its arc
/// or, where the programme asks for that (RTCP), straight.
class ToolPoint
{
public:
    using Setting = misc::vxAutoPointer<RTCPSetting>;

    /// Both must live as long as this object.
    /// @param simulation knows how the tools are held
    ToolPoint(Core& core, rovan::VerifiedSimulation& simulation)
        : m_core(core), m_simulation(simulation), m_streamArcs(core, simulation)
    {
    }

    /// The one in force at the current move; may be null.
    [[nodiscard]] Setting GetCurrentRTCPModeSetting() const;
    /// All can be kept, until the simulation finds otherwise.
    void ResetRTCPStatus();
    /// For ways that are only looked at: calls it, and then forgets what has been found out meanwhile.
    void KeepRTCPStatus(const std::function<void()>& walk);

    /// Tells the handlers when the setting in force can't be kept.
    void WarnOfRefusal() const;

    /// To be called when the machine stands at the beginning of another operation, or has other parts.
    void SynchronizeRTCP();

    [[nodiscard]] StreamArcs& GetStreamArcs() noexcept { return m_streamArcs; }
    /// Of arcs in the current operation that can't be followed.
    [[nodiscard]] std::vector<misc::vxstring> GetArcWarnings();

    /// See SteppedSimulation::KeepToolPoint. Leaves moves of other operations as they are, since the machine has other
    /// tools now.
    void Keep(const opCollection::MovePlace& previous, const opCollection::MovePlace& next, Core::Move& partialMove);

    /// For a move of the host that follows an arc, which the programme doesn't know: the move as it is after a share of
    /// the way. Null when it goes straight. To be used while the machine has the same tools.
    [[nodiscard]] std::function<Core::Move(double share)> FollowHostArc(const Core::Move& start, const Core::Move& end);

    /// The programme has gone.
    void Forget() noexcept
    {
        m_processor.reset();
        m_wrongArcs.clear();
        m_streamArcs.Forget();
    }

private:
    using Point = vxRovanRTCPProcessor::Point;

    [[nodiscard]] Setting FindSetting(const Core::Operation& operation, std::uint32_t nciNr) const;
    [[nodiscard]] bool IsMerged(const Core::Operation& operation) const;
    [[nodiscard]] vxRovanRTCPProcessor* GetProcessor();
    [[nodiscard]] std::optional<rovan::RoundWay> FindArc(const Core::Move& previous, const Core::Move& next);
    [[nodiscard]] std::set<std::uint32_t> FindWrongArcs(const Core::Operation& operation);
    [[nodiscard]] std::optional<Point> FindTarget(const Core::Move& previous, const Core::Move& next, double completion,
                                                  bool isKept);
    void KeepOneTip(const opCollection::MovePlace& previous, const opCollection::MovePlace& next,
                    Core::Move& partialMove);
    [[nodiscard]] bool TakeTip(const Point& target, const Core::Move& previous, const Core::Move& next,
                               Core::Move& place) const;

    Core& m_core;
    rovan::VerifiedSimulation& m_simulation;
    vxRovanRTCPProcessor::Ends m_ends;                 ///< of the current operation, as the next
    std::unique_ptr<vxRovanRTCPProcessor> m_processor; ///< null until something is to be kept
    std::map<std::size_t, std::set<std::uint32_t>>
        m_wrongArcs; ///< by the index of each operation that has been looked at
    StreamArcs m_streamArcs;
};

} // namespace shell
