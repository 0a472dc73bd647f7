#pragma once

#include <engines/verifier/core/Bodies.h>
#include <engines/verifier/core/Sweep.h>

#include <cadcam/curves/vx2dPolyLine.h>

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

    struct Face
    {
        std::array<std::uint32_t, 3> corners;
        int outwards; ///< 1 or -1 for the side to which it looks; 0 when it has no inside
    };
    [[nodiscard]] const std::vector<Face>& GetFaces() const noexcept { return m_faces; }

    /// The corners of faces, as they are then.
    [[nodiscard]] std::vector<Vector> Place(const Motion& motion, double time) const;

    [[nodiscard]] const cadcam::BoundingBox<Vector>& GetBox() const noexcept { return m_box; }
    [[nodiscard]] double GetReach() const noexcept { return m_reach; }

    /// Triangles in the way of the bodies, among them all that bound it.
    /// @param tolerance how far they may run from the true way
    [[nodiscard]] std::vector<Triangle> Sweep(const Motion& motion, double tolerance) const;

    /// Whether the bodies are at the place somewhere on their way.
    [[nodiscard]] bool Passes(const Motion& motion, const Vector& place) const;

    /// Flat shapes within bodies: their cross section at a height along the tool's y axis, or as near to it as they
    /// come. Where nobody knows what is inside, thin walls take its place.
    /// @param tolerance how far the shapes may run from it
    [[nodiscard]] std::vector<ConvexOutline> Cut(double height, double tolerance) const;

    /// Heights along the tool's y axis at which there are corners, from the lowest to the highest.
    /// @param least how far they are from each other: what is nearer counts as one
    [[nodiscard]] std::vector<double> FindLevels(double least) const;

private:
    using Polygon = cadcam::vx2dPolyLine<double>;

    struct Edge
    {
        std::array<std::uint32_t, 2> ends;
        std::array<std::uint32_t, 2> faces; ///< twice the same when it isn't between two
    };

    /// Where a face looks on its way.
    enum class Look : std::uint8_t
    {
        Ahead,
        Back,
        Aside ///< or this way here and that way there
    };

    /// A section through a piece that hangs together.
    struct Section
    {
        std::vector<Polygon> outlines;
        std::vector<std::array<cadcam::vxTPoint2d<double>, 2>> lines; ///< the same, face by face
        bool isOpen = false;
    };

    void Add(const Solid& solid);
    void Add(const ConvexOutline& shape, double tolerance);
    void FindEdges();
    [[nodiscard]] std::vector<Section> FindSections(double height, double tolerance) const;
    [[nodiscard]] bool IsCrossed(const Vector& from, const Vector& to) const;
    [[nodiscard]] std::vector<Look> FindLooks(const std::vector<Vector>& from, const std::vector<Vector>& to,
                                              double turn) const;

    const Bodies& m_bodies;
    std::vector<Vector> m_points;
    std::vector<Face> m_faces;
    std::vector<Edge> m_edges;
    double m_reach = 0; ///< of the points from the tip
    cadcam::BoundingBox<Vector> m_box;
};

}
