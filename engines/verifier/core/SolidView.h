#pragma once

#include <engines/verifier/core/Sweep.h>
#include <engines/verifier/core/solidsearch.h>

namespace verifier
{

/// How near a solid of any shape comes to places that lie close together.
///
/// Seen from the solid, a place moves: along a line, along an arc when the solid turns, and around a circle when the
/// stock does. This way is divided into flat patches. The distance of the place from what the solid sweeps is that
/// between the patches and the triangles of the solid.
class SolidView
{
public:
    /// @param sweep of a solid; must outlive the view
    /// @param middle, radius of the ball in which all places lie
    /// @param reach nothing that is further away is asked for
    /// @param tolerance how far patches may run from the true way
    SolidView(const Sweep& sweep, const Vector& middle, double radius, double reach, double tolerance);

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

    /// An angle of the stock.
    struct Angle
    {
        double cosine = 1;
        double sine = 0;
    };

    /// From one angle to another, by their places in the list.
    struct Arc
    {
        std::uint32_t start;
        std::uint32_t end;
    };

    /// Between two angles, and two moments that follow each other.
    struct Patch
    {
        Arc arc;
        std::uint32_t moment;
    };

    struct Nearest
    {
        NearestTriangle triangle;
        Patch patch;
    };

    void AddMoments(double lever, double tolerance);
    void AddAngles(const Vector& middle, double radius, double tolerance);
    void AddArcs(const Vector& middle, double reach);

    [[nodiscard]] Moment GetMoment(double time) const;
    [[nodiscard]] Vector TurnStock(const Vector& place, const Angle& angle) const noexcept;
    [[nodiscard]] Vector See(const Vector& place, const Angle& angle, const Moment& moment) const noexcept;
    [[nodiscard]] PatchCorners GetCorners(const Vector& place, const Patch& patch) const noexcept;
    [[nodiscard]] Vector GetGradient(const Vector& direction, const Angle& angle, const Moment& moment) const noexcept;

    /// Where the place is when the solid is around it, if it ever is.
    struct Deepest
    {
        Angle angle;
        Moment moment;
        Vector place;
    };
    [[nodiscard]] Deepest FindDeepest(const Vector& place) const;

    // These lower the distance when they come nearer to the solid.
    void SearchWay(const Vector& place, Nearest& nearest) const;
    void SearchArc(const Vector& place, const Arc& arc, Nearest& nearest) const;

    /// From anything of the arc, it is at least as far to the surface. What is beyond the limit isn't looked at
    /// closely.
    [[nodiscard]] double GetGap(const Vector& place, const Arc& arc, double limit) const;
    [[nodiscard]] double GetLeastDistance(const PatchCorners& corners) const;

    const Sweep& m_sweep;
    const collision::Tree& m_tree;
    std::vector<Moment> m_moments;
    std::vector<Angle> m_angles; ///< in even steps, the last is the first again
    std::vector<Arc> m_arcs;     ///< those that may come near
    Angle m_towardsSolid;        ///< from the axis of the stock, along the next two axes
};

}
