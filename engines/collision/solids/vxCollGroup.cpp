/*
 * Gathers the solids below an object, refuses members that would repeat a solid or close a circle,
 * and joins the boxes of the members into one. AddObject lists the solids of the newcomer and of
 * each child with the visitor, then uses Holds to look for the group inside the newcomer. The list
 * grows only after both checks have passed.
 */
#include <engines/collision/solids/vxCollGroup.h>

#include <misc/core/vxException.h>

#include <algorithm>

namespace collision
{

template <class T>
void vxCollObjectsVisitor<T>::Visit(vxCollGroup<T>& group)
{
    // Without as_const the call would pick this same overload again and never end.
    Visit(std::as_const(group));
}

template <class T>
void vxCollObjectsVisitor<T>::Visit(const vxCollGroup<T>& group)
{
    for (const Pointer& object : group.GetObjects())
        Collect(object);
}

template <class T>
void vxCollGroup<T>::AddObject(const Pointer& object)
{
    const vxCollObjectsVisitor<T> added(object);
    for (const Pointer& child : m_objects)
    {
        const vxCollObjectsVisitor<T> own(child);
        if (std::ranges::find_first_of(own.GetObjects(), added.GetObjects()) != own.GetObjects().end())
            throw misc::vxException(0, u"collision::One can't add objects that are already in the group");
    }
    // Holds looks only below the group it is called on, so a group added to itself needs the
    // comparison with this.
    if (const auto* const group = dynamic_cast<const vxCollGroup*>(object.Get());
        group != nullptr && (group == this || group->Holds(this)))
        throw misc::vxException(0, u"collision::One can't add a group to what it holds");
    m_objects.push_back(object);
}

template <class T>
bool vxCollGroup<T>::Holds(const vxCollObject<T>* object) const
{
    return std::ranges::any_of(m_objects,
                               [object](const Pointer& child)
                               {
                                   const auto* const group = dynamic_cast<const vxCollGroup*>(child.Get());
                                   return child.Get() == object || (group != nullptr && group->Holds(object));
                               });
}

template <class T>
cadcam::vx3dBoundingBox<T> vxCollGroup<T>::GetBoundingBox() const
{
    cadcam::vx3dBoundingBox<T> box;
    for (const Pointer& object : m_objects)
        box.Extend(object->GetBoundingBox());
    return box;
}

template class vxCollGroup<double>;
template class vxCollObjectsVisitor<double>;

} // namespace collision
