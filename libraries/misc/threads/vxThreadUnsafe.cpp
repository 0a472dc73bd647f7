#include <misc/threads/vxThreadUnsafe.h>

#include <misc/core/vxException.h>

#include <system_error>

namespace misc
{

vxThreadUnsafe::~vxThreadUnsafe()
{
    End();
}

void vxThreadUnsafe::Resume()
{
    {
        const std::lock_guard lock(m_mutex);
        m_suspensions = 0;
    }
    m_changed.notify_all();
    if (m_thread.joinable())
        return;
    try
    {
        m_thread = std::thread(
            [this]
            {
                Run();
                m_ended.Signal();
            });
    }
    catch (const std::system_error&)
    {
        throw vxException(0, u"Error! Thread could not be started");
    }
}

std::uint32_t vxThreadUnsafe::Suspend()
{
    const std::lock_guard lock(m_mutex);
    return m_suspensions++;
}

bool vxThreadUnsafe::MayGoOn()
{
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [this] { return m_ending || m_suspensions == 0; });
    return !m_ending;
}

void vxThreadUnsafe::End()
{
    if (!m_thread.joinable())
        return;
    {
        const std::lock_guard lock(m_mutex);
        m_ending = true;
    }
    m_changed.notify_all();
    m_ended.Wait();
    m_thread.join();
}

} // namespace misc
