/*
 * Registers benchmarks while the program starts, for double and for float, that run the fast
 * functions and those of the standard library over the same 1024 angles. MeasureAll names the
 * pairs to compare, Measure wraps each function in a benchmark, and the time is reported per
 * angle.
 */
#include <misc/numbers/fasttrigonometry.h>

#include <benchmark/benchmark.h>

#include <array>
#include <cmath>
#include <cstdint>
#include <random>
#include <string>
#include <utility>

namespace
{

/// Angles of some turns in either direction, as arcs and rotary axes have them.
template <class T>
std::array<T, 1024> Angles()
{
    std::array<T, 1024> angles;
    // The fixed seed gives each function of a type the same angles, and the same in each run.
    std::mt19937 random(1);
    // In radians, so 20 is a little more than three turns and most angles have to be reduced
    // first.
    std::uniform_real_distribution<T> turns(-20, 20);
    for (T& angle : angles)
        angle = turns(random);
    return angles;
}

// The function is a template parameter and not a pointer, so the compiler can inline it into the
// loop. The registered lambda keeps its own copy.
template <class T, class Function>
void Measure(const std::string& name, Function function)
{
    benchmark::RegisterBenchmark(name.c_str(),
                                 [function](benchmark::State& state)
                                 {
                                     const auto angles = Angles<T>();
                                     for (auto _ : state)
                                         for (const T angle : angles)
                                             benchmark::DoNotOptimize(function(angle));
                                     state.SetItemsProcessed(state.iterations() *
                                                             static_cast<std::int64_t>(angles.size()));
                                 });
}

template <class T>
void MeasureAll(const std::string& type)
{
    Measure<T>(type + "/FastSin", [](T angle) { return misc::FastSin(angle); });
    Measure<T>(type + "/std::sin", [](T angle) { return std::sin(angle); });
    Measure<T>(type + "/FastCos", [](T angle) { return misc::FastCos(angle); });
    Measure<T>(type + "/std::cos", [](T angle) { return std::cos(angle); });
    Measure<T>(type + "/FastSinCos", [](T angle) { return misc::FastSinCos(angle); });
    Measure<T>(type + "/std::sin and cos", [](T angle) { return std::pair(std::sin(angle), std::cos(angle)); });
    Measure<T>(type + "/FastTan", [](T angle) { return misc::FastTan(angle); });
    Measure<T>(type + "/std::tan", [](T angle) { return std::tan(angle); });
}

// A constant only for the sake of its initializer, which runs before main and so before the
// benchmarks are started.
const bool areRegistered = []
{
    MeasureAll<double>("double");
    MeasureAll<float>("float");
    return true;
}();

} // namespace
