#pragma once

#include <engines/verifier/core/Sweep.h>
#include <engines/verifier/core/solidsearch.h>

namespace verifier
{

/// How near a solid of any shape comes to places that lie close together.
///
/// Seen from the solid, a place moves along a line, or along an arc when the solid turns. This way is divided into
/// chords. The distance of the place from what the solid sweeps is that between the chords and the triangles of the
/// solid.
class SolidView
{
public:
    /// How far the ways of solids may run from the true ones, in cells.
    static constexpr double WayTolerance = 0.01;

    /// @param sweep of a solid; must outlive the view
    /// @param middle, radius of the ball in which all places lie
    /// @param tolerance how far chords may run from the true way
    SolidView(const Sweep& sweep, const Vector& middle, double radius, double tolerance);

    struct Distance
    {
        double value;    ///< below 0 for places that the solid passes, where it may be too near to 0
        Vector gradient; ///< how the distance grows with the place
    };

    /// The distance is no less than this. It is found quickly, but often far too small.
    [[nodiscard]] double GetLeastDistance(const Vector& place) const;

    /// What is beyond the limit gives the limit. No two places differ by more than they are apart.
    [[nodiscard]] Distance Measure(const Vector& place, double limit) const;

    /// Whether the solid is surely around all that is no further from the place than the radius, be it at one of some
    /// moments.
    [[nodiscard]] bool Covers(const Vector& place, double radius) const;

    /// Whether the solid comes nearer to the place than the distance.
    [[nodiscard]] bool IsWithin(const Vector& place, double distance) const;

private:
    using Matrix = cadcam::vxMatrix<double, 3, 3>;

    /// A moment of the way, and how the solid has turned until then.
    struct Moment
    {
        double time;
        std::array<Vector, 3> rows; ///< of the turn from the frame of the start into that of the solid

        [[nodiscard]] Vector Turn(const Vector& v) const noexcept
        {
            return {Dot(rows[0], v), Dot(rows[1], v), Dot(rows[2], v)};
        }
        [[nodiscard]] Vector TurnBack(const Vector& v) const noexcept
        {
            return v.x * rows[0] + v.y * rows[1] + v.z * rows[2];
        }
    };

    void AddMoments(double lever, double tolerance);

    [[nodiscard]] Moment GetMoment(double time) const;
    [[nodiscard]] Vector See(const Vector& place, const Moment& moment) const noexcept;
    [[nodiscard]] Vector GetGradient(const Vector& direction, const Moment& moment) const noexcept;

    /// Where the place is when the solid is around it, if it ever is.
    struct Deepest
    {
        Moment moment;
        Vector place;
    };
    [[nodiscard]] Deepest FindDeepest(const Vector& place) const;

    /// Lowers the distance when the way comes nearer to the solid.
    /// @returns the moment that begins the nearest chord
    [[nodiscard]] std::size_t SearchWay(const Vector& place, NearestTriangle& nearest) const;

    /// Whether the place is deeper than this inside the solid at any moment.
    [[nodiscard]] bool ComesDeeper(const Vector& place, double depth) const;

    const Sweep& m_sweep;
    const collision::Tree& m_tree;
    std::vector<Moment> m_moments;
};

}
