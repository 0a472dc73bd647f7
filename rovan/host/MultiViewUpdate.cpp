/*
 * Lets code go through several views of the picture and then puts back what the user had.
 * Construction saves the layout, the focus and two update flags, and the mask decides which views
 * are visited and how far updates are held back. The iterator moves the focus from view to view,
 * and the destructor restores everything saved.
 */
#include <rovan/host/vxIRovanViewService.h>
#include <rovan/messages/LogErrors.h>
#include <rovan/view/vxRovanGraphRepresentation.h>

#include <algorithm>

using Update = vxIRovanViewService::MultiViewUpdate;

namespace
{

/// Before there is a picture, what is chosen for any view counts for the first.
std::vector<int> GetViews(const vxRovanGraphRepresentation* picture, std::uint32_t layout)
{
    if (picture == nullptr)
        return {0};
    const std::vector<std::uint32_t> views = picture->GetLayoutViews(layout);
    return {views.begin(), views.end()};
}

} // namespace

Update::MultiViewUpdate(vxIRovanViewService* service)
    : m_service(service), m_layout(service->GetMultiViewLayout()), m_focusedView(service->GetFocusedView())
{
    if (const vxRovanGraphRepresentation* const picture = service->GetGraphRepresentation())
    {
        m_isImmediate = picture->IsImmediateUpdate();
        m_marksFocus = picture->GetViewUpdateFlag();
    }
}

/// A frame that fails on the way leads to the destructor, since the other constructor has ended.
Update::MultiViewUpdate(vxIRovanViewService* service, int mask) : MultiViewUpdate(service)
{
    vxRovanGraphRepresentation* const picture = service->GetGraphRepresentation();
    if (picture != nullptr && (mask & Queued) != 0)
        picture->SetImmediateUpdate(false);
    // Queued turns off both flags, WithoutFrames this one alone.
    if (picture != nullptr && (mask & (Queued | WithoutFrames)) != 0)
        picture->SetViewsUpdateFlag(false);

    const std::vector<int> shown = GetViews(picture, m_layout);
    // If the mask names several choices, FocusedView wins, then ShownViews.
    if ((mask & FocusedView) != 0)
        m_views = {m_focusedView};
    else if ((mask & ShownViews) != 0)
        m_views = shown;
    else if ((mask & (HiddenViews | AllViews)) != 0)
    {
        m_views = GetViews(picture, FourViews);
        // With 0 and 1 shown out of 0 to 3, 2 and 3 remain. Without a picture both lists are {0},
        // so no view is left.
        if ((mask & HiddenViews) != 0)
            std::erase_if(m_views, [&](int view) { return std::ranges::find(shown, view) != shown.end(); });
        service->SetMultiViewLayout(FourViews);
    }
}

/// The layout may move the focus. A frame that fails on the way must not leave the picture still.
Update::~MultiViewUpdate()
{
    const auto restoreFocus = [this] { m_service->FocusView(m_focusedView); };
    // The steps go to LogErrors one by one, so that a failing one does not keep the next from
    // running.
    rovan::LogErrors(restoreFocus);
    rovan::LogErrors([this] { m_service->SetMultiViewLayout(m_layout); });
    rovan::LogErrors(restoreFocus);
    // The flags come last, so that the steps above still run with updates held back.
    rovan::LogErrors(
        [this]
        {
            if (vxRovanGraphRepresentation* const picture = m_service->GetGraphRepresentation())
            {
                picture->SetImmediateUpdate(m_isImmediate);
                picture->SetViewsUpdateFlag(m_marksFocus);
            }
        });
}

Update::iterator::iterator(vxIRovanViewService* service, std::vector<int> views)
    : m_service(service), m_views(std::move(views)), m_position(m_views.empty() ? -1 : 0)
{
    // The first view has the focus as soon as the iterator exists; an empty list leaves it alone.
    if (m_position == 0)
        m_service->FocusView(m_views.front());
}

Update::iterator& Update::iterator::operator++()
{
    // For the views {2, 3} the position goes 0, 1, -1. The last step moves no focus, which stays
    // on view 3 until the destructor runs.
    if (m_position + 1 < static_cast<std::int32_t>(m_views.size()))
        m_service->FocusView(m_views[static_cast<std::size_t>(++m_position)]);
    else
        m_position = -1;
    return *this;
}

Update::iterator Update::iterator::operator++(int)
{
    // The returned copy still stands at the earlier view, while the focus has already moved on.
    iterator before = *this;
    ++*this;
    return before;
}
