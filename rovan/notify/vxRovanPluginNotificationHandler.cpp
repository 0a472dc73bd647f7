/*
 * Defines the handler's virtual destructor out of line, the one member that the class itself
 * leaves undefined.
 */
#include <rovan/notify/vxRovanPluginNotificationHandler.h>

vxRovanPluginNotificationHandler::~vxRovanPluginNotificationHandler() = default;
