/*
 * Answers shared questions about where the simulation stands, how lengths convert and what the
 * machine has, and passes limits and warnings to the dispatcher. The answers are worked out on
 * each call from the position, programme, settings and machine that others put in place. Reporting
 * a limit also marks the current move.
 */
#include <rovan/shell/core/Core.h>

#include <rovan/engine/vxDemsaPlugin.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/settings/tolerances.h>

namespace shell
{
namespace
{

misc::vxAutoPointer<rovan::vxMachineKinematicsProcessor> MakeProcessor(const rovan::vxDemsaPlugin& engine)
{
    if (engine.IsPoweredOn())
        return engine.GetKinematicsProcessor();
    return misc::MakeAutoPointer<rovan::vxMachineKinematicsProcessor>(true);
}

} // namespace

// The order in which the members are declared matters: engine comes before heldProcessor, which is
// made from it, and processor then refers to what heldProcessor holds.
Core::Core(SteppedSimulation& self, vxRovanFacadeLink& facadeLink, const Engine& ownEngine)
    : engine(ownEngine ? ownEngine : misc::MakeAutoPointer<rovan::vxDemsaPlugin>()),
      heldProcessor(MakeProcessor(*engine)),
      simulation(self),
      facade(facadeLink)
{
}

Core::Operation& Core::GetCurrentOperation() const
{
    if (position.operation == nullptr)
        misc::ThrowNullAccess();
    return *position.operation;
}

std::uint32_t Core::GetCurrentNciNr() const noexcept
{
    return position.move.IsEnd() ? 0 : position.move->GetNciNr();
}

opCollection::vxRovanOperationIterator Core::GetOperationIterator(const Operation* operation) const
{
    // Null gives the end, one past the last operation.
    return {*programme->operations, operation != nullptr ? operation->index : programme->operations->size()};
}

opCollection::vxRovanComplexMoveIterator Core::GetMoveIterator(const opCollection::CoreMoves::Position& move) const
{
    return {move, programme->operations->GetProgramme()};
}

std::vector<const vxEnrichedPostedMove*> Core::GetMovesAt(const Move& move) const
{
    if (programme->streamMoves.empty())
        return {&move};
    // Numbers count from 1 but entries from 0: with 5 entries, number 5 reads entry 4, while 0 and
    // 6 find nothing.
    if (move.GetNciNr() == 0 || move.GetNciNr() > programme->streamMoves.size())
        return {};
    std::vector<const vxEnrichedPostedMove*> moves;
    for (const opCollection::ReferenceStreamLocation& location : programme->streamMoves[move.GetNciNr() - 1].locations)
        moves.push_back(&*location.move);
    return moves;
}

double Core::GetTargetTolerance() const
{
    // Only the usual tolerance is converted from metric; any other is taken as it stands, in the
    // machine's own unit.
    const double unit = settings.targetTolerance == UsualTargetTolerance
                            ? measures::GetScaleFactor(measures::vxUnitsFactory::Metric, machine.GetOwnUnits())
                            : 1;
    return settings.targetTolerance * unit;
}

double Core::GetLengthFactor() const
{
    return measures::GetScaleFactor(machine.GetOwnUnits(), machine.GetUnits());
}

bool Core::HasTfAxis() const
{
    const rovan::vxNameMap& objects = processor.GetObjectMap();
    const auto found = objects.find(u"T_f_axis");
    return found != objects.end() && rovan::vxRovanMachDefHelper::AxisKinds.Contains(found->second.type);
}

void Core::TellOfLimit(const misc::vxstring& axis, rovan::vxAxisLimitViolation kind)
{
    if (isSettingUp)
        return;
    Move* const move = GetCurrentMove();
    // The new mark joins those that the move has already. When these conditions fail, the move
    // stays unmarked, but the dispatcher is still told.
    if (move != nullptr && settings.isInAutomaticMode && programme->isLoaded && dispatcher.HasActiveHandlers())
        move->SetAdditionalInfo(
            move->GetAdditionalInfo() |
            (kind == rovan::vxAxisLimitViolation::NotAllowed ? Move::RefusalMark : Move::LimitMark));
    dispatcher.NotifyOutOfRangeEvent(axis, static_cast<vxRovanPluginNotificationHandler::oorType>(kind));
}

void Core::Warn(std::uint64_t kind, std::uint32_t text) const
{
    dispatcher.NotifyWarningMessage({kind, rovan::Messages::GetMsg(u"vxRovan", text)});
}

} // namespace shell
