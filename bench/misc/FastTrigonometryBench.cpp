/*
 * Compares fast sine, cosine and tangent functions with those of the standard library. Calls runs
 * a function over 1024 angles in each iteration and reports the calls for each second.
 */
#include <misc/numbers/fasttrigonometry.h>

#include <benchmark/benchmark.h>

#include <array>
#include <cmath>
#include <random>
#include <utility>

namespace
{
/// Angles of some turns in either direction, as arcs and rotary axes have them.
template <class T>
std::array<T, 1024> Angles()
{
    std::array<T, 1024> angles;
    // The fixed seed gives every benchmark of a type the same angles. They are in radians, so 20
    // is a little more than three turns.
    std::mt19937 random(1);
    std::uniform_real_distribution<T> turns(-20, 20);
    for (T& angle : angles)
        angle = turns(random);
    return angles;
}

// The function is a template argument and so known at compile time, which lets the compiler inline
// it.
template <class T, auto Function>
void Calls(benchmark::State& state)
{
    const auto angles = Angles<T>();
    for (auto _ : state)
        for (const T angle : angles)
            benchmark::DoNotOptimize(Function(angle));
    state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(angles.size()));
}

template <class T>
std::pair<T, T> StandardSinCos(T angle)
{
    return {std::sin(angle), std::cos(angle)};
}

// Lambdas, because std::sin and std::tan are overloaded and can't be passed as a template argument
// by name alone.
constexpr auto StandardSin = [](auto angle) { return std::sin(angle); };
constexpr auto StandardTan = [](auto angle) { return std::tan(angle); };

BENCHMARK(Calls<double, misc::FastSin<double>>)->Name("double/FastSin");
BENCHMARK(Calls<double, StandardSin>)->Name("double/std::sin");
BENCHMARK(Calls<double, misc::FastCos<double>>)->Name("double/FastCos");
BENCHMARK(Calls<double, misc::FastSinCos<double>>)->Name("double/FastSinCos");
BENCHMARK(Calls<double, StandardSinCos<double>>)->Name("double/std::sin and std::cos");
BENCHMARK(Calls<double, misc::FastTan<double>>)->Name("double/FastTan");
BENCHMARK(Calls<double, StandardTan>)->Name("double/std::tan");
BENCHMARK(Calls<float, misc::FastSin<float>>)->Name("float/FastSin");
BENCHMARK(Calls<float, StandardSin>)->Name("float/std::sin");
BENCHMARK(Calls<float, misc::FastSinCos<float>>)->Name("float/FastSinCos");
BENCHMARK(Calls<float, StandardSinCos<float>>)->Name("float/std::sin and std::cos");
}
