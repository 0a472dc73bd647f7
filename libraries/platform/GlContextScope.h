#pragma once

#include <platform/GlContext.h>

namespace platform
{

/// Makes a context the one of this thread, and at its end the former one again. Does nothing when it is so already.
class GlContextScope
{
public:
    /// @throws std::system_error when the system refuses; the former one is current then
    explicit GlContextScope(const GlContext& context);
    ~GlContextScope();
    GlContextScope(const GlContextScope&) = delete;
    GlContextScope& operator=(const GlContextScope&) = delete;

private:
    GlContext m_former;
    bool m_isChanged;
};

} // namespace platform
