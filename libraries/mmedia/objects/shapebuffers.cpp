/*
 * Builds vertices, normals and triangles for simple shapes directly from their measures, without a
 * mesh in between. MakeShapeBuffers lets the shape choose the matching Visit of a
 * ShapeTessellator, which collects everything in one MeshBuffers and hands it over at the end.
 * Round shapes take their number of steps from CountSegments and their directions from MakeCircle;
 * cylinders and cones share AddCone. Triangles are wound counter-clockwise as seen from outside,
 * and lines stay empty.
 */
#include <mmedia/objects/shapebuffers.h>

#include <mmedia/objects/normals.h>

#include <cadcam/shapes/vxBox.h>
#include <cadcam/shapes/vxCylinder.h>
#include <cadcam/shapes/vxSphere.h>
#include <cadcam/shapes/vxTruncatedCone.h>

#include <misc/core/vxException.h>
#include <misc/numbers/angles.h>

namespace mmedia
{
namespace
{

using Point = MeshBuffers::Point;

/// How many steps of half a chord's angle make half a turn, so that a chord stays within the tolerance.
std::uint32_t CountSegments(float radius, float tolerance) noexcept
{
    constexpr auto Radians = static_cast<float>(misc::RadiansPerDegree);
    constexpr float LargestHalfAngle = Radians * 7.2f;
    constexpr float Most = 1000; // of a circle as large as a screen, no pixel tells more of them
    // A chord that spans twice the angle h is at most radius * (1 - cos h) away from its circle.
    // For radius 100 and tolerance 0.1, h is acos(0.999), about 2.56 degrees, and 180 / 2.56 gives
    // 70 steps. With a positive tolerance, a tiny or zero radius is clamped and ends at the
    // largest half angle; a tolerance of zero ends at Most.
    const float halfAngle = std::acos(std::clamp(1 - tolerance / radius, -1.0f, 1.0f));
    return static_cast<std::uint32_t>(std::min(Radians * 180 / std::min(LargestHalfAngle, halfAngle), Most));
}

/// Points on a circle of radius 1 round the origin, counter-clockwise about the axis.
std::vector<Point> MakeCircle(const Point& axis, std::uint32_t count)
{
    // The helper must not be parallel to the axis, or the cross product would vanish. An axis with
    // z of at least 0.5 is never along x, and one with less is never along z. The axis has to be
    // of length 1 for up to have that length too.
    const Point aside = std::abs(axis.z) < 0.5f ? Point{0, 0, 1} : Point{1, 0, 0};
    const Point right = MakeNormal(Cross(aside, axis));
    const Point up = Cross(axis, right);
    std::vector<Point> circle;
    for (std::uint32_t index = 0; index < count; ++index)
    {
        // Each angle is computed from the index, not added up, so rounding errors don't grow along
        // the circle. The starting point isn't repeated at the end; callers close the ring
        // themselves.
        const double angle = misc::RadiansPerDegree * 360 / count * index;
        circle.push_back(static_cast<float>(std::cos(angle)) * right + static_cast<float>(std::sin(angle)) * up);
    }
    return circle;
}

class ShapeTessellator final : public cadcam::vx3dShapeVisitor<float>
{
public:
    explicit ShapeTessellator(float tolerance) noexcept : m_tolerance(tolerance) {}

    void Visit(const cadcam::vxBox<float>& box) override;
    void Visit(const cadcam::vxCylinder<float>& cylinder) override
    {
        AddCone(cylinder, cylinder.GetRadius(), cylinder.GetRadius());
    }
    void Visit(const cadcam::vxClosedTorus<float>&) override { throw misc::vxException(0, u"Not implemented yet"); }
    void Visit(const cadcam::vxTruncatedCone<float>& cone) override
    {
        AddCone(cone, cone.GetRadius1(), cone.GetRadius2());
    }
    void Visit(const cadcam::vxSphere<float>& sphere) override;

    [[nodiscard]] MeshBuffers TakeBuffers() noexcept { return std::move(m_buffers); }

private:
    [[nodiscard]] std::uint32_t AddVertex(const Point& position, const Point& normal)
    {
        m_buffers.vertices.push_back({position, normal});
        return static_cast<std::uint32_t>(m_buffers.vertices.size() - 1);
    }

    void AddCone(const cadcam::vxCenterlineShape<float>& cone, float radius1, float radius2);
    void AddDisc(const Point& center, const Point& normal, float radius, const std::vector<Point>& circle);

    float m_tolerance;
    MeshBuffers m_buffers;
};

void ShapeTessellator::Visit(const cadcam::vxBox<float>& box)
{
    // A corner's number tells its sides: 1 for the upper one along x, 2 along y, 4 along z.
    std::array<Point, 8> corners;
    for (std::size_t corner = 0; corner < corners.size(); ++corner)
        corners[corner] = box.GetCorner((corner & 1) != 0, (corner & 2) != 0, (corner & 4) != 0);

    // Exchanging a bit moves along one side of the box from either end. Each face gets four
    // vertices of its own, as the normals differ at the box's edges.
    const auto addFace = [&](std::size_t corner, std::size_t right, std::size_t up)
    {
        const Point& start = corners[corner];
        const Point normal = MakeNormal(Cross(corners[corner ^ right] - start, corners[corner ^ up] - start));
        const std::uint32_t first = AddVertex(start, normal);
        for (const std::size_t other : {corner ^ right, corner ^ right ^ up, corner ^ up})
            m_buffers.vertices.push_back({corners[other], normal});
        m_buffers.triangles.push_back({first, first + 1, first + 2});
        m_buffers.triangles.push_back({first, first + 2, first + 3});
    };
    // Each pair names the two directions of a face, and the third is fixed. From corner 0 the pair
    // (1, 2) gives corners 0, 2, 3, 1 with z low; from corner 7 it gives 7, 6, 4, 5 with z high.
    // The exchanged order at corner 0 makes both normals point outwards.
    for (const auto& [right, up] : {std::pair(1, 2), std::pair(2, 4), std::pair(4, 1)})
    {
        addFace(0, up, right);
        addFace(7, right, up);
    }
    m_buffers.isClosed = true;
}

void ShapeTessellator::AddCone(const cadcam::vxCenterlineShape<float>& cone, float radius1, float radius2)
{
    const Point center1 = cone.GetCenter1()->GetPoint();
    const Point center2 = cone.GetCenter2()->GetPoint();
    const Point axis = MakeNormal(center2 - center1);
    const std::vector<Point> circle = MakeCircle(axis, CountSegments(std::max(radius1, radius2), m_tolerance));

    if ((cone.GetSurfaces() & cadcam::LateralSurface) != 0)
    {
        const auto first = static_cast<std::uint32_t>(m_buffers.vertices.size());
        const auto count = static_cast<std::uint32_t>(circle.size());
        for (const Point& direction : circle)
        {
            // This is perpendicular to the slope of the side. With height 4 and radii 3 and 0, it
            // is 0.8 outwards and 0.6 along the axis; with equal radii it is the direction itself.
            const Point normal = MakeNormal(cone.GetHeight() * direction + (radius1 - radius2) * axis);
            m_buffers.vertices.push_back({center1 + radius1 * direction, normal});
            m_buffers.vertices.push_back({center2 + radius2 * direction, normal});
        }
        for (std::uint32_t index = 0; index < count; ++index)
        {
            // The vertices alternate between the two ends: even offsets are at center1, odd ones
            // at center2. The remainder leads from the last direction back to the first.
            const std::uint32_t here = first + 2 * index;
            const std::uint32_t next = first + 2 * ((index + 1) % count);
            // At a tip all vertices of that end coincide, so one triangle of each pair would have
            // no area. The vertices remain separate because their normals differ.
            if (radius1 != 0)
                m_buffers.triangles.push_back({here, next, next + 1});
            if (radius2 != 0)
                m_buffers.triangles.push_back({here, next + 1, here + 1});
        }
    }
    // Seen from outside, along the opposite direction, the circle runs clockwise. It is reversed
    // so that this disc also faces outwards.
    if ((cone.GetSurfaces() & cadcam::EndFace1) != 0)
        AddDisc(center1, -axis, radius1, std::vector(circle.rbegin(), circle.rend()));
    if ((cone.GetSurfaces() & cadcam::EndFace2) != 0)
        AddDisc(center2, axis, radius2, circle);
    m_buffers.isClosed = (cone.GetSurfaces() & cadcam::ClosedSurface) == cadcam::ClosedSurface;
}

void ShapeTessellator::AddDisc(const Point& center, const Point& normal, float radius, const std::vector<Point>& circle)
{
    if (radius == 0)
        return;
    const std::uint32_t middle = AddVertex(center, normal);
    // The first triangle refers to a vertex that is yet to come. With the middle at 50 and 25
    // directions, the rim takes 51 to 75, and the fan starts with {50, 75, 51}.
    std::uint32_t last = middle + static_cast<std::uint32_t>(circle.size());
    for (const Point& direction : circle)
    {
        const std::uint32_t vertex = AddVertex(center + radius * direction, normal);
        m_buffers.triangles.push_back({middle, last, vertex});
        last = vertex;
    }
}

void ShapeTessellator::Visit(const cadcam::vxSphere<float>& sphere)
{
    const std::uint32_t stacks = CountSegments(sphere.GetRadius(), m_tolerance);
    // The count covers half a turn, which is the way from pole to pole. A full circle takes twice
    // as many, so that steps are equal in both directions.
    const std::vector<Point> circle = MakeCircle({0, 0, 1}, 2 * stacks);
    const auto slices = static_cast<std::uint32_t>(circle.size());
    const auto addVertex = [&, center = sphere.GetCenter()->GetPoint()](const Point& normal)
    { return AddVertex(center + sphere.GetRadius() * normal, normal); };

    // From the south pole up to the north pole, ring by ring.
    const std::uint32_t south = addVertex({0, 0, -1});
    for (std::uint32_t stack = 1; stack < stacks; ++stack)
    {
        const double latitude = misc::RadiansPerDegree * (180.0 / stacks * stack - 90);
        for (const Point& direction : circle)
            static_cast<void>(addVertex(static_cast<float>(std::cos(latitude)) * direction +
                                        Point{0, 0, static_cast<float>(std::sin(latitude))}));
    }
    const std::uint32_t north = addVertex({0, 0, 1});

    const auto getVertex = [&](std::uint32_t stack, std::uint32_t slice)
    {
        // Each pole is a single vertex whatever the slice. With 140 slices, slice 140 of stack 2
        // is south + 1 + 140 + 0, the first vertex of that ring.
        return stack == 0 ? south : stack == stacks ? north : south + 1 + (stack - 1) * slices + slice % slices;
    };
    for (std::uint32_t stack = 0; stack < stacks; ++stack)
        for (std::uint32_t slice = 0; slice < slices; ++slice)
        {
            // At the south pole the two lower corners are the same vertex, and at the north pole
            // the two upper ones. The triangle that would use both is left out.
            if (stack != 0)
                m_buffers.triangles.push_back(
                    {getVertex(stack, slice), getVertex(stack, slice + 1), getVertex(stack + 1, slice + 1)});
            if (stack + 1 != stacks)
                m_buffers.triangles.push_back(
                    {getVertex(stack, slice), getVertex(stack + 1, slice + 1), getVertex(stack + 1, slice)});
        }
    m_buffers.isClosed = true;
}

} // namespace

MeshBuffers MakeShapeBuffers(const cadcam::vx3dShape<float>& shape, float tolerance)
{
    ShapeTessellator tessellator(tolerance);
    shape.AcceptVisitor(tessellator);
    return tessellator.TakeBuffers();
}

} // namespace mmedia
