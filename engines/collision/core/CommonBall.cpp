#include <engines/collision/core/CommonBall.h>

#include <engines/collision/core/nearest.h>
#include <engines/collision/core/roomiest.h>
#include <engines/collision/core/winding.h>

#include <algorithm>

namespace collision
{
namespace
{

constexpr double WantedReserve = 1.5;                 ///< of the width, which will do for more steps
constexpr double StillTouching = ContactDistance / 2; ///< of two balls after a push; half is left for rounding
constexpr unsigned MostFailures = 6;                  ///< after which the pause grows no longer

const Tree& GetPointTree()
{
    static const Tree tree(cadcam::vxTMesh<float>(
        {{0, 0, 0}}, {{.points = {0, 0, 0}, .normal = {}}}, measures::vxMeasurable::Units::Metric));
    return tree;
}

/// A triangle in the frame of the smaller body.
class Face
{
public:
    Face(const Tree& tree, std::uint32_t triangle) : m_side(tree.GetInnerSide(triangle))
    {
        std::ranges::transform(
            tree.GetTriangles()[triangle], m_corners.begin(), [](const auto& corner) { return Vector(corner); });
    }

    template <class Place>
    void Move(const Place& place)
    {
        std::ranges::transform(m_corners, m_corners.begin(), place);
    }

    /// To where the body is, with the length 1. 0 for a triangle that bounds none.
    [[nodiscard]] Vector GetInwards() const noexcept
    {
        const Vector normal = GetNormal();
        const double length = GetLength(normal);
        return length == 0 ? Vector() : -m_side / length * normal;
    }

    /// Of a place above the plane, seen from within the body. 0 for a triangle that bounds none.
    [[nodiscard]] double GetHeight(const Vector& place) const noexcept
    {
        return Dot(GetInwards(), place - m_corners[0]);
    }

    /// Where its edges pass through the plane of the other.
    [[nodiscard]] std::vector<Vector> FindCrossings(const Face& other) const
    {
        std::vector<Vector> crossings;
        for (std::size_t corner = 0; corner < 3; ++corner)
        {
            const Vector& from = m_corners[corner];
            const Vector& to = m_corners[(corner + 1) % 3];
            const double start = Dot(other.GetNormal(), from - other.m_corners[0]);
            const double end = Dot(other.GetNormal(), to - other.m_corners[0]);
            if ((start > 0) != (end > 0))
                crossings.push_back(from + start / (start - end) * (to - from));
        }
        return crossings;
    }

private:
    [[nodiscard]] Vector GetNormal() const noexcept
    {
        return Cross(m_corners[1] - m_corners[0], m_corners[2] - m_corners[1]);
    }

    std::array<Vector, 3> m_corners;
    double m_side;
};

bool IsFirstSmaller(const BodyPair& pair) noexcept
{
    return pair.first.GetRadius() <= pair.second.GetRadius();
}

/// What there is around a point of a body.
struct Room
{
    double depth = 0;  ///< of the point; below 0 outside
    Vector inwards;    ///< away from the nearest triangle
    double height = 0; ///< above its plane
};

/// @param limit greater depths don't matter
Room MeasureRoom(const Tree& tree, const Vector& point, double limit)
{
    const std::optional<NearestTriangles> nearest = FindNearest({tree, GetPointTree(), {{}, point}}, limit, 0);
    const double distance = nearest ? nearest->distance : limit;
    const double depth = IsInside(tree, point) ? distance : -distance;
    if (!nearest)
        return {depth, {}, 0};
    const Face face(tree, nearest->ids.first);
    return {depth, face.GetInwards(), face.GetHeight(point)};
}

/// A place in the frame of the smaller body, as seen from the other.
Vector PlaceInOther(const BodyPair& pair, const Vector& place) noexcept
{
    return IsFirstSmaller(pair) ? pair.secondInFirst.PlaceBack(place) : pair.secondInFirst.Place(place);
}

/// Looks further than the nearest triangle.
/// @param reach shrinks where there are too many triangles, and grows where there are few
Clearing FindClearing(const Tree& tree, const Vector& place, const Room& room, double& reach)
{
    constexpr std::size_t mostTriangles = 64;
    const double lowest = 0.95 * room.depth; // a little less high is still good
    Clearing clearing = {place, room.inwards, room.depth, reach};
    const BodyPair pair(tree, GetPointTree(), {{}, place});
    const auto limit = static_cast<float>(reach);
    const BoxTests::FindNear findNear = GetBoxTests().findNear;
    std::size_t count = 0;
    const auto look = [&](const TriangleIds& ids)
    {
        double height = room.depth;
        for (const auto& corner : tree.GetTriangles()[ids.first])
            height = std::min(height, Dot(room.inwards, place - Vector(corner)));
        if (height >= lowest)
            clearing.height = std::min(clearing.height, height);
        else
            clearing.reach = std::min(clearing.reach, MeasureDistance(pair, ids));
        return ++count < mostTriangles;
    };
    const bool isComplete = VisitNearTriangles(
        pair,
        [&](const BoxNode& node, const TurnedBox& box, bool, BoxDistances& distances)
        { return findNear(node, box, pair.slack, limit, distances); },
        [&](float squaredGap) { return squaredGap <= clearing.reach * clearing.reach; },
        look);
    if (!isComplete)
    {
        reach /= 2;
        return {place, room.inwards, room.depth, room.depth};
    }
    if (count < mostTriangles / 8)
        reach = std::min(2 * reach, 2 * tree.GetRadius()); // no place is further away
    return clearing;
}

} // namespace

/// The greatest ball about a point within both bodies.
struct CommonBall::BallRoom
{
    /// @param centre in the frame of the smaller body
    BallRoom(const BodyPair& pair, const Vector& centre, double limit)
    {
        const bool isInFirst = IsFirstSmaller(pair);
        first = MeasureRoom(pair.first, isInFirst ? centre : pair.secondInFirst.Place(centre), limit);
        if (first.depth <= 0)
            return;
        second = MeasureRoom(pair.second, isInFirst ? pair.secondInFirst.PlaceBack(centre) : centre, limit);
        if (isInFirst)
            second.inwards = pair.secondInFirst.Turn(second.inwards);
        else
            first.inwards = pair.secondInFirst.TurnBack(first.inwards);
    }

    /// Below 0 where the bodies have nothing in common.
    [[nodiscard]] double GetWidth() const noexcept
    {
        return 2 * (first.depth <= 0 ? first.depth : std::min(first.depth, second.depth));
    }

    /// Between two faces, no ball is wider.
    [[nodiscard]] double GetHope() const noexcept { return first.depth + second.depth; }

    /// To the middle between the faces that are nearest.
    [[nodiscard]] Vector GetWayToMiddle() const noexcept
    {
        const double half = (second.depth - first.depth) / 2;
        return half > 0 ? half * first.inwards : -half * second.inwards;
    }

    /// Where the bodies lie, as far as the nearest faces tell.
    void AddFaces(const Vector& centre, std::vector<HalfSpace>& spaces) const
    {
        for (const Room* const room : {&first, &second})
            if (GetSquaredLength(room->inwards) != 0)
                spaces.push_back({room->inwards, Dot(room->inwards, centre) - room->height});
    }

    Room first;
    Room second;
};

std::size_t CommonBall::CountProvenDepths(const BodyPair& pair, std::span<const double> depths)
{
    if (!m_isKnown || depths.empty())
        return 0;
    const BallRoom room = MoveToMiddle(pair, depths);
    Remember(pair, room);
    return CountBelow(room.GetWidth(), depths);
}

double CommonBall::GetKnownWidth(const BodyPair& pair) const noexcept
{
    return m_depth <= 0 ? -1 : 2 * std::min(m_depth, m_clearing.GetDepth(PlaceInOther(pair, m_centre)));
}

std::size_t CommonBall::CountBelow(double width, std::span<const double> depths) noexcept
{
    return static_cast<std::size_t>(std::ranges::lower_bound(depths, width + StillTouching) - depths.begin());
}

void CommonBall::Remember(const BodyPair& pair, const BallRoom& room)
{
    m_depth = 0;
    if (room.GetWidth() <= 0)
        return;
    const bool isInFirst = IsFirstSmaller(pair);
    Room other = isInFirst ? room.second : room.first;
    other.inwards = isInFirst ? pair.secondInFirst.TurnBack(other.inwards) : pair.secondInFirst.Turn(other.inwards);
    if (m_reach < other.depth)
        m_reach = 16 * other.depth;
    m_clearing = FindClearing(isInFirst ? pair.second : pair.first, PlaceInOther(pair, m_centre), other, m_reach);
    m_depth = (isInFirst ? room.first : room.second).depth;
}

CommonBall::BallRoom CommonBall::MoveToMiddle(const BodyPair& pair, std::span<const double> depths)
{
    constexpr int mostSteps = 4;
    const double limit = depths.back() + 3 * ContactDistance;
    BallRoom room(pair, m_centre, limit);
    for (int step = 0; step < mostSteps && room.GetWidth() > 0 &&
                       CountBelow(room.GetWidth(), depths) < CountBelow(room.GetHope(), depths);
         ++step)
    {
        const Vector next = m_centre + room.GetWayToMiddle();
        const BallRoom there(pair, next, limit);
        if (there.GetWidth() <= room.GetWidth())
            break;
        m_centre = next;
        room = there;
    }
    return room;
}

/// A ball of this radius that lies behind both of two triangles which touch, if nothing else is in its way.
Vector CommonBall::FindStart(const BodyPair& pair, double radius)
{
    const bool isInFirst = IsFirstSmaller(pair);
    const std::optional<NearestTriangles> touching = FindNearest(pair, 2 * ContactDistance, ContactDistance);
    if (!touching)
        return (isInFirst ? pair.first : pair.second).GetCentre();
    Face first(pair.first, touching->ids.first);
    Face second(pair.second, touching->ids.second);
    if (isInFirst)
        second.Move([&](const Vector& corner) { return pair.secondInFirst.Place(corner); });
    else
        first.Move([&](const Vector& corner) { return pair.secondInFirst.PlaceBack(corner); });
    const Vector inwards = first.GetInwards() + second.GetInwards();
    const Vector offset = 2 * radius / std::max(GetSquaredLength(inwards), 0.01) * inwards;

    Vector best;
    double greatest = -std::numeric_limits<double>::infinity();
    for (const auto& [edges, face] : {std::pair(&first, &second), std::pair(&second, &first)})
        for (const Vector& place : edges->FindCrossings(*face))
            if (const double width = BallRoom(pair, place + offset, 2 * radius).GetWidth(); width > greatest)
            {
                greatest = width;
                best = place + offset;
            }
    return best;
}

void CommonBall::Fit(const BodyPair& pair, double depth)
{
    if (m_pause > 0)
    {
        --m_pause;
        return;
    }
    if (!pair.first.HasInside() || !pair.second.HasInside())
        return;
    if (!m_isKnown || BallRoom(pair, m_centre, depth).GetWidth() <= 0)
        m_centre = FindStart(pair, WantedReserve * depth / 2);
    m_depth = 0;
    double width = MoveToMiddle(pair, {&depth, 1}).GetWidth();
    if (CountBelow(width, {&depth, 1}) == 0)
        width = MoveToRoomiest(pair, depth);
    const bool hasFailed = CountBelow(width, {&depth, 1}) == 0;
    m_isKnown = width > 0; // a ball that is too small may prove lesser depths
    m_failures = hasFailed ? std::min(m_failures + 1, MostFailures) : 0;
    m_pause = hasFailed ? 1U << m_failures : 0;
}

double CommonBall::MoveToRoomiest(const BodyPair& pair, double depth)
{
    constexpr int mostPlaces = 16;
    const double least = depth - StillTouching / 2;
    const Ball& within = (IsFirstSmaller(pair) ? pair.first : pair.second).GetBall();
    std::vector<HalfSpace> spaces;
    Vector place = m_centre;
    double width = -std::numeric_limits<double>::infinity();
    for (int i = 0; i < mostPlaces; ++i)
    {
        const BallRoom room(pair, place, 2 * within.radius);
        if (room.GetWidth() > width)
        {
            width = room.GetWidth();
            m_centre = place;
        }
        room.AddFaces(place, spaces);
        const std::optional<Ball> hope = FindRoomiest(spaces, within, WantedReserve * depth / 2);
        if (!hope || 2 * hope->radius < least || (width >= least && width >= 1.98 * hope->radius))
            break;
        place = hope->centre;
    }
    return width;
}

} // namespace collision
