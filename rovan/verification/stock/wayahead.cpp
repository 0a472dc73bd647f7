#include <rovan/verification/stock/wayahead.h>

#include <rovan/kinematics/vxKinematicLineApplier.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>

namespace rovan
{

std::vector<vxRigidFrame> ForeseeWay(VerifiedSimulation& simulation, const mkdHeldTool& tool,
                                     const mkdStockGeometry& stock, std::size_t count)
{
    const SimulationPosition& position = simulation.GetPosition();
    const vxMachineKinematicsProcessor& machine = simulation.GetKinematicsProcessor();
    if (position.operation == nullptr || position.move.IsEnd() || machine.HasWireTool())
        return {};
    const auto toolCopy = tool.Clone(true);
    const auto stockCopy = stock.Clone(true);
    vxKinematicLineApplier toolLine(machine.GetKinematicChain(tool.GetName()), toolCopy);
    vxKinematicLineApplier stockLine(machine.GetKinematicChain(stock.GetName()), stockCopy);
    const auto axisNames = opCollection::vxRovanOperationAxisCache::GetAxisNames(*position.operation);
    FrameFinder frames;
    std::vector<vxRigidFrame> way;
    auto move = position.move;
    if (position.completion == 1)
        ++move;
    for (; !move.IsEnd() && way.size() < count; ++move)
    {
        const std::span<const float> values = move->GetAxisValues();
        if (values.size() < axisNames.size()) // the machine stands still
            continue;
        toolLine.Apply(axisNames, values);
        stockLine.Apply(axisNames, values);
        way.push_back(frames.Find(stockCopy->GetTransform(), toolCopy->GetTransform()));
    }
    return way;
}

} // namespace rovan
