/*
 * Times the change from UTF-8 to UTF-16 and back on about 16 KiB, once with pure ASCII and once
 * with characters of two and three bytes. Each benchmark makes its input before the loop and
 * counts UTF-8 bytes in either direction, so the rates can be compared.
 */
#include <platform/text.h>

#include <benchmark/benchmark.h>

#include <iconv.h>
#include <string>

/// Conversions between the component's text and bytes, beside iconv of the system.
namespace
{

constexpr std::size_t Length = 1 << 14;

std::string MakeBytes(bool ascii)
{
    const std::string word =
        ascii ? "G01 X12.500 Y-3.750 Z100.000 F800\n" : "Fr\xC3\xA4ser \xC3\x98 12\xE2\x80\x89mm\n";
    std::string bytes;
    // Adds whole words, so no character is cut: 482 words of 34 bytes give 16388, or 863 of 19
    // give 16397.
    while (bytes.size() < Length)
        bytes += word;
    return bytes;
}

void Decode(benchmark::State& state)
{
    const std::string bytes = MakeBytes(state.range(0) != 0);
    for (auto _ : state)
        benchmark::DoNotOptimize(platform::DecodeText(bytes));
    state.SetBytesProcessed(static_cast<std::int64_t>(bytes.size()) * state.iterations());
}

void Encode(benchmark::State& state)
{
    const std::string bytes = MakeBytes(state.range(0) != 0);
    const std::u16string text = platform::DecodeText(bytes);
    for (auto _ : state)
        benchmark::DoNotOptimize(platform::EncodeUtf8(text));
    state.SetBytesProcessed(static_cast<std::int64_t>(bytes.size()) * state.iterations());
}

void DecodeWithIconv(benchmark::State& state)
{
    std::string bytes = MakeBytes(state.range(0) != 0);
    const iconv_t converter = iconv_open("UTF-16LE", "UTF-8");
    for (auto _ : state)
    {
        // One unit for each byte is enough, as no UTF-8 character takes more UTF-16 units than
        // bytes.
        std::u16string text(bytes.size(), u'\0');
        char* from = bytes.data();
        char* to = reinterpret_cast<char*>(text.data());
        std::size_t fromLeft = bytes.size();
        std::size_t toLeft = text.size() * 2;
        benchmark::DoNotOptimize(iconv(converter, &from, &fromLeft, &to, &toLeft));
        // iconv counts the room left in bytes. Of 16397 units 12945 are used, so 6904 bytes are
        // left and 3452 units go.
        text.resize(text.size() - toLeft / 2);
    }
    iconv_close(converter);
    state.SetBytesProcessed(static_cast<std::int64_t>(bytes.size()) * state.iterations());
}

BENCHMARK(Decode)->ArgName("ascii")->Arg(1)->Arg(0);
BENCHMARK(DecodeWithIconv)->ArgName("ascii")->Arg(1)->Arg(0);
BENCHMARK(Encode)->ArgName("ascii")->Arg(1)->Arg(0);

} // namespace
