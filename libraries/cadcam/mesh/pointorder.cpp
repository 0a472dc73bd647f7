#include <cadcam/mesh/pointorder.h>

#include <algorithm>
#include <array>
#include <bit>
#include <concepts>
#include <cstddef>
#include <type_traits>

namespace cadcam
{
namespace
{

template <class T>
auto GetBits(const vxTPoint3d<T>& point) noexcept
{
    using Bits = std::conditional_t<std::same_as<T, float>, std::uint32_t, std::uint64_t>;
    return std::bit_cast<std::array<Bits, 3>>(point);
}

template <class T>
std::size_t Hash(const vxTPoint3d<T>& point) noexcept
{
    std::uint64_t hash = 0;
    for (const std::uint64_t bits : GetBits(point))
    {
        hash = (hash ^ bits) * 0x9E3779B97F4A7C15;
        hash ^= hash >> 32;
    }
    return hash;
}

/// Unites points that are the same bit for bit, in the order in which they first appear. In a closed mesh whose
/// triangles have points of their own, five of six go, and what is left is sorted in a fraction of the time.
template <class T>
UnitedPoints<T> UniteSame(const std::vector<vxTPoint3d<T>>& points)
{
    constexpr std::uint32_t free = ~std::uint32_t(0);
    std::vector<std::uint32_t> table(std::bit_ceil(points.size() + points.size() / 2 + 1), free);

    UnitedPoints<T> united;
    united.newIndices.reserve(points.size());
    for (const vxTPoint3d<T>& point : points)
    {
        std::size_t slot = Hash(point) & (table.size() - 1);
        while (table[slot] != free && GetBits(united.points[table[slot]]) != GetBits(point))
            slot = (slot + 1) & (table.size() - 1);
        if (table[slot] == free)
        {
            table[slot] = static_cast<std::uint32_t>(united.points.size());
            united.points.push_back(point);
        }
        united.newIndices.push_back(table[slot]);
    }
    return united;
}

} // namespace

template <class T>
UnitedPoints<T> SortAndUnite(const std::vector<vxTPoint3d<T>>& points, T tolerance, double distance)
{
    struct Place
    {
        vxTPoint3d<T> point;
        std::uint32_t oldIndex;
    };

    UnitedPoints<T> united = UniteSame(points);
    std::vector<Place> places;
    places.reserve(united.points.size());
    for (const vxTPoint3d<T>& point : united.points)
        places.push_back({point, static_cast<std::uint32_t>(places.size())});
    std::ranges::stable_sort(places, [tolerance](const Place& a, const Place& b)
                             { return LessWithTolerance(a.point, b.point, tolerance); });

    const auto isNear = [distance](T a, T b) { return std::abs(double(a) - double(b)) <= distance; };
    std::vector<std::uint32_t> newIndices(places.size());
    united.points.clear();
    for (const auto& [point, oldIndex] : places)
    {
        if (united.points.empty() || !isNear(united.points.back().x, point.x) ||
            !isNear(united.points.back().y, point.y) || !isNear(united.points.back().z, point.z))
            united.points.push_back(point);
        newIndices[oldIndex] = static_cast<std::uint32_t>(united.points.size() - 1);
    }
    for (std::uint32_t& index : united.newIndices)
        index = newIndices[index];
    return united;
}

template <class T>
MergedPoints<T> MergeSorted(const std::vector<vxTPoint3d<T>>& ours, const std::vector<vxTPoint3d<T>>& theirs,
                            T tolerance)
{
    MergedPoints<T> merged;
    merged.ourIndices.reserve(ours.size());
    merged.theirIndices.reserve(theirs.size());
    std::uint32_t count = 0;
    for (std::size_t i = 0, j = 0; i < ours.size() || j < theirs.size(); ++count)
    {
        const bool haveBoth = i < ours.size() && j < theirs.size();
        const bool isOurs = haveBoth ? !LessWithTolerance(theirs[j], ours[i], tolerance) : i < ours.size();
        const bool isTheirs = haveBoth ? !LessWithTolerance(ours[i], theirs[j], tolerance) : j < theirs.size();
        if (isOurs)
            merged.ourIndices.push_back(count);
        if (isTheirs)
            merged.theirIndices.push_back(count);
        i += isOurs;
        j += isTheirs;
    }

    merged.points.resize(count);
    for (std::size_t j = 0; j < theirs.size(); ++j)
        merged.points[merged.theirIndices[j]] = theirs[j];
    for (std::size_t i = 0; i < ours.size(); ++i) // last, so that our place holds where two points are one
        merged.points[merged.ourIndices[i]] = ours[i];
    return merged;
}

template UnitedPoints<float> SortAndUnite(const std::vector<vxTPoint3d<float>>&, float, double);
template UnitedPoints<double> SortAndUnite(const std::vector<vxTPoint3d<double>>&, double, double);
template MergedPoints<float> MergeSorted(const std::vector<vxTPoint3d<float>>&, const std::vector<vxTPoint3d<float>>&,
                                         float);
template MergedPoints<double> MergeSorted(const std::vector<vxTPoint3d<double>>&,
                                          const std::vector<vxTPoint3d<double>>&, double);

} // namespace cadcam
