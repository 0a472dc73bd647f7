#pragma once

#include <bit>
#include <cstdint>
#include <span>
#include <vector>

namespace collision
{

/// Finds moments again by a sum over all triangles up to then.
class Moments
{
public:
    /// @param count of moments after the first one
    explicit Moments(std::size_t count) : m_slots(std::bit_ceil(count + 1) * 2) {}

    /// The earlier moment with the same sum, or else the last one, which is remembered then.
    /// @param sums at all moments that still count
    std::uint32_t FindOrAdd(std::span<const std::uint64_t> sums) noexcept
    {
        const auto now = static_cast<std::uint32_t>(sums.size() - 1);
        Slot& slot = Find(sums.back());
        const bool isStillThere = slot.isUsed && slot.moment < now && sums[slot.moment] == sums.back();
        if (!isStillThere)
            slot = {sums.back(), now, true};
        return slot.moment;
    }

    /// From now on, the last moment is found instead of the earlier one.
    void Replace(std::span<const std::uint64_t> sums) noexcept
    {
        Find(sums.back()).moment = static_cast<std::uint32_t>(sums.size() - 1);
    }

private:
    struct Slot
    {
        std::uint64_t sum = 0;
        std::uint32_t moment = 0;
        bool isUsed = false;
    };

    Slot& Find(std::uint64_t sum) noexcept
    {
        std::size_t slot = sum & (m_slots.size() - 1);
        while (m_slots[slot].isUsed && m_slots[slot].sum != sum)
            slot = (slot + 1) & (m_slots.size() - 1);
        return m_slots[slot];
    }

    std::vector<Slot> m_slots;
};

}
