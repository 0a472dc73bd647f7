// A text file of 100 MB, line by line, beside std::getline.

#include <misc/files/filestreams.h>
#include <misc/files/vxIFStream.h>
#include <misc/files/vxOFStream.h>

#include <benchmark/benchmark.h>

#include <filesystem>

namespace
{

constexpr std::size_t Size = 100'000'000;
// A line of 40 characters with its newline, so the ASCII file gets 100,000,000 / 40 = 2,500,000
// lines.
const misc::vxstring Line = u"N12345 G1 X123.456 Y-78.901 Z12.5 F1000\n";
const std::filesystem::path File = std::filesystem::temp_directory_path() / "rovan-bench-textstreams";

void WriteFile(int encoding)
{
    misc::vxOFStream stream(File.string(), std::ios_base::out, encoding);
    // A character takes two bytes in UTF-16, so half as many lines, 1,250,000, make a file of the
    // same size.
    for (std::size_t count = Size / Line.size() / (encoding == misc::Utf16Encoding ? 2 : 1); count > 0; --count)
        stream << Line;
}

void Getline(benchmark::State& state)
{
    WriteFile(misc::AsciiEncoding);
    for (auto _ : state)
    {
        const auto stream = misc::MakeInputFileStream(File.string(), std::ios_base::in);
        std::string line;
        while (std::getline(*stream, line))
            benchmark::DoNotOptimize(line);
    }
    std::filesystem::remove(File);
}

// The argument sets the encoding of the file that is written. The reading stream is opened without
// naming it.
void GetLine(benchmark::State& state)
{
    WriteFile(static_cast<int>(state.range()));
    for (auto _ : state)
    {
        // Opened anew in each iteration, to start at the beginning of the file again.
        misc::vxIFStream stream(File.string(), std::ios_base::in);
        misc::vxstring line;
        while (stream.GetLine(line))
            benchmark::DoNotOptimize(line);
    }
    std::filesystem::remove(File);
}

// Runs on ASCII alone, because std::getline on a char stream splits bytes and knows nothing of
// UTF-16.
BENCHMARK(Getline)->Unit(benchmark::kMillisecond);
BENCHMARK(GetLine)->Arg(misc::AsciiEncoding)->Arg(misc::Utf16Encoding)->Unit(benchmark::kMillisecond);

} // namespace
