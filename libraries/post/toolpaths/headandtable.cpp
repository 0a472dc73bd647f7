#include <post/toolpaths/headandtable.h>

#include <post/builders/choosing.h>
#include <post/moves/limits.h>
#include <post/toolpaths/TableSides.h>
#include <post/toolpaths/finishing.h>
#include <post/toolpaths/insertedmoves.h>
#include <post/toolpaths/keeplimits.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace post
{
namespace
{

constexpr double Exactness = 1e-9; ///< of lengths and angles after some turns

/// Posts with the tool on one side after the other, until there is one on which it can stay.
class FreeAxisPoster
{
public:
    FreeAxisPoster(const SourceMoves& sources, const PoseSolver& solver, const FreeAxis& axis)
        : m_solver(solver), m_axis(axis), m_sides(solver, axis)
    {
        for (std::size_t source = 0; source < sources.moves.size(); ++source)
            m_moves.push_back(Solve(sources.moves[source], source));
    }

    [[nodiscard]] std::optional<PostedSteps> Post()
    {
        const auto beside =
            std::ranges::find_if_not(m_moves, [this](const PostedStep& move) { return m_sides.IsOnAxis(move); });
        for (const Side& side : m_sides.Order(beside != m_moves.end() ? *beside : m_moves.front()))
            if (PostOn(side))
                return std::move(m_steps);
        return {};
    }

private:
    using Side = TableSides::Side;

    /// The free axis has some angle within its limits. The others may leave only one way to hold the tool.
    [[nodiscard]] PostedStep Solve(const SourceMove& source, std::size_t index) const
    {
        auto [step, other] = m_solver.Solve(*source.move, source.notes);
        const vxQDLParam& parameters = m_solver.GetParameters();
        if (parameters.KeepsRotaryLimits() &&
            ExceedsRotaryLimitsModulo(step, m_solver.GetMachine(), parameters.angleTolForMachineLimits))
            step = std::move(other);
        step.SetSource(index);
        step.SetAngleState(AngleState::Determined);
        return step;
    }

    /// @returns false where the tool can't stay on that side
    bool PostOn(const Side& side)
    {
        if (!Link(m_moves, &side))
            return false;
        if (m_axis.HasSaw())
            if (PostedSteps before = m_steps; !Link(TurnTableInsteadOfSaw(before), nullptr))
                m_steps = std::move(before);
        UnwindAngles(m_steps);
        RetractAtLargeTurns(m_steps, m_solver);
        return KeepRotaryLimits(m_steps, m_solver);
    }

    /// @param side without one, the steps stay as they are, and all axes turn evenly between them
    bool Link(const PostedSteps& steps, const Side* side)
    {
        m_steps.clear();
        return std::ranges::all_of(steps, [&](const PostedStep& step) { return Append(step, side); });
    }

    /// With steps half way before it, until the tool stays on its path.
    bool Append(PostedStep step, const Side* side, int halvings = 0)
    {
        constexpr int MostHalvings = 16;  // by then the tool changes sides, or goes past the axis itself
        constexpr double ShortWay = 0.01; // of the slides past the axis, while the tip stays on its path
        const std::optional<PostedStep> previous = m_steps.empty() ? std::nullopt : std::optional(m_steps.back());
        if (side != nullptr ? !m_sides.Place(step, previous ? &*previous : nullptr, *side) : !m_sides.IsAllowed(step))
            return false;
        const bool isNear = !previous || IsNear(*previous, step);
        if (!isNear && halvings < MostHalvings)
        {
            PostedStep middle = MakeBlendedStep(*previous, step, 0.5, m_solver);
            if (m_axis.HasSaw())
                m_axis.TurnSawHalfWay(middle, *previous, step);
            return Append(std::move(middle), side, halvings + 1) && Append(std::move(step), side, halvings + 1);
        }
        step.SetTurnsOver(!isNear && GetLength(step.GetPoint() - previous->GetPoint()) > ShortWay);
        m_steps.push_back(std::move(step));
        return true;
    }

    [[nodiscard]] bool IsNear(const PostedStep& previous, const PostedStep& next) const noexcept
    {
        const LongestWays longest = GetLongestWays(m_solver.GetParameters(), next.IsRapid());
        return GetLength(next.GetToolpathPoint() - previous.GetToolpathPoint()) <= longest.distance &&
               GetLargestTurn(previous, next) <= longest.turn;
    }

    /// Where the tip stays in its place and only the saw turns, the saw's own axis stays as it was before, and the
    /// table turns in its stead. So it does where its axis goes through the tip.
    [[nodiscard]] PostedSteps TurnTableInsteadOfSaw(PostedSteps steps) const
    {
        constexpr std::size_t SawAxis = 2;
        for (auto first = steps.begin(); first != steps.end();)
        {
            const auto end =
                std::find_if(first, steps.end(), [&](const PostedStep& step) { return MovesAcross(*first, step); });
            const auto turnsSaw = [&](const PostedStep& step)
            { return std::abs(step.GetAngles()[SawAxis] - std::as_const(*first).GetAngles()[SawAxis]) > Exactness; };
            const bool isOnAxis = m_sides.IsOnAxis(*first);
            if (isOnAxis || std::any_of(first, end, turnsSaw))
            {
                const auto neighbour = first != steps.begin()           ? first - 1
                                       : isOnAxis && end != steps.end() ? end
                                                                        : first;
                const double angle = neighbour->GetAngles()[SawAxis];
                std::for_each(first, end, [&](PostedStep& step) { m_axis.TurnInsteadOfSaw(step, angle); });
            }
            first = end;
        }
        return steps;
    }

    /// Whether the tip is at another place, seen along the tool.
    [[nodiscard]] static bool MovesAcross(const PostedStep& from, const PostedStep& to) noexcept
    {
        const vxMachDef::Point way = to.GetToolpathPoint() - from.GetToolpathPoint();
        const vxMachDef::Point& orientation = from.GetToolOrientation();
        return GetLength(way - Dot(way, orientation) * orientation) > Exactness;
    }

    const PoseSolver& m_solver;
    const FreeAxis& m_axis;
    TableSides m_sides;
    PostedSteps m_moves; ///< of the toolpath
    PostedSteps m_steps;
};

} // namespace

std::optional<PostedSteps> PostAlongFreeAxis(const SourceMoves& sources, const PoseSolver& solver)
{
    if (sources.moves.empty() || !FindCommonOrientation(sources, solver.GetParameters().toolpathTolerance))
        return {};
    const SourceMove& start = sources.moves.front();
    const auto axis = FreeAxis::Find(solver, solver.Solve(*start.move, start.notes).front());
    if (!axis)
        return {};
    return FreeAxisPoster(sources, solver, *axis).Post();
}

PostedStep TurnFreeAxis(const PostedStep& step, const PoseSolver& solver)
{
    const auto axis = FreeAxis::Find(solver, step);
    if (!axis)
        return step;
    const TableSides sides(solver, *axis);
    for (const TableSides::Side& side : sides.Order(step))
        if (PostedStep turned = step;
            sides.Place(turned, &step, side) && IsWithinLimits(turned, solver.GetMachine(), solver.GetParameters()))
            return turned;
    return step;
}

} // namespace post
