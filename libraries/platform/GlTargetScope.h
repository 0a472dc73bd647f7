#pragma once

#include <platform/GlTarget.h>

#include <cstdint>

namespace platform
{

/// Lets OpenGL draw into a target, and at its end into what it drew into before.
class GlTargetScope
{
public:
    /// Only keeps what is drawn into now.
    GlTargetScope();
    explicit GlTargetScope(const GlTarget& target);
    ~GlTargetScope();
    GlTargetScope(const GlTargetScope&) = delete;
    GlTargetScope& operator=(const GlTargetScope&) = delete;

private:
    std::uint32_t m_drawn;
    std::uint32_t m_read;
};

} // namespace platform
