#pragma once

#include <rovan/machine/scripts/pythonfunctions.h>

#include <utility>

namespace rovan::python
{

/// Lets this thread use the interpreter. It nests, also within a lock of the host's.
class [[nodiscard]] Lock
{
public:
    Lock() : m_before(GetFunctions().GILState_Ensure()) {}
    ~Lock() { GetFunctions().GILState_Release(m_before); }
    Lock(const Lock&) = delete;
    Lock& operator=(const Lock&) = delete;

private:
    int m_before;
};

/// Lets others use the interpreter for a while, whatever locks this thread holds.
class [[nodiscard]] Unlock
{
public:
    Unlock() : m_thread(GetFunctions().Eval_SaveThread()) {}
    ~Unlock() { GetFunctions().Eval_RestoreThread(m_thread); }
    Unlock(const Unlock&) = delete;
    Unlock& operator=(const Unlock&) = delete;

private:
    Lock m_lock;
    Thread* m_thread;
};

/// Holds an object of the interpreter. It has to come and to go within a lock, unless the interpreter has gone before.
class Reference
{
public:
    Reference() noexcept = default;
    /// Takes over a share that the interpreter has given away.
    explicit Reference(Object* given) noexcept : m_object(given) {}
    Reference(Reference&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    Reference& operator=(Reference&& other) noexcept
    {
        std::swap(m_object, other.m_object);
        return *this;
    }
    ~Reference()
    {
        if (m_object != nullptr && IsRunning())
            GetFunctions().DecRef(m_object);
    }

    /// Takes a share of what belongs to somebody else.
    [[nodiscard]] static Reference Share(Object* borrowed) noexcept
    {
        GetFunctions().IncRef(borrowed);
        return Reference(borrowed);
    }

    /// Serves functions of the interpreter that take the share over.
    [[nodiscard]] Object* Release() noexcept { return std::exchange(m_object, nullptr); }

    /// May be null.
    [[nodiscard]] Object* Get() const noexcept { return m_object; }
    [[nodiscard]] explicit operator bool() const noexcept { return m_object != nullptr; }

private:
    Object* m_object = nullptr;
};

} // namespace rovan::python
