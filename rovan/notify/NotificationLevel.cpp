/*
 * Pushes a level for the chosen audience onto the dispatcher and later pops down to the number of
 * levels noted before. With 2 levels at first, the destructor pops until 2 are left.
 */
#include <rovan/notify/NotificationLevel.h>

NotificationLevel::NotificationLevel(vxRovanNotificationDispatcher& dispatcher, Audience audience)
    : m_dispatcher(dispatcher), m_levelsBelow(dispatcher.GetLevelCount())
{
    switch (audience)
    {
    case Audience::Nobody:
        dispatcher.PushSilentLevel();
        break;
    case Audience::Verification:
        dispatcher.PushVerificationOnlyLevel();
        break;
    case Audience::AllButVerification:
        dispatcher.PushLevelWithoutVerification();
        break;
    }
}

NotificationLevel::~NotificationLevel()
{
    while (m_dispatcher.GetLevelCount() > m_levelsBelow)
        m_dispatcher.PopLevel();
}
