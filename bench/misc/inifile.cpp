/*
 * Times reading and writing single keys of an ini file, beside reading its bytes and asking for
 * its status. All benchmarks share one record of 200 keys, which the first to need it creates and
 * which is removed when the program ends. Reading is measured both right after a change of the
 * file and after it has been left alone for a second. The benchmarks that write come last and
 * change key 100 of the shared file.
 */
#include <misc/files/inifile.h>
#include <misc/core/numbertext.h>

#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <thread>
#include <vector>

#include <unistd.h>

namespace
{

constexpr int KeyCount = 200;

/// An ini file with the keys of a settings record, gone at the end.
class SettingsRecord
{
public:
    SettingsRecord()
    {
        std::ofstream file(path);
        // The file has to begin with a semicolon, since RecordJustWritten writes one over the
        // first character.
        file << "; What a user has set\n[startup]\n";
        for (int number = 0; number < KeyCount; ++number)
        {
            // Number 7 gives the line "SomeSettingOfTheRecord7=7.500000", and its key is kept for
            // the reading.
            keys.push_back(u"SomeSettingOfTheRecord" + misc::ToString(number));
            file << keys.back().ToAscii() << "=" << number << ".500000\n";
        }
    }
    ~SettingsRecord() { std::filesystem::remove(path); }

    // Has to stand before the name, which is made from it, as members are initialized in the order
    // of their declaration. The process id keeps runs at the same time apart.
    const std::filesystem::path path =
        std::filesystem::temp_directory_path() / ("rovan-bench-" + std::to_string(getpid()) + ".ini");
    const misc::vxstring name = path.string();
    std::vector<misc::vxstring> keys;
};

const SettingsRecord& GetRecord()
{
    static const SettingsRecord record;
    return record;
}

/// Files that changed a moment ago are read again each time.
void WaitUntilTheFileCountsAsUnchanged()
{
    // Creates the file first if there is none yet, or the second would pass before it is written.
    GetRecord();
    // The comma expression sleeps and then yields true. Being static, it waits once in the
    // process, however often benchmarks call this.
    static const bool waited = (std::this_thread::sleep_for(std::chrono::seconds(1)), true);
    benchmark::DoNotOptimize(waited);
}

void ReadRecord(const SettingsRecord& record)
{
    for (const misc::vxstring& key : record.keys)
        benchmark::DoNotOptimize(misc::ReadIniDouble(u"startup", key, 0, record.name));
}

void RecordJustWritten(benchmark::State& state)
{
    for ([[maybe_unused]] const auto _ : state)
    {
        state.PauseTiming();
        // Opening for input and output does not truncate. The semicolon replaces the one already
        // there, so the contents stay the same and only the time of the change is new. The
        // temporary stream closes at the end of the statement, before the timing resumes.
        std::fstream(GetRecord().path, std::ios::in | std::ios::out) << ";";
        state.ResumeTiming();
        ReadRecord(GetRecord());
    }
}
BENCHMARK(RecordJustWritten)->Unit(benchmark::kMicrosecond);

void Record(benchmark::State& state)
{
    WaitUntilTheFileCountsAsUnchanged();
    for ([[maybe_unused]] const auto _ : state)
        ReadRecord(GetRecord());
}
BENCHMARK(Record)->Unit(benchmark::kMicrosecond);

/// What any reader of the record has to do at least.
void BytesOfTheFile(benchmark::State& state)
{
    for ([[maybe_unused]] const auto _ : state)
    {
        std::ifstream file(GetRecord().path, std::ios::binary);
        std::string bytes(std::filesystem::file_size(GetRecord().path), '\0');
        file.read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
        benchmark::DoNotOptimize(bytes);
    }
}
BENCHMARK(BytesOfTheFile)->Unit(benchmark::kMicrosecond);

// With a million reads in an iteration, a reported millisecond means one nanosecond for each read.
// The same holds for AskForTheFileAMillionTimes.
void OneKeyAMillionTimes(benchmark::State& state)
{
    WaitUntilTheFileCountsAsUnchanged();
    const SettingsRecord& record = GetRecord();
    for ([[maybe_unused]] const auto _ : state)
        for (int time = 0; time < 1000000; ++time)
            benchmark::DoNotOptimize(misc::ReadIniInt(u"startup", record.keys[100], 0, record.name));
}
BENCHMARK(OneKeyAMillionTimes)->Unit(benchmark::kMillisecond);

/// The least that tells whether the file has changed.
void AskForTheFileAMillionTimes(benchmark::State& state)
{
    for ([[maybe_unused]] const auto _ : state)
        for (int time = 0; time < 1000000; ++time)
            benchmark::DoNotOptimize(std::filesystem::status(GetRecord().path));
}
BENCHMARK(AskForTheFileAMillionTimes)->Unit(benchmark::kMillisecond);

void WriteOneKey(benchmark::State& state)
{
    const SettingsRecord& record = GetRecord();
    unsigned int value = 0;
    // Counting up makes each write differ from the one before, so none finds its value already
    // there.
    for ([[maybe_unused]] const auto _ : state)
        misc::WriteIniInt(u"startup", record.keys[100], ++value, record.name);
}
BENCHMARK(WriteOneKey)->Unit(benchmark::kMicrosecond);

void WriteOneKeyThatHasTheValue(benchmark::State& state)
{
    const SettingsRecord& record = GetRecord();
    // Sets the value outside the timing, so that even the first write in the loop changes nothing.
    misc::WriteIniInt(u"startup", record.keys[100], 5, record.name);
    for ([[maybe_unused]] const auto _ : state)
        misc::WriteIniInt(u"startup", record.keys[100], 5, record.name);
}
BENCHMARK(WriteOneKeyThatHasTheValue)->Unit(benchmark::kMicrosecond);

} // namespace
