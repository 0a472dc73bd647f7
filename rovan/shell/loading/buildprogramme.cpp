/*
 * Builds a programme from the operations of the host in three stages. First the whole list is
 * checked and put in order, and scripts may insert moves. Then the operations are appended one by
 * one, each with its copied data, spindles and moves; MoveTaker carries the count of toolpath
 * users from one to the next. Last comes what needs the finished list: numbering, changes by
 * scripts, RTCP settings, the check of times and the warnings. An exception can leave the
 * programme half filled.
 */
#include <rovan/shell/loading/buildprogramme.h>

#include <rovan/clif/findrtcpcommand.h>
#include <rovan/errors/vxRovanException.h>
#include <rovan/machine/scripts/MachineScripts.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/operations/moves/vxRovanMoveNumbering.h>
#include <rovan/operations/tooljobs/checktooljobs.h>
#include <rovan/shell/loading/ProgressStepper.h>
#include <rovan/shell/loading/SpindleAssignment.h>
#include <rovan/shell/loading/arctimes.h>
#include <rovan/shell/loading/buildoperation.h>
#include <rovan/shell/loading/checkequipment.h>
#include <rovan/shell/loading/initializationblocks.h>
#include <rovan/shell/loading/scriptedmoves.h>
#include <rovan/shell/loading/streamzeropoints.h>

#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>

#include <misc/core/numbertext.h>
#include <misc/messages/FillInserts.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <set>

namespace shell
{
namespace
{

using Input = vxRovanCADCAMInputOperation;
using Operations = vxRovanOperationsProgramme::Operations;
using Operation = Programme::Operation;

/// Jaws that are named, and not their chuck, close on the way to where the programme has them. Often an operation's
/// first move tells them to, and only the second takes them there. So that closes them too, unless it tells them
/// something else.
void PassJawsOn(opCollection::CoreMoves& moves)
{
    using Jaws = vxChuckJawsStateChangeAttribute;
    // There has to be a second move to pass anything on to.
    if (moves.size() < 2)
        return;
    const auto isTold = [&](const Jaws& jaws)
    {
        // Only the jaw objects are compared, not what they are told to do. So a different command
        // for the same jaws in the second move stands, and the one of the first isn't added to it.
        return std::ranges::any_of(moves[1].GetExtendedAttributes(),
                                   [&](const auto& attribute)
                                   {
                                       const auto* const other = dynamic_cast<const Jaws*>(attribute.Get());
                                       return other != nullptr && other->GetRevolvingSetId().empty() &&
                                              other->GetJawObjects() == jaws.GetJawObjects();
                                   });
    };
    for (const auto& attribute : moves[0].GetExtendedAttributes())
        if (const auto* const jaws = dynamic_cast<const Jaws*>(attribute.Get());
            jaws != nullptr && jaws->GetRevolvingSetId().empty() && !isTold(*jaws))
            moves[1].AddAttribute(attribute);
}

/// Turns the moves of the host into those of the simulation.
class MoveTaker
{
public:
    // Has to be built before the first toolpath is taken and from the same operations that are
    // taken later, for the counts of users come from them.
    MoveTaker(const Programme& programme, const Operations& operations, bool consumesInput)
        : m_isOneStream(programme.streamMoves.empty()),
          m_correctsArcs(programme.input == nullptr),
          m_consumesInput(consumesInput),
          m_numbering(programme.streamMoves)
    {
        for (const Input& input : operations)
            ++m_users[input.GetEnrichedPostedTP()];
    }

    [[nodiscard]] opCollection::CoreMoves Take(const Input::Toolpath& toolpath)
    {
        if (!toolpath)
            return {};
        // Operations can share a toolpath, and only its last user may use up the moves. With two
        // users the first call counts down to 1 and leaves them alone, the second reaches 0 and
        // may take them. The decrement stands on the left of && so that it happens whether or not
        // the input may be consumed.
        const bool isOwn = --m_users[toolpath] == 0 && m_consumesInput;
        const Input::Toolpath corrected = m_correctsArcs ? CorrectArcTimes(toolpath, isOwn) : toolpath;
        // A pointer that differs from the one given means that CorrectArcTimes made a copy. Nobody
        // else holds that one, so its moves may be used up in any case.
        return TakeReady(corrected, isOwn || corrected != toolpath);
    }

    /// With the times that its arcs need.
    [[nodiscard]] opCollection::CoreMoves TakeReady(const Input::Toolpath& toolpath, bool isOwn)
    {
        opCollection::CoreMoves moves = m_numbering.CreateMoves(*toolpath, isOwn);
        // Left out when several streams have been merged.
        if (m_isOneStream)
            PassJawsOn(moves);
        return moves;
    }

private:
    std::map<Input::Toolpath, std::size_t> m_users; ///< how many operations still need it
    bool m_isOneStream;
    bool m_correctsArcs; ///< else that was done before the streams were brought together
    bool m_consumesInput;
    opCollection::vxRovanMoveNumbering m_numbering;
};

void AnnounceBuilding(std::size_t operationCount, vxIProgressDialogHandler* progress)
{
    constexpr std::uint32_t LoadingOperations = 170;
    rovan::WriteToLog(u"vxRovanShell::UpdateInternalOperations");
    if (progress == nullptr)
        return;
    progress->Reset();
    progress->SetInfo(rovan::Messages::GetMsg(u"vxRovan", LoadingOperations));
    // Two steps for each operation in the loop of BuildOperations and one at its end: 3 operations
    // make 7. Whoever adds or removes a Step there has to change this too.
    progress->SetStepCount(static_cast<std::uint32_t>(2 * operationCount + 1));
    progress->SetPos(0);
}

/// Time-based steps need times of all moves.
void CheckTimes(Programme& programme, double warningThreshold)
{
    constexpr std::uint32_t MovesWithoutTimes = 265;
    const std::uint32_t moves = programme.operations->GetTotalMoveEntryCount();
    const std::uint32_t without = programme.operations->GetZeroTimeMoveCount();
    const auto hasEndlessMove = [](const auto& operation)
    {
        return std::ranges::any_of(operation->moves,
                                   [](const Programme::Move& move) { return !std::isfinite(move.GetTime()); });
    };
    // An infinite or NaN time makes the times invalid without a warning, because the warning below
    // counts only moves with zero time.
    programme.hasValidTimes =
        moves > 1 && without == 0 && std::ranges::none_of(programme.operations->GetOperations(), hasEndlessMove);
    // Also keeps the division below from dividing by zero when there is a single move.
    if (moves <= 1 || without == 0)
        return;
    // The first move is left out of the total. With 201 moves and 3 without time this gives 1.5
    // percent: a threshold of 2 brings the warning, a threshold of 1 doesn't. At a threshold of 0
    // it never comes, since the percentage is above 0 here.
    const double percentage = without * 100.0 / (moves - 1);
    if (warningThreshold >= percentage)
        programme.loadWarnings.push_back(
            misc::FillInserts(rovan::Messages::GetMsg(u"vxRovan", MovesWithoutTimes), {misc::ToString(percentage, 1)}));
}

/// A job that was saved brings the warnings along that it gets again here.
void LeaveOutRepeated(std::vector<misc::vxstring>& warnings)
{
    // Kept outside the lambda and captured by reference, so that copies of the predicate share it.
    // The first of equal warnings stays in its place: A, B, A becomes A, B.
    std::set<misc::vxstring> known;
    std::erase_if(warnings, [&known](const misc::vxstring& warning) { return !known.insert(warning).second; });
}

} // namespace

void BuildOperations(Programme& programme, Operations operations, const BuildOptions& options)
{
    // Comes before the progress display is touched, so a bad matrix throws without resetting it.
    std::ranges::for_each(operations, CheckTransforms);
    AnnounceBuilding(operations.size(), options.progress);
    if (operations.empty())
        throw exceptions::vxRovanException(codes::NoOperationDefined, u"No operation is defined");
    // Must precede CopyInput, which takes over the mountings in this order.
    for (Input& operation : operations)
        operation.SetMountings(PutCarriersFirst(options.machine, operation.GetMountings()));
    rovan::WriteToLog(u"vxRovanShell::before CheckInputOperationsAreEitherLegacyOrHavingToolJobs");
    vxRovanToolAssociation::CheckToolJobs(operations, options.machine);
    std::ranges::for_each(operations, CheckNames);
    std::ranges::move(CheckEquipment(operations, options.machine), std::back_inserter(programme.loadWarnings));

    // Stays empty without inserters, and the loop below tells by this where to get the moves from.
    // Otherwise it is indexed by operation.index.
    std::vector<ScriptedMoves> scripted;
    if (options.scripts != nullptr && options.scripts->HaveInserters())
        scripted = InsertMoves(*options.scripts, options.machine, programme, operations);

    ProgressStepper steps(options.progress);
    const SpindleAssignment spindles(options.machine);
    MoveTaker moves(programme, operations, options.consumesInput);
    // Holds pointers to appended operations, as previous does, so AppendOperation must leave
    // earlier ones where they are. The command is copied.
    std::vector<std::pair<const Operation*, vxCLIFRTCPCommand>> firstSettings;
    const Operation* previous = nullptr;
    for (const Input& input : operations)
    {
        Operation& operation = programme.operations->AppendOperation();
        CopyInput(input, !programme.streamMoves.empty(), operation);
        if (!programme.commonToolCounts.empty())
            operation.commonToolCount = programme.commonToolCounts[operation.index];
        // Needs the spindles, tool jobs and mountings that CopyInput has just set.
        spindles.Assign(operation);
        std::ranges::move(SpindleAssignment::DescribeUnknownNames(operation),
                          std::back_inserter(programme.loadWarnings));
        if (previous != nullptr)
            spindles.StopReplacedStocks(operation, *previous);
        previous = &operation;
        steps.Step();
        if (scripted.empty())
            operation.moves = moves.Take(input.GetEnrichedPostedTP());
        else
        {
            ScriptedMoves& own = scripted[operation.index];
            if (!own.toolpath->empty()) // else the operation gets a move that leaves the machine where it is
                operation.axisNames = own.axisNames;
            // The exchange lets go of the scripted toolpath as soon as its moves are taken, so the
            // emptiness test has to come before it. Arc times aren't corrected on this way.
            operation.moves = moves.TakeReady(std::exchange(own.toolpath, {}), true);
        }
        const vxCLIFRTCPCommand* const command = FindRTCPCommand(input.GetInitializationBlock());
        // Without moves there is no move number to which the setting could be tied.
        if (command != nullptr && !operation.moves.empty())
            firstSettings.emplace_back(&operation, *command);
        steps.Step();
    }

    programme.operations->Build();
    if (options.scripts != nullptr && options.scripts->HaveModifiers())
    {
        ChangeMoves(*options.scripts, options.machine, programme);
        // Built anew because the scripts have changed the moves since the first Build.
        programme.operations->Build();
    }
    for (const auto& [operation, command] : firstSettings) // their moves have their numbers only now
        programme.rtcpSettings[operation->moves.front().GetNciNr()] =
            misc::MakeAutoPointer<RTCPSetting>(command, vxCLIFRTCPCommandStatus());
    AddIndexedRTCPSettings(programme);
    CheckTimes(programme, options.missingTimesThreshold);
    // After CheckTimes, so that its warning is compared with the others too.
    LeaveOutRepeated(programme.loadWarnings);
    // CopyInput left these points out for merged streams.
    if (!programme.streamMoves.empty())
        for (const auto& operation : programme.operations->GetOperations())
            CollectWorkCoordinatePoints(*operation);
    steps.Step();
}

} // namespace shell
