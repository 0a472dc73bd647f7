#include <rovan/verification/stock/wayahead.h>

#include <rovan/kinematics/vxKinematicLineApplier.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>

namespace rovan
{
namespace
{

using Operation = opCollection::vxRovanCoreOperation;

/// Places copies of a tool and a stock as the machine would place them in an operation.
class Rehearsal
{
public:
    Rehearsal(const vxMachineKinematicsProcessor& machine, const mkdHeldTool& tool, const mkdStockGeometry& stock,
              const Operation& operation)
        : m_tool(tool.Clone(true)),
          m_stock(stock.Clone(true)),
          m_toolLine(machine.GetKinematicChain(tool.GetName()), m_tool),
          m_stockLine(machine.GetKinematicChain(stock.GetName()), m_stock),
          m_axisNames(opCollection::vxRovanOperationAxisCache::GetAxisNames(operation))
    {
    }

    /// @returns nothing for a move in which the machine stands still
    [[nodiscard]] std::optional<vxRigidFrame> Find(const opCollection::vxRovanCoreMove& move)
    {
        const std::span<const float> values = move.GetAxisValues();
        if (values.size() < m_axisNames.size())
            return {};
        m_toolLine.Apply(m_axisNames, values);
        m_stockLine.Apply(m_axisNames, values);
        return m_frames.Find(m_stock->GetTransform(), m_tool->GetTransform());
    }

private:
    const vxKinematicLineApplier::Object m_tool;
    const vxKinematicLineApplier::Object m_stock;
    vxKinematicLineApplier m_toolLine;
    vxKinematicLineApplier m_stockLine;
    const std::vector<misc::vxstring> m_axisNames;
    FrameFinder m_frames;
};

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
    if (position.completion == 1)
        ++move;
    for (; !move.IsEnd() && way.size() < count; ++move)
        if (const std::optional<vxRigidFrame> place = rehearsal.Find(*move))
            way.push_back(*place);
    return way;
}

std::optional<vxRigidFrame> FindPlaceAfter(VerifiedSimulation& simulation, const mkdHeldTool& tool,
                                           const mkdStockGeometry& stock, const opCollection::MovePlace& last)
{
    const vxMachineKinematicsProcessor& machine = simulation.GetKinematicsProcessor();
    if (machine.HasWireTool())
        return {};
    Rehearsal rehearsal(machine, tool, stock, *last.operation);
    const auto first = last.operation->moves.begin();
    auto move = last.move;
    std::optional<vxRigidFrame> place = rehearsal.Find(*move);
    while (!place && move != first)
        place = rehearsal.Find(*--move);
    return place;
}

} // namespace rovan
