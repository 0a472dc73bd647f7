/*
 * Builds a Tree from a mesh once and passes all questions on to it.
 */
#include <engines/collision/core/Body.h>

#include <engines/collision/core/Tree.h>
#include <engines/collision/core/winding.h>

namespace collision
{

Body::Body(const cadcam::vxTMesh<float>& mesh) : m_tree(std::make_unique<const Tree>(mesh)) {}

// Defined here because unique_ptr needs the complete Tree to delete it. A Body that was moved from
// has no Tree and must not be asked.
Body::Body(Body&&) noexcept = default;
Body& Body::operator=(Body&&) noexcept = default;
Body::~Body() = default;

bool Body::IsEmpty() const noexcept
{
    return m_tree->IsEmpty();
}

bool Body::HasOpenPieces() const noexcept
{
    return m_tree->HasOpenPieces();
}

bool Body::IsInside(const Vector& point) const
{
    // Qualified, as the method hides the free function of the same name.
    return collision::IsInside(*m_tree, point);
}

} // namespace collision
