#pragma once

#include <misc/core/vxAutoPointer.h>

#include <cstddef>
#include <iterator>
#include <span>
#include <type_traits>
#include <utility>

namespace cadcam
{

/// Goes through the moves of several parts of a toolpath as if they were one list, to a std::default_sentinel.
///
/// It holds the places on all levels itself, and a step within a fit costs as much as in a plain list.
/// @tparam Part constant where no other move may take the place of one
template <class Part>
class LevelIterator
{
public:
    using Inner = decltype(std::declval<Part&>().begin());
    using value_type = typename Inner::value_type;
    using difference_type = std::ptrdiff_t;
    using PartPointer = misc::vxAutoPointer<std::remove_const_t<Part>>;

    LevelIterator() = default;

    /// Stands on the first move.
    explicit LevelIterator(std::span<const PartPointer> parts) : m_next(parts.data()), m_end(m_next + parts.size())
    {
        EnterNextPart();
    }

    /// Stands on a move of the part before the next one.
    LevelIterator(const PartPointer* next, const PartPointer* end, const Inner& inner) noexcept
        : m_next(next), m_end(end), m_inner(inner)
    {
    }

    [[nodiscard]] auto& operator*() const noexcept { return *m_inner; }
    LevelIterator& operator++()
    {
        GoOn();
        return *this;
    }
    LevelIterator operator++(int)
    {
        const LevelIterator before = *this;
        GoOn();
        return before;
    }

    /// @returns whether there is one more move
    bool GoOn() { return m_inner.GoOn() || EnterNextPart(); }

    [[nodiscard]] const PartPointer* GetNextPart() const noexcept { return m_next; }
    [[nodiscard]] const Inner& GetInner() const noexcept { return m_inner; }

    /// All ends are equal.
    friend bool operator==(const LevelIterator& left, const LevelIterator& right) noexcept
    {
        return left.m_inner == right.m_inner;
    }
    friend bool operator==(const LevelIterator& iterator, std::default_sentinel_t end) noexcept
    {
        return iterator.m_inner == end;
    }

private:
    /// The next one that has moves.
    bool EnterNextPart()
    {
        while (m_next != m_end)
        {
            Part& part = **m_next++;
            m_inner = part.begin();
            if (m_inner != std::default_sentinel)
                return true;
        }
        return false;
    }

    const PartPointer* m_next = nullptr;
    const PartPointer* m_end = nullptr;
    Inner m_inner;
};

} // namespace cadcam
