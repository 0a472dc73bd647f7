#pragma once

#include <misc/core/vxAutoPointer.h>

#include <mutex>

namespace rovan
{

/// Holds one object for the whole process. Any thread may take it while another puts a new one in its place.
template <class T>
class SharedSlot
{
public:
    [[nodiscard]] misc::vxAutoPointer<T> Get() const
    {
        const std::scoped_lock lock(m_mutex);
        return m_object;
    }

    /// What is there, or the new object, if nothing is there.
    [[nodiscard]] misc::vxAutoPointer<T> GetOrPut(const misc::vxAutoPointer<T>& object)
    {
        const std::scoped_lock lock(m_mutex);
        if (!m_object)
            m_object = object;
        return m_object;
    }

    void Put(misc::vxAutoPointer<T> object)
    {
        const std::scoped_lock lock(m_mutex);
        std::swap(m_object, object); // the old one goes when the lock has gone
    }

private:
    mutable std::mutex m_mutex;
    misc::vxAutoPointer<T> m_object;
};

} // namespace rovan
