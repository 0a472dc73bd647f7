/*
 * Keeps the stocks cut up to where the simulation stands. Follow compares the simulation's place
 * with m_reached, the place up to which cuts have been handed to the stocks, and does nothing new,
 * makes one step, or walks the simulation again from there to catch up. Cuts wait in batches, and
 * what depends on them, such as chunks, jaws and the end of the programme, comes after each whole
 * move. Handlers called on the way may start anew or move on, so methods remember m_startCount and
 * stop when it has changed.
 */
#include <rovan/verification/plugin/CutProgress.h>

#include <rovan/control/measures/partialmoves.h>
#include <rovan/control/modes/vxRovanSimulationController.h>
#include <rovan/errors/vxRovanException.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/messages/vxIProgressProcess.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/verification/plugin/followjaws.h>

#include <misc/core/Attempts.h>
#include <misc/core/numbertext.h>
#include <misc/messages/FillInserts.h>
#include <misc/messages/codes.h>

#include <algorithm>
#include <chrono>

namespace rovan
{

using opCollection::Direction;
using opCollection::MovePlace;

namespace
{

/// Moves are counted as the cuts name them: n is the end of move n, and n - 1 + f lies within it.
double CountMoves(const SimulationPosition& position)
{
    // The end of move 8 is 8, and its place at 0.4 is 7.4. CutBatches takes such numbers apart
    // again to find the move of a contact.
    const double number = position.move->GetNciNr();
    return position.completion == 1 ? number : number - 1 + position.completion;
}

/// The end of an operation is that of its last move.
SimulationPosition GetPlace(const SimulationPosition& position)
{
    // Without an operation the position comes back as it is, so callers have to check for that
    // before they use the move.
    SimulationPosition place = position;
    if (place.operation != nullptr && place.move.IsEnd())
    {
        place.move = --place.operation->moves.end();
        place.completion = 1;
    }
    return place;
}

// Lets a function run where the host expects a process with a progress dialog. What the function
// throws passes through Run.
class Process final : public vxIProgressProcess
{
public:
    using Work = std::function<void(vxIProgressDialogHandler*)>;

    explicit Process(Work work) : m_work(std::move(work)) {}
    std::int32_t Run(vxIProgressDialogHandler* handler) override
    {
        m_work(handler);
        return 0;
    }

private:
    Work m_work;
};

} // namespace

/// The simulation is catching up. Tells somebody how far it is.
class CutProgress::Walk
{
public:
    Walk(CutProgress& progress, vxIProgressDialogHandler* handler, std::uint32_t count)
        : m_progress(progress), m_handler(handler), m_count(count)
    {
        constexpr std::uint32_t Caption = 123;
        // While m_walk is set, contacts are told without the queue, warnings are kept back and the
        // end of the programme waits. It points to this object, which is why that can't be copied,
        // and the destructor clears it also when the walk throws.
        m_progress.m_walk = this;
        if (m_handler == nullptr)
            return;
        m_handler->SetCaption(Messages::GetMsg(u"vxRovan", Caption));
        m_handler->SetInfo({});
        m_handler->SetStepCount(m_count + 1);
        m_handler->SetPos(1);
    }
    Walk(const Walk&) = delete;
    Walk& operator=(const Walk&) = delete;
    ~Walk() { m_progress.m_walk = nullptr; }

    /// Another move is cut.
    void Advance()
    {
        ++m_done;
        if (m_handler == nullptr)
            return;
        // Asked at each move, before the time is looked at, so that an abort doesn't wait for the
        // next report. The walk isn't broken off here: the controller is asked to pause.
        if (m_handler->IsAborted())
            m_progress.m_simulation.GetSimulationController()->RequestPause();
        const auto now = std::chrono::steady_clock::now();
        if (now < m_nextReport)
            return;
        constexpr std::uint32_t Info = 124;
        m_nextReport = now + std::chrono::milliseconds(200);
        m_handler->SetInfo(
            misc::FillInserts(Messages::GetMsg(u"vxRovan", Info), {misc::ToString(m_done), misc::ToString(m_count)}));
        m_handler->SetPos(m_done);
    }

private:
    CutProgress& m_progress;
    vxIProgressDialogHandler* m_handler;
    std::uint32_t m_count;
    std::uint32_t m_done = 0;
    std::chrono::steady_clock::time_point m_nextReport;
};

void CutProgress::StartHere()
{
    Forget();
    const SimulationPosition position = GetPlace(m_simulation.GetPosition());
    if (position.operation == nullptr)
        return;
    m_programme = m_simulation.GetProgramme();
    Reach(position);
    // Taken after Forget, which has raised the count. If a handler starts anew during
    // BeginOperation, the count differs, and the rest is left to that newer start.
    const std::uint32_t start = m_startCount;
    BeginOperation();
    if (start == m_startCount && !IsMachineAt(m_reached)) // the host has moved it elsewhere by hand
        PlaceToolsWhereCutsEnd();
    if (start == m_startCount)
        FollowJaws(m_simulation, m_reached, [this] { m_batches.Execute(); });
}

// Raising m_startCount tells methods that are still running further up the stack that their place
// is out of date. Without a programme IsFollowing is false, and with m_spindlesOf cleared the next
// operation sends its spindle modes again, even if it is the same one.
void CutProgress::Forget()
{
    ++m_startCount;
    m_programme = nullptr;
    m_reached = {};
    m_areToolsAway = false;
    m_spindlesOf = nullptr;
    m_lostCuts.clear();
}

MovePlace CutProgress::GetLastWholeMove() const
{
    MovePlace last = m_reached;
    // With move 8 reached at 0.4, the last whole one is move 7.
    if (m_programme != nullptr && m_reached.completion != 1)
        m_programme->StepMove(last, Direction::Backward);
    return last;
}

bool CutProgress::IsFollowing() const
{
    // The programme is compared by pointer, so after a new load nothing is cut until StartHere has
    // taken it.
    return m_programme != nullptr && m_programme == m_simulation.GetProgramme() && m_stocks.GetCount() > 0;
}

bool CutProgress::IsCutUpTo(const SimulationPosition& position) const noexcept
{
    const std::uint32_t number = position.move->GetNciNr();
    const std::uint32_t reached = m_reached.move->GetNciNr();
    return number < reached || (number == reached && position.completion <= m_reached.completion);
}

/// Whether it is the next move, or a further part of the one on the way.
bool CutProgress::IsNext(const SimulationPosition& position) const noexcept
{
    // After the whole of move 8 this is move 9; after 0.4 of move 8 it is move 8 again. It doesn't
    // look at the completion, so callers ask IsCutUpTo first.
    return position.move->GetNciNr() == m_reached.move->GetNciNr() + (m_reached.completion == 1 ? 1 : 0);
}

/// Of the next move, up to where the simulation stands.
void CutProgress::CutPiece()
{
    const SimulationPosition position = GetPlace(m_simulation.GetPosition());
    // Whole moves and new operations are left to Follow, which also does what has to come after
    // them. A machine that the host has moved by hand isn't on the programme's way, so nothing is
    // cut to there.
    if (!IsFollowing() || m_walk != nullptr || position.completion == 1 || position.operation != m_reached.operation ||
        IsCutUpTo(position) || !IsNext(position) || !IsMachineAt(position))
        return;
    m_areToolsAway = false;
    CutTo(position);
}

bool CutProgress::ExecuteCuts()
{
    // First the part of a move that Follow has left uncut, so that the batch reaches the place
    // that is shown now.
    CutPiece();
    return m_batches.Execute(m_walk != nullptr);
}

void CutProgress::Follow()
{
    const SimulationPosition position = GetPlace(m_simulation.GetPosition());
    if (!IsFollowing() || position.operation == nullptr)
        return;
    // Nothing is left to cut here, as after a step back. The stocks still need the spindle modes
    // of the operation that is shown.
    if (IsCutUpTo(position))
    {
        SendSpindleModes(*position.operation);
        if (m_areToolsAway && IsMachineAt(position)) // so the programme doesn't go on from there
            PlaceToolsWhereCutsEnd();
    }
    else if (!IsNext(position))
        CatchUp(position);
    else if (position.completion == 1 || position.operation != m_reached.operation || m_batches.CutsEachPlace())
        Step(position);
    else
    {
        // A part of a move isn't cut at each position that comes by. It waits for a batch to be
        // due, and ExecuteCuts then cuts it in one piece up to the present place.
        if (m_batches.AreDue())
            ExecuteCuts(); // who watches a slow move hears at once of what it touches
        m_simulation.GetNotificationDispatcher().NotifyGougeExcessReportInvalidate();
    }
}

/// The next cut begins where the machine stands now, in this operation.
void CutProgress::PlaceTools(const opCollection::vxRovanCoreOperation& operation)
{
    SendSpindleModes(operation);
    m_stocks.ForEach([](vxRovanVerification& stock) { stock.UpdateToolFrames(); });
}

/// The same wherever the simulation stands: from there on, the next cut goes on with the programme.
void CutProgress::PlaceToolsWhereCutsEnd()
{
    m_areToolsAway = false;
    m_simulation.GetWalk().MakeDetour(
        [this]
        {
            // The detour moves the simulation to m_reached only for as long as the stocks take the
            // tools' places from the machine.
            m_simulation.GetWalk().ReturnTo(m_reached);
            PlaceTools(*m_reached.operation);
        });
}

/// Whether it stands where the programme says, and not where the host has moved it.
bool CutProgress::IsMachineAt(const SimulationPosition& position) const
{
    // A whole move has its own axis values. For a place within a move they come from the partial
    // move, which is worked out when the position doesn't bring it.
    const PartialMove part = position.completion == 1 || position.partialMove
                                 ? position.partialMove
                                 : GetMoveOnTheWay(m_simulation, position.move->GetNciNr(), position.completion);
    const Move& move = part ? *part : *position.move;
    const vxMachineKinematicsProcessor& machine = m_simulation.GetKinematicsProcessor();
    const auto& names = position.operation->axisNames.GetList();
    const auto isThere = [&](const auto& name, float value)
    { return static_cast<float>(machine.GetAxisValue(*name)) == value; };
    return std::ranges::equal(names, move.GetAxisValues(), isThere);
}

/// Whatever becomes of the cut, it isn't made again, and all that follows it is done.
void CutProgress::Step(const SimulationPosition& position)
{
    const std::uint32_t start = m_startCount;
    m_areToolsAway = false;
    misc::Attempts attempts;
    if (position.operation != m_reached.operation)
    {
        // Before BeginOperation, which reads the operation from m_reached. CutTo moves m_reached
        // on before it cuts, too, so a cut that throws isn't made a second time.
        Reach(position);
        attempts.Try([this] { BeginOperation(); }); // the tools only get to where they begin
    }
    else
        attempts.Try([&] { CutTo(position); });
    // For the last move of an operation FinishMove executes the batch whatever its size. Parts of
    // a move, below, only do so when it is due.
    if (start == m_startCount && position.completion == 1)
        attempts.Try([&] { FinishMove(position.move == --position.operation->moves.end()); });
    else if (start == m_startCount)
    {
        if (m_batches.AreDue())
            attempts.Try([this] { m_batches.Execute(m_walk != nullptr); });
        attempts.Try([this] { m_simulation.GetNotificationDispatcher().NotifyGougeExcessReportInvalidate(); });
    }
    if (start == m_startCount && m_walk != nullptr && position.completion == 1)
        m_walk->Advance();
    attempts.Finish();
}

void CutProgress::Reach(const SimulationPosition& position)
{
    m_reached = position;
    // The place is kept as move and completion alone; IsMachineAt works the partial move out again
    // when it needs one.
    m_reached.partialMove = {};
}

void CutProgress::CutTo(const SimulationPosition& position)
{
    const bool isPartial = position.completion != 1;
    const PartialMove part = !isPartial || position.partialMove
                                 ? position.partialMove
                                 : GetMoveOnTheWay(m_simulation, position.move->GetNciNr(), position.completion);
    // Has to be read before Reach overwrites it. Going from 0.4 to 0.7 of move 8 gives 0.4 done
    // and position 7.7; going on to move 9 gives 0 done and position 9.
    const double done = m_reached.move == position.move ? m_reached.completion : 0;
    Reach(position);
    SendSpindleModes(*position.operation); // the simulation may have been in another one
    CutMove({.move = isPartial ? *part : *position.move,
             .position = CountMoves(position),
             .done = done,
             .staysCut = m_batches.CutsEachPlace()});
}

void CutProgress::BeginOperation()
{
    const opCollection::vxRovanCoreOperation& operation = *m_reached.operation;
    const auto number = m_usesOperationNumbers ? operation.number : static_cast<std::uint32_t>(operation.index + 1);
    vxRovanVerification::Tools tools;
    // If two tools have the same name, the later one counts. The map points into the operation's
    // own list, and owns nothing.
    for (const vxRovanToolData& tool : operation.tools)
        tools.insert_or_assign(tool.name, &tool);
    m_stocks.CollectTools();
    SendSpindleModes(operation);
    m_stocks.ForEach([&](vxRovanVerification& stock) { stock.BeginOperation(tools, number, m_reached); });
}

void CutProgress::SendSpindleModes(const opCollection::vxRovanCoreOperation& operation)
{
    // Sends the modes only when the operation is another one than last time, as this is asked
    // before each cut. The address tells operations apart.
    if (std::exchange(m_spindlesOf, &operation) == &operation)
        return;
    m_stocks.ForEach(
        [&](vxRovanVerification& stock)
        {
            stock.SetTurningSpindleMode(
                static_cast<std::uint32_t>(operation.GetStockSpindleMode(stock.GetStockName())));
        });
}

void CutProgress::CutMove(const vxRovanVerification::Step& step)
{
    m_stocks.ForEach(
        [&](vxRovanVerification& stock)
        {
            // Counted per stock: one move that two stocks want makes 2. Phantom moves don't fill a
            // batch, but the stocks still get them.
            if (stock.IsCuttingWanted() && !step.move.IsPhantom())
                m_batches.Count();
            stock.CutMove(step);
        });
}

/// The pieces of an arc are cut together with its last one.
bool CutProgress::IsWithinArc() const
{
    // With several streams this is false also for pieces of an arc, and a batch that is due is
    // then executed between them.
    return m_reached.move->IsSubMove() && m_simulation.GetStreamMoves().empty();
}

void CutProgress::FinishMove(bool endsOperation)
{
    const std::uint32_t start = m_startCount;
    const std::uint32_t number = GetReachedNumber();
    misc::Attempts attempts;
    const auto then = [&](const auto& work)
    {
        // Checked anew before each piece of work, as any of them may call handlers. Once the start
        // or the reached move is another one, the remaining work would belong to the wrong place.
        if (start == m_startCount && number == GetReachedNumber()) // else a handler has gone on
            attempts.Try(work);
    };
    const auto execute = [this] { m_batches.Execute(m_walk != nullptr); };
    // The cuts come before all that follows, which looks at the stocks as they are after this
    // move. At the end of an operation even a small batch is made, so that its lost cuts are known
    // when NoteLostCuts asks.
    if (endsOperation || (m_batches.AreDue() && !IsWithinArc()) ||
        m_stocks.HasAny([](const vxRovanVerification& stock) { return stock.IsCutDone(); }))
        then(execute);
    if (endsOperation)
        then([this] { NoteLostCuts(); });
    then([this] { SortOutChunks(); });
    then([this] { m_simulation.GetNotificationDispatcher().NotifyGougeExcessReportInvalidate(); });
    then([&] { FollowJaws(m_simulation, m_reached, execute); });
    if (m_walk == nullptr)
        then([this] { FinishProgramme(); });
    attempts.Finish();
}

/// Those of the operation that has just ended.
void CutProgress::NoteLostCuts()
{
    // An operation is noted once, however many stocks have lost cuts. During a walk the note stays
    // in the list until CatchUp warns.
    if (m_stocks.HasAny([](const vxRovanVerification& stock) { return stock.HasLostCuts(); }))
        m_lostCuts.push_back(m_reached.operation->number);
    if (m_walk == nullptr)
        WarnOfLostCuts();
}

void CutProgress::WarnOfLostCuts()
{
    while (!m_lostCuts.empty())
    {
        // Copied and taken out before the handler hears of it: the handler may start anew, and
        // Forget then empties the list.
        const std::uint32_t operation = m_lostCuts.front();
        m_lostCuts.pop_front();
        m_simulation.GetNotificationDispatcher().NotifyWarningMessage(
            {VerificationWarning,
             u"Much of what operation " + misc::ToString(operation) +
                 u" cuts is lost between the cells in which the stock is kept. They are too large for the tip of its "
                 u"tool: smaller cells would show it."});
    }
}

/// If this was the last move.
void CutProgress::FinishProgramme()
{
    if (m_reached.completion != 1 || !m_programme->IsLastMove(m_reached.move))
        return;
    // The stocks finish their cuts before m_atEnd is told.
    m_stocks.ForEach([](vxRovanVerification& stock) { stock.CompleteSimulationCuts(); });
    m_atEnd();
}

/// Where the programme has said which chunks of a stock stay. It needn't say of which stock: any that has them is
/// meant.
void CutProgress::SortOutChunks()
{
    const auto isAsked = [](const vxRovanVerification& stock) { return stock.HasPendingChunkWork(); };
    if (!m_stocks.HasAny(isAsked))
        return;
    // The chunks depend on cuts that may still wait in the batch.
    m_batches.Execute(m_walk != nullptr);
    bool hasAnyThem = false;
    misc::Attempts ofAny;
    const auto sortOut = [&](vxRovanVerification& stock)
    {
        const auto apply = [&]
        {
            stock.ApplyKeepParts();
            hasAnyThem = true;
        };
        if (!isAsked(stock))
            return;
        if (stock.IsNamedInKeepParts())
            apply();
        else
            ofAny.Try(apply);
    };
    misc::Attempts attempts;
    attempts.Try([&] { m_stocks.ForEach(sortOut); });
    if (!hasAnyThem)
        attempts.Try([&] { ofAny.Finish(); });
    attempts.Finish();
}

void CutProgress::CutHostMove(const Move& start, const Move& move)
{
    if (!IsFollowing())
        return;
    if (!move.IsPhantom())
        CutWay(start, move);
    ExecuteCuts();
}

void CutProgress::CutWay(const Move& start, const Move& end)
{
    opCollection::vxRovanCoreOperation* const operation = m_simulation.GetPosition().operation;
    // Makes Follow bring the tools back to the end of the programme's cuts once the machine stands
    // there again.
    m_areToolsAway = true;
    const auto axisNames = opCollection::vxRovanOperationAxisCache::GetAxisNames(*operation);
    vxMachineKinematicsProcessor& machine = m_simulation.GetKinematicsProcessor();
    machine.ApplyAllAxesValues(axisNames, start.GetAxisValues(), true);
    // Between the two settings of the axes, as the stocks take the beginning of the cut from where
    // the machine stands.
    PlaceTools(*operation);
    machine.ApplyAllAxesValues(axisNames, end.GetAxisValues(), true);
    // m_reached isn't moved on, so the programme later continues where it was. The cut bears the
    // number of the last place that was reached.
    CutMove({.move = end, .position = CountMoves(m_reached), .hostStart = start});
}

void CutProgress::CatchUp(const SimulationPosition& position)
{
    // A walk goes move by move. A jump within it would begin a second walk inside the first.
    if (m_walk != nullptr)
        throw exceptions::vxRovanException(codes::PositionChangedDuringVerification,
                                           u"Tool path position changed while verification job was still in progress");
    const std::uint32_t start = m_startCount;
    m_batches.Execute(); // while the handlers hear of contacts
    const SimulationPosition now = GetPlace(m_simulation.GetPosition());
    // Telling of contacts may have moved the simulation or started anew, and the place that was
    // asked for is then out of date.
    if (start != m_startCount || IsCutUpTo(position) || now.move != position.move ||
        now.completion != position.completion)
        return; // one of them has gone on, and has been followed
    // If the target lies in the block right after the reached one, say 13 after 12, the walk runs
    // directly, without a dialog.
    const bool isShort = position.move->GetBlockNr() == m_reached.move->GetBlockNr() + 1;
    const auto walk = [&]
    {
        Process process([&](vxIProgressDialogHandler* handler) { WalkTo(position, handler); });
        if (isShort)
            process.Run(nullptr);
        else
            m_simulation.RunInternalProcess(process);
    };
    m_simulation.MakeCatchUp(walk);
    WarnOfLostCuts(); // nobody could hear it on the way
    m_simulation.GetNotificationDispatcher().NotifyGougeExcessReportInvalidate();
    // FinishMove leaves this out during a walk, so it is made up for here.
    if (start == m_startCount)
        FinishProgramme(); // which the handlers hear
}

/// When somebody ends it, the simulation stays where it has come.
void CutProgress::WalkTo(const SimulationPosition& position, vxIProgressDialogHandler* progress)
{
    const Walk walk(*this, progress, position.move->GetNciNr() - m_reached.move->GetNciNr());
    m_simulation.GetWalk().ReturnTo(m_reached);
    PlaceTools(*m_reached.operation);
    m_areToolsAway = false;
    const bool isThere = m_simulation.GetSimulationController()->LongStep(
        {.nciNr = position.move->GetNciNr(), .completion = position.completion});
    // The long step may get to the place without its last piece having been cut. A whole move goes
    // through Step, for the work that follows it; a part only needs its cut.
    if (isThere && !IsCutUpTo(position))
    {
        m_simulation.GetWalk().ReturnTo(position);
        if (position.completion == 1)
            Step(position);
        else
            CutTo(position);
    }
    // Still within the walk, so that no cut of it is left waiting when the simulation is put back.
    m_batches.Execute(true);
}

} // namespace rovan
