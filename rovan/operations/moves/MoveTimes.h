#pragma once

namespace opCollection
{

class vxRovanCoreMove;

/// Knows how long the machine has worked when a move ends.
class MoveTimes
{
public:
    virtual ~MoveTimes() = default;

    /// In seconds from the start of the programme to where the move ends, or to the part of it that is carried out.
    /// @throws exceptions::vxRovanTimeBasedException when the moves have no usable times
    [[nodiscard]] virtual double TimeAt(const vxRovanCoreMove& move) const = 0;
};

} // namespace opCollection
