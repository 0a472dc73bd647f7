#include <post/toolpaths/rewinding.h>

#include <post/moves/limits.h>
#include <post/toolpaths/AngleRange.h>
#include <post/toolpaths/insertedmoves.h>
#include <post/toolpaths/insertsteps.h>
#include <post/toolpaths/retracts.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace post
{
namespace
{

bool IsCut(const PostedStep& step) noexcept
{
    return step.GetMoveType() == vxPostedMove::Contour;
}

class Rewinder
{
public:
    /// @param steps are taken from there one by one, so that each is turned only once
    Rewinder(const PostedSteps& steps, std::size_t axis, const PoseSolver& solver)
        : m_source(steps),
          m_axis(axis),
          m_solver(solver),
          m_limits(solver.GetMachine().GetRotaryAxes()[axis]),
          m_travel(GetTravel(solver, axis))
    {
    }

    [[nodiscard]] PostedSteps Run()
    {
        TurnStart();
        for (std::size_t index = 0; TakeStep(index); ++index)
            if (index > 0 && !m_travel.Holds(GetAngle(index)))
                index = InsertBlock(index);
        return std::move(m_steps);
    }

private:
    /// Has the toolpath start as low as the limits allow.
    void TurnStart()
    {
        AngleRange range;
        for (const PostedStep& step : m_source)
        {
            range.Add(step.GetAngles()[m_axis]);
            const double turn = m_travel.GetLowestShift(range);
            if (!m_travel.Holds(range.Shift(turn)))
                return;
            m_turn = turn;
        }
    }

    /// @returns false behind the last one
    bool TakeStep(std::size_t index)
    {
        for (; m_steps.size() <= index; ++m_next)
        {
            if (m_next == m_source.size())
                return false;
            m_steps.push_back(m_source[m_next]);
            m_steps.back().GetAngles()[m_axis] += m_turn;
        }
        return true;
    }

    [[nodiscard]] double GetAngle(std::size_t index) const
    {
        return index < m_steps.size() ? m_steps[index].GetAngles()[m_axis]
                                      : m_source[m_next + index - m_steps.size()].GetAngles()[m_axis] + m_turn;
    }

    /// By how much the axis has to be turned back before a step that it can't reach: as far as it travels, or as the
    /// rest of the toolpath needs.
    [[nodiscard]] double GetTurnBack(std::size_t index) const
    {
        const double most = WholeTurn * std::floor((m_limits.maximum - m_limits.minimum) / WholeTurn);
        const double sign = GetAngle(index) > m_limits.maximum ? -1 : 1;
        AngleRange rest;
        const std::size_t count = m_steps.size() + m_source.size() - m_next;
        for (std::size_t next = index; next < count && rest.highest - rest.lowest <= most; ++next)
            rest.Add(GetAngle(next));
        const double needed = WholeTurn * std::ceil((rest.highest - rest.lowest) / WholeTurn);
        double turn = std::min(most, std::max(needed, WholeTurn));
        const double rises = GetAngle(index) - GetAngle(index - 1);
        if (turn > WholeTurn && rises > 0 && m_limits.maximum > rest.lowest)
            turn -= WholeTurn * std::ceil((m_limits.maximum - rest.lowest) / WholeTurn);
        if (turn > WholeTurn && rises <= 0 && rest.highest > m_limits.minimum)
            turn -= WholeTurn * std::ceil((rest.highest - m_limits.minimum) / WholeTurn);
        return sign * std::max(turn, WholeTurn);
    }

    /// The step of the last link after which the axis can be turned back. Empty where it has no room for that.
    [[nodiscard]] std::optional<std::size_t> FindPlace(std::size_t last, double turn) const
    {
        const auto hasRoom = [&](std::size_t index)
        { return m_travel.Holds(GetAngle(index) + std::copysign(WholeTurn, turn)); };
        std::size_t start = m_segment;
        while (start > 0 && start <= last && !IsCut(m_steps[start]))
            ++start; // the axis has been turned back in this link before
        std::size_t end = last + 1;
        for (; end > start && IsCut(m_steps[end - 1]); --end)
            if (!hasRoom(end - 1))
                return {};
        std::size_t begin = end;
        while (begin > start && !IsCut(m_steps[begin - 1]))
            --begin;
        const auto place = ChooseInLink(begin, end);
        return place && hasRoom(*place) ? place : std::nullopt;
    }

    /// The one that is likely to be the furthest from the part.
    [[nodiscard]] std::optional<std::size_t> ChooseInLink(std::size_t begin, std::size_t end) const
    {
        const auto is = [this](std::size_t index, vxPostedMove::Type type)
        { return m_steps[index].GetMoveType() == type; };
        for (const auto type : {vxPostedMove::Retract, vxPostedMove::ExitMacro})
            for (std::size_t index = end; index > begin; --index)
                if (is(index - 1, type))
                    return index - 1;
        for (const auto type :
             {vxPostedMove::ConnectionInClearanceArea, vxPostedMove::Approach, vxPostedMove::EntryMacro})
        {
            if (begin < end && is(end - 1, type))
                return end - 1;
            for (std::size_t index = begin; index < end; ++index)
                if (is(index, type))
                    return index;
        }
        return {};
    }

    /// @param index of a step that the axis can't reach, but not the first one
    /// @returns the step before the one with which the toolpath goes on
    std::size_t InsertBlock(std::size_t index)
    {
        double turn = GetTurnBack(index);
        const auto place = FindPlace(index - 1, turn);
        const std::size_t next = place ? *place + 1 : index;
        const bool hasOneAxis = m_solver.GetMachine().GetRotaryAxes().size() == 1;
        const bool isAway = !hasOneAxis && IsAwayAnyhow(next);
        const double one = std::copysign(WholeTurn, turn);
        while (turn != one &&
               ((!hasOneAxis && (place || isAway)) || !m_travel.Holds(GetAngle(place.value_or(index)) + turn)))
            turn -= one;
        PostedSteps block;
        if (!isAway)
            AddRewind(next, !place, turn, block);
        for (std::size_t later = next; later < m_steps.size(); ++later)
            m_steps[later].GetAngles()[m_axis] += turn;
        m_turn += turn;
        m_segment = next + block.size();
        m_steps.insert(m_steps.begin() + static_cast<std::ptrdiff_t>(next), block.begin(), block.end());
        return m_segment - 1;
    }

    /// Whether the toolpath itself draws the tool back before a step, as far as it would be here, and brings it back
    /// after it.
    [[nodiscard]] bool IsAwayAnyhow(std::size_t next)
    {
        return next > 1 && TakeStep(next + 1) && m_steps[next - 1].IsRapid() && m_steps[next].IsRapid() &&
               IsRetract(next - 2, next - 1) && IsRetract(next, next + 1);
    }
    [[nodiscard]] bool IsRetract(std::size_t from, std::size_t to) const
    {
        const double distance = GetLength(m_steps[to].GetPoint() - m_steps[from].GetPoint());
        return std::abs(distance - m_solver.GetParameters().retractDistForLargeAngleChange) <= cadcam::Rounding;
    }

    /// The step with which the axis reaches its limit on the way to one that is beyond.
    [[nodiscard]] PostedStep MakeStepAtLimit(std::size_t next) const
    {
        const PostedStep& from = m_steps[next - 1];
        const PostedStep& to = m_steps[next];
        const double start = from.GetAngles()[m_axis];
        const double end = to.GetAngles()[m_axis];
        const double limit = end > start ? m_limits.maximum : m_limits.minimum;
        const double part = std::clamp((limit - start) / (end - start), 0.0, 1.0);
        PostedStep step = MakeBlendedStep(from, to, part, m_solver);
        step.GetAngles()[m_axis] = limit;
        m_solver.TurnTool(step, step.GetAngles());
        // Slides that have no room to keep the tip exactly on its path go straight on.
        if (m_solver.GetParameters().KeepsLinearLimits() &&
            ExceedsLinearLimits(step, m_solver.GetMachine(), LinearLimitTolerance))
            step.SetPoint((1 - part) * from.GetPoint() + part * to.GetPoint());
        m_solver.TurnAtRest(step, step.GetAngles());
        return step;
    }

    /// Draws the tool back, turns the axis with the linear ones at rest, and has the tool come back.
    void AddRewind(std::size_t next, bool startsAtLimit, double turn, PostedSteps& block) const
    {
        PostedStep start = m_steps[next - 1];
        const double limit = turn < 0 ? m_limits.maximum : m_limits.minimum;
        if (startsAtLimit &&
            std::abs(start.GetAngles()[m_axis] - limit) > m_solver.GetParameters().angleTolForMachineLimits)
            block.push_back(start = MakeStepAtLimit(next));
        PostedStep turned = MakeRetract(start, m_steps[next], vxPostedMove::RewindRetract, m_solver);
        if (!start.IsRapid() && GetLength(turned.GetPoint() - start.GetPoint()) <= cadcam::Rounding)
            throw vxPostException(codes::NoRewinding);
        block.push_back(turned);
        turned.SetMoveType(vxPostedMove::Rewind);
        const double angle = std::as_const(turned).GetAngles()[m_axis];
        const auto turnTo = [&](double turnedBy)
        {
            turned.GetAngles()[m_axis] = angle + turnedBy;
            m_solver.TurnAtRest(turned, turned.GetAngles());
            block.push_back(turned);
        };
        const vxQDLParam& parameters = m_solver.GetParameters();
        const double step = parameters.retractAndRewindAngleStep;
        if (parameters.retractAndRewindAngleEnable && step > 0 && std::isfinite(step))
        {
            const auto count = CheckStepCount(std::ceil((std::abs(turn) - parameters.angleTolForMachineLimits) / step));
            for (std::size_t number = 0; number < count; ++number)
                turnTo(std::copysign(static_cast<double>(number) * step, turn));
        }
        turnTo(turn);
        PostedStep approach(start, m_steps[next].GetSource(), true);
        approach.SetMoveType(vxPostedMove::RewindApproach);
        MarkInserted(approach, m_steps[next]);
        approach.GetAngles()[m_axis] += turn;
        block.push_back(std::move(approach));
    }

    const PostedSteps& m_source;
    std::size_t m_axis;
    const PoseSolver& m_solver;
    RotaryAxis m_limits;
    AngleRange m_travel;
    PostedSteps m_steps;       ///< those of the toolpath up to now, with all that has been added
    std::size_t m_next = 0;    ///< of the toolpath
    double m_turn = 0;         ///< what the rest of it is turned by
    std::size_t m_segment = 0; ///< since the axis was last turned back
};

} // namespace

void RewindAxis(PostedSteps& steps, std::size_t axis, const PoseSolver& solver)
{
    const RotaryAxis& limits = solver.GetMachine().GetRotaryAxes()[axis];
    if (limits.maximum - limits.minimum >= WholeTurn)
        steps = Rewinder(steps, axis, solver).Run();
}

} // namespace post
