#include <rovan/host/vxIRovanViewService.h>
#include <rovan/messages/LogErrors.h>
#include <rovan/view/viewlayout.h>
#include <rovan/view/vxRovanGraphRepresentation.h>

#include <algorithm>

using Update = vxIRovanViewService::MultiViewUpdate;

namespace
{

std::vector<int> GetViews(std::uint32_t layout, int focusedView)
{
    if (layout == vxIRovanViewService::OneView)
        return {focusedView < 0 ? 0 : focusedView};
    const std::vector<std::uint32_t> views = rovan::GetViewsOfLayout(layout);
    return {views.begin(), views.end()};
}

} // namespace

Update::MultiViewUpdate(vxIRovanViewService* service)
    : m_service(service), m_layout(service->GetMultiViewLayout()), m_focusedView(service->GetFocusedView())
{
    if (const vxRovanGraphRepresentation* const picture = service->GetGraphRepresentation())
        m_isImmediate = picture->IsImmediateUpdate();
}

/// A frame that fails on the way leads to the destructor, since the other constructor has ended.
Update::MultiViewUpdate(vxIRovanViewService* service, int mask) : MultiViewUpdate(service)
{
    if (vxRovanGraphRepresentation* const picture = service->GetGraphRepresentation())
        if ((mask & Queued) != 0)
            picture->SetImmediateUpdate(false);

    const std::vector<int> shown = GetViews(m_layout, m_focusedView);
    if ((mask & FocusedView) != 0)
        m_views = {m_focusedView};
    else if ((mask & ShownViews) != 0)
        m_views = shown;
    else if ((mask & (HiddenViews | AllViews)) != 0)
    {
        m_views = GetViews(FourViews, m_focusedView);
        if ((mask & HiddenViews) != 0)
            std::erase_if(m_views, [&](int view) { return std::ranges::find(shown, view) != shown.end(); });
        service->SetMultiViewLayout(FourViews);
    }
}

/// The layout may move the focus. A frame that fails on the way must not leave the picture still.
Update::~MultiViewUpdate()
{
    const auto restoreFocus = [this] { m_service->FocusView(m_focusedView); };
    rovan::LogErrors(restoreFocus);
    rovan::LogErrors([this] { m_service->SetMultiViewLayout(m_layout); });
    rovan::LogErrors(restoreFocus);
    rovan::LogErrors(
        [this]
        {
            if (vxRovanGraphRepresentation* const picture = m_service->GetGraphRepresentation())
                picture->SetImmediateUpdate(m_isImmediate);
        });
}

Update::iterator::iterator(vxIRovanViewService* service, std::vector<int> views)
    : m_service(service), m_views(std::move(views)), m_position(m_views.empty() ? -1 : 0)
{
    if (m_position == 0)
        m_service->FocusView(m_views.front());
}

Update::iterator& Update::iterator::operator++()
{
    if (m_position + 1 < static_cast<std::int32_t>(m_views.size()))
        m_service->FocusView(m_views[static_cast<std::size_t>(++m_position)]);
    else
        m_position = -1;
    return *this;
}

Update::iterator Update::iterator::operator++(int)
{
    iterator before = *this;
    ++*this;
    return before;
}
