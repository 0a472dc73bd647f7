#pragma once

#include <platform/export.h>

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <utility>

namespace cadcam
{

/// The numbers of one move, up to 65,535. As many as most machines have axes lie in the object itself: a programme has
/// millions of them.
class ROVAN_API AxisValues
{
public:
    static constexpr std::uint16_t InlineCount = 6;

    AxisValues() noexcept = default;
    AxisValues(const AxisValues& other) { *this = other; }
    AxisValues(AxisValues&& other) noexcept : m_storage(other.m_storage), m_count(std::exchange(other.m_count, 0)) {}
    AxisValues& operator=(const AxisValues& other)
    {
        if (this == &other)
            return *this;
        Resize(other.m_count);
        if (IsOutside(m_count))
            std::copy_n(other.m_storage.outside, m_count, m_storage.outside);
        else
            m_storage = other.m_storage;
        return *this;
    }
    AxisValues& operator=(AxisValues&& other) noexcept
    {
        AxisValues taken(std::move(other));
        std::swap(m_storage, taken.m_storage);
        std::swap(m_count, taken.m_count);
        return *this;
    }
    ~AxisValues()
    {
        if (IsOutside(m_count))
            delete[] m_storage.outside;
    }

    [[nodiscard]] std::uint16_t GetCount() const noexcept { return m_count; }
    [[nodiscard]] float* GetData() noexcept { return IsOutside(m_count) ? m_storage.outside : m_storage.inside; }
    [[nodiscard]] const float* GetData() const noexcept
    {
        return IsOutside(m_count) ? m_storage.outside : m_storage.inside;
    }
    operator std::span<const float>() const noexcept { return {GetData(), m_count}; }

    /// What stands in the new places is not told.
    void Resize(std::uint16_t count)
    {
        if (count == m_count)
            return;
        float* const outside = IsOutside(count) ? new float[count] : nullptr;
        if (IsOutside(m_count))
            delete[] m_storage.outside;
        if (outside != nullptr)
            m_storage.outside = outside;
        m_count = count;
    }

private:
    static bool IsOutside(std::uint16_t count) noexcept { return count > InlineCount; }

    union Storage
    {
        float inside[InlineCount];
        float* outside;
    };

    Storage m_storage = {};
    std::uint16_t m_count = 0;
};

/// Whether there are as many values and none differs by more than 1e-6.
[[nodiscard]] inline bool AxisValuesEqual(std::span<const float> left, std::span<const float> right) noexcept
{
    const auto isNear = [](float one, float other)
    { return one == other || (one > other ? one - other : other - one) <= 1e-6F; };
    return std::ranges::equal(left, right, isNear);
}

} // namespace cadcam
