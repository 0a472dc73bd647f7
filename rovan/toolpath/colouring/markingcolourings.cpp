/*
 * Colours each segment by how it moves compared with the one before or with the tool's axis, and
 * draws the segments that stand out thick. Each function makes sure that the scheme has enough
 * entries, makes a palette of it, and gives Paint a function that returns a place in that palette.
 * The two for reversals remember the last direction from segment to segment, so they depend on
 * being asked in order, and they start afresh with each operation.
 */
#include <rovan/toolpath/colouring/colourings.h>
#include <rovan/toolpath/colouring/measurements.h>
#include <rovan/toolpath/colouring/painting.h>
#include <rovan/toolpath/data/movekinds.h>
#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>

#include <algorithm>
#include <cmath>

namespace tpgraphic
{
namespace
{

const vxToolpathColorScheme& GetScheme(const ColouringJob& job, std::size_t leastCount, const char16_t* error)
{
    const vxToolpathColorScheme& scheme = job.GetScheme();
    // Paint uses the returned places without checking them, so a short scheme has to be refused
    // before anything is painted.
    if (scheme.Size() < leastCount)
        throw vxRovanToolpathExceptionHandler(0, error);
    return scheme;
}

} // namespace

void ColourByAxisReversal(const ColouringJob& job)
{
    // The values are places in the palette, so their order is the order of the scheme's entries.
    enum Kind : std::size_t
    {
        Positive,
        Reversal,
        Negative
    };
    constexpr float SmallestAngle = 1e-6F; // of degrees
    Palette palette =
        MakePalette(GetScheme(job, 3, u"At least 3 entry colors are needed to build axis reversal toolpath!"));
    palette.thickLines = {Reversal, 1.5F};
    const std::size_t axis = job.settings.GetDrawMode() == vxToolpathColorScheme::FirstRotaryAxisReversal ? 0 : 1;
    const std::vector<std::vector<float>> samples = SampleAxis(job, axis);
    const bool ignoresLinks = job.settings.GetIgnoreLinksOnReversal();
    const float threshold = static_cast<float>(job.settings.GetRotaryAxisReversalThresholdAngle()) + SmallestAngle;
    for (std::size_t index = 0; index < samples.size(); ++index)
    {
        const ColouredOperation& operation = job.operations[index];
        // The samples lie in the order of the job's operations, with one value for each point, so
        // segment + 1 is still within them.
        auto getKind = [&, values = std::span(samples[index]), last = Positive](std::size_t segment) mutable
        {
            // The shorter way, since many controls count from 0 to 360.
            const float turn = std::remainder(values[segment + 1] - values[segment], 360.0F);
            const Kind before = last;
            // From 350 to 10 the remainder of -340 is 20, a positive turn. A segment that stands
            // still keeps the last direction, so a pause between two turns doesn't hide a
            // reversal.
            if (std::abs(turn) > SmallestAngle)
                last = turn > 0 ? Positive : Negative;
            // The first segment can't be a reversal, since the Positive that it is compared with
            // is only a starting value. A turn back that isn't above the threshold still changes
            // the direction, and so the colour, but isn't marked.
            const bool isReversal = segment > 0 && last != before && std::abs(turn) > threshold;
            const bool isIgnored =
                ignoresLinks && rovan::GetMoveKind(operation.keeper.GetMoveType(segment)) == rovan::MoveKind::Link;
            return isReversal && !isIgnored ? Reversal : last;
        };
        Paint(operation, palette, getKind);
    }
}

void ColourByLinearReversal(const ColouringJob& job)
{
    Palette palette =
        MakePalette(GetScheme(job, 2, u"At least 2 entry colors are needed to build liniar axis reversal toolpath!"));
    palette.thickLines = {1, 1.75F};
    // In degrees between two ways: 0 is straight on, 180 straight back.
    const auto threshold = static_cast<float>(job.settings.GetLiniarAxisReversalThresholdAngle());
    for (const ColouredOperation& operation : job.operations)
        Paint(operation,
              palette,
              [&, last = Direction()](std::size_t segment) mutable -> std::size_t
              {
                  const Direction way = GetWay(operation, segment);
                  // The first segment is compared with a direction without length, which gives 0,
                  // so it isn't marked by a threshold above 0.
                  const float turn = GetAngle(last, way);
                  if (way != Direction()) // a stop doesn't hide a turn
                      last = way;
                  return turn >= threshold ? 1 : 0;
              });
}

void ColourByHeight(const ColouringJob& job)
{
    enum Slope : std::size_t
    {
        Plunge,
        Down,
        Level,
        Up,
        Retract
    };
    constexpr float Flat = 3; ///< degrees; so much may be missing to the tool's axis, too
    Palette palette =
        MakePalette(GetScheme(job, 5, u"At least 5 entry colors are needed to build heigth change toolpath!"));
    palette.thickLines = {Plunge, 2};
    for (const ColouredOperation& operation : job.operations)
        Paint(operation,
              palette,
              [&](std::size_t segment)
              {
                  const Direction way = GetWay(operation, segment);
                  // Without this, a segment without length would have an angle of 0, thus a
                  // descent of -90, and would count as a retract.
                  if (way == Direction())
                      return Level;
                  // Positive against the tool's axis, negative along it. Straight down is 180 - 90
                  // = 90 and a plunge from 87 on; 45 is down, 0 is level, and -87 or less is a
                  // retract.
                  const float descent = GetAngle(operation.recorded.toolAxes[segment], way) - 90;
                  if (std::abs(descent) < Flat)
                      return Level;
                  if (descent > 0)
                      return descent >= 90 - Flat ? Plunge : Down;
                  return descent <= Flat - 90 ? Retract : Up;
              });
}

} // namespace tpgraphic
