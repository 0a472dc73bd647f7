/*
 * Tells whether bodies are deeper in each other than a given depth, by looking for a push of that
 * length that frees them. Directions come from the boxes around the bodies and from the faces that
 * touch. If none of those tried helps, the depth counts as exceeded. StandingDepth does this for
 * one pose. MovingDepth looks at the end of a motion first, then tries the push found there for
 * the whole way, then looks at the start, and leaves the rest to DeepSweep, which halves the time
 * until each part is decided.
 */
#include <engines/collision/core/depth.h>

#include <engines/collision/core/Sweep.h>
#include <engines/collision/core/nearest.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace collision
{
namespace
{

constexpr double Apart = 1.01 * ContactDistance; ///< what is further away no longer touches
constexpr std::size_t MostContacts = 512;        ///< looked at; more tell nothing new about directions
constexpr std::size_t MostNormals = 10;          ///< tried, from the most frequent down
constexpr std::size_t MostSweptPushes = 4;       ///< tried for the whole way

/// Directions in the frame of the first body, and how often faces look there.
class Directions
{
public:
    // Directions within about 2.6 degrees, a cosine above 0.999, are counted for the first one
    // found, which stays as it is. The normal of a triangle without area has length 0 and is
    // skipped.
    void Add(const Vector& direction)
    {
        const double length = GetLength(direction);
        if (length == 0)
            return;
        const Vector unit = 1 / length * direction;
        for (Entry& entry : m_entries)
            if (Dot(entry.direction, unit) > 0.999)
            {
                ++entry.count;
                return;
            }
        m_entries.push_back({unit, 1, m_entries.size()});
    }

    [[nodiscard]] std::vector<Vector> GetMostFrequent() const
    {
        std::vector<Entry> sorted = m_entries;
        // std::sort isn't stable, so the order of finding breaks ties and keeps the result
        // repeatable.
        std::ranges::sort(sorted,
                          [](const Entry& a, const Entry& b)
                          { return a.count > b.count || (a.count == b.count && a.order < b.order); });
        if (sorted.size() > MostNormals)
            sorted.resize(MostNormals);
        std::vector<Vector> directions;
        Vector sum;
        for (const Entry& entry : sorted)
        {
            directions.push_back(entry.direction);
            sum = sum + entry.direction;
        }
        // The sum serves bodies that meet in a corner: (1, 0, 0) and (0, 1, 0) add about (0.71,
        // 0.71, 0). Opposite directions cancel out and add nothing, and a single one would only be
        // repeated.
        if (const double length = GetLength(sum); sorted.size() > 1 && length > 1e-6)
            directions.push_back(1 / length * sum);
        return directions;
    }

private:
    struct Entry
    {
        Vector direction;
        std::size_t count = 0;
        std::size_t order = 0; ///< in which they were found
    };

    std::vector<Entry> m_entries;
};

/// Half the width of a box, along a direction.
double GetHalfWidth(const std::array<Vector, 3>& axes, const Vector& halfSize, const Vector& direction) noexcept
{
    return halfSize.x * std::abs(Dot(axes[0], direction)) + halfSize.y * std::abs(Dot(axes[1], direction)) +
           halfSize.z * std::abs(Dot(axes[2], direction));
}

/// A box around everything, in the frame of the body.
struct OuterBox
{
    Vector middle;
    std::array<Vector, 3> axes;
    Vector halfSize;
};

/// The one that fits best, but is stored in float.
OuterBox GetTurnedBox(const Tree& tree) noexcept
{
    // Reads the first box of the first node, so the tree must have a node. That box counts its
    // centre from the centre of the tree.
    const BoxNode& node = tree.GetNodes().front();
    const auto get = [](const auto& rows) { return Vector{rows[0][0], rows[1][0], rows[2][0]}; };
    const Vector first = get(node.axes[0]);
    const Vector second = get(node.axes[1]);
    return {tree.GetCentre() + get(node.centre), {first, second, Cross(first, second)}, get(node.halfSize)};
}

OuterBox GetExactBox(const Tree& tree) noexcept
{
    return {tree.GetCentre(), {Vector{1, 0, 0}, Vector{0, 1, 0}, Vector{0, 0, 1}}, tree.GetHalfSize()};
}

/// Both ways along the axes of both bodies, in the frame of the first. The shortest comes first, as it most likely
/// frees the bodies, too.
std::array<AxisPush, 12> GetAxes(const BodyPair& pair)
{
    constexpr double exactRounding = 1e-12;
    struct BoxPair
    {
        OuterBox first;
        OuterBox second;
        double slack;
        Vector between;
    };
    std::array<BoxPair, 2> boxes = {
        {{GetTurnedBox(pair.first), GetTurnedBox(pair.second), pair.slack, {}},
         {GetExactBox(pair.first),
          GetExactBox(pair.second),
          exactRounding * (pair.first.GetRadius() + pair.second.GetRadius() + GetLength(pair.first.GetCentre()) +
                           GetLength(pair.second.GetCentre()) + GetLength(pair.secondInFirst.position)),
          {}}}};
    for (BoxPair& each : boxes)
        each.between = pair.secondInFirst.Place(each.second.middle) - each.first.middle;
    std::array<AxisPush, 12> pushes;
    auto next = pushes.begin();
    for (const Vector& axis : {Vector{1, 0, 0}, Vector{0, 1, 0}, Vector{0, 0, 1}})
        for (const Vector& direction : {axis, pair.secondInFirst.Turn(axis)})
        {
            AxisPush there = {direction, std::numeric_limits<double>::infinity()};
            AxisPush back = {-direction, there.length};
            for (const auto& [first, second, slack, between] : boxes)
            {
                const double halfWidths =
                    GetHalfWidth(first.axes, first.halfSize, direction) +
                    GetHalfWidth(second.axes, second.halfSize, pair.secondInFirst.TurnBack(direction)) + slack;
                const double apart = Dot(between, direction);
                // If the half widths add up to 3 and the middles are 1 apart along the direction,
                // the second body is out after 3 - 1 = 2 this way or 3 + 1 = 4 the other way.
                // Either pair of boxes is proof enough, hence the minimum. Boxes that are already
                // apart give a length below 0.
                there.length = std::min(there.length, halfWidths - apart);
                back.length = std::min(back.length, halfWidths + apart);
            }
            *next++ = there;
            *next++ = back;
        }
    std::ranges::stable_sort(pushes, {}, &AxisPush::length);
    return pushes;
}

/// Of the faces that touch, and between them: along these the second body may best be pushed out of the first.
std::vector<Vector> FindNormals(const BodyPair& pair, double margin)
{
    Directions found;
    const auto add = [&found](const Vector& outwards, int innerSide)
    {
        // An inner side of 0 favours neither direction, so both are added.
        if (innerSide >= 0)
            found.Add(outwards);
        if (innerSide <= 0)
            found.Add(-outwards);
    };
    const double limit = margin + ContactDistance;
    const auto floatLimit = static_cast<float>(limit);
    const BoxTests::FindNear findNear = GetBoxTests().findNear;
    TriangleBatch batch(pair);
    std::size_t contacts = 0;
    // Returns false once enough contacts are found, which ends the visit below. The count is
    // checked per batch and can go past MostContacts.
    const auto measure = [&]
    {
        batch.Measure(
            [&](const TriangleIds& ids, std::size_t place, const TriangleGaps& gaps)
            {
                if (gaps.squaredDistance[place] > limit * limit)
                    return;
                add(GetNormal(pair.first.GetTriangles()[ids.first]), pair.first.GetInnerSide(ids.first));
                // Turned around, because the second body has to move against the outward normals
                // of its own faces.
                add(-pair.secondInFirst.Turn(GetNormal(pair.second.GetTriangles()[ids.second])),
                    pair.second.GetInnerSide(ids.second));
                ++contacts;
            });
        return contacts < MostContacts;
    };
    // After a complete visit the batch can still hold pairs that weren't measured. A visit that
    // was stopped has just measured its last ones.
    if (VisitNearTriangles(
            pair,
            [&](const BoxNode& node, const TurnedBox& box, bool, BoxDistances& distances)
            { return findNear(node, box, pair.slack, floatLimit, distances); },
            [](float) { return true; },
            [&](const TriangleIds& ids) { return !batch.Add(ids) || measure(); }))
        measure();

    return found.GetMostFrequent();
}

/// Looks at ever shorter times.
class DeepSweep
{
public:
    // Only references to the trees and motions are kept, so they must outlive this object.
    DeepSweep(const Tree& first, const Screw& firstMotion, const Tree& second, const Screw& secondMotion, double depth,
              double margin) noexcept
        : m_first(first),
          m_firstMotion(firstMotion),
          m_second(second),
          m_secondMotion(secondMotion),
          m_sweep(first, firstMotion, second, secondMotion, margin),
          m_depth(depth),
          m_margin(margin)
    {
    }

    /// All the time, as at its end.
    [[nodiscard]] bool IsFreedBy(const FreeingPush& push) const
    {
        // Dividing by the depth turns the push into a unit direction, so the depth mustn't be 0.
        // If the clearance exceeds all that the bodies can near each other in that direction, no
        // sweep is needed.
        return push.clearance > m_sweep.GetGreatestApproachTo(1 / m_depth * push.way) + Sweep::Resolution ||
               IsFreedBy(push.way, 0, 1);
    }

    /// All the time, if so at one moment.
    [[nodiscard]] bool IsFreedBy(const Vector& push, double start, double end) const
    {
        // Moving the first body back has the same effect as pushing the second one out.
        const Screw pushedMotion = m_firstMotion.GetMoved(-push);
        return !Sweep(m_first, pushedMotion, m_second, m_secondMotion, m_margin).FindTouch(start, end);
    }

    // Collects directions at one moment of contact and sweeps those that free the bodies there
    // over the whole interval. If one push holds throughout, the depth isn't exceeded. If none
    // frees them even at that moment, it is. Otherwise each half is examined alone and may be
    // freed by a different push.
    [[nodiscard]] bool ExceedDepth(double start, double end) const
    {
        double moment = (start + end) / 2;
        // Where no surfaces touch, one body can still be inside the other. It could get in or out
        // only through a touch, so the middle of the interval speaks for all of it.
        if (const std::optional<double> touch = m_sweep.FindTouch(start, end))
            moment = *touch;
        else if (!IsOneInsideOther(GetPair(moment)))
            return false;

        const BodyPair pair = GetPair(moment);
        std::vector<Vector> directions = FindNormals(pair, m_margin + Sweep::Resolution);
        std::ranges::transform(GetAxes(pair), std::back_inserter(directions), &AxisPush::direction);
        TouchTest touchTest;
        std::size_t freeing = 0;
        for (const Vector& direction : directions)
        {
            const Vector push = m_depth * direction;
            if (!touchTest.AreFreedBy(push, pair, m_margin))
                continue;
            if (IsFreedBy(push, start, end))
                return false;
            if (++freeing == MostSweptPushes)
                break;
        }
        // This also ends the recursion: each halving halves the product, and once the bodies can't
        // near each other by more than the resolution, the interval counts as a single moment.
        if (freeing == 0 || m_sweep.GetGreatestApproach() * (end - start) <= Sweep::Resolution)
            return true;
        return ExceedDepth(start, (start + end) / 2) || ExceedDepth((start + end) / 2, end);
    }

private:
    [[nodiscard]] BodyPair GetPair(double time) const noexcept
    {
        return {m_first, m_second, Combine(GetInverse(m_firstMotion.GetPose(time)), m_secondMotion.GetPose(time))};
    }

    const Tree& m_first;
    const Screw& m_firstMotion;
    const Tree& m_second;
    const Screw& m_secondMotion;
    Sweep m_sweep;
    double m_depth;
    double m_margin;
};

} // namespace

// Pairs that touched before are tried first, then all triangles are searched, and last comes the
// case of one body inside the other, where no triangles need touch. The known ids are places in
// two particular trees, so one TouchTest must stay with the same trees in the same order.
bool TouchTest::AreTouching(const BodyPair& pair, double margin)
{
    const double limit = margin + ContactDistance;
    // AreStillTouching compares with a strict less-than, so a distance of exactly the limit needs
    // a bound slightly above it.
    const double justAbove = limit * (1 + 1e-12);
    if (AreStillTouching(pair, justAbove))
        return true;
    if (const std::optional<NearestTriangles> found = FindNearest(pair, justAbove, limit))
    {
        // Overwrites the oldest pair once all places are taken. m_next just counts on: with 4
        // places and m_next at 6, the pair goes to place 2.
        m_known[m_next++ % m_known.size()] = found->ids;
        return true;
    }
    return IsOneInsideOther(pair);
}

bool TouchTest::AreStillTouching(const BodyPair& pair, double limit) const
{
    TriangleBatch batch(pair);
    for (const TriangleIds& ids : std::span(m_known).first(std::min(m_next, m_known.size())))
        batch.Add(ids);
    bool areTouching = false;
    batch.Measure([&](const TriangleIds&, std::size_t place, const TriangleGaps& gaps)
                  { areTouching |= gaps.squaredDistance[place] < limit * limit; });
    return areTouching;
}

bool TouchTest::AreFreedBy(const Vector& push, const BodyPair& pair, double margin)
{
    Pose pushed = pair.secondInFirst;
    pushed.position = pushed.position + push;
    return !AreTouching(BodyPair(pair.first, pair.second, pushed), margin);
}

// A caller that already knows of a touch saves the test. The initializer of m_isTouching uses
// m_touchTest, which must therefore be declared before it.
StandingDepth::StandingDepth(const BodyPair& pair, double margin, bool areTouching)
    : m_pair(pair), m_margin(margin), m_isTouching(areTouching || m_touchTest.AreTouching(pair, margin))
{
}

// Returns nothing if no push that was tried frees the bodies. Axes and normals don't depend on the
// length, so they are worked out when first needed and kept for further depths. Normals come last,
// since they take a visit to the near triangles.
std::optional<FreeingPush> StandingDepth::FindFreeingPush(double length)
{
    if (!m_axes)
        m_axes = GetAxes(m_pair);
    for (const AxisPush& axis : *m_axes)
    {
        const Vector push = length * axis.direction;
        // A length of 5, of which the boxes need 3, leaves 1.5 less Apart at a margin of 0.5.
        // Above 0 the boxes alone prove that the push frees, and no triangles are tested.
        const double clearance = length - axis.length - m_margin - Apart;
        if (clearance > 0)
            return FreeingPush{push, clearance};
        if (m_touchTest.AreFreedBy(push, m_pair, m_margin))
            return FreeingPush{push};
    }
    if (!m_normals)
        m_normals = FindNormals(m_pair, m_margin);
    for (const Vector& normal : *m_normals)
        if (const Vector push = length * normal; m_touchTest.AreFreedBy(push, m_pair, m_margin))
            return FreeingPush{push};
    return std::nullopt;
}

bool AreFreedAtOnce(const BodyPair& pair, double length)
{
    // GetAxes sorts by length, so the front is the shortest push. Only boxes are compared: false
    // doesn't mean that the bodies stay stuck.
    return length > GetAxes(pair).front().length + Apart;
}

std::size_t CountExceededDepths(const BodyPair& pair, std::span<const double> depths, double margin, bool areTouching)
{
    if (depths.empty())
        return 0;
    StandingDepth standing(pair, margin, areTouching);
    // Stops at the first depth that isn't exceeded, so the depths should ascend. If 1 and 2 are
    // exceeded but 5 isn't, the count is 2.
    const auto notExceeded = std::ranges::find_if(depths, [&](double depth) { return !standing.Exceeds(depth); });
    return static_cast<std::size_t>(notExceeded - depths.begin());
}

MovingDepth::MovingDepth(const Tree& first, const Screw& firstMotion, const Tree& second, const Screw& secondMotion,
                         double margin, bool areTouchingAtEnd)
    : m_first(first),
      m_firstMotion(firstMotion),
      m_second(second),
      m_secondMotion(secondMotion),
      m_margin(margin),
      m_atEnd({first, second, Combine(GetInverse(firstMotion.GetEnd()), secondMotion.GetEnd())}, margin,
              areTouchingAtEnd)
{
}

bool MovingDepth::Exceeds(double depth)
{
    // The end is one moment of the way, so a touch there that no push resolves settles the answer
    // without a sweep.
    const std::optional<FreeingPush> push = m_atEnd.IsTouching() ? m_atEnd.FindFreeingPush(depth) : std::nullopt;
    if (m_atEnd.IsTouching() && !push)
        return true;
    const bool isStill =
        m_firstMotion.GetStart() == m_firstMotion.GetEnd() && m_secondMotion.GetStart() == m_secondMotion.GetEnd();
    // Without motion the end is the only pose, and it has been dealt with.
    if (isStill)
        return false;
    const DeepSweep sweep(m_first, m_firstMotion, m_second, m_secondMotion, depth, m_margin);
    if (push && sweep.IsFreedBy(*push)) // as they mostly are
        return false;
    const Pose start = Combine(GetInverse(m_firstMotion.GetStart()), m_secondMotion.GetStart());
    // The sweep over the whole time runs only if the start alone doesn't exceed the depth.
    return StandingDepth({m_first, m_second, start}, m_margin, false).Exceeds(depth) || sweep.ExceedDepth(0, 1);
}

} // namespace collision
