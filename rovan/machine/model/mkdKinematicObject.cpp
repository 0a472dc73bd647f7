/*
 * Leaves placing to the tree that the object joined; without one, the object places only itself,
 * and no children follow.
 */
#include <rovan/machine/model/mkdKinematicObject.h>

#include <rovan/machine/model/mkdKinematicTree.h>

namespace rovan
{

void mkdKinematicObject::SetTransform(const Matrix& placement)
{
    if (m_tree != nullptr)
        m_tree->PlaceObject(*this, placement);
    else
        Place(placement);
}

void mkdKinematicObject::PlaceChildren()
{
    if (m_tree != nullptr)
        m_tree->PlaceChildren(*this);
    else
        Place(m_transform);
}

} // namespace rovan
