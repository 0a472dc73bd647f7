#pragma once

#include <rovan/messages/LogErrors.h>
#include <rovan/shell/view/View.h>

namespace shell
{

/// While it lives, the picture stays as it was, for what happens is no business of the user. Views that somebody else
/// has frozen stay so afterwards.
class [[nodiscard]] FrozenViews
{
public:
    explicit FrozenViews(View& view) : m_view(view)
    {
        vxRovanGraphRepresentation* const graph = view.GetGraphRepresentation();
        m_isOurs = graph != nullptr && !graph->AreViewsFrozen();
        if (m_isOurs)
            rovan::LogErrors([graph] { graph->SetViewsFrozen(true); });
    }
    ~FrozenViews()
    {
        if (vxRovanGraphRepresentation* const graph = m_view.GetGraphRepresentation(); graph != nullptr && m_isOurs)
            rovan::LogErrors([graph] { graph->SetViewsFrozen(false); });
    }
    FrozenViews(const FrozenViews&) = delete;
    FrozenViews& operator=(const FrozenViews&) = delete;

private:
    View& m_view;
    bool m_isOurs;
};

} // namespace shell
