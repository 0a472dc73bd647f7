#include <post/toolpaths/clearing.h>

#include <post/kinematics/machinepoints.h>
#include <post/machines/stops.h>
#include <post/moves/toolaxis.h>
#include <post/toolpaths/AngleRange.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>
#include <compare>
#include <functional>
#include <numeric>
#include <optional>
#include <queue>

namespace post
{
namespace
{

using Point = PartExtent::Point;

/// By which the axis that turns furthest does so, whole turns included.
double GetDegrees(const TurnInAir& turn) noexcept
{
    double largest = 0;
    for (std::size_t axis = 0; axis < turn[0].GetAngles().size(); ++axis)
        largest = std::max(largest, std::abs(turn[1].GetAngles()[axis] - turn[0].GetAngles()[axis]));
    return largest;
}

/// Where the tool is on the part when all axes have gone this share of the way.
struct ToolInAir
{
    ToolInAir(const TurnInAir& turn, double share, const PoseSolver& solver)
    {
        const auto& [from, to] = turn;
        std::array<double, 3> values{};
        const std::span angles(values.data(), from.GetAngles().size());
        for (std::size_t axis = 0; axis < angles.size(); ++axis)
            angles[axis] = std::lerp(from.GetAngles()[axis], to.GetAngles()[axis], share);
        const vxMachDef& machine = solver.GetMachine();
        const PostingSetup& setup = solver.GetSetup();
        tip = vxMachDefUtils::GetToolpathPoint(
            machine, setup.offset, setup.toolLength, (1 - share) * from.GetPoint() + share * to.GetPoint(), angles);
        direction = vxMachDefUtils::GetDirectionOnPart(machine, machine.GetSpindleDirection(), angles);
    }

    Point tip;
    Point direction;
};

/// From the end of the tool to its tip, as a rod as thick as all that is mounted there, with round ends.
PartExtent::Line GetRod(const ToolInAir& tool, const PoseSolver& solver) noexcept
{
    const PostingSetup& setup = solver.GetSetup();
    const auto& holder = solver.GetMachine().GetTransforms().tool;
    const double length = setup.toolLength + (holder ? GetLength(holder->GetTranslation()) : 0);
    return {tool.tip + setup.toolRadius * tool.direction,
            tool.tip + std::max(length, 2 * setup.toolRadius) * tool.direction};
}

/// Whether a head has swung the tool into a hollow, together with all that holds it. How far the toolpath reaches tells
/// nothing about the room there.
bool IsInHollow(const PostedStep& step, const PartExtent::Line& rod, const PartExtent& part, const PoseSolver& solver)
{
    constexpr double Aside = 0.5; // the cosine of 60 degrees
    const vxMachDef& machine = solver.GetMachine();
    return Dot(GetToolDirection(step, machine), machine.GetSpindleDirection()) < Aside &&
           !part.IsOutside({rod[1], rod[1]}, 0);
}

/// Whether all axes end where they have started, but for whole turns.
bool IsWholeTurn(const TurnInAir& turn) noexcept
{
    if (turn[0].GetPoint() != turn[1].GetPoint() || GetDegrees(turn) == 0)
        return false;
    for (std::size_t axis = 0; axis < turn[0].GetAngles().size(); ++axis)
        if (std::abs(std::remainder(turn[1].GetAngles()[axis] - turn[0].GetAngles()[axis], 360)) >= 1e-6)
            return false;
    return true;
}

/// Whether the head turns half round or further. Then the tool can't always point away from the part.
bool SwingsHead(const TurnInAir& turn, const PoseSolver& solver) noexcept
{
    const auto positions = solver.GetMachine().GetPositions();
    for (std::size_t axis = 0; axis < positions.size(); ++axis)
        if (positions[axis] == RotaryAxis::Position::Head &&
            std::abs(turn[1].GetAngles()[axis] - turn[0].GetAngles()[axis]) >= 180 - StopTolerance)
            return true;
    return false;
}

/// Beside the turn, the nearest places first.
/// @param distance by which a slide goes beyond both ends of the turn, if it can
std::vector<Point> ListPlacesAside(const TurnInAir& turn, double distance, const PoseSolver& solver)
{
    const Point& from = turn[0].GetPoint();
    const Point& to = turn[1].GetPoint();
    const LinearAxes& axes = solver.GetMachine().GetLinearAxes();
    const bool hasLimits = solver.GetParameters().KeepsLinearLimits();
    const auto list = [&](double Point::* axis)
    {
        const auto [first, last] = std::minmax(from.*axis, to.*axis);
        const double before = first - distance;
        const double behind = last + distance;
        return std::array{from.*axis,
                          to.*axis,
                          std::midpoint(first, last),
                          hasLimits ? std::max(before, axes.minimum.*axis) : before,
                          hasLimits ? std::min(behind, axes.maximum.*axis) : behind};
    };
    std::vector<Point> places;
    for (const double x : list(&Point::x))
        for (const double y : list(&Point::y))
            for (const double z : list(&Point::z))
                if (const Point place{x, y, z}; std::ranges::find(places, place) == places.end())
                    places.push_back(place);
    std::ranges::sort(places, {}, [&from](const Point& place) { return GetLength(place - from); });
    return places;
}

/// Looks for the shortest way round the part, in few legs: in each, either slides go or rotary axes turn.
class WayAside
{
public:
    WayAside(const TurnInAir& turn, const std::vector<Point>& places, const PartExtent& part, const PoseSolver& solver)
        : m_turn(turn), m_part(part), m_solver(solver)
    {
        std::vector<double> angles;
        AddStops(angles, places);
    }

    /// @returns the steps from the start to the end of the turn; none where there is no way
    [[nodiscard]] PostedSteps Find()
    {
        const std::size_t end = m_stops.size();
        std::priority_queue<Leg, std::vector<Leg>, std::greater<>> legs;
        legs.push({});
        while (!legs.empty())
        {
            const Leg leg = legs.top();
            legs.pop();
            const PostedStep& from = m_stops[leg.from].step;
            if (leg.to == end && (IsWholeTurn(m_turn) || StaysClear({from, m_turn[1]}, m_part, m_solver)))
                return ListSteps(leg.from);
            if (leg.to == end || m_stops[leg.to].isReached ||
                (leg.to != leg.from && !StaysClear({from, m_stops[leg.to].step}, m_part, m_solver)))
                continue;
            m_stops[leg.to].isReached = true;
            m_stops[leg.to].previous = leg.from;
            if (IsTurned(leg.to))
                legs.push({leg.way + (IsWholeTurn(m_turn) ? 0 : GetWay(m_stops[leg.to].step, m_turn[1])), leg.to, end});
            for (std::size_t next = 0; next < end; ++next)
                if (!m_stops[next].isReached && IsLeg(leg.to, next))
                    legs.push({leg.way + GetWay(m_stops[leg.to].step, m_stops[next].step), leg.to, next});
        }
        return {};
    }

private:
    void AddStops(std::vector<double>& angles, const std::vector<Point>& places)
    {
        const std::size_t axis = angles.size();
        if (axis == m_turn[0].GetAngles().size())
        {
            PostedStep step = std::ranges::equal(angles, m_turn[0].GetAngles()) ? m_turn[0] : m_turn[1];
            for (std::size_t place = 0; place < places.size(); ++place)
            {
                step.SetPoint(places[place]);
                m_solver.TurnAtRest(step, angles);
                if (m_stops.empty() || StaysClear({step, step}, m_part, m_solver))
                    m_stops.push_back({step, place, m_poses});
            }
            ++m_poses;
            return;
        }
        for (const double angle : ListAngles(axis))
        {
            angles.push_back(angle);
            AddStops(angles, places);
            angles.pop_back();
        }
    }

    /// Each axis can stand where the turn begins, where it ends and, unless it turns all round, half the way, or at 0
    /// if it tilts the tool: there this points away from the part.
    [[nodiscard]] std::vector<double> ListAngles(std::size_t index) const
    {
        const RotaryAxis& axis = m_solver.GetMachine().GetRotaryAxes()[index];
        const double start = m_turn[0].GetAngles()[index];
        const double end = m_turn[1].GetAngles()[index];
        std::vector<double> angles = {start};
        const auto add = [&](double angle)
        {
            if (std::ranges::find(angles, angle) == angles.end())
                angles.push_back(angle);
        };
        add(end);
        if (IsWholeTurn(m_turn))
            return angles;
        const double halfway = std::midpoint(start, end);
        add(FindStopInAnyTurn(axis, halfway));
        constexpr double Parallel = 0.999; // the cosine
        const Point& spindle = m_solver.GetMachine().GetSpindleDirection();
        if (std::abs(Dot(axis.direction, spindle)) > Parallel)
            return angles;
        const double zero = FindStopInAnyTurn(axis, 360 * std::round(halfway / 360));
        AngleRange range;
        for (const double angle : {start, end, zero})
            range.Add(angle);
        if (!m_solver.GetParameters().KeepsRotaryLimits() || WholeTurns(range, GetTravel(m_solver, index)).HasAny())
            add(zero);
        return angles;
    }

    /// From stop to stop. What comes after the last one is the end of the turn.
    struct Leg
    {
        double way = 0; ///< from the start to its end
        std::size_t from = 0;
        std::size_t to = 0;

        auto operator<=>(const Leg&) const = default;
    };

    /// Each leg takes its time, so a way with fewer of them may be longer.
    [[nodiscard]] double GetWay(const PostedStep& from, const PostedStep& to) const noexcept
    {
        return m_solver.GetSetup().toolRadius + GetLength(to.GetPoint() - from.GetPoint());
    }

    struct Stop
    {
        PostedStep step;
        std::size_t place;
        std::size_t pose; ///< the same for the same angles
        bool isReached = false;
        std::size_t previous = 0;
    };

    [[nodiscard]] bool IsTurned(std::size_t stop) const
    {
        return std::ranges::equal(m_stops[stop].step.GetAngles(), m_turn[1].GetAngles());
    }

    [[nodiscard]] bool IsLeg(std::size_t from, std::size_t to) const
    {
        return m_stops[from].place == m_stops[to].place || m_stops[from].pose == m_stops[to].pose;
    }

    /// After a whole turn, the tool goes back as it has come.
    [[nodiscard]] PostedSteps ListSteps(std::size_t last) const
    {
        PostedSteps steps;
        for (std::size_t stop = last; stop != 0; stop = m_stops[stop].previous)
            steps.push_back(m_stops[stop].step);
        steps.push_back(m_turn[0]);
        std::ranges::reverse(steps);
        if (!IsWholeTurn(m_turn))
        {
            steps.push_back(m_turn[1]);
            return steps;
        }
        for (std::size_t stop = m_stops[m_stops[last].previous].previous; stop != 0; stop = m_stops[stop].previous)
        {
            steps.push_back(m_turn[1]);
            steps.back().SetPoint(m_stops[stop].step.GetPoint());
            m_solver.TurnAtRest(steps.back(), m_turn[1].GetAngles());
        }
        steps.push_back(m_turn[1]);
        return steps;
    }

    const TurnInAir& m_turn;
    const PartExtent& m_part;
    const PoseSolver& m_solver;
    std::vector<Stop> m_stops; ///< each place with each turn
    std::size_t m_poses = 0;
};

/// No further than it has to, but for the distance by which the parameters have the tool drawn back.
/// @returns nothing where there is no room, or no way there
PostedSteps GoAside(const TurnInAir& turn, const PartExtent& part, const PoseSolver& solver)
{
    constexpr double MostTimes = 1000;
    constexpr int Rounds = 5; // then it goes a quarter further than it has to
    const auto find = [&](double distance)
    { return WayAside(turn, ListPlacesAside(turn, distance, solver), part, solver).Find(); };
    double nearest = solver.GetSetup().toolRadius;
    double farthest = MostTimes * nearest;
    PostedSteps way = find(farthest);
    if (way.empty())
        return way;
    for (int round = 0; round < Rounds; ++round)
    {
        const double distance = std::sqrt(nearest * farthest);
        PostedSteps shorter = find(distance);
        (shorter.empty() ? nearest : farthest) = distance;
        if (!shorter.empty())
            way = std::move(shorter);
    }
    PostedSteps safer = find(farthest + std::abs(solver.GetParameters().retractDistForLargeAngleChange));
    return safer.empty() ? way : safer;
}

/// As the slides go.
double GetLengthOfWay(std::span<const PostedStep> steps) noexcept
{
    double length = 0;
    for (std::size_t index = 1; index < steps.size(); ++index)
        length += GetLength(steps[index].GetPoint() - steps[index - 1].GetPoint());
    return length;
}

/// Whether the tool passes the part while only slides go: each piece of the way on one side of it.
bool SlidesPastPart(const TurnInAir& way, const PartExtent& part, double distance, const PoseSolver& solver)
{
    constexpr double ShortestPiece = 0.05; // of the radius
    const ToolInAir start(way, 0, solver);
    const ToolInAir end(way, 1, solver);
    const auto passes = [&](const auto& passesPiece, const Point& from, const Point& to) -> bool
    {
        if (part.HasLeft({from, to}, start.direction, distance))
            return true;
        const Point middle = 0.5 * (from + to);
        return GetLength(to - from) > ShortestPiece * solver.GetSetup().toolRadius &&
               part.HasLeft({middle, middle}, start.direction, distance) && passesPiece(passesPiece, from, middle) &&
               passesPiece(passesPiece, middle, to);
    };
    return passes(passes, GetRod(start, solver)[0], GetRod(end, solver)[0]);
}

/// Whether the parameters ask for it at all.
bool IsRetractWanted(const vxQDLParam& parameters) noexcept
{
    return parameters.retractToolAtMaxEnable || parameters.retractDistForLargeAngleChange != 0;
}

} // namespace

bool SwingsTool(const TurnInAir& turn, const PoseSolver& solver)
{
    constexpr double Aside = 0.02; // of unit vectors, as far as a tolerable turn of the tool takes them
    const Point halfway = ToolInAir(turn, 0.5, solver).direction;
    return std::ranges::all_of(std::array{0.0, 1.0},
                               [&](double end)
                               { return GetLength(ToolInAir(turn, end, solver).direction - halfway) > Aside; });
}

bool PassesPart(const TurnInAir& turn, const PartExtent& part, const PoseSolver& solver)
{
    constexpr double AngleStep = 3;
    constexpr double WayStep = 0.1; // of the radius
    constexpr double MostParts = 10000;
    const bool swingsHead = SwingsHead(turn, solver);
    const double radius = solver.GetSetup().toolRadius;
    const double distance = radius + GetRoomAbovePart(solver.GetParameters());
    const auto passes = [&](double share)
    {
        const ToolInAir tool(turn, share, solver);
        const PartExtent::Line rod = GetRod(tool, solver);
        return part.HasLeft({rod[0], rod[0]}, tool.direction, distance) ||
               (swingsHead && part.IsOutside(rod, distance));
    };
    const double degrees = GetDegrees(turn);
    if (degrees == 0)
        return SlidesPastPart(turn, part, distance, solver);
    if (!passes(0) || !passes(1))
        return false;
    const double way = GetLength(turn[1].GetPoint() - turn[0].GetPoint());
    const double parts = std::clamp(std::max(degrees / AngleStep, way / (WayStep * radius)), 1.0, MostParts);
    const auto count = static_cast<std::size_t>(2 * std::ceil(parts / 2)); // with the middle
    // Most turns that fail do so on a long part of their way, so all of it is soon looked at here and there.
    std::size_t stride = count / 2 + count / 8 + 1;
    while (std::gcd(stride, count) > 1)
        ++stride;
    for (std::size_t index = stride % count; index != 0; index = (index + stride) % count)
        if (!passes(static_cast<double>(index) / static_cast<double>(count)))
            return false;
    return true;
}

bool StaysClear(const TurnInAir& turn, const PartExtent& part, const PoseSolver& solver)
{
    return !IsRetractWanted(solver.GetParameters()) ||
           IsInHollow(turn[0], GetRod(ToolInAir(turn, 0, solver), solver), part, solver) ||
           PassesPart(turn, part, solver);
}

PostedSteps KeepClear(const std::function<TurnInAir(double)>& make, const PostedStep& start, const PartExtent& part,
                      const PoseSolver& solver)
{
    constexpr double Growth = 1.25;
    constexpr double MostTimes = 1000;
    constexpr double FarAway = 20; // times the radius: there may be a shorter way round the part
    const auto getDistance = [](const PostedStep& from, const PostedStep& to)
    { return GetLength(to.GetToolpathPoint() - from.GetToolpathPoint()); };
    const auto list = [](const TurnInAir& turn) { return PostedSteps(turn.begin(), turn.end()); };
    TurnInAir turn = make(1);
    if (!IsRetractWanted(solver.GetParameters()))
        return list(turn);
    if (!start.IsDrawnBack() && getDistance(start, turn[0]) < GetRoomAbovePart(solver.GetParameters()))
        throw vxPostException(codes::NoRewinding);
    std::optional<TurnInAir> drawnBack; // clear of the part, as long as nothing turns
    for (double times = Growth; !StaysClear(turn, part, solver); times *= Growth)
    {
        if (!drawnBack && StaysClear({turn[0], turn[0]}, part, solver) && StaysClear({turn[1], turn[1]}, part, solver))
            drawnBack = turn;
        TurnInAir further = make(times);
        const double way = getDistance(turn[0], further[0]) + getDistance(turn[1], further[1]);
        if (times > MostTimes && IsWholeTurn(turn))
            return list(make(1)); // slides that turn with the table take the tool along, however far it is
        if (way <= cadcam::Rounding || times > MostTimes)
        {
            PostedSteps aside = GoAside(drawnBack.value_or(turn), part, solver);
            if (aside.empty())
                throw vxPostException(codes::NoRewinding);
            return aside;
        }
        turn = std::move(further);
    }
    if (!drawnBack || getDistance((*drawnBack)[0], turn[0]) <= FarAway * solver.GetSetup().toolRadius)
        return list(turn);
    PostedSteps aside = GoAside(*drawnBack, part, solver);
    const std::array far = {(*drawnBack)[0], turn[0], turn[1], (*drawnBack)[1]};
    return aside.empty() || GetLengthOfWay(aside) > GetLengthOfWay(far) ? list(turn) : aside;
}

void MarkCloseTurns(PostedSteps& steps, const PoseSolver& solver)
{
    if (std::ranges::none_of(steps, &PostedStep::IsDrawnBack))
        return;
    constexpr double Share = 0.95; // other places are looked at than when the turns were chosen
    PostingSetup setup = solver.GetSetup();
    setup.toolRadius *= Share;
    const auto thinner = MakePoseSolver(solver.GetMachine(), setup);
    const PartExtent part(steps, solver);
    for (std::size_t index = 1; index < steps.size(); ++index)
    {
        const std::size_t start = index - 1;
        if (!steps[start].IsDrawnBack() || !steps[index].IsDrawnBack())
            continue;
        // An axis that is turned back step by step makes one turn.
        const auto turnsBack = [&](std::size_t at)
        { return at < steps.size() && steps[at].GetMoveType() == vxPostedMove::Rewind; };
        while (turnsBack(index) && turnsBack(index + 1))
            ++index;
        const bool isClose = !PassesPart({steps[start], steps[index]}, part, *thinner);
        for (std::size_t turned = start + 1; turned <= index; ++turned)
            steps[turned].SetMayTouchPart(isClose);
    }
}

} // namespace post
