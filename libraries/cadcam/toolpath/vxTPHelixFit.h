#pragma once

#include <cadcam/toolpath/vxTPSectionFit.h>

#include <misc/numbers/vxTHelix.h>

#include <iterator>

namespace cadcam
{

/// Moves on one helix, or on an arc, which is a helix without a rise. The first and the last one stay when others join
/// them.
class ROVAN_API vxTPHelixFit final : public vxTPSectionFit
{
public:
    using Helix = geoDef::vxTHelix<double>;

    struct Tolerances
    {
        double distance = 0; ///< of a move from the helix
        double angle = 0;    ///< in degrees, of its orientation from what lies between the first and the last one
    };

    /// @param start where the helix starts, which is no move of the fit. It is copied
    /// @param moves they are trusted to lie on the helix
    /// @throws misc::vxException when there are none
    vxTPHelixFit(const Move& start, const Helix& helix, const Tolerances& tolerances, Moves moves);

    /// Finds the helix from the start to the last move.
    /// @param axis of length 1
    /// @param bulge of its arc, seen along the axis: see geoDef::MakeArcCircleFromBulge
    /// @throws misc::vxException also for a bulge of 0, and for a whole circle, which has none
    vxTPHelixFit(const Move& start, const vxCNCMove::Point& axis, double bulge, const Tolerances& tolerances,
                 Moves moves);

    /// Takes the moves from first to last of any list, and each of the Tolerances by itself.
    template <std::input_iterator Place>
    vxTPHelixFit(const Move& start, const misc::vxAutoPointer<Helix>& helix, double distance, double angle, Place first,
                 Place last)
        : vxTPHelixFit(start, *helix, {distance, angle}, Moves(first, last))
    {
    }
    template <std::input_iterator Place>
    vxTPHelixFit(const Move& start, const vxCNCMove::Point& axis, double bulge, double distance, double angle,
                 Place first, Place last)
        : vxTPHelixFit(start, axis, bulge, {distance, angle}, Moves(first, last))
    {
    }

    [[nodiscard]] bool IsPolyLineFit() const noexcept override { return false; }

    [[nodiscard]] const vxCNCMove& GetStartMove() const { return *m_start; }
    [[nodiscard]] const Tolerances& GetTolerances() const noexcept { return m_tolerances; }

    /// @throws misc::vxException when all moves have been erased
    [[nodiscard]] const Helix& GetHelix() const;

    /// Puts it before the last move.
    /// @throws misc::vxException as InsertMove does
    void AddMove(const Move& move) override;

    /// Puts it behind the first move.
    /// @throws misc::vxException as InsertMove does
    void AddMoveAtBegin(const Move& move) override;

    /// Puts it before the move with this index.
    /// @throws misc::vxException before the first move and behind the last one, and for a move that leaves the helix,
    /// there or half the way to its neighbours
    void InsertMove(std::size_t index, const Move& move);

private:
    /// At this angle on the helix, with the orientation that belongs there.
    [[nodiscard]] misc::vxAutoPointer<vxCNCMove> GetMoveAt(double angle) const;
    [[nodiscard]] bool IsOnHelix(const vxCNCMove& move) const;

    misc::vxAutoPointer<const vxCNCMove> m_start;
    Helix m_helix;
    Tolerances m_tolerances;
};

} // namespace cadcam
