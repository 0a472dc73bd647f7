#include <engines/verifier/core/SolidView.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace verifier
{
namespace
{

constexpr double FullTurn = 2 * std::numbers::pi;

/// In steps of what the solid knows: a place that goes further is looked at exactly.
constexpr double LongWay = 4;

/// Surfaces that come this near pass the place.
constexpr double Touching = 1e-9;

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

PatchCorners SolidView::GetCorners(const Vector& place, const Patch& patch) const noexcept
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

double SolidView::GetGap(const Vector& place, const Arc& arc, double limit) const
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
        const PatchCorners corners = GetCorners(place, {arc, moment});
        double gap = GetGapToBox(m_tree, corners) - bulge;
        if (gap <= limit)
            gap = std::max(gap, GetLeastDistance(corners) - bulge);
        least = std::min(least, gap);
    }
    return least;
}

/// Looks at pieces of the patch, one after the other along its way.
double SolidView::GetLeastDistance(const PatchCorners& corners) const
{
    constexpr int mostPieces = 64;
    const double piece = LongWay * m_sweep.solid->GetStep();
    const Vector way = corners[2] - corners[0];
    const double width = GetLength(corners[1] - corners[0]);
    const double pieceCount = std::max(1.0, std::ceil(GetLength(way) / piece));
    if (width > 2 * piece || pieceCount > mostPieces)
        return -std::numeric_limits<double>::infinity();
    const double half = (GetLength(way) / pieceCount + width) / 2;
    const Vector start = 0.5 * (corners[0] + corners[1]);
    double least = std::numeric_limits<double>::infinity();
    for (int i = 0; i < static_cast<int>(pieceCount); ++i)
        least = std::min(least, m_sweep.solid->GetLeastDistance(start + (i + 0.5) / pieceCount * way) - half);
    return least;
}

void SolidView::SearchWay(const Vector& place, Nearest& nearest) const
{
    for (const Arc& arc : m_arcs)
        if (arc.end == arc.start + 1 || GetGap(place, arc, nearest.triangle.distance) <= nearest.triangle.distance)
            SearchArc(place, arc, nearest);
}

void SolidView::SearchArc(const Vector& place, const Arc& arc, Nearest& nearest) const
{
    if (arc.end == arc.start + 1)
    {
        for (std::uint32_t moment = 0; moment + 1 < m_moments.size(); ++moment)
            if (SearchNearest(m_tree, GetCorners(place, {arc, moment}), nearest.triangle))
                nearest.patch = {arc, moment};
        return;
    }
    const std::uint32_t middle = (arc.start + arc.end) / 2;
    std::array<Arc, 2> halves = {Arc{arc.start, middle}, Arc{middle, arc.end}};
    std::array<double, 2> gaps = {GetGap(place, halves[0], nearest.triangle.distance),
                                  GetGap(place, halves[1], nearest.triangle.distance)};
    if (gaps[1] < gaps[0])
    {
        std::swap(halves[0], halves[1]);
        std::swap(gaps[0], gaps[1]);
    }
    for (std::size_t i = 0; i < 2; ++i)
        if (gaps[i] <= nearest.triangle.distance)
            SearchArc(place, halves[i], nearest);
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

Vector SolidView::GetGradient(const Vector& direction, const Angle& angle, const Moment& moment) const noexcept
{
    const double length = GetLength(direction);
    if (length == 0)
        return {};
    const Vector inStart = moment.TurnBack(1 / length * direction);
    const Vector turned = inStart.x * m_sweep.axes[0] + inStart.y * m_sweep.axes[1] + inStart.z * m_sweep.axes[2];
    return TurnStock(turned, {angle.cosine, -angle.sine});
}

double SolidView::GetLeastDistance(const Vector& place) const
{
    constexpr double unknown = -std::numeric_limits<double>::infinity();
    if (m_sweep.IsTurned()) // mostly the box is enough to tell that nothing touches
    {
        const Vector folded = Fold(place, m_sweep.turningAxis);
        const cadcam::BoundingBox<Vector>& box = m_sweep.box;
        const double distance = std::hypot(std::max({box.min.x - folded.x, folded.x - box.max.x, 0.0}),
                                           std::max({box.min.y - folded.y, folded.y - box.max.y, 0.0}));
        return distance > 0 ? distance : unknown;
    }
    double least = std::numeric_limits<double>::infinity();
    Vector from = See(place, {}, m_moments.front());
    for (std::size_t i = 1; i < m_moments.size(); ++i)
    {
        const Vector to = See(place, {}, m_moments[i]);
        const double half = GetLength(to - from) / 2;
        if (half > LongWay * m_sweep.solid->GetStep())
            return unknown;
        least = std::min(least, m_sweep.solid->GetLeastDistance(0.5 * (from + to)) - half);
        from = to;
    }
    return least;
}

SolidView::Distance SolidView::Measure(const Vector& place, double limit) const
{
    const Deepest deepest = FindDeepest(place);
    if (m_sweep.solid->IsInside(deepest.place))
    {
        NearestTriangle inside = {limit, {}};
        const Vector& at = deepest.place;
        SearchNearest(m_tree, {at, at, at, at}, inside);
        return {-inside.distance, GetGradient(inside.direction, deepest.angle, deepest.moment)};
    }
    Nearest nearest = {{limit, {}}, {}};
    SearchWay(place, nearest);
    const double distance = nearest.triangle.distance;
    const Vector gradient = GetGradient(
        -1.0 * nearest.triangle.direction, m_angles[nearest.patch.arc.start], m_moments[nearest.patch.moment]);
    return {distance <= Touching ? 0 : distance, gradient};
}

bool SolidView::Covers(const Vector& place, double radius) const
{
    constexpr std::size_t mostAngles = 48;
    constexpr std::size_t mostMoments = 8;
    const std::size_t angleStep = std::max<std::size_t>(1, m_angles.size() / mostAngles);
    const std::size_t momentStep = std::max<std::size_t>(1, m_moments.size() / mostMoments);
    const auto isInside = [&](const Vector& seen) { return m_sweep.solid->GetGreatestDistance(seen) <= -radius; };
    for (std::size_t angle = 0; angle < m_angles.size(); angle += angleStep)
    {
        const Vector first = See(place, m_angles[angle], m_moments.front());
        if (m_moments.size() == 2) // a straight way
        {
            const Vector way = See(place, m_angles[angle], m_moments.back()) - first;
            for (std::size_t i = 0; i <= mostMoments; ++i)
                if (isInside(first + static_cast<double>(i) / mostMoments * way))
                    return true;
            continue;
        }
        for (std::size_t moment = 0; moment < m_moments.size(); moment += momentStep)
            if (isInside(See(place, m_angles[angle], m_moments[moment])))
                return true;
    }
    return false;
}

bool SolidView::IsWithin(const Vector& place, double distance) const
{
    if (GetLeastDistance(place) >= distance)
        return false;
    if (distance <= 0)
        return Measure(place, 2 * -distance + Touching).value < distance;
    Nearest nearest = {{distance, {}}, {}};
    SearchWay(place, nearest);
    return nearest.triangle.distance < distance || m_sweep.solid->IsInside(FindDeepest(place).place);
}

}
