#include <rovan/verification/stock/MoveCutter.h>

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>
#include <rovan/verification/stock/toolmoves.h>

#include <cadcam/posted/vxArcAttribute.h>
#include <cadcam/posted/vxConcreteExtendedMoveAttributeRetriever.h>
#include <cadcam/posted/vxThreadAttribute.h>
#include <cadcam/tools/special/vxWireTool.h>

#include <algorithm>
#include <cmath>
#include <span>
#include <utility>

namespace rovan
{
namespace
{

using Point = cadcam::vxTPoint3d<float>;
using Matrix = mkdKinematicObject::Matrix;

/// Whether the current move turns a rotary axis by more than half a turn.
bool TurnsWidely(VerifiedSimulation& simulation)
{
    constexpr float HalfTurn = 180;
    const SimulationPosition& position = simulation.GetPosition();
    const auto& objects = simulation.GetKinematicsProcessor().GetObjectMap();
    const std::span<const float> before = simulation.GetProgramme()->GetPreviousMove(position.move)->GetAxisValues();
    const std::span<const float> now = position.move->GetAxisValues();
    std::size_t axis = 0;
    for (const auto& name : position.operation->axisNames.GetList())
    {
        if (axis >= std::min(before.size(), now.size()))
            break;
        const auto found = objects.find(*name);
        if (std::abs(now[axis] - before[axis]) > HalfTurn && found != objects.end() &&
            found->second.type == mkdObjectType::RotationalAxis)
            return true;
        ++axis;
    }
    return false;
}

/// Hosts name an arc in the coordinates of the machine, or in those of the stock, which may ride on axes: that one is
/// meant which leads from one end to the other.
Arc FindArc(const VerifiedSimulation& simulation, const mkdStockGeometry& stock, const StockTool& tool,
            const vxArcAttribute& attribute)
{
    const Arc posted = {attribute.GetCenter() + simulation.GetToolOffset(tool.place->GetName()), attribute.GetAxis()};
    Matrix place = stock.GetTransform().GetInverse();
    const vxRovanMachDef& machine = simulation.GetMachineDefinition();
    constexpr const char16_t* MachineTransform = u"machine_transform";
    if (machine.ContainsObjectInTree(MachineTransform, {}))
        place =
            Matrix::Multiply(place,
                             vxRovanMachDef::GetObject<mkdCoordinateTransform>(MachineTransform, machine.GetNameMap())
                                 ->GetInitialMatrix());
    Arc seenFromStock = posted;
    seenFromStock.centre.Transform(place);
    seenFromStock.axis.Transform(place, true);
    const auto getMismatch = [&](const Arc& arc) { return GetMismatch(arc, tool.before, *tool.now); };
    return getMismatch(posted) < getMismatch(seenFromStock) ? posted : seenFromStock;
}

} // namespace

void MoveCutter::Cut(const Step& step, const mkdStockGeometry& stock, const StockTools& tools)
{
    m_hasCutThread = false;
    for (const StockTool& tool : tools.GetAll())
        if (tool.index && tool.now)
            Cut(step, stock, tool);
    m_isWithinArc = step.move.IsSubMove();
}

void MoveCutter::Cut(const Step& step, const mkdStockGeometry& stock, const StockTool& tool)
{
    const vxEnrichedPostedMove& move = FindToolMove(m_simulation, step.move, tool.place->GetName());
    const CutConditions conditions = {.tool = *tool.index,
                                      .isRapid = move.IsRapid(),
                                      .feedRate = move.GetFeedRate(),
                                      .spindleSpeed = move.GetSpindleSpeed(),
                                      .position = step.position,
                                      .comment = step.comment};
    if (const auto* const wire = dynamic_cast<const cadcam::vxWireTool*>(tool.place->GetTool().Get()))
        return m_wires.Cut(conditions, tool.before, *tool.now, wire->GetDiameter());

    conditions.Tell(m_verifier);
    if (!move.GetExtendedAttributes().empty()) // as few of millions
    {
        const vxConcreteExtendedMoveAttributeRetriever attributes(move.GetExtendedAttributes());
        if (const auto thread = attributes.GetThreadAttribute())
            return CutThread(tool, *thread);
        if (const auto arc = attributes.GetArcAttribute(); arc && FollowsArcs(step))
            return CutArc(step, stock, tool, *arc);
    }
    m_verifier.Cut(tool.before, *tool.now);
}

void MoveCutter::CutThread(const StockTool& tool, const vxThreadAttribute& thread)
{
    m_hasCutThread = true;
    m_verifier.ThreadCut(tool.before,
                         *tool.now,
                         static_cast<float>(thread.GetSecondValue()),
                         static_cast<float>(thread.GetFirstValue()),
                         m_findsGougesAfterFastForward);
}

/// Only whole moves end on their arc: what lies between, the simulation reaches straight.
bool MoveCutter::FollowsArcs(const Step& step) const
{
    return !step.isPartial && m_simulation.IsMoveBased() && m_simulation.GetStreamMoves().empty() &&
           m_simulation.GetCollisionDetectionParameters().GetMode() !=
               vxRovanCollisionDetectionParameters::Interpolated;
}

void MoveCutter::CutArc(const Step& step, const mkdStockGeometry& stock, const StockTool& tool,
                        const vxArcAttribute& attribute)
{
    const Arc arc = FindArc(m_simulation, stock, tool, attribute);
    const auto places = DivideArc(arc, tool.before, *tool.now, GetClosedArc(step));
    if (!places)
        return m_verifier.Cut(tool.before, *tool.now);
    vxRigidFrame from = tool.before;
    for (const vxRigidFrame& to : *places)
        m_verifier.CircularCut(std::exchange(from, to), to, arc.centre, arc.axis);
}

/// Of an arc in pieces, none goes all the way round.
ClosedArc MoveCutter::GetClosedArc(const Step& step) const
{
    if (step.move.IsSubMove() || m_isWithinArc)
        return ClosedArc::Nothing;
    return TurnsWidely(m_simulation) ? ClosedArc::Swing : ClosedArc::FullTurn;
}

} // namespace rovan
