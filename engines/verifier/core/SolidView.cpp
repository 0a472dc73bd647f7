#include <engines/verifier/core/SolidView.h>

#include <engines/collision/core/Body.h>
#include <engines/collision/core/Stack.h>
#include <engines/collision/core/boxtests.h>
#include <engines/collision/core/triangletests.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>

namespace verifier
{
namespace
{

using collision::BoxContent;
using collision::BoxNode;
using collision::TurnedBox;

constexpr double FullTurn = 2 * std::numbers::pi;

/// Surfaces that come this near pass the place.
constexpr double Touching = 1e-9;

TurnedBox::Vector ToFloats(const Vector& v) noexcept
{
    return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z), 0};
}

/// Around four corners of a patch, as seen from the middle of the tree.
TurnedBox GetBox(const std::array<Vector, 4>& corners, const Vector& centre) noexcept
{
    const Vector middle = 0.25 * (corners[0] + corners[1] + corners[2] + corners[3]);
    Vector along = corners[3] - corners[0];
    Vector other = corners[2] - corners[1];
    if (GetSquaredLength(other) > GetSquaredLength(along))
        std::swap(along, other);
    constexpr double tiny = 1e-12;
    const double length = GetLength(along);
    along = length > tiny ? 1 / length * along : Vector{1, 0, 0};
    Vector across = other - Dot(other, along) * along;
    if (GetLength(across) < 1e-6 * length || GetLength(across) < tiny)
        across = Cross(along, std::abs(along.x) < 0.7 ? Vector{1, 0, 0} : Vector{0, 1, 0});
    across = 1 / GetLength(across) * across;
    const std::array<Vector, 3> axes = {along, across, Cross(along, across)};

    TurnedBox box;
    box.centre = ToFloats(middle - centre);
    for (std::size_t i = 0; i < 3; ++i)
    {
        box.axes[i] = ToFloats(axes[i]);
        double half = 0;
        for (const Vector& corner : corners)
            half = std::max(half, std::abs(Dot(corner - middle, axes[i])));
        box.halfSize[i] = static_cast<float>(half);
    }
    box.radius = std::hypot(box.halfSize[0], box.halfSize[1], box.halfSize[2]);
    return box;
}

float GetSlack(const TurnedBox& box, const collision::Tree& tree) noexcept
{
    const double away = std::hypot(box.centre[0], box.centre[1], box.centre[2]);
    return static_cast<float>(collision::BoxRounding * (2 * tree.GetRadius() + 2 * double{box.radius} + away));
}

/// Gathers pairs of a patch's half and a triangle until there are enough to measure them side by side.
class PairBatch
{
public:
    explicit PairBatch(const std::array<Vector, 4>& corners) noexcept
        : m_corners(corners),
          m_halves(GetSquaredLength(Cross(corners[1] - corners[0], corners[2] - corners[0])) > 0 ? 2 : 1)
    {
    }

    /// @param onMeasured (squared distance, direction)
    void Add(const collision::Triangle& triangle, const auto& onMeasured)
    {
        for (std::size_t half = 0; half < m_halves; ++half)
        {
            for (std::size_t corner = 0; corner < 3; ++corner)
            {
                // Of a patch that is a line, the diagonal from the first to the last corner is all of it.
                const std::size_t ofPatch = m_halves == 1 ? (corner == 0 ? 0 : 3) : corner + half;
                Set(m_pairs.first[corner], m_corners[ofPatch]);
                Set(m_pairs.second[corner], Vector(triangle[corner]));
            }
            if (++m_count == collision::TrianglePairs::Width)
                Measure(onMeasured);
        }
    }

    void Measure(const auto& onMeasured)
    {
        if (m_count == 0)
            return;
        collision::TriangleGaps gaps{};
        m_measure(m_pairs, gaps);
        for (std::size_t i = 0; i < m_count; ++i)
            onMeasured(gaps.squaredDistance[i],
                       Vector{gaps.direction[0][i], gaps.direction[1][i], gaps.direction[2][i]});
        m_count = 0;
    }

private:
    void Set(std::array<collision::TrianglePairs::Row, 3>& rows, const Vector& point) noexcept
    {
        rows[0][m_count] = point.x;
        rows[1][m_count] = point.y;
        rows[2][m_count] = point.z;
    }

    const std::array<Vector, 4>& m_corners;
    std::size_t m_halves;
    collision::MeasureTriangles m_measure = collision::GetTriangleTest();
    collision::TrianglePairs m_pairs{};
    std::size_t m_count = 0;
};

} // namespace

SolidView::SolidView(const Sweep& sweep, const Vector& middle, double radius, double reach, double tolerance)
    : m_sweep(sweep), m_tree(sweep.solid->GetTree())
{
    double lever = GetLength(middle - sweep.start) + radius + GetLength(sweep.way);
    if (sweep.IsTurned())
        lever += 2 * Fold(middle, sweep.turningAxis).y;
    AddMoments(lever, tolerance);
    AddAngles(middle, radius, tolerance);
    AddArcs(middle, radius + reach);
}

/// A place that turns by the angle a on a lever strays from the chord by lever * a² / 8.
void SolidView::AddMoments(double lever, double tolerance)
{
    const double angle = GetLength(m_sweep.tilt);
    const double bulge = angle * (angle * lever + 2 * GetLength(m_sweep.way)) / 8;
    const auto count = static_cast<int>(std::ceil(std::max(1.0, std::sqrt(bulge / tolerance))));
    for (int i = 0; i <= count; ++i)
        m_moments.push_back(GetMoment(static_cast<double>(i) / count));
}

void SolidView::AddAngles(const Vector& middle, double radius, double tolerance)
{
    if (!m_sweep.IsTurned())
    {
        m_angles.resize(2);
        return;
    }
    const double lever = std::max(Fold(middle, m_sweep.turningAxis).y + radius, tolerance);
    const double step = 2 * std::acos(std::max(0.5, 1 - tolerance / lever));
    const int count = static_cast<int>(std::ceil(FullTurn / step));
    for (int i = 0; i <= count; ++i)
        m_angles.push_back({std::cos(i % count * FullTurn / count), std::sin(i % count * FullTurn / count)});

    const Moment halfway = GetMoment(0.5);
    const Vector centre = halfway.TurnBack(m_tree.GetCentre()) + 0.5 * m_sweep.way;
    const Vector seen =
        m_sweep.start + centre.x * m_sweep.axes[0] + centre.y * m_sweep.axes[1] + centre.z * m_sweep.axes[2];
    const auto axis = static_cast<std::size_t>(m_sweep.turningAxis);
    const double first = seen.*cadcam::Axes<Vector>[(axis + 1) % 3];
    const double second = seen.*cadcam::Axes<Vector>[(axis + 2) % 3];
    if (const double length = std::hypot(first, second); length > tolerance)
        m_towardsSolid = {first / length, second / length};
}

void SolidView::AddArcs(const Vector& middle, double reach)
{
    const auto count = static_cast<std::uint32_t>(m_angles.size() - 1);
    constexpr std::uint32_t mostArcs = 16;
    const std::uint32_t arcCount = std::min(count, mostArcs);
    std::vector<std::pair<double, std::uint32_t>> near;
    for (std::uint32_t i = 0; i < arcCount; ++i)
        if (const double gap = GetGap(middle, {i * count / arcCount, (i + 1) * count / arcCount}, reach); gap <= reach)
            near.emplace_back(gap, i);
    std::ranges::sort(near); // what is found first spares looking at the others
    for (const auto& [gap, i] : near)
        m_arcs.push_back({i * count / arcCount, (i + 1) * count / arcCount});
}

SolidView::Moment SolidView::GetMoment(double time) const
{
    Moment moment = {time, {Vector{1, 0, 0}, Vector{0, 1, 0}, Vector{0, 0, 1}}};
    const double angle = GetLength(m_sweep.tilt);
    if (angle == 0 || time == 0)
        return moment;
    const Vector pivot = 1 / angle * m_sweep.tilt;
    const double cosine = std::cos(time * angle);
    const double sine = std::sin(time * angle);
    for (Vector& row : moment.rows) // a column of the turn itself
        row = cosine * row + sine * Cross(pivot, row) + (1 - cosine) * Dot(pivot, row) * pivot;
    return moment;
}

Vector SolidView::TurnStock(const Vector& place, const Angle& angle) const noexcept
{
    if (!m_sweep.IsTurned())
        return place;
    const auto axis = static_cast<std::size_t>(m_sweep.turningAxis);
    const auto first = cadcam::Axes<Vector>[(axis + 1) % 3];
    const auto second = cadcam::Axes<Vector>[(axis + 2) % 3];
    Vector turned = place;
    turned.*first = angle.cosine * place.*first - angle.sine * place.*second;
    turned.*second = angle.sine * place.*first + angle.cosine * place.*second;
    return turned;
}

Vector SolidView::See(const Vector& place, const Angle& angle, const Moment& moment) const noexcept
{
    const Vector fromStart = TurnStock(place, angle) - m_sweep.start;
    const Vector seen = {
        Dot(m_sweep.axes[0], fromStart), Dot(m_sweep.axes[1], fromStart), Dot(m_sweep.axes[2], fromStart)};
    return moment.Turn(seen - moment.time * m_sweep.way);
}

SolidView::Corners SolidView::GetCorners(const Vector& place, const Patch& patch) const noexcept
{
    const Angle& angle = m_angles[patch.arc.start];
    const Angle& nextAngle = m_angles[patch.arc.end];
    const Moment& moment = m_moments[patch.moment];
    const Moment& nextMoment = m_moments[patch.moment + 1];
    return {See(place, angle, moment),
            See(place, nextAngle, moment),
            See(place, angle, nextMoment),
            See(place, nextAngle, nextMoment)};
}

double SolidView::GetGap(const Vector& place, const Arc& arc, double reach) const noexcept
{
    double least = std::numeric_limits<double>::infinity();
    if (m_tree.IsEmpty())
        return least;
    double bulge = 0;
    if (arc.end > arc.start + 1)
    {
        const double angle = FullTurn * (arc.end - arc.start) / static_cast<double>(m_angles.size() - 1);
        bulge = Fold(place, m_sweep.turningAxis).y * (1 - std::cos(angle / 2));
    }
    for (std::uint32_t moment = 0; moment + 1 < m_moments.size(); ++moment)
    {
        const TurnedBox box = GetBox(GetCorners(place, {arc, moment}), m_tree.GetCentre());
        collision::BoxDistances distances;
        const auto limit = static_cast<float>((reach + bulge) * (1 + 1e-6));
        if (collision::GetBoxTests().findNear(
                m_tree.GetNodes().front(), box, GetSlack(box, m_tree), limit, distances) != 0)
            least = std::min(least, std::sqrt(double{distances.squaredGaps.front()}) - bulge);
    }
    return least;
}

void SolidView::SearchWay(const Vector& place, Nearest& nearest) const
{
    for (const Arc& arc : m_arcs)
        if (arc.end == arc.start + 1 || GetGap(place, arc, nearest.distance) <= nearest.distance)
            SearchArc(place, arc, nearest);
}

void SolidView::SearchArc(const Vector& place, const Arc& arc, Nearest& nearest) const
{
    if (arc.end == arc.start + 1)
    {
        for (std::uint32_t moment = 0; moment + 1 < m_moments.size(); ++moment)
            Search(GetCorners(place, {arc, moment}), {arc, moment}, nearest);
        return;
    }
    const std::uint32_t middle = (arc.start + arc.end) / 2;
    std::array<Arc, 2> halves = {Arc{arc.start, middle}, Arc{middle, arc.end}};
    std::array<double, 2> gaps = {GetGap(place, halves[0], nearest.distance),
                                  GetGap(place, halves[1], nearest.distance)};
    if (gaps[1] < gaps[0])
    {
        std::swap(halves[0], halves[1]);
        std::swap(gaps[0], gaps[1]);
    }
    for (std::size_t i = 0; i < 2; ++i)
        if (gaps[i] <= nearest.distance)
            SearchArc(place, halves[i], nearest);
}

void SolidView::Search(const Corners& corners, const Patch& patch, Nearest& nearest) const
{
    const TurnedBox box = GetBox(corners, m_tree.GetCentre());
    const float slack = GetSlack(box, m_tree);
    const collision::BoxTests::FindNear findNear = collision::GetBoxTests().findNear;
    const auto getLimit = [&] { return static_cast<float>(nearest.distance * (1 + 1e-6)); };
    PairBatch batch(corners);
    const auto compare = [&](double squared, const Vector& direction)
    {
        const double distance = std::sqrt(squared);
        if (distance < nearest.distance)
            nearest = {distance, direction, patch};
    };

    struct Waiting
    {
        BoxContent content;
        float squaredGap;
    };
    collision::Stack<Waiting, collision::GreatestTreeDepth * BoxNode::Width> waiting;
    waiting.Push({BoxContent::OfNode(0), 0});
    while (!waiting.IsEmpty())
    {
        const auto [content, squaredGap] = waiting.Pop();
        if (squaredGap > getLimit() * getLimit())
            continue;
        if (content.IsTriangle())
        {
            batch.Add(m_tree.GetTriangles()[content.GetIndex()], compare);
            continue;
        }
        const BoxNode& node = m_tree.GetNodes()[content.GetIndex()];
        collision::BoxDistances distances;
        std::array<Waiting, BoxNode::Width> found{};
        std::size_t count = 0;
        for (unsigned near = findNear(node, box, slack, getLimit(), distances); near != 0; near &= near - 1)
        {
            const auto lane = static_cast<std::size_t>(std::countr_zero(near));
            const Waiting next = {node.contents[lane], distances.squaredGaps[lane]};
            std::size_t place = count++;
            for (; place > 0 && found[place - 1].squaredGap < next.squaredGap; --place)
                found[place] = found[place - 1];
            found[place] = next;
        }
        for (std::size_t i = 0; i < count; ++i)
            waiting.Push(found[i]); // so that the nearest comes next
    }
    batch.Measure(compare);
}

SolidView::Deepest SolidView::FindDeepest(const Vector& place) const
{
    Angle angle;
    if (m_sweep.IsTurned())
    {
        const auto axis = static_cast<std::size_t>(m_sweep.turningAxis);
        const double first = place.*cadcam::Axes<Vector>[(axis + 1) % 3];
        const double second = place.*cadcam::Axes<Vector>[(axis + 2) % 3];
        if (const double length = std::hypot(first, second); length > 0)
            angle = {(m_towardsSolid.cosine * first + m_towardsSolid.sine * second) / length,
                     (m_towardsSolid.sine * first - m_towardsSolid.cosine * second) / length};
    }
    const Vector seen = See(place, angle, m_moments.front()) - m_tree.GetCentre();
    const double squaredWay = GetSquaredLength(m_sweep.way);
    const double time = squaredWay > 0 ? std::clamp(Dot(seen, m_sweep.way) / squaredWay, 0.0, 1.0) : 0;
    const Moment moment = GetMoment(time);
    return {angle, moment, See(place, angle, moment)};
}

Vector SolidView::GetGradient(const Vector& direction, const Angle& angle,
                              const Moment& moment) const noexcept
{
    const double length = GetLength(direction);
    if (length == 0)
        return {};
    const Vector inStart = moment.TurnBack(1 / length * direction);
    const Vector turned = inStart.x * m_sweep.axes[0] + inStart.y * m_sweep.axes[1] + inStart.z * m_sweep.axes[2];
    return TurnStock(turned, {angle.cosine, -angle.sine});
}

SolidView::Distance SolidView::Measure(const Vector& place, double limit) const
{
    Nearest nearest = {limit, {}, {}};
    SearchWay(place, nearest);

    const Deepest deepest = FindDeepest(place);
    if (m_sweep.solid->IsInside(deepest.place))
    {
        Nearest inside = {limit, {}, {}};
        const Vector& at = deepest.place;
        Search({at, at, at, at}, {}, inside);
        return {-inside.distance, GetGradient(inside.direction, deepest.angle, deepest.moment)};
    }
    const Vector gradient = GetGradient(
        -1.0 * nearest.direction, m_angles[nearest.patch.arc.start], m_moments[nearest.patch.moment]);
    return {nearest.distance <= Touching ? 0 : nearest.distance, gradient};
}

bool SolidView::IsWithin(const Vector& place, double distance) const
{
    if (distance <= 0)
        return Measure(place, 2 * -distance + Touching).value < distance;
    Nearest nearest = {distance, {}, {}};
    SearchWay(place, nearest);
    if (nearest.distance < distance)
        return true;
    return m_sweep.solid->IsInside(FindDeepest(place).place);
}

}
