#pragma once

#include <verifierutil/DepthCapture.h>
#include <verifierutil/RedrawNotifier.h>
#include <verifierutil/RefineRegion.h>

#include <misc/core/vxAutoPointer.h>

#include <platform/MessageWindow.h>
#include <platform/WindowTimer.h>

#include <chrono>
#include <deque>

namespace VerifierUtil::vxRefineHelpers
{

/// Finds out what deserves smaller cells, once nothing has moved for a while.
///
/// It works within the drawing, on the thread that made it. In between it only waits for a message, which asks for
/// another picture.
class ViewUpdater
{
public:
    ViewUpdater();

    /// The time counts from now.
    /// @param delay in milliseconds
    void Start(std::int32_t delay);
    void Stop();
    [[nodiscard]] bool IsRunning() const noexcept { return m_isRunning; }

    /// Who shows the picture again when there is something to be found, and when it has been. Nobody asks while a host
    /// draws in an OpenGL context of his own: he does so when he likes.
    void SetRedrawNotifier(const misc::vxAutoPointer<RedrawNotifier>& notifier) { m_notifier = notifier; }

    /// To be called with each drawing, also before Start: then it only remembers the view. A window may have up to
    /// four.
    /// @param precision see ComputeRefineRegions
    /// @returns what was found last, in all views; lasts until the next call. Within the callback, too
    [[nodiscard]] const std::vector<RefineRegion>& Update(DrawCallback& callback, float precision);

    /// What is drawn has another shape, so that all waits anew. Nothing is known about it.
    void Forget();

private:
    using Clock = std::chrono::steady_clock;

    struct View
    {
        mmedia::ProjectionState state;
        bool isKnown = false; ///< its regions have been found since the last change
    };

    void OnChange();
    void OnTime();

    bool m_isRunning = false;
    std::chrono::milliseconds m_delay{};
    Clock::time_point m_lastChange;
    std::deque<View> m_views; ///< that were drawn last
    std::vector<RefineRegion> m_regions;
    float m_precision = 0;       ///< for which they were found
    bool m_isWaiting = false;    ///< for a picture after the delay
    bool m_isUnseen = false;     ///< what was found is in no picture yet
    bool m_isLooking = false;    ///< at what the callback draws
    bool m_isOwnContext = false; ///< in which it was drawn last
    misc::vxAutoPointer<RedrawNotifier> m_notifier;
    platform::MessageWindow m_window;
    platform::WindowTimer m_timer;
};

}
