#include <engines/collision/core/rims.h>

#include <engines/collision/core/Pose.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

namespace collision
{
namespace
{

constexpr double FileRounding = 2e-6;             ///< of the greatest coordinate: files often hold six digits
constexpr std::size_t MostComparisons = 20000000; ///< a mesh in shreds isn't worth more time

/// An edge that is passed more often one way than the other.
struct Rim
{
    Vector from;
    Vector to;
    int passes = 0;
};

/// Quickly, for most are far apart.
bool MayMeet(const Rim& a, const Rim& b, double tolerance) noexcept
{
    const auto overlap = [tolerance](double a1, double a2, double b1, double b2)
    { return std::min(a1, a2) <= std::max(b1, b2) + tolerance && std::min(b1, b2) <= std::max(a1, a2) + tolerance; };
    return overlap(a.from.y, a.to.y, b.from.y, b.to.y) && overlap(a.from.z, a.to.z, b.from.z, b.to.z);
}

/// A part of a rim along which another one runs.
struct Cover
{
    double start = 0;
    double end = 0;
    int passes = 0;
};

std::vector<Rim> FindRims(std::span<const Triangle> triangles)
{
    struct Pass
    {
        std::array<float, 6> ends;
        int way;
    };
    std::vector<Pass> passes;
    passes.reserve(triangles.size() * 3);
    for (const Triangle& triangle : triangles)
        for (std::size_t corner = 0; corner < 3; ++corner)
        {
            const auto& from = triangle[corner];
            const auto& to = triangle[(corner + 1) % 3];
            const std::array<float, 6> forwards = {from.x, from.y, from.z, to.x, to.y, to.z};
            const std::array<float, 6> backwards = {to.x, to.y, to.z, from.x, from.y, from.z};
            if (forwards != backwards)
                passes.push_back(forwards < backwards ? Pass{forwards, 1} : Pass{backwards, -1});
        }
    std::ranges::sort(passes, {}, &Pass::ends);
    std::vector<Rim> rims;
    for (std::size_t i = 0; i < passes.size();)
    {
        const auto& ends = passes[i].ends;
        Rim rim = {{ends[0], ends[1], ends[2]}, {ends[3], ends[4], ends[5]}, 0};
        for (; i < passes.size() && passes[i].ends == ends; ++i)
            rim.passes += passes[i].way;
        if (rim.passes != 0)
            rims.push_back(rim);
    }
    return rims; // by their lesser x
}

double GetGreatestCoordinate(const std::vector<Rim>& rims) noexcept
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
    const Vector direction = 1 / length * along;
    const double from = Dot(other.from - rim.from, direction);
    const double to = Dot(other.to - rim.from, direction);
    const double start = std::max(0.0, std::min(from, to));
    const double end = std::min(length, std::max(from, to));
    if (end - start <= 4 * tolerance)
        return;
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
    std::vector<double> places = {0, GetLength(rim.to - rim.from)};
    for (const Cover& cover : covers)
        places.insert(places.end(), {cover.start, cover.end});
    std::ranges::sort(places);
    for (std::size_t i = 0; i + 1 < places.size(); ++i)
    {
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

bool AreTight(std::span<const Triangle> triangles)
{
    if (triangles.size() < 4)
        return false;
    std::vector<Rim> rims = FindRims(triangles);
    const double tolerance = FileRounding * GetGreatestCoordinate(rims);
    std::erase_if(rims, [&](const Rim& rim) { return GetLength(rim.to - rim.from) <= 4 * tolerance; });
    std::vector<std::vector<Cover>> covers(rims.size());
    std::size_t comparisons = 0;
    for (std::size_t i = 0; i < rims.size(); ++i)
    {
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

} // namespace collision
