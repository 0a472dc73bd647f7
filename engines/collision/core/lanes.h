#pragma once

#include <cstdint>
#include <cstring>
#include <immintrin.h>

/// Arithmetic on several numbers at a time: four floats or two doubles where there is nothing better, twice as many
/// with AVX2. Everything here is inlined, so that it is compiled for the instructions of the function that uses it, and
/// each number meets the same operations in the same order whatever their count.
namespace collision
{

using FourFloats __attribute__((vector_size(16))) = float;
using EightFloats __attribute__((vector_size(32))) = float;
using TwoDoubles __attribute__((vector_size(16))) = double;
using FourDoubles __attribute__((vector_size(32))) = double;

template <class Lanes>
using Number = std::remove_cvref_t<decltype(Lanes()[0])>;

template <class Lanes>
constexpr std::size_t LaneCount = sizeof(Lanes) / sizeof(Number<Lanes>);

template <class Lanes>
[[gnu::always_inline]] inline Lanes Load(const Number<Lanes>* from) noexcept
{
    Lanes values;
    std::memcpy(&values, from, sizeof values);
    return values;
}

template <class Lanes>
[[gnu::always_inline]] inline void Store(const Lanes& values, Number<Lanes>* to) noexcept
{
    std::memcpy(to, &values, sizeof values);
}

template <class Lanes>
[[gnu::always_inline]] inline Lanes Max(const Lanes& a, const Lanes& b) noexcept
{
    return a > b ? a : b;
}

template <class Lanes>
[[gnu::always_inline]] inline Lanes Min(const Lanes& a, const Lanes& b) noexcept
{
    return a < b ? a : b;
}

template <class Lanes>
[[gnu::always_inline]] inline Lanes Abs(const Lanes& values) noexcept
{
    return Max(values, -values);
}

template <class Lanes>
[[gnu::always_inline]] inline Lanes Sqrt(const Lanes& values) noexcept
{
    if constexpr (sizeof(Lanes) == sizeof(__m128))
        return (Lanes)_mm_sqrt_ps((__m128)values);
    else
    {
#ifdef __clang__ // which asks for AVX in this function, too
        const FourFloats low = Sqrt(__builtin_shufflevector(values, values, 0, 1, 2, 3));
        const FourFloats high = Sqrt(__builtin_shufflevector(values, values, 4, 5, 6, 7));
        return __builtin_shufflevector(low, high, 0, 1, 2, 3, 4, 5, 6, 7);
#else
        return __builtin_ia32_sqrtps256(values);
#endif
    }
}

/// A bit for each number of a comparison of floats that came out true.
template <class Comparison>
[[gnu::always_inline]] inline unsigned GetBits(const Comparison& comparison) noexcept
{
    if constexpr (sizeof(Comparison) == sizeof(__m128))
        return static_cast<unsigned>(_mm_movemask_ps((__m128)comparison));
    else
    {
#ifdef __clang__ // as in Sqrt
        __m128 halves[2];
        std::memcpy(halves, &comparison, sizeof halves);
        return static_cast<unsigned>(_mm_movemask_ps(halves[0]) | _mm_movemask_ps(halves[1]) << 4);
#else
        return static_cast<unsigned>(__builtin_ia32_movmskps256((EightFloats)comparison));
#endif
    }
}

/// As many points or directions as there are lanes.
template <class Lanes>
struct Vectors
{
    Lanes x;
    Lanes y;
    Lanes z;

    [[gnu::always_inline]] friend Vectors operator-(const Vectors& a, const Vectors& b) noexcept
    {
        return {a.x - b.x, a.y - b.y, a.z - b.z};
    }
    [[gnu::always_inline]] friend Vectors operator+(const Vectors& a, const Vectors& b) noexcept
    {
        return {a.x + b.x, a.y + b.y, a.z + b.z};
    }
    [[gnu::always_inline]] friend Vectors operator*(const Lanes& factor, const Vectors& a) noexcept
    {
        return {factor * a.x, factor * a.y, factor * a.z};
    }
};

/// The other may be a single vector.
template <class Lanes, class Other>
[[gnu::always_inline]] inline Lanes DotEach(const Vectors<Lanes>& a, const Other& b) noexcept
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

template <class Lanes, class Other>
[[gnu::always_inline]] inline Vectors<Lanes> CrossEach(const Vectors<Lanes>& a, const Other& b) noexcept
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

}
