#pragma once

#include <platform/GlTarget.h>

namespace platform
{

/// Lets OpenGL draw into a target, and at its end into what it drew into before.
class GlTargetScope
{
public:
    explicit GlTargetScope(const GlTarget& target);
    ~GlTargetScope();
    GlTargetScope(const GlTargetScope&) = delete;
    GlTargetScope& operator=(const GlTargetScope&) = delete;

private:
    std::uint32_t m_drawn;
    std::uint32_t m_read;
};

} // namespace platform
