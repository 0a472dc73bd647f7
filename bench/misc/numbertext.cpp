/*
 * Times turning numbers into text with four decimals and back, beside snprintf and strtod. Write
 * and Read take the functions to compare as parameters and run them over the same 1024 numbers, so
 * the time is reported for each number.
 */
#include <misc/core/numbertext.h>

#include <benchmark/benchmark.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <string>

namespace
{

/// Axis values and feed rates, as machine programs hold them.
std::array<double, 1024> Numbers()
{
    std::array<double, 1024> numbers;
    // The fixed seed gives all benchmarks the same numbers.
    std::mt19937 random(1);
    std::uniform_real_distribution<double> travel(-2000, 2000);
    for (double& number : numbers)
        number = travel(random);
    return numbers;
}

void Write(benchmark::State& state, auto write)
{
    const auto numbers = Numbers();
    for (auto _ : state)
        for (const double number : numbers)
            benchmark::DoNotOptimize(write(number));
    state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(numbers.size()));
}

// Prepares the texts before the timing. The convert function gives them the type that the read
// function takes, so no conversion falls into the loop.
void Read(benchmark::State& state, auto convert, auto read)
{
    std::array<decltype(convert(std::string())), 1024> texts;
    std::ranges::transform(
        Numbers(), texts.begin(), [&](double number) { return convert(misc::ToString(number, 4).ToAscii()); });
    for (auto _ : state)
        for (const auto& text : texts)
            benchmark::DoNotOptimize(read(text));
    state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(texts.size()));
}

std::string Print(double number)
{
    // The longest text in this range, such as "-1999.1234", has 10 characters and a terminating
    // zero, so 32 are plenty.
    char buffer[32];
    std::snprintf(buffer, sizeof buffer, "%.4f", number);
    return buffer;
}

BENCHMARK_CAPTURE(Write, ToString, [](double number) { return misc::ToString(number, 4); });
BENCHMARK_CAPTURE(Write, snprintf, Print);
BENCHMARK_CAPTURE(
    Read, FromString, [](const std::string& text) { return misc::vxstring(text); },
    [](const misc::vxstring& text) { return misc::FromString<double>(text); });
BENCHMARK_CAPTURE(
    Read, strtod, [](const std::string& text) { return text; },
    [](const std::string& text) { return std::strtod(text.c_str(), nullptr); });

} // namespace
