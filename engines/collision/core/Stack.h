#pragma once

#include <array>
#include <cstddef>

namespace collision
{

/// What is still to be looked at. Its room is reckoned from the depth of the trees, so nobody asks whether it is full.
template <class T, std::size_t Size>
class Stack
{
public:
    [[nodiscard]] bool IsEmpty() const noexcept { return m_count == 0; }
    void Push(const T& value) noexcept { m_values[m_count++] = value; }
    T Pop() noexcept { return m_values[--m_count]; }

private:
    std::array<T, Size> m_values; // without a value: making them all would take longer than most searches
    std::size_t m_count = 0;
};

/// Triangles are numbered by 31 bits, and each level of a tree divides by eight.
constexpr std::size_t GreatestTreeDepth = 12;

}
