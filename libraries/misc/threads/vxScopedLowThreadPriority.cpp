#include <misc/threads/vxScopedLowThreadPriority.h>

#include <misc/core/vxException.h>

#include <platform/thread.h>

#include <system_error>

namespace misc
{
namespace
{

constexpr int Normal = 0;
constexpr int BelowNormal = -1;

} // namespace

int GetCurrentThreadPriority()
{
    try
    {
        return platform::GetThreadPriority() == platform::ThreadPriority::Normal ? Normal : BelowNormal;
    }
    catch (const std::system_error&)
    {
        throw vxException(0, u"misc::`anonymous-namespace'::GetCurrentThreadPriority: GetThreadPriority() failed!");
    }
}

void SetCurrentThreadPriority(int priority)
{
    try
    {
        if (priority > Normal)
            throw std::system_error(std::make_error_code(std::errc::operation_not_permitted));
        platform::SetThreadPriority(priority == Normal ? platform::ThreadPriority::Normal
                                                       : platform::ThreadPriority::Low);
    }
    catch (const std::system_error&)
    {
        throw vxException(
            0, u"misc::`anonymous-namespace'::SetCurrentThreadPriority: Change current thread priority failed!");
    }
}

vxScopedLowThreadPriority::vxScopedLowThreadPriority(bool enable)
    : m_lowered(enable && GetCurrentThreadPriority() >= Normal)
{
    if (m_lowered)
        SetCurrentThreadPriority(BelowNormal);
}

vxScopedLowThreadPriority::~vxScopedLowThreadPriority()
{
    if (!m_lowered)
        return;
    try
    {
        SetCurrentThreadPriority(Normal);
    }
    catch (const vxException&)
    {
    }
}

} // namespace misc
