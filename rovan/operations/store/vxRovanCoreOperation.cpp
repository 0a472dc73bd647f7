/*
 * Answers lookups in the record of one operation and resets the marks that a simulation run leaves
 * on its moves. A missing axis or an unset count of moves throws, whereas a missing spindle is an
 * ordinary answer, Undefined.
 */
#include <rovan/operations/store/vxRovanCoreOperation.h>

#include <rovan/errors/vxRovanException.h>

#include <misc/messages/codes.h>

#include <algorithm>

namespace opCollection
{

namespace
{

} // namespace

std::size_t vxRovanCoreOperation::GetAxisIndex(const misc::vxstring& axisName) const
{
    const std::optional<std::size_t> found = axisNames.Find(axisName);
    if (!found)
        throw exceptions::vxRovanException(codes::AxisNameNotFound, u"Could not find axis name.");
    return *found;
}

std::uint32_t vxRovanCoreOperation::GetNumberOfMoves() const
{
    // A count of 0 is a valid answer; only one that SetNumberOfMoves has never set throws.
    if (!m_numberOfMoves)
        throw exceptions::vxRovanException(codes::UndefinedNumberOfContourMoves, u"NumberOfContourMoves is undefined.");
    return *m_numberOfMoves;
}

vxRovanOperationDefines::TurningSpindleMode
vxRovanCoreOperation::GetStockSpindleMode(const misc::vxstring& spindleId) const
{
    // If several spindles have this id, the first one decides.
    const auto spindle = std::ranges::find(stockSpindles, spindleId, &Defines::SpindleInformation::GetId);
    return spindle != stockSpindles.end() ? spindle->GetMode() : Defines::TurningSpindleMode::Undefined;
}

void vxRovanCoreOperation::ClearMoveMarks() noexcept
{
    // The mask clears just the bits in RunningMarks and keeps the others as they are.
    for (vxRovanCoreMove& move : moves)
        move.SetAdditionalInfo(move.GetAdditionalInfo() & ~vxRovanCoreMove::RunningMarks);
}

} // namespace opCollection
