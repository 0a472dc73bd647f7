#include <cadcam/values/BoxTree.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

namespace cadcam
{

namespace
{

using Box = BoxTree::Box;

constexpr std::size_t GroupSize = BoxTree::GroupSize;

/// Tells how far a box lies along a path that goes up one strip of the plane, down the next, and so on. What is near on
/// the path is near in the plane.
class Path
{
public:
    explicit Path(std::span<const Box> boxes)
    {
        for (const Box& box : boxes)
            if (std::isfinite(box.GetSizeX() + box.GetSizeY())) // beside an endless one all others lie in one place
                m_all.Extend(box);
        m_strips = std::ceil(std::sqrt(static_cast<double>(boxes.size()) / GroupSize)); // so that groups become squares
    }

    [[nodiscard]] double GetPlace(const Box& box) const noexcept
    {
        constexpr double AboveZero = std::numeric_limits<double>::min();
        const vxTPoint2d<double> centre = 0.5 * (box.min + box.max) - m_all.min;
        const double strip = std::floor(m_strips * centre.x / std::max(m_all.GetSizeX(), AboveZero));
        const double height = centre.y / std::max(m_all.GetSizeY(), AboveZero);
        const double place = strip + (std::fmod(strip, 2) == 0 ? height : 1 - height);
        return std::isnan(place) ? 0 : place; // which couldn't be sorted
    }

private:
    Box m_all; ///< what encloses all boxes that have an end
    double m_strips;
};

/// The indexes of all boxes that aren't empty.
std::vector<std::size_t> GetFilled(std::span<const Box> boxes)
{
    std::vector<std::size_t> filled;
    filled.reserve(boxes.size());
    for (std::size_t index = 0; index < boxes.size(); ++index)
        if (boxes[index].IsInitialized())
            filled.push_back(index);
    return filled;
}

/// The same, neighbours together.
std::vector<std::size_t> GetSorted(std::span<const Box> boxes)
{
    struct Entry
    {
        double place;
        std::size_t index;
    };
    const Path path(boxes);
    std::vector<std::size_t> order = GetFilled(boxes);
    std::vector<Entry> entries(order.size());
    std::ranges::transform(
        order, entries.begin(), [&](std::size_t index) { return Entry{path.GetPlace(boxes[index]), index}; });
    std::ranges::sort(entries, {}, &Entry::place);
    std::ranges::transform(entries, order.begin(), &Entry::index);
    return order;
}

/// Intersects says yes where it compares with what is not a number, and the boxes round this one must do so, too.
Box OpenWhereNotANumber(Box box) noexcept
{
    constexpr double Infinity = std::numeric_limits<double>::infinity();
    for (const auto axis : Axes<vxTPoint2d<double>>)
    {
        if (std::isnan(box.min.*axis))
            box.min.*axis = -Infinity;
        if (std::isnan(box.max.*axis))
            box.max.*axis = Infinity;
    }
    return box;
}

std::vector<Box> EncloseGroups(const std::vector<Box>& boxes)
{
    std::vector<Box> groups((boxes.size() + GroupSize - 1) / GroupSize);
    for (std::size_t index = 0; index < boxes.size(); ++index)
        groups[index / GroupSize].Extend(boxes[index]);
    return groups;
}

} // namespace

BoxTree::BoxTree(std::span<const Box> boxes, bool isSorted)
    : m_order(isSorted ? GetFilled(boxes) : GetSorted(boxes)), m_levels(1)
{
    m_levels[0].reserve(m_order.size());
    for (const std::size_t index : m_order)
        m_levels[0].push_back(OpenWhereNotANumber(boxes[index]));
    while (m_levels.back().size() > GroupSize)
        m_levels.push_back(EncloseGroups(m_levels.back()));
}

std::vector<std::size_t> BoxTree::Find(const Box& query) const
{
    constexpr std::size_t OftenEnough = 16;
    std::vector<std::size_t> found;
    found.reserve(OftenEnough);
    if (!m_levels.empty())
        SearchGroup(m_levels.size() - 1, 0, query, found);
    std::ranges::sort(found);
    return found;
}

void BoxTree::SearchGroup(std::size_t level, std::size_t first, const Box& query, std::vector<std::size_t>& found) const
{
    const std::vector<Box>& boxes = m_levels[level];
    const std::size_t end = std::min(first + GroupSize, boxes.size());

    // All comparisons come first, without jumps: nobody could foretell which boxes are hit.
    std::array<std::size_t, GroupSize> hits{};
    std::size_t hitCount = 0;
    for (std::size_t index = first; index < end; ++index)
    {
        hits[hitCount] = index;
        hitCount += boxes[index].Intersects(query) ? 1 : 0;
    }

    for (const std::size_t index : std::span(hits).first(hitCount))
        if (level == 0)
            found.push_back(m_order[index]);
        else
            SearchGroup(level - 1, index * GroupSize, query, found);
}

} // namespace cadcam
