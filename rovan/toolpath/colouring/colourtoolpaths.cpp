/*
 * Turns the draw mode of the settings into a call of one colouring function from a table.
 * ColourToolpaths first checks that the machine has the rotary axes the mode needs, then pairs
 * each recorded operation that has points with its keeper, and gathers those of all toolpaths into
 * one job for the chosen function. Both checks throw before any keeper or setting has been
 * changed.
 */
#include <rovan/toolpath/colouring/colourtoolpaths.h>

#include <rovan/operations/store/vxRovanCoreOperation.h>
#include <rovan/toolpath/colouring/colourings.h>
#include <rovan/toolpath/settings/drawmodes.h>
#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>

#include <misc/messages/codes.h>

#include <algorithm>
#include <iterator>

namespace tpgraphic
{
namespace
{

/// In the order of the draw modes.
constexpr void (*colourings[])(const ColouringJob&) = {
    nullptr, // what hosts have drawn has its colours already
    &ColourByTool,
    &ColourByOperation,
    &ColourCurrentOperation,
    &ColourBySequence,
    &ColourByMeasurement,
    &ColourByMeasurement,
    &ColourByMeasurement,
    &ColourByMeasurement,
    &ColourByAxisReversal,
    &ColourByAxisReversal,
    &ColourByMeasurement,
    &ColourByMeasurement,
    &ColourByMeasurement,
    &ColourByLinearReversal,
    &ColourByMeasurement,
    &ColourByMeasurement,
    &ColourByInterference,
    &ColourByFeed,
    &ColourByHeight,
    &ColourByMeasurement,
    &ColourByRemovedMaterial,
};
// This compares only the lengths. Since the mode itself is the index, a new draw mode needs its
// function at the same place in the table.
static_assert(std::size(colourings) == drawModes.size());

std::vector<ColouredOperation> CollectOperations(const ColouredToolpath& toolpath)
{
    const auto& [recording, graphic] = toolpath;
    auto& keepers = *graphic.GetOperationsVectorPtr();
    // One point for each move is what lets the colourings use a point's index for moves and axis
    // values, too. An operation without points passes, as it is left out below.
    const auto isWhole = [](const RecordedOperation& recorded)
    { return !HasPoints(recorded) || recorded.points->size() == recorded.operation->moves.size(); };
    if (keepers.size() != recording.operations.size() || !std::ranges::all_of(recording.operations, isWhole))
        throw vxRovanToolpathExceptionHandler(0, u"Polylines have different size.\nCheck the algorithm please!");

    std::vector<ColouredOperation> operations;
    // The index still counts the operations that are skipped, so it stays comparable with the
    // current operation and with places in a scheme. With points in operations 0 and 2 only, the
    // indices are 0 and 2.
    for (std::size_t index = 0; index < keepers.size(); ++index)
        if (const RecordedOperation& recorded = recording.operations[index]; HasPoints(recorded))
            operations.push_back({recorded, keepers[index], index, index + 1 == keepers.size()});
    return operations;
}

void CheckRotaryAxes(vxToolpathColorScheme::ToolpathDrawModes mode, const ColouringSituation& situation)
{
    const RotaryAxes axes = GetDrawMode(mode).axes;
    const bool needsFirst = axes == RotaryAxes::First || axes == RotaryAxes::Both;
    const bool needsSecond = axes == RotaryAxes::Second || axes == RotaryAxes::Both;
    // An axis the mode doesn't need may be missing: a mode for the second axis passes with an
    // empty first name.
    if ((!needsFirst || !situation.rotaryAxes[0].empty()) && (!needsSecond || !situation.rotaryAxes[1].empty()))
        return;
    if (mode == vxToolpathColorScheme::FirstRotaryAxis || mode == vxToolpathColorScheme::SecondRotaryAxis)
        throw vxRovanToolpathExceptionHandler(
            0, u"vxToolpathGenericAxisValue mode - failed to retrieve machine's rotary axis!");
    throw vxRovanToolpathExceptionHandler(codes::AxisNotRetrieved, u"Could not retrieve the specified axis!");
}

} // namespace

void ColourToolpaths(std::span<const ColouredToolpath> toolpaths, vxToolpathGraphicIniParams& settings,
                     const ColouringSituation& situation)
{
    const vxToolpathColorScheme::ToolpathDrawModes mode = settings.GetDrawMode();
    CheckRotaryAxes(mode, situation);
    const auto colour = colourings[mode];
    // For this mode the sizes aren't checked either.
    if (colour == nullptr)
        return;

    ColouringJob job{toolpaths, {}, settings, situation};
    for (const ColouredToolpath& toolpath : toolpaths)
        std::ranges::move(CollectOperations(toolpath), std::back_inserter(job.operations));
    colour(job);
}

} // namespace tpgraphic
