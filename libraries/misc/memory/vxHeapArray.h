#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/memory/vxMemoryHeap.h>

#include <algorithm>
#include <cmath>
#include <concepts>
#include <cstdint>
#include <memory>
#include <utility>

namespace misc
{

/// A few numbers, up to 65,535, in a private heap or, without one, in ordinary memory.
template <std::floating_point T>
class vxHeapArray
{
public:
    vxHeapArray() = default;
    explicit vxHeapArray(vxAutoPointer<vxMemoryHeap> heap) noexcept : m_heap(std::move(heap)) {}

    /// The copy lies in ordinary memory, or in the heap that is given.
    vxHeapArray(const vxHeapArray& other) { *this = other; }
    vxHeapArray(const vxHeapArray& other, vxAutoPointer<vxMemoryHeap> heap) : m_heap(std::move(heap)) { *this = other; }
    vxHeapArray(vxHeapArray&& other) noexcept { Swap(other); }

    /// Copies the numbers and stays in its own heap.
    vxHeapArray& operator=(const vxHeapArray& other)
    {
        if (this != &other)
            Assign(other.m_count, other.m_values);
        return *this;
    }
    vxHeapArray& operator=(vxHeapArray&& other) noexcept
    {
        vxHeapArray taken(std::move(other));
        Swap(taken);
        return *this;
    }

    ~vxHeapArray() { Free(m_values, m_count); }

    [[nodiscard]] std::uint16_t size() const noexcept { return m_count; }
    [[nodiscard]] T& operator[](std::size_t index) noexcept { return m_values[index]; }
    [[nodiscard]] const T& operator[](std::size_t index) const noexcept { return m_values[index]; }
    [[nodiscard]] T* begin() noexcept { return m_values; }
    [[nodiscard]] T* end() noexcept { return m_values + m_count; }
    [[nodiscard]] const T* begin() const noexcept { return m_values; }
    [[nodiscard]] const T* end() const noexcept { return m_values + m_count; }

    /// Without values a new length brings zeros, and the old length leaves all as it is.
    void Assign(std::uint16_t count, const T* values = nullptr)
    {
        T* const target = count == m_count ? m_values : Allocate(count);
        if (values != nullptr)
            std::copy_n(values, count, target);
        else if (target != m_values)
            std::fill_n(target, count, T{});
        if (target != m_values)
            Free(std::exchange(m_values, target), std::exchange(m_count, count));
    }

    /// Equal arrays are as long and differ nowhere by more than 1e-6.
    friend bool operator==(const vxHeapArray& left, const vxHeapArray& right) noexcept
    {
        return std::ranges::equal(
            left, right, [](T one, T other) { return one == other || std::abs(one - other) <= T(1e-6); });
    }

private:
    /// Null for no numbers.
    T* Allocate(std::uint16_t count)
    {
        if (count == 0)
            return nullptr;
        return m_heap.IsNull() ? std::allocator<T>().allocate(count)
                               : static_cast<T*>(m_heap->Allocate(count * sizeof(T)));
    }

    void Free(T* values, std::uint16_t count)
    {
        if (values == nullptr)
            return;
        if (m_heap.IsNull())
            std::allocator<T>().deallocate(values, count);
        else
            m_heap->Free(values);
    }

    void Swap(vxHeapArray& other) noexcept
    {
        std::swap(m_heap, other.m_heap);
        std::swap(m_values, other.m_values);
        std::swap(m_count, other.m_count);
    }

    vxAutoPointer<vxMemoryHeap> m_heap;
    T* m_values = nullptr;
    std::uint16_t m_count = 0;
};

} // namespace misc
