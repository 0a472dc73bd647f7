#include <rovan/toolpath/data/matchpoints.h>

#include <cmath>
#include <iterator>

namespace rovan
{
namespace
{

using Graphic = vxToolPathGraphic<float>;
using Keeper = Graphic::OpKeeper;
using Point = Keeper::Point;
using Points = std::vector<Point>;

/// Puts the lists of all operations one behind the other.
Points Join(const Graphic& graphic, const Keeper::Points& (Keeper::*list)() const)
{
    Points all;
    all.reserve(graphic.GetPointsCounter());
    for (const Keeper& operation : *graphic.GetOperationsVectorPtr())
        all.insert(all.end(), (operation.*list)()->begin(), (operation.*list)()->end());
    return all;
}

double GetDistance(const Point& from, const Point& to)
{
    const Point way = to - from;
    return std::sqrt(double(way.x) * way.x + double(way.y) * way.y + double(way.z) * way.z);
}

/// How many points at the start may have no partner: a tenth, or all of a short toolpath.
std::size_t GetStartCount(const Points& points)
{
    constexpr std::size_t Smallest = 11;
    const std::size_t tenth = points.size() / 10;
    return tenth < Smallest ? points.size() - 1 : tenth;
}

/// Up to which points count as the same at the start; 0 for a single point.
double GetStartTolerance(const Points& points)
{
    const std::size_t count = GetStartCount(points);
    double length = 0;
    for (std::size_t i = 0; i < count; ++i)
        length += GetDistance(points[i], points[i + 1]);
    return count > 0 ? length / (4 * static_cast<double>(count)) : 0;
}

/// The first point at the start that lies near the place, or else 0.
std::size_t FindStart(const Points& points, const Point& place, double tolerance)
{
    const std::size_t count = GetStartCount(points);
    for (std::size_t i = 0; i < count; ++i)
        if (GetDistance(points[i], place) < tolerance)
            return i;
    return 0;
}

/// Goes along a way in which several points may lie in one place.
class Follower
{
public:
    Follower(const Points& points, std::size_t start) : m_points(points), m_index(start) {}

    [[nodiscard]] std::size_t GetIndex() const noexcept { return m_index; }

    /// To the point that is nearest to this length of the way; of two, the later one.
    void GoTo(double length)
    {
        constexpr double Margin = 1e-12;
        for (std::size_t next = FindNextPlace(); next < m_points.size(); next = FindNextPlace())
        {
            const double step = GetDistance(m_points[m_index], m_points[next]);
            if (std::abs(m_length - length) < std::abs(m_length + step - length) - Margin)
                return;
            m_index = next;
            m_length += step;
        }
    }

    /// The other way has stopped for a move. If this one does so, too, that is the same move.
    void Stop()
    {
        if (m_index + 1 < m_points.size() && m_points[m_index + 1] == m_points[m_index])
            ++m_index;
    }

    /// Both are in the same place, so differences until there don't count any more.
    void SetLength(double length) noexcept { m_length = length; }

private:
    [[nodiscard]] std::size_t FindNextPlace() const
    {
        std::size_t next = m_index + 1;
        while (next < m_points.size() && m_points[next] == m_points[m_index])
            ++next;
        return next;
    }

    const Points& m_points;
    std::size_t m_index;
    double m_length = 0;
};

} // namespace

PointMatches MatchPoints(const Graphic& from, const Graphic& to)
{
    constexpr double SamePlace = 1e-5;
    const Points points = Join(from, &Keeper::GetPointsPtr);
    const Points others = Join(to, &Keeper::GetPointsPtr);
    if (points.empty() || others.empty())
        return {};

    const double tolerance = GetStartTolerance(points);
    const bool startsElsewhere = GetDistance(points.front(), others.front()) > tolerance;
    const std::size_t lead = startsElsewhere ? FindStart(points, others.front(), tolerance) : 0;
    const std::size_t otherLead = startsElsewhere && lead == 0 ? FindStart(others, points.front(), tolerance) : 0;

    PointMatches matches(lead + 1, 0);
    matches.reserve(points.size());
    Follower other(others, otherLead);
    double length = 0;
    for (std::size_t index = lead + 1; index < points.size(); ++index)
    {
        const double step = GetDistance(points[index - 1], points[index]);
        length += step;
        if (step == 0)
            other.Stop();
        else
            other.GoTo(length);
        matches.push_back(static_cast<std::uint32_t>(other.GetIndex()));
        if (GetDistance(points[index], others[other.GetIndex()]) < SamePlace)
            other.SetLength(length);
    }
    return matches;
}

void CopyMoveTypes(const Graphic& source, const PointMatches& matches, Graphic& target)
{
    std::map<std::size_t, Keeper::MoveType> runs; // by the points of the target
    std::size_t first = 0;
    for (const Keeper& operation : *source.GetOperationsVectorPtr())
    {
        for (const auto& [point, type] : *operation.GetMoveMapPtr())
            runs.insert_or_assign(matches.at(first + point), type);
        first += operation.GetPointsPtr()->size();
    }

    first = 0;
    Keeper::MoveType type = Keeper::MoveType::TYPE_UNDEFINED;
    for (Keeper& operation : *target.GetOperationsVectorPtr())
    {
        const std::size_t end = first + operation.GetPointsPtr()->size();
        auto& types = *operation.GetMoveMapPtr();
        types.clear();
        if (first < end)
            types.emplace(0, type); // goes on from the operation before
        for (auto run = runs.lower_bound(first); run != runs.end() && run->first < end; ++run)
            types.insert_or_assign(run->first - first, type = run->second);
        first = end;
    }
}

void CopyTools(const Graphic& source, const PointMatches& matches, Graphic& target)
{
    const Points places = Join(source, &Keeper::GetPointsPtr);
    const Points ends = Join(source, &Keeper::GetToolAxVecPtr);
    std::size_t index = 0;
    for (Keeper& operation : *target.GetOperationsVectorPtr())
    {
        const auto tools = misc::MakeAutoPointer<Points>(*operation.GetPointsPtr());
        for (Point& end : *tools)
        {
            const std::size_t other = matches.at(index++);
            end = end + (ends.at(other) - places[other]);
        }
        operation.SetToolAx(tools);
    }
}

} // namespace rovan
