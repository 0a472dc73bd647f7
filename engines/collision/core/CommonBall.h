#pragma once

#include <engines/collision/core/search.h>

#include <span>

namespace collision
{

/// What is known of the surface around a point inside a body: up to some distance it lies behind a plane.
struct Clearing
{
    Vector place;
    Vector inwards;    ///< across the plane, with the length 1, or 0 for none
    double height = 0; ///< of the place above the plane
    double reach = 0;  ///< from the place on, anything may be further away

    /// At least how deep another place lies. Above 0, it lies inside, too: nothing is in the way.
    [[nodiscard]] double GetDepth(const Vector& other) const noexcept
    {
        const Vector way = other - place;
        return std::min(height + Dot(inwards, way), reach - GetLength(way));
    }
};

/// A ball that lies within both of two bodies proves how deep they are in each other: a push that is shorter than the
/// ball is wide leaves two balls that overlap. It is found seldom, and measured again quickly after each step.
class CommonBall
{
public:
    /// How many of the depths, in ascending order, the bodies exceed for sure. There may be more.
    [[nodiscard]] std::size_t CountProvenDepths(const BodyPair& pair, std::span<const double> depths);

    /// How wide it still is for sure, from what was measured last time: that takes no time. Below 0 where the bodies
    /// may have nothing in common.
    [[nodiscard]] double GetKnownWidth(const BodyPair& pair) const noexcept;

    /// Looks for a ball that proves this depth, unless that has failed lately.
    void Fit(const BodyPair& pair, double depth);

    /// The depths that a ball of this width proves.
    [[nodiscard]] static std::size_t CountBelow(double width, std::span<const double> depths) noexcept;

    void Forget() noexcept { *this = {}; }

private:
    struct BallRoom;

    /// Moves the ball to the middle between the faces that are nearest, as far as that proves more.
    /// @returns how much room there is, as far as that matters
    BallRoom MoveToMiddle(const BodyPair& pair, std::span<const double> depths);

    /// Keeps what the next steps begin with.
    void Remember(const BodyPair& pair, const BallRoom& room);

    /// Looks for the largest ball between the faces that it finds on the way.
    /// @returns how wide it has become
    double MoveToRoomiest(const BodyPair& pair, double depth);

    [[nodiscard]] static Vector FindStart(const BodyPair& pair, double radius);

    Vector m_centre;     ///< in the frame of the smaller body, as other ones glide along it
    double m_depth = 0;  ///< of the centre in that body, as far as that matters; 0 when nothing is remembered
    Clearing m_clearing; ///< around it in the other body
    double m_reach = 0;  ///< as far as it pays to look there
    bool m_isKnown = false;
    unsigned m_failures = 0; ///< one after the other
    unsigned m_pause = 1;    ///< so often nothing is looked for: many contacts are over at once
};

}
