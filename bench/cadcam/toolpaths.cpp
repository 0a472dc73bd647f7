// Going through a toolpath of five million moves, beside the same moves in one array.

#include <cadcam/toolpath/vx3axMove.h>
#include <cadcam/toolpath/vxTPContour.h>
#include <cadcam/toolpath/vxToolPath.h>

#include <benchmark/benchmark.h>

#include <vector>

namespace
{

constexpr int MoveCount = 5'000'000;
constexpr int MovesPerSection = 1000;

cadcam::vx3axMove MakeMove(int index)
{
    // x grows by 0.1 from move to move while y, z and the direction stay, so a sum over x has to
    // read each move.
    return cadcam::vx3axMove({index * 0.1, 1, 2}, {0, 0, 1}, 1000, false, 0, index);
}

const cadcam::vxToolPath& GetToolpath()
{
    // Built at the first call and kept, so repeated calls of the benchmark don't build five
    // million moves again.
    static const cadcam::vxToolPath toolpath = []
    {
        cadcam::vxToolPath made;
        made.AppendChild(cadcam::vxTPPass::MakeUsual());
        made.GetParts()[0]->AppendChild(cadcam::vxTPSlice::MakeUsual());
        for (int index = 0; index < MoveCount; ++index)
        {
            // Starts a contour at index 0, so there is one before the first move is added, and
            // then after each 1000 moves: 5000 contours in all.
            if (index % MovesPerSection == 0)
                made.GetParts()[0]->GetParts()[0]->AppendChild(misc::MakeAutoPointer<cadcam::vxTPContour>());
            made.AddMove(misc::MakeAutoPointer<cadcam::vx3axMove>(MakeMove(index)));
        }
        return made;
    }();
    return toolpath;
}

void Walk(benchmark::State& state)
{
    // Fetched before the loop, which keeps the building out of the time.
    const cadcam::vxToolPath& toolpath = GetToolpath();
    for (auto _ : state)
    {
        double sum = 0;
        for (const auto& move : toolpath)
            sum += move->GetPosition().x;
        benchmark::DoNotOptimize(sum);
    }
}

void WalkArray(benchmark::State& state)
{
    // Holds the moves themselves side by side, where the toolpath is given a pointer to each. Both
    // come from MakeMove, so the sums are over the same numbers.
    std::vector<cadcam::vx3axMove> moves;
    for (int index = 0; index < MoveCount; ++index)
        moves.push_back(MakeMove(index));
    for (auto _ : state)
    {
        double sum = 0;
        for (const auto& move : moves)
            sum += move.GetPosition().x;
        benchmark::DoNotOptimize(sum);
    }
}

BENCHMARK(Walk)->Unit(benchmark::kMillisecond);
BENCHMARK(WalkArray)->Name("Walk an array")->Unit(benchmark::kMillisecond);

} // namespace
