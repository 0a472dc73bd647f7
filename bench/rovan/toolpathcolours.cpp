/*
 * Builds a programme of a million moves in ten operations and times how long TestProgramme takes
 * to colour it in each of the draw modes 1 to 21. The programme is made at the first call and
 * shared by all modes, so a mode starts from what the one before has left. After the timing, the
 * sizes of the colour maps are added up as a counter.
 */
#include <benchmark/benchmark.h>

#include <tests/rovan/toolpath/colouring/TestProgramme.h>

#include <cmath>

// Another colouring of the toolpath of a million moves, which finish a free form on a five-axis machine. Where it
// bends, the tool passes another place in each move.

namespace
{

constexpr std::size_t MoveCount = 1'000'000;
constexpr std::size_t OperationCount = 10;
constexpr std::size_t MovesPerLine = 1000;

tests::TestProgramme MakeProgramme()
{
    std::vector<tests::TestProgramme::Operation> operations(OperationCount);
    for (std::size_t move = 0; move < MoveCount; ++move)
    {
        const auto line = static_cast<float>(move / MovesPerLine);
        const auto place = static_cast<float>(move % MovesPerLine) / MovesPerLine;
        const float x = static_cast<std::size_t>(line) % 2 == 0 ? 200 * place : 200 * (1 - place);
        const float y = 0.2F * line;
        const float tilt = 0.3F * std::sin(x / 20) * std::cos(y / 30);
        const tests::TestProgramme::Point point = {x, y, 10 * std::sin(x / 15) + 5 * std::cos(y / 10)};
        // Multiplied before it is divided, as whole numbers would otherwise give 0 for all moves.
        // Move 250,000 goes to operation 2, and the last move to 9. The tool axis has length 1,
        // being the sine and cosine of one angle.
        operations[move * OperationCount / MoveCount].stands.push_back({.point = point,
                                                                        .a = tilt * 57,
                                                                        .c = std::fmod(x + y, 360.0F),
                                                                        .toolAxis = {std::sin(tilt), 0, std::cos(tilt)},
                                                                        .poleAngle = std::abs(tilt) * 57,
                                                                        .isSubMove = move % 7 == 0});
    }
    return tests::TestProgramme(std::move(operations));
}

void ColourMoves(benchmark::State& state)
{
    static tests::TestProgramme programme = MakeProgramme();
    programme.settings.EnableAutoAdjust(true); // so the colours are fitted each time
    const auto mode = static_cast<tpgraphic::vxToolpathColorScheme::ToolpathDrawModes>(state.range(0));
    for (auto _ : state)
        programme.Colour(mode);
    // Counts what the last colouring left in the maps; more entries mean that the colour changes
    // more often along the path.
    std::size_t entries = 0;
    for (std::size_t index = 0; index < OperationCount; ++index)
        entries += programme.GetKeeper(index).GetColorMapPtr()->size();
    state.counters["entries"] = static_cast<double>(entries);
}
BENCHMARK(ColourMoves)->ArgName("mode")->DenseRange(1, 21)->Unit(benchmark::kMillisecond);

} // namespace
