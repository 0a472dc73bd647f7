#include <misc/numbers/fasttrigonometry.h>

#include <array>
#include <cmath>
#include <cstdint>

// The angle is brought close to 0 by taking away whole quarter turns; what remains goes into an odd polynomial. The
// order of the operations decides about the last bit: change none.

namespace misc
{
namespace
{

constexpr double RadiansPerDegree = 0.017453292519943295;

/// Highest power first.
template <class T, std::size_t Size>
T Evaluate(const std::array<T, Size>& coefficients, T x) noexcept
{
    T value = coefficients[0];
    for (std::size_t index = 1; index < Size; ++index)
        value = value * x + coefficients[index];
    return value;
}

/// pi/2 comes in four parts, the first ones so short that their products with the count are exact.
double TakeQuarterTurns(double angle, double count) noexcept
{
    return angle - count * 1.570796325802803 - count * 9.920935774287987e-10 - count * 2.2517417706346578e-18 -
           count * 3.5215598651832e-27;
}

double EvaluateSine(double angle) noexcept
{
    constexpr std::array Coefficients = {-7.972559550090379e-18, 2.810099727108632e-15,   -7.647122191181588e-13,
                                         1.605904306056645e-10,  -2.5052108376350205e-8,  2.7557319223919875e-6,
                                         -0.00019841269841269616, 0.00833333333333333,    -0.16666666666666666};
    const double square = angle * angle;
    return angle + angle * square * Evaluate(Coefficients, square);
}

/// A whole number's low bits; it may be too large for any integer.
std::uint32_t LowBits(double whole) noexcept
{
    return std::abs(whole) < 0x1p62 ? static_cast<std::uint32_t>(static_cast<std::int64_t>(whole)) : 0;
}

/// A float's angle as eighths of a turn, rounded up to an even number, and what remains.
struct Octants
{
    std::uint32_t count;
    float rest;
};

Octants SplitOctants(float angle) noexcept
{
    const float octants = angle * 1.2732395f;
    const std::uint32_t whole = octants < 0x1p31f ? static_cast<std::uint32_t>(octants) : 0x80000000u;
    const std::uint32_t count = (whole + 1) & ~1u;
    const auto even = static_cast<float>(static_cast<std::int32_t>(count));
    return {count, angle - even * 0.78515625f - even * 0.00024187565f - even * 3.774895e-8f};
}

} // namespace

template <>
double FastSin(double angle) noexcept
{
    const double halfTurns = std::floor(angle * 0.3183098861837907 + 0.5);
    const double rest = TakeQuarterTurns(angle, 2 * halfTurns);
    return EvaluateSine((LowBits(halfTurns) & 1) != 0 ? -rest : rest);
}

template <>
double FastCos(double angle) noexcept
{
    const double quarterTurns = 2 * std::floor(angle * 0.3183098861837907) + 1;
    const double rest = TakeQuarterTurns(angle, quarterTurns);
    return EvaluateSine((LowBits(quarterTurns) & 2) == 0 ? -rest : rest);
}

template <>
SineAndCosine<double> FastSinCos(double angle) noexcept
{
    return {FastSin(angle), FastCos(angle)};
}

template <>
double FastTan(double angle) noexcept
{
    constexpr std::array Coefficients = {
        1.0141971851108337e-5, -2.595197915859247e-5, 5.2338808191589986e-5, -3.050330144339465e-5,
        7.147075040842427e-5,  8.096745182801592e-5,  0.00024488493187933185, 0.0005885051687435872,
        0.0014561278892281243, 0.003592087438369066,  0.008863239443624016,  0.02186948828538464,
        0.05396825397812984,   0.13333333333312594,   0.333333333333335};
    const double quarterTurns = std::floor(angle * 0.6366197723675814 + 0.5);
    const bool isOdd = (LowBits(quarterTurns) & 1) != 0;
    const double remainder = TakeQuarterTurns(angle, quarterTurns);
    const double rest = isOdd ? -remainder : remainder;
    const double square = rest * rest;
    const double tangent = rest + rest * square * Evaluate(Coefficients, square);
    return isOdd ? 1 / tangent : tangent;
}

template <>
SineAndCosine<float> FastSinCos(float angle) noexcept
{
    const auto [count, rest] = SplitOctants(std::abs(angle));
    const float square = rest * rest;
    const float sine = Evaluate(std::array{-0.00019515296f, 0.008332161f, -0.16666655f}, square) * square * rest + rest;
    const float cosine =
        Evaluate(std::array{2.4433157e-5f, -0.0013887316f, 0.041666646f}, square) * square * square - 0.5f * square + 1;

    const bool isSwapped = (count & 2) != 0;
    const bool isSineNegative = ((count & 4) != 0) != std::signbit(angle);
    const bool isCosineNegative = ((count - 2) & 4) == 0;
    const float sineOfAngle = isSwapped ? cosine : sine;
    const float cosineOfAngle = isSwapped ? sine : cosine;
    return {isSineNegative ? -sineOfAngle : sineOfAngle, isCosineNegative ? -cosineOfAngle : cosineOfAngle};
}

template <>
float FastSin(float angle) noexcept
{
    return FastSinCos(angle).sine;
}

template <>
float FastCos(float angle) noexcept
{
    return FastSinCos(angle).cosine;
}

template <>
float FastTan(float angle) noexcept
{
    const auto [sine, cosine] = FastSinCos(angle);
    return sine / cosine;
}

template <std::floating_point T>
T SinDeg(T angle) noexcept
{
    const T magnitude = std::abs(angle);
    if (magnitude == 180 || magnitude == 360)
        return 0;
    return static_cast<T>(FastSin(static_cast<double>(angle) * RadiansPerDegree));
}

template <std::floating_point T>
T CosDeg(T angle) noexcept
{
    const T magnitude = std::abs(angle);
    if (magnitude == 90 || magnitude == 270)
        return 0;
    return static_cast<T>(FastCos(static_cast<double>(angle) * RadiansPerDegree));
}

template float SinDeg(float) noexcept;
template double SinDeg(double) noexcept;
template float CosDeg(float) noexcept;
template double CosDeg(double) noexcept;

} // namespace misc
