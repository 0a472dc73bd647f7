#pragma once

#include <platform/export.h>

#include <atomic>
#include <compare>
#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <utility>

namespace misc
{

/// @throws vxException "Accessing VX_NULL pointer"
[[noreturn]] ROVAN_API void ThrowNullAccess();

/// What the owners of one object have in common. It also knows how to delete the object, so that its class need be
/// known only where the first pointer is made.
class ROVAN_API ObjectShares
{
public:
    template <class T>
    explicit ObjectShares(T* object) noexcept
        : m_object(object), m_delete([](const void* made) { delete static_cast<const T*>(made); })
    {
        static_assert(requires { sizeof(T); }, "the class of a new shared object must be complete here");
    }

    void Add() noexcept { m_count.fetch_add(1, std::memory_order_relaxed); }

    /// True for the last owner, who then sees all that the others did to the object.
    [[nodiscard]] bool Drop() noexcept { return m_count.fetch_sub(1, std::memory_order_acq_rel) == 1; }

    void GiveUpObject() noexcept { m_ownsObject.store(false, std::memory_order_relaxed); }
    void DeleteObject() noexcept
    {
        if (m_ownsObject.load(std::memory_order_relaxed))
            m_delete(m_object);
    }

    /// True when one pointer holds the object, and nobody else.
    [[nodiscard]] bool AreOne() const noexcept
    {
        return m_count.load(std::memory_order_acquire) == 1 && m_ownsObject.load(std::memory_order_relaxed);
    }

private:
    std::atomic<std::uint32_t> m_count = 1;
    std::atomic<bool> m_ownsObject = true;
    const void* m_object;
    void (*m_delete)(const void*);
};

/// Shares an object between owners; the last one to go deletes it.
///
/// Copies may be made and dropped in different threads at the same time; one pointer object, and the shared object,
/// belong to one thread at a time. A pointer that gives up its object is empty before the object is destroyed, so a
/// destructor that comes across the same pointer finds it empty.
template <class T>
class ROVAN_API vxAutoPointer
{
public:
    using element_type = T;

    vxAutoPointer() noexcept = default;
    vxAutoPointer(std::nullptr_t) noexcept {}

    /// Takes over an object made with new; null gives an empty pointer. MakeAutoPointer does both steps.
    explicit vxAutoPointer(T* object)
        : m_shares(object != nullptr ? new ObjectShares(object) : nullptr), m_object(object)
    {
    }

    vxAutoPointer(const vxAutoPointer& other) noexcept : vxAutoPointer(other.m_shares, other.m_object) {}
    vxAutoPointer(vxAutoPointer&& other) noexcept { Swap(other); }

    template <class U>
        requires std::is_convertible_v<U*, T*>
    vxAutoPointer(const vxAutoPointer<U>& other) noexcept : vxAutoPointer(other.m_shares, other.m_object)
    {
    }

    template <class U>
        requires std::is_convertible_v<U*, T*>
    vxAutoPointer(vxAutoPointer<U>&& other) noexcept
        : m_shares(std::exchange(other.m_shares, nullptr)), m_object(std::exchange(other.m_object, nullptr))
    {
    }

    ~vxAutoPointer() { Release(); }

    /// Takes the new share before it gives up the old one, so `node = node->next` is safe.
    vxAutoPointer& operator=(vxAutoPointer other) noexcept
    {
        Swap(other);
        return *this;
    }

    /// @throws vxException "Accessing VX_NULL pointer" when empty, as does operator*
    T* operator->() const
    {
        if (m_object == nullptr)
            ThrowNullAccess();
        return m_object;
    }
    T& operator*() const { return *operator->(); }

    /// The object, or null.
    [[nodiscard]] T* Get() const noexcept { return m_object; }
    [[nodiscard]] bool IsNull() const noexcept { return m_object == nullptr; }
    explicit operator bool() const noexcept { return m_object != nullptr; }

    /// Whether others hold the object, too. Who changes shared data asks this first and works on a copy.
    [[nodiscard]] bool IsShared() const noexcept
    {
        return m_object != nullptr && (m_shares == nullptr || !m_shares->AreOne());
    }

    /// Hands the object over to the caller: no pointer will delete it any more, though all go on pointing to it.
    /// @throws vxException "Accessing VX_NULL pointer" when empty
    T* Detach()
    {
        T* const object = operator->();
        if (m_shares != nullptr)
            m_shares->GiveUpObject();
        return object;
    }

    /// Equal pointers hold the same object, or none.
    friend bool operator==(const vxAutoPointer& left, const vxAutoPointer& right) noexcept
    {
        return left.m_object == right.m_object;
    }
    friend bool operator==(const vxAutoPointer& pointer, std::nullptr_t) noexcept { return pointer.IsNull(); }

    /// By the object's address, for ordered containers.
    friend std::strong_ordering operator<=>(const vxAutoPointer& left, const vxAutoPointer& right) noexcept
    {
        return std::compare_three_way()(left.m_object, right.m_object);
    }

private:
    template <class>
    friend class vxAutoPointer;
    template <class Object>
    friend vxAutoPointer<Object> Borrow(Object* object) noexcept;
    template <class To, class From>
    friend vxAutoPointer<To> DynamicPointerCast(const vxAutoPointer<From>& pointer) noexcept;

    vxAutoPointer(ObjectShares* shares, T* object) noexcept : m_shares(shares), m_object(object)
    {
        if (m_shares != nullptr)
            m_shares->Add();
    }

    void Swap(vxAutoPointer& other) noexcept
    {
        std::swap(m_shares, other.m_shares);
        std::swap(m_object, other.m_object);
    }

    void Release() noexcept
    {
        ObjectShares* const shares = std::exchange(m_shares, nullptr);
        m_object = nullptr;
        if (shares == nullptr || !shares->Drop())
            return;
        shares->DeleteObject();
        delete shares;
    }

    ObjectShares* m_shares = nullptr; ///< null also for a borrowed object
    T* m_object = nullptr;
};

template <class T, class... Arguments>
[[nodiscard]] vxAutoPointer<T> MakeAutoPointer(Arguments&&... arguments)
{
    T* const object = new T(std::forward<Arguments>(arguments)...);
    try
    {
        return vxAutoPointer<T>(object);
    }
    catch (...)
    {
        delete object;
        throw;
    }
}

/// Points to an object that belongs to someone else, who keeps it longer than this pointer and all its copies live.
template <class Object>
[[nodiscard]] vxAutoPointer<Object> Borrow(Object* object) noexcept
{
    return vxAutoPointer<Object>(nullptr, object);
}

/// Another owner of the same object, seen as the other class; empty when it isn't one.
template <class To, class From>
[[nodiscard]] vxAutoPointer<To> DynamicPointerCast(const vxAutoPointer<From>& pointer) noexcept
{
    To* const object = dynamic_cast<To*>(pointer.Get());
    return vxAutoPointer<To>(object != nullptr ? pointer.m_shares : nullptr, object);
}

} // namespace misc
