#include <rovan/notify/vxPluginNotificationPreservingProgressHandlerDecorator.h>

#include <rovan/messages/LogErrors.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>

#include <algorithm>

namespace rovan
{
vxPluginNotificationPreservingProgressHandlerDecorator::vxPluginNotificationPreservingProgressHandlerDecorator(
    const vxRovanNotificationDispatcher& dispatcher, vxIProgressDialogHandler* handler)
    : m_dispatcher(dispatcher), m_handler(handler)
{
    try
    {
        m_dispatcher.Broadcast(
            [this](vxRovanPluginNotificationHandler& observer)
            {
                m_told.push_back(&observer);
                observer.OnInternalProcessStarted();
            });
    }
    catch (...)
    {
        TellEnd();
        throw;
    }
}

vxPluginNotificationPreservingProgressHandlerDecorator::~vxPluginNotificationPreservingProgressHandlerDecorator()
{
    TellEnd();
}

/// Handlers count the processes that run. So all who have heard of the start hear of the end, whatever others raise,
/// and nobody else does.
void vxPluginNotificationPreservingProgressHandlerDecorator::TellEnd() const noexcept
{
    const auto tell = [this](vxRovanPluginNotificationHandler& observer)
    {
        if (std::ranges::find(m_told, &observer) != m_told.end())
            LogErrors([&] { observer.OnInternalProcessEnded(); });
    };
    LogErrors([&] { m_dispatcher.Broadcast(tell); });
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
    if (m_handler == nullptr)
        return 0;
    m_dispatcher.NotifyInternalProcessProgressUpdate(m_handler);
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
