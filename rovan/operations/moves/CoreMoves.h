#pragma once

#include <rovan/operations/moves/vxRovanCoreMove.h>

#include <misc/memory/vxMemoryPool.h>

#include <cstddef>
#include <iterator>
#include <vector>

namespace opCollection
{

/// The moves of an operation. They only ever are added at the end, and each stays where it is until the list goes.
///
/// A position leads to the moves themselves, whether or not it comes from a constant list.
class ROVAN_API CoreMoves
{
public:
    class Position;

    CoreMoves() noexcept = default;
    CoreMoves(const CoreMoves& other);
    CoreMoves(CoreMoves&& other) noexcept { Swap(other); }
    CoreMoves& operator=(CoreMoves other) noexcept
    {
        Swap(other);
        return *this;
    }
    ~CoreMoves() { clear(); }

    [[nodiscard]] std::size_t size() const noexcept { return m_count; }
    [[nodiscard]] bool empty() const noexcept { return m_count == 0; }

    /// Only below size(), as front and back only of a list that isn't empty.
    [[nodiscard]] vxRovanCoreMove& operator[](std::size_t index) const noexcept
    {
        return m_blocks[index / BlockSize][index % BlockSize];
    }
    [[nodiscard]] vxRovanCoreMove& front() const noexcept { return (*this)[0]; }
    [[nodiscard]] vxRovanCoreMove& back() const noexcept { return (*this)[m_count - 1]; }

    [[nodiscard]] Position begin() const noexcept;
    [[nodiscard]] Position end() const noexcept;
    /// The end for an index from size() on.
    [[nodiscard]] Position GetPosition(std::size_t index) const noexcept;

    vxRovanCoreMove& push_back(vxRovanCoreMove&& move);
    vxRovanCoreMove& push_back(const vxRovanCoreMove& move) { return push_back(vxRovanCoreMove(move)); }

    void clear() noexcept;

private:
    static constexpr std::size_t BlockSize = 16;

    void Swap(CoreMoves& other) noexcept;

    misc::vxAutoPointer<vxMemoryPool> m_pool; ///< of the thread that has added the first move
    std::vector<vxRovanCoreMove*> m_blocks;
    std::size_t m_count = 0;
};

/// Designates a move, or the end of a list.
class ROVAN_API CoreMoves::Position
{
public:
    using iterator_category = std::bidirectional_iterator_tag;
    using value_type = vxRovanCoreMove;
    using difference_type = std::ptrdiff_t;
    using pointer = vxRovanCoreMove*;
    using reference = vxRovanCoreMove&;

    /// The end of no list.
    Position() noexcept = default;

    [[nodiscard]] bool IsEnd() const noexcept { return m_move == nullptr; }

    /// The iterator mustn't be at the end.
    reference operator*() const noexcept { return *m_move; }
    pointer operator->() const noexcept { return m_move; }
    [[nodiscard]] std::size_t GetIndex() const noexcept { return m_index; }

    /// Null for the end.
    [[nodiscard]] vxRovanCoreMove* Get() const noexcept { return m_move; }

    /// @throws misc::vxException at the end
    Position& operator++()
    {
        if (m_move == nullptr)
            ThrowOutOfScope();
        ++m_index;
        if (m_index == m_moves->m_count)
            m_move = nullptr;
        else if (m_index % BlockSize == 0)
            m_move = &(*m_moves)[m_index];
        else
            ++m_move;
        return *this;
    }
    Position operator++(int)
    {
        const Position before = *this;
        ++*this;
        return before;
    }

    /// From the end to the last move, from the first move to the end.
    Position& operator--() noexcept
    {
        if (m_moves != nullptr)
            *this = m_moves->GetPosition((m_move != nullptr ? m_index : m_moves->m_count) - 1);
        return *this;
    }
    Position operator--(int) noexcept
    {
        const Position before = *this;
        --*this;
        return before;
    }

    /// All ends are equal.
    friend bool operator==(const Position& left, const Position& right) noexcept { return left.m_move == right.m_move; }

private:
    friend CoreMoves;

    Position(const CoreMoves& moves, std::size_t index, vxRovanCoreMove* move) noexcept
        : m_moves(&moves), m_index(index), m_move(move)
    {
    }

    [[noreturn]] static void ThrowOutOfScope();

    const CoreMoves* m_moves = nullptr;
    std::size_t m_index = 0; ///< says nothing at the end
    vxRovanCoreMove* m_move = nullptr;
};

inline CoreMoves::Position CoreMoves::GetPosition(std::size_t index) const noexcept
{
    return {*this, index, index < m_count ? &(*this)[index] : nullptr};
}

inline CoreMoves::Position CoreMoves::begin() const noexcept
{
    return GetPosition(0);
}

inline CoreMoves::Position CoreMoves::end() const noexcept
{
    return {*this, m_count, nullptr};
}

} // namespace opCollection
