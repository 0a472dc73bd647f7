#pragma once

#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>

namespace rovan
{

/// Tells the notification handlers of a long process for as long as it runs, whoever else hears what it does, and
/// passes its progress on to the host's own handler, which may be null.
class vxPluginNotificationPreservingProgressHandlerDecorator final : public vxIProgressDialogHandler
{
public:
    /// Neither is owned.
    vxPluginNotificationPreservingProgressHandlerDecorator(const vxRovanNotificationDispatcher& dispatcher,
                                                           vxIProgressDialogHandler* handler);
    vxPluginNotificationPreservingProgressHandlerDecorator(
        const vxPluginNotificationPreservingProgressHandlerDecorator&) = delete;
    vxPluginNotificationPreservingProgressHandlerDecorator&
    operator=(const vxPluginNotificationPreservingProgressHandlerDecorator&) = delete;
    ~vxPluginNotificationPreservingProgressHandlerDecorator() override;

    [[nodiscard]] bool IsAborted() override;
    void SetAborted(bool isAborted) override;
    void SetStepCount(std::uint32_t count) override;

    /// The handlers hear of it before the host's own, and may abort the process through that one.
    std::uint32_t SetPos(std::uint32_t step) override;
    std::uint32_t StepIt(std::uint32_t count) override;
    void Reset() override;
    void SetInfo(const misc::vxstring& text) override;
    void Show() override;
    void Close() override;
    void SetCaption(const misc::vxstring& caption) override;
    void SetStyles(std::uint32_t styles) override;
    void AddStyles(std::uint32_t styles) override;

private:
    template <class Notification>
    void Tell(const Notification& notification) const;
    void TellEnd() const noexcept;

    const vxRovanNotificationDispatcher& m_dispatcher;
    vxIProgressDialogHandler* m_handler;
    std::vector<vxRovanNotificationDispatcher::Handler> m_told; ///< of the start
};

} // namespace rovan
