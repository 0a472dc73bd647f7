/*
 * Measures the tools and rotary axes of the current operation. MeasureToolOffsets gives the
 * distance of further tools from a reference tool, as long as the same axes move both.
 * FindFixedParallelRotaryAxes serves wire cutting, and answers when exactly two rotary axes stand
 * still throughout the operation and are parallel. Both take the axes from the processor's
 * objects, and answer with nothing when their conditions aren't met.
 */
#include <rovan/shell/material/toolmeasures.h>

#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/operations/tooljobs/operationjobs.h>

#include <cadcam/tools/queries/vxToolTypes.h>

#include <algorithm>
#include <cmath>

namespace shell
{
namespace
{

using rovan::vxRovanMachDef;

constexpr float Tolerance = 1e-6F; ///< for angles in degrees, and for the cosine between directions

misc::vxstring GetReferenceTool(const Core& core, const Core::Operation& operation)
{
    // The posted name counts only if the machine knows it as a held tool; otherwise the tool job
    // of the operation decides.
    const misc::vxstring& posted = operation.postConfig.toolName;
    const rovan::vxNameMap& objects = core.processor.GetObjectMap();
    if (const auto found = objects.find(posted);
        found != objects.end() && found->second.type == rovan::mkdObjectType::HeldTool)
        return posted;
    return vxRovanToolAssociation::GetToolJob(operation, *core.programme->operations, *core.machine.GetSimulationCopy())
        .toolName;
}

/// What moves the tool. Fixed transforms may be its own.
std::vector<vxRovanMachDef::Object> GetAxesAbove(const Core& core, const misc::vxstring& name)
{
    std::vector<vxRovanMachDef::Object> chain = core.processor.GetKinematicChain(name);
    std::erase_if(chain,
                  [](const vxRovanMachDef::Object& object) { return !rovan::vxRovanMachDefHelper::IsAxis(*object); });
    return chain;
}

bool CutsWithWire(const Core::Operation& operation)
{
    return std::ranges::any_of(operation.tools,
                               [](const vxRovanToolData& tool)
                               { return tool.tool && cadcam::vxToolTypes::IsWireTool(*tool.tool); });
}

bool StandsStill(const Core::Operation& operation, std::size_t axis)
{
    // Compares with the first move and not with the one before, so a slow drift is noticed as
    // well. Moves with too few values are passed over, but the first must have this axis, which
    // the caller has checked.
    const float first = operation.moves.front().GetAxisValue(axis);
    for (const Core::Move& move : operation.moves)
        if (axis < move.GetAxisCount() && std::abs(first - move.GetAxisValue(axis)) > Tolerance)
            return false;
    return true;
}

} // namespace

ToolOffsets MeasureToolOffsets(const Core& core)
{
    const Core::Operation& operation = core.GetCurrentOperation();
    const misc::vxstring reference = GetReferenceTool(core, operation);
    const rovan::vxNameMap& objects = core.processor.GetObjectMap();
    ToolOffsets offsets;
    if (!objects.contains(reference))
        return offsets;

    const auto place = [&](const misc::vxstring& name)
    { return core.processor.GetObjectTransform(name).GetTranslation(); };
    const std::vector<vxRovanMachDef::Object> axes = GetAxesAbove(core, reference);
    // The difference of two places stays the same during moves only if the same axes carry both
    // tools, so tools on another chain are left out. A tool at 150 and a reference at 100 along
    // one direction give 50.
    for (const vxRovanToolData& tool : operation.tools)
        if (tool.name != reference && objects.contains(tool.name) && GetAxesAbove(core, tool.name) == axes)
            offsets.insert_or_assign(tool.name, place(tool.name) - place(reference));
    return offsets;
}

std::optional<ParallelRotaryAxes> FindFixedParallelRotaryAxes(const Core& core)
{
    const Core::Operation& operation = core.GetCurrentOperation();
    if (!CutsWithWire(operation))
        return std::nullopt;

    const rovan::vxNameMap& objects = core.processor.GetObjectMap();
    const Core::Move& first = operation.moves.front();
    std::vector<std::pair<float, cadcam::vxTPoint3d<float>>> fixed;
    // The position in the list of names is also the index of the axis value, so it has to advance
    // for linear axes and unknown names too. Names beyond the values of the first move have
    // nothing to compare.
    for (std::size_t axis = 0; const auto& name : operation.axisNames.GetList())
    {
        if (axis >= first.GetAxisCount())
            break;
        const auto found = objects.find(*name);
        if (found != objects.end() && found->second.type == rovan::mkdObjectType::RotationalAxis &&
            StandsStill(operation, axis))
            fixed.emplace_back(first.GetAxisValue(axis),
                               vxRovanMachDef::GetObject<rovan::mkdAxis>(*name, objects)->GetDirection());
        ++axis;
    }
    // One resting axis has no partner, and with three it wouldn't be clear which two are meant.
    if (fixed.size() != 2)
        return std::nullopt;
    const auto& one = fixed.front();
    const auto& other = fixed.back();
    // For directions of length one the dot product is the cosine between them. Opposite ones count
    // as parallel: (0, 0, 1) and (0, 0, -1) give -1, and the inner abs makes it 1.
    if (std::abs(std::abs(Dot(one.second, other.second)) - 1) > Tolerance)
        return std::nullopt;
    // The angles come in the order of the axis names, and the direction is that of the first.
    return ParallelRotaryAxes{one.first, other.first, one.second};
}

} // namespace shell
