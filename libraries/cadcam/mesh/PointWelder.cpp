/*
 * Gives points numbers through a hash table with open addressing, whose slots hold a number and
 * some bits of the hash instead of the point. GetIndices works in groups: it makes room, hashes
 * the group and prefetches its slots, then lets GetIndex find or add each point. Hash and IsSame
 * both round with the same grid, so points that are one start their search at the same place.
 * TakePoints has to come last, since the slots would go on naming points that are gone.
 */
#include <cadcam/mesh/PointWelder.h>

#include <cadcam/errors/vxcadcamException.h>

#include <platform/largepages.h>

#include <algorithm>
#include <array>
#include <bit>
#include <limits>

namespace cadcam
{
namespace
{

/// So many slots are fetched from the memory at once.
constexpr std::size_t GroupSize = 48;

std::array<std::uint32_t, 3> GetBits(const vxTPoint3d<float>& point) noexcept
{
    return std::bit_cast<std::array<std::uint32_t, 3>>(point);
}

} // namespace

PointWelder::PointWelder(float precision, std::size_t expectedPoints) : m_grid(precision)
{
    platform::ReserveInLargePages(m_points, expectedPoints);
    // At most three quarters of the slots get used, so a search always ends at a free one. The
    // count must be a power of two for the mask in GetPlace: 1000 expected points ask for 1333
    // slots and get 2048.
    MakeSlots(std::bit_ceil(4 * std::max(expectedPoints, GroupSize) / 3));
}

std::vector<std::uint32_t> PointWelder::GetIndices(std::span<const Point> points)
{
    std::vector<std::uint32_t> indices(points.size());
    for (std::size_t start = 0; start < points.size(); start += GroupSize)
    {
        const std::size_t count = std::min(GroupSize, points.size() - start);
        // Room for the whole group is made beforehand, since a new size would move the places that
        // are prefetched below. One doubling is enough: 48 points ask for 64 slots more, and there
        // are at least 64 already.
        if (4 * (m_points.size() + count) / 3 > m_slots.size())
            MakeSlots(2 * m_slots.size());

        std::array<std::uint64_t, GroupSize> hashes{};
        for (std::size_t index = 0; index < count; ++index)
        {
            hashes[index] = Hash(points[start + index]);
            __builtin_prefetch(&m_slots[GetPlace(hashes[index])]);
        }
        for (std::size_t index = 0; index < count; ++index)
            indices[start + index] = GetIndex(points[start + index], hashes[index]);
    }
    return indices;
}

/// Mixes all bits: the coordinates of machines are round numbers, which differ in a few bits only.
inline std::uint64_t PointWelder::Hash(const Point& point) const noexcept
{
    const auto [x, y, z] = GetBits(m_grid.Snap(point));
    std::uint64_t hash = x * 0x9E3779B97F4A7C15U + y * 0xC2B2AE3D27D4EB4FU + z * 0x165667B19E3779F9U;
    // GetPlace takes the lowest bits, but a product carries differences only upwards, so the high
    // half is folded down.
    hash = (hash ^ hash >> 32) * 0xD6E8FEB86659FD93U;
    return hash ^ hash >> 32;
}

inline std::uint32_t PointWelder::GetIndex(const Point& point, std::uint64_t hash)
{
    const Slot wanted = MakeSlot(hash, 0);
    std::size_t place = GetPlace(hash);
    for (; m_slots[place] != 0; place = GetPlace(place + 1))
    {
        // Equal hash bits cancel out and leave the bare number; others leave something above the
        // number bits. With 64 slots the number has 6 bits and the hash 26. The 64 bits of the
        // variable matter, as the shift may be by 32.
        const std::uint64_t number = m_slots[place] ^ wanted;
        if (number >> m_numberBits == 0 && IsSame(m_points[number - 1], point))
            return static_cast<std::uint32_t>(number - 1);
    }

    if (m_points.size() == std::numeric_limits<std::uint32_t>::max())
        throw vxcadcamException(codes::InvalidTriangleCount);
    m_points.push_back(point);
    m_slots[place] = MakeSlot(hash, m_points.size());
    return static_cast<std::uint32_t>(m_points.size() - 1);
}

/// Compares bits, so that what is no number is one point, too.
inline bool PointWelder::IsSame(const Point& left, const Point& right) const noexcept
{
    return GetBits(left) == GetBits(right) || GetBits(m_grid.Snap(left)) == GetBits(m_grid.Snap(right));
}

PointWelder::Slot PointWelder::MakeSlot(std::uint64_t hash, std::size_t number) const noexcept
{
    return static_cast<Slot>(hash >> 32 << m_numberBits | number);
}

void PointWelder::MakeSlots(std::size_t count)
{
    m_slots = {};
    platform::ReserveInLargePages(m_slots, count);
    m_slots.resize(count);
    m_numberBits = static_cast<unsigned>(std::min(std::countr_zero(count), 32));
    // Slots can't be copied from the old table, because the split between number and hash moves
    // with the count. The points are known to differ, so the first free slot will do.
    for (std::size_t index = 0; index < m_points.size(); ++index)
    {
        const std::uint64_t hash = Hash(m_points[index]);
        std::size_t place = GetPlace(hash);
        while (m_slots[place] != 0)
            place = GetPlace(place + 1);
        m_slots[place] = MakeSlot(hash, index + 1);
    }
}

} // namespace cadcam
