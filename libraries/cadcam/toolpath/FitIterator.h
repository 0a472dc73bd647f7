#pragma once

#include <cstddef>
#include <iterator>
#include <type_traits>

namespace cadcam
{

/// Goes through the moves of one fit, to a std::default_sentinel.
/// @tparam Move constant where no other move may take its place
template <class Move>
class FitIterator
{
public:
    using value_type = std::remove_const_t<Move>;
    using difference_type = std::ptrdiff_t;

    FitIterator() = default;
    FitIterator(Move* move, Move* end) noexcept : m_move(move), m_end(end) {}

    [[nodiscard]] Move& operator*() const noexcept { return *m_move; }
    FitIterator& operator++() noexcept
    {
        GoOn();
        return *this;
    }
    FitIterator operator++(int) noexcept
    {
        const FitIterator before = *this;
        GoOn();
        return before;
    }

    /// @returns whether there is one more move
    bool GoOn() noexcept { return ++m_move != m_end; }

    /// All ends are equal.
    friend bool operator==(const FitIterator& left, const FitIterator& right) noexcept
    {
        return left.IsAtEnd() ? right.IsAtEnd() : left.m_move == right.m_move;
    }
    friend bool operator==(const FitIterator& iterator, std::default_sentinel_t) noexcept { return iterator.IsAtEnd(); }

private:
    [[nodiscard]] bool IsAtEnd() const noexcept { return m_move == m_end; }

    Move* m_move = nullptr;
    Move* m_end = nullptr;
};

} // namespace cadcam
