/*
 * Colours each move by how far along the whole way it starts, from the first colour of the scheme
 * to the last. The scheme is turned into a fine gradient, the ways of the operations are measured,
 * and each operation index gets the length at which it begins. Painting then adds up the segments
 * again and turns each start into a place in the gradient.
 */
#include <rovan/toolpath/colouring/colourings.h>
#include <rovan/toolpath/colouring/measurements.h>
#include <rovan/toolpath/colouring/painting.h>
#include <rovan/toolpath/colouring/schemefitting.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <map>

namespace tpgraphic
{
namespace
{

constexpr std::size_t Steps = 2700; ///< finer than anybody sees

misc::vxColor Mix(const misc::vxColor& first, const misc::vxColor& second, double share)
{
    const auto mix = [&](float from, float to) { return static_cast<float>(from + (to - from) * share); };
    return {mix(first.GetRed(), second.GetRed()),
            mix(first.GetGreen(), second.GetGreen()),
            mix(first.GetBlue(), second.GetBlue())};
}

/// From the first colour to the last. The values of the scheme say where on the way the others stand.
Palette MakeGradient(const vxToolpathColorScheme& scheme)
{
    const Palette colors = MakePalette(scheme);
    std::vector<double> values;
    for (const auto& [value, color] : scheme.GetColorList())
        values.push_back(misc::FromString<std::uint32_t>(value));

    Palette gradient;
    for (std::size_t step = 0; step <= Steps; ++step)
    {
        const double share = static_cast<double>(step) / Steps;
        const double value = values.front() + (values.back() - values.front()) * share;
        // Only the inner values are searched, so place - 1 and place both exist, given two colours
        // or more. For values 0, 10, 40 and the middle step, value is 20, place is 2, and the mix
        // is a third of the way from the second colour to the third. Equal neighbours have no
        // width and give the later colour.
        const auto next = std::upper_bound(values.begin() + 1, values.end() - 1, value);
        const auto place = static_cast<std::size_t>(next - values.begin());
        const double width = values[place] - values[place - 1];
        gradient.colors.push_back(
            Mix(colors.colors[place - 1], colors.colors[place], width > 0 ? (value - values[place - 1]) / width : 1));
    }
    return gradient;
}

struct WayLength
{
    double all = 0;
    double toLastMove = 0; ///< how far it is to where the last move starts
};

WayLength MeasureWay(const ColouredOperation& operation)
{
    WayLength length;
    for (std::size_t segment = 0; segment < operation.GetSegmentCount(); ++segment)
        if (const float added = GetLength(GetWay(operation, segment)); added > 0)
        {
            // Segments without length are left out, or one at the end would shift this to the end
            // of the way: lengths 3, 0, 5, 0 give 3, and 8 in all.
            length.toLastMove = length.all;
            length.all += added;
        }
    return length;
}

} // namespace

void ColourBySequence(const ColouringJob& job)
{
    vxToolpathColorScheme scheme = job.GetScheme();
    // MakeGradient reads the first and last value and searches between them, so it must not see
    // fewer than two.
    RequireSeveralColours(scheme);
    scheme.Sort(true, false);
    const Palette gradient = MakeGradient(scheme);
    job.StoreScheme(scheme);

    // Tools that work in the same operation do so side by side; the longest way counts.
    std::vector<WayLength> lengths;
    std::map<std::size_t, double> starts; // first the lengths of the operations
    for (const ColouredOperation& operation : job.operations)
    {
        lengths.push_back(MeasureWay(operation));
        double& length = starts[operation.index];
        length = std::max(length, lengths.back().all);
    }
    double sum = 0;
    // Turns lengths into starts in ascending order of the index: 7, 5, 4 become 0, 7, 12.
    for (auto& [index, start] : starts)
        start = std::exchange(sum, sum + start);
    double lastStart = 0;
    for (std::size_t index = 0; index < lengths.size(); ++index)
        lastStart = std::max(lastStart, starts[job.operations[index].index] + lengths[index].toLastMove);

    for (const ColouredOperation& operation : job.operations)
        Paint(operation,
              gradient,
              [&, way = starts[operation.index]](std::size_t segment) mutable -> std::size_t
              {
                  // The way is summed up from call to call, so this relies on getting each segment
                  // once and in order. Every operation has its own copy, beginning at its start.
                  const double start = std::exchange(way, way + GetLength(GetWay(operation, segment)));
                  // The last move to start gets the last colour. A segment without length after it
                  // starts later still, hence the limit of 1; with a single move lastStart is 0
                  // and the first colour is used.
                  return lastStart > 0 ? static_cast<std::size_t>(std::min(start / lastStart, 1.0) * Steps) : 0;
              });
}

} // namespace tpgraphic
