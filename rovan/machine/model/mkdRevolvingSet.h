#pragma once

#include <rovan/machine/model/mkdCoordinateTransform.h>

namespace rovan
{

/// A spindle: it turns either the workpiece or a holder with tools.
class ROVAN_API mkdRevolvingSet final
    : public mkdKind<mkdRevolvingSet, mkdObjectType::RevolvingSet, mkdCoordinateTransform>
{
public:
    mkdRevolvingSet(misc::vxstring name, bool isWorkpieceSpindle, Units units)
        : mkdKind(std::move(name), units), m_isWorkpieceSpindle(isWorkpieceSpindle)
    {
    }

    [[nodiscard]] bool IsWorkpieceSpindle() const noexcept { return m_isWorkpieceSpindle; }
    [[nodiscard]] bool IsHolderSpindle() const noexcept { return !m_isWorkpieceSpindle; }
    void SetWorkpieceSpindle(bool isOne) noexcept { m_isWorkpieceSpindle = isOne; }
    void SetHolderSpindle(bool isOne) noexcept { m_isWorkpieceSpindle = !isOne; }

    /// Whether a holder spindle turns the other way, or a workpiece spindle points the other way.
    [[nodiscard]] bool IsReverse() const noexcept { return m_isReverse; }
    void SetReverse(bool isReverse) noexcept { m_isReverse = isReverse; }

private:
    bool m_isWorkpieceSpindle;
    bool m_isReverse = false;
};

} // namespace rovan
