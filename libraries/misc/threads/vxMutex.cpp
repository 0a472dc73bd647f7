#include <misc/threads/vxMutex.h>

#include <misc/core/vxException.h>

#include <system_error>

namespace misc
{

void vxMutex::Lock()
{
    try
    {
        m_mutex.Lock();
    }
    catch (const std::system_error&)
    {
        throw vxException(0, u"Error! Mutex could not be locked");
    }
}

} // namespace misc
