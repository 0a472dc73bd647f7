#pragma once

#include <engines/collision/core/BoxNode.h>
#include <engines/collision/core/Pose.h>
#include <engines/collision/core/Triangle.h>

#include <cadcam/mesh/vxTMesh.h>

#include <vector>

namespace collision
{

/// The triangles of a mesh in nested boxes, and what they enclose.
class Tree
{
public:
    explicit Tree(const cadcam::vxTMesh<float>& mesh);

    [[nodiscard]] bool IsEmpty() const noexcept { return m_triangles.empty(); }

    /// The first node holds one box, which is around everything. There is none without triangles. Their centres are
    /// counted from GetCentre.
    [[nodiscard]] const std::vector<BoxNode>& GetNodes() const noexcept { return m_nodes; }
    [[nodiscard]] const std::vector<Triangle>& GetTriangles() const noexcept { return m_triangles; }

    /// One point of each surface that hangs together, be it that of several solids. When it touches nothing, all of it
    /// lies on the same side as this point.
    [[nodiscard]] const std::vector<Vector>& GetPointsOfSurfaces() const noexcept { return m_pointsOfSurfaces; }

    /// 1 when the inside lies behind the triangle, -1 when it lies before it, and 0 when there is none.
    [[nodiscard]] int GetInnerSide(std::size_t triangle) const noexcept { return m_innerSides[triangle]; }
    [[nodiscard]] bool HasInside() const noexcept { return m_hasInside; }
    [[nodiscard]] bool HasOpenPieces() const noexcept { return m_hasOpenPieces; }

    /// The ball around everything.
    [[nodiscard]] const Ball& GetBall() const noexcept { return m_ball; }
    [[nodiscard]] const Vector& GetCentre() const noexcept { return m_ball.centre; }
    [[nodiscard]] double GetRadius() const noexcept { return m_ball.radius; }

    /// Half of what there is along x, y and z on both sides of the centre, exactly.
    [[nodiscard]] const Vector& GetHalfSize() const noexcept { return m_halfSize; }

    /// Depends on the triangles only. Bodies are put into an order by it that doesn't depend on the caller.
    [[nodiscard]] std::uint64_t GetFingerprint() const noexcept { return m_fingerprint; }

private:
    void Measure();

    std::vector<BoxNode> m_nodes;
    std::vector<Triangle> m_triangles;
    std::vector<std::int8_t> m_innerSides;
    std::vector<Vector> m_pointsOfSurfaces;
    Ball m_ball;
    Vector m_halfSize;
    std::uint64_t m_fingerprint = 0;
    bool m_hasInside = false;
    bool m_hasOpenPieces = false;
};

}
