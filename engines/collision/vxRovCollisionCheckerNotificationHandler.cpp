/*
 * Gives the optional callbacks empty bodies, so a derived handler has to write only
 * OnCollisionEvent and overrides the others where it needs them.
 */
#include <engines/collision/vxRovCollisionCheckerNotificationHandler.h>

vxRovCollisionCheckerNotificationHandler::~vxRovCollisionCheckerNotificationHandler() = default;

void vxRovCollisionCheckerNotificationHandler::OnProximityEvent(const vxRovProximityEvent&) {}

void vxRovCollisionCheckerNotificationHandler::ObjectComponentsCheckingDisabled(const std::set<misc::vxstring>&,
                                                                                const misc::vxstring&)
{
}
