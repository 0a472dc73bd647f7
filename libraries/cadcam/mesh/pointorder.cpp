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

/// Numbers points in the order in which they first appear. Those that are the same bit for bit share a number.
template <class T>
class PointNumbers
{
public:
    using Point = vxTPoint3d<T>;

    [[nodiscard]] std::uint32_t GetNumber(const Point& point)
    {
        if (m_table.size() <= 2 * m_points.size())
            Grow();
        std::uint32_t& number = FindSlot(point);
        if (number == Free)
        {
            number = static_cast<std::uint32_t>(m_points.size());
            m_points.push_back(point);
        }
        return number;
    }

    [[nodiscard]] const std::vector<Point>& GetPoints() const noexcept { return m_points; }

private:
    static constexpr std::uint32_t Free = ~std::uint32_t(0);

    void Grow()
    {
        m_table.assign(std::max<std::size_t>(4 * m_table.size(), 1024), Free);
        for (std::uint32_t number = 0; number < m_points.size(); ++number)
            FindSlot(m_points[number]) = number;
    }

    /// Where the point's number stands, or where there is room for it.
    [[nodiscard]] std::uint32_t& FindSlot(const Point& point) noexcept
    {
        std::uint64_t hash = 0;
        for (const std::uint64_t bits : GetBits(point))
        {
            hash = (hash ^ bits) * 0x9E3779B97F4A7C15;
            hash ^= hash >> 32;
        }
        const std::size_t last = m_table.size() - 1; // all ones, since the size is a power of two
        std::size_t slot = hash & last;
        while (m_table[slot] != Free && GetBits(m_points[m_table[slot]]) != GetBits(point))
            slot = (slot + 1) & last;
        return m_table[slot];
    }

    std::vector<Point> m_points;
    std::vector<std::uint32_t> m_table;
};

} // namespace

template <class T>
UnitedPoints<T> SortAndUnite(const std::vector<vxTPoint3d<T>>& points, T tolerance, double distance)
{
    struct Place
    {
        vxTPoint3d<T> point;
        std::uint32_t number;
    };

    // In a closed mesh whose triangles have points of their own, five of six points repeat others bit for bit. Without
    // them the sort has little to do.
    UnitedPoints<T> united;
    united.newIndices.reserve(points.size());
    PointNumbers<T> numbers;
    for (const vxTPoint3d<T>& point : points)
        united.newIndices.push_back(numbers.GetNumber(point));

    std::vector<Place> places;
    places.reserve(numbers.GetPoints().size());
    for (const vxTPoint3d<T>& point : numbers.GetPoints())
        places.push_back({point, static_cast<std::uint32_t>(places.size())});
    std::ranges::stable_sort(
        places, [tolerance](const Place& a, const Place& b) { return LessWithTolerance(a.point, b.point, tolerance); });

    std::vector<std::uint32_t> newIndices(places.size());
    for (const auto& [point, number] : places)
    {
        if (united.points.empty() || !DoCoincide(united.points.back(), point, distance))
            united.points.push_back(point);
        newIndices[number] = static_cast<std::uint32_t>(united.points.size() - 1);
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
        bool isTheirs = haveBoth ? !LessWithTolerance(ours[i], theirs[j], tolerance) : j < theirs.size();
        if (haveBoth && isOurs && isTheirs) // what is not a number equals everything, but is nowhere near it
            isTheirs = DoCoincide(ours[i] - theirs[j], {}, tolerance);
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
