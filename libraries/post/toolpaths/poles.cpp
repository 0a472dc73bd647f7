#include <post/toolpaths/poles.h>

#include <post/moves/limits.h>
#include <post/toolpaths/PoleTurns.h>
#include <post/toolpaths/insertedmoves.h>
#include <post/toolpaths/insertsteps.h>
#include <post/toolpaths/roomforpoles.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace post
{
namespace
{

/// Steps in a row during which one rotary axis may stand anywhere.
struct PoleRun
{
    std::size_t first = 0;
    std::size_t end = 0; ///< the step after the last one
    std::size_t axis = 0;
};

double GetWay(const PostedStep& from, const PostedStep& to)
{
    return GetLength(to.GetToolpathPoint() - from.GetToolpathPoint());
}

/// The short way round, with its sign.
double GetTurn(const PostedStep& from, const PostedStep& to, std::size_t axis) noexcept
{
    const double start = from.GetAngles()[axis];
    const double end = to.GetAngles()[axis];
    return end + 360.0 * misc::GetTurnsToNearest(start, end) - start;
}

/// How an angle changes along a way: evenly, or so that an axis neither starts nor stops at once. It never turns back.
class TurnCurve
{
public:
    TurnCurve(double start, double turn, double length) noexcept
        : m_start(start), m_turn(turn), m_length(length), m_startSlope(turn), m_endSlope(turn)
    {
    }

    /// @param startRate and the other one in degrees for each unit of length, as the axis turns before and after
    void Smooth(double startRate, double endRate) noexcept
    {
        const auto limit = [this](double rate)
        {
            // A steeper slope would lead beyond the angles at the ends.
            const double share = m_turn == 0 ? 0 : rate * m_length / m_turn;
            return m_turn * std::clamp(share, 0.0, 3.0);
        };
        m_startSlope = limit(startRate);
        m_endSlope = limit(endRate);
    }

    [[nodiscard]] double GetAngle(double way) const noexcept
    {
        const double part = way / m_length;
        const double rest = 1 - part;
        return m_start + m_turn * part * part * (3 - 2 * part) + m_startSlope * part * rest * rest -
               m_endSlope * part * part * rest;
    }

    /// In degrees for each unit of length.
    [[nodiscard]] double GetSteepestRate() const noexcept
    {
        double steepest = std::max(std::abs(m_startSlope), std::abs(m_endSlope));
        const double bend = m_startSlope + m_endSlope - 2 * m_turn;
        const double vertex = (2 * m_startSlope + m_endSlope - 3 * m_turn) / (3 * bend);
        if (bend != 0 && vertex > 0 && vertex < 1)
            steepest = std::max(steepest,
                                std::abs(m_startSlope * (1 - vertex) * (1 - 3 * vertex) +
                                         m_endSlope * vertex * (3 * vertex - 2) + 6 * m_turn * vertex * (1 - vertex)));
        return steepest / m_length;
    }

private:
    double m_start;
    double m_turn;
    double m_length;
    double m_startSlope; ///< for the whole length
    double m_endSlope;
};

class PoleSmoother
{
public:
    PoleSmoother(PostedSteps& steps, const PoseSolver& solver)
        : m_steps(steps), m_solver(solver), m_turns{PoleTurns(steps, solver, 0), PoleTurns(steps, solver, 1)}
    {
    }

    /// @param staysStill whether the axis has to wait until the run is over
    void Smooth(const PoleRun& run, bool staysStill)
    {
        const bool hasStart = run.first > 0;
        const bool hasEnd = run.end < m_steps.size();
        if (!hasStart && !hasEnd)
            return;
        if (!hasStart && TryStartAngle(run))
            return;
        const double start = m_steps[hasStart ? run.first - 1 : 0].GetAngles()[run.axis];
        const double length = GetLengthOf(run);
        const auto handling = m_solver.GetParameters().poleHandling;
        const bool spreads = handling == vxQDLParam::LinearInterpolation || handling == vxQDLParam::SmoothInterpolation;
        if (spreads && !staysStill && hasEnd && length > cadcam::Rounding)
            Spread(run, start, length);
        else
            Hold(run, start, handling == vxQDLParam::UseRotationAngleAroundPole && !staysStill);
        if (hasEnd)
            TurnAtEnd(run);
    }

    void Finish() { InsertSteps(m_steps, std::move(m_insertions)); }

private:
    [[nodiscard]] double GetLengthOf(const PoleRun& run) const
    {
        double length = 0;
        for (std::size_t index = run.first + 1; index < run.end; ++index)
            length += GetWay(m_steps[index - 1], m_steps[index]);
        return length;
    }

    /// Turns the axis, with the tip of the tool where it is. Its direction doesn't depend on that.
    void Turn(PostedStep& step, std::size_t axis, double angle) const
    {
        step.GetAngles()[axis] = angle;
        m_solver.SetAngles(step, step.GetAngles());
    }

    /// A toolpath that starts in a pole starts with the angle that it needs afterwards, unless one was asked for.
    bool TryStartAngle(const PoleRun& run)
    {
        const auto wanted = run.axis == 0 ? vxQDLParam::FirstSolution : vxQDLParam::SecondSolution;
        const vxQDLParam& parameters = m_solver.GetParameters();
        if (parameters.startAngleType == wanted)
            return false;
        const double angle = m_steps[run.end].GetAngles()[run.axis];
        const auto isReached = [&](PostedStep step)
        {
            Turn(step, run.axis, angle);
            return !parameters.KeepsLinearLimits() ||
                   !ExceedsLinearLimits(step, m_solver.GetMachine(), cadcam::Rounding);
        };
        const auto steps =
            std::ranges::subrange(m_steps.begin(), m_steps.begin() + static_cast<std::ptrdiff_t>(run.end));
        if (!std::ranges::all_of(steps, isReached))
            return false;
        for (PostedStep& step : steps)
            Turn(step, run.axis, angle);
        return true;
    }

    /// How fast the axis turns beside the run, over half its length.
    /// @param index of the step beside it
    /// @param direction 1 for what comes after it, -1 for what comes before
    [[nodiscard]] double GetRateBeside(std::size_t index, int direction, std::size_t axis, double length) const
    {
        double way = 0;
        double turn = 0;
        while (way < length / 2)
        {
            if (direction < 0 ? index == 0 : index + 1 == m_steps.size())
                break;
            const std::size_t other = direction < 0 ? index - 1 : index + 1;
            way += GetWay(m_steps[index], m_steps[other]);
            turn += direction * GetTurn(m_steps[index], m_steps[other], axis);
            index = other;
        }
        return way <= cadcam::Rounding ? 0 : turn / way;
    }

    void Spread(const PoleRun& run, double start, double length)
    {
        PoleTurns& turns = m_turns[run.axis];
        const double turn = turns.Choose(run.first == 0 ? 0 : run.first - 1, m_steps[run.end].GetAngles()[run.axis]);
        turns.Skip(run.end - 1, turn);
        TurnCurve curve(start, turn, length);
        if (m_solver.GetParameters().poleHandling == vxQDLParam::SmoothInterpolation)
            curve.Smooth(run.first == 0 ? 0 : GetRateBeside(run.first - 1, -1, run.axis, length),
                         GetRateBeside(run.end, 1, run.axis, length));
        const double steepest = curve.GetSteepestRate();
        double way = 0;
        Turn(m_steps[run.first], run.axis, start);
        for (std::size_t index = run.first + 1; index < run.end; ++index)
        {
            const double distance = GetWay(m_steps[index - 1], m_steps[index]);
            Turn(m_steps[index], run.axis, curve.GetAngle(way + distance));
            AddBetween(index,
                       run.axis,
                       CountTurnSteps(steepest * distance),
                       [&](const PostedStep&, double part) { return curve.GetAngle(way + part * distance); });
            way += distance;
        }
    }

    /// Leaves the axis where it is, or turns it as little as the linear axes need to keep their limits.
    void Hold(const PoleRun& run, double start, bool keepsLinearLimits)
    {
        double angle = start;
        for (std::size_t index = run.first; index < run.end; ++index)
        {
            const double previous = angle;
            if (keepsLinearLimits)
                angle = FindAngleWithinLimits({&m_steps[index], 1}, run.axis, previous, m_solver).value_or(previous);
            Turn(m_steps[index], run.axis, angle);
            if (index > run.first && angle != previous)
                AddBetween(index,
                           run.axis,
                           CountTurnSteps(angle - previous),
                           [&](const PostedStep& step, double part)
                           {
                               const double there = previous + part * (angle - previous);
                               return FindAngleWithinLimits({&step, 1}, run.axis, there, m_solver).value_or(there);
                           });
        }
    }

    /// Divides the way to a step.
    /// @param getAngle for a step at a part of the way
    template <class GetAngle>
    void AddBetween(std::size_t index, std::size_t axis, std::size_t count, const GetAngle& getAngle)
    {
        if (count <= 1)
            return;
        const PostedStep& previous = m_steps[index - 1];
        const PostedStep& next = m_steps[index];
        Insertion insertion{.before = index, .steps = {}};
        for (std::size_t step = 1; step < count; ++step)
        {
            const double part = static_cast<double>(step) / static_cast<double>(count);
            PostedStep between = MakeStepBetween(previous, next, part, m_solver);
            between.SetToolpathPoint((1 - part) * previous.GetToolpathPoint() + part * next.GetToolpathPoint());
            Turn(between, axis, getAngle(between, part));
            insertion.steps.push_back(std::move(between));
        }
        m_insertions.push_back(std::move(insertion));
    }

    /// Makes the turn that is left before the tool leaves the pole: a machine that turned an axis while it leaves would
    /// take the tip off its path. Turns that are too large are left to a retract.
    void TurnAtEnd(const PoleRun& run)
    {
        const PostedStep& last = m_steps[run.end - 1];
        const PostedStep& after = m_steps[run.end];
        const double longest = m_solver.GetParameters().angleChangeLimit;
        double turn = GetTurn(last, after, run.axis);
        if (CountTurnSteps(turn) <= 1 || std::abs(turn) > longest)
            return;
        PoleTurns& turns = m_turns[run.axis];
        if (const double allowed = turns.Choose(run.end - 1, after.GetAngles()[run.axis]); std::abs(allowed) <= longest)
            turn = allowed;
        turns.Skip(run.end, turn);
        const std::size_t count = CountTurnSteps(turn);
        Insertion insertion{.before = run.end, .steps = {}};
        for (std::size_t step = 1; step <= count; ++step)
        {
            PostedStep turned(last, after.GetSource(), true);
            Turn(turned,
                 run.axis,
                 last.GetAngles()[run.axis] + turn * static_cast<double>(step) / static_cast<double>(count));
            if (!turned.IsExtendedDataMissing() && !after.IsExtendedDataMissing())
            {
                vxExtendedPostedMove data = turned.GetExtendedData();
                data.valueB = after.GetExtendedData().valueB;
                data.isInserted = true;
                turned.SetExtendedData(data);
            }
            insertion.steps.push_back(std::move(turned));
        }
        m_insertions.push_back(std::move(insertion));
    }

    /// How many steps a turn takes.
    [[nodiscard]] std::size_t CountTurnSteps(double turn) const
    {
        const double longest = m_solver.GetParameters().interpolationStep;
        if (!std::isfinite(longest) || longest <= 0)
            return 1;
        return CheckStepCount(std::max(1.0, std::ceil(std::abs(turn) / longest - cadcam::Rounding)));
    }

    PostedSteps& m_steps;
    const PoseSolver& m_solver;
    std::array<PoleTurns, 2> m_turns;
    std::vector<Insertion> m_insertions;
};

/// Whether the tool lies on an arc during the run, or leaves along one.
bool TouchesArc(const PostedSteps& steps, const PoleRun& run, std::span<const SourceArc> arcs)
{
    const std::size_t last = steps[std::min(run.end, steps.size() - 1)].GetSource();
    const auto arc = std::ranges::upper_bound(arcs, steps[run.first].GetSource(), {}, &SourceArc::last);
    return arc != arcs.end() && arc->first < last;
}

/// So near to a pole, steps were put in for turns that the axis makes elsewhere now. Those that lead nowhere go.
void RemoveNeedlessSteps(PostedSteps& steps, const PoseSolver& solver)
{
    const double nowhere =
        0.05 * measures::GetScaleFactor(measures::vxUnitsFactory::Metric, solver.GetMachine().GetUnits());
    const double longest = solver.GetParameters().interpolationStep;
    const auto isNeedless = [&](const PostedStep& previous, const PostedStep& step, const PostedStep& next)
    {
        return step.IsInserted() && !step.IsDrawnBack() && GetWay(previous, step) + GetWay(step, next) <= nowhere &&
               GetLargestTurn(previous, step) + GetLargestTurn(step, next) <= longest + cadcam::Rounding;
    };
    std::size_t kept = 1;
    for (std::size_t index = 1; index < steps.size(); ++index)
    {
        if (index + 1 < steps.size() && isNeedless(steps[kept - 1], steps[index], steps[index + 1]))
            continue;
        if (kept != index)
            steps[kept] = std::move(steps[index]);
        ++kept;
    }
    steps.resize(std::min(kept, steps.size()));
}

} // namespace

void SmoothPoles(PostedSteps& steps, const PoseSolver& solver, std::span<const SourceArc> arcs)
{
    const auto type = solver.GetMachine().GetMachineType();
    if ((type != vxMachDef::FiveAxis && type != vxMachDef::SixAxis) ||
        solver.GetParameters().poleHandling == vxQDLParam::ForceHeadAndTableRotation)
        return;
    PoleSmoother smoother(steps, solver);
    bool hasPoles = false;
    for (std::size_t index = 0; index < steps.size();)
    {
        const AngleState state = steps[index].GetAngleState();
        PoleRun run{.first = index, .end = index + 1, .axis = state == AngleState::SecondAngleFree ? 1U : 0U};
        while (run.end < steps.size() && steps[run.end].GetAngleState() == state)
            ++run.end;
        if (state != AngleState::Determined)
        {
            hasPoles = true;
            smoother.Smooth(run, TouchesArc(steps, run, arcs));
        }
        index = run.end;
    }
    smoother.Finish();
    if (hasPoles)
        RemoveNeedlessSteps(steps, solver);
}

} // namespace post
