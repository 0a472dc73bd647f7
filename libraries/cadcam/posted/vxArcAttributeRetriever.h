#pragma once

#include <cadcam/posted/vxArcAttribute.h>

/// Finds out whether a move is an arc. For all kinds at once take vxConcreteExtendedMoveAttributeRetriever.
class vxArcAttributeRetriever
{
public:
    /// @throws misc::vxException "Accessing VX_NULL pointer" for an empty pointer before the arc
    explicit vxArcAttributeRetriever(const opCollection::MoveAttributes& attributes);

    /// The first in the list, the very object that the move has; or an empty pointer.
    [[nodiscard]] const misc::vxAutoPointer<vxArcAttribute>& GetArcAttribute() const noexcept { return m_arc; }

private:
    misc::vxAutoPointer<vxArcAttribute> m_arc;
};
