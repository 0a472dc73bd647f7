#pragma once

#include <engines/collision/core/BoxNode.h>
#include <engines/collision/core/Pose.h>

/// Tests of one box against the eight of a node, all at once.
///
/// Two boxes are apart when a plane fits between them. Tried are the planes along the faces of both. The gaps that they
/// leave also bound the distance: it is at least the diagonal of the three gaps of one box.
namespace collision
{

/// A box in the frame of the node that it is tested against.
struct TurnedBox
{
    using Vector = std::array<float, 4>; ///< the last number means nothing

    alignas(16) Vector centre{};
    std::array<Vector, 3> axes{};
    std::array<float, 3> halfSize{};
    float radius = 0;
};

[[nodiscard]] inline TurnedBox::Vector ToFloats(const Vector& v) noexcept
{
    return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z), 0};
}

struct BoxDistances
{
    BoxNode::Row squaredGaps{};           ///< at least so far apart are the boxes
    BoxNode::Row squaredBetweenCentres{}; ///< tells which of those that overlap is the most likely to hold what touches
};

/// How much two bodies can near each other before and after the moment at which they are looked at. The mathematics
/// stand in sweep.cpp.
///
/// "The node" is the body whose boxes lie in it, "the box" the other one. Seen from the node, the box moves at the
/// speed angular × x + linear in the node's frame.
struct Approach
{
    TurnedBox::Vector angular{};
    TurnedBox::Vector linear{};
    float angularLength = 0;
    float halfTime = 0;
    float boxDrift = 0;  ///< how much that speed can change in the time, for points that go with the box
    float nodeDrift = 0; ///< and for points that go with the node
    float boxTurn = 0;   ///< the angle by which the box turns in half the time
    float nodeTurn = 0;
};

/// Rounding can falsify a gap by this part of the radii of both trees and of the distance between their middles.
constexpr double BoxRounding = 2.5e-6;

struct BoxTests
{
    /// Bits of the boxes that may be as near as the limit.
    /// @param slack by which rounding may have falsified the gaps
    using FindNear = unsigned (*)(const BoxNode& node, const TurnedBox& box, float slack, float limit,
                                  BoxDistances& distances);

    /// The same for boxes that move: those that may be as near as the limit at any moment.
    using FindNearOnTheWay = unsigned (*)(const BoxNode& node, const TurnedBox& box, float slack, float limit,
                                          const Approach& approach, BoxDistances& distances);

    FindNear findNear;
    FindNearOnTheWay findNearOnTheWay;
};

/// The tests that are fastest on this processor.
[[nodiscard]] const BoxTests& GetBoxTests() noexcept;
/// For any processor, with the same results.
[[nodiscard]] const BoxTests& GetPlainBoxTests() noexcept;

}
