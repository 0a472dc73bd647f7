#include <engines/collision/core/Sweep.h>

#include <engines/collision/core/nearest.h>

#include <algorithm>

/// How fast two bodies can near each other.
///
/// Both move as even screws: a point x of a body has the speed w × x + v. So the second body, seen from the first, has
/// the speed u(x) = W × x + V, with W and V the differences of both. Let p and q be the nearest points of the bodies,
/// and n the direction between them. Their distance changes by n · u(q) in a unit of time; and since n · (W × n) is 0,
/// also by n · u(p). So it is enough to know the greatest u among the points of either body: the smaller one, which a
/// tool near the centre of a large cradle is, gives the better bound.
///
/// Points move on while the time passes. Within half the time h on both sides of the moment that is looked at, a point
/// of a body whose fastest point has the speed s goes up to h s, so u changes by up to |W| h s: its drift.
///
/// A plane that stands between the bodies and moves with one of them gives a third bound. Only the speed of the other
/// body across the plane counts, n · u, so what glides past a wall doesn't near it. The plane turns by up to the angle
/// t = h |w|, which adds t times the greatest speed.
namespace collision
{
namespace
{

constexpr std::size_t TooManyPairs = 128;
constexpr double ShortWay = 0.05; ///< too short for a new search to pay

} // namespace

/// The bodies as they stand in the middle of a time, and how they go on.
class Sweep::Moment
{
public:
    Moment(const Sweep& sweep, double start, double end) noexcept
        : Moment(sweep, start, end, sweep.m_firstMotion.GetPose((start + end) / 2),
                 sweep.m_secondMotion.GetPose((start + end) / 2))
    {
    }

    [[nodiscard]] const BodyPair& GetPair() const noexcept { return m_pair; }
    /// For nodes of the first body, or of the second.
    [[nodiscard]] const Approach& GetApproach(bool toFirst) const noexcept { return m_approaches[toFirst ? 0 : 1]; }
    [[nodiscard]] double GetHalfTime() const noexcept { return m_halfTime; }

    /// By how much two triangles can near each other, from their place in a batch.
    [[nodiscard]] double GetApproach(const TriangleBatch& batch, std::size_t place,
                                     const TriangleGaps& gaps) const noexcept
    {
        const Vector between = {gaps.direction[0][place], gaps.direction[1][place], gaps.direction[2][place]};
        const Vector normal = 1 / std::sqrt(gaps.squaredDistance[place]) * between;
        const double ofFirst = GetSpeed(batch, false, place, normal, m_firstDrift, m_secondTurn);
        const double ofSecond = GetSpeed(batch, true, place, normal, m_secondDrift, m_firstTurn);
        return m_halfTime * std::min(ofFirst, ofSecond);
    }

private:
    Moment(const Sweep& sweep, double start, double end, const Pose& first, const Pose& second) noexcept
        : m_pair(sweep.m_first, sweep.m_second, Combine(GetInverse(first), second)),
          m_halfTime((end - start) / 2),
          m_angular(first.TurnBack(sweep.m_angular)),
          m_linear(first.TurnBack(Cross(sweep.m_angular, first.position) + sweep.m_linear))
    {
        const double angular = GetLength(m_angular);
        m_firstDrift = angular * m_halfTime * sweep.m_firstFastest;
        m_secondDrift = angular * m_halfTime * sweep.m_secondFastest;
        m_firstTurn = m_halfTime * GetLength(sweep.m_firstMotion.GetAngularSpeed());
        m_secondTurn = m_halfTime * GetLength(sweep.m_secondMotion.GetAngularSpeed());

        const Vector& firstCentre = sweep.m_first.GetCentre();
        const Vector& secondCentre = sweep.m_second.GetCentre();
        const Vector atFirst = m_linear + Cross(m_angular, firstCentre);
        const Vector atSecond = m_linear + Cross(m_angular, m_pair.secondInFirst.Place(secondCentre));
        const auto toFloat = [](double value) { return static_cast<float>(value); };
        m_approaches[0] = {ToFloats(m_angular),
                           ToFloats(atFirst),
                           toFloat(angular),
                           toFloat(m_halfTime * 1.0001), // more than rounding can take away
                           toFloat(m_secondDrift),
                           toFloat(m_firstDrift),
                           toFloat(m_secondTurn),
                           toFloat(m_firstTurn)};
        m_approaches[1] = {ToFloats(m_pair.secondInFirst.TurnBack(m_angular)),
                           ToFloats(m_pair.secondInFirst.TurnBack(atSecond)),
                           toFloat(angular),
                           toFloat(m_halfTime * 1.0001),
                           toFloat(m_firstDrift),
                           toFloat(m_secondDrift),
                           toFloat(m_firstTurn),
                           toFloat(m_secondTurn)};
    }

    /// Of the corners of one triangle: as fast as the fastest, or only across a plane that goes with the other
    /// triangle.
    [[nodiscard]] double GetSpeed(const TriangleBatch& batch, bool ofSecond, std::size_t place, const Vector& normal,
                                  double drift, double turnOfOther) const noexcept
    {
        double squaredFastest = 0;
        double across = 0;
        for (std::size_t corner = 0; corner < 3; ++corner)
        {
            const Vector speed = Cross(m_angular, batch.GetCorner(ofSecond, corner, place)) + m_linear;
            squaredFastest = std::max(squaredFastest, GetSquaredLength(speed));
            across = std::max(across, std::abs(Dot(normal, speed)));
        }
        const double fastest = std::sqrt(squaredFastest) + drift;
        return std::min(fastest, across + drift + turnOfOther * fastest);
    }

    BodyPair m_pair;
    double m_halfTime;
    Vector m_angular; ///< in the frame of the first body, as below
    Vector m_linear;
    double m_firstDrift;
    double m_secondDrift;
    double m_firstTurn;
    double m_secondTurn;
    std::array<Approach, 2> m_approaches;
};

Sweep::Sweep(const Tree& first, const Screw& firstMotion, const Tree& second, const Screw& secondMotion,
             double margin) noexcept
    : m_first(first),
      m_second(second),
      m_firstMotion(firstMotion),
      m_secondMotion(secondMotion),
      m_angular(secondMotion.GetAngularSpeed() - firstMotion.GetAngularSpeed()),
      m_linear(secondMotion.GetLinearSpeed() - firstMotion.GetLinearSpeed()),
      m_firstFastest(firstMotion.GetGreatestSpeed(first.GetBall())),
      m_secondFastest(secondMotion.GetGreatestSpeed(second.GetBall())),
      m_margin(margin + ContactDistance)
{
}

double Sweep::GetGreatestApproach() const noexcept
{
    const auto getFastest = [this](const Tree& tree, const Screw& motion, double ownSpeed)
    {
        const Vector centre = motion.GetPose(0.5).Place(tree.GetCentre());
        return GetLength(Cross(m_angular, centre) + m_linear) +
               GetLength(m_angular) * (tree.GetRadius() + ownSpeed / 2);
    };
    return std::min(getFastest(m_first, m_firstMotion, m_firstFastest),
                    getFastest(m_second, m_secondMotion, m_secondFastest));
}

double Sweep::GetGreatestApproachTo(const Vector& normal) const noexcept
{
    const Vector plane = m_firstMotion.GetEnd().Turn(normal);
    const Vector speed = Cross(m_angular, m_secondMotion.GetEnd().Place(m_second.GetCentre())) + m_linear;
    const double drift = GetLength(m_angular) * m_secondFastest;
    const double across =
        std::abs(Dot(plane, speed)) + GetLength(Cross(plane, m_angular)) * m_second.GetRadius() + drift;
    const double fastest = GetLength(speed) + GetLength(m_angular) * m_second.GetRadius() + drift;
    return across + GetLength(m_firstMotion.GetAngularSpeed()) * fastest;
}

std::optional<double> Sweep::FindTouch(double start, double end) const
{
    if (m_first.IsEmpty() || m_second.IsEmpty())
        return std::nullopt;

    const Moment moment(*this, start, end);
    const double middle = (start + end) / 2;
    const BoxTests::FindNearOnTheWay findNear = GetBoxTests().findNearOnTheWay;
    const auto limit = static_cast<float>(m_margin);
    TriangleBatch batch(moment.GetPair());
    Pairs left;
    bool isTouching = false;
    double longestWay = 0;
    const auto measure = [&]
    {
        batch.Measure(
            [&](const TriangleIds& ids, std::size_t place, const TriangleGaps& gaps)
            {
                const double distance = std::sqrt(gaps.squaredDistance[place]);
                isTouching = isTouching || distance <= m_margin;
                if (isTouching)
                    return;
                const double approach = moment.GetApproach(batch, place, gaps);
                if (distance > m_margin + approach)
                    return;
                isTouching = approach <= Resolution;
                longestWay = std::max(longestWay, approach);
                left.push_back(ids);
            });
        return !isTouching && (left.size() < TooManyPairs || longestWay <= ShortWay);
    };
    const bool isComplete = VisitNearTriangles(
        moment.GetPair(),
        [&](const BoxNode& node, const TurnedBox& box, bool isOfFirst, BoxDistances& distances)
        { return findNear(node, box, moment.GetPair().slack, limit, moment.GetApproach(isOfFirst), distances); },
        [](float) { return true; },
        [&](const TriangleIds& ids) { return !batch.Add(ids) || measure(); });
    const bool isDone = isComplete && measure();
    if (isTouching)
        return middle;
    if (isDone)
        return FindTouchOf(left, start, end);
    const std::optional<double> early = FindTouch(start, middle);
    return early ? early : FindTouch(middle, end);
}

std::optional<double> Sweep::FindTouchOf(const Pairs& pairs, double start, double end) const
{
    if (pairs.empty())
        return std::nullopt;
    const double middle = (start + end) / 2;
    for (const auto& [from, to] : {std::pair(start, middle), std::pair(middle, end)})
    {
        const Moment moment(*this, from, to);
        TriangleBatch batch(moment.GetPair());
        Pairs left;
        bool isTouching = false;
        const auto measure = [&]
        {
            batch.Measure(
                [&](const TriangleIds& ids, std::size_t place, const TriangleGaps& gaps)
                {
                    const double distance = std::sqrt(gaps.squaredDistance[place]);
                    isTouching = isTouching || distance <= m_margin;
                    if (isTouching)
                        return;
                    const double approach = moment.GetApproach(batch, place, gaps);
                    if (distance > m_margin + approach)
                        return;
                    isTouching = approach <= Resolution;
                    left.push_back(ids);
                });
        };
        for (const TriangleIds& ids : pairs)
            if (batch.Add(ids))
                measure();
        measure();
        if (isTouching)
            return (from + to) / 2;
        if (const std::optional<double> touch = FindTouchOf(left, from, to))
            return touch;
    }
    return std::nullopt;
}

} // namespace collision
