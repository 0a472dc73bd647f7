/*
 * Moves the cut stock from the operation before to the current one. HandOverStock asks
 * FindGivingOperation whether this is the moment, then takes one of two ways. With no clamp
 * holders recorded, the mountings' stock sources say what goes where; otherwise the clamping does,
 * and a component can also be cut off instead of handed over. A transfer can make handlers go to
 * another operation, so both ways check that the operation they began with is still the current
 * one.
 */
#include <rovan/shell/material/StockHandOver.h>

#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/shell/material/RehearsedMachine.h>
#include <rovan/verification/StockCutting.h>

#include <algorithm>

namespace shell
{
namespace
{

namespace helper = rovan::vxRovanMachDefHelper;

using Mounting = vxRovanOperationDefines::Mounting;
using Operation = Core::Operation;

misc::vxstring FindMounted(const Operation& operation, const misc::vxstring& mountPoint)
{
    // An empty name, when nothing is mounted there, later stands for the machine's own part.
    const auto found = std::ranges::find(operation.mountings, mountPoint, &Mounting::mountPoint);
    return found != operation.mountings.end() ? found->object : misc::vxstring();
}

/// @param magazine empty for the machine's own
StockTransfer::Part FindPart(const Core& core, const StockTransfer& transfer, const misc::vxstring& magazine)
{
    return {transfer.StockUnder(magazine),
            helper::FindWorkpiece(core.machine.GetMachineDefinition()->GetNameMap(magazine))};
}

/// Handlers may hear of a transfer, and go elsewhere.
void HandOverMounted(const Core& core, const Operation& before, StockTransfer& transfer)
{
    // If A was on P1 before and this operation mounts B on P2 with P1 as stock source, A's stock
    // goes to B. Once handlers have left the operation, the remaining mountings are skipped.
    const Operation& operation = core.GetCurrentOperation();
    for (const Mounting& mounting : operation.mountings)
        if (!mounting.stockSource.empty() && core.position.operation == &operation)
            transfer.TransferStock(FindPart(core, transfer, FindMounted(before, mounting.stockSource)),
                                   FindPart(core, transfer, FindMounted(operation, mounting.mountPoint)));
}

/// The first one that isn't the chuck on which the component stands; empty when there is none.
misc::vxstring FindNewHolder(const Core& core, const misc::vxstring& component, const Clamping::Names& holders)
{
    const auto present = helper::GetRevolvingSetAbove(*core.machine.GetMachineDefinition(), component);
    // With the component on S1 and holders S1 and S2 this gives S2; when no chuck was found, the
    // first holder.
    const auto found = std::ranges::find_if(
        holders, [&](const misc::vxstring& holder) { return !present || holder != present->GetName(); });
    return found != holders.end() ? *found : misc::vxstring();
}

/// The stock that takes over stands where the other one did, from now on.
void KeepPlace(const Core& core, const Operation& before, Equipment& equipment, const misc::vxstring& component,
               const misc::vxstring& stock)
{
    constexpr rovan::mkdObjectTypes Movable =
        rovan::mkdObjectType::CoordinateTransform | rovan::mkdObjectType::MountAdapter;
    const auto parent = helper::GetParent(*core.machine.GetMachineDefinition(), stock);
    if (!parent || !Movable.Contains(parent->GetType()))
    {
        rovan::WriteToLog(u"This stock stays where the machine has it, since no transform carries it: " + stock);
        return;
    }
    const misc::vxstring& carrier = parent->GetName();
    const Operation& operation = core.GetCurrentOperation();
    std::vector<Equipment::Transforms>& transforms = equipment.GetOperationTransforms();
    // The place comes from the last move before and the first move now, each with its own
    // mountings and transforms.
    const RehearsedMachine end(core, before, before.moves.back(), transforms.at(before.index));
    const RehearsedMachine start(core, operation, operation.moves.front(), transforms.at(operation.index));
    // This is the place relative to the carrier: with the component left at Z 500 and the carrier
    // starting at Z 300, the carrier gets a move of 200.
    const auto place =
        RehearsedMachine::Matrix::Multiply(start.GetPlace(carrier).GetInverse(), end.GetPlace(component));
    // Earlier operations keep their transforms: with 5 operations and this one at index 2, entries
    // 2, 3 and 4 change.
    for (std::size_t index = operation.index; index < transforms.size(); ++index)
        transforms[index].insert_or_assign(carrier, place);
}

void HandOverClamped(const Core& core, const Operation& before, Equipment& equipment, Clamping& clamping,
                     StockTransfer& transfer)
{
    constexpr std::uint32_t Separated = 2;
    const Operation& operation = core.GetCurrentOperation();
    // Goes through a copy, since the holders change at the end of the loop.
    for (const auto& [component, holders] : std::map(clamping.GetHolders()))
    {
        if (core.position.operation != &operation)
            return;
        const rovan::VerifiedStock* const stock = core.verification->FindStock(component);
        if (stock == nullptr || stock->GetState() < Separated)
            continue;
        const misc::vxstring holder = FindNewHolder(core, component, holders);
        // A hand-over needs exactly two holders, one of them new. Otherwise the component is cut
        // off and detached.
        if (holders.size() != 2 || holder.empty())
        {
            transfer.CutOffComponent(component, holders.front());
            transfer.DetachCutOffComponent(operation, component);
            continue;
        }
        if (!transfer.IsCutBetween(component, holders.front(), holders.back()))
            continue; // both still hold the same piece
        const misc::vxstring target = transfer.StockUnder(holder);
        transfer.TransferStock({component, transfer.FindWorkpieceBelow(component)},
                               {target, transfer.FindWorkpieceBelow(target)});
        // Without a received stock the clamping and the transforms stay as they were.
        if (core.position.operation != &operation || !transfer.HasReceived(target))
            continue;
        // From now on the new holder counts for the target, no longer for the component.
        clamping.ReleaseClampHolder(holder);
        clamping.AddClampHolder(target, holder);
        KeepPlace(core, before, equipment, component, target);
    }
}

/// Stocks are handed over once, where the verification has cut all that came before: neither on the way there, nor when
/// the simulation comes again. It may have jumped, so what counts is the operation before in the programme.
/// @returns null elsewhere
const Operation* FindGivingOperation(const Core& core)
{
    const std::size_t index = core.GetCurrentOperation().index;
    if (index == 0 || core.verification == nullptr || !core.verification->IsEnabled())
        return nullptr;
    const Operation* const before = core.programme->operations->GetOperationAt(index - 1);
    // If the operation before ends at number 120, a verification that last checked 120 gives that
    // operation; one at 95 gives null.
    return core.verification->GetLastVerifiedNciNr() == before->moves.back().GetNciNr() ? before : nullptr;
}

} // namespace

void HandOverStock(Core& core, Equipment& equipment, Clamping& clamping, StockTransfer& transfer)
{
    const Operation* const before = FindGivingOperation(core);
    if (before == nullptr || core.dispatcher.GetActiveLevel()->empty())
        return;
    // A single recorded holder is enough for the clamped way; the stock sources of the mountings
    // are then ignored.
    if (clamping.GetHolders().empty())
        HandOverMounted(core, *before, transfer);
    else
        HandOverClamped(core, *before, equipment, clamping, transfer);
}

} // namespace shell
