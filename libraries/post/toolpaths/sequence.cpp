#include <post/toolpaths/sequence.h>

#include <post/builders/choosing.h>
#include <post/kinematics/angles.h>
#include <post/moves/limits.h>
#include <post/toolpaths/insertedmoves.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <iterator>
#include <optional>
#include <ranges>
#include <utility>

namespace post
{
namespace
{

/// How good a place moves of a type are for turning the axes over, 0 for those that cut.
int GetPriority(vxPostedMove::Type type) noexcept
{
    switch (type)
    {
    case vxPostedMove::Contour:
        return 0;
    case vxPostedMove::EntryMacro:
        return 1;
    case vxPostedMove::Approach:
        return 2;
    case vxPostedMove::ExitMacro:
        return 3;
    case vxPostedMove::Retract:
        return 4;
    case vxPostedMove::ConnectionOutsideClearanceArea:
        return 5;
    default:
        return 6;
    }
}

/// The same machine with other parameters.
template <class Change>
misc::vxAutoPointer<const PoseSolver> ChangeParameters(const PoseSolver& solver, const Change& change)
{
    PostingSetup setup = solver.GetSetup();
    change(setup.parameters);
    return MakePoseSolver(solver.GetMachine(), setup);
}

class Sequence
{
public:
    Sequence(const SourceMoves& sources, const PoseSolver& solver) : m_sources(sources), m_solver(solver)
    {
        m_steps.reserve(sources.moves.size());
    }

    [[nodiscard]] PostedSteps Post()
    {
        for (std::size_t source = 0; source < m_sources.moves.size();)
            source = PostMove(source);
        BringAnglesIntoRange();
        return std::move(m_steps);
    }

private:
    using Candidate = PoseSolver::Candidate;
    using Angles = std::array<double, 3>;

    /// A move in a link, to which the toolpath can be gone back.
    struct BranchPoint
    {
        std::size_t step = 0; ///< where it stands among the posted ones
        std::size_t source = 0;
        vxPostedMove::Type type = {};
        Angles woundAngles = {}; ///< before it
    };

    [[nodiscard]] const PoseSolver& GetSolver() const noexcept { return m_otherPair ? *m_otherPair : m_solver; }
    [[nodiscard]] const vxQDLParam& GetParameters() const noexcept { return GetSolver().GetParameters(); }
    [[nodiscard]] const vxMachDef& GetMachine() const noexcept { return m_solver.GetMachine(); }

    /// @returns the move that is to be posted next
    std::size_t PostMove(std::size_t source)
    {
        Candidate candidate = Solve(source);
        PostedStep step = m_steps.empty() ? ChooseStart(candidate) : Follow(candidate);
        const Angles woundAngles = m_woundAngles;
        if (m_steps.empty())
            (void)Wind(step, m_woundAngles);
        else
        {
            PostedStep previous = m_steps.back();
            GetSolver().ResolveFreeAngle(previous, step);
            if (previous.GetAngleState() != AngleState::Determined)
                ResolveStart({&previous, 1}, step); // as it will stand in the end
            PostedSteps between = InterpolateMovePair(previous, step, GetSolver());
            if (source > m_lastJump && HasJump(previous, between, step))
                return GoBack(source);
            std::ranges::move(between, std::back_inserter(m_steps));
            if (!between.empty())
                candidate = Solve(source); // a table that makes room goes on from where it has come
            step = Follow(candidate);
            TurnOverAtLimit(candidate, step);
            GetSolver().ResolveFreeAngle(m_steps.back(), step);
        }
        if (step.GetPole() == AngleState::Determined) // else both ways are the same
            m_otherPair = nullptr;
        RecordBranchPoints(step, {m_steps.size(), source, step.GetMoveType(), woundAngles});
        m_steps.push_back(std::move(step));
        return source + 1;
    }

    [[nodiscard]] Candidate Solve(std::size_t source)
    {
        const vxQDLParam& parameters = m_solver.GetParameters(); // so both ways keep their order after GoBack
        const SolveHints hints{
            .prefersNearestToZero = source == 0 && parameters.autoAnglePair && parameters.firstSolutionCloseTo0Enable,
            .previousAngle =
                m_steps.empty() || GetMachine().GetRotaryAxes().empty() ? 0 : m_steps.back().GetAngles()[0]};
        const SourceMove& move = m_sources.moves[source];
        Candidate candidate = GetSolver().Solve(*move.move, move.notes, hints);
        for (std::size_t way = 0; way < 2; ++way)
        {
            GetSolver().ApplyPreferredStartAngle(candidate[way]);
            m_areInside[way] = IsWithinLimits(candidate[way], GetMachine(), GetParameters());
            candidate[way].SetSource(source);
        }
        for (std::size_t way = 0; way < 2; ++way)
            candidate[way].SetSolution(way, m_areInside[0] != m_areInside[1]);
        return candidate;
    }

    [[nodiscard]] PostedStep ChooseStart(const Candidate& candidate) const
    {
        if (!m_areInside[0] && !m_areInside[1])
            ThrowOutside(candidate);
        if (m_areInside[0] != m_areInside[1])
            return candidate[m_areInside[0] ? 0 : 1];
        return candidate[static_cast<std::size_t>(ChooseStartSolution(candidate[0], candidate[1], GetParameters()))];
    }

    /// Names the limits of the way that leaves fewer of them.
    [[noreturn]] void ThrowOutside(const Candidate& candidate) const
    {
        std::array<vxAxisLimitsRecord, 2> records;
        std::array<std::ptrdiff_t, 2> counts{};
        for (std::size_t way = 0; way < 2; ++way)
        {
            if (GetParameters().KeepsLinearLimits())
                CheckLinearLimits(candidate[way], GetMachine(), LinearLimitTolerance, records[way]);
            if (GetParameters().KeepsRotaryLimits())
                CheckRotaryLimitsModulo(
                    candidate[way], GetMachine(), GetParameters().angleTolForMachineLimits, records[way]);
            counts[way] = std::ranges::count(records[way].axes, false, &vxAxisLimitsRecord::Axis::IsInside);
        }
        ThrowMachineLimitsError(counts[0] < counts[1] ? records[0] : records[1], GetMachine());
    }

    /// Goes on from the last step.
    [[nodiscard]] PostedStep Follow(const Candidate& candidate) const
    {
        const SolutionChoice choice =
            ChooseSolution(m_steps.back(), candidate[0], candidate[1], GetMachine(), GetParameters());
        PostedStep step = candidate[static_cast<std::size_t>(choice.solution)];
        step.SetTurnsOver(choice.turnsOver);
        return step;
    }

    /// Whether the axes have to turn over on the way to a step because one way to hold the tool ends there, although
    /// both were possible in a link before.
    [[nodiscard]] bool HasJump(const PostedStep& start, const PostedSteps& between, const PostedStep& next) const
    {
        if (!m_branches[0] || !m_branches[1])
            return false;
        const auto isJump = [this](const PostedStep& from, const PostedStep& to)
        { return to.IsOnlySolution() && GetLargestTurn(from, to) > GetParameters().angleChangeLimit; };
        const PostedStep* previous = &start;
        for (const PostedStep& step : between)
            if (isJump(*std::exchange(previous, &step), step))
                return true;
        return isJump(*previous, next);
    }

    /// Has the axes turn over in a link, once for each jump.
    std::size_t GoBack(std::size_t source)
    {
        const BranchPoint branch = *m_branches[m_areInside[0] ? 0 : 1];
        // Where both ways are the same, a later step tells which one was taken.
        const auto start = m_steps.begin() + static_cast<std::ptrdiff_t>(branch.step);
        const auto leaning = std::ranges::find(start, m_steps.end(), AngleState::Determined, &PostedStep::GetPole);
        const bool wasFirstSolution = leaning == m_steps.end() || leaning->GetSolution() == 0;
        m_lastJump = source;
        m_branches = {};
        m_steps.resize(branch.step);
        m_woundAngles = branch.woundAngles;
        m_otherPair = ChangeParameters(m_solver,
                                       [&](vxQDLParam& parameters)
                                       {
                                           parameters.autoAnglePair = false;
                                           parameters.angleSelectOtherPair = wasFirstSolution;
                                       });
        return branch.source;
    }

    void RecordBranchPoints(const PostedStep& step, const BranchPoint& branch)
    {
        const vxQDLParam& parameters = GetParameters();
        if (parameters.machineLimits == vxQDLParam::NoLimits || !parameters.autoAnglePair ||
            parameters.interpolationType != vxQDLParam::InterpolateVectors)
            return;
        for (std::size_t way = 0; way < 2; ++way)
            if (!m_areInside[way])
                m_branches[way].reset();
            else if (step.GetMoveType() != vxPostedMove::Contour &&
                     (!m_branches[way] || GetPriority(m_branches[way]->type) < GetPriority(branch.type)))
                m_branches[way] = branch;
    }

    /// Counts how far the axes have been wound up. Where one reaches its limit and can't be turned back, they turn
    /// over.
    void TurnOverAtLimit(const Candidate& candidate, PostedStep& step)
    {
        if (!GetParameters().autoAnglePair || !GetParameters().KeepsRotaryLimits() || Wind(step, m_woundAngles))
            return;
        PostedStep other = candidate[1 - step.GetSolution()];
        Angles angles = m_woundAngles;
        if (Wind(other, angles) && IsWithinLimits(other, GetMachine(), GetParameters()))
        {
            step = std::move(other);
            step.SetTurnsOver(true);
            m_woundAngles = angles;
        }
    }

    /// @param angles of the last move with all turns, and then of this one
    /// @returns false where an axis would leave its limits, and can't be turned back; the angles stay then
    [[nodiscard]] bool Wind(const PostedStep& step, Angles& angles) const
    {
        Angles wound{};
        for (std::size_t axis = 0; axis < step.GetAngles().size(); ++axis)
        {
            const RotaryAxis& limits = GetMachine().GetRotaryAxes()[axis];
            const double tolerance = GetParameters().angleTolForMachineLimits;
            const double angle = step.GetAngles()[axis];
            wound[axis] = m_steps.empty() ? GetStartAngle(axis, angle)
                                          : angle + 360.0 * misc::GetTurnsToNearest(angles[axis], angle);
            const bool isInside =
                wound[axis] >= limits.minimum - tolerance && wound[axis] <= limits.maximum + tolerance;
            const bool canBeRewound = GetParameters().retractAndRewindEnable && limits.maximum - limits.minimum >= 360;
            if (!isInside && !canBeRewound && !m_steps.empty())
                return false;
        }
        angles = wound;
        return true;
    }

    [[nodiscard]] double BringIntoRange(std::size_t axis, double angle) const
    {
        const RotaryAxis& limits = GetMachine().GetRotaryAxes()[axis];
        return BringAngleIntoRange(angle, limits.minimum, limits.maximum);
    }

    /// As near to the preferred angle as whole turns lead, if there is one for this axis. Saws start without such
    /// turns.
    [[nodiscard]] double GetStartAngle(std::size_t axis, double angle) const
    {
        const auto type = GetParameters().startAngleType;
        const bool isPreferred =
            GetMachine().GetRotaryAxes().size() > 1 && GetMachine().GetMachineType() != vxMachDef::ChainSaw &&
            ((axis == 0 && type == vxQDLParam::FirstSolution) || (axis == 1 && type == vxQDLParam::SecondSolution));
        const double turn =
            isPreferred ? 360.0 * misc::GetTurnsToNearest(GetParameters().preferredStartAngle, angle) : 0;
        return BringIntoRange(axis, angle + turn);
    }

    void BringAnglesIntoRange()
    {
        const auto start = std::ranges::find(m_steps, AngleState::Determined, &PostedStep::GetAngleState);
        for (auto step = m_steps.begin(); step != m_steps.end(); ++step)
            for (std::size_t axis = 0; axis < step->GetAngles().size(); ++axis)
            {
                double& angle = step->GetAngles()[axis];
                angle = step == start ? GetStartAngle(axis, angle) : BringIntoRange(axis, angle);
            }
        if (start != m_steps.end())
            ResolveStart({m_steps.begin(), start}, *start);
    }

    /// From the step in which the tool first leans back to the start, an axis that may stand anywhere stands as the
    /// next step has it. Where the slides can't follow that, it stays as it was, and turns later.
    void ResolveStart(std::span<PostedStep> steps, const PostedStep& next) const
    {
        PostedSteps resolved(steps.begin(), steps.end());
        const PostedStep* following = &next;
        for (PostedStep& step : std::views::reverse(resolved))
            m_solver.ResolveFreeAngle(*std::exchange(following, &step), step);
        const auto isOutside = [this](const PostedStep& step)
        { return ExceedsLinearLimits(step, GetMachine(), LinearLimitTolerance); };
        if (!GetParameters().KeepsLinearLimits() || std::ranges::none_of(resolved, isOutside) ||
            std::ranges::any_of(steps, isOutside))
            std::ranges::move(resolved, steps.begin());
    }

    const SourceMoves& m_sources;
    const PoseSolver& m_solver;
    misc::vxAutoPointer<const PoseSolver> m_otherPair; ///< for a move to which the toolpath was gone back
    PostedSteps m_steps;
    std::array<bool, 2> m_areInside{};                    ///< whether both ways to hold the tool keep the limits
    std::array<std::optional<BranchPoint>, 2> m_branches; ///< for each way, since it was last outside
    std::size_t m_lastJump = 0;                           ///< the move from which the toolpath was last gone back
    Angles m_woundAngles{};                               ///< of the last move, with all turns
};

} // namespace

PostedSteps PostInOrder(const SourceMoves& sources, const PoseSolver& solver)
{
    const bool turnsSaw = !sources.moves.empty() && solver.GetMachine().GetMachineType() != vxMachDef::ChainSaw &&
                          GetSawDirection(*sources.moves.front().move);
    if (!turnsSaw)
        return Sequence(sources, solver).Post();
    // The direction of the tool doesn't tell how its saw turns between two moves.
    const auto evenSolver = ChangeParameters(
        solver, [](vxQDLParam& parameters) { parameters.interpolationType = vxQDLParam::InterpolateAngles; });
    return Sequence(sources, *evenSolver).Post();
}

} // namespace post
