#pragma once

#include <platform/GlContext.h>

#include <concepts>

namespace mmedia
{

/// Knows where names of OpenGL objects come from, so that they are deleted there and nowhere else: they are small
/// numbers, which other contexts use for objects of their own.
class GlOwner
{
public:
    /// Of what is made in the current context.
    GlOwner() : m_context(platform::GlContext::GetCurrent()) {}

    /// Whether the current context has these names.
    [[nodiscard]] bool IsCurrent() const noexcept
    {
        return platform::GlContext::GetCurrent().GetShareGroup() == m_context.GetShareGroup();
    }

    /// Calls with a context current that has the names. Not at all when that is a host's which isn't current: it may be
    /// gone, and the names with it.
    template <std::invocable Action>
    void Release(const Action& deleteNames) const noexcept
    {
        const platform::GlContext former = platform::GlContext::GetCurrent();
        if (former.GetShareGroup() == m_context.GetShareGroup())
            return deleteNames();
        if (!m_context.IsOwn() || !m_context.MakeCurrent())
            return;
        deleteNames();
        former.MakeCurrent();
    }

private:
    platform::GlContext m_context;
};

} // namespace mmedia
