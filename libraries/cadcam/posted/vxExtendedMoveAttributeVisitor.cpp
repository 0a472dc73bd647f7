/*
 * Refuses, by throwing, an attribute passed only as the abstract base.
 */
#include <cadcam/posted/vxExtendedMoveAttributeVisitor.h>

#include <misc/core/vxException.h>

void vxExtendedMoveAttributeVisitor::Visit(const vxExtendedMoveAttribute& /*attribute*/)
{
    throw misc::vxException(0, u"Cannot visit abstract class");
}
