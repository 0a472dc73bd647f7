#pragma once

#include <platform/export.h>

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <type_traits>
#include <utility>

namespace misc
{

/// @throws vxException "Accessing VX_NULL pointer"
[[noreturn]] ROVAN_API void ThrowNullAccess();

/// What the owners of one object have in common.
class ObjectShares
{
public:
    void Add() noexcept { m_count.fetch_add(1, std::memory_order_relaxed); }

    /// True for the last owner, who then sees all that the others did to the object.
    [[nodiscard]] bool Drop() noexcept { return m_count.fetch_sub(1, std::memory_order_acq_rel) == 1; }

    [[nodiscard]] std::uint32_t GetCount() const noexcept { return m_count.load(std::memory_order_acquire); }

    [[nodiscard]] bool OwnsObject() const noexcept { return m_ownsObject.load(std::memory_order_relaxed); }
    void GiveUpObject() noexcept { m_ownsObject.store(false, std::memory_order_relaxed); }

private:
    std::atomic<std::uint32_t> m_count = 1;
    std::atomic<bool> m_ownsObject = true;
};

/// Shares an object between owners; the last one to go deletes it.
///
/// Copies may be made and dropped in different threads at the same time; one pointer object, and the shared object,
/// belong to one thread at a time. A pointer that gives up its object is empty before the object is destroyed, so a
/// destructor that comes across the same pointer finds it empty.
template <class T>
class vxAutoPointer
{
public:
    using element_type = T;

    vxAutoPointer() noexcept = default;
    vxAutoPointer(std::nullptr_t) noexcept {}

    /// Takes over an object made with new; null gives an empty pointer. MakeAutoPointer does both steps.
    explicit vxAutoPointer(T* object) : m_shares(object != nullptr ? new ObjectShares : nullptr), m_object(object) {}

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
        if (m_shares == nullptr)
            ThrowNullAccess();
        return m_object;
    }
    std::add_lvalue_reference_t<T> operator*() const { return *operator->(); }

    /// The object, or null.
    [[nodiscard]] T* Get() const noexcept { return m_object; }
    [[nodiscard]] bool IsNull() const noexcept { return m_shares == nullptr; }
    explicit operator bool() const noexcept { return m_shares != nullptr; }

    /// Whether others hold the object, too. Who changes shared data asks this first and works on a copy.
    [[nodiscard]] bool IsShared() const noexcept { return m_shares != nullptr && m_shares->GetCount() > 1; }

    /// Hands the object over to the caller: no pointer will delete it any more, though all go on pointing to it.
    /// @throws vxException "Accessing VX_NULL pointer" when empty
    T* Detach()
    {
        T* const object = operator->();
        m_shares->GiveUpObject();
        return object;
    }

    /// Equal pointers hold the same object, or none.
    friend bool operator==(const vxAutoPointer& left, const vxAutoPointer& right) noexcept
    {
        return left.m_object == right.m_object;
    }
    friend bool operator==(const vxAutoPointer& pointer, std::nullptr_t) noexcept { return pointer.IsNull(); }

private:
    template <class>
    friend class vxAutoPointer;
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
        T* const object = std::exchange(m_object, nullptr);
        if (shares == nullptr || !shares->Drop())
            return;
        const bool ownsObject = shares->OwnsObject();
        delete shares;
        if (ownsObject)
            delete object;
    }

    ObjectShares* m_shares = nullptr;
    T* m_object = nullptr;
};

template <class T, class... Arguments>
[[nodiscard]] vxAutoPointer<T> MakeAutoPointer(Arguments&&... arguments)
{
    auto object = std::make_unique<T>(std::forward<Arguments>(arguments)...);
    vxAutoPointer<T> pointer(object.get());
    object.release();
    return pointer;
}

/// Another owner of the same object, seen as the other class; empty when it isn't one.
template <class To, class From>
[[nodiscard]] vxAutoPointer<To> DynamicPointerCast(const vxAutoPointer<From>& pointer) noexcept
{
    To* const object = dynamic_cast<To*>(pointer.Get());
    return object == nullptr ? vxAutoPointer<To>() : vxAutoPointer<To>(pointer.m_shares, object);
}

} // namespace misc
