/*
 * Passes stock from one holder to the next when an operation changes, and watches parts that two
 * chucks hold while the moves run. WatchHeldParts records in the clamping where both chucks last
 * held a part together, and warns when one pulls away from a part that isn't cut through.
 * HandOverStock later uses that record to place the stock on its new spindle. If nothing is
 * clamped, it goes by the mountings of the two operations instead. Notifications and cuts can lead
 * the simulation elsewhere, so the position is compared again after such calls.
 */
#include <rovan/shell/material/handover.h>

#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/shell/material/RehearsedMachine.h>
#include <rovan/verification/StockCutting.h>

#include <algorithm>
#include <cmath>

namespace shell
{
namespace
{

namespace helper = rovan::vxRovanMachDefHelper;

using Mounting = vxRovanOperationDefines::Mounting;
using Operation = Core::Operation;

// An empty name means that nothing is mounted there.
misc::vxstring FindMounted(const Operation& operation, const misc::vxstring& mountPoint)
{
    const auto found = std::ranges::find(operation.mountings, mountPoint, &Mounting::mountPoint);
    return found != operation.mountings.end() ? found->object : misc::vxstring();
}

/// @param magazine empty for the machine's own
StockPieces::Part FindPart(const Core& core, const StockPieces& pieces, const misc::vxstring& magazine)
{
    return {pieces.StockUnder(magazine),
            helper::FindWorkpiece(core.machine.GetMachineDefinition()->GetNameMap(magazine))};
}

/// Handlers may hear of it, and go elsewhere.
void HandOverMounted(const Core& core, const Operation& before, StockPieces& pieces)
{
    const Operation& operation = core.GetCurrentOperation();
    // The giver is looked up in what was mounted before, the taker in what is mounted now. If a
    // mounting at "right" names "left" as its source, the stock goes from the object that was on
    // "left" to the one that is on "right" now.
    for (const Mounting& mounting : operation.mountings)
        if (!mounting.stockSource.empty() && core.position.operation == &operation)
            pieces.TransferStock(FindPart(core, pieces, FindMounted(before, mounting.stockSource)),
                                 FindPart(core, pieces, FindMounted(operation, mounting.mountPoint)));
}

/// The first one that isn't the chuck on which the component stands; empty when there is none.
misc::vxstring FindNewHolder(const Core& core, const misc::vxstring& component, const Clamping::Names& holders)
{
    // If the component has no revolving set above it, the first holder counts as the new one.
    const auto present = helper::GetRevolvingSetAbove(*core.machine.GetMachineDefinition(), component);
    const auto found = std::ranges::find_if(
        holders, [&](const misc::vxstring& holder) { return !present || holder != present->GetName(); });
    return found != holders.end() ? *found : misc::vxstring();
}

/// The stock that takes over goes with its spindle, from where both chucks have last held the other one together.
void KeepPlace(const Core& core, const opCollection::MovePlace& together, Equipment& equipment,
               const misc::vxstring& component, const misc::vxstring& stock)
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
    std::vector<Equipment::Transforms>& transforms = equipment.GetOperationTransforms();
    // The machine is set up as it was at that earlier move, with the transforms that applied in
    // that operation, because the axes may have moved on since.
    const RehearsedMachine machine(core, *together.operation, *together.move, transforms.at(together.operation->index));
    // The component's place as seen from the carrier. With the carrier at 500 and the component at
    // 620 along the same line, this is 120, and it holds wherever the spindle travels afterwards.
    const auto place =
        RehearsedMachine::Matrix::Multiply(machine.GetPlace(carrier).GetInverse(), machine.GetPlace(component));
    // Later operations get the same place, or the stock would jump back when the next one begins.
    // Earlier ones keep theirs, as the stock wasn't handed over yet.
    for (std::size_t index = core.GetCurrentOperation().index; index < transforms.size(); ++index)
        transforms[index].insert_or_assign(carrier, place);
}

void HandOverClamped(const Core& core, Operation& before, Equipment& equipment, Clamping& clamping, StockPieces& pieces)
{
    constexpr std::uint32_t Separated = 2;
    const Operation& operation = core.GetCurrentOperation();
    // Goes through a copy, since the end of the loop changes the clamping that it reads from.
    for (const auto& [component, holders] : std::map(clamping.GetHolders()))
    {
        // A transfer or a removal in the round before may have led to another operation, and then
        // the remaining parts are no longer this one's business.
        if (core.position.operation != &operation)
            return;
        const rovan::VerifiedStock* const stock = core.verification->FindStock(component);
        if (stock == nullptr || stock->GetState() < Separated)
            continue;
        const misc::vxstring holder = FindNewHolder(core, component, holders);
        // Without exactly two holders, one of them new, nobody takes the piece over, so what was
        // cut off is removed instead.
        if (holders.size() != 2 || holder.empty())
        {
            pieces.CutOffComponent(component, holders.front());
            pieces.DetachCutOffComponent(operation, component);
            continue;
        }
        if (!pieces.IsCutBetween(component, holders.front(), holders.back()))
            continue; // both still hold the same piece
        const misc::vxstring target = pieces.StockUnder(holder);
        // Even after a successful transfer the place and the clamping are left alone if the
        // simulation has gone to another operation meanwhile.
        if (!pieces.TransferStock({component, pieces.FindWorkpieceBelow(component)},
                                  {target, pieces.FindWorkpieceBelow(target)}) ||
            core.position.operation != &operation)
            continue;
        const auto grip = clamping.GetGrips().find(component);
        // Stands in when no grip was recorded for the component: the last move of the operation
        // before, which must therefore have moves.
        const opCollection::MovePlace end = {&before, --before.moves.end()};
        KeepPlace(core, grip != clamping.GetGrips().end() ? grip->second.together : end, equipment, component, target);
        clamping.ReleaseClampHolder(holder);
        clamping.AddClampHolder(target, holder);
    }
}

/// Stocks are handed over once, where the verification has cut all that came before: neither on the way there, nor when
/// the simulation comes again. It may have jumped, so what counts is the operation before in the programme.
/// @returns null elsewhere
Operation* FindGivingOperation(const Core& core)
{
    // The first operation has none before it that could give something.
    const std::size_t index = core.GetCurrentOperation().index;
    if (index == 0 || core.verification == nullptr || !core.verification->IsEnabled())
        return nullptr;
    Operation* const before = core.programme->operations->GetOperationAt(index - 1);
    // Equality is needed here. If the operation before ends with number 120 and the verification
    // has come to 118, cuts are still open and nothing is handed over; the same goes for a
    // verification that is already past 120.
    return core.verification->GetLastVerifiedNciNr() == before->moves.back().GetNciNr() ? before : nullptr;
}

/// @returns what two chucks hold, where one of them has just gone away
Clamping::Names FollowGrips(const Core& core, Clamping& clamping, const StockPieces& pieces)
{
    constexpr double Millimetre = 1; // so far it may pull on purpose
    const auto most = static_cast<float>(
        Millimetre * measures::GetScaleFactor(measures::vxUnitsFactory::Metric, core.machine.GetUnits()));
    Clamping::Names left;
    std::map<misc::vxstring, Clamping::Grip> grips;
    for (const auto& [component, holders] : clamping.GetHolders())
    {
        const auto distance = holders.size() == 2 ? pieces.FindDistance(component, holders.front(), holders.back())
                                                  : std::optional<float>();
        if (!distance)
            continue;
        const auto known = clamping.GetGrips().find(component);
        // The distance at first sight stays the reference for as long as the grip is known, so
        // small shifts add up instead of being forgiven one by one.
        Clamping::Grip grip =
            known != clamping.GetGrips().end() ? known->second : Clamping::Grip{*distance, core.position};
        // With a limit of 1 and a first distance of 100, 100.6 still counts as together and moves
        // the recorded place on. At 101.2 the component is reported and the recorded place stays
        // at the move before. If it comes back to 100.5, isApart remains set, so it is neither
        // reported again nor taken as together.
        const bool isApart = std::abs(*distance - grip.distance) > most;
        if (!isApart && !grip.isApart)
            grip.together = core.position;
        else if (!std::exchange(grip.isApart, true))
            left.push_back(component);
        grips.emplace(component, grip);
    }
    // Replacing the whole map also forgets components that two chucks no longer hold or whose
    // distance isn't known, so a later grip starts with a new reference.
    clamping.GetGrips() = std::move(grips);
    return left;
}

} // namespace

bool WatchHeldParts(const Core& core, Clamping& clamping, const StockPieces& pieces,
                    const std::function<void()>& executeCuts)
{
    if (clamping.GetHolders().empty())
        return true;
    const Clamping::Names left = FollowGrips(core, clamping, pieces);
    if (left.empty())
        return true;
    // Holding on to the programme keeps it alive, so a new one can't turn up at the same address
    // and pass for it in the comparison below.
    const std::shared_ptr<const Programme> programme = core.programme;
    const auto isThere = [&, move = core.position.move]
    { return core.programme == programme && core.position.move == move; };
    // Whether a part is cut through can be asked only after the cuts up to this move are done.
    // This may also change the position or the clamping, hence the check in the loop.
    executeCuts();
    for (const misc::vxstring& component : left)
    {
        const auto held = clamping.GetHolders().find(component);
        if (!isThere() || held == clamping.GetHolders().end())
            return false;
        // A copy, so that the names stay valid whatever LoseHold does to the entry.
        const Clamping::Names holders = held->second;
        if (pieces.IsCutBetween(component, holders.front(), holders.back()))
            continue; // the next operation hands it over
        const misc::vxstring holder = FindNewHolder(core, component, holders);
        clamping.LoseHold(component, holder);
        core.dispatcher.NotifyWarningMessage({rovan::VerificationWarning,
                                              u"\"" + holder + u"\" pulls at \"" + component +
                                                  u"\", which isn't cut off and stays in the other chuck."});
    }
    return isThere();
}

void HandOverStock(Core& core, Equipment& equipment, Clamping& clamping, StockPieces& pieces)
{
    Operation* const before = FindGivingOperation(core);
    if (before == nullptr || core.dispatcher.GetActiveLevel()->empty())
        return;
    if (clamping.GetHolders().empty())
        HandOverMounted(core, *before, pieces);
    else
        HandOverClamped(core, *before, equipment, clamping, pieces);
}

} // namespace shell
