/*
 * Keeps earlier states of a camera so that a user can return to them. RecordView copies the camera
 * to the front of the list ahead of a change; PreviousView and LoadView bring a record back
 * through Load, which records nothing itself. The view that is saved apart shares with the list
 * only Load and the adapting to the window.
 */
#include <mmedia/values/vxViewHistory.h>

namespace mmedia
{

namespace
{

/// Seconds between changes of the view that belong together.
constexpr double LongestPause = 1.5;

bool IsSameView(const vxOpenGLCamera& a, const vxOpenGLCamera& b)
{
    return a.GetLookAt() == b.GetLookAt() && a.GetProjectionMatrix() == b.GetProjectionMatrix() &&
           a.GetOrthoLeft() == b.GetOrthoLeft() && a.GetOrthoRight() == b.GetOrthoRight() &&
           a.GetOrthoBottom() == b.GetOrthoBottom() && a.GetOrthoTop() == b.GetOrthoTop() &&
           a.GetOrthoNear() == b.GetOrthoNear() && a.GetOrthoFar() == b.GetOrthoFar();
}

} // namespace

void vxViewHistory::RecordView()
{
    const std::time_t now = m_clock();
    // The exchange notes the time of each call, also of one that records nothing, so a run of
    // changes ends only with a gap of two whole seconds. With calls at 10, 11, 12 and 14 and a
    // changed view, the first enters the empty list, 11 and 12 are passed over and 14 is recorded.
    const double pause = std::difftime(now, std::exchange(m_lastRecord, now));
    if (!m_views.empty() && (pause <= LongestPause || IsSameView(m_views.front(), m_camera)))
        return;
    m_views.push_front(m_camera);
    if (m_views.size() > Capacity)
        m_views.pop_back();
}

void vxViewHistory::PreviousView()
{
    if (m_views.empty())
        return;
    // Load reads the record by reference, so it may be removed only afterwards.
    Load(m_views.front());
    m_views.pop_front();
}

void vxViewHistory::LoadView(std::int32_t index)
{
    if (index >= 0 && static_cast<std::size_t>(index) < m_views.size())
        Load(m_views[static_cast<std::size_t>(index)]);
}

void vxViewHistory::RestoreSavedView()
{
    if (m_savedView)
        Load(*m_savedView);
    m_savedView.reset();
}

void vxViewHistory::AdaptToViewport(float width, float height) noexcept
{
    for (vxOpenGLCamera& view : m_views)
        view.AdaptToViewport(width, height);
    if (m_savedView)
        m_savedView->AdaptToViewport(width, height);
}

/// A view with perspective comes back by its matrix; the volume is that of an orthographic one in any case.
void vxViewHistory::Load(const vxOpenGLCamera& view)
{
    if (view.IsOrthographic() && view.GetOrthoRight() == view.GetOrthoLeft())
        return; // recorded before anything was seen
    m_camera.SetOrtho(view.GetOrthoLeft(),
                      view.GetOrthoRight(),
                      view.GetOrthoBottom(),
                      view.GetOrthoTop(),
                      view.GetOrthoNear(),
                      view.GetOrthoFar());
    m_camera.SetProjectionMatrix(view.GetProjectionMatrix());
    m_camera.SetLookAt(view.GetLookAt());
}

} // namespace mmedia
