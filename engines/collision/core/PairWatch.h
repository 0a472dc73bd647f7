#pragma once

#include <engines/collision/core/CommonBall.h>
#include <engines/collision/core/Way.h>
#include <engines/collision/core/nearest.h>

#include <span>

namespace collision
{

/// What is to be found out about a pair.
struct PairQuestion
{
    /// From where on bodies collide, and then the depths at which it gets worse, ascending. When the first is 0, bodies
    /// that touch collide.
    std::span<const double> depths;
    double nearDistance = 0; ///< 0: near misses don't matter
    bool isSwept = false;    ///< the whole way, not only its end

    /// Motions may differ from even screws by this part of angle × way.
    static constexpr double Deviation = 1.0 / 8;
};

struct PairAnswer
{
    bool isColliding = false;
    std::size_t exceededDepths = 0; ///< how many of the depths the collision exceeds, the first one included
    bool isNear = false;            ///< nearer than the distance, and no collision
};

/// Asks the same about the same two bodies again and again, and remembers what spares work the next time.
///
/// Two bodies whose distance is known can't touch before they have moved by as much. Answers don't depend on what is
/// remembered: it only counts when it decides clearly, by more than a sweep may be wrong.
class PairWatch
{
public:
    [[nodiscard]] PairAnswer Ask(const Tree& first, const Way& firstWay, const Tree& second, const Way& secondWay,
                                 const PairQuestion& question);

    /// For bodies that have got another shape, another question, and those who want it all worked out anew.
    void Forget() noexcept;

private:
    struct Side
    {
        const Tree& tree;
        const Way& way;
    };

    [[nodiscard]] PairAnswer Look(const Side& first, const Side& second, const PairQuestion& question);
    [[nodiscard]] bool IsNearer(const BodyPair& pair, double distance);

    double m_answeredAt = -1; ///< as long as both haven't travelled further than this together, the answer holds
    PairAnswer m_answer;
    double m_quietUntil = -1;   ///< as long as both have travelled less than this together, there is nothing to find
    std::size_t m_recounts = 0; ///< of both travels, for which the above holds
    bool m_isSwapped = false;
    bool m_isApart = false; ///< when last looked at: neither did the surfaces touch, nor was one inside the other
    double m_clearance = 0; ///< at most the distance of the surfaces then
    Pose m_pose;            ///< of the second in the first then
    std::optional<TriangleIds> m_nearest;
    CommonBall m_ball;
};

}
