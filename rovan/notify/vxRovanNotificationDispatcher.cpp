#include <rovan/notify/vxRovanNotificationDispatcher.h>

#include <algorithm>

namespace
{

using Handler = vxRovanNotificationDispatcher::Handler;
using Level = vxRovanNotificationDispatcher::Level;

Level MakeLevel(std::vector<Handler> handlers)
{
    return misc::MakeAutoPointer<const std::vector<Handler>>(std::move(handlers));
}

Level Append(const Level& level, const Handler& handler)
{
    std::vector<Handler> handlers = *level;
    handlers.push_back(handler);
    return MakeLevel(std::move(handlers));
}

/// The same level when the handler isn't there.
Level RemoveFirst(const Level& level, const Handler& handler)
{
    std::vector<Handler> handlers = *level;
    const auto found = std::ranges::find(handlers, handler);
    if (found == handlers.end())
        return level;
    handlers.erase(found);
    return MakeLevel(std::move(handlers));
}

std::vector<Handler> Without(const Level& level, const Handler& left)
{
    std::vector<Handler> handlers = *level;
    if (left)
        std::erase(handlers, left);
    return handlers;
}

} // namespace

vxRovanNotificationDispatcher::vxRovanNotificationDispatcher() : m_emptyLevel(MakeLevel({})), m_levels{m_emptyLevel} {}

vxRovanNotificationDispatcher::~vxRovanNotificationDispatcher()
{
    // A handler may remove others, or itself, when it goes.
    m_controllerHandler = nullptr;
    m_verificationHandler = nullptr;
    while (m_levels.size() > 1)
        PopLevel();
    const Level last = std::exchange(m_levels.back(), m_emptyLevel);
}

/// Comes before each change of a list.
void vxRovanNotificationDispatcher::KeepToldLevels()
{
    for (Telling* telling = m_telling; telling != nullptr; telling = telling->m_outer)
        if (const auto told = std::ranges::find(m_levels, &telling->handlers, &Level::Get); told != m_levels.end())
            telling->m_kept = *told;
}

/// While only the verification is left out, a host may register somebody who is to stay when that is over.
void vxRovanNotificationDispatcher::AddHandler(const Handler& handler)
{
    KeepToldLevels();
    for (std::size_t i = m_levels.size(); i-- > 0;)
    {
        const Level before = std::exchange(m_levels[i], Append(m_levels[i], handler));
        const bool isForAll =
            i > 0 && before != m_emptyLevel && *before == Without(m_levels[i - 1], m_verificationHandler);
        if (!isForAll)
            return;
    }
}

void vxRovanNotificationDispatcher::RemoveHandler(const Handler& handler)
{
    KeepToldLevels();
    const Handler kept = handler; // goes only when all levels are whole again
    for (Level& level : m_levels)
        level = RemoveFirst(level, kept);
    if (m_verificationHandler == kept)
        m_verificationHandler = nullptr;
}

void vxRovanNotificationDispatcher::RemoveAllHandlers()
{
    KeepToldLevels();
    const std::vector<Level> before = m_levels; // their handlers go only when all levels are whole again
    for (Level& level : m_levels)
    {
        std::vector<Handler> handlers = *level;
        std::erase_if(handlers,
                      [this](const Handler& handler)
                      { return handler != m_verificationHandler && handler != m_controllerHandler; });
        level = MakeLevel(std::move(handlers));
    }
}

/// The next one also takes the place of the one before on the levels below, and always has one on the first: it is
/// there to stay when the present level goes.
void vxRovanNotificationDispatcher::Replace(Handler& current, const Handler& next)
{
    KeepToldLevels();
    const Handler previous = std::exchange(current, nullptr);
    for (Level& level : m_levels)
    {
        const Level others = previous ? RemoveFirst(level, previous) : level;
        const bool hasPlace = others != level || &level == &m_levels.front() || &level == &m_levels.back();
        level = next && hasPlace ? Append(others, next) : others;
    }
    current = next;
}

void vxRovanNotificationDispatcher::SetVerificationHandler(const Handler& handler)
{
    Replace(m_verificationHandler, handler);
}

void vxRovanNotificationDispatcher::SetControllerHandler(const Handler& handler)
{
    Replace(m_controllerHandler, handler);
}

vxRovanPluginNotificationHandler& vxRovanNotificationDispatcher::GetControllerHandler() const
{
    return *m_controllerHandler;
}

bool vxRovanNotificationDispatcher::IsVerificationOnlyLevel() const
{
    return m_verificationHandler && m_levels.back()->size() == 1;
}

bool vxRovanNotificationDispatcher::HasActiveHandlers() const
{
    return !m_levels.back()->empty() && !IsVerificationOnlyLevel();
}

void vxRovanNotificationDispatcher::PushSilentLevel()
{
    m_levels.push_back(m_emptyLevel);
}

void vxRovanNotificationDispatcher::PushVerificationOnlyLevel()
{
    PushSilentLevel();
    if (m_verificationHandler)
        m_levels.back() = Append(m_levels.back(), m_verificationHandler);
}

void vxRovanNotificationDispatcher::PushLevelWithoutVerification()
{
    m_levels.push_back(MakeLevel(Without(m_levels.back(), m_verificationHandler)));
}

void vxRovanNotificationDispatcher::PopLevel()
{
    if (m_levels.size() == 1)
        return;
    KeepToldLevels();
    const Level top = std::move(m_levels.back()); // its handlers go when the levels are whole again
    m_levels.pop_back();
}

void vxRovanNotificationDispatcher::NotifyWarningMessage(const misc::vxWarningMessage& warning) const
{
    Broadcast(
        [&](Observer& observer)
        {
            observer.OnWarningMessage(warning);
            if (IsRegistered(&observer))
                observer.OnLog(warning.message);
        });
}

bool vxRovanNotificationDispatcher::IsRegistered(const Observer* handler) const
{
    return std::ranges::any_of(m_levels,
                               [&](const Level& level)
                               { return std::ranges::find(*level, handler, &Handler::Get) != level->end(); });
}
