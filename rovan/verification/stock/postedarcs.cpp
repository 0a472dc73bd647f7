/*
 * Turns what posted moves say of their arcs into the centre and axis seen from the part, and into
 * a meaning for arcs whose ends coincide. That meaning comes from the axis values at both ends: a
 * wide turn among them gives Swinging, none gives Round. A move that is a piece of an arc gets the
 * default closure instead, so that ends which nearly meet count as no motion.
 */
#include <rovan/verification/stock/postedarcs.h>

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/operations/machinestate/wideturns.h>
#include <rovan/operations/moves/begunmoves.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>

#include <cadcam/posted/vxArcAttribute.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <span>

namespace rovan
{
namespace
{

using Matrix = mkdKinematicObject::Matrix;

/// Where the part stands while all axes that carry it are at 0.
Matrix GetPlaceAtRest(VerifiedSimulation& simulation, const mkdKinematicObject& part)
{
    const auto* const geometry = dynamic_cast<const mkdGeometry*>(&part);
    Matrix place = geometry != nullptr ? geometry->GetGeometryTransform() : Matrix();
    // Each carrier is multiplied on from the left, so the chain has to run from the part outwards.
    // Axes are left out, which amounts to having them at 0.
    for (const auto& carrier : simulation.GetKinematicsProcessor().GetKinematicChain(part.GetName()))
        if (const auto transform = misc::DynamicPointerCast<const mkdCoordinateTransform>(carrier);
            transform && !vxRovanMachDefHelper::IsAxis(*transform))
            place = Matrix::MultiplyAffine(transform->GetCurrentMatrix(), place);
    return place;
}

ClosedArc::Way GetWayRound(VerifiedSimulation& simulation, std::span<const misc::vxstring> axisNames,
                           const vxEnrichedPostedMove& start, const vxEnrichedPostedMove& end)
{
    using Way = ClosedArc::Way;
    const auto& processor = simulation.GetKinematicsProcessor();
    return FindWideTurns(processor, axisNames, start.GetAxisValues(), end.GetAxisValues()).empty() ? Way::Round
                                                                                                   : Way::Swinging;
}

} // namespace

Arc GetPostedArc(VerifiedSimulation& simulation, const mkdKinematicObject& part, const misc::vxstring& toolName,
                 const vxArcAttribute& attribute)
{
    // Inverted, since the arc has to come into the coordinates of the part, not out of them.
    Matrix place = GetPlaceAtRest(simulation, part).GetInverse();
    const vxRovanMachDef& machine = simulation.GetMachineDefinition();
    constexpr const char16_t* MachineTransform = u"machine_transform";
    if (machine.ContainsObjectInTree(MachineTransform, {}))
    {
        using Transform = const mkdCoordinateTransform;
        // On the right of the product, so this matrix acts on the arc first and the inverse
        // second.
        place = Matrix::MultiplyAffine(
            place, vxRovanMachDef::GetObject<Transform>(MachineTransform, machine.GetNameMap())->GetInitialMatrix());
    }
    Arc arc = {attribute.GetCenter() + simulation.GetToolOffset(toolName), attribute.GetAxis()};
    arc.centre.Transform(place);
    // A direction must turn with the place but not shift with it, hence the flag that the centre
    // goes without.
    arc.axis.Transform(place, true);
    return arc;
}

ClosedArc GetPostedClosure(VerifiedSimulation& simulation, bool isWithinArc)
{
    const opCollection::CoreMoves::Position move = simulation.GetPosition().move;
    if (isWithinArc || move->IsSubMove()) // of an arc in pieces, none goes all the way round
        return {};
    const opCollection::CoreMoves::Position previous = simulation.GetProgramme()->GetPreviousMove(move);
    ClosedArc closed = GetHostClosure(simulation, *previous, *move);
    // As a part of the radius: at radius 50, ends up to 0.5 apart count as one here, against
    // 0.0005 by default.
    if (previous->IsSubMove()) // so the arc isn't as short as it seems
        closed.tolerance = 0.01;
    return closed;
}

ClosedArc GetHostClosure(VerifiedSimulation& simulation, const opCollection::vxRovanCoreMove& start,
                         const opCollection::vxRovanCoreMove& end)
{
    const auto axisNames = opCollection::vxRovanOperationAxisCache::GetAxisNames(*simulation.GetPosition().operation);
    return {GetWayRound(simulation, axisNames, start, end)};
}

ClosedArc GetStreamClosure(VerifiedSimulation& simulation, const opCollection::ReferenceStreamLocation& location)
{
    const auto isPiece = [](const vxEnrichedPostedMove& move)
    { return move.IsSubMove() || opCollection::IsArcPiece(move); };
    // Steps back unchecked, so the location mustn't be at the first move of its operation.
    const vxEnrichedPostedMove& previous = *std::prev(location.move);
    if (isPiece(previous) || isPiece(*location.move))
        return {};
    return {GetWayRound(simulation, location.operation->GetAxisNames(), previous, *location.move)};
}

ClosedArc GetStreamClosure(VerifiedSimulation& simulation, const opCollection::ReferenceStreamLocation& location,
                           std::uint32_t nciNumber)
{
    // The stream makes its move in one go only if it stood at 0 before and reaches 1 now. A step
    // from 0.5 to 1 is a piece and gets the wider tolerance below, with the way left at None.
    if (location.fraction == 1 &&
        opCollection::GetFractionBefore(simulation.GetStreamMoves(), nciNumber, location) == 0)
        return GetStreamClosure(simulation, location);
    constexpr double OfMachine = 1e-3; // other streams make pieces as short as they like, which axis values round
    return {.tolerance = OfMachine};
}

} // namespace rovan
