/*
 * Colours toolpaths by something measured on each move, such as an axis value, a turn or a length.
 * ColourByMeasurement picks a row of the table by the draw mode: its first function measures all
 * operations, its second fits the scheme's values to the range found. The fitted scheme is parted
 * into bands, stored in the settings, and used to paint each operation. All measurements share one
 * layout: a list for each operation of the job, in the same order, with an entry for each point,
 * so that segment k has its value at k + 1.
 */
#include <rovan/operations/store/vxRovanCoreOperation.h>
#include <rovan/toolpath/colouring/ColourBands.h>
#include <rovan/toolpath/colouring/colourings.h>
#include <rovan/toolpath/colouring/measurements.h>
#include <rovan/toolpath/colouring/schemefitting.h>
#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>

#include <misc/core/numbertext.h>
#include <misc/messages/codes.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

namespace tpgraphic
{
namespace
{

/// What the move to each point of an operation is like, or Nothing. No line leads to the first point, but what is known
/// of it counts for the scale.
using Measurements = std::vector<float>;
using AllMeasurements = std::vector<Measurements>;
using ModeNumber = vxToolpathColorScheme::ToolpathDrawModes;

// Comparisons with it are false, so FindRange passes over it without a test. Painting has to ask
// with isnan.
constexpr float Nothing = std::numeric_limits<float>::quiet_NaN();

// Ways up to these lengths are stops. A turn on the spot has a little length, too, on account of rounding.
constexpr float LongestStop = 1e-6F;
constexpr float LongestStopOfLines = 0.001001F; ///< for the shape of the way itself

/// @param measure gives the value of a segment of an operation
template <class Measure>
AllMeasurements MeasureAll(const ColouringJob& job, const Measure& measure)
{
    AllMeasurements all;
    for (const ColouredOperation& operation : job.operations)
    {
        // The entry for the first point comes before those of the segments. The count of segments
        // is one less than that of the points and would wrap for an empty list, but the job leaves
        // out operations without points.
        Measurements& values = all.emplace_back(1, Nothing);
        for (std::size_t segment = 0; segment < operation.GetSegmentCount(); ++segment)
            values.push_back(measure(operation, segment));
    }
    return all;
}

template <std::size_t Axis>
AllMeasurements MeasureAxisValues(const ColouringJob& job)
{
    return SampleAxis(job, Axis);
}

template <std::size_t Axis>
AllMeasurements MeasureAxisChanges(const ColouringJob& job)
{
    AllMeasurements all = SampleAxis(job, Axis);
    for (Measurements& values : all)
    {
        // The values 10, 30, 25 become 10, 20, -5. The first is no difference but the value
        // itself, so it is replaced by Nothing, or it would widen the scale.
        std::adjacent_difference(values.begin(), values.end(), values.begin());
        values.front() = Nothing;
    }
    return all;
}

template <std::size_t Axis>
AllMeasurements MeasureAxisRates(const ColouringJob& job)
{
    AllMeasurements all = MeasureAxisChanges<Axis>(job);
    for (std::size_t index = 0; index < all.size(); ++index)
        for (std::size_t segment = 0; segment < job.operations[index].GetSegmentCount(); ++segment)
        {
            // A change of -20 over a way of 4 gives 5: the direction of the turn doesn't count.
            // Stops are left out before the division, which would otherwise yield huge or infinite
            // rates.
            const float length = GetLength(GetWay(job.operations[index], segment));
            float& value = all[index][segment + 1];
            value = length > LongestStop ? std::abs(value) / length : Nothing;
        }
    return all;
}

/// @param leastLength as which shorter ways count
AllMeasurements MeasureToolAxisRates(const ColouringJob& job, float leastLength)
{
    return MeasureAll(job,
                      [=](const ColouredOperation& operation, std::size_t segment)
                      {
                          const auto& axes = operation.recorded.toolAxes;
                          const float length = GetLength(GetWay(operation, segment));
                          // The least length only limits the divisor: an angle of 2 over a way of
                          // 0.0001 gives 20000, but with a least length of 0.001 it gives 2000.
                          // Which segments have a value doesn't depend on it.
                          return length > LongestStop
                                     ? GetAngle(axes[segment], axes[segment + 1]) / std::max(length, leastLength)
                                     : Nothing;
                      });
}

AllMeasurements MeasureToolAxisRates(const ColouringJob& job)
{
    return MeasureToolAxisRates(job, 0);
}

AllMeasurements MeasurePoleAngles(const ColouringJob& job)
{
    AllMeasurements all;
    for (const ColouredOperation& operation : job.operations)
    {
        if (operation.recorded.poleAngles.empty())
            throw vxRovanToolpathExceptionHandler(codes::AxisNotRetrieved, u"Could not retrieve the specified axis!");
        // These come ready from the recording with an entry for each point, so the first point
        // counts for the scale here.
        all.push_back(operation.recorded.poleAngles);
    }
    return all;
}

/// How sharply the way turns, in degrees; not at all at the start and after a stop.
AllMeasurements MeasureTurns(const ColouringJob& job)
{
    return MeasureAll(job,
                      [](const ColouredOperation& operation, std::size_t segment)
                      {
                          const Direction way = GetWay(operation, segment);
                          // Only the segment directly before is looked at, and the first segment
                          // is compared with a direction of no length.
                          const Direction before = segment > 0 ? GetWay(operation, segment - 1) : Direction();
                          return GetLength(way) > LongestStopOfLines ? GetAngle(before, way) : Nothing;
                      });
}

/// What the simulation cuts into pieces, such as arcs, is one move for users: each piece has the length of all.
AllMeasurements MeasureLengths(const ColouringJob& job)
{
    AllMeasurements all;
    for (const ColouredOperation& operation : job.operations)
    {
        const opCollection::CoreMoves& moves = operation.recorded.operation->moves;
        Measurements& values = all.emplace_back(1, Nothing);
        float length = 0;
        for (std::size_t point = 1; point < operation.GetPoints().size(); ++point)
        {
            length += GetLength(GetWay(operation, point - 1));
            // The sum goes on over the pieces of a move until one that is no sub-move ends it. The
            // last point ends it in any case, or the final pieces would be left without values.
            if (moves[point].IsSubMove() && point < operation.GetSegmentCount())
                continue;
            // Fills in all entries since the last move that ended: pieces of 1, 1 and 2 get the
            // length 4 each.
            values.resize(point + 1, length > LongestStop ? length : Nothing);
            length = 0;
        }
    }
    return all;
}

std::optional<ValueRange> FindRange(const AllMeasurements& all)
{
    // The limits start the wrong way round. If no number turns up they stay so, and the result is
    // empty.
    ValueRange range{std::numeric_limits<float>::max(), std::numeric_limits<float>::lowest()};
    for (const Measurements& values : all)
        for (const float value : values)
        {
            // In this order, what is no number changes nothing.
            range.lowest = value < range.lowest ? value : range.lowest;
            range.highest = value > range.highest ? value : range.highest;
        }
    return range.lowest <= range.highest ? std::optional(range) : std::nullopt;
}

// These fit the values of a scheme to what is measured.

constexpr float LeastRateStep = 0.01F;

void FitToAxisValues(const ColouringJob& job, vxToolpathColorScheme& scheme, const AllMeasurements&,
                     const ValueRange& range)
{
    // ColourByMeasurement reads this range again after the fit. As it is 1 by then, whole turns
    // are not dropped, and the values still suit the scale that has just been fitted to them.
    vxTpIniAxisScale scale = job.settings.GetTpIniAxisScale();
    scale.SetRange(static_cast<vxTpIniAxisScale::Range>(1));
    job.settings.SetTpIniAxisScale(scale);
    FitToRangeOrValue(scheme, range);
}

void FitToPoleAngles(const ColouringJob&, vxToolpathColorScheme& scheme, const AllMeasurements&,
                     const ValueRange& range)
{
    FitToRangeOrValue(scheme, range);
}

void FitToAxisChanges(const ColouringJob&, vxToolpathColorScheme& scheme, const AllMeasurements&,
                      const ValueRange& range)
{
    // Only the size of the largest change counts: a range from -30 to 20 gives 30.
    FitToChanges(scheme, std::max(std::abs(range.lowest), std::abs(range.highest)));
}

/// Ways without corners leave the scale as it is: what seems to turn there is rounded.
void FitToTurns(const ColouringJob&, vxToolpathColorScheme& scheme, const AllMeasurements&, const ValueRange& range)
{
    constexpr float SmallestTurn = 0.001F; // degrees
    if (range.highest > SmallestTurn)
        FitToRange(scheme, range);
}

void FitToLengths(const ColouringJob&, vxToolpathColorScheme& scheme, const AllMeasurements&, const ValueRange& range)
{
    FitToRange(scheme, range);
}

void FitToToolAxisRates(const ColouringJob& job, vxToolpathColorScheme& scheme, const AllMeasurements&,
                        const ValueRange&)
{
    constexpr float LeastLength = 0.001F; // else turns on the spot would leave one colour for all the rest
    // The range that was passed in is not used, as it comes from the unlimited rates. The result
    // can be dereferenced because both measurements have numbers for the same segments, and this
    // is only called when a range was found.
    FitToRange(scheme, *FindRange(MeasureToolAxisRates(job, LeastLength)), LeastRateStep);
}

/// The fastest don't count, unless the user has chosen otherwise.
void FitToAxisRates(const ColouringJob& job, vxToolpathColorScheme& scheme, const AllMeasurements& all,
                    const ValueRange& range)
{
    constexpr std::size_t FastestOfTen = 3;
    ValueRange chosen = range;
    // When range and schema are both 0, the upper limit is lowered. With range 0 and schema 1, the
    // scheme keeps its own limits, taken from its first and last entries, so it must be sorted by
    // then. Otherwise the measured range holds.
    const vxTpIniAxisChange& scale = job.settings.GetTpIniAxisChange(scheme.GetDrawMode());
    if (scale.GetRange() == 0 && scale.GetSchema() == 0)
    {
        std::vector<float> rates;
        for (const Measurements& values : all)
            std::ranges::remove_copy_if(values, std::back_inserter(rates), [](float rate) { return std::isnan(rate); });
        // Of 10 rates, 3 are passed over and the seventh smallest becomes the upper limit. There
        // is at least one rate, since the caller has found a range, and a single one is its own
        // limit.
        const auto highest = rates.end() - 1 - static_cast<std::ptrdiff_t>(rates.size() * FastestOfTen / 10);
        std::ranges::nth_element(rates, highest);
        chosen.highest = *highest;
    }
    else if (scale.GetRange() == 0 && scale.GetSchema() == 1 && !scheme.Empty())
        chosen = {misc::FromString<float>(scheme.GetColorList().front().first),
                  misc::FromString<float>(scheme.GetColorList().back().first)};
    FitToRange(scheme, chosen, LeastRateStep);
}

struct MeasuringColouring
{
    ModeNumber mode;
    AllMeasurements (*measure)(const ColouringJob& job);
    void (*fit)(const ColouringJob& job, vxToolpathColorScheme& scheme, const AllMeasurements& all,
                const ValueRange& range);
};

// The row is looked up without a check, so each mode that is coloured this way needs one here.
// ColourByMeasurement also compares the fit functions to decide about whole turns and stops:
// putting another function into a row changes that, too.
constexpr MeasuringColouring measuringColourings[] = {
    {ModeNumber::FirstRotaryAxis, &MeasureAxisValues<0>, &FitToAxisValues},
    {ModeNumber::SecondRotaryAxis, &MeasureAxisValues<1>, &FitToAxisValues},
    {ModeNumber::FirstRotaryAxisValueChange, &MeasureAxisChanges<0>, &FitToAxisChanges},
    {ModeNumber::SecondRotaryAxisValueChange, &MeasureAxisChanges<1>, &FitToAxisChanges},
    {ModeNumber::FirstRotaryAxisChange, &MeasureAxisRates<0>, &FitToAxisRates},
    {ModeNumber::SecondRotaryAxisChange, &MeasureAxisRates<1>, &FitToAxisRates},
    {ModeNumber::ToolAxisChange, &MeasureToolAxisRates, &FitToToolAxisRates},
    {ModeNumber::LiniarAxisOrientationChange, &MeasureTurns, &FitToTurns},
    {ModeNumber::SegmentLength, &MeasureLengths, &FitToLengths},
    {ModeNumber::AxisPole, &MeasurePoleAngles, &FitToPoleAngles},
};

/// An axis may have turned several times; then what is left of the last turn counts.
void DropWholeTurns(AllMeasurements& all)
{
    // A value of 750 becomes 30, and -370 becomes -10, as the sign stays. Nothing stays Nothing.
    constexpr float FullTurn = 360;
    for (Measurements& values : all)
        for (float& value : values)
            value = std::fmod(value, FullTurn);
}

void DropStops(AllMeasurements& lengths)
{
    // This limit is larger than the one used in measuring, so very short ways still count for the
    // scale but get no colour of their own.
    for (Measurements& values : lengths)
        std::ranges::replace_if(values, [](float length) { return length <= LongestStopOfLines; }, Nothing);
}

} // namespace

void ColourByMeasurement(const ColouringJob& job)
{
    vxToolpathColorScheme scheme = job.GetScheme();
    scheme.Sort(true, false);
    const MeasuringColouring& colouring =
        *std::ranges::find(measuringColourings, scheme.GetDrawMode(), &MeasuringColouring::mode);
    AllMeasurements all = colouring.measure(job);
    // Without auto-adjustment, a scheme is fitted once, and the flag then keeps its values. If
    // nothing could be measured, the flag stays unset and the next colouring tries again.
    if (job.settings.IsAutoAdjustEnabled() || !scheme.IsRestoreProgramSpecificParamsFlagEnabled())
        if (const std::optional<ValueRange> range = FindRange(all))
        {
            colouring.fit(job, scheme, all, *range);
            scheme.SetRestoreProgramSpecificParamsFlag(true);
        }
    // Both of these come after the fit, which is to see the values as they were measured.
    if (colouring.fit == &FitToAxisValues && job.settings.GetTpIniAxisScale().GetRange() == 0)
        DropWholeTurns(all);
    if (colouring.fit == &FitToLengths)
        DropStops(all);

    // Works on a copy, so the entry it may add for the lowest value doesn't get into the stored
    // scheme. As it comes before the storing, a value that is no number throws while the old
    // scheme is still in the settings.
    const ColourBands bands(scheme);
    job.StoreScheme(scheme);
    for (std::size_t index = 0; index < all.size(); ++index)
        Paint(job.operations[index],
              bands.GetPalette(),
              [&, band = std::size_t{0}](std::size_t segment) mutable
              {
                  // A segment without a value keeps the band of the one before: if the second of
                  // three has Nothing, it looks like the first. This relies on the segments being
                  // asked for in their order. Each operation begins with band 0 again.
                  const float value = all[index][segment + 1];
                  if (!std::isnan(value))
                      band = bands.Find(value);
                  return band;
              });
}

} // namespace tpgraphic
