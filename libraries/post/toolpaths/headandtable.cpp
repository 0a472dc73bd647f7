#include <post/toolpaths/headandtable.h>

#include <post/moves/limits.h>
#include <post/toolpaths/TableSides.h>
#include <post/toolpaths/finishing.h>
#include <post/toolpaths/insertedmoves.h>
#include <post/toolpaths/keeplimits.h>
#include <post/vxPostException.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace post
{
namespace
{

constexpr double Exactness = 1e-9; ///< of lengths after some turns

/// Posts with the tool on one side after the other, until there is one on which it can stay.
class FreeAxisPoster
{
public:
    FreeAxisPoster(const SourceMoves& sources, const PoseSolver& solver, const FreeAxis& axis)
        : m_sources(sources),
          m_solver(solver),
          m_axis(axis),
          m_sides(solver, axis),
          m_freeSolver(MakeFreeSolver(solver))
    {
    }

    [[nodiscard]] PostedSteps Post()
    {
        for (const Side& side : m_sides.Order(FindStart()))
            if (TryPosting(side))
                return std::move(m_steps);
        // Nothing keeps all limits. If they count, it will be told which ones are exceeded.
        m_isForced = true;
        TryPosting({.kind = m_axis.IsInTable() ? Side::StandStill : Side::Anywhere});
        return std::move(m_steps);
    }

private:
    using Side = TableSides::Side;

    [[nodiscard]] const vxQDLParam& GetParameters() const noexcept { return m_solver.GetParameters(); }

    /// Looks for no angle of the free axis, which gets another one anyway.
    [[nodiscard]] static misc::vxAutoPointer<const PoseSolver> MakeFreeSolver(const PoseSolver& solver)
    {
        PostingSetup setup = solver.GetSetup();
        setup.parameters.machineLimits = vxQDLParam::NoLimits;
        return MakePoseSolver(solver.GetMachine(), setup);
    }

    /// The way in which the axes that aren't free keep their limits, as far as there is one.
    [[nodiscard]] PostedStep Solve(std::size_t source) const
    {
        auto [first, second] = m_freeSolver->Solve(*m_sources.moves[source].move, m_sources.moves[source].notes);
        PostedStep& chosen = KeepsOtherLimits(first) || !KeepsOtherLimits(second) ? first : second;
        chosen.SetSource(source);
        chosen.SetAngleState(AngleState::Determined);
        return chosen;
    }

    [[nodiscard]] bool KeepsOtherLimits(PostedStep step) const
    {
        for (std::size_t axis = 0; axis < step.GetAngles().size(); ++axis)
            if (m_axis.Moves(axis))
                step.GetAngles()[axis] = m_solver.GetMachine().GetRotaryAxes()[axis].minimum;
        return !GetParameters().KeepsRotaryLimits() ||
               !ExceedsRotaryLimitsModulo(step, m_solver.GetMachine(), GetParameters().angleTolForMachineLimits);
    }

    /// The first move that tells the sides apart.
    [[nodiscard]] PostedStep FindStart() const
    {
        for (std::size_t source = 0; source < m_sources.moves.size(); ++source)
            if (PostedStep step = Solve(source); !m_sides.IsOnAxis(step))
                return step;
        return Solve(0);
    }

    /// @returns false where the tool can't stay on that side
    bool TryPosting(const Side& side)
    {
        m_steps.clear();
        for (std::size_t source = 0; source < m_sources.moves.size(); ++source)
        {
            PostedStep step = Solve(source);
            if (!m_sides.Place(step, m_steps.empty() ? nullptr : &m_steps.back(), side) && !m_isForced)
                return false;
            if (!m_steps.empty() && !AddStepsTowards(step, &side) && !m_isForced)
                return false;
            m_steps.push_back(std::move(step));
        }
        if (m_axis.HasSaw())
            TurnTableInsteadOfSaw();
        UnwindAngles(m_steps);
        const bool isInside = TryRetracting() && KeepRotaryLimits(m_steps, m_solver);
        for (PostedStep& step : m_steps)
            step.SetPoint(SettleLockedSlides(step.GetPoint(), m_solver.GetMachine()));
        return isInside;
    }

    /// @returns false where the tool can't be drawn back far enough on that side
    /// @throws vxPostException NoRewinding when there is no other side
    bool TryRetracting()
    try
    {
        RetractAtLargeTurns(m_steps, m_solver);
        return true;
    }
    catch (const vxPostException& error)
    {
        if (error.GetErrorCode() != codes::NoRewinding || m_isForced)
            throw;
        return false;
    }

    /// Where the tip stays in its place and only the saw turns, the table turns in its stead, if the linear axes can
    /// follow. So it does where its axis goes through the tip.
    void TurnTableInsteadOfSaw()
    {
        PostedSteps turned = m_steps;
        for (std::size_t begin = 0; begin < turned.size();)
        {
            const auto moves = [&](const PostedStep& step) { return MovesAcross(turned[begin], step); };
            const auto first = turned.begin() + static_cast<std::ptrdiff_t>(begin);
            const auto end = std::find_if(first, turned.end(), moves);
            const auto getThird = [](const PostedStep& step) { return step.GetAngles()[2]; };
            const bool turnsSaw = std::any_of(first,
                                              end,
                                              [&](const PostedStep& step)
                                              { return std::abs(getThird(step) - getThird(*first)) > Exactness; });
            const bool isOnAxis = m_sides.IsOnAxis(*first);
            if (turnsSaw || isOnAxis)
            {
                const auto neighbour = begin > 0 ? first - 1 : isOnAxis && end != turned.end() ? end : first;
                const double third = getThird(*neighbour);
                std::for_each(first, end, [&](PostedStep& step) { m_axis.TurnInsteadOfSaw(step, third); });
            }
            begin = static_cast<std::size_t>(end - turned.begin());
        }
        PostedSteps before = std::exchange(m_steps, {});
        for (PostedStep& step : turned)
        {
            if (!m_steps.empty())
                AddStepsTowards(step, nullptr);
            m_steps.push_back(std::move(step));
        }
        if (!std::ranges::all_of(m_steps, [this](const PostedStep& step) { return m_sides.IsAllowed(step); }))
            m_steps = std::move(before);
    }

    /// Whether the tip is at another place, seen along the tool.
    [[nodiscard]] static bool MovesAcross(const PostedStep& from, const PostedStep& to) noexcept
    {
        const vxMachDef::Point way = to.GetToolpathPoint() - from.GetToolpathPoint();
        const vxMachDef::Point& orientation = from.GetToolOrientation();
        return GetLength(way - Dot(way, orientation) * orientation) > Exactness;
    }

    /// Adds what has to stand between the last step and the next one, half way first.
    /// @param next may change sides, where the parameters allow it: the last one before it tells which is nearer
    /// @param side without one, all axes turn evenly
    bool AddStepsTowards(PostedStep& next, const Side* side, int halvings = 0)
    {
        constexpr int MostHalvings = 40; // by then the tool changes sides on the axis
        const PostedStep previous = m_steps.back();
        if (IsNear(previous, next) || halvings == MostHalvings)
            return true;
        PostedStep middle = MakeStepBetween(previous, next, 0.5, *m_freeSolver);
        middle.SetToolpathPoint(0.5 * (previous.GetToolpathPoint() + next.GetToolpathPoint()));
        m_axis.TurnHalfWay(middle, previous, next);
        const bool isPlaced = side != nullptr && !(StaysOnPart(previous, next) && m_sides.IsAllowed(middle));
        const auto place = [&](PostedStep& step)
        { return !isPlaced || m_sides.Place(step, &m_steps.back(), *side) || m_isForced; };
        if (!place(middle) || !AddStepsTowards(middle, side, halvings + 1))
            return false;
        m_steps.push_back(std::move(middle));
        return place(next) && AddStepsTowards(next, side, halvings + 1);
    }

    /// Whether only rotary axes turn, such as those of a saw in a corner. Across the free axis it has to turn at once.
    [[nodiscard]] static bool StaysOnPart(const PostedStep& previous, const PostedStep& next) noexcept
    {
        return GetLength(next.GetToolpathPoint() - previous.GetToolpathPoint()) <= 1e-4;
    }

    [[nodiscard]] bool IsNear(const PostedStep& previous, const PostedStep& next) const noexcept
    {
        const vxQDLParam& parameters = GetParameters();
        const auto isShorter = [](double way, bool counts, double longest)
        { return !counts || !(longest > 0) || way <= longest; };
        const double way = GetLength(next.GetToolpathPoint() - previous.GetToolpathPoint());
        const double turn = GetLargestTurn(previous, next);
        // Only on the axis itself the table turns a lot all the same, and there it doesn't matter.
        if (!m_axis.HasSaw() && StaysOnPart(previous, next))
            return true;
        if (next.IsRapid())
            return isShorter(way, parameters.interpolationRapidRateDistEnable, parameters.interpolationRapidRateDist) &&
                   isShorter(turn, parameters.interpolationRapidRateStepEnable, parameters.interpolationRapidRateStep);
        return isShorter(way, parameters.interpolationDistEnable, parameters.interpolationDist) &&
               isShorter(turn, parameters.interpolationStepEnable, parameters.interpolationStep);
    }

    const SourceMoves& m_sources;
    const PoseSolver& m_solver;
    const FreeAxis& m_axis;
    TableSides m_sides;
    misc::vxAutoPointer<const PoseSolver> m_freeSolver;
    PostedSteps m_steps;
    bool m_isForced = false; ///< whether steps are kept where the linear axes can't go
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

} // namespace post
