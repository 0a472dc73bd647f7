#include <post/toolpaths/headandtable.h>

#include <post/moves/limits.h>
#include <post/toolpaths/FreeAxis.h>
#include <post/toolpaths/finishing.h>
#include <post/toolpaths/insertedmoves.h>
#include <post/toolpaths/keeplimits.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <limits>

// While the free axis turns, each linear axis goes up and down once in a turn: its value is a wave over the angle. So
// there are two angles at which it has a given value, one where it rises and one where it falls. These are the two
// sides of the free axis on which the tool can stay.

namespace post
{
namespace
{

constexpr double Exactness = 1e-9; ///< of lengths after some turns

double GetCoordinate(const vxMachDef::Point& point, std::size_t axis) noexcept
{
    return std::array{point.x, point.y, point.z}[axis];
}

bool IsStandingStill(const LinearAxes& axes, std::size_t axis) noexcept
{
    return GetCoordinate(axes.minimum, axis) == GetCoordinate(axes.maximum, axis);
}

/// Turns have left some rounding in the values of axes that can't move at all.
void SettleLockedAxes(PostedStep& step, const LinearAxes& axes) noexcept
{
    vxMachDef::Point point = step.GetPoint();
    double* const values[] = {&point.x, &point.y, &point.z};
    for (std::size_t axis = 0; axis < std::size(values); ++axis)
        if (const double locked = GetCoordinate(axes.minimum, axis);
            IsStandingStill(axes, axis) && std::abs(*values[axis] - locked) <= Exactness)
            *values[axis] = locked;
    step.SetPoint(point);
}

/// Where the free axis puts the tool.
struct Side
{
    enum Kind : std::uint8_t
    {
        StandStill, ///< one linear axis has the same value all the time
        Towards,    ///< the tool is as far as it gets in the direction that the parameters name
        Anywhere    ///< within the travel of the linear axes
    };
    Kind kind = Anywhere;
    std::size_t axis = 0; ///< that stands still: X, Y or Z
    bool rises = false;   ///< whether its value would grow with the angle

    bool operator==(const Side&) const = default;
};

class FreeAxisPoster
{
public:
    FreeAxisPoster(const SourceMoves& sources, const PoseSolver& solver, const FreeAxis& axis)
        : m_sources(sources), m_solver(solver), m_axis(axis), m_freeSolver(MakeFreeSolver(solver))
    {
    }

    [[nodiscard]] PostedSteps Post()
    {
        for (const Side& side : OrderSides())
            if (TryPosting(side))
                return std::move(m_steps);
        // Nothing keeps all limits. If they count, it will be told which ones are exceeded.
        m_isForced = true;
        TryPosting({.kind = m_axis.IsInTable() ? Side::StandStill : Side::Anywhere});
        return std::move(m_steps);
    }

private:
    [[nodiscard]] const vxQDLParam& GetParameters() const noexcept { return m_solver.GetParameters(); }
    [[nodiscard]] const LinearAxes& GetLinearAxes() const noexcept { return m_solver.GetMachine().GetLinearAxes(); }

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

    /// In the order in which they are to be tried.
    [[nodiscard]] std::vector<Side> OrderSides() const
    {
        std::vector<Side> sides;
        if (m_axis.IsInTable())
        {
            for (std::size_t axis = 0; axis < 3; ++axis)
                for (const bool rises : {true, false})
                    sides.push_back({Side::StandStill, axis, rises});
            RankSides(sides);
            if (GetParameters().solutionForStartTranslation == vxQDLParam::UseCustom)
                sides.insert(sides.begin(), {.kind = Side::Towards});
        }
        sides.push_back({.kind = Side::Anywhere});
        return sides;
    }

    /// Whether toolpaths are to start near a given angle of this axis.
    [[nodiscard]] bool HasPreferredAngle() const noexcept
    {
        const bool isAlone = m_solver.GetMachine().GetMachineType() == vxMachDef::FourAxis ||
                             m_solver.GetMachine().GetMachineType() == vxMachDef::ChainSaw;
        const auto type = m_axis.GetIndex() == 0 ? vxQDLParam::FirstSolution : vxQDLParam::SecondSolution;
        return isAlone ? GetParameters().startRotationAngleEnable : GetParameters().startAngleType == type;
    }

    /// By how near they start to what the parameters want.
    void RankSides(std::vector<Side>& sides) const
    {
        const bool wantsTranslation = GetParameters().startAngleType == vxQDLParam::ProvideTranslation;
        if (!wantsTranslation && !HasPreferredAngle())
            return;
        const PostedStep start = FindStartBesideAxis();
        struct Ranked
        {
            Side side;
            double angle = 0;
            double way = std::numeric_limits<double>::infinity(); ///< in the direction that is wanted
            bool isPossible = false;
        };
        std::vector<Ranked> ranked;
        for (const Side& side : sides)
        {
            PostedStep step = start;
            const bool isPossible = Place(step, nullptr, side);
            ranked.push_back({side, m_axis.GetAngle(step), GetWantedWay(step.GetPoint()), isPossible});
        }
        double wanted = GetParameters().preferredStartAngle;
        if (wantsTranslation)
            wanted = std::ranges::max_element(
                         ranked, {}, [](const Ranked& one) { return std::pair(one.isPossible, one.way); })
                         ->angle;
        const auto getRank = [&](const Ranked& one)
        { return std::pair(!one.isPossible, std::round(misc::AngleDistance(one.angle, wanted) / Exactness)); };
        std::ranges::stable_sort(ranked, {}, getRank);
        std::ranges::transform(ranked, sides.begin(), &Ranked::side);
    }

    /// The first move that tells the sides apart.
    [[nodiscard]] PostedStep FindStartBesideAxis() const
    {
        for (std::size_t source = 0; source < m_sources.moves.size(); ++source)
        {
            PostedStep step = Solve(source);
            const auto waves = m_axis.GetWaves(step);
            if (std::ranges::any_of(waves, [](const auto& wave) { return wave.GetHeight() > Exactness; }))
                return step;
        }
        return Solve(0);
    }

    [[nodiscard]] double GetWantedWay(const vxMachDef::Point& point) const noexcept
    {
        const auto wanted = GetParameters().solutionForStartTranslation;
        if (wanted >= vxQDLParam::UseCustom)
            return 0;
        const double way = GetCoordinate(point, wanted / 2);
        return wanted % 2 == 0 ? way : -way;
    }

    /// @returns false where the tool can't stay on that side
    bool TryPosting(const Side& side)
    {
        m_steps.clear();
        for (std::size_t source = 0; source < m_sources.moves.size(); ++source)
        {
            PostedStep step = Solve(source);
            if (!Place(step, m_steps.empty() ? nullptr : &m_steps.back(), side) && !m_isForced)
                return false;
            if (!m_steps.empty() && !AddStepsTowards(step, side) && !m_isForced)
                return false;
            m_steps.push_back(std::move(step));
        }
        UnwindAngles(m_steps);
        RetractAtLargeTurns(m_steps, m_solver);
        const bool isInside = TryRotaryLimits(m_steps, m_solver);
        for (PostedStep& step : m_steps)
            SettleLockedAxes(step, GetLinearAxes());
        return isInside;
    }

    /// Adds what has to stand between the last step and the next one, half way first.
    bool AddStepsTowards(const PostedStep& next, const Side& side)
    {
        const PostedStep previous = m_steps.back();
        if (IsNear(previous, next))
            return true;
        PostedStep middle = MakeStepBetween(previous, next, 0.5, m_solver);
        m_axis.TurnHalfWay(middle, previous, next);
        const bool isPlaced = StaysOnPart(previous, next) || Place(middle, &previous, side);
        if ((!isPlaced || !AddStepsTowards(middle, side)) && !m_isForced)
            return false;
        m_steps.push_back(std::move(middle));
        return AddStepsTowards(next, side);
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
        const bool hasSaw = m_solver.GetMachine().GetMachineType() == vxMachDef::ChainSaw;
        if (!hasSaw && StaysOnPart(previous, next)) // the tip lies on the axis, so it doesn't matter how that turns
            return true;
        if (next.IsRapid())
            return isShorter(way, parameters.interpolationRapidRateDistEnable, parameters.interpolationRapidRateDist) &&
                   isShorter(turn, parameters.interpolationRapidRateStepEnable, parameters.interpolationRapidRateStep);
        return isShorter(way, parameters.interpolationDistEnable, parameters.interpolationDist) &&
               isShorter(turn, parameters.interpolationStepEnable, parameters.interpolationStep);
    }

    /// Turns the free axis so that the tool stands on that side.
    bool Place(PostedStep& step, const PostedStep* previous, const Side& side) const
    {
        if (side.kind == Side::Anywhere)
            return TurnIntoTravel(step, previous);
        const auto waves = m_axis.GetWaves(step);
        const auto isFlat = [](const auto& wave) { return wave.GetHeight() <= Exactness; };
        if (std::ranges::all_of(waves, isFlat)) // the tip lies on the axis
        {
            if (previous != nullptr)
                m_axis.Turn(step, m_axis.GetAngle(*previous));
            return IsInTravel(step);
        }
        if (side.kind == Side::Towards)
            return TurnTowards(step, waves);

        const auto& wave = waves[side.axis];
        const bool isLocked = IsStandingStill(GetLinearAxes(), side.axis);
        const double value = isLocked ? GetCoordinate(GetLinearAxes().minimum, side.axis) : wave.mean;
        const double part = (value - wave.mean) / wave.GetHeight();
        if (isFlat(wave) || std::abs(part) > 1 + Exactness)
            return false;
        const double fromCrest = std::acos(std::clamp(part, -1.0, 1.0)) * misc::DegreesPerRadian;
        const double rising = wave.GetCrest() - fromCrest;
        const double falling = wave.GetCrest() + fromCrest;
        m_axis.Turn(step, side.rises ? rising : falling);
        if (!GetParameters().limitLinearAxisTravel && previous != nullptr)
            TakeNearerSide(step, *previous, side.rises ? falling : rising);
        return IsInTravel(step);
    }

    void TakeNearerSide(PostedStep& step, const PostedStep& previous, double angle) const
    {
        const double from = m_axis.GetAngle(previous);
        if (misc::AngleDistance(angle, from) + Exactness >= misc::AngleDistance(m_axis.GetAngle(step), from))
            return;
        PostedStep other = step;
        m_axis.Turn(other, angle);
        if (IsInTravel(other))
            step = other;
    }

    bool TurnTowards(PostedStep& step, const std::array<FreeAxis::Wave, 3>& waves) const
    {
        FreeAxis::Wave sum;
        for (std::size_t axis = 0; axis < waves.size(); ++axis)
        {
            const double weight = GetCoordinate(GetParameters().customStartTranslation, axis);
            sum.cosine += weight * waves[axis].cosine;
            sum.sine += weight * waves[axis].sine;
        }
        if (sum.GetHeight() <= Exactness)
            return false;
        m_axis.Turn(step, sum.GetCrest());
        return IsInTravel(step);
    }

    /// Leaves the axis where it was, or turns it forward until the linear axes are within their travel.
    bool TurnIntoTravel(PostedStep& step, const PostedStep* previous) const
    {
        const double start = m_axis.GetAngle(previous != nullptr ? *previous : step);
        const auto fits = [&](double angle)
        {
            m_axis.Turn(step, angle);
            return IsInTravel(step);
        };
        int way = 0;
        while (way <= 360 && !fits(start + way))
            ++way;
        if (way == 0 || way > 360)
            return way == 0 || fits(start);
        double outside = start + way - 1;
        double inside = start + way;
        while (inside - outside > Exactness)
        {
            const double middle = (outside + inside) / 2;
            (fits(middle) ? inside : outside) = middle;
        }
        return fits(inside);
    }

    /// Whether or not the limits count: this is what the free axis turns for.
    [[nodiscard]] bool IsInTravel(const PostedStep& step) const
    {
        return !ExceedsLinearLimits(step, m_solver.GetMachine(), Exactness);
    }

    const SourceMoves& m_sources;
    const PoseSolver& m_solver;
    const FreeAxis& m_axis;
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
