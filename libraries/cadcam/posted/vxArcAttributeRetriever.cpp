/*
 * Walks the list up to the first arc attribute and keeps that; without one, m_arc stays empty.
 */
#include <cadcam/posted/vxArcAttributeRetriever.h>

vxArcAttributeRetriever::vxArcAttributeRetriever(const opCollection::MoveAttributes& attributes)
{
    for (const auto& attribute : attributes)
        if (dynamic_cast<const vxArcAttribute*>(attribute.operator->()) != nullptr)
        {
            m_arc = misc::DynamicPointerCast<vxArcAttribute>(attribute);
            return;
        }
}
