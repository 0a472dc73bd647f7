#include <post/toolpaths/TableSides.h>

#include <post/moves/limits.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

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

} // namespace

std::vector<TableSides::Side> TableSides::Order(const PostedStep& start) const
{
    std::vector<Side> sides;
    for (std::size_t axis = 0; axis < 3; ++axis)
        if (m_axis.IsInTable() || IsLocked(axis))
            for (const bool rises : {true, false})
                sides.push_back({Side::StandStill, axis, rises});
    if (HasPreferredAngle() || GetParameters().startAngleType == vxQDLParam::ProvideTranslation)
        Rank(sides, start);
    if (m_axis.IsInTable() && GetParameters().solutionForStartTranslation == vxQDLParam::UseCustom)
        sides.insert(sides.begin(), {.kind = Side::Towards});
    sides.push_back({.kind = Side::Anywhere});
    return sides;
}

bool TableSides::IsLocked(std::size_t axis) const noexcept
{
    const LinearAxes& axes = m_solver.GetMachine().GetLinearAxes();
    return GetCoordinate(axes.minimum, axis) == GetCoordinate(axes.maximum, axis);
}

/// Whether toolpaths are to start near a given angle of this axis.
bool TableSides::HasPreferredAngle() const noexcept
{
    const auto type = m_solver.GetMachine().GetMachineType();
    if (type == vxMachDef::FourAxis || type == vxMachDef::ChainSaw)
        return GetParameters().startRotationAngleEnable;
    return GetParameters().startAngleType ==
           (m_axis.GetIndex() == 0 ? vxQDLParam::FirstSolution : vxQDLParam::SecondSolution);
}

/// By how near they are to the angle that is wanted, or to that of the side that is wanted.
void TableSides::Rank(std::vector<Side>& sides, const PostedStep& start) const
{
    struct Ranked
    {
        Side side;
        bool isPossible = false;
        double angle = 0;
        double way = 0; ///< in the direction that is wanted
    };
    std::vector<Ranked> ranked;
    for (const Side& side : sides)
    {
        PostedStep step = start;
        const bool isPossible = Place(step, nullptr, side);
        ranked.push_back({side, isPossible, m_axis.GetAngle(step), GetWantedWay(step)});
    }
    double wanted = GetParameters().preferredStartAngle;
    if (GetParameters().startAngleType == vxQDLParam::ProvideTranslation && !ranked.empty())
        wanted =
            std::ranges::max_element(ranked, {}, [](const Ranked& one) { return std::pair(one.isPossible, one.way); })
                ->angle;
    const auto getRank = [&](const Ranked& one)
    { return std::pair(!one.isPossible, std::round(misc::AngleDistance(one.angle, wanted) / SideExactness)); };
    std::ranges::stable_sort(ranked, {}, getRank);
    std::ranges::transform(ranked, sides.begin(), &Ranked::side);
}

double TableSides::GetWantedWay(const PostedStep& step) const noexcept
{
    const auto wanted = GetParameters().solutionForStartTranslation;
    if (wanted >= vxQDLParam::UseCustom)
        return 0;
    const double way = std::round(GetCoordinate(step.GetPoint(), wanted / 2) / SideExactness) * SideExactness;
    return wanted % 2 == 0 ? way : -way;
}

bool TableSides::Place(PostedStep& step, const PostedStep* previous, const Side& side) const
{
    if (side.kind == Side::Anywhere)
        return TurnIntoTravel(step, previous);
    const auto waves = m_axis.GetWaves(step);
    if (std::ranges::all_of(waves, IsFlat))
    {
        if (previous != nullptr)
            m_axis.Turn(step, m_axis.GetAngle(*previous));
        return IsAllowed(step);
    }
    if (side.kind == Side::Towards)
        return TurnTowards(step, waves);
    return StandStill(step, previous, side, waves[side.axis]);
}

bool TableSides::StandStill(PostedStep& step, const PostedStep* previous, const Side& side,
                            const FreeAxis::Wave& wave) const
{
    if (IsFlat(wave))
        return false; // it stands still on all sides
    const double value = GetCoordinate(m_solver.GetMachine().GetLinearAxes().minimum, side.axis);
    const double part = IsLocked(side.axis) ? (value - wave.mean) / wave.GetHeight() : 0;
    if (std::abs(part) > 1 + SideExactness)
        return false;
    const double fromCrest = std::acos(std::clamp(part, -1.0, 1.0)) * misc::DegreesPerRadian;
    const double rising = wave.GetCrest() - fromCrest;
    const double falling = wave.GetCrest() + fromCrest;
    m_axis.Turn(step, side.rises ? rising : falling);
    if (!GetParameters().limitLinearAxisTravel && previous != nullptr)
        TakeNearerSide(step, *previous, side.rises ? falling : rising);
    return IsAllowed(step);
}

void TableSides::TakeNearerSide(PostedStep& step, const PostedStep& previous, double angle) const
{
    const double from = m_axis.GetAngle(previous);
    if (misc::AngleDistance(angle, from) + SideExactness >= misc::AngleDistance(m_axis.GetAngle(step), from))
        return;
    PostedStep other = step;
    m_axis.Turn(other, angle);
    if (IsAllowed(other))
        step = other;
}

bool TableSides::TurnTowards(PostedStep& step, const std::array<FreeAxis::Wave, 3>& waves) const
{
    FreeAxis::Wave sum;
    for (std::size_t axis = 0; axis < waves.size(); ++axis)
    {
        const double weight = GetCoordinate(GetParameters().customStartTranslation, axis);
        sum.cosine += weight * waves[axis].cosine;
        sum.sine += weight * waves[axis].sine;
    }
    if (IsFlat(sum))
        return false;
    m_axis.Turn(step, sum.GetCrest());
    return IsAllowed(step);
}

/// Leaves the axis where it was, or turns it forward until it fits.
bool TableSides::TurnIntoTravel(PostedStep& step, const PostedStep* previous) const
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

bool TableSides::IsInTravel(const PostedStep& step) const
{
    return !ExceedsLinearLimits(step, m_solver.GetMachine(), SideExactness);
}

bool TableSides::IsAllowed(const PostedStep& step) const
{
    return !GetParameters().KeepsLinearLimits() || IsInTravel(step);
}

bool TableSides::IsOnAxis(const PostedStep& step) const
{
    return std::ranges::all_of(m_axis.GetWaves(step), IsFlat);
}

} // namespace post
