/*
 * Waits until the view has stayed the same for a delay, then finds the regions that deserve finer
 * cells. Update does the finding within a drawing, while OnTime only asks for pictures: one after
 * the delay, in which Update can search, and one more to show the result. m_isWaiting stands for
 * the first request and m_isUnseen for the second.
 */
#include <verifierutil/ViewUpdater.h>

#include <verifierutil/refineregions.h>

#include <misc/core/ValueScope.h>

#include <platform/GlContext.h>

#include <algorithm>

namespace VerifierUtil::vxRefineHelpers
{
namespace
{

constexpr std::size_t MostViews = 4;                    ///< of a window
constexpr std::chrono::milliseconds RequestPeriod{100}; ///< until somebody draws

} // namespace

// The timer needs the window's handle, so m_window has to be declared before m_timer.
ViewUpdater::ViewUpdater()
    : m_window(
          [this](const platform::Message&)
          {
              OnTime();
              return std::int64_t{0};
          }),
      m_timer(m_window.GetHandle(), {}, RequestPeriod, platform::WindowTimer::Overlap::None)
{
}

void ViewUpdater::Start(std::int32_t delay)
{
    m_delay = std::chrono::milliseconds(delay);
    m_isRunning = true;
    OnChange();
}

void ViewUpdater::Stop()
{
    m_isRunning = false;
    m_timer.Stop();
}

void ViewUpdater::Forget()
{
    m_regions.clear();
    OnChange();
}

void ViewUpdater::OnChange()
{
    for (View& view : m_views)
        view.isKnown = false;
    m_lastChange = Clock::now();
    m_isWaiting = true;
    if (m_isRunning)
        m_timer.Start();
}

void ViewUpdater::OnTime()
{
    if (!m_isRunning || (!m_isWaiting && !m_isUnseen))
    {
        m_timer.Stop();
        return;
    }
    if (!m_notifier || !m_isOwnContext || (m_isWaiting && Clock::now() - m_lastChange <= m_delay))
        return;
    m_isUnseen = false;
    const misc::vxAutoPointer<RedrawNotifier> notifier = m_notifier; // the drawing may end this
    notifier->RequestRedraw();
}

const std::vector<RefineRegion>& ViewUpdater::Update(DrawCallback& callback, float precision)
{
    const platform::GlContext context = platform::GlContext::GetCurrent();
    if (!context || m_isLooking)
        return m_regions;
    m_isOwnContext = context.IsOwn();
    const mmedia::ProjectionState state = mmedia::ProjectionState::Get();
    const auto view = std::ranges::find(m_views, state, &View::state);
    if (view == m_views.end())
    {
        if (m_views.size() == MostViews)
            m_views.pop_front();
        // A state not seen before counts as a change: it restarts the delay and makes the other
        // views unknown as well.
        m_views.push_back({state});
        OnChange();
        return m_regions;
    }
    if (m_precision != precision)
        for (View& other : m_views)
            other.isKnown = false;
    if (!m_isRunning || view->isKnown || Clock::now() - m_lastChange <= m_delay)
        return m_regions;

    // If the callback leads back into Update, that call returns the last regions instead of
    // searching again.
    const misc::ValueScope looking(m_isLooking, true);
    std::vector<RefineRegion> found = ComputeRefineRegions(DepthCapture::Make(callback), precision);
    // Has to be tested before this view is marked as known. Regions of other known views still
    // hold and are added to; otherwise the old ones are replaced.
    if (std::ranges::any_of(m_views, &View::isKnown))
        m_regions.insert(m_regions.end(), found.begin(), found.end());
    else
        m_regions = std::move(found);
    m_precision = precision;
    view->isKnown = true;
    m_isWaiting = false;
    m_isUnseen = true;
    m_timer.Start();
    return m_regions;
}

}
