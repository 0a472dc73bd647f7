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

namespace tpgraphic
{
namespace
{

using AllMeasurements = std::vector<Measurements>;
using ModeNumber = vxToolpathColorScheme::ToolpathDrawModes;

constexpr float FullTurn = 360; ///< degrees

/// @param measure gives the value of a segment of an operation
template <class Measure>
AllMeasurements MeasureAll(const ColouringJob& job, Measure&& measure)
{
    AllMeasurements all;
    for (const ColouredOperation& operation : job.operations)
    {
        Measurements& values = all.emplace_back(operation.GetSegmentCount());
        for (std::size_t segment = 0; segment < values.size(); ++segment)
            values[segment] = measure(operation, segment);
    }
    return all;
}

/// What an axis does in the segments.
/// @param measure is given a segment with the values of the axis at its ends
template <class Measure>
AllMeasurements MeasureAxis(const ColouringJob& job, std::size_t axis, Measure&& measure)
{
    AllMeasurements all = SampleAxis(job, axis);
    for (std::size_t index = 0; index < all.size(); ++index)
    {
        const ColouredOperation& operation = job.operations[index];
        Measurements& values = all[index];
        for (std::size_t segment = 0; segment < operation.GetSegmentCount(); ++segment)
            values[segment] = measure(operation, segment, values[segment], values[segment + 1]);
        values.pop_back();
    }
    return all;
}

template <std::size_t Axis>
AllMeasurements MeasureAxisValues(const ColouringJob& job)
{
    return MeasureAxis(job, Axis, [](const auto&, std::size_t, float, float end) { return end; });
}

/// How far the axis turns in a segment.
float GetTurn(const ColouredOperation& operation, std::size_t segment, const misc::vxstring& axis, float start,
              float end)
{
    const auto shortWays = operation.recorded.shortWays.find(segment + 1);
    const bool isShort =
        shortWays != operation.recorded.shortWays.end() &&
        std::ranges::any_of(shortWays->second,
                            [place = operation.recorded.operation->axisNames.Find(axis)](std::size_t each)
                            { return each == place; });
    return isShort ? std::remainder(end - start, FullTurn) : end - start;
}

template <std::size_t Axis>
AllMeasurements MeasureAxisChanges(const ColouringJob& job)
{
    return MeasureAxis(job,
                       Axis,
                       [&](const ColouredOperation& operation, std::size_t segment, float start, float end)
                       { return GetTurn(operation, segment, job.situation.rotaryAxes[Axis], start, end); });
}

/// Something that changes in a segment, for each unit of its length.
float GetRate(const ColouredOperation& operation, std::size_t segment, float change)
{
    const float length = GetLengthOfWay(operation, segment);
    return length > 0 ? std::abs(change) / length : Nothing;
}

template <std::size_t Axis>
AllMeasurements MeasureAxisRates(const ColouringJob& job)
{
    return MeasureAxis(job,
                       Axis,
                       [&](const ColouredOperation& operation, std::size_t segment, float start, float end)
                       {
                           const misc::vxstring& axis = job.situation.rotaryAxes[Axis];
                           return GetRate(operation, segment, GetTurn(operation, segment, axis, start, end));
                       });
}

AllMeasurements MeasureToolAxisRates(const ColouringJob& job)
{
    return MeasureAll(job,
                      [](const ColouredOperation& operation, std::size_t segment)
                      {
                          const auto& axes = operation.recorded.toolAxes;
                          return GetRate(operation, segment, GetAngle(axes[segment], axes[segment + 1]));
                      });
}

AllMeasurements MeasurePoleAngles(const ColouringJob& job)
{
    if (std::ranges::any_of(job.operations,
                            [](const ColouredOperation& operation) { return operation.recorded.poleAngles.empty(); }))
        throw vxRovanToolpathExceptionHandler(codes::AxisNotRetrieved, u"Could not retrieve the specified axis!");
    return MeasureAll(job,
                      [](const ColouredOperation& operation, std::size_t segment)
                      { return operation.recorded.poleAngles[segment + 1]; });
}

AllMeasurements MeasureAllTurns(const ColouringJob& job)
{
    AllMeasurements all;
    std::ranges::transform(job.operations, std::back_inserter(all), &MeasureTurns);
    return all;
}

/// What the simulation cuts into pieces, such as arcs, is one move for users: each piece has the length of all.
AllMeasurements MeasureLengths(const ColouringJob& job)
{
    AllMeasurements all;
    for (const ColouredOperation& operation : job.operations)
    {
        const opCollection::CoreMoves& moves = operation.recorded.operation->moves;
        Measurements values(operation.GetSegmentCount());
        float length = 0;
        for (std::size_t segment = 0, first = 0; segment < values.size(); ++segment)
        {
            length += GetLengthOfWay(operation, segment);
            if (moves[segment + 1].IsSubMove() && segment + 1 < values.size())
                continue;
            std::fill(values.begin() + static_cast<std::ptrdiff_t>(first),
                      values.begin() + static_cast<std::ptrdiff_t>(segment) + 1,
                      length > operation.shortestMove ? length : Nothing);
            first = segment + 1;
            length = 0;
        }
        all.push_back(std::move(values));
    }
    return all;
}

std::optional<ValueRange> FindRange(const AllMeasurements& all)
{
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

/// So many of a hundred values don't exceed it, whichever their signs. Zeros don't count; it is 0 when there is nothing
/// else.
float FindUsualHighest(const AllMeasurements& all, std::size_t percentage)
{
    std::vector<float> values;
    for (const Measurements& some : all)
        for (const float value : some)
            if (std::abs(value) > 0)
                values.push_back(std::abs(value));
    if (values.empty())
        return 0;
    const std::size_t jerks = values.size() * (100 - percentage) / 100;
    const auto usual = values.end() - 1 - static_cast<std::ptrdiff_t>(jerks);
    std::ranges::nth_element(values, usual);
    return *usual;
}

// These fit the values of a scheme to what is measured, and say whether there is anything to fit them to. A few jerks
// or long ways would leave one colour for all the rest, so they don't count where the last colour speaks for itself.

constexpr std::size_t MostValues = 95; ///< of a hundred
constexpr float LeastRange = 0.001F;   ///< of angles
constexpr float LeastRateStep = 0.01F;

bool FitToValues(const ColouringJob&, vxToolpathColorScheme& scheme, const AllMeasurements& all)
{
    const std::optional<ValueRange> range = FindRange(all);
    if (!range || range->highest - range->lowest < LeastRange)
        return false;
    FitToRange(scheme, *range);
    return true;
}

bool FitToAxisValues(const ColouringJob& job, vxToolpathColorScheme& scheme, const AllMeasurements& all)
{
    if (!FitToValues(job, scheme, all))
        return false;
    vxTpIniAxisScale scale = job.settings.GetTpIniAxisScale();
    scale.SetRange(static_cast<vxTpIniAxisScale::Range>(1));
    job.settings.SetTpIniAxisScale(scale);
    return true;
}

bool FitToAxisChanges(const ColouringJob&, vxToolpathColorScheme& scheme, const AllMeasurements& all)
{
    const float largest = FindUsualHighest(all, MostValues);
    if (largest < LeastRange)
        return false;
    FitToChanges(scheme, largest);
    return true;
}

bool FitToLengths(const ColouringJob& job, vxToolpathColorScheme& scheme, const AllMeasurements& all)
{
    const std::optional<ValueRange> range = FindRange(all);
    if (!range)
        return false;
    const float leastRange = job.operations.front().shortestMove; // in the units of the programme
    if (range->highest - range->lowest < leastRange)
        return false;
    const float usual = FindUsualHighest(all, MostValues);
    FitToRange(scheme, {range->lowest, usual - range->lowest < leastRange ? range->highest : usual});
    return true;
}

/// The first colour is the pole's, however far away all moves stay.
bool FitToPoleAngles(const ColouringJob&, vxToolpathColorScheme& scheme, const AllMeasurements& all)
{
    constexpr float Near = 5; ///< degrees
    const std::optional<ValueRange> range = FindRange(all);
    if (range)
        FitToRange(scheme, {0, std::max(range->highest, Near)});
    return range.has_value();
}

/// Nothing where nothing turns. The scale would stay for programmes in which it does, and show all of them as fast.
std::optional<ValueRange> FindRangeOfRates(const AllMeasurements& all)
{
    const std::optional<ValueRange> range = FindRange(all);
    return range && range->highest >= LeastRateStep ? range : std::nullopt;
}

bool FitToToolAxisRates(const ColouringJob&, vxToolpathColorScheme& scheme, const AllMeasurements& all)
{
    const std::optional<ValueRange> range = FindRangeOfRates(all);
    if (range)
        FitToRange(scheme, {range->lowest, FindUsualHighest(all, MostValues)}, LeastRateStep);
    return range.has_value();
}

bool FitToAxisRates(const ColouringJob& job, vxToolpathColorScheme& scheme, const AllMeasurements& all)
{
    constexpr std::size_t SlowerValues = 70; ///< of a hundred
    std::optional<ValueRange> range = FindRangeOfRates(all);
    if (!range)
        return false;
    const vxTpIniAxisChange& chosen = job.settings.GetTpIniAxisChange(scheme.GetDrawMode());
    if (chosen.GetRange() == 0 && chosen.GetSchema() == 0)
        range->highest = FindUsualHighest(all, SlowerValues);
    if (chosen.GetRange() == 0 && chosen.GetSchema() == 1 && !scheme.Empty())
        range = {misc::FromString<float>(scheme.GetColorList().front().first),
                 misc::FromString<float>(scheme.GetColorList().back().first)};
    FitToRange(scheme, *range, LeastRateStep);
    return true;
}

struct MeasuringColouring
{
    ModeNumber mode;
    AllMeasurements (*measure)(const ColouringJob& job);
    bool (*fit)(const ColouringJob& job, vxToolpathColorScheme& scheme, const AllMeasurements& all);
};

constexpr MeasuringColouring measuringColourings[] = {
    {ModeNumber::FirstRotaryAxis, &MeasureAxisValues<0>, &FitToAxisValues},
    {ModeNumber::SecondRotaryAxis, &MeasureAxisValues<1>, &FitToAxisValues},
    {ModeNumber::FirstRotaryAxisValueChange, &MeasureAxisChanges<0>, &FitToAxisChanges},
    {ModeNumber::SecondRotaryAxisValueChange, &MeasureAxisChanges<1>, &FitToAxisChanges},
    {ModeNumber::FirstRotaryAxisChange, &MeasureAxisRates<0>, &FitToAxisRates},
    {ModeNumber::SecondRotaryAxisChange, &MeasureAxisRates<1>, &FitToAxisRates},
    {ModeNumber::ToolAxisChange, &MeasureToolAxisRates, &FitToToolAxisRates},
    {ModeNumber::LiniarAxisOrientationChange, &MeasureAllTurns, &FitToValues},
    {ModeNumber::SegmentLength, &MeasureLengths, &FitToLengths},
    {ModeNumber::AxisPole, &MeasurePoleAngles, &FitToPoleAngles},
};

/// An axis may have turned several times; a scheme that knows one turn takes what is left of the last one.
void DropWholeTurns(const vxTpIniAxisScale& scale, const vxToolpathColorScheme& scheme, AllMeasurements& all)
{
    if (scale.GetRange() != 0 || scheme.Empty() ||
        misc::FromString<float>(scheme.GetColorList().back().first) > FullTurn)
        return;
    for (Measurements& values : all)
        for (float& value : values)
            value = std::fmod(value, FullTurn);
}

} // namespace

void ColourByMeasurement(const ColouringJob& job)
{
    vxToolpathColorScheme scheme = job.GetScheme();
    scheme.Sort(true, false);
    const MeasuringColouring& colouring =
        *std::ranges::find(measuringColourings, scheme.GetDrawMode(), &MeasuringColouring::mode);
    AllMeasurements all = colouring.measure(job);
    if (job.settings.IsAutoAdjustEnabled() || !scheme.IsRestoreProgramSpecificParamsFlagEnabled())
        if (colouring.fit(job, scheme, all))
            scheme.SetRestoreProgramSpecificParamsFlag(true);
    if (colouring.fit == &FitToAxisValues)
        DropWholeTurns(job.settings.GetTpIniAxisScale(), scheme, all);

    const ColourBands bands(scheme);
    job.StoreScheme(scheme);
    for (std::size_t index = 0; index < all.size(); ++index)
        Paint(job.operations[index],
              bands.GetPalette(),
              [&, band = bands.Find(0)](std::size_t segment) mutable
              {
                  const float value = all[index][segment];
                  if (!std::isnan(value))
                      band = bands.Find(value);
                  return band;
              });
}

} // namespace tpgraphic
