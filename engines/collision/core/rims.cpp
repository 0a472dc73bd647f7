/*
 * Judges whether the open edges of a surface cancel out within rounding, and finds points that
 * rounding has moved apart. AreTight drops rims that match exactly, then collects for each other
 * rim the stretches along which others run, and wants the passes to add up to 0 everywhere.
 * JoinNearEnds maps ends of rims to others close by, for a new numbering of corners. Both sort
 * first, so that each rim or point is compared with few others, and use a tolerance that grows
 * with the coordinates.
 */
#include <engines/collision/core/rims.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <utility>

namespace collision
{
namespace
{

// Beyond it AreTight says no, while JoinNearEnds returns what it has joined so far.
constexpr std::size_t MostComparisons = 20000000; ///< a mesh in shreds isn't worth more time

/// Quickly, for most are far apart.
bool MayMeet(const Rim& a, const Rim& b, double tolerance) noexcept
{
    const auto overlap = [tolerance](double a1, double a2, double b1, double b2)
    { return std::min(a1, a2) <= std::max(b1, b2) + tolerance && std::min(b1, b2) <= std::max(a1, a2) + tolerance; };
    // The x coordinates aren't compared here, as the loop in AreTight limits them by the order of
    // the rims.
    return overlap(a.from.y, a.to.y, b.from.y, b.to.y) && overlap(a.from.z, a.to.z, b.from.z, b.to.z);
}

/// A part of a rim along which another one runs.
struct Cover
{
    double start = 0;
    double end = 0;
    int passes = 0;
};

/// All start at their lesser end then, and come by that. Those that match exactly are gone.
void BringIntoOrder(std::vector<Rim>& rims)
{
    const auto getNumbers = [](const Vector& point) { return std::array{point.x, point.y, point.z}; };
    // Turning a rim round negates its passes: 2 from b to a are -2 from a to b. Only then may
    // passes of equal rims be added.
    for (Rim& rim : rims)
        if (getNumbers(rim.to) < getNumbers(rim.from))
            rim = {rim.to, rim.from, -rim.passes};
    const auto getEnds = [&](const Rim& rim) { return std::pair(getNumbers(rim.from), getNumbers(rim.to)); };
    std::ranges::sort(rims, {}, getEnds);
    std::size_t count = 0;
    for (const Rim& rim : rims)
        if (count != 0 && getEnds(rims[count - 1]) == getEnds(rim))
            rims[count - 1].passes += rim.passes;
        else
            rims[count++] = rim;
    rims.resize(count);
    std::erase_if(rims, [](const Rim& rim) { return rim.passes == 0; });
}

double GetGreatestCoordinate(std::span<const Rim> rims) noexcept
{
    double greatest = 0;
    for (const Rim& rim : rims)
        for (const Vector& end : {rim.from, rim.to})
            greatest = std::max({greatest, std::abs(end.x), std::abs(end.y), std::abs(end.z)});
    return greatest;
}

void AddCover(const Rim& rim, const Rim& other, double tolerance, std::vector<Cover>& covers)
{
    const Vector along = rim.to - rim.from;
    const double length = GetLength(along);
    // The length isn't 0, for AreTight has erased rims of up to 4 tolerances.
    const Vector direction = 1 / length * along;
    const double from = Dot(other.from - rim.from, direction);
    const double to = Dot(other.to - rim.from, direction);
    // The stretch in common, cut to this rim: with length 10 and the other one going from 12 to 4,
    // it is 4 to 10, and the passes change sign below.
    const double start = std::max(0.0, std::min(from, to));
    const double end = std::min(length, std::max(from, to));
    if (end - start <= 4 * tolerance)
        return;
    // Beyond the check above from and to differ, so the division is possible. Both lines are
    // straight: if they are near at both ends of the stretch, they are near in between.
    const auto isNear = [&](double place)
    {
        const Vector onOther = other.from + (place - from) / (to - from) * (other.to - other.from);
        return GetLength(onOther - rim.from - place * direction) <= tolerance;
    };
    if (isNear(start) && isNear(end))
        covers.push_back({start, end, from < to ? other.passes : -other.passes});
}

/// Whether the others pass everywhere as often the other way.
bool IsBalanced(const Rim& rim, const std::vector<Cover>& covers, double tolerance)
{
    // Between neighbouring places the sum can't change, so the middle speaks for all. A rim from 0
    // to 10 with 1 pass is balanced by covers of -1 on 0 to 4 and 4 to 10; without the second, 1
    // is left.
    std::vector<double> places = {0, GetLength(rim.to - rim.from)};
    for (const Cover& cover : covers)
        places.insert(places.end(), {cover.start, cover.end});
    std::ranges::sort(places);
    for (std::size_t i = 0; i + 1 < places.size(); ++i)
    {
        // AddCover drops stretches this short, so they can't be demanded here.
        if (places[i + 1] - places[i] <= 4 * tolerance)
            continue;
        const double middle = (places[i] + places[i + 1]) / 2;
        int passes = rim.passes;
        for (const Cover& cover : covers)
            if (cover.start < middle && middle < cover.end)
                passes += cover.passes;
        if (passes != 0)
            return false;
    }
    return true;
}

} // namespace

bool HasArea(const Triangle& triangle) noexcept
{
    const Vector first = Vector(triangle[1]) - Vector(triangle[0]);
    const Vector second = Vector(triangle[2]) - Vector(triangle[0]);
    const double length = std::max({GetLength(first), GetLength(second), GetLength(second - first)});
    const double size = std::max(GetLength(Vector(triangle[0])), length);
    // The cross product is the longest side times the height on it, so the height is what has to
    // exceed the rounding. Three equal points give 0 > 0, hence no area.
    return GetLength(Cross(first, second)) > FileRounding * size * length;
}

bool AreTight(std::vector<Rim> rims)
{
    BringIntoOrder(rims);
    const double tolerance = FileRounding * GetGreatestCoordinate(rims);
    std::erase_if(rims, [&](const Rim& rim) { return GetLength(rim.to - rim.from) <= 4 * tolerance; });
    std::vector<std::vector<Cover>> covers(rims.size());
    std::size_t comparisons = 0;
    for (std::size_t i = 0; i < rims.size(); ++i)
    {
        // Rims are sorted by from.x, their lesser x, so the first one that begins beyond this
        // one's end rules out all later ones.
        for (std::size_t j = i + 1; j < rims.size() && rims[j].from.x <= rims[i].to.x + tolerance; ++j)
        {
            if (++comparisons > MostComparisons)
                return false;
            if (!MayMeet(rims[i], rims[j], tolerance))
                continue;
            AddCover(rims[i], rims[j], tolerance, covers[i]);
            AddCover(rims[j], rims[i], tolerance, covers[j]);
        }
        if (!IsBalanced(rims[i], covers[i], tolerance)) // those before it have been looked at, too
            return false;
    }
    return true;
}

std::vector<std::uint32_t> JoinNearEnds(std::span<const cadcam::vxTPoint3d<float>> points, std::span<const Rim> rims)
{
    struct End
    {
        double place; ///< along a crooked line, on which hardly two points that people draw come together
        std::uint32_t point;
    };
    std::vector<std::uint32_t> numbers;
    for (const Rim& rim : rims)
        numbers.insert(numbers.end(), rim.points.begin(), rim.points.end());
    std::ranges::sort(numbers);
    const auto again = std::ranges::unique(numbers);
    numbers.erase(again.begin(), again.end());
    std::vector<End> ends;
    // The direction has a length of 1 but for rounding, so points that are near each other have
    // places as near.
    for (const std::uint32_t point : numbers)
        ends.push_back({Dot(Vector{0.5313, 0.6127, 0.5851}, Vector(points[point])), point});
    std::ranges::sort(ends, {}, &End::place);

    const double tolerance = FileRounding * GetGreatestCoordinate(rims);
    std::vector<std::uint32_t> joined;
    std::size_t comparisons = 0;
    for (auto end = ends.begin(); end != ends.end(); ++end)
    {
        // A point that was joined to an earlier one takes no others, so one lookup leads to a
        // point that stands for itself. With A, B and C in a row, 0.8 tolerances apart, B goes to
        // A and C stays.
        if (!joined.empty() && joined[end->point] != end->point)
            continue;
        for (auto next = end + 1; next != ends.end() && next->place <= end->place + tolerance; ++next)
        {
            if (++comparisons > MostComparisons)
                return joined;
            if (GetLength(Vector(points[next->point]) - Vector(points[end->point])) > tolerance)
                continue;
            if (joined.empty())
            {
                joined.resize(points.size());
                std::iota(joined.begin(), joined.end(), std::uint32_t{0});
            }
            joined[next->point] = end->point;
        }
    }
    return joined;
}

} // namespace collision
