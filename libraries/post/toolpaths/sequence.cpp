#include <post/toolpaths/sequence.h>

#include <post/builders/choosing.h>
#include <post/kinematics/angles.h>
#include <post/moves/limits.h>
#include <post/toolpaths/insertedmoves.h>
#include <post/toolpaths/insertsteps.h>

#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <compare>
#include <optional>

// The rotary axes can turn most tools into place in two ways. On either way they go on smoothly from move to move, but
// to get from one to the other they have to turn over, which takes the tool out of the part. So the toolpath is gone
// back from its end, and for each way of each move it is found how cheap the rest can be. Then it is gone forward, on
// the cheapest way; where both are as cheap, the parameters decide.

namespace post
{
namespace
{

/// What is bad about a way through a toolpath, the worst first.
struct Price
{
    std::uint32_t outside = 0; ///< moves that leave the limits
    std::uint32_t cuts = 0;    ///< in which the axes turn over
    std::uint32_t links = 0;   ///< the same for moves that don't cut; some are better for it than others

    auto operator<=>(const Price&) const = default;
    Price operator+(const Price& other) const noexcept
    {
        return {outside + other.outside, cuts + other.cuts, links + other.links};
    }
};

/// For turning over on the way to a move.
Price GetTurningPrice(const PostedStep& step) noexcept
{
    switch (step.GetMoveType())
    {
    case vxPostedMove::Contour:
        return step.IsRapid() ? Price{.links = 2} : Price{.cuts = 1};
    case vxPostedMove::EntryMacro:
        return {.links = 6};
    case vxPostedMove::Approach:
        return {.links = 5};
    case vxPostedMove::ExitMacro:
        return {.links = 4};
    case vxPostedMove::Retract:
        return {.links = 3};
    case vxPostedMove::ConnectionOutsideClearanceArea:
        return {.links = 2};
    default:
        return {.links = 1};
    }
}

/// Of all rotary axes together.
double GetTurnFromZero(const PostedStep& step) noexcept
{
    double turn = 0;
    for (const double angle : step.GetAngles())
        turn += misc::AngleDistance(angle, 0.0);
    return turn;
}

/// For starting otherwise than the parameters want it.
constexpr Price OtherStart{.links = 5};

/// One that doesn't exchange the two ways from move to move.
misc::vxAutoPointer<const PoseSolver> MakeSteadySolver(const PoseSolver& solver)
{
    PostingSetup setup = solver.GetSetup();
    setup.parameters.firstSolutionCloseTo0Enable = false;
    return MakePoseSolver(solver.GetMachine(), setup);
}

class Sequence
{
public:
    Sequence(const SourceMoves& sources, const PoseSolver& solver)
        : m_sources(sources), m_solver(solver), m_steadySolver(MakeSteadySolver(solver))
    {
        m_steps.reserve(sources.moves.size());
        m_others.reserve(sources.moves.size());
        for (const SourceMove& source : sources.moves)
            Add(m_steadySolver->Solve(*source.move, source.notes));
    }

    [[nodiscard]] PostedSteps Post()
    {
        if (m_steps.empty())
            return {};
        if (GetParameters().autoAnglePair)
            FindCheapestWays();
        Take(0, ChooseStart());
        m_solver.ApplyPreferredStartAngle(m_steps.front());
        std::size_t start = 0; // the first move that leaves no axis free
        for (std::size_t index = 1; index < m_steps.size(); ++index)
        {
            const bool hasStarted = m_steps[start].GetAngleState() == AngleState::Determined;
            start = hasStarted ? start : index;
            Take(index, Choose(index, hasStarted));
            KeepFreeAngle(index, index - 1);
        }
        for (std::size_t index = start; index-- > 0;)
            KeepFreeAngle(index, index + 1);
        TurnStart();
        std::size_t index = 0;
        InsertSteps(m_steps,
                    [&](const PostedStep&, const PostedStep&, PostedSteps& inserted) { Connect(++index, inserted); });
        return std::move(m_steps);
    }

private:
    using Angles = std::array<double, 3>;

    /// The way that a step doesn't take.
    struct OtherWay
    {
        Angles angles{};
        vxPostedMove::Point point;
        std::array<bool, 2> areInside{}; ///< whether each way keeps the limits
        std::array<bool, 2> goOn{};      ///< for each way, which ones of the next move lead on at the lowest price
        std::array<bool, 2> turnOver{};
        bool isSecond = true;
    };

    [[nodiscard]] const vxQDLParam& GetParameters() const noexcept { return m_solver.GetParameters(); }

    void Add(PoseSolver::Candidate candidate)
    {
        OtherWay other{.point = candidate[1].GetPoint()};
        std::ranges::copy(std::as_const(candidate[1]).GetAngles(), other.angles.begin());
        for (std::size_t way = 0; way < 2; ++way)
            other.areInside[way] = IsWithinLimits(candidate[way], m_solver.GetMachine(), GetParameters());
        candidate[0].SetSource(m_steps.size());
        m_steps.push_back(std::move(candidate[0]));
        m_others.push_back(other);
    }

    /// @param way 0 or 1
    [[nodiscard]] std::span<const double> GetAngles(std::size_t index, std::size_t way) const noexcept
    {
        const auto taken = m_steps[index].GetAngles();
        const OtherWay& other = m_others[index];
        return (way == 1) == other.isSecond ? std::span(other.angles).first(taken.size()) : taken;
    }

    void Take(std::size_t index, std::size_t way)
    {
        OtherWay& other = m_others[index];
        if ((way == 1) != other.isSecond)
            return;
        PostedStep& step = m_steps[index];
        std::ranges::swap_ranges(step.GetAngles(), other.angles);
        const auto point = step.GetPoint();
        step.SetPoint(other.point);
        other.point = point;
        other.isSecond = !other.isSecond;
    }

    [[nodiscard]] std::size_t GetTakenWay(std::size_t index) const noexcept { return m_others[index].isSecond ? 0 : 1; }

    [[nodiscard]] PostedStep MakeStep(std::size_t index, std::size_t way) const
    {
        PostedStep step = m_steps[index];
        if (way == GetTakenWay(index))
            return step;
        std::ranges::copy(GetAngles(index, way), step.GetAngles().begin());
        step.SetPoint(m_others[index].point);
        return step;
    }

    /// From one way of the move before to one of this one.
    [[nodiscard]] double GetTurn(std::size_t index, std::size_t from, std::size_t to) const noexcept
    {
        const auto before = GetAngles(index - 1, from);
        const auto after = GetAngles(index, to);
        double largest = 0;
        for (std::size_t axis = 0; axis < after.size(); ++axis)
            largest = std::max(largest, misc::AngleDistance(before[axis], after[axis]));
        return largest;
    }

    [[nodiscard]] bool HasOneWay(std::size_t index) const noexcept
    {
        return m_steps[index].GetAngleState() == AngleState::Determined &&
               std::ranges::equal(GetAngles(index, 0), GetAngles(index, 1));
    }

    /// How far an axis may turn from step to step, if the tool is to keep its direction in between. 0 for any way.
    [[nodiscard]] double GetLongestTurn(std::size_t index) const noexcept
    {
        const vxQDLParam& parameters = GetParameters();
        const bool isRapid = m_steps[index].IsRapid();
        const bool isEnabled =
            isRapid ? parameters.interpolationRapidRateStepEnable : parameters.interpolationStepEnable;
        const double step = isRapid ? parameters.interpolationRapidRateStep : parameters.interpolationStep;
        return isEnabled && step > 0 && parameters.interpolationType == vxQDLParam::InterpolateVectors ? step : 0;
    }

    /// Whether the axes have to turn over between two moves, instead of going on.
    [[nodiscard]] bool TurnsOver(std::size_t index, std::size_t from, std::size_t to) const
    {
        if (m_steps[index - 1].GetAngleState() != AngleState::Determined ||
            m_steps[index].GetAngleState() != AngleState::Determined)
            return false;
        const bool isAlone = m_solver.GetMachine().GetRotaryAxes().size() == 1;
        if (isAlone && GetParameters().interpolationType != vxQDLParam::InterpolateVectors && !m_steps[index].IsRapid())
            return false; // the axis just turns on, however far
        const double longest = GetLongestTurn(index);
        if (longest == 0 || HasOneWay(index - 1) || HasOneWay(index))
            return GetTurn(index, from, to) > GetParameters().angleChangeLimit;
        if (from == to)
            return false;
        const double turn = GetTurn(index, from, to);
        return turn > longest && !(turn < 90 && GetTurn(index, from, from) > 90 && LeadsThroughPole(index, from, to));
    }

    /// At a pole both ways meet.
    [[nodiscard]] bool LeadsThroughPole(std::size_t index, std::size_t from, std::size_t to) const
    {
        const PostedStep next = MakeStep(index, to);
        PostedSteps steps = {MakeStep(index - 1, from)};
        AddStepsBetween(steps.front(), next, m_solver, steps);
        steps.push_back(next);
        double turn = 0;
        for (std::size_t count = 1; count < steps.size(); ++count)
            turn += GetLargestTurn(steps[count - 1], steps[count]);
        return turn < 2 * GetLargestTurn(steps.front(), next);
    }

    void FindCheapestWays()
    {
        for (std::size_t index = m_steps.size() - 1; index > 0; --index)
        {
            std::array<Price, 2> prices;
            for (std::size_t from = 0; from < 2; ++from)
            {
                std::array<Price, 2> next;
                for (std::size_t to = 0; to < 2; ++to)
                    next[to] = m_restPrices[to] + Price{.outside = m_others[index].areInside[to] ? 0U : 1U} +
                               (TurnsOver(index, from, to) ? GetTurningPrice(m_steps[index]) : Price());
                prices[from] = std::min(next[0], next[1]);
                m_others[index].goOn[from] = next[from] == prices[from];
                m_others[index].turnOver[from] = next[1 - from] == prices[from];
            }
            m_restPrices = prices;
        }
    }

    [[nodiscard]] std::size_t ChooseStart() const
    {
        const auto& areInside = m_others.front().areInside;
        if (!areInside[0] && !areInside[1])
            ThrowOutside();
        const std::size_t wanted = GetWantedStart(0);
        if (areInside[0] != areInside[1])
            return areInside[0] ? 0 : 1;
        return m_restPrices[1 - wanted] + OtherStart < m_restPrices[wanted] ? 1 - wanted : wanted;
    }

    /// The parameters may count the ways by how near they are to 0. Those of saws only count so here.
    [[nodiscard]] std::size_t GetWantedStart(std::size_t index) const
    {
        const SourceMove& source = m_sources.moves[index];
        PoseSolver::Candidate candidate = m_solver.Solve(*source.move, source.notes);
        const bool prefersNearestToZero = m_solver.GetMachine().GetMachineType() == vxMachDef::ChainSaw &&
                                          GetParameters().autoAnglePair && GetParameters().firstSolutionCloseTo0Enable;
        if (prefersNearestToZero && GetTurnFromZero(candidate[0]) > GetTurnFromZero(candidate[1]))
            std::swap(candidate[0], candidate[1]);
        for (PostedStep& step : candidate)
            m_solver.ApplyPreferredStartAngle(step);
        const PostedStep& wanted =
            candidate[static_cast<std::size_t>(ChooseStartSolution(candidate[0], candidate[1], GetParameters()))];
        return GetLargestTurn(wanted, MakeStep(index, 0)) <= GetLargestTurn(wanted, MakeStep(index, 1)) ? 0 : 1;
    }

    /// Names the limits of the way that leaves fewer of them.
    [[noreturn]] void ThrowOutside() const
    {
        std::array<vxAxisLimitsRecord, 2> records;
        std::array<std::ptrdiff_t, 2> counts{};
        const vxMachDef& machine = m_solver.GetMachine();
        for (std::size_t way = 0; way < 2; ++way)
        {
            const PostedStep step = MakeStep(0, way);
            if (GetParameters().KeepsLinearLimits())
                CheckLinearLimits(step, machine, cadcam::Rounding, records[way]);
            if (GetParameters().KeepsRotaryLimits())
                CheckRotaryLimitsModulo(step, machine, GetParameters().angleTolForMachineLimits, records[way]);
            counts[way] = std::ranges::count(records[way].axes, false, &vxAxisLimitsRecord::Axis::IsInside);
        }
        ThrowMachineLimitsError(counts[0] < counts[1] ? records[0] : records[1], machine);
    }

    [[nodiscard]] std::size_t Choose(std::size_t index, bool hasStarted) const
    {
        const std::size_t from = GetTakenWay(index - 1);
        const OtherWay& ways = m_others[index];
        if (!GetParameters().autoAnglePair)
            return ways.areInside[0] != ways.areInside[1] ? (ways.areInside[0] ? 0 : 1)
                                                          : (GetParameters().angleSelectOtherPair ? 1 : 0);
        if (ways.goOn[from] != ways.turnOver[from])
            return ways.goOn[from] ? from : 1 - from;
        if (!hasStarted)
            return GetWantedStart(index);
        return static_cast<std::size_t>(
            ChooseNearestSolution(m_steps[index - 1], MakeStep(index, 0), MakeStep(index, 1), GetParameters()));
    }

    /// An axis that may stand anywhere stays where it is. Where its turn is to be spread later, it still counts as
    /// free.
    void KeepFreeAngle(std::size_t index, std::size_t neighbour)
    {
        PostedStep& step = m_steps[index];
        const AngleState state = step.GetAngleState();
        const bool hasSawAngle = m_sources.moves[index].move->GetKind() == cadcam::vxCNCMove::Kind::SixAxis &&
                                 m_solver.GetMachine().GetMachineType() != vxMachDef::ChainSaw;
        if (state == AngleState::Determined || hasSawAngle)
            return;
        PostedStep reference = m_steps[neighbour];
        reference.SetAngleState(AngleState::Determined);
        m_solver.ResolveFreeAngle(reference, step);
        const auto handling = GetParameters().poleHandling;
        if (handling == vxQDLParam::LinearInterpolation || handling == vxQDLParam::SmoothInterpolation)
            step.SetAngleState(state);
    }

    /// All others follow the first step by whole turns.
    void TurnStart()
    {
        PostedStep& step = m_steps.front();
        const auto axes = m_solver.GetMachine().GetRotaryAxes();
        const auto type = GetParameters().startAngleType;
        for (std::size_t axis = 0; axis < axes.size(); ++axis)
        {
            double& angle = step.GetAngles()[axis];
            const bool isPreferred = axes.size() > 1 && ((axis == 0 && type == vxQDLParam::FirstSolution) ||
                                                         (axis == 1 && type == vxQDLParam::SecondSolution));
            if (isPreferred)
                angle += 360.0 * misc::GetTurnsToNearest(GetParameters().preferredStartAngle, angle);
            if (angle < axes[axis].minimum || angle > axes[axis].maximum)
                angle = BringAngleIntoRange(angle, axes[axis].minimum, axes[axis].maximum);
        }
    }

    void Connect(std::size_t index, PostedSteps& inserted) const
    {
        const PostedStep& previous = m_steps[index - 1];
        const PostedStep& step = m_steps[index];
        const std::size_t to = GetTakenWay(index);
        // Both ways meet at a pole, so that is the place to go over.
        const std::size_t from =
            previous.GetAngleState() == AngleState::Determined && !HasOneWay(index - 1) ? GetTakenWay(index - 1) : to;
        const bool endsAtPole = step.GetAngleState() != AngleState::Determined;
        if ((from == to || endsAtPole) && !HasOneWay(index))
            AddStepsOnWay(previous, step, static_cast<Solution>(from), *m_steadySolver, inserted);
        else if (const double turn = GetLargestTurn(previous, step); turn <= GetLongestTurn(index))
            AddBlendedSteps(previous, step, m_solver, inserted);
        else if (!TurnsOver(index, from, to))
            AddStepsBetween(previous, step, m_solver, inserted);
        else if (step.IsRapid() || turn <= GetParameters().angleChangeLimit)
            AddBlendedSteps(previous, step, m_solver, inserted);
        else
            AddStepsAcross(
                previous, step, {static_cast<Solution>(from), static_cast<Solution>(to)}, *m_steadySolver, inserted);
    }

    const SourceMoves& m_sources;
    const PoseSolver& m_solver;
    misc::vxAutoPointer<const PoseSolver> m_steadySolver;
    PostedSteps m_steps;
    std::vector<OtherWay> m_others;      ///< one for each step
    std::array<Price, 2> m_restPrices{}; ///< of all behind the first move, for each way of that
};

} // namespace

PostedSteps PostInOrder(const SourceMoves& sources, const PoseSolver& solver)
{
    return Sequence(sources, solver).Post();
}

} // namespace post
