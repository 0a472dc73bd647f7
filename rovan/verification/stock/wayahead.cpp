/*
 * Works out where a tool will stand relative to a stock or machine part in given moves, without
 * moving the machine. Copies of both objects are driven through their kinematic chains with a
 * move's axis values, and the frame between the copies is the result. ForeseeWay collects such
 * frames from the current move on, while FindPlaceAfter takes the one for a given move.
 * HasRoomAfter uses the latter to test the tool for collisions, holding it still and placing the
 * parts around it.
 */
#include <rovan/verification/stock/wayahead.h>

#include <rovan/kinematics/vxKinematicLineApplier.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/query/names.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>

#include <engines/collision/vxRovCollisionChecker.h>

#include <cmath>

namespace rovan
{
namespace
{

using Operation = opCollection::vxRovanCoreOperation;

/// Places copies of a tool and a part as the machine would place them in an operation.
class Rehearsal
{
public:
    // The axis names come from this one operation, so only its moves may be passed to Find.
    Rehearsal(const vxMachineKinematicsProcessor& machine, const mkdHeldTool& tool, const mkdPolygonalGeometry& part,
              const Operation& operation)
        : m_tool(tool.Clone(true)),
          m_part(part.Clone(true)),
          m_toolLine(machine.GetKinematicChain(tool.GetName()), m_tool),
          m_partLine(machine.GetKinematicChain(part.GetName()), m_part),
          m_axisNames(opCollection::vxRovanOperationAxisCache::GetAxisNames(operation))
    {
    }

    /// @returns nothing for a move in which the machine stands still
    [[nodiscard]] std::optional<vxRigidFrame> Find(const opCollection::vxRovanCoreMove& move)
    {
        const std::span<const float> values = move.GetAxisValues();
        // Too few values for the axes: the copies stay where the last applied move put them.
        if (values.size() < m_axisNames.size())
            return {};
        m_toolLine.Apply(m_axisNames, values);
        m_partLine.Apply(m_axisNames, values);
        return m_frames.Find(m_part->GetTransform(), m_tool->GetTransform());
    }

private:
    // The copies must be declared before the two appliers, which are constructed from them.
    const vxKinematicLineApplier::Object m_tool;
    const vxKinematicLineApplier::Object m_part;
    vxKinematicLineApplier m_toolLine;
    vxKinematicLineApplier m_partLine;
    const std::vector<misc::vxstring> m_axisNames;
    FrameFinder m_frames;
};

void AddTool(vxRovCollisionChecker& checker, const mkdHeldTool& tool)
{
    if (tool.GetUsePartMeshes())
        checker.AddObject(tool.GetName(), tool.GetPartMeshes());
    else
        checker.AddObject(tool.GetName(), tool.GetTool(), tool.GetMeshTolerance());
}

bool AreNear(const vxRigidFrame& a, const vxRigidFrame& b)
{
    constexpr float Rounding = 1e-3F;
    // A quaternion and its negative are the same rotation, hence the absolute value. The dot
    // product is the cosine of half the angle, so the limit of 1 - 1e-6 allows about 0.0028 rad.
    return std::hypot(a.x - b.x, a.y - b.y, a.z - b.z) < Rounding &&
           std::abs(a.qw * b.qw + a.qx * b.qx + a.qy * b.qy + a.qz * b.qz) > 1 - Rounding * Rounding;
}

} // namespace

std::vector<vxRigidFrame> ForeseeWay(VerifiedSimulation& simulation, const mkdHeldTool& tool,
                                     const mkdStockGeometry& stock, std::size_t count)
{
    const SimulationPosition& position = simulation.GetPosition();
    const vxMachineKinematicsProcessor& machine = simulation.GetKinematicsProcessor();
    if (position.operation == nullptr || position.move.IsEnd() || machine.HasWireTool())
        return {};
    Rehearsal rehearsal(machine, tool, stock, *position.operation);
    std::vector<vxRigidFrame> way;
    auto move = position.move;
    // A completed move is already behind the tool; one made in part still counts, with its end as
    // the first place.
    if (position.completion == 1)
        ++move;
    // Moves without a place don't count towards the limit, so the search goes on past them.
    for (; !move.IsEnd() && way.size() < count; ++move)
        if (const std::optional<vxRigidFrame> place = rehearsal.Find(*move))
            way.push_back(*place);
    return way;
}

std::optional<vxRigidFrame> FindPlaceAfter(VerifiedSimulation& simulation, const mkdHeldTool& tool,
                                           const mkdPolygonalGeometry& part, const opCollection::MovePlace& last)
{
    const vxMachineKinematicsProcessor& machine = simulation.GetKinematicsProcessor();
    if (machine.HasWireTool())
        return {};
    Rehearsal rehearsal(machine, tool, part, *last.operation);
    const auto first = last.operation->moves.begin();
    auto move = last.move;
    std::optional<vxRigidFrame> place = rehearsal.Find(*move);
    // Where the machine stands still, the place is that of the nearest earlier move that has one.
    // Nothing is found if none has, back to the operation's first.
    while (!place && move != first)
        place = rehearsal.Find(*--move);
    return place;
}

// Tests only the place after the move, not the way there. True also when the tool has no mesh or
// the test throws.
bool HasRoomAfter(VerifiedSimulation& simulation, const mkdHeldTool& tool, const opCollection::MovePlace& last)
try
{
    if (!tool.GetTool())
        return true;
    const auto& objects = simulation.GetKinematicsProcessor().GetObjectMap();
    vxRovCollisionChecker checker(simulation.GetTolerances().collision, {}, 0, true, {});
    AddTool(checker, tool);
    for (const misc::vxstring& name :
         vxRovanMachDefHelper::GetCollisionPartners(simulation.GetMachineDefinition(), tool.GetName()))
    {
        const auto found = objects.find(name);
        if (found == objects.end() || found->second.type == mkdObjectType::StockGeometry ||
            found->second.type == mkdObjectType::HeldTool || simulation.GetReplacedParts().contains(name))
            continue;
        const auto* const part = dynamic_cast<const mkdPolygonalGeometry*>(found->second.position->GetValue().Get());
        const std::optional<vxRigidFrame> place =
            part != nullptr && part->GetMesh() ? FindPlaceAfter(simulation, tool, *part, last) : std::nullopt;
        // A part that keeps its present place relative to the tool, such as one that travels with
        // it, is left out. An empty place also covers a null part, so the dereference is sound.
        if (!place || AreNear(*place, FrameRelativeTo(part->GetTransform(), tool.GetTransform())))
            continue; // what it touches everywhere doesn't count
        checker.AddObject(name, part->GetMesh());
        // The tool is never moved in the checker, so the part gets the inverse frame: a tool 10
        // above an unturned part in Z puts the part at Z -10.
        checker.ObjectChanged(name, GetMatrix(*place).GetInverse());
        checker.AddCollisionPair(tool.GetName(), name, {});
    }
    return !checker.CheckCollision(true);
}
catch (const misc::vxException&)
{
    return true; // whoever checks the machine tells of it
}

mkdKinematicObject::Matrix GetMatrix(const vxRigidFrame& frame)
{
    using Point = cadcam::vxTPoint3d<float>;
    mkdKinematicObject::Matrix matrix;
    // Each column is the image of one unit axis: a quarter turn about Z takes X to (0, 1, 0),
    // which becomes column 0. The column advances only in the last assignment.
    for (std::size_t column = 0; const Point& axis : {Point{1, 0, 0}, Point{0, 1, 0}, Point{0, 0, 1}})
    {
        const Point turned = RotateByQuaternion({frame.qw, frame.qx, frame.qy, frame.qz}, axis);
        matrix(0, column) = turned.x;
        matrix(1, column) = turned.y;
        matrix(2, column++) = turned.z;
    }
    matrix(0, 3) = frame.x;
    matrix(1, 3) = frame.y;
    matrix(2, 3) = frame.z;
    return matrix;
}

} // namespace rovan
