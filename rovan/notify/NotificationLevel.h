#pragma once

#include <rovan/notify/vxRovanNotificationDispatcher.h>

/// While it lives, only a chosen audience hears what happens.
class NotificationLevel
{
public:
    enum class Audience
    {
        Nobody,
        Verification,
        AllButVerification ///< of those who hear until now
    };

    NotificationLevel(vxRovanNotificationDispatcher& dispatcher, Audience audience);
    NotificationLevel(const NotificationLevel&) = delete;
    NotificationLevel& operator=(const NotificationLevel&) = delete;

    /// Also takes off what others have left on top of it.
    ~NotificationLevel();

private:
    vxRovanNotificationDispatcher& m_dispatcher;
    std::size_t m_levelsBelow;
};
