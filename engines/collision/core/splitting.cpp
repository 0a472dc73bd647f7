#include <engines/collision/core/splitting.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <utility>

namespace collision
{
namespace
{

/// Its numbers are in the order of the items.
template <std::size_t Axis>
std::uint64_t GetKey(const Item& item) noexcept
{
    const float place = (Axis == 0 ? item.middle.x : Axis == 1 ? item.middle.y : item.middle.z) + 0.0F; // -0 is 0
    const auto bits = std::bit_cast<std::uint32_t>(place);
    const std::uint32_t ascending =
        bits ^ (static_cast<std::uint32_t>(-static_cast<std::int32_t>(bits >> 31)) | 0x80000000U);
    return std::uint64_t{ascending} << 32 | item.triangle;
}

/// Most of the time would go into branches that nobody can foresee, so there are none.
/// @returns how many items are below the first one, which comes to stand behind them
template <std::size_t Axis>
std::size_t Partition(std::span<Item> items) noexcept
{
    const Item pivot = items[0];
    const std::uint64_t key = GetKey<Axis>(pivot);
    std::size_t next = 1;
    for (std::size_t i = 1; i < items.size(); ++i)
    {
        const Item own = items[i];
        items[i] = items[next];
        items[next] = own;
        next += GetKey<Axis>(own) < key ? 1 : 0;
    }
    items[0] = items[next - 1];
    items[next - 1] = pivot;
    return next - 1;
}

constexpr std::size_t Few = 16;

/// Puts each item where it belongs by the number of those before it.
template <std::size_t Axis>
void SortFew(std::span<Item> items) noexcept
{
    std::array<Item, Few> copies;
    std::array<std::uint64_t, Few> keys;
    for (std::size_t i = 0; i < items.size(); ++i)
    {
        copies[i] = items[i];
        keys[i] = GetKey<Axis>(items[i]);
    }
    for (std::size_t i = 0; i < items.size(); ++i)
    {
        std::size_t place = 0;
        for (std::size_t j = 0; j < items.size(); ++j)
            place += keys[j] < keys[i] ? 1 : 0;
        items[place] = copies[i];
    }
}

/// Selects like Floyd and Rivest: a few items tell where about the cut lies, so that most of the others are looked at
/// only once or twice.
template <std::size_t Axis>
void SplitAlong(std::span<Item> items, std::size_t cut)
{
    constexpr std::size_t many = 600;
    while (cut != 0 && cut != items.size())
    {
        if (items.size() <= Few)
        {
            SortFew<Axis>(items);
            return;
        }
        if (items.size() > many)
        {
            const auto size = static_cast<double>(items.size());
            const auto place = static_cast<double>(cut);
            const double sample = 0.5 * std::exp(2 * std::log(size) / 3);
            const double spread = 0.5 * std::sqrt(std::log(size) * sample * (size - sample) / size);
            const double shift = 2 * place < size ? -spread : spread; // so that the cut comes to lie in the lesser part
            const double first = std::max(0.0, place - place * sample / size + shift);
            const double last = std::min(size, place + (size - place) * sample / size + shift);
            const auto start = std::min(static_cast<std::size_t>(first), cut);
            const auto end = std::max(static_cast<std::size_t>(last), cut + 1);
            SplitAlong<Axis>(items.subspan(start, end - start), cut - start);
        }
        std::swap(items[0], items[cut]);
        const std::size_t below = Partition<Axis>(items);
        if (below == cut)
            return;
        if (below < cut)
        {
            items = items.subspan(below + 1);
            cut -= below + 1;
        }
        else
            items = items.first(below);
    }
}

} // namespace

void Split(std::span<Item> items, std::size_t cut, std::size_t axis)
{
    if (axis == 0)
        SplitAlong<0>(items, cut);
    else if (axis == 1)
        SplitAlong<1>(items, cut);
    else
        SplitAlong<2>(items, cut);
}

} // namespace collision
