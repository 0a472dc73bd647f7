/*
 * Keeps one stock in step with the programme: it readies a verifier with the stock, the target and
 * the tool parts that count, hands it move after move, and puts the result into the machine's
 * views. Initialize has to succeed before anything is cut; then BeginOperation sends the tools,
 * CutMove adds cuts and ExecuteCuts collects what they touched. m_isActive decides whether cuts,
 * reports and chunks are worked on, and StopOnFailure clears it when work fails. m_isShown and
 * m_replacesMesh settle whether the machine shows the cut shape.
 */
#include <rovan/verification/stock/vxRovanVerification.h>

#include <rovan/control/vxRovanSimulationTimings.h>
#include <rovan/errors/currenterror.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/operations/input/vxRovanOperationDefines.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>
#include <rovan/verification/precision/vxRovanVerificationPrecisionAutoAdjuster.h>
#include <rovan/verification/stock/nearestonmesh.h>
#include <rovan/verification/stock/preparing.h>
#include <rovan/verification/stock/turns.h>
#include <rovan/verification/stock/vxRovanVerifierNotificationHandler.h>
#include <rovan/verification/stock/vxRovanVerifierProgressHandlerImpl.h>

#include <cadcam/tools/queries/vxToolTypes.h>

#include <misc/core/Attempts.h>
#include <misc/core/ValueScope.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <utility>

namespace rovan
{
namespace
{

vxRovanVerifier::Parts GetParts(std::uint32_t mask)
{
    return {.edge = (mask & vxRovanVerification::Edge) != 0,
            .nonCuttingEdge = (mask & vxRovanVerification::NonCuttingEdge) != 0,
            .arbor = (mask & vxRovanVerification::Arbor) != 0,
            .holder = (mask & vxRovanVerification::Holder) != 0};
}

/// Whether the current operation moves rotary axes at all.
bool MayTurn(VerifiedSimulation& simulation)
{
    // Without an operation nothing is known of its axes, so they are taken to turn.
    const auto* const operation = simulation.GetPosition().operation;
    return operation == nullptr || !simulation.GetAxisCache()
                                        .GetRotaryAxisIndices(*operation, *operation, simulation.GetMachineDefinition())
                                        .empty();
}

// The opposite of GetParts. Prepare uses it to read back the parts that the verifier has in the
// end; bits beyond these four don't survive.
std::uint32_t GetMask(const vxRovanVerifier::Parts& parts)
{
    using Stock = vxRovanVerification;
    return (parts.edge ? Stock::Edge : 0U) | (parts.nonCuttingEdge ? Stock::NonCuttingEdge : 0U) |
           (parts.arbor ? Stock::Arbor : 0U) | (parts.holder ? Stock::Holder : 0U);
}

/// Counts as cutting while it lives.
class [[nodiscard]] CuttingTime
{
public:
    explicit CuttingTime(vxRovanSimulationTimings& timings) noexcept : m_timings(timings) { m_timings.StartCutting(); }
    CuttingTime(const CuttingTime&) = delete;
    CuttingTime& operator=(const CuttingTime&) = delete;
    ~CuttingTime() { m_timings.StopCutting(); }

private:
    vxRovanSimulationTimings& m_timings;
};

constexpr std::uint32_t PreparingStock = 161;
constexpr std::uint32_t PreparingTarget = 162;

/// Of a length that can be worked with; nothing for a way that leads nowhere.
std::optional<vxRovanVerification::Point> FindDirection(const vxRovanVerification::Point& way)
{
    // Divides by the largest component, not by the length: (0, -4, 2) becomes (0, -1, 0.5). A way
    // of zeros gives 0 / 0, which is no finite number and is turned down, as is an infinite one.
    const float longest = std::max({std::abs(way.x), std::abs(way.y), std::abs(way.z)});
    const vxRovanVerification::Point direction{way.x / longest, way.y / longest, way.z / longest};
    const bool leadsSomewhere = std::isfinite(direction.x) && std::isfinite(direction.y) && std::isfinite(direction.z);
    return leadsSomewhere ? std::optional(direction) : std::nullopt;
}

/// @returns an error whose reason is the one that is being handled
misc::vxException Explain(const misc::vxstring& consequence)
{
    // Only works while an error is being handled, as in a catch block; the new error keeps the
    // code of that one.
    const misc::vxException reason = exceptions::GetCurrentError();
    return {reason.GetErrorCode(), consequence, &reason};
}

/// Shows the stock again in our own views.
class ViewNotifier final : public VerifierUtil::RedrawNotifier
{
public:
    explicit ViewNotifier(VerifiedSimulation& simulation) : m_simulation(simulation) {}
    void RequestRedraw() override { m_simulation.FlushGraphUpdates(); }

private:
    VerifiedSimulation& m_simulation;
};

} // namespace

// The cutter, the chunk and the deviations are given the verifier while they are built, so
// m_verifier must be declared before them in the class.
vxRovanVerification::vxRovanVerification(VerifiedSimulation& simulation, const TargetGroup& group, std::uint32_t index)
    : m_simulation(simulation),
      m_group(group),
      m_index(index),
      m_verifier(misc::MakeAutoPointer<ViewNotifier>(simulation)),
      m_cutter(simulation, *m_verifier),
      m_chunk(simulation, group, index, *m_verifier),
      m_deviations(simulation, group, index, *m_verifier)
{
    const VerifiedSimulation::Tolerances tolerances = simulation.GetTolerances();
    m_deviations.threshold = static_cast<float>(std::abs(tolerances.collision));
    m_deviations.offset = static_cast<float>(tolerances.targetOffset);
    m_verifier->SetDrawMode(m_drawMode);
    if (!simulation.GetCollisionDetectionParameters().IsCollisionColoringEnabled())
        m_verifier->SetCollisionColoring(false, false, false);
    m_verifier->SetNotificationHandler(
        misc::MakeAutoPointer<vxRovanVerifierNotificationHandler>(simulation.GetNotificationDispatcher()));
}

vxRovanVerification::~vxRovanVerification()
{
    if (m_precisionAdjuster)
        m_precisionAdjuster->ShowInfoSheet(false);
    // The handle may belong to another by now. It is only taken back when it is still this one, so
    // that the stock keeps no pointer to what is gone.
    if (m_group.stock && m_group.stock->GetStockHandle() == this)
        m_group.stock->SetStockHandle(nullptr);
}

const misc::vxstring& vxRovanVerification::GetStockName() const
{
    // Returned by reference, so without a stock it needs an empty name that outlives the call.
    return m_group.stock ? m_group.stock->GetName() : opCollection::GetEmptyString();
}

misc::vxstring vxRovanVerification::GetWorkpieceName() const
{
    return m_group.workpiece ? m_group.workpiece->GetName() : misc::vxstring();
}

/// The programme goes on. So when this stock was being cut, the error also has to tell what that means, and what was
/// touched before is told all the same.
template <class Function>
auto vxRovanVerification::StopOnFailure(Function work)
{
    try
    {
        return work();
    }
    catch (...)
    {
        // Calls can nest: JoinPieces calls ExecuteCuts inside CutMove. The inner one clears
        // m_isActive and explains the error; the outer one finds it cleared and passes the error
        // on as it is, so that it is explained once.
        const bool wasActive = std::exchange(m_isActive, false);
        m_hasFailed = true;
        // Runs in an attempt of its own, so that a second failure doesn't hide the first.
        if (wasActive)
            misc::Attempts().Try([this] { NoteRecords(); });
        Stop();
        if (!wasActive)
            throw;
        throw Explain(u"From here on, this stock isn't cut, and what tools touch of it isn't found: " + GetStockName());
    }
}

void vxRovanVerification::Initialize(Start start)
{
    // Inactive until all is ready: the early returns below leave it so, and StopOnFailure passes
    // an error from preparing on as it is, without telling of cuts that stop.
    const bool wasActive = std::exchange(m_isActive, false);
    m_hasFailed = false;
    m_records.clear();
    if (!m_group.stock)
        return;
    // WithoutStock is for a verifier that already has one, as Update may find it; then no uncut
    // stock is looked for.
    if (start != Start::WithoutStock)
    {
        m_uncutStock = FindUncutStock(m_simulation, m_group);
        if (!m_uncutStock.Exists())
            return;
    }
    StopOnFailure(
        [&]
        {
            if (!wasActive)
                m_verifier->ResetCutState(-1);
            if (start == Start::Anew)
                m_cutter.ForgetAdditions();
            UpdateToolFrames();
            Prepare(start);
        });

    // PassStockHandle reads m_isActive, which therefore has to be set first. A verifier that got
    // no stock leaves this one inactive.
    m_isActive = m_verifier->HasStock();
    PassStockHandle();
    const mmedia::vxAppearance& appearance = m_group.stock->GetAppearance();
    SetStockColor(appearance.GetColor(), appearance.GetTransparency());
    m_isStockInMachine = StandsInMachine();
    if (start != Start::KeepCuts && m_isStockInMachine)
        m_simulation.GetShownStocks().UpdateStockGraphics(*m_group.stock);
}

/// Tells the verifier all that it has to know before it cuts.
void vxRovanVerification::Prepare(Start start)
{
    m_verifier->SetLogger(GetApplicationLogger());
    SendParts();
    TellSafetyDistances(m_simulation, *m_verifier);
    if (!m_hostString.empty())
        m_verifier->SetHostString(m_hostString);
    constexpr std::uint32_t generalModel = 3;
    if (start == Start::Anew && m_precisionAdjuster)
        m_verifier->SetPrecision(m_precisionAdjuster->AdjustPrecision(m_verifier->GetPrecision(),
                                                                      m_verifier->GetWorkpieceModel() == generalModel));
    if (start == Start::Anew)
        m_verifier->SetDrawMode(m_drawMode);
    m_simulation.GetNotificationDispatcher().NotifyVerificationStarted(m_verifier.Get(), m_index); // the last word
    // Whoever was just told may have changed the verifier's settings, so they are read back here
    // instead of being sent again.
    m_drawMode = m_verifier->GetDrawMode();
    m_cutPartsMask = GetMask(m_verifier->GetToolPartFlagsA());
    m_checkedPartsMask = GetMask(m_verifier->GetToolPartFlagsB());

    // With KeepCuts and WithoutStock, the verifier goes on with the stock that it holds.
    if (start == Start::Anew)
    {
        TellJob(PreparingStock);
        TellStock(m_simulation, m_group, m_uncutStock, *m_verifier);
    }
    if (start != Start::KeepCuts)
    {
        UpdateTurningAxis();
        TellJob(PreparingTarget);
        m_hasTarget = TellTarget(m_simulation, m_group, *m_verifier);
    }
    TellDeviationColors(m_simulation, *m_verifier);
    m_verifier->SetDeviationOffset(static_cast<float>(m_simulation.GetTolerances().targetOffset));
}

/// What takes long is told to whoever waits.
void vxRovanVerification::TellJob(std::uint32_t text) const
{
    if (m_progress != nullptr)
        m_progress->SetInfo(Messages::GetMsg(u"vxRovan", text));
}

void vxRovanVerification::Reinitialize(bool keepsCuts, vxIProgressDialogHandler* progress)
{
    const vxRovanVerifierProgressHandlerImpl listening(*m_verifier, progress);
    const misc::ValueScope told(m_progress, progress);
    // Cuts can only be kept where there are some to go on with: an inactive stock starts anew even
    // if keepsCuts is set.
    if (m_isActive && keepsCuts)
        return Initialize(Start::KeepCuts);
    if (m_isActive)
        m_verifier->StopCutting();
    Initialize(Start::Anew);
    if (listening.HasStopped())
        Stop(); // the verifier has no stock, or still the old one
}

void vxRovanVerification::Release()
{
    Stop();
    m_verifier->StopCutting();
    if (m_precisionAdjuster)
        m_precisionAdjuster->ShowInfoSheet(false);
}

void vxRovanVerification::ResetForRestart()
{
    Stop();
}

/// The machine shows the stock as it was, and nothing is cut.
void vxRovanVerification::Stop()
{
    SetStockColorOverride(false, nullptr);
    m_chunk.PutBack();
    m_isActive = false;
    m_replacesMesh = false;
    if (!m_group.stock)
        return;
    if (m_group.stock->GetStockHandle() == this)
        m_group.stock->SetStockHandle(nullptr);
    m_simulation.GetShownStocks().ShowUncutStock(*m_group.stock);
}

bool vxRovanVerification::StandsInMachine() const
{
    return m_simulation.GetMachineDefinition().ContainsObjectInTree(GetStockName(), {});
}

void vxRovanVerification::UpdateStockPresence()
{
    if (!m_isActive)
        return;
    const bool isInMachine = StandsInMachine();
    // The new state is noted in any case, but only a stock that has just come into the machine
    // needs its picture renewed.
    if (std::exchange(m_isStockInMachine, isInMachine) == isInMachine || !isInMachine)
        return;
    ShowReplacedMesh();
    m_simulation.GetShownStocks().UpdateStockGraphics(*m_group.stock);
}

/// Whoever has it draws the stock, and looks after its contacts with tools.
void vxRovanVerification::PassStockHandle()
{
    m_group.stock->SetStockHandle(m_isActive && m_isShown ? this : nullptr);
}

void vxRovanVerification::SetShown(bool isShown)
{
    // Noted even while inactive, since Initialize later passes the handle by it.
    if (std::exchange(m_isShown, isShown) == isShown || !m_isActive)
        return;
    ShownStocks& stocks = m_simulation.GetShownStocks();
    const mkdStockGeometry& stock = *m_group.stock;
    PassStockHandle();
    if (!isShown)
    {
        // Asked before the uncut stock is shown, after which the difference would be lost. If the
        // machine had another mesh than the uncut one, the cut mesh has to come back once the
        // stock is seen again.
        m_replacesMesh = m_replacesMesh || stocks.GetUncutMesh(stock) != stock.GetMesh();
        stocks.ShowUncutStock(stock);
    }
    ShowReplacedMesh();
    if (m_isStockInMachine)
        stocks.UpdateStockGraphics(stock);
}

/// Once it is seen again. Checks begin with the machine's mesh, which mustn't be smaller than what is left.
void vxRovanVerification::ShowReplacedMesh()
{
    // The flag is cleared last: while the stock is hidden or outside the machine it stays set, and
    // waits for SetShown or UpdateStockPresence.
    if (!m_isShown || !m_isStockInMachine || !std::exchange(m_replacesMesh, false))
        return;
    m_simulation.GetShownStocks().ShowCutStock(*m_group.stock, GetMesh());
}

void vxRovanVerification::BeginOperation(const Tools& tools, std::uint32_t number, const SimulationPosition& position)
{
    StopOnFailure(
        [&]
        {
            m_verifier->EndPieces(true); // it may go on elsewhere
            m_tools.Send(*m_verifier,
                         tools,
                         m_simulation.GetPosition().operation,
                         GetStockName(),
                         m_simulation.GetMachineDefinition());
            m_verifier->SetOperation(number);
            UpdateToolFrames();
            if (m_isStockInMachine)
                UpdateTurningAxis();
            m_keptParts.BeginOperation();
            // The operation may be entered part way through a move; a completion other than 1
            // counts as partial here, like IsPartial in CutMove.
            m_keptParts.Note(m_simulation, *position.move, position.completion != 1, GetStockName());
        });
}

void vxRovanVerification::CutMove(Step step)
{
    if (!IsCuttingWanted())
        return;
    StopOnFailure(
        [&]
        {
            m_keptParts.Note(m_simulation, step.move, step.move.IsPartial(), GetStockName());
            // Comes before FollowTurns, which reads step.done: a joined move starts again from 0
            // and needs its turns noted from there. Only then do the tools follow to the end.
            JoinPieces(step);
            FollowTurns(step);
            UpdateToolFrames();
            // After a phantom move the tools have followed the stock, but nothing was cut.
            if (!step.move.IsPhantom())
                Cut(step);
        });
}

/// A move that was cut in pieces is cut anew as a whole: so it leaves the same and touches the same as in one go. The
/// tools remember where they were when it began, and the verifier what the stock was like.
void vxRovanVerification::JoinPieces(Step& step)
{
    // Take a move cut up to 0.4, 0.7 and 1: the first piece keeps the start and opens the pieces,
    // the second is cut as it comes, and the last takes both back and is cut from 0 to 1. If the
    // verifier can't take them back, the last one goes on from 0.7.
    const bool isFirst = step.done == 0; // of its move; a whole one is also the last
    const bool isLast = step.position == step.move.GetNciNr();
    if (step.hostStart || step.staysCut)
        m_verifier->EndPieces(true); // this move can't be taken back with them
    else if (isFirst && !isLast)
    {
        ExecuteCuts(); // nor can those before it
        m_tools.KeepStart();
        m_verifier->BeginPieces();
    }
    else if (isLast && !isFirst && m_verifier->EndPieces(false))
    {
        m_tools.ReturnToStart();
        step.done = 0;
    }
}

/// Has the cut go round where axes turn.
void vxRovanVerification::FollowTurns(const Step& step)
{
    if (!MayTurn(m_simulation))
        return;
    const bool isTurning = m_verifier->GetTurningSpindleMode() == 1;
    const auto follow = [&](const opCollection::MovePlace& previous, const opCollection::MovePlace& next)
    {
        NoteTurns(
            m_simulation,
            previous,
            next,
            step.move,
            step.done,
            [this] { return GetStockPlace(); },
            isTurning,
            m_verifier->GetTolerance(),
            m_tools);
    };
    if (step.hostStart)
    {
        opCollection::vxRovanCoreOperation* const operation = m_simulation.GetPosition().operation;
        // The two places point into this list, so it has to outlive the call to follow.
        opCollection::CoreMoves moves;
        moves.push_back(*step.hostStart);
        moves.push_back(step.move);
        return follow({operation, moves.begin()}, {operation, moves.GetPosition(1)});
    }
    const opCollection::MovePlace next = m_simulation.GetProgramme()->GetMoveByNciNumber(step.move.GetNciNr());
    opCollection::MovePlace previous = next;
    // Goes back to the last move with axis values: if move 6 has none, move 7 starts from move 5.
    // Where the operation has no such move before this one, there is no start to go round from,
    // and nothing is noted.
    do
    {
        if (previous.move == next.operation->moves.begin())
            return;
        --previous.move;
    } while (previous.move->GetAxisValues().empty()); // the machine stood still
    follow(previous, next);
}

mkdKinematicObject::Matrix vxRovanVerification::GetStockPlace() const
{
    // While the spindle runs, its own angle doesn't matter to the cuts, so the stock's place is
    // taken on the spindle and not from its transform.
    return m_verifier->GetTurningSpindleMode() == 1 ? GetPlaceOnSpindle(m_simulation, *m_group.stock)
                                                    : m_group.stock->GetTransform();
}

void vxRovanVerification::UpdateToolFrames()
{
    m_tools.Follow(GetStockPlace());
}

void vxRovanVerification::Cut(const Step& step)
{
    ReleaseChunk();
    // NoteRecords only counts its time as cutting when this is set.
    m_hasNewCuts = true;
    CheckTurning();
    if (!IsWithdrawing(step))
        return m_cutter.Cut(step, *m_group.stock, m_tools);
    const vxRovanVerifier::Parts parts = m_verifier->GetToolPartFlagsA(); // the host may have chosen them
    vxRovanVerifier::Parts others = parts;
    others.edge = false;
    m_verifier->SetCutParts(others);
    // The parts go back even when the cut fails, and only then does Finish pass the failure on.
    // Otherwise the verifier would be left without the edge among its cut parts.
    misc::Attempts attempts;
    attempts.Try([&] { m_cutter.Cut(step, *m_group.stock, m_tools); });
    m_verifier->SetCutParts(parts);
    attempts.Finish();
}

/// Verifiers turn a stock about a line along one of its coordinates. About any other one it would get a wrong shape.
void vxRovanVerification::CheckTurning() const
{
    constexpr float MostMiss = 10; // in tolerances of the verifier, which is a fifth of a cell
    // With a tolerance of 0.02 the axis may miss by 0.2, which is two cells; beyond that the move
    // fails, and StopOnFailure ends the cutting of this stock.
    if (m_verifier->GetTurningSpindleMode() == 1 && m_axisMiss > MostMiss * m_verifier->GetTolerance())
        throw misc::vxException(0,
                                u"A stock that turns can only be cut when its spindle's axis is parallel to one of its "
                                u"coordinates: " +
                                    GetStockName());
}

/// A tool that is taken out upwards cuts nothing on its way. Where stocks are cut from above, that is always so.
bool vxRovanVerification::IsWithdrawing(const Step& step) const
{
    constexpr std::uint32_t modelFromAbove = 1;
    // Only rapid moves count: a feed move upwards still cuts with the parts as they are set, and
    // so does any move in the other models.
    return step.move.IsRapid() && m_tools.HasRisen() && m_verifier->GetWorkpieceModel() == modelFromAbove;
}

void vxRovanVerification::ExecuteCuts()
{
    if (m_isActive)
        StopOnFailure([this] { NoteRecords(); });
}

void vxRovanVerification::NoteRecords()
{
    // Lives until the records are in, and stops the clock even when the verifier throws. Without
    // new cuts since the last time, nothing is timed.
    std::optional<CuttingTime> timing;
    if (std::exchange(m_hasNewCuts, false))
        timing.emplace(m_simulation.GetTimings());
    std::ranges::move(m_verifier->ExecuteCuts(), std::back_inserter(m_records));
}

void vxRovanVerification::CompleteSimulationCuts()
{
    if (m_isActive)
        m_verifier->CompleteCuts();
}

void vxRovanVerification::ShowCuts()
{
    // A verifier that displays the stock itself needs no mesh in the machine for it.
    if (m_isActive && m_isShown && !m_verifier->DisplaysStockItself())
        m_simulation.GetShownStocks().ShowCutStock(*m_group.stock, GetMesh());
}

void vxRovanVerification::SetTurningSpindleMode(std::uint32_t mode)
{
    using Mode = vxRovanOperationDefines::TurningSpindleMode;
    switch (static_cast<Mode>(mode))
    {
    case Mode::NotTurning:
        return m_verifier->SetTurningSpindleMode(0);
    case Mode::Turning:
    case Mode::TurningClockwise:
    case Mode::TurningCounterClockwise:
        return m_verifier->SetTurningSpindleMode(1);
    // Whatever isn't named above becomes 2. The other methods here ask only for 1, a stock that
    // turns.
    default:
        return m_verifier->SetTurningSpindleMode(2);
    }
}

bool vxRovanVerification::EnsurePrecisionAdjuster(const misc::vxstring& iniFile)
{
    // One that is there is kept, and iniFile then has no effect. For a new one the uncut stock is
    // looked up again, because Initialize may not have run yet.
    if (m_precisionAdjuster)
        return m_precisionAdjuster->CanAdjust();
    return SetPrecisionAdjuster(std::make_shared<vxRovanVerificationPrecisionAutoAdjuster>(
        m_simulation, m_group, FindUncutStock(m_simulation, m_group).mesh, iniFile, m_index));
}

bool vxRovanVerification::SetPrecisionAdjuster(const PrecisionAdjuster& adjuster)
{
    if (!adjuster)
        throw misc::vxException(0, u"Can't reuse uninstantiated auto adjuster object");
    m_precisionAdjuster = adjuster;
    m_precisionAdjuster->ShowInfoSheet(true);
    return m_precisionAdjuster->CanAdjust();
}

void vxRovanVerification::SetCutPartsMask(std::uint32_t mask)
{
    m_cutPartsMask = mask;
    SendParts();
}

void vxRovanVerification::SetCheckedPartsMask(std::uint32_t mask)
{
    m_checkedPartsMask = mask;
    SendParts();
}

void vxRovanVerification::SendParts()
{
    m_verifier->SetCutParts(GetParts(m_cutPartsMask));
    m_verifier->SetCheckedParts(GetParts(m_checkedPartsMask));
}

void vxRovanVerification::SetDrawMode(std::uint32_t mode)
{
    if (std::exchange(m_drawMode, mode) != mode)
        m_verifier->SetDrawMode(mode);
}

void vxRovanVerification::SetStockColor(const misc::vxColor& color, float transparency)
{
    m_verifier->SetStockColor(color.GetRed(), color.GetGreen(), color.GetBlue(), transparency);
}

void vxRovanVerification::SetStockColorOverride(bool isOn, const misc::vxColor* color)
{
    // Switching off what isn't on changes nothing, which lets Stop call this each time.
    if (!m_group.stock || (!isOn && !m_ownColor))
        return;
    mmedia::vxAppearance appearance = m_group.stock->GetAppearance();
    // Only the first override saves the stock's own colour: grey, then red, then blue, then off
    // gives grey again. Without a colour the current one stays, but it is saved all the same.
    if (isOn && !m_ownColor)
        m_ownColor = appearance.GetColor();
    if (!isOn)
        appearance.SetColor(*std::exchange(m_ownColor, {}));
    else if (color != nullptr)
        appearance.SetColor(*color);
    m_group.stock->SetAppearance(appearance); // which tells the verifier
}

std::optional<vxRovanVerification::Point> vxRovanVerification::PickStockPoint(const Point& from, const Point& to)
{
    const std::optional<PickedPoint> picked = m_verifier->PickStockPoint(from, to);
    return picked ? std::optional(picked->place) : std::nullopt;
}

vxRovanVerification::Box vxRovanVerification::GetStockBoundingBox() const
{
    // This is the box of the uncut stock, by which UpdateTurningAxis looks for the axis;
    // GetBoundingBox asks the verifier instead.
    return m_uncutStock.mesh ? m_uncutStock.mesh->GetBoundingBox() : Box();
}

void vxRovanVerification::SetMaxCount(DeviationReports::Kind& kind, std::int32_t count)
{
    if (count < 0)
        throw misc::vxException(0, u"A report can't have less than no places");
    kind.maxCount = count;
}

void vxRovanVerification::SetDeviationThreshold(float threshold)
{
    if (!(threshold >= 0)) // also what is no number
        throw misc::vxException(
            0, u"Please use values equal or greater than zero as Relative Threshold for Gouge&Excess Report");
    m_deviations.threshold = threshold;
}

void vxRovanVerification::AppendGougeReport(vxRovanDeviationReport& report)
{
    // Without a target there is nothing to compare the stock with, and the report stays as it is.
    if (m_isActive && m_hasTarget)
        m_deviations.AppendGouges(report);
}

void vxRovanVerification::AppendExcessReport(vxRovanDeviationReport& report)
{
    if (m_isActive && m_hasTarget)
        m_deviations.AppendExcesses(report);
}

float vxRovanVerification::SelectChunk(std::int32_t chunk, const Point& way, bool isPreview, bool isAnimated)
{
    const std::optional<Point> direction = FindDirection(way);
    if (!m_isActive || !direction)
        return TakenChunk::Free;
    if (chunk < 0)
    {
        ReleaseChunk();
        return TakenChunk::Free;
    }
    const auto number = static_cast<std::uint32_t>(chunk);
    if (!m_chunk.IsOut(number))
        ReleaseChunk(); // which may be in the way
    if (!isPreview)
        m_chunk.Take(number);
    const std::optional<float> length = m_chunk.Measure(number, *direction);
    // Where Measure gives no length, Free is only answered for a direction along an axis, and
    // without animation. A skew one like (1, 0.5, 0) gets 0, and so does an animated call.
    if (!length)
        return isAnimated || !TakenChunk::LiesAlongAxis(*direction) ? 0 : TakenChunk::Free;
    if (!isPreview && isAnimated)
        m_chunk.StartMoving(*direction, *length);
    return *length;
}

void vxRovanVerification::DeleteChunk(std::uint32_t chunk)
{
    if (!m_isActive)
        return;
    m_chunk.Delete(chunk);
    ShowCuts();
}

void vxRovanVerification::UpdateTurningAxis()
{
    const std::optional<TurningAxis> found = FindTurningAxis(m_simulation, *m_group.stock, GetStockBoundingBox());
    // The former axis and centre stay in use when none is found.
    if (!found)
        return;
    m_axis = found->axis;
    // CheckTurning compares this before each cut, so a skew axis only matters once the stock
    // turns.
    m_axisMiss = found->miss;
    m_verifier->SetTurningRotaryAxis(static_cast<std::uint32_t>(m_axis));
    Point beside = found->centre;
    // Where along the axis the centre lies makes no difference, so that part is dropped: about x,
    // (40, 3, 0) becomes (0, 3, 0). What is left is the offset beside the coordinate axis; when it
    // is within the verifier's tolerance, it counts as rounding and becomes zero.
    beside.*cadcam::Axes<Point>[static_cast<std::size_t>(m_axis)] = 0;
    const bool isOnlyRounding = GetLength(beside) <= m_verifier->GetTolerance();
    m_centre = isOnlyRounding ? Point() : beside;
    m_verifier->SetTurningCentre(m_centre);
}

std::uint32_t vxRovanVerification::GetState() const
{
    // IsCutBetween takes this as its number of chunks; 0 means that there is no stock to look at.
    return m_verifier->HasStock() ? m_verifier->GetNumberOfChunks() : 0;
}

vxRovanVerification::Box vxRovanVerification::GetBoundingBox() const
{
    return m_verifier->GetBoundingBox();
}

VerifiedStock::Mesh vxRovanVerification::GetMesh() const
{
    return m_isActive && m_verifier->HasStock() ? m_verifier->GetStockMesh() : VerifiedStock::Mesh();
}

std::optional<VerifiedStock::Point> vxRovanVerification::Project(const Point& point) const
{
    const VerifiedStock::Mesh mesh = GetMesh();
    return mesh ? FindNearestOnMesh(*mesh, point) : std::nullopt;
}

// Finds the chunk nearest to each point; if the two differ, there is a cut between. With one point
// 0.1 from chunk 0 and 5 from chunk 1, and the other 4 and 0.2 from them, the chunks are 0 and 1.
// Equal distances leave the lower number. Without chunks both stay at 0, and the answer is no.
bool vxRovanVerification::IsCutBetween(const Point& one, const Point& other) const
{
    struct Nearest
    {
        std::uint32_t chunk = 0;
        float distance = std::numeric_limits<float>::max();
    };
    Nearest nearestOne;
    Nearest nearestOther;
    const auto look = [](Nearest& nearest, std::uint32_t chunk, const VerifiedStock::Mesh& mesh, const Point& place)
    {
        const std::optional<Point> found = FindNearestOnMesh(*mesh, place);
        // Where nothing is found, the distance equals the best one so far and so changes nothing.
        if (const float distance = found ? GetLength(*found - place) : nearest.distance; distance < nearest.distance)
            nearest = {chunk, distance};
    };
    for (std::uint32_t chunk = 0; chunk < GetState(); ++chunk)
    {
        const VerifiedStock::Mesh mesh = m_verifier->GetChunkMesh(chunk);
        look(nearestOne, chunk, mesh, one);
        look(nearestOther, chunk, mesh, other);
    }
    return nearestOne.chunk != nearestOther.chunk;
}

void vxRovanVerification::CutAt(std::span<const Point> points, float tolerance)
{
    m_verifier->KeepChunksAtPoints({points.begin(), points.end()}, tolerance);
}

void vxRovanVerification::CutAndTransfer(std::span<const Point> points, VerifiedStock& destination)
{
    if (&destination == this) // a part that is held elsewhere now
        return CutAt(points, 0);
    auto& receiver = dynamic_cast<vxRovanVerification&>(destination);
    m_verifier->MoveChunksAtPointsTo({points.begin(), points.end()}, 0, receiver.m_verifier.Get());
}

/// It has become another one, which may be larger: checks don't go on with the shape that they know.
void vxRovanVerification::Update()
{
    // Setting the same handle again lets collision checks notice another stock, by the version of
    // the handle. An inactive one begins with the stock that the verifier now has.
    if (m_isActive)
        PassStockHandle();
    else if (m_verifier->HasStock())
        Initialize(Start::WithoutStock);
}

void vxRovanVerification::LoadStock(const misc::vxstring& path)
{
    if (!m_group.stock)
        return;
    const VerifiedStock::Mesh mesh = TakeSavedStock(path, m_group.stock->GetUnits(), *m_verifier);
    ReleaseChunk(); // a piece of the old one
    Update();
    // While the stock is hidden, its mesh is only marked as replaced; ShowReplacedMesh shows what
    // the verifier has once it is seen again.
    if (m_isShown)
        m_simulation.GetShownStocks().ShowCutStock(*m_group.stock, mesh);
    else
        m_replacesMesh = true;
}

} // namespace rovan
