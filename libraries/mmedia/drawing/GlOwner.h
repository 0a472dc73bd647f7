#pragma once

#include <platform/GlContext.h>

#include <cstdint>
#include <span>

namespace mmedia
{

/// Knows where names of OpenGL objects come from, so that they are deleted there and nowhere else: they are small
/// numbers, which other contexts use for objects of their own.
class GlOwner
{
public:
    enum class Kind
    {
        Buffers,
        Textures,
        Lists
    };

    /// Owns what is made in the current context.
    GlOwner();

    /// Whether the current context has these names.
    [[nodiscard]] bool IsCurrent() const noexcept
    {
        return platform::GlContext::GetCurrent().GetShareGroup() == m_context.GetShareGroup();
    }

    /// Deletes them at once, in any context; but those of a host's that isn't current when something is next made
    /// there. It may be gone, and the names with it.
    void Delete(Kind kind, std::span<const std::uint32_t> names) const noexcept;

private:
    platform::GlContext m_context;
};

} // namespace mmedia
