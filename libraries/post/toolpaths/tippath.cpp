#include <post/toolpaths/tippath.h>

#include <post/kinematics/machinepoints.h>
#include <post/moves/limits.h>
#include <post/toolpaths/clearing.h>
#include <post/toolpaths/insertedmoves.h>
#include <post/toolpaths/insertsteps.h>

#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>

namespace post
{
namespace
{

using Point = vxMachDef::Point;

/// Turns all axes evenly between two steps, as the machine does.
misc::vxAutoPointer<const PoseSolver> MakeEvenSolver(const PoseSolver& solver)
{
    PostingSetup setup = solver.GetSetup();
    setup.parameters.interpolationType = vxQDLParam::InterpolateAngles;
    return MakePoseSolver(solver.GetMachine(), setup);
}

/// From the zero point of the machine to all that axes can turn about, at most.
double GetReach(const PoseSolver& solver)
{
    const vxMachDef& machine = solver.GetMachine();
    const PostingSetup& setup = solver.GetSetup();
    double reach = std::abs(setup.toolLength) + GetLength(setup.offset);
    for (const RotaryAxis& axis : machine.GetRotaryAxes())
        reach += GetLength(axis.point);
    if (const auto& tool = machine.GetTransforms().tool)
        reach += GetLength(tool->GetTranslation());
    return reach;
}

/// Where the tip is when all axes have gone this share of the way. Empty where linear axes can't get there.
std::optional<Point> FindTip(const PostedStep& from, const PostedStep& to, double share, const PoseSolver& solver)
{
    const vxMachDef& machine = solver.GetMachine();
    const PostingSetup& setup = solver.GetSetup();
    std::array<double, 3> values{};
    const auto angles = std::span(values).first(to.GetAngles().size());
    for (std::size_t axis = 0; axis < angles.size(); ++axis)
    {
        const double start = from.GetAngles()[axis];
        const double end = to.GetAngles()[axis];
        angles[axis] = std::lerp(start, end + 360.0 * misc::GetTurnsToNearest(start, end), share);
    }
    if (!vxMachDefUtils::CanReachPoints(machine, angles))
        return {};
    const Point place = (1 - share) * from.GetPoint() + share * to.GetPoint();
    return vxMachDefUtils::GetToolpathPoint(machine, setup.offset, setup.toolLength, place, angles);
}

double GetDistanceToWay(const Point& point, const Point& from, const Point& to) noexcept
{
    const Point way = to - from;
    const Point toPoint = point - from;
    const double square = GetSquaredLength(way);
    const double part = square > 0 ? std::clamp(Dot(toPoint, way) / square, 0.0, 1.0) : 0;
    return GetLength(toPoint - part * way);
}

/// How far the tip gets from a straight way while the machine goes from step to step. That is mostly half way there,
/// but where slides go far meanwhile, elsewhere.
double GetTipDistance(const PostedStep& from, const PostedStep& to, const Point& start, const Point& end,
                      const PoseSolver& solver)
{
    constexpr double Closeness = 0.9; // quarters may miss a tenth of it
    const auto measure = [&](int pieces)
    {
        double furthest = 0;
        for (int piece = 1; piece < pieces; ++piece)
            if (const auto tip = FindTip(from, to, double(piece) / pieces, solver))
                furthest = std::max(furthest, GetDistanceToWay(*tip, start, end));
        return furthest;
    };
    const double longest = GetLongestDeviation(solver.GetMachine().GetUnits());
    const double distance = measure(4);
    return distance > longest || distance < Closeness * longest ? distance : measure(16);
}

class TipKeeper
{
public:
    explicit TipKeeper(const PoseSolver& solver)
        : m_solver(MakeEvenSolver(solver)),
          m_longest(GetLongestDeviation(solver.GetMachine().GetUnits())),
          m_reach(GetReach(solver))
    {
    }

    [[nodiscard]] bool LeavesPath(const PostedStep& from, const PostedStep& to) const
    {
        return MayLeavePath(from, to) && GetTipDeviation(from, to, *m_solver) > m_longest;
    }

    /// The same for a cut along a straight way, on which neither step has to lie.
    [[nodiscard]] bool StraysFrom(const Point& start, const Point& end, const PostedStep& from,
                                  const PostedStep& to) const
    {
        const double longest = m_longest + Exactness;
        const double ofSteps = std::max(GetDistanceToWay(from.GetToolpathPoint(), start, end),
                                        GetDistanceToWay(to.GetToolpathPoint(), start, end));
        return ofSteps > longest || (ofSteps + GetMostDeviation(from, to) > longest &&
                                     GetTipDistance(from, to, start, end, *m_solver) > longest);
    }

    void AddSteps(const PostedStep& from, const PostedStep& to, PostedSteps& steps, int depth = 0) const
    {
        constexpr int MostDepth = 3;
        constexpr double MostPieces = 100;
        if (depth == MostDepth || !MayLeavePath(from, to))
            return;
        const double deviation = GetTipDeviation(from, to, *m_solver);
        if (!(deviation > m_longest) || IsNearSingularity(deviation))
            return;
        // It shrinks with the square of the turn.
        const double count = std::min(std::ceil(std::sqrt(deviation / m_longest)), MostPieces);
        PostedStep last = from;
        for (double piece = 1; piece < count; ++piece)
        {
            PostedStep step = MakeStepBetween(from, to, piece / count, *m_solver);
            if (!IsReached(step))
                continue;
            AddSteps(last, step, steps, depth + 1);
            steps.push_back(step);
            last = std::move(step);
        }
        AddSteps(last, to, steps, depth + 1);
    }

private:
    /// At the end of its travel, a linear axis may reach both steps and nothing between them.
    [[nodiscard]] bool IsReached(const PostedStep& step) const
    {
        return !m_solver->GetParameters().KeepsLinearLimits() ||
               !ExceedsLinearLimits(step, m_solver->GetMachine(), cadcam::Rounding);
    }

    /// Sorts out in no time what is too near: nearly all steps are.
    [[nodiscard]] bool MayLeavePath(const PostedStep& from, const PostedStep& to) const noexcept
    {
        return GetMostDeviation(from, to) > m_longest;
    }

    /// The tip never gets further from the line between two steps, but often not nearly as far.
    [[nodiscard]] double GetMostDeviation(const PostedStep& from, const PostedStep& to) const noexcept
    {
        double turn = 0;
        for (std::size_t axis = 0; axis < to.GetAngles().size(); ++axis)
            turn += misc::AngleDistance(from.GetAngles()[axis], to.GetAngles()[axis]);
        turn *= misc::RadiansPerDegree;
        const double radius = m_reach + GetLength(to.GetPoint()) + GetLength(to.GetToolpathPoint());
        return turn * (turn * radius + 2 * GetLength(to.GetPoint() - from.GetPoint())) / 8;
    }

    /// Slides that turn with a table may come to lie in one plane, and go any way near that.
    [[nodiscard]] bool IsNearSingularity(double deviation) const noexcept
    {
        return m_solver->GetMachine().GetLinearAxes().AreCarried() && deviation > 20 * m_longest;
    }

    static constexpr double Exactness = 1e-6; ///< of lengths after some turns

    misc::vxAutoPointer<const PoseSolver> m_solver;
    double m_longest;
    double m_reach;
};

} // namespace

double GetLongestDeviation(measures::vxUnitsFactory::Units units)
{
    return 0.05 * measures::GetScaleFactor(measures::vxUnitsFactory::Metric, units);
}

double GetTipDeviation(const PostedStep& from, const PostedStep& to, const PoseSolver& solver)
{
    return GetTipDistance(from, to, from.GetToolpathPoint(), to.GetToolpathPoint(), solver);
}

void KeepTipOnPath(PostedSteps& steps, const PoseSolver& solver)
{
    const vxQDLParam& parameters = solver.GetParameters();
    const bool areCutsDivided = parameters.interpolationType != vxQDLParam::InterpolateAxes &&
                                parameters.interpolationStepEnable && parameters.interpolationStep > 0;
    if (solver.GetMachine().GetRotaryAxes().empty())
        return;
    const TipKeeper keeper(solver);
    std::optional<PartExtent> part;
    // Elsewhere, rapid moves may leave their path, and some have to: it may lead through the part.
    const auto isNearPart = [&](const PostedStep& previous, const PostedStep& step)
    {
        if (!keeper.LeavesPath(previous, step))
            return false;
        if (!part)
            part.emplace(steps, solver);
        return !PassesPart({previous, step}, *part, solver);
    };
    InsertSteps(steps,
                [&](const PostedStep& previous, const PostedStep& step, PostedSteps& inserted)
                {
                    if (previous.IsDrawnBack() || step.IsDrawnBack() ||
                        TurnsIndexingAxis(previous, step, solver.GetMachine()))
                        return;
                    if (step.IsRapid() ? isNearPart(previous, step) : areCutsDivided)
                        keeper.AddSteps(previous, step, inserted);
                });
}

void MarkStrayingCuts(PostedSteps& steps, const SourceMoves& sources, const PoseSolver& solver)
{
    const TipKeeper keeper(solver);
    for (std::size_t index = 1; index < steps.size(); ++index)
    {
        const PostedStep& previous = steps[index - 1];
        PostedStep& step = steps[index];
        if (step.GetSource() == 0 || step.IsRapid() || previous.IsDrawnBack() || step.IsDrawnBack())
            continue;
        const Point& start = sources.moves[step.GetSource() - 1].move->GetPosition();
        const Point& end = sources.moves[step.GetSource()].move->GetPosition();
        step.SetLeavesPath(keeper.StraysFrom(start, end, previous, step));
    }
}

} // namespace post
