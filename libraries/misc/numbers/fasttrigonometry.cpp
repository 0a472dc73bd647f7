#include <misc/numbers/fasttrigonometry.h>

#include <misc/numbers/angles.h>

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

// The angle is brought close to 0 by taking away whole quarter turns; what remains goes into an odd polynomial. The
// order of the operations decides about the last bit: change none.

namespace misc
{
namespace
{

/// Two numbers that are calculated at once, with the same results as one after the other.
using Pair __attribute__((vector_size(2 * sizeof(double)))) = double;

/// Highest power first.
template <class Coefficient, std::size_t Size, class T>
T Evaluate(const std::array<Coefficient, Size>& coefficients, T x) noexcept
{
    T value = coefficients[0] * x + coefficients[1];
    for (std::size_t index = 2; index < Size; ++index)
        value = value * x + coefficients[index];
    return value;
}

/// pi/2 comes in four parts, the first ones so short that their products with the count are exact.
double TakeQuarterTurns(double angle, double count) noexcept
{
    return angle - count * 1.570796325802803 - count * 9.920935774287987e-10 - count * 2.2517417706346578e-18 -
           count * 3.5215598651832e-27;
}

template <class T>
T EvaluateSine(T angle) noexcept
{
    constexpr std::array Coefficients = {-7.972559550090379e-18,
                                         2.810099727108632e-15,
                                         -7.647122191181588e-13,
                                         1.605904306056645e-10,
                                         -2.5052108376350205e-8,
                                         2.7557319223919875e-6,
                                         -0.00019841269841269616,
                                         0.00833333333333333,
                                         -0.16666666666666666};
    const T square = angle * angle;
    return angle + angle * square * Evaluate(Coefficients, square);
}

/// The largest whole number up to the value, also as an integer, of which only the low bits are asked for. Where no
/// integer can hold it, they are 0.
struct Floor
{
    explicit Floor(double number) noexcept
    {
        if (!(std::abs(number) < 0x1p62))
        {
            value = std::floor(number);
            return;
        }
        // std::floor is a call into the library, which takes as long as the polynomial.
        integer = static_cast<std::int64_t>(number);
        integer -= static_cast<double>(integer) > number ? 1 : 0;
        value = static_cast<double>(integer);
    }

    double value;
    std::int64_t integer = 0;
};

/// Without a branch, which the processor would guess wrong half of the time.
template <class T>
T NegateIf(bool condition, T value) noexcept
{
    using Bits = std::conditional_t<sizeof(T) == sizeof(std::uint32_t), std::uint32_t, std::uint64_t>;
    constexpr int SignBit = std::numeric_limits<Bits>::digits - 1;
    return std::bit_cast<T>(std::bit_cast<Bits>(value) ^ (Bits{condition} << SignBit));
}

/// The angle near 0 that has the same sine.
double ReduceForSine(double angle) noexcept
{
    const Floor halfTurns(angle * 0.3183098861837907 + 0.5);
    return NegateIf((halfTurns.integer & 1) != 0, TakeQuarterTurns(angle, 2 * halfTurns.value));
}

/// The angle near 0 whose sine is the cosine of this one.
double ReduceForCosine(double angle) noexcept
{
    const Floor halfTurns(angle * 0.3183098861837907);
    return NegateIf((halfTurns.integer & 1) == 0, TakeQuarterTurns(angle, 2 * halfTurns.value + 1));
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

double FastSin(double angle) noexcept
{
    return EvaluateSine(ReduceForSine(angle));
}

double FastCos(double angle) noexcept
{
    return EvaluateSine(ReduceForCosine(angle));
}

SineAndCosine<double> FastSinCos(double angle) noexcept
{
    const Pair both = EvaluateSine(Pair{ReduceForSine(angle), ReduceForCosine(angle)});
    return {both[0], both[1]};
}

double FastTan(double angle) noexcept
{
    constexpr std::array Coefficients = {1.0141971851108337e-5,
                                         -2.595197915859247e-5,
                                         5.2338808191589986e-5,
                                         -3.050330144339465e-5,
                                         7.147075040842427e-5,
                                         8.096745182801592e-5,
                                         0.00024488493187933185,
                                         0.0005885051687435872,
                                         0.0014561278892281243,
                                         0.003592087438369066,
                                         0.008863239443624016,
                                         0.02186948828538464,
                                         0.05396825397812984,
                                         0.13333333333312594,
                                         0.333333333333335};
    const Floor quarterTurns(angle * 0.6366197723675814 + 0.5);
    const bool isOdd = (quarterTurns.integer & 1) != 0;
    const double rest = NegateIf(isOdd, TakeQuarterTurns(angle, quarterTurns.value));
    const double square = rest * rest;
    const double tangent = rest + rest * square * Evaluate(Coefficients, square);
    return isOdd ? 1 / tangent : tangent;
}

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
    const float values[] = {sine, cosine};
    return {NegateIf(isSineNegative, values[isSwapped]), NegateIf(isCosineNegative, values[!isSwapped])};
}

float FastSin(float angle) noexcept
{
    return FastSinCos(angle).sine;
}

float FastCos(float angle) noexcept
{
    return FastSinCos(angle).cosine;
}

float FastTan(float angle) noexcept
{
    const auto [sine, cosine] = FastSinCos(angle);
    return sine / cosine;
}

float SinDeg(float angle) noexcept
{
    return static_cast<float>(SinDeg(static_cast<double>(angle)));
}

double SinDeg(double angle) noexcept
{
    const double magnitude = std::abs(angle);
    return magnitude == 180 || magnitude == 360 ? 0 : FastSin(angle * RadiansPerDegree);
}

float CosDeg(float angle) noexcept
{
    return static_cast<float>(CosDeg(static_cast<double>(angle)));
}

double CosDeg(double angle) noexcept
{
    const double magnitude = std::abs(angle);
    return magnitude == 90 || magnitude == 270 ? 0 : FastCos(angle * RadiansPerDegree);
}

double TanDeg(double angle) noexcept
{
    return FastTan(angle * RadiansPerDegree);
}

} // namespace misc
