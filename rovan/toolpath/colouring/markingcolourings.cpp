#include <rovan/toolpath/colouring/colourings.h>
#include <rovan/toolpath/colouring/measurements.h>
#include <rovan/toolpath/colouring/painting.h>
#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>

#include <algorithm>
#include <cmath>

namespace tpgraphic
{
namespace
{

constexpr float SmallestAngle = 1e-6F; ///< of degrees

Palette MakeMarkingPalette(const ColouringJob& job, std::size_t leastCount, const char16_t* error,
                           const Palette::ThickLines& thickLines)
{
    const vxToolpathColorScheme& scheme = job.GetScheme();
    if (scheme.Size() < leastCount)
        throw vxRovanToolpathExceptionHandler(0, error);
    Palette palette = MakePalette(scheme);
    palette.thickLines = thickLines;
    return palette;
}

/// Notices when a rotary axis turns back.
class TurningSense
{
public:
    /// Places in the scheme.
    enum Kind : std::size_t
    {
        Positive,
        Reversal,
        Negative
    };

    /// @param threshold how far the axis has to turn back, in one or several moves, in degrees
    explicit TurningSense(float threshold) : m_threshold(threshold + SmallestAngle) {}

    Kind Turn(float start, float end)
    {
        // The shorter way, since many controls count from 0 to 360.
        float change = std::remainder(end - start, 360.0F);
        if (std::abs(change) <= SmallestAngle)
            return m_shown;
        m_shown = change > 0 ? Positive : Negative;
        if (!m_sense)
            m_sense = m_shown;
        const float back = m_shown == *m_sense ? -std::abs(change) : std::abs(change);
        m_turnedBack = std::max(m_turnedBack + back, 0.0F);
        if (m_turnedBack <= m_threshold)
            return m_shown;
        m_sense = m_shown;
        m_turnedBack = 0;
        return Reversal;
    }

    /// What the axis does now, reversed or not.
    [[nodiscard]] Kind GetSense() const noexcept { return m_shown; }

private:
    float m_threshold;
    Kind m_shown = Positive;
    std::optional<Kind> m_sense; ///< in which the axis turns on the whole
    float m_turnedBack = 0;
};

/// Ways on which nothing is cut.
bool IsLink(vxEnrichedPostedMoveN::Types type)
{
    using namespace vxEnrichedPostedMoveN;
    static constexpr Types links[] = {APPROACH_MOVE,
                                      CONNECTION_NOT_CLEAREANCE_ARREA_MOVE,
                                      CONNECTION_CLEAREANCE_ARREA_MOVE,
                                      RETRACT_MOVE,
                                      REWIND_RETRACT_MOVE,
                                      REWIND_MOVE,
                                      REWIND_APPROACH_MOVE};
    return std::ranges::find(links, type) != std::end(links);
}

} // namespace

void ColourByAxisReversal(const ColouringJob& job)
{
    const Palette palette = MakeMarkingPalette(
        job, 3, u"At least 3 entry colors are needed to build axis reversal toolpath!", {TurningSense::Reversal, 1.5F});
    const std::size_t axis = job.settings.GetDrawMode() == vxToolpathColorScheme::FirstRotaryAxisReversal ? 0 : 1;
    const std::vector<std::vector<float>> samples = SampleAxis(job, axis);
    const bool ignoresLinks = job.settings.GetIgnoreLinksOnReversal();
    const auto threshold = static_cast<float>(job.settings.GetRotaryAxisReversalThresholdAngle());
    for (std::size_t index = 0; index < samples.size(); ++index)
    {
        const ColouredOperation& operation = job.operations[index];
        const std::vector<float>& values = samples[index];
        Paint(operation,
              palette,
              [&, sense = TurningSense(threshold)](std::size_t segment) mutable
              {
                  const auto kind = sense.Turn(values[segment], values[segment + 1]);
                  const bool isIgnored =
                      kind == TurningSense::Reversal && ignoresLinks && IsLink(operation.keeper.GetMoveType(segment));
                  return isIgnored ? sense.GetSense() : kind;
              });
    }
}

void ColourByLinearReversal(const ColouringJob& job)
{
    const Palette palette = MakeMarkingPalette(
        job, 2, u"At least 2 entry colors are needed to build liniar axis reversal toolpath!", {1, 1.75F});
    const auto threshold = static_cast<float>(job.settings.GetLiniarAxisReversalThresholdAngle());
    for (const ColouredOperation& operation : job.operations)
        Paint(operation,
              palette,
              [turns = MeasureTurns(operation), threshold, last = std::size_t{0}](std::size_t segment) mutable
              {
                  if (!std::isnan(turns[segment]))
                      last = turns[segment] >= threshold ? 1 : 0;
                  return last;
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
    const Palette palette =
        MakeMarkingPalette(job, 5, u"At least 5 entry colors are needed to build heigth change toolpath!", {Plunge, 2});
    for (const ColouredOperation& operation : job.operations)
        Paint(operation,
              palette,
              [&](std::size_t segment)
              {
                  const std::optional<Direction> way = GetWay(operation, segment);
                  if (!way)
                      return Level;
                  const float descent = GetAngle(operation.recorded.toolAxes[segment], *way) - 90;
                  if (std::abs(descent) < Flat)
                      return Level;
                  if (descent > 0)
                      return descent >= 90 - Flat ? Plunge : Down;
                  return descent <= Flat - 90 ? Retract : Up;
              });
}

} // namespace tpgraphic
