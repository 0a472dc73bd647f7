#pragma once

#include <rovan/operations/moves/CoreMoves.h>
#include <rovan/operations/moves/LoadedProgramme.h>
#include <rovan/operations/moves/vxRovanComplexMove.h>

namespace opCollection
{

/// Walks the moves of one operation as users see them: steps pass over sub-moves.
///
/// Once the programme is unloaded, the iterator is invalid, and reading or stepping throws misc::vxException
/// "Accessing VX_NULL pointer".
class ROVAN_API vxRovanComplexMoveIterator
{
public:
    /// Designates nothing, like an end.
    vxRovanComplexMoveIterator() = default;
    vxRovanComplexMoveIterator(const CoreMoves::Position& position, const ProgrammeLink& programme) noexcept
        : m_position(position), m_programme(programme)
    {
    }

    /// Whether there is a move to read.
    [[nodiscard]] bool IsValid() const noexcept;

    /// The same object until the next step.
    /// @throws misc::vxException "Invalid core move iterator." at the end
    vxRovanComplexMove& operator*() const;
    vxRovanComplexMove* operator->() const { return &**this; }

    /// Returns the new position, unlike other iterators.
    /// @throws misc::vxException at the end
    vxRovanComplexMoveIterator operator++(int);

    /// Returns the new position. From the end it leads to the last move, from the first move to the end.
    vxRovanComplexMoveIterator operator--(int);

    /// The marks of the move and of its sub-moves together; only when there is a move.
    [[nodiscard]] int GetAdditionalInfo() const;

    bool operator==(const vxRovanComplexMoveIterator& other) const noexcept { return m_position == other.m_position; }
    /// Serves ordered containers; says nothing about which move comes first.
    bool operator<(const vxRovanComplexMoveIterator& other) const noexcept;

    /// Serves the simulation itself.
    [[nodiscard]] const CoreMoves::Position& GetPosition() const noexcept { return m_position; }

private:
    void UpdateCoreMove() const;

    CoreMoves::Position m_position;
    ProgrammeLink m_programme;
    mutable bool m_needsUpdate = true;
    mutable vxRovanComplexMove m_move;
};

} // namespace opCollection
