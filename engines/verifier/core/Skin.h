#pragma once

#include <engines/verifier/core/Bodies.h>
#include <engines/verifier/core/Sweep.h>

namespace verifier
{

/// The surface of bodies that a turning stock meets, prepared for moving it.
class Skin
{
public:
    using Triangle = std::array<Vector, 3>;

    /// @param bodies must outlive the skin. Outlines are flat shapes
    /// @param tolerance how far chords may run from round edges of shapes
    Skin(const Bodies& bodies, double tolerance);

    /// Triangles in the way of the bodies, among them all that bound it.
    /// @param tolerance how far they may run from the true way
    [[nodiscard]] std::vector<Triangle> Sweep(const Motion& motion, double tolerance) const;

    /// Whether the place is inside a solid when the motion begins.
    [[nodiscard]] bool IsInside(const Motion& motion, const Vector& place) const;

private:
    using Corners = std::array<std::uint32_t, 3>;

    struct Edge
    {
        std::array<std::uint32_t, 2> ends;
        std::array<std::uint32_t, 2> beside; ///< the third corners of its two faces; twice the same for an open edge
    };

    void Add(const Solid& solid);
    void Add(const ConvexOutline& shape, double tolerance);
    void FindEdges();
    [[nodiscard]] std::vector<Vector> Place(const Motion& motion, double time) const;

    const Bodies& m_bodies;
    std::vector<Vector> m_points;
    std::vector<Corners> m_faces;
    std::vector<Edge> m_edges;
    double m_reach = 0; ///< of the points from the tip
};

}
