/*
 * Finds out which jaws a move opens or closes and which axes carry them. The commands are
 * attributes of posted moves, either of the move itself or, with several streams, of the moves
 * that begin at its number. Each command is resolved against the machine into jaws and axes, by
 * walking up from the jaw to the first axis. Nothing is moved here.
 */
#include <rovan/shell/material/jawchanges.h>

#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/names.h>
#include <rovan/operations/moves/begunmoves.h>

#include <algorithm>

namespace shell
{
namespace
{

using Names = JawChange::Names;
using Machine = rovan::vxRovanMachDef;

/// The axis that carries the jaw. Empty when there is none between it and the chuck.
/// @param chuck empty to look up to the top
misc::vxstring FindJawAxis(const Machine& machine, const misc::vxstring& jaw, const misc::vxstring& chuck)
{
    // Begins above the jaw, and ends at the node without a value at the top. The chuck ends the
    // search too, or the axes that move the whole chuck would be taken for those of its jaws.
    for (const auto* node = machine.GetObjectNode(jaw)->GetParent(); node->GetValue(); node = node->GetParent())
    {
        const rovan::mkdKinematicObject& object = *node->GetValue();
        if (object.GetName() == chuck)
            break;
        if (rovan::vxRovanMachDefHelper::IsAxis(object))
            return object.GetName();
    }
    return {};
}

JawChange FindJaws(const Machine& machine, const vxChuckJawsStateChangeAttribute& command)
{
    const misc::vxstring chuck = command.GetRevolvingSetId();
    JawChange change{command, {}, {}};
    // A chuck stands for all fixtures below it; without one, the command lists the jaws itself.
    for (const misc::vxstring& jaw : chuck.empty() ? command.GetJawObjects()
                                                   : rovan::vxRovanMachDefHelper::FindByName(
                                                         machine.GetNameMap(), chuck, rovan::mkdObjectType::Fixture))
    {
        const misc::vxstring axis = FindJawAxis(machine, jaw, chuck);
        // Fixtures that no axis moves within the chuck can't open or close, so they are left out.
        if (axis.empty())
            continue;
        change.jaws.push_back(jaw);
        // Two jaws on one axis add two jaws but one axis.
        if (std::ranges::find(change.axes, axis) == change.axes.end())
            change.axes.push_back(axis);
    }
    return change;
}

} // namespace

std::vector<JawChange> FindJawChanges(const Core& core, const Core::Move& move)
{
    std::vector<JawChange> changes;
    if (core.programme->streamMoves.empty() && move.GetExtendedAttributes().empty()) // as nearly all of millions
        return changes;
    const auto& streamMoves = core.programme->streamMoves;
    for (const vxEnrichedPostedMove* const posted : streamMoves.empty()
                                                        ? std::vector<const vxEnrichedPostedMove*>{&move}
                                                        : opCollection::FindBegunMoves(streamMoves, move.GetNciNr()))
        for (const auto& attribute : posted->GetExtendedAttributes())
            if (const auto* const command = dynamic_cast<const vxChuckJawsStateChangeAttribute*>(attribute.Get()))
                changes.push_back(FindJaws(*core.machine.GetMachineDefinition(), *command));
    return changes;
}

Names FindJawAxes(const Core& core, const Core::Move& move)
{
    Names axes;
    // Names are unique within a change but not across changes: two commands that use the same axis
    // put it in the list twice.
    for (const JawChange& change : FindJawChanges(core, move))
        axes.insert(axes.end(), change.axes.begin(), change.axes.end());
    return axes;
}

} // namespace shell
