#include <post/toolpaths/poles.h>

#include <post/moves/limits.h>
#include <post/toolpaths/insertedmoves.h>
#include <post/toolpaths/insertsteps.h>
#include <post/toolpaths/retracts.h>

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

/// Not past a limit at half a turn or at a whole one, since both angles lie within the limits.
double GetTurn(const PostedStep& from, const PostedStep& to, std::size_t axis) noexcept
{
    const double plain = to.GetAngles()[axis] - from.GetAngles()[axis];
    const double inOneTurn =
        misc::PositiveModulo(to.GetAngles()[axis], 360.0) - misc::PositiveModulo(from.GetAngles()[axis], 360.0);
    return std::abs(inOneTurn) < std::abs(plain) - cadcam::Rounding ? inOneTurn : plain;
}

/// How an angle changes along a way: a cubic curve with a slope at either end.
class TurnCurve
{
public:
    TurnCurve(double turn, double length, double startSlope, double endSlope) noexcept
        : m_length(length),
          m_slope(startSlope),
          m_square((3 * turn / length - 2 * startSlope - endSlope) / length),
          m_cube((startSlope + endSlope - 2 * turn / length) / (length * length))
    {
    }

    [[nodiscard]] double GetTurn(double way) const noexcept
    {
        return way * (m_slope + way * (m_square + way * m_cube));
    }

    [[nodiscard]] double GetSteepestSlope() const noexcept
    {
        const double vertex = m_cube == 0 ? 0 : std::clamp(-m_square / (3 * m_cube), 0.0, m_length);
        return std::max({std::abs(m_slope), std::abs(GetSlope(m_length)), std::abs(GetSlope(vertex))});
    }

private:
    [[nodiscard]] double GetSlope(double way) const noexcept
    {
        return m_slope + way * (2 * m_square + way * 3 * m_cube);
    }

    double m_length;
    double m_slope;
    double m_square;
    double m_cube;
};

class PoleSmoother
{
public:
    PoleSmoother(PostedSteps& steps, const PoseSolver& solver) : m_steps(steps), m_solver(solver) {}

    /// Spreads the turn that the axis makes from the step before the run to the one after it.
    /// @param staysStill whether the axis has to wait until the run is over
    void Smooth(const PoleRun& run, bool staysStill)
    {
        const vxQDLParam& parameters = m_solver.GetParameters();
        const bool spreads = parameters.poleHandling == vxQDLParam::LinearInterpolation ||
                             parameters.poleHandling == vxQDLParam::SmoothInterpolation;
        const double length = GetLengthOf(run);
        if (run.first > 0 && spreads && !staysStill && length > cadcam::Rounding)
            Spread(run, length);
        else if (std::isfinite(GetLongestWays(parameters, m_steps[run.end].IsRapid()).turn))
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
        m_solver.TurnFreeAxis(step.GetAngles(), axis, angle);
        m_solver.SetAngles(step, step.GetAngles());
    }

    /// How fast the axis turns beside the run, over half its length. Not so fast that it would have to turn back.
    /// @param index of the step beside it
    /// @param direction 1 for what comes after it, -1 for what comes before
    [[nodiscard]] double GetSlopeBeside(std::size_t index, int direction, std::size_t axis, double turn,
                                        double length) const
    {
        double way = 0;
        double sum = 0;
        while (way < length / 2 && (direction < 0 ? index > 0 : index + 1 < m_steps.size()))
        {
            const std::size_t other = direction < 0 ? index - 1 : index + 1;
            way += GetWay(m_steps[index], m_steps[other]);
            sum += direction * GetTurn(m_steps[index], m_steps[other], axis);
            index = other;
        }
        const double mean = turn / length;
        return way <= cadcam::Rounding || mean == 0 ? 0 : mean * std::clamp(sum / way / mean, 0.0, 3.0);
    }

    void Spread(const PoleRun& run, double length)
    {
        const double turn = GetTurn(m_steps[run.first - 1], m_steps[run.end], run.axis);
        const bool isSmooth = m_solver.GetParameters().poleHandling == vxQDLParam::SmoothInterpolation;
        const auto getSlope = [&](std::size_t index, int direction)
        { return isSmooth ? GetSlopeBeside(index, direction, run.axis, turn, length) : turn / length; };
        const TurnCurve curve(turn, length, getSlope(run.first - 1, -1), getSlope(run.end, 1));
        const double steepest = curve.GetSteepestSlope();
        const double start = m_steps[run.first - 1].GetAngles()[run.axis];
        double way = 0;
        Turn(m_steps[run.first], run.axis, start);
        for (std::size_t index = run.first + 1; index < run.end; ++index)
        {
            const double distance = GetWay(m_steps[index - 1], m_steps[index]);
            Turn(m_steps[index], run.axis, start + curve.GetTurn(way + distance));
            const std::size_t count = CountSteps(steepest * distance, m_solver.GetParameters().interpolationStep);
            Insertion insertion{.before = index, .steps = {}};
            for (std::size_t number = 1; number < count; ++number)
            {
                const double part = static_cast<double>(number) / static_cast<double>(count);
                PostedStep step = MakeBlendedStep(m_steps[index - 1], m_steps[index], part, m_solver);
                Turn(step, run.axis, start + curve.GetTurn(way + part * distance));
                insertion.steps.push_back(std::move(step));
            }
            m_insertions.push_back(std::move(insertion));
            way += distance;
        }
    }

    /// Before the tool leaves the pole: a machine that turned an axis while it leaves would take the tip off its path.
    void TurnAtEnd(const PoleRun& run)
    {
        const PostedStep& last = m_steps[run.end - 1];
        const PostedStep& after = m_steps[run.end];
        const double start = last.GetAngles()[run.axis];
        const double end = after.GetAngles()[run.axis];
        const double turn = end + 360.0 * misc::GetTurnsToNearest(start, end) - start;
        if (!after.IsRapid() && std::abs(turn) > m_solver.GetParameters().angleChangeLimit)
            return; // the tool is drawn back for it
        const std::size_t count = CountSteps(turn, GetLongestWays(m_solver.GetParameters(), after.IsRapid()).turn);
        Insertion insertion{.before = run.end, .steps = {}};
        for (std::size_t number = 1; count > 1 && number <= count; ++number)
        {
            PostedStep step = MakeBlendedStep(last, after, 0, m_solver);
            step.SetPole(last.GetPole());
            Turn(step, run.axis, start + turn * static_cast<double>(number) / static_cast<double>(count));
            insertion.steps.push_back(std::move(step));
        }
        // Where there is none, a rapid move turns all at once, and for others the tool is drawn back.
        if (std::ranges::any_of(insertion.steps, [this](const PostedStep& step) { return NeedsRoom(step); }))
            insertion.steps = after.IsRapid() ? PostedSteps() : MakeWayAround(last, after, m_solver);
        m_insertions.push_back(std::move(insertion));
    }

    /// Whether the slides have no room to follow the part, but the tool can be drawn back.
    [[nodiscard]] bool NeedsRoom(const PostedStep& step) const
    {
        const vxQDLParam& parameters = m_solver.GetParameters();
        return parameters.KeepsLinearLimits() && CanRetract(parameters) &&
               ExceedsLinearLimits(step, m_solver.GetMachine(), LinearLimitTolerance);
    }

    /// In which a turn is made.
    /// @param longest by which the axis may turn at a time
    [[nodiscard]] static std::size_t CountSteps(double turn, double longest)
    {
        if (!std::isfinite(longest) || longest <= 0)
            return 1;
        return CheckStepCount(std::max(1.0, std::ceil(std::abs(turn) / longest - cadcam::Rounding)));
    }

    PostedSteps& m_steps;
    const PoseSolver& m_solver;
    std::vector<Insertion> m_insertions;
};

/// Whether the tool lies on an arc during the run, or leaves along one.
bool TouchesArc(const PostedSteps& steps, const PoleRun& run, std::span<const SourceArc> arcs)
{
    const auto arc = std::ranges::upper_bound(arcs, steps[run.first].GetSource(), {}, &SourceArc::last);
    return arc != arcs.end() && arc->first < steps[run.end].GetSource();
}

} // namespace

void SmoothPoles(PostedSteps& steps, const PoseSolver& solver, std::span<const SourceArc> arcs)
{
    const bool isSaw = solver.GetMachine().GetMachineType() == vxMachDef::ChainSaw;
    PoleSmoother smoother(steps, solver);
    for (std::size_t index = 0; index < steps.size();)
    {
        const AngleState pole = steps[index].GetPole();
        PoleRun run{.first = index, .end = index + 1, .axis = pole == AngleState::SecondAngleFree ? 1U : 0U};
        while (run.end < steps.size() && steps[run.end].GetPole() == pole)
            ++run.end;
        if (pole != AngleState::Determined && run.end < steps.size())
            smoother.Smooth(run, isSaw || TouchesArc(steps, run, arcs));
        index = run.end;
    }
    smoother.Finish();
}

} // namespace post
