/*
 * Works out two kinds of lengths for the collision checks, both in the machine's present units:
 * the safety distances and the depth that objects may have in each other. Distances that still
 * have their default are taken as millimetres, while the others are scaled by the core's length
 * factor. The tolerance starts from the settings and is lowered tool by tool through the
 * operations, and a warning names the tool that set the final value.
 */
#include <rovan/shell/collision/tooltolerance.h>

#include <rovan/messages/vxRovanResource.h>
#include <rovan/settings/tolerances.h>
#include <rovan/verification/StockCutting.h>

#include <cadcam/tools/queries/vxToolTypes.h>

#include <misc/core/numbertext.h>
#include <misc/messages/FillInserts.h>

#include <algorithm>

namespace shell
{

using cadcam::ToolParts;

namespace
{

bool IsInCollisionGroup(const rovan::vxRovanMachDef& machine, const misc::vxstring& name)
{
    return std::ranges::any_of(
        machine.GetCollisionGroups(),
        [&](const auto& group)
        { return group.second.firstSide.Contains(name) || group.second.secondSide.Contains(name); });
}

/// Other tools have no diameter by which to judge them.
bool HasDiameter(const cadcam::vxTool& tool)
{
    return cadcam::vxToolTypes::IsWireTool(tool) || cadcam::vxToolTypes::IsRevolvedTool(tool);
}

/// Less when a part of the tool wouldn't be seen otherwise.
/// @param units of the tolerance; the tool may have others
double LimitToleranceByToolParts(const cadcam::vxTool& tool, double tolerance, measures::vxUnitsFactory::Units units)
{
    // Lets an extent of exactly twice the tolerance count as too thin, even if the product comes
    // out a hair smaller.
    constexpr double Rounding = 1e-12;
    constexpr double Reduction = 0.95F;
    const double factor = measures::GetScaleFactor(tool.GetUnits(), units);
    for (const ToolParts::Part part :
         {ToolParts::CuttingPart, ToolParts::NonCuttingPart, ToolParts::Arbor, ToolParts::Holder})
    {
        const cadcam::vx3dBoundingBox<double> box = tool.GetBoundingBox(part);
        const double extent = std::min({box.GetSizeX(), box.GetSizeY(), box.GetSizeZ()}) * factor;
        // With a tolerance of 0.5 and an extent of 0.8, 1.0 reaches 0.8 and the tolerance becomes
        // 0.95 * 0.8 / 2, about 0.38. A later part of extent 0.9 leaves that alone, as 0.76 is
        // less. Parts without an extent are skipped, or they would bring the tolerance to zero.
        if (extent > 0 && 2 * tolerance + Rounding >= extent)
            tolerance = Reduction * extent / 2;
    }
    return tolerance;
}

} // namespace

vxRovanProximityDetectionParameters ScaleSafetyDistances(const Core& core,
                                                         const vxRovanProximityDetectionParameters& distances)
{
    using Distances = vxRovanProximityDetectionParameters;
    // Only a comparison with these defaults tells whether a distance was chosen, so one that was
    // chosen equal to its default counts as not chosen.
    const Distances usual;
    const Distances inMillimetres =
        distances.GetScaled(measures::GetScaleFactor(measures::vxUnitsFactory::Metric, core.machine.GetUnits()));
    const auto isUsual = [&](auto get) { return (distances.*get)() == (usual.*get)(); };

    Distances scaled = distances.GetScaled(core.GetLengthFactor());
    // The threshold is judged by itself, but the three of the tool parts together: if only one of
    // them differs from its default, all three stay scaled by the length factor.
    if (isUsual(&Distances::GetThreshold))
        scaled.SetThreshold(inMillimetres.GetThreshold());
    // One of them alone may have been chosen in inches.
    if (isUsual(&Distances::GetToolHolderProximityThreshold) && isUsual(&Distances::GetToolArborProximityThreshold) &&
        isUsual(&Distances::GetToolShaftProximityThreshold))
    {
        scaled.SetToolHolderProximityThreshold(inMillimetres.GetToolHolderProximityThreshold());
        scaled.SetToolArborProximityThreshold(inMillimetres.GetToolArborProximityThreshold());
        scaled.SetToolShaftProximityThreshold(inMillimetres.GetToolShaftProximityThreshold());
    }
    return scaled;
}

ToolTolerance ComputeCollDetToleranceForTools(const Core& core, const vxRovanProximityDetectionParameters& distances,
                                              bool isChecked)
{
    constexpr std::uint64_t LoweredTolerance = 1600;
    constexpr unsigned int LoweredToleranceText = 273;
    const Settings& settings = core.settings;
    double tolerance =
        ConvertToCollDetTolerance(core.GetTargetTolerance(), settings.targetOffset, settings.stlTolerance) *
        core.GetLengthFactor();
    if (distances.IsToolPartsProximityDetectionEnabled()) // which watches them
        return {tolerance};

    const bool isCut = core.verification != nullptr && core.verification->IsEnabled();
    const auto& machine = core.machine.GetMachineDefinition();
    // The tolerance can only fall in the loop, so the last tool that changed it is the one that
    // set the final value.
    std::pair<std::uint32_t, std::uint32_t> lowest; // the operation and its tool
    bool isLowered = false;
    for (const auto& operation : core.programme->operations->GetOperations())
        for (const vxRovanToolData& data : operation->tools)
        {
            // With cutting on, every tool that has a diameter counts. Without it, a tool counts
            // only if collisions are looked for and a collision group has its name.
            if ((!isCut && !(isChecked && machine && IsInCollisionGroup(*machine, data.name))) ||
                !HasDiameter(*data.tool))
                continue;
            // The new limit is computed from the old tolerance before the exchange stores it. A
            // tool that needs no less gets the very same value back, so the exact comparison below
            // is enough.
            const double before =
                std::exchange(tolerance, LimitToleranceByToolParts(*data.tool, tolerance, core.machine.GetUnits()));
            if (tolerance == before)
                continue;
            lowest = {operation->number, data.number};
            isLowered = true;
        }
    if (!isLowered)
        return {tolerance};
    return {tolerance,
            misc::vxWarningMessage{
                LoweredTolerance,
                misc::FillInserts(
                    rovan::Messages::GetMsg(u"vxRovan", LoweredToleranceText),
                    {misc::ToString(lowest.first), misc::ToString(lowest.second), misc::ToString(tolerance, 3)})}};
}

} // namespace shell
