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

constexpr float SmallestAngle = 1e-6F; ///< of degrees

const vxToolpathColorScheme& GetScheme(const ColouringJob& job, std::size_t leastCount, const char16_t* error)
{
    const vxToolpathColorScheme& scheme = job.GetScheme();
    if (scheme.Size() < leastCount)
        throw vxRovanToolpathExceptionHandler(0, error);
    return scheme;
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
        Negative,
        Standing ///< has no place there
    };

    /// @param threshold how far the axis has to turn back, in one or several moves, in degrees
    explicit TurningSense(float threshold) : m_threshold(threshold + SmallestAngle) {}

    Kind Turn(float start, float end)
    {
        // The shorter way, since many controls count from 0 to 360.
        float change = std::remainder(end - start, 360.0F);
        if (std::abs(change) <= SmallestAngle)
            return Standing;
        const Kind kind = change > 0 ? Positive : Negative;
        if (!m_sense)
            m_sense = kind;
        const float back = kind == *m_sense ? -std::abs(change) : std::abs(change);
        m_turnedBack = std::max(m_turnedBack + back, 0.0F);
        if (m_turnedBack <= m_threshold)
            return kind;
        m_sense = kind;
        m_turnedBack = 0;
        return Reversal;
    }

    /// In which the axis turns on the whole. There is one after a reversal.
    [[nodiscard]] Kind GetSense() const { return *m_sense; }

private:
    float m_threshold;
    std::optional<Kind> m_sense;
    float m_turnedBack = 0;
};

} // namespace

void ColourByAxisReversal(const ColouringJob& job)
{
    Palette palette = MakeAxisReversalPalette(
        GetScheme(job, 3, u"At least 3 entry colors are needed to build axis reversal toolpath!"));
    palette.thickLines = {TurningSense::Reversal, 1.5F};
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
                      kind == TurningSense::Reversal && ignoresLinks &&
                      rovan::GetMoveKind(operation.keeper.GetMoveType(segment)) == rovan::MoveKind::Link;
                  return isIgnored ? sense.GetSense() : kind;
              });
    }
}

void ColourByLinearReversal(const ColouringJob& job)
{
    Palette palette =
        MakePalette(GetScheme(job, 2, u"At least 2 entry colors are needed to build liniar axis reversal toolpath!"));
    palette.thickLines = {1, 1.75F};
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
    Palette palette =
        MakePalette(GetScheme(job, 5, u"At least 5 entry colors are needed to build heigth change toolpath!"));
    palette.thickLines = {Plunge, 2};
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
