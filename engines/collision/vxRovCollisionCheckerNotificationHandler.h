#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>
#include <set>

class vxRovCollisionEvent;
class vxRovProximityEvent;

/// Hears what a collision checker finds, within its CheckCollision and on the same thread. A handler may change the
/// checker, or check again.
class ROVAN_API vxRovCollisionCheckerNotificationHandler
{
public:
    virtual ~vxRovCollisionCheckerNotificationHandler();

    /// @param depthLevel 0 when no depth was measured, else the place of the collision's depth band, counted from 1
    virtual void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& depthLevel) = 0;
    virtual void OnProximityEvent(const vxRovProximityEvent& event);
    virtual void ObjectComponentsCheckingDisabled(const std::set<misc::vxstring>& components,
                                                  const misc::vxstring& object);
};
