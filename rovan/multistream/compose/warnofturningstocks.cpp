/*
 * Looks, for each axis of an operation, for a turning stock on the axis, beneath it or in a part
 * mounted there, and warns if the axis also changes its value between moves. The modes of the
 * stocks come from the operation itself, so they must be set before the call. Existing warnings
 * are kept.
 */
#include <rovan/multistream/compose/warnofturningstocks.h>

#include <rovan/machine/query/walks.h>
#include <rovan/multistream/compose/addwarning.h>

#include <misc/messages/codes.h>

#include <algorithm>

namespace
{

namespace helper = rovan::vxRovanMachDefHelper;

using Operation = vxRovanCADCAMInputOperation;
using Mode = vxRovanOperationDefines::TurningSpindleMode;
using rovan::vxRovanMachDef;

// A stock that the operation doesn't mention counts as not turning, just like one whose mode is
// undefined.
bool IsTurningStock(const Operation& operation, const misc::vxstring& name)
{
    const auto mode = operation.GetStockTurningSpindleMode().find(name);
    return mode != operation.GetStockTurningSpindleMode().end() && mode->second != Mode::NotTurning &&
           mode->second != Mode::Undefined;
}

/// Whether the object is a stock that turns, or carries a mounted part with one.
bool HasTurningStock(const Operation& operation, const vxRovanMachDef& definition, const misc::vxstring& name)
{
    if (IsTurningStock(operation, name))
        return true;
    // The mounted part has a tree of its own, which a walk through the tree of the axis doesn't
    // enter; hence the search by mount point.
    for (const vxRovanOperationDefines::Mounting& mounting : operation.GetMountings())
        if (mounting.mountPoint == name)
            for (const auto& [mounted, entry] : definition.GetNameMap(mounting.object))
                if (IsTurningStock(operation, mounted))
                    return true;
    return false;
}

/// The tree in which the axis stands is the machine itself or a part of it.
bool CarriesTurningStock(const Operation& operation, const vxRovanMachDef& definition, const misc::vxstring& axisName)
{
    const misc::vxstring treeName = definition.FindOwnerName(axisName);
    const auto entry = definition.GetNameMap(treeName).find(axisName);
    // This also ends the search for a name that the tree doesn't have, before the entry is used.
    if (entry == definition.GetNameMap(treeName).end() || entry->second.type != rovan::mkdObjectType::RotationalAxis)
        return false;
    return HasTurningStock(operation, definition, axisName) ||
           std::ranges::any_of(helper::CollectSubtree(*entry->second.position),
                               [&](const helper::Object& object)
                               { return HasTurningStock(operation, definition, object->GetName()); });
}

bool Moves(const Operation& operation, const misc::vxstring& axisName)
{
    const std::size_t axis = operation.GetIndexForAxis(axisName);
    const cadcam::vxEnrichedPostedTP& moves = *operation.GetEnrichedPostedTP();
    const auto isElsewhere = [axis](const vxEnrichedPostedMove& from, const vxEnrichedPostedMove& to)
    { return from.GetAxisValue(axis) != to.GetAxisValue(axis); };
    // Neighbours are compared exactly. Values 0, 0, 90 count as a movement; 90, 90 don't, and
    // neither does a single move, as the way to the first one isn't considered.
    return std::ranges::adjacent_find(moves, isElsewhere) != moves.end();
}

} // namespace

void WarnOfTurningStocks(Operation& operation, const vxRovanMachDef& definition)
{
    Operation::Texts warnings = operation.GetWarningMessages();
    for (const misc::vxstring& axis : operation.GetAxisNames())
        if (CarriesTurningStock(operation, definition, axis) && Moves(operation, axis))
            AddWarningOnce(axis, codes::vxRovan::StockOnMovingRotaryAxis, warnings);
    operation.SetWarningMessages(warnings);
}
