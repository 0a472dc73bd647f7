#include <post/toolpaths/TableSides.h>

#include <post/moves/limits.h>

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

constexpr double SideExactness = 1e-9; ///< of lengths and angles after some turns

bool IsFlat(const FreeAxis::Wave& wave) noexcept
{
    return wave.GetHeight() <= SideExactness;
}

double GetCoordinate(const vxMachDef::Point& point, std::size_t axis) noexcept
{
    return std::array{point.x, point.y, point.z}[axis];
}

/// Near which angle of the axis toolpaths are to start, if the parameters say so.
std::optional<double> GetPreferredAngle(const PoseSolver& solver, const FreeAxis& axis) noexcept
{
    const vxQDLParam& parameters = solver.GetParameters();
    const auto type = solver.GetMachine().GetMachineType();
    const auto wanted = axis.GetIndex() == 0 ? vxQDLParam::FirstSolution : vxQDLParam::SecondSolution;
    const bool isPreferred = type == vxMachDef::FourAxis || type == vxMachDef::ChainSaw
                                 ? parameters.startRotationAngleEnable
                                 : parameters.startAngleType == wanted;
    return isPreferred ? std::optional(parameters.preferredStartAngle) : std::nullopt;
}

} // namespace

std::vector<TableSides::Side> TableSides::Order(const PostedStep& start) const
{
    if (!m_axis.IsInTable())
        return {{.kind = Side::Anywhere}};
    std::vector<Side> sides;
    for (std::size_t axis = 0; axis < 3; ++axis)
        for (const bool isOpposite : {false, true})
            sides.push_back({Side::StandStill, axis, isOpposite});
    const auto wanted = FindStartAngle(sides, start);
    if (!wanted)
        return sides;
    const auto getDistance = [&](const Side& side)
    {
        PostedStep step = start;
        const bool isPossible = Place(step, nullptr, side);
        return std::pair(!isPossible, std::round(misc::AngleDistance(m_axis.GetAngle(step), *wanted) / SideExactness));
    };
    std::ranges::stable_sort(sides, {}, getDistance);
    if (GetParameters().solutionForStartTranslation == vxQDLParam::UseCustom)
        sides.insert(sides.begin(), {.kind = Side::Towards});
    return sides;
}

/// The angle that is preferred, or at which the tool is furthest in the direction that is wanted.
std::optional<double> TableSides::FindStartAngle(const std::vector<Side>& sides, const PostedStep& start) const
{
    const vxQDLParam& parameters = GetParameters();
    if (parameters.startAngleType != vxQDLParam::ProvideTranslation)
        return GetPreferredAngle(m_solver, m_axis);
    const auto direction = parameters.solutionForStartTranslation;
    double angle = 0;
    double furthest = -std::numeric_limits<double>::infinity();
    for (const Side& side : sides)
    {
        PostedStep step = start;
        if (direction >= vxQDLParam::UseCustom || !Place(step, nullptr, side))
            continue;
        const double way = GetCoordinate(step.GetPoint(), direction / 2) * (direction % 2 == 0 ? 1 : -1);
        if (way <= furthest + SideExactness)
            continue;
        furthest = way;
        angle = m_axis.GetAngle(step);
    }
    return angle;
}

bool TableSides::Place(PostedStep& step, const PostedStep* previous, const Side& side) const
{
    if (side.kind == Side::Anywhere)
        return TurnIntoTravel(step, previous);
    const Waves waves = m_axis.GetWaves(step);
    if (std::ranges::all_of(waves, IsFlat))
    {
        if (previous != nullptr)
            m_axis.Turn(step, m_axis.GetAngle(*previous));
        return IsAllowed(step);
    }
    const auto angle = FindAngle(waves, side);
    if (!angle)
        return false;
    const double start =
        previous != nullptr ? m_axis.GetAngle(*previous) : GetPreferredAngle(m_solver, m_axis).value_or(0);
    const auto turn = [&](PostedStep& each, double to)
    { m_axis.Turn(each, to + 360.0 * misc::GetTurnsToNearest(start, to)); };
    turn(step, *angle);
    if (GetParameters().limitLinearAxisTravel || previous == nullptr)
        return IsAllowed(step);

    // The tool may change sides where the other one is nearer.
    PostedStep other = step;
    turn(other, *FindAngle(waves, {side.kind, side.axis, !side.isOpposite}));
    const auto getWay = [&](const PostedStep& each) { return std::abs(m_axis.GetAngle(each) - start); };
    if (getWay(other) + SideExactness < getWay(step) && IsAllowed(other))
        step = std::move(other);
    return IsAllowed(step);
}

/// Nothing where the linear axis stands still on all sides, or never gets to its only value.
std::optional<double> TableSides::FindAngle(const Waves& waves, const Side& side) const
{
    if (side.kind == Side::Towards)
    {
        FreeAxis::Wave sum;
        for (std::size_t axis = 0; axis < waves.size(); ++axis)
        {
            const double weight = GetCoordinate(GetParameters().customStartTranslation, axis);
            sum.cosine += weight * waves[axis].cosine;
            sum.sine += weight * waves[axis].sine;
        }
        return IsFlat(sum) ? std::nullopt : std::optional(sum.GetCrest() + (side.isOpposite ? 180 : 0));
    }
    const FreeAxis::Wave& wave = waves[side.axis];
    const LinearAxes& axes = m_solver.GetMachine().GetLinearAxes();
    const double value = GetCoordinate(axes.minimum, side.axis);
    const bool isLocked = value == GetCoordinate(axes.maximum, side.axis);
    const double height = isLocked ? value - wave.mean : 0;
    if (IsFlat(wave) || std::abs(height) > wave.GetHeight() + SideExactness)
        return std::nullopt;
    const double fromCrest = std::acos(std::clamp(height / wave.GetHeight(), -1.0, 1.0)) * misc::DegreesPerRadian;
    return wave.GetCrest() + (side.isOpposite ? fromCrest : -fromCrest);
}

/// Leaves the axis where it was, or turns it forward until it fits.
bool TableSides::TurnIntoTravel(PostedStep& step, const PostedStep* previous) const
{
    const double start = m_axis.GetAngle(previous != nullptr ? *previous : step);
    const auto fits = [&](double angle)
    {
        m_axis.Turn(step, angle);
        return !ExceedsLinearLimits(step, m_solver.GetMachine(), LinearLimitTolerance);
    };
    int way = 0;
    while (way <= 360 && !fits(start + way))
        ++way;
    if (way == 0)
        return true;
    if (way > 360)
    {
        m_axis.Turn(step, start);
        return IsAllowed(step);
    }
    double outside = start + way - 1;
    double inside = start + way;
    while (inside - outside > SideExactness)
    {
        const double middle = (outside + inside) / 2;
        (fits(middle) ? inside : outside) = middle;
    }
    return fits(inside);
}

bool TableSides::IsAllowed(const PostedStep& step) const
{
    return !GetParameters().KeepsLinearLimits() ||
           !ExceedsLinearLimits(step, m_solver.GetMachine(), LinearLimitTolerance);
}

bool TableSides::IsOnAxis(const PostedStep& step) const
{
    return std::ranges::all_of(m_axis.GetWaves(step), IsFlat);
}

} // namespace post
