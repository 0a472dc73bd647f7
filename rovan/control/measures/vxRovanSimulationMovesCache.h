#pragma once

#include <rovan/control/measures/MoveMeasure.h>
#include <rovan/control/measures/PathLengths.h>
#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <vector>

/// How long the way of a programme is, move by move, in the machine's unit of length. Where only axes turn that don't
/// move the tool, the way has a length too, so that it takes its time to be shown.
class vxRovanSimulationMovesCache final : public MoveMeasure
{
public:
    using Operation = opCollection::vxRovanCoreOperation;

    /// @param lengths of the moves of this programme
    vxRovanSimulationMovesCache(const opCollection::vxRovanOperationListImpl& programme, PathLengths lengths);

    [[nodiscard]] double GetMoveLength(std::uint32_t nciNr) const noexcept { return At(nciNr) - At(nciNr - 1); }
    [[nodiscard]] double GetTotalLength() const noexcept { return GetTotal(); }

    [[nodiscard]] double GetOperationLength(const Operation& operation) const;
    // Without phantom moves.
    [[nodiscard]] double GetOperationFeedLength(const Operation& operation) const
    {
        return m_totals[operation.index].feed;
    }
    [[nodiscard]] double GetOperationRapidLength(const Operation& operation) const
    {
        return m_totals[operation.index].rapid;
    }

    /// How far the move turns a tool or an axis at most, in degrees.
    [[nodiscard]] double GetMaxAngleChange(std::uint32_t nciNr) const noexcept { return m_angles[nciNr]; }

private:
    struct Totals
    {
        double feed = 0;
        double rapid = 0;
    };

    std::vector<Totals> m_totals; ///< of the operations
    misc::vxRealArrayLarge<float> m_angles;
};
