#pragma once

#include <rovan/operations/moves/ReferenceStreamLocation.h>
#include <rovan/shell/motion/tooltips.h>

#include <map>
#include <set>

namespace shell
{

/// Keeps tools on their ways where several streams work side by side: on the arcs of their own streams, and on the
/// lines on which these keep their tips (RTCP).
class StreamArcs
{
public:
    /// Both must live as long as this object.
    StreamArcs(const Core& core, rovan::VerifiedSimulation& simulation) : m_core(core), m_simulation(simulation) {}

    /// Where other streams end moves on the way, the merged moves end where the axes are when they go evenly: they are
    /// taken onto the arc or the line, and rotary axes that turn the short way round onto that. To be called when the
    /// machine holds the tools of the operation.
    /// @returns whether the operation begins elsewhere now
    [[nodiscard]] bool Bend(Core::Operation& operation);
    /// Warns of arcs in the operation that can't be followed.
    [[nodiscard]] std::vector<misc::vxstring> GetWarnings(const Core::Operation& operation) const;

    /// Takes the tools onto their arcs within a move of the current operation. Lines are left to ToolPoint.
    void Follow(const Core::Move& previous, const Core::Move& next, Core::Move& partialMove);

    /// The machine has other parts.
    void ForgetTools() noexcept { m_works.clear(); }
    /// The programme has gone.
    void Forget() noexcept;

private:
    struct Work
    {
        vxRovanRTCPProcessor::Ends ends;
        vxRovanRTCPProcessor processor;
    };
    struct ToolArc
    {
        const Work* work = nullptr;
        const opCollection::ReferenceStreamLocation* location = nullptr;
        misc::vxAutoPointer<vxArcAttribute> attribute; ///< null for a line
    };

    [[nodiscard]] bool KeepsTip(const opCollection::ReferenceStreamLocation& location) const;
    [[nodiscard]] std::vector<ToolArc> FindArcs(const Core::Operation& operation, const Core::Move& move);
    [[nodiscard]] const Work* FindWork(const Core::Operation& operation, const misc::vxstring& tool);
    [[nodiscard]] std::optional<rovan::RoundWay> FindWay(const ToolArc& arc, const Core::Move& start,
                                                         const Core::Move& end, rovan::ClosedArc closed) const;
    [[nodiscard]] bool IsWrong(const Core::Operation& operation, const ToolArc& arc, const Core::Move& move) const;
    [[nodiscard]] bool TakeTo(const rovan::RoundWay::Vector& target, const Core::Operation& operation,
                              const ToolArc& arc, const Core::Move& start, const Core::Move& end,
                              Core::Move& place) const;
    void TurnShortWay(const Core::Operation& operation, Core::Move& move) const;
    [[nodiscard]] bool Bend(const Core::Operation& operation, const ToolArc& arc, Core::Move& move) const;

    const Core& m_core;
    rovan::VerifiedSimulation& m_simulation;
    std::map<misc::vxstring, Work> m_works;                     ///< by the tool, in the current operation
    std::map<std::size_t, std::set<misc::vxstring>> m_warnings; ///< by the index of each operation that has been bent
};

} // namespace shell
