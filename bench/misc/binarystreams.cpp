// A million numbers and a million texts through the binary streams, beside a call of fwrite or fread for each value.

#include <misc/files/filestreams.h>
#include <misc/files/vxBIBasicTypes.h>
#include <misc/files/vxBOBasicTypes.h>
#include <misc/files/vxReplacingOutputStream.h>
#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>

#include <benchmark/benchmark.h>

#include <filesystem>
#include <memory>

namespace
{

constexpr int Count = 1'000'000;
// All benchmarks here share this one path, and each removes the file when it is done.
const std::filesystem::path File = std::filesystem::temp_directory_path() / "rovan-bench-binarystreams";

template <class T>
const T Sample = T(12.5);
// These are 23 UTF-16 units. With a size_t of 8 bytes CFile writes 8 + 46 = 54 bytes for each
// text.
template <>
const misc::vxstring Sample<misc::vxstring> = u"N120 G1 X12.345 Y67.890";

// Hands each value to the C library by itself: a float as its bytes, a text as its length and then
// its units, which takes two calls. The stream closes with the object.
class CFile
{
public:
    explicit CFile(const char* mode) : m_file(misc::OpenFile(File.string(), mode), std::fclose) {}

    void operator<<(float value) { std::fwrite(&value, sizeof value, 1, m_file.get()); }
    void operator<<(const misc::vxstring& text)
    {
        const std::size_t size = text.size();
        std::fwrite(&size, sizeof size, 1, m_file.get());
        std::fwrite(text.c_str(), sizeof(char16_t), size, m_file.get());
    }
    void operator>>(float& value) { Read(&value, sizeof value); }
    void operator>>(misc::vxstring& text)
    {
        // If nothing can be read, the size stays 0 and the text ends up empty.
        std::size_t size = 0;
        Read(&size, sizeof size);
        // The buffer is a member, so it keeps its memory from one text to the next.
        m_units.resize(size);
        Read(m_units.data(), size * sizeof(char16_t));
        text.clear();
        text += std::u16string_view(m_units);
    }

private:
    void Read(void* buffer, std::size_t size) { benchmark::DoNotOptimize(std::fread(buffer, size, 1, m_file.get())); }

    std::unique_ptr<std::FILE, int (*)(std::FILE*)> m_file;
    std::u16string m_units;
};

struct Fwrite : CFile
{
    Fwrite() : CFile("wb") {}
};
struct Fread : CFile
{
    Fread() : CFile("rb") {}
};

/// Reads or writes as the formats do: through the base class, whatever the stream is.
template <class Stream, class BaseStream, class BasicTypes>
class Binary : public BasicTypes
{
public:
    // Makes the concrete stream here and passes it on as a pointer to the base class, so that the
    // private constructor can use it twice.
    Binary() : Binary(std::make_unique<Stream>(File.string())) {}

private:
    // The base is constructed before the member, so it gets its reference while the parameter
    // still owns the stream. Moving the pointer afterwards leaves the stream itself where it is.
    explicit Binary(std::unique_ptr<BaseStream> stream) : BasicTypes(*stream), m_stream(std::move(stream))
    {
        // Hides from the optimizer which class the stream has, so it can't replace the virtual
        // calls by direct ones.
        benchmark::DoNotOptimize(m_stream);
    }

    std::unique_ptr<BaseStream> m_stream;
};
using StdOutput = Binary<misc::vxStdOutputStream, misc::vxBinOutputStream, misc::vxBOBasicTypes>;
/// Without the commit, most of which is waiting for the disk.
using ReplacingOutput = Binary<misc::vxReplacingOutputStream, misc::vxBinOutputStream, misc::vxBOBasicTypes>;
using StdInput = Binary<misc::vxStdInputStream, misc::vxBinInputStream, misc::vxBIBasicTypes>;

// The writer lives for one iteration, so opening the file and whatever its destructor does, such
// as the flush in fclose, belong to the time.
template <class Writer, class T>
void Write(benchmark::State& state)
{
    for (auto _ : state)
    {
        Writer writer;
        for (int index = 0; index < Count; ++index)
            writer << Sample<T>;
    }
    std::filesystem::remove(File);
}

// Fwrite prepares the file for each kind of reader, so what CFile writes has to be the layout that
// the reader expects.
template <class Reader, class T>
void Read(benchmark::State& state)
{
    {
        // The block ends the writer before the first reader opens the file. Until then the last
        // values may still sit in the buffer of the C library.
        Fwrite writer;
        for (int index = 0; index < Count; ++index)
            writer << Sample<T>;
    }
    for (auto _ : state)
    {
        Reader reader;
        // One value takes all that is read, so a text can use its memory again.
        T value{};
        for (int index = 0; index < Count; ++index)
            reader >> value;
        benchmark::DoNotOptimize(value);
    }
    std::filesystem::remove(File);
}

BENCHMARK(Write<Fwrite, float>)->Unit(benchmark::kMillisecond);
BENCHMARK(Write<StdOutput, float>)->Unit(benchmark::kMillisecond);
BENCHMARK(Write<ReplacingOutput, float>)->Unit(benchmark::kMillisecond);
BENCHMARK(Write<Fwrite, misc::vxstring>)->Unit(benchmark::kMillisecond);
BENCHMARK(Write<StdOutput, misc::vxstring>)->Unit(benchmark::kMillisecond);
BENCHMARK(Write<ReplacingOutput, misc::vxstring>)->Unit(benchmark::kMillisecond);
BENCHMARK(Read<Fread, float>)->Unit(benchmark::kMillisecond);
BENCHMARK(Read<StdInput, float>)->Unit(benchmark::kMillisecond);
BENCHMARK(Read<Fread, misc::vxstring>)->Unit(benchmark::kMillisecond);
BENCHMARK(Read<StdInput, misc::vxstring>)->Unit(benchmark::kMillisecond);

} // namespace
