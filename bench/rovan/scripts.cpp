/*
 * Writes a small Python script to the folder for temporary files and times it in two ways.
 * ChangeMoves hands a list of operations made in memory to MachineScripts, which is told to use
 * the script's object "hood". CallBareFunction loads the same file as a module and lets a loop
 * inside the interpreter call the method. Both count MoveCount items for each iteration, so their
 * items per second can be set side by side.
 */
#include <rovan/machine/scripts/MachineScripts.h>

#include <misc/files/vxFileName.h>

#include <benchmark/benchmark.h>

#include <array>
#include <filesystem>
#include <fstream>

// A machine's script changes a million moves, beside the interpreter that calls the same function a million times with
// the same dictionaries, which nobody fills.

namespace
{

using opCollection::vxRovanOperationListImpl;

constexpr std::int64_t MoveCount = 1'000'000;

constexpr auto Source = R"(
class Hood(object):
    VERSION = 1
    TYPE = "move"
    AXIS = ["Z", "H"]

    def ProcessMove(self, programme, operation, move):
        unit = 1 / 25.4 if programme["units"] == "inch" else 1
        axes = move["axisValue"]
        axes["H"] = max(0, -215.0 * unit - axes["Z"])

hood = Hood()

def CallBare(count):
    programme = {"units": "metric"}
    operation = {"number": 1}
    move = {"axisValue": {"Z": 0.0, "H": 0.0}, "globalIndex": 1, "simulationIndex": 1}
    process = hood.ProcessMove
    for number in xrange(count):
        process(programme, operation, move)
)";

misc::vxstring WriteSource()
{
    // Both benchmarks come here and overwrite the same file with the same text. The stream is a
    // temporary, so the file is flushed and closed at the end of the statement, before the path
    // goes to a reader.
    const std::filesystem::path file = std::filesystem::temp_directory_path() / "bench_rovan_scripts.py";
    std::ofstream(file) << Source;
    return misc::vxFileName(file.string(), false).GetFullPath();
}

std::unique_ptr<vxRovanOperationListImpl> MakeOperations()
{
    auto operations = std::make_unique<vxRovanOperationListImpl>();
    opCollection::vxRovanCoreOperation& operation = operations->AppendOperation();
    opCollection::AxisNames::List names;
    // The order gives the axes their indices: Z is 2, which SetAxisValue(2, ...) below relies on.
    for (const char16_t* const name : {u"X", u"Y", u"Z", u"H"})
        names.push_back(misc::MakeAutoPointer<misc::vxstring>(name));
    operation.axisNames = opCollection::AxisNames(names);
    operation.tools.resize(1);
    operation.transforms[u"tool_transform"] = {};
    for (std::int64_t number = 0; number < MoveCount; ++number)
    {
        opCollection::vxRovanCoreMove move;
        move.SetAxisCount(names.size());
        // The minus binds before the remainder, so Z runs 0, -1, ... -299 and starts again: move
        // 301 gets -1. The script then takes both sides of its max: Z = -250 gives H = 35, Z =
        // -100 gives 0.
        move.SetAxisValue(2, static_cast<float>(-number % 300));
        operation.moves.push_back(std::move(move));
    }
    operations->Build();
    return operations;
}

void ChangeMoves(benchmark::State& state)
{
    rovan::MachineScripts scripts({{WriteSource(), u"hood", rovan::vxPreprocessorRecord::Other}});
    const auto operations = MakeOperations();
    // The operations are made once and used again in each iteration. The script reads Z and writes
    // H, so a repeated run computes the same values.
    for (auto _ : state)
        scripts.ChangeMoves(*operations);
    state.SetItemsProcessed(state.iterations() * MoveCount);
}
BENCHMARK(ChangeMoves)->Unit(benchmark::kMillisecond);

void CallBareFunction(benchmark::State& state)
{
    using namespace rovan::vxRovanPythonHost;
    // Declared before the references, so it is released after they are gone.
    const rovan::python::Lock lock;
    const Reference module = LoadModule("bare", WriteSource());
    const Reference function = GetAttribute(module.Get(), "CallBare");
    // The tuple holds one argument, the count. One Object_Call thus makes a million calls of
    // ProcessMove, and the way into the interpreter is paid once for all of them.
    const Reference arguments =
        NewTuple(std::array{MoveCount},
                 [](std::int64_t count) { return Take(rovan::python::GetFunctions().Int_FromLong(count)); });
    for (auto _ : state)
        static_cast<void>(Take(rovan::python::GetFunctions().Object_Call(function.Get(), arguments.Get(), nullptr)));
    state.SetItemsProcessed(state.iterations() * MoveCount);
}
BENCHMARK(CallBareFunction)->Unit(benchmark::kMillisecond);

} // namespace
