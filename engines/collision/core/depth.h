#pragma once

#include <engines/collision/core/Screw.h>
#include <engines/collision/core/search.h>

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
[[nodiscard]] std::size_t CountExceededDepths(const BodyPair& pair, std::span<const double> depths, double margin);

/// The same for one depth after the other.
class StandingDepth
{
public:
    StandingDepth(const BodyPair& pair, double margin);
    [[nodiscard]] bool IsTouching() const noexcept { return m_isTouching; }
    [[nodiscard]] bool Exceeds(double depth) { return m_isTouching && !FindFreeingPush(depth); }

    /// A push of this length that frees the second body, in the frame of the first.
    [[nodiscard]] std::optional<Vector> FindFreeingPush(double length);

private:
    BodyPair m_pair;
    double m_margin;
    bool m_isTouching;
    std::optional<std::vector<Vector>> m_normals; ///< along which pushes are tried, once they are needed
};

/// Whether bodies exceed a depth at any moment.
///
/// When one push keeps them apart all the time, they don't. When none does at one moment, they do. Else each half of
/// the time is looked at by itself.
class MovingDepth
{
public:
    MovingDepth(const Tree& first, const Screw& firstMotion, const Tree& second, const Screw& secondMotion,
                double margin);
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
