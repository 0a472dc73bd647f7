#include <engines/collision/core/PairWatch.h>

#include <engines/collision/core/Sweep.h>
#include <engines/collision/core/depth.h>

#include <algorithm>
#include <utility>

namespace collision
{
namespace
{

/// What is remembered must clear the bodies by more than a sweep can be wrong.
constexpr double Doubt = 2 * Sweep::Resolution;

/// A distance that is this many times as long as needed will do for a good many steps.
constexpr double FarAway = 8;

/// What a body travels brings it nearer, and lets its true motion stray from the even screw: by angle × way / 8, with
/// an angle below π.
constexpr double TravelWeight = 1.4;

/// The motions of both bodies since the last check, one stage after the other.
class PairMotion
{
public:
    /// @param nearDistance greater ones don't matter
    PairMotion(const Tree& first, const Way& firstWay, const Tree& second, const Way& secondWay, bool isSwept,
               double nearDistance)
        : m_first(first), m_second(second)
    {
        std::size_t stages = isSwept ? std::max(firstWay.GetStageCount(), secondWay.GetStageCount()) : 0;
        const auto hasBeenPutElsewhere = [stages](const Way& way)
        { return way.GetMotion(stages - 1).GetEnd() != way.GetPose(); };
        if (stages != 0 && (hasBeenPutElsewhere(firstWay) || hasBeenPutElsewhere(secondWay)))
            ++stages; // in which both stand where they are now
        m_isEmpty = stages == 0;
        double distance = 0; // at least, where the stage begins; 0 when one body may be inside the other
        const auto areApart = [&](const Stage& stage, double needed)
        {
            if (distance > needed)
                return true;
            const BodyPair pair = stage.GetStart(first, second);
            distance = EstimateDistance(pair, FarAway * needed);
            return distance > needed && !collision::IsOneInsideOther(pair);
        };
        std::pair<Pose, Pose> places;
        for (std::size_t i = 0; i < stages; ++i)
        {
            const Stage stage(first, firstWay.GetMotion(i), second, secondWay.GetMotion(i));
            if (places != std::pair(stage.first.GetStart(), stage.second.GetStart()))
                distance = 0; // they have jumped
            places = {stage.first.GetEnd(), stage.second.GetEnd()};
            const double change = stage.approach + stage.deviation;
            if (stages > 1 && areApart(stage, nearDistance + Doubt + change))
            {
                distance -= change;
                continue;
            }
            distance = 0;
            m_stages.push_back(stage);
        }
    }

    /// Whether there has been no motion.
    [[nodiscard]] bool IsEmpty() const noexcept { return m_isEmpty; }

    /// Whether the surfaces come as near as this at any moment.
    [[nodiscard]] bool ComeNear(double distance) const
    {
        return std::ranges::any_of(
            m_stages,
            [&](const Stage& stage)
            {
                const double margin = distance + stage.deviation;
                return Sweep(m_first, stage.first, m_second, stage.second, margin).FindTouch(0, 1).has_value();
            });
    }
    /// Whether one is inside the other at the end of a stage. They may have been put there and taken away again, which
    /// the surfaces don't show.
    [[nodiscard]] bool IsOneInsideOther() const
    {
        return std::ranges::any_of(m_stages,
                                   [&](const Stage& stage)
                                   {
                                       const Pose secondInFirst =
                                           Combine(GetInverse(stage.first.GetEnd()), stage.second.GetEnd());
                                       return collision::IsOneInsideOther({m_first, m_second, secondInFirst});
                                   });
    }
    /// @param areTouching whether it is known that they do in the end
    [[nodiscard]] std::size_t CountExceededDepths(std::span<const double> depths, bool areTouching) const
    {
        if (depths.empty())
            return 0;
        std::vector<MovingDepth> stages;
        stages.reserve(m_stages.size());
        for (const Stage& stage : m_stages) // the last one is among them if they touch there
            stages.emplace_back(m_first,
                                stage.first,
                                m_second,
                                stage.second,
                                stage.deviation,
                                areTouching && &stage == &m_stages.back());
        const auto notExceeded = std::ranges::find_if(
            depths,
            [&](double depth)
            { return std::ranges::none_of(stages, [&](MovingDepth& stage) { return stage.Exceeds(depth); }); });
        return static_cast<std::size_t>(notExceeded - depths.begin());
    }

private:
    struct Stage
    {
        Stage(const Tree& firstTree, const Screw& firstMotion, const Tree& secondTree,
              const Screw& secondMotion) noexcept
            : first(firstMotion),
              second(secondMotion),
              approach(Sweep(firstTree, first, secondTree, second, 0).GetGreatestApproach()),
              deviation(std::max(GetLength(first.GetAngularSpeed()), GetLength(second.GetAngularSpeed())) * approach /
                        8)
        {
        }

        [[nodiscard]] BodyPair GetStart(const Tree& firstTree, const Tree& secondTree) const noexcept
        {
            return {firstTree, secondTree, Combine(GetInverse(first.GetStart()), second.GetStart())};
        }

        Screw first;
        Screw second;
        double approach;  ///< by which the distance can change
        double deviation; ///< of the true motion from these, at most
    };

    const Tree& m_first;
    const Tree& m_second;
    bool m_isEmpty = true;
    std::vector<Stage> m_stages; ///< in which the bodies may come near each other
};

/// @param areTouching whether it is known that they do where they stand
/// @param ball in both bodies at the end of the motion, if there is one
std::size_t CountExceededDepths(const BodyPair& pair, const PairMotion& motion, std::span<const double> depths,
                                bool areTouching, CommonBall& ball)
{
    const std::size_t trivial = !depths.empty() && depths[0] == 0 ? 1 : 0;
    std::size_t proven = trivial + CommonBall::CountBelow(ball.GetKnownWidth(pair), depths.subspan(trivial));
    if (proven < depths.size() && !AreFreedAtOnce(pair, depths[proven]))
        proven = trivial + ball.CountProvenDepths(pair, depths.subspan(trivial));
    const std::span<const double> others = depths.subspan(proven);
    const std::size_t exceeded =
        proven + (motion.IsEmpty() ? collision::CountExceededDepths(pair, others, 0, areTouching)
                                   : motion.CountExceededDepths(others, areTouching));
    if (exceeded > proven)
        ball.Fit(pair, depths[exceeded - 1]);
    return exceeded;
}

} // namespace

PairAnswer PairWatch::Ask(const Tree& first, const Way& firstWay, const Tree& second, const Way& secondWay,
                          const PairQuestion& question)
{
    if (const std::size_t recounts = firstWay.GetRecounts() + secondWay.GetRecounts(); recounts != m_recounts)
    {
        Forget();
        m_recounts = recounts;
    }
    const double travel = firstWay.GetTravel() + secondWay.GetTravel();
    if (travel < m_quietUntil || first.IsEmpty() || second.IsEmpty())
        return {};
    const bool isResting = !question.isSwept || firstWay.GetNewTravel() + secondWay.GetNewTravel() == 0;
    if (isResting && travel == m_answeredAt)
        return m_answer;
    const bool isSwapped = MustSwap(first, firstWay.GetPose(), second, secondWay.GetPose());
    if (isSwapped != m_isSwapped)
        Forget();
    m_isSwapped = isSwapped;
    const PairAnswer answer = isSwapped ? Look({second, secondWay}, {first, firstWay}, question)
                                        : Look({first, firstWay}, {second, secondWay}, question);
    m_answer = answer;
    m_answeredAt = isResting ? travel : -1;
    return answer;
}

void PairWatch::Forget() noexcept
{
    m_answeredAt = -1;
    m_quietUntil = -1;
    m_isApart = false;
    m_nearest.reset();
    m_ball.Forget();
}

PairAnswer PairWatch::Look(const Side& first, const Side& second, const PairQuestion& question)
{
    const Pose end = Combine(GetInverse(first.way.GetPose()), second.way.GetPose());
    const double newTravel = question.isSwept ? first.way.GetNewTravel() + second.way.GetNewTravel() : 0;
    const double needed = question.nearDistance + Doubt + TravelWeight * newTravel;
    const auto becomeQuiet = [&](double distance)
    {
        m_quietUntil =
            first.way.GetTravel() + second.way.GetTravel() + (distance - question.nearDistance - Doubt) / TravelWeight;
    };

    // From what was known last time, unless little is left of it.
    const double jump = m_isApart ? GetLongestWay(m_pose, end, second.tree.GetBall()) : 0;
    const double left = m_clearance - jump;
    if (m_isApart && left > needed && left > m_clearance / 4)
    {
        becomeQuiet(left);
        return {};
    }

    const BodyPair pair(first.tree, second.tree, end);
    bool isStillApart = m_isApart && (jump == 0 || left > 0);
    const auto remember = [&](double distance)
    {
        m_isApart = true;
        m_clearance = distance;
        m_pose = end;
        becomeQuiet(distance);
    };
    const bool wasClose = m_answer.isNear || m_answer.isColliding; // and is likely to be so still
    if (const double distance = wasClose ? 0 : EstimateDistance(pair, FarAway * needed);
        distance > needed && (isStillApart || !IsOneInsideOther(pair)))
    {
        remember(distance);
        return {};
    }

    const PairMotion motion(first.tree, first.way, second.tree, second.way, question.isSwept, question.nearDistance);
    const bool hasJumped = first.way.HasJumped() || second.way.HasJumped();
    isStillApart = isStillApart || (m_isApart && question.isSwept && !hasJumped);
    const bool areInEachOther = m_ball.GetKnownWidth(pair) > 0;
    // What isn't near on the way doesn't touch either.
    const bool isNear = question.nearDistance > 0 &&
                        (areInEachOther || ((wasClose || motion.IsEmpty()) && IsNearer(pair, question.nearDistance)) ||
                         motion.ComeNear(question.nearDistance));
    const bool mayTouch = isNear || question.nearDistance <= 0;
    const bool isTouchingNow =
        areInEachOther || (mayTouch && (wasClose || motion.IsEmpty()) && IsNearer(pair, ContactDistance));
    const bool isTouching = isTouchingNow || (mayTouch && !motion.IsEmpty() && motion.ComeNear(0)) ||
                            (!isStillApart && IsOneInsideOther(pair)) || (hasJumped && motion.IsOneInsideOther());
    if (!isTouching)
    {
        remember(0);
        return {false, 0, isNear};
    }
    m_isApart = false;
    m_quietUntil = -1;
    const std::size_t exceeded = CountExceededDepths(pair, motion, question.depths, isTouchingNow, m_ball);
    return {exceeded != 0, exceeded, exceeded == 0 && question.nearDistance > 0};
}

bool PairWatch::IsNearer(const BodyPair& pair, double distance)
{
    if (m_nearest && MeasureDistance(pair, *m_nearest) < distance)
        return true;
    const std::optional<NearestTriangles> found = FindNearest(pair, distance, distance);
    if (found)
        m_nearest = found->ids;
    return found.has_value();
}

} // namespace collision
