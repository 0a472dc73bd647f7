/*
 * Turns the moves of an operation into rings around its way, which make a skin when joined in
 * order. Segments goes through the points: rapid moves part the way into stretches, and moves that
 * are nearly straight are joined. GetNext takes the next segment and appends rings for a round
 * start or a corner, and for both ends of the segment; a stretch that is over gets its round end
 * first. m_last and m_side carry the state from one call to the next. CountRings repeats the walk
 * without making rings, so changes to one must be made to the other.
 */
#include <rovan/toolpath/drawing/SweptWay.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace tpgraphic
{
namespace
{

using Point = SweptRing::Point;

constexpr float Pi = std::numbers::pi_v<float>;

Point Normalize(const Point& vector)
{
    return 1 / GetLength(vector) * vector;
}

/// At right angles to the direction.
Point MakeSide(const Point& direction)
{
    const Point upwards{0, 0, 1};
    const Point aside{0, 1, 0};
    constexpr float steep = 0.9F;
    // A reference along the direction would leave nothing to normalize. Below 0.9, at least 0.43
    // of upwards remains; above it, at least 0.9 of aside does.
    const Point& reference = std::abs(direction.z) < steep ? upwards : aside;
    return Normalize(reference - Dot(reference, direction) * direction);
}

float GetAngle(const Point& a, const Point& b)
{
    // Sine and cosine together give 0 to Pi, and stay exact for small angles, where an arc cosine
    // wouldn't. The lengths of the vectors cancel out.
    return std::atan2(GetLength(Cross(a, b)), Dot(a, b));
}

Point Turn(const Point& vector, const Point& axis, float angle)
{
    // This is Rodrigues' formula, which needs an axis of length 1.
    return std::cos(angle) * vector + std::sin(angle) * Cross(axis, vector) +
           (1 - std::cos(angle)) * Dot(axis, vector) * axis;
}

} // namespace

const SweepDetail& SweepDetail::Get(std::size_t level) noexcept
{
    static constexpr std::array<SweepDetail, LevelCount> details = {
        {{4, 3, 4}, {8, 5, 8}, {12, 7, 10}, {18, 9, 14}, {30, 15, 20}}};
    return details[std::min(level, LevelCount - 1)];
}

void SweptRing::GetNormals(std::span<Point> normals) const
{
    const Point up = Cross(direction, side);
    // The height goes from -1 at the pole behind to 1 at the pole in front. A height of 0.6 leaves
    // a width of 0.8, so normals have length 1. Rounding may bring the height just above 1, hence
    // the maximum.
    const float width = std::sqrt(std::max(0.0F, 1 - height * height));
    for (std::size_t i = 0; i < normals.size(); ++i)
    {
        const float angle = 2 * Pi * static_cast<float>(i) / static_cast<float>(normals.size());
        normals[i] = width * std::cos(angle) * side + width * std::sin(angle) * up + height * direction;
    }
}

SweptWay::Segments::Segments(const Operation& operation, const SweepDetail& detail, float diameter)
    : m_points(*operation.GetPointsPtr()),
      m_feeds(*operation.GetFeedMapPtr(), 0),
      m_tolerance(diameter / 2 * (1 - std::cos(Pi / static_cast<float>(detail.pointsPerRing)))),
      m_longest(2 * diameter)
{
}

/// The next move.
bool SweptWay::Segments::IsRapid()
{
    m_feeds.MoveTo(static_cast<std::uint32_t>(m_point));
    return m_feeds.GetValue() != nullptr && *m_feeds.GetValue() == Operation::FeedType::Rapid;
}

std::optional<SweptWay::Segment> SweptWay::Segments::GetNext()
{
    constexpr float shortest = 1e-6F;
    for (; m_point + 1 < m_points.size(); ++m_point)
    {
        if (IsRapid())
        {
            m_isInStretch = false;
            continue;
        }
        const Point begin = m_points[m_point];
        const Point way = m_points[m_point + 1] - begin;
        const float length = GetLength(way);
        // Written with a negation so that NaN is left out, too. Unlike a rapid move, such a move
        // doesn't end the stretch.
        if (!(length > shortest) || !std::isfinite(length))
            continue;

        const auto first = static_cast<std::uint32_t>(m_point++);
        GoStraightOn(begin, 1 / length * way);
        const Point end = m_points[m_point];
        // The point where this segment ends is where the search goes on, so the next one joins
        // without a gap. Its direction is computed anew, as joined moves may lead slightly away
        // from the first.
        return Segment{{first, static_cast<std::uint32_t>(m_point)},
                       begin,
                       end,
                       Normalize(end - begin),
                       !std::exchange(m_isInStretch, true)};
    }
    return {};
}

/// As far as moves lead on in the direction.
void SweptWay::Segments::GoStraightOn(const Point& begin, const Point& direction)
{
    for (float done = Dot(m_points[m_point] - begin, direction); m_point + 1 < m_points.size(); ++m_point)
    {
        const Point next = m_points[m_point + 1] - begin;
        const float distance = Dot(next, direction);
        // Measured from the beginning and not from move to move, so that the small bends of a
        // curve add up and end the segment. A move that leads back ends it as well.
        const bool isStraight = distance >= done && GetLength(next - distance * direction) <= m_tolerance;
        if (!isStraight || distance > m_longest || IsRapid())
            return;
        done = distance;
    }
}

SweptWay::SweptWay(const Operation& operation, const SweepDetail& detail, float diameter)
    : m_detail(detail), m_segments(operation, detail, diameter)
{
}

std::size_t SweptWay::CountCornerRings(const Segment& before, const Segment& after, const SweepDetail& detail)
{
    // A right angle is half of Pi, so 8 corner steps give 4 rings.
    const float share = GetAngle(before.direction, after.direction) / Pi;
    return static_cast<std::size_t>(std::lround(share * static_cast<float>(detail.cornerSteps)));
}

std::size_t SweptWay::CountRings(const Operation& operation, const SweepDetail& detail, float diameter)
{
    std::size_t count = 0;
    Segments segments(operation, detail, diameter);
    Segment last;
    while (const std::optional<Segment> segment = segments.GetNext())
    {
        // The cap steps cover both ends of a stretch, half of them each, so the count is right
        // only if their number is even.
        count += 2 + (segment->isFirst ? detail.capSteps : CountCornerRings(last, *segment, detail));
        last = *segment;
    }
    return count;
}

bool SweptWay::GetNext(std::vector<SweptRing>& rings)
{
    rings.clear();
    if (m_isAtEnd)
        return false;
    const std::optional<Segment> segment = m_segments.GetNext();
    // The end has to come before a new start, which replaces m_side.
    if (m_last && (!segment || segment->isFirst))
        AppendEnd(rings);
    if (!segment)
    {
        m_isAtEnd = true;
        return !rings.empty();
    }
    if (segment->isFirst)
        AppendStart(*segment, rings);
    else
        AppendCorner(*segment, rings);
    for (const Point& center : {segment->begin, segment->end})
        rings.push_back({segment->moves, center, segment->direction, m_side});
    m_last = segment;
    return true;
}

/// From the pole behind the way to where its full width begins.
void SweptWay::AppendStart(const Segment& segment, std::vector<SweptRing>& rings)
{
    m_side = MakeSide(segment.direction);
    const std::size_t count = m_detail.capSteps / 2;
    // With 4 cap steps, the heights are -1 and -0.71. The ring at the beginning of the segment,
    // appended by GetNext, completes the half sphere.
    for (std::size_t step = 0; step < count; ++step)
        rings.push_back({segment.moves,
                         segment.begin,
                         segment.direction,
                         m_side,
                         -std::cos(Pi / 2 * static_cast<float>(step) / static_cast<float>(count))});
}

void SweptWay::AppendEnd(std::vector<SweptRing>& rings) const
{
    const std::size_t count = m_detail.capSteps / 2;
    // Step 0 would repeat the ring at the end of the segment. The last step reaches the pole,
    // where the ring has no width.
    for (std::size_t step = 1; step <= count; ++step)
        rings.push_back({m_last->moves,
                         m_last->end,
                         m_last->direction,
                         m_side,
                         std::sin(Pi / 2 * static_cast<float>(step) / static_cast<float>(count))});
}

/// The rings turn with the way, so that the skin isn't twisted. A way that goes back turns about their side.
void SweptWay::AppendCorner(const Segment& segment, std::vector<SweptRing>& rings)
{
    constexpr float straight = 1e-5F;
    const Point cross = Cross(m_last->direction, segment.direction);
    const float sine = GetLength(cross);
    const float angle = std::atan2(sine, Dot(m_last->direction, segment.direction));
    if (angle < straight)
        return;
    // When the way goes straight back, the cross product is too short to give an axis.
    const Point axis = sine > straight ? 1 / sine * cross : m_side;
    const std::size_t count = CountCornerRings(*m_last, segment, m_detail);
    for (std::size_t step = 1; step <= count; ++step)
    {
        // Angle 0 and the full angle are left out, as the segments have rings there: 4 rings in a
        // right angle stand at 18, 36, 54 and 72 degrees.
        const float part = angle * static_cast<float>(step) / static_cast<float>(count + 1);
        rings.push_back({segment.moves, segment.begin, Turn(m_last->direction, axis, part), Turn(m_side, axis, part)});
    }
    const Point side = Turn(m_side, axis, angle);
    // Takes away what rounding leaves along the direction, which would otherwise grow from corner
    // to corner.
    m_side = Normalize(side - Dot(side, segment.direction) * segment.direction);
}

} // namespace tpgraphic
