#pragma once

#include <engines/collision/core/Screw.h>
#include <engines/collision/core/search.h>
#include <engines/collision/core/triangletests.h>

#include <optional>
#include <span>
#include <vector>

/// How deep two bodies are in each other: the length of the shortest push that frees them.
///
/// The exact one would have to be sought in all directions. But where bodies touch, it runs along the normal of one of
/// the faces that meet, or between them. So these are tried, and the axes of both bodies, with the length of each depth
/// that matters. A push that frees the bodies proves that they are no deeper; when none does, they count as deeper. So
/// an answer can be wrong towards deeper only.
namespace collision
{

/// How many of the depths, in ascending order, the bodies exceed where they stand.
/// @param margin bodies that are this close to each other still touch
/// @param areTouching when that is known
[[nodiscard]] std::size_t CountExceededDepths(const BodyPair& pair, std::span<const double> depths, double margin,
                                              bool areTouching = false);

/// Whether it takes no more than a look at the boxes around the bodies to find a push of this length that frees them.
[[nodiscard]] bool AreFreedAtOnce(const BodyPair& pair, double length);

/// Whether two bodies touch, for one place after the other. What has touched most likely does so in the next place,
/// too, which is found out in no time.
class TouchTest
{
public:
    /// @param margin bodies that are this close to each other still touch
    [[nodiscard]] bool AreTouching(const BodyPair& pair, double margin);

    /// Whether they no longer do when the second body is pushed.
    [[nodiscard]] bool AreFreedBy(const Vector& push, const BodyPair& pair, double margin);

private:
    [[nodiscard]] bool AreStillTouching(const BodyPair& pair, double limit) const;

    std::array<TriangleIds, TrianglePairs::Width> m_known{};
    std::size_t m_next = 0;
};

/// A push along an axis of one of the bodies.
struct AxisPush
{
    Vector direction;
    double length; ///< a longer push takes the boxes around the bodies apart
};

/// One that frees the second body, in the frame of the first.
struct FreeingPush
{
    Vector way;
    double clearance = 0; ///< at least as wide is a gap across the way then
};

/// The same for one depth after the other.
class StandingDepth
{
public:
    /// @param areTouching when that is known
    StandingDepth(const BodyPair& pair, double margin, bool areTouching);
    [[nodiscard]] bool IsTouching() const noexcept { return m_isTouching; }
    [[nodiscard]] bool Exceeds(double depth) { return m_isTouching && !FindFreeingPush(depth); }

    /// @returns nothing when no push of this length does
    [[nodiscard]] std::optional<FreeingPush> FindFreeingPush(double length);

private:
    BodyPair m_pair;
    double m_margin;
    TouchTest m_touchTest;
    bool m_isTouching;
    std::optional<std::array<AxisPush, 12>> m_axes;
    std::optional<std::vector<Vector>> m_normals; ///< along which pushes are tried, once they are needed
};

/// Whether bodies exceed a depth at any moment.
///
/// When one push keeps them apart all the time, they don't. When none does at one moment, they do. Else each half of
/// the time is looked at by itself.
class MovingDepth
{
public:
    /// @param areTouchingAtEnd when that is known
    MovingDepth(const Tree& first, const Screw& firstMotion, const Tree& second, const Screw& secondMotion,
                double margin, bool areTouchingAtEnd = false);
    [[nodiscard]] bool Exceeds(double depth);

private:
    const Tree& m_first;
    const Screw& m_firstMotion;
    const Tree& m_second;
    const Screw& m_secondMotion;
    double m_margin;
    StandingDepth m_atEnd;
};

}
