#pragma once

#include <engines/collision/core/Pose.h>

#include <cadcam/mesh/vxTMesh.h>

#include <memory>

namespace collision
{

class Tree;

/// A mesh, prepared once for all questions about it. Any number of threads may ask.
///
/// Each loose piece of the mesh counts by itself. One that is closed has an inside, whichever way its triangles face;
/// of one that is open only the surface is known.
class Body
{
public:
    /// @throws misc::vxException for coordinates that are no numbers or beyond GreatestCoordinate, and for triangles
    /// with corners that aren't there
    explicit Body(const cadcam::vxTMesh<float>& mesh);
    Body(Body&&) noexcept;
    Body& operator=(Body&&) noexcept;
    ~Body();

    [[nodiscard]] bool IsEmpty() const noexcept;
    [[nodiscard]] bool HasOpenPieces() const noexcept;

    /// Whether the point lies within a closed piece. On the surface both answers are right.
    /// @param point in the frame of the mesh
    [[nodiscard]] bool IsInside(const Vector& point) const;

    [[nodiscard]] const Tree& GetTree() const noexcept { return *m_tree; }

private:
    std::unique_ptr<const Tree> m_tree;
};

}
