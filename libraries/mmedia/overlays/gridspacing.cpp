/*
 * Chooses round distances for the lines of a grid and for the labels beside them, by arithmetic
 * alone.
 */
#include <mmedia/overlays/gridspacing.h>

#include <cmath>

namespace mmedia
{
namespace
{

/// The nearest number with one digit that isn't 0; of two, the greater.
double RoundToOneDigit(double number)
{
    // The small addend keeps a logarithm just below a whole number from falling to the next lower
    // power. The number must be positive.
    const double power = std::pow(10.0, std::floor(std::log10(number) + 1e-12));
    const double lower = std::floor(number / power) * power;
    const double upper = lower + power;
    return number - lower < upper - number ? lower : upper;
}

} // namespace

GridSpacing ChooseGridSpacing(double quarter, double pixelLength, std::uint16_t decimals)
{
    if (!std::isfinite(quarter) || !std::isfinite(pixelLength) || quarter <= 0 || pixelLength <= 0)
        return {};

    double factor = std::pow(10.0, decimals);
    while (quarter * factor < 1)
    {
        ++decimals;
        factor *= 10;
    }
    // At least 1 after the loop. A quarter of 37.5 gives 37, rounded to 40; with a pixel length of
    // 0.5 the lines are 40 / 2.5 = 16 pixels apart. A fifth of few units may need another decimal,
    // as 3 / 5 = 0.6.
    const double units = std::floor(quarter * factor);
    constexpr double fewUnits = 11;
    return {.pixels = RoundToOneDigit(units) / factor / (5 * pixelLength),
            .decimals = static_cast<std::uint16_t>(units < fewUnits ? decimals + 1 : decimals)};
}

std::int32_t ChooseLabelStep(double spacing, double room, std::int32_t first)
{
    constexpr std::int32_t greatest = 1000000;
    std::int32_t step = first;
    // From 1 the steps are 5, 10, 20, 40: spacing 8 and room 60 give 10. The limit ends the loop
    // even for a spacing of 0.
    while (step * spacing < room && step < greatest)
        step *= step % 5 == 0 ? 2 : 5;
    return step;
}

} // namespace mmedia
