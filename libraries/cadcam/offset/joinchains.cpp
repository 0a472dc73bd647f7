/*
 * Puts curves in order by linking ends to starts, and builds a contour from each chain. Links
 * first pairs points that are equal, then the closest of what is left, and cuts a chain where it
 * comes back to a point it has passed. Connect then chooses one common point for each joint and
 * moves the ends there. Curves are named by their positions in the given vector throughout, so it
 * must stay unchanged meanwhile.
 */
#include <cadcam/offset/joinchains.h>

#include <cadcam/curves/making/newends.h>
#include <cadcam/values/BoxTree.h>

#include <algorithm>
#include <iterator>
#include <tuple>
#include <unordered_map>
#include <utility>

namespace cadcam
{
namespace
{

using Contour = vx2dContour<double>;
using Curve = vx2dGeometry<double>;
using Curves = std::vector<boost::shared_ptr<Curve>>;
using Point = vxTPoint2d<double>;

// Marks a curve without a follower or without a predecessor.
constexpr std::size_t None = static_cast<std::size_t>(-1);

/// Which curve follows which.
class Links
{
public:
    // The order matters: exact links must claim their starts before the nearest ones are looked
    // for among the rest.
    Links(const Curves& curves, double tolerance)
        : m_curves(curves), m_next(curves.size(), None), m_previous(curves.size(), None), m_startPoints(curves.size())
    {
        LinkExactly();
        LinkNearest(tolerance);
    }

    /// Chains with a beginning first, then loops.
    [[nodiscard]] std::vector<std::vector<std::size_t>> GetChains() const
    {
        std::vector<std::vector<std::size_t>> chains;
        std::vector<bool> isUsed(m_curves.size());
        // Each curve has at most one predecessor and one follower, so there are only open chains
        // and loops. Once the open ones are used up, what remains is loops, which may be entered
        // anywhere. Starting in the middle of an open chain would tear it apart.
        for (const bool hasBeginning : {true, false})
            for (std::size_t first = 0; first < m_curves.size(); ++first)
                if (!isUsed[first] && (m_previous[first] == None) == hasBeginning)
                    Follow(first, isUsed, chains);
        return chains;
    }

private:
    // Both directions are kept together. The start must still be free, or its former predecessor
    // would keep pointing to it.
    void Link(std::size_t curve, std::size_t next)
    {
        m_next[curve] = next;
        m_previous[next] = curve;
    }

    void LinkExactly()
    {
        std::vector<std::pair<Point, std::size_t>> starts;
        starts.reserve(m_curves.size());
        for (std::size_t i = 0; i < m_curves.size(); ++i)
            starts.emplace_back(m_curves[i]->GetStartPoint(), i);
        const auto getKey = [](const auto& start) { return std::pair(start.first.x, start.first.y); };
        // Sorted by x, then y, so that equal points lie side by side and can be found by binary
        // search. Stable, so that among equal starts the curve given first is taken first.
        std::ranges::stable_sort(starts, {}, getKey);

        // Equal starts share the position of the first of them: for the sorted points A, A, B the
        // numbers are 0, 0, 2.
        for (std::size_t i = 0; i < starts.size(); ++i)
            m_startPoints[starts[i].second] =
                i > 0 && starts[i].first == starts[i - 1].first ? m_startPoints[starts[i - 1].second] : i;
        for (std::size_t curve = 0; curve < m_curves.size(); ++curve)
        {
            const Point end = m_curves[curve]->GetEndPoint();
            // Where several curves start at one point, each curve that ends there takes the next
            // free one.
            for (const auto& [point, next] : std::ranges::equal_range(starts, std::pair(end.x, end.y), {}, getKey))
                if (m_previous[next] == None)
                {
                    Link(curve, next);
                    break;
                }
        }
    }

    void LinkNearest(double tolerance)
    {
        std::vector<std::size_t> starts;
        std::vector<BoxTree::Box> boxes;
        for (std::size_t i = 0; i < m_curves.size(); ++i)
            if (m_previous[i] == None)
            {
                starts.push_back(i);
                boxes.push_back({m_curves[i]->GetStartPoint(), m_curves[i]->GetStartPoint()});
            }
        const BoxTree tree(boxes);

        std::vector<std::tuple<double, std::size_t, std::size_t>> gaps;
        for (std::size_t curve = 0; curve < m_curves.size(); ++curve)
        {
            if (m_next[curve] != None)
                continue;
            const Point end = m_curves[curve]->GetEndPoint();
            BoxTree::Box near{end, end};
            near.Inflate({tolerance, tolerance});
            // The box is a square around the end, so its corners reach too far: with a tolerance
            // of 1, a start 0.9 away on both axes is found, but its gap of about 1.27 is refused.
            for (const std::size_t found : tree.Find(near))
                if (const double gap = GetLength(boxes[found].min - end); gap <= tolerance)
                    gaps.emplace_back(gap, curve, starts[found]);
        }
        // Closest pairs come first, and equal gaps are ordered by the positions of the curves,
        // which keeps the result repeatable. A pair counts only if neither side has been linked by
        // a closer one.
        std::ranges::sort(gaps);
        for (const auto& [gap, curve, next] : gaps)
            if (m_next[curve] == None && m_previous[next] == None)
                Link(curve, next);
    }

    void Follow(std::size_t first, std::vector<bool>& isUsed, std::vector<std::vector<std::size_t>>& chains) const
    {
        std::vector<std::size_t> chain;
        std::unordered_map<std::size_t, std::size_t> places; // of the points passed, in the chain
        for (std::size_t curve = first; curve != None && !isUsed[curve]; curve = m_next[curve])
        {
            isUsed[curve] = true;
            const auto [passed, isNew] = places.emplace(m_startPoints[curve], chain.size());
            // The curves since the point was first passed form a loop. If curves 0 to 3 start at
            // P, Q, R and Q, then at curve 3 the loop of 1 and 2 is split off and 0 is followed by
            // 3.
            if (!isNew)
            {
                const auto loop = chain.begin() + static_cast<std::ptrdiff_t>(passed->second);
                chains.emplace_back(loop, chain.end());
                // The place of the loop's first curve stays, because the current curve starts at
                // the same point and moves into the same position.
                for (auto other = std::next(loop); other != chain.end(); ++other)
                    places.erase(m_startPoints[*other]);
                chain.erase(loop, chain.end());
            }
            chain.push_back(curve);
        }
        // Never empty, since the first curve is unused on entry and a split is followed by adding
        // the current curve. Connect relies on that.
        chains.push_back(std::move(chain));
    }

    const Curves& m_curves;
    std::vector<std::size_t> m_next;
    std::vector<std::size_t> m_previous;
    std::vector<std::size_t> m_startPoints; ///< a number for each point where curves start
};

Contour Connect(const Curves& curves, const std::vector<std::size_t>& chain, double tolerance)
{
    // Ends that are equal are kept as they are; others meet halfway.
    const auto getJoint = [&](std::size_t before, std::size_t after)
    {
        const Point end = curves[before]->GetEndPoint();
        const Point start = curves[after]->GetStartPoint();
        return end == start ? end : 0.5 * (end + start);
    };
    const Point start = curves[chain.front()]->GetStartPoint();
    const Point end = curves[chain.back()]->GetEndPoint();
    const bool isClosed = GetLength(end - start) <= tolerance;

    // One joint more than curves: curve i runs from joint i to joint i + 1. A closed chain gets
    // the same point first and last, so that it closes bit for bit.
    std::vector<Point> joints = {isClosed ? getJoint(chain.back(), chain.front()) : start};
    for (std::size_t i = 1; i < chain.size(); ++i)
        joints.push_back(getJoint(chain[i - 1], chain[i]));
    joints.push_back(isClosed ? Point(joints.front()) : end);

    Contour contour;
    // A curve whose two joints are the same point is left out. If that happens to all of them the
    // contour is empty, and JoinChains drops it.
    for (std::size_t i = 0; i < chain.size(); ++i)
        if (joints[i] != joints[i + 1])
            contour.PushBack(MoveEnds(*curves[chain[i]], joints[i], joints[i + 1]));
    return contour;
}

} // namespace

std::vector<Contour> JoinChains(const Curves& curves, double tolerance)
{
    std::vector<Contour> chains;
    // The chains come by value, so the loop doesn't depend on how long the temporary Links lives.
    for (const std::vector<std::size_t>& chain : Links(curves, tolerance).GetChains())
        if (Contour contour = Connect(curves, chain, tolerance); !contour.GetElements().empty())
            chains.push_back(std::move(contour));
    return chains;
}

} // namespace cadcam
