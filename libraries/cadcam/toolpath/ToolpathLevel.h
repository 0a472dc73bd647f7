#pragma once

#include <cadcam/toolpath/LevelIterator.h>
#include <cadcam/toolpath/vxCNCMove.h>

#include <vector>

namespace cadcam
{

/// What all levels of a toolpath above the fits have in common: a list of parts of the next lower level, whose moves
/// can be seen as one list, too.
///
/// Parts are shared: copies of a level have the same ones. Iterators are good until a move or a part is added.
template <class Part>
class ToolpathLevel
{
public:
    using Move = misc::vxAutoPointer<vxCNCMove>;
    using Parts = std::vector<misc::vxAutoPointer<Part>>;
    using Iterator = LevelIterator<Part>;
    using ConstIterator = LevelIterator<const Part>;

    [[nodiscard]] const Parts& GetParts() const noexcept { return m_parts; }
    void AppendChild(const misc::vxAutoPointer<Part>& part) { m_parts.push_back(part); }

    /// Another move may be put in the place of each.
    [[nodiscard]] Iterator begin() { return Iterator(m_parts); }
    [[nodiscard]] ConstIterator begin() const { return ConstIterator(m_parts); }
    [[nodiscard]] static std::default_sentinel_t end() noexcept { return {}; }

    /// Whether there is no move, however many parts there are.
    [[nodiscard]] bool IsEmpty() const { return begin() == end(); }

    [[nodiscard]] std::size_t GetMoveCount() const
    {
        std::size_t count = 0;
        for (const auto& part : m_parts)
            count += part->GetMoveCount();
        return count;
    }

    /// Behind the last part's moves, or in a new part where there is none that takes it.
    void AddMove(const Move& move) { Insert({}, move); }
    void AddMoveAtBegin(const Move& move) { Insert(begin(), move); }

    /// Puts it before the position, into the same fit; at the end it does as AddMove. Either way the last part is one
    /// that takes moves afterwards.
    /// @returns where it stands
    Iterator Insert(const Iterator& position, const Move& move)
    {
        const bool isAtEnd = position == end();
        const auto next = isAtEnd ? 0 : position.GetNextPart() - m_parts.data();
        if (m_parts.empty() || !m_parts.back()->TakesMoves())
            AppendChild(Part::MakeUsual());
        if (isAtEnd)
            return InsertInto(m_parts.data() + m_parts.size(), {}, move);
        return InsertInto(m_parts.data() + next, position.GetInner(), move);
    }

    [[nodiscard]] static constexpr bool TakesMoves() noexcept { return true; }

protected:
    void ReleaseParts() noexcept { m_parts.clear(); }

private:
    Iterator InsertInto(const misc::vxAutoPointer<Part>* next, const typename Iterator::Inner& position,
                        const Move& move)
    {
        return Iterator(next, m_parts.data() + m_parts.size(), next[-1]->Insert(position, move));
    }

    Parts m_parts;
};

} // namespace cadcam
