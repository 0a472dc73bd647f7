#pragma once

#include <engines/collision/core/search.h>

#include <span>

namespace collision
{

/// A ball that lies within both of two bodies proves how deep they are in each other: a push that is shorter than the
/// ball is wide leaves two balls that overlap. It is found seldom, and measured again quickly after each step.
class CommonBall
{
public:
    /// How many of the depths, in ascending order, the bodies exceed for sure. There may be more.
    [[nodiscard]] std::size_t CountProvenDepths(const BodyPair& pair, std::span<const double> depths);

    /// Looks for a ball that proves this depth, unless that has failed lately.
    void Fit(const BodyPair& pair, double depth);

    void Forget() noexcept { *this = {}; }

private:
    /// Moves the ball to the middle between the faces that are nearest, as far as that proves more.
    /// @returns how wide it is, as far as that matters
    double MoveToMiddle(const BodyPair& pair, std::span<const double> depths);

    /// Tries places around it, which finds the way into corners.
    /// @returns how wide it has become
    double Widen(const BodyPair& pair, double depth);

    [[nodiscard]] static Vector FindStart(const BodyPair& pair, double radius);

    Vector m_centre; ///< in the frame of the smaller body, as other ones glide along it
    bool m_isKnown = false;
    unsigned m_failures = 0; ///< one after the other
    unsigned m_pause = 1;    ///< so often nothing is looked for: many contacts are over at once
};

}
