/*
 * Passes progress calls on to a dialog handler and tells listeners when an internal process
 * starts, advances and ends. The constructor notes the registered listeners of the level that is
 * active then, and later notifications go to these, even if another level has become active.
 * Progress reaches them through SetPos alone. The dialog handler may be null: then calls to it are
 * left out, and those with a result give 0 or false.
 */
#include <rovan/notify/vxPluginNotificationPreservingProgressHandlerDecorator.h>

#include <rovan/messages/LogErrors.h>

namespace rovan
{

vxPluginNotificationPreservingProgressHandlerDecorator::vxPluginNotificationPreservingProgressHandlerDecorator(
    const vxRovanNotificationDispatcher& dispatcher, vxIProgressDialogHandler* handler)
    : m_dispatcher(dispatcher), m_handler(handler)
{
    try
    {
        // Inside the loop, handler is a listener and hides the parameter of the same name.
        for (const vxRovanNotificationDispatcher::Level listeners = m_dispatcher.GetActiveLevel();
             const auto& handler : *listeners)
            if (m_dispatcher.IsRegistered(handler.Get()))
            {
                // Noted before it is told, so that a listener whose start raises something hears
                // of the end as well.
                m_told.push_back(handler);
                handler->OnInternalProcessStarted();
            }
    }
    catch (...)
    {
        // The destructor doesn't run for an object whose constructor throws, so the end has to be
        // told here.
        TellEnd();
        throw;
    }
}

vxPluginNotificationPreservingProgressHandlerDecorator::~vxPluginNotificationPreservingProgressHandlerDecorator()
{
    TellEnd();
}

/// Handlers count the processes that run. So all who have heard of the start hear of the rest, and nobody else does.
template <class Notification>
void vxPluginNotificationPreservingProgressHandlerDecorator::Tell(const Notification& notification) const
{
    // Registration is checked anew for each notification, as a listener may have left since the
    // start.
    for (const auto& handler : m_told)
        if (m_dispatcher.IsRegistered(handler.Get()))
            notification(*handler);
}

/// Also to those after one that raises something.
void vxPluginNotificationPreservingProgressHandlerDecorator::TellEnd() const noexcept
{
    // LogErrors encloses each single call and not the whole loop, so an error ends only the turn
    // of one listener.
    Tell([](vxRovanPluginNotificationHandler& observer) { LogErrors([&] { observer.OnInternalProcessEnded(); }); });
}

bool vxPluginNotificationPreservingProgressHandlerDecorator::IsAborted()
{
    return m_handler != nullptr && m_handler->IsAborted();
}

void vxPluginNotificationPreservingProgressHandlerDecorator::SetAborted(bool isAborted)
{
    if (m_handler != nullptr)
        m_handler->SetAborted(isAborted);
}

void vxPluginNotificationPreservingProgressHandlerDecorator::SetStepCount(std::uint32_t count)
{
    if (m_handler != nullptr)
        m_handler->SetStepCount(count);
}

std::uint32_t vxPluginNotificationPreservingProgressHandlerDecorator::SetPos(std::uint32_t step)
{
    // Without a dialog handler the listeners hear of the start and the end, but of no progress.
    if (m_handler == nullptr)
        return 0;
    // They are told before the handler gets the new step. An exception from one of them leaves
    // this method, and the step isn't set.
    Tell([this](vxRovanPluginNotificationHandler& observer) { observer.OnInternalProcessProgressUpdate(m_handler); });
    return m_handler->SetPos(step);
}

std::uint32_t vxPluginNotificationPreservingProgressHandlerDecorator::StepIt(std::uint32_t count)
{
    return m_handler != nullptr ? m_handler->StepIt(count) : 0;
}

void vxPluginNotificationPreservingProgressHandlerDecorator::Reset()
{
    if (m_handler != nullptr)
        m_handler->Reset();
}

void vxPluginNotificationPreservingProgressHandlerDecorator::SetInfo(const misc::vxstring& text)
{
    if (m_handler != nullptr)
        m_handler->SetInfo(text);
}

void vxPluginNotificationPreservingProgressHandlerDecorator::Show()
{
    if (m_handler != nullptr)
        m_handler->Show();
}

void vxPluginNotificationPreservingProgressHandlerDecorator::Close()
{
    if (m_handler != nullptr)
        m_handler->Close();
}

void vxPluginNotificationPreservingProgressHandlerDecorator::SetCaption(const misc::vxstring& caption)
{
    if (m_handler != nullptr)
        m_handler->SetCaption(caption);
}

void vxPluginNotificationPreservingProgressHandlerDecorator::SetStyles(std::uint32_t styles)
{
    if (m_handler != nullptr)
        m_handler->SetStyles(styles);
}

void vxPluginNotificationPreservingProgressHandlerDecorator::AddStyles(std::uint32_t styles)
{
    if (m_handler != nullptr)
        m_handler->AddStyles(styles);
}

} // namespace rovan
