/*
 * Carves the same sweeps into a cube twice, once with what GetCarving returns and once with
 * GetPlainCarving, and expects the same blocks, bit for bit, and the same answers. Carve starts
 * from an uncut field in both runs and collects the blocks tile by tile in a fixed order, so that
 * they can be compared by their index. One test moves mills and a drill along jumping, leaning and
 * tilting paths, the other one takes a disc through a turning stock.
 */
#include "../cuts.h"

#include <engines/verifier/core/TileCarver.h>

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/tools/revolved/vxBullMill.h>
#include <cadcam/tools/revolved/vxDrill.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>

#include <gtest/gtest.h>

#include <cstring>

/// What is cut on one processor must be the same on any other.
namespace
{

using verifier::Block;
using verifier::Carving;
using verifier::Lattice;

constexpr double Cell = 0.4;

struct Carved
{
    std::vector<Block> blocks;
    std::vector<bool> answers;
};

/// Every third sweep only asks whether it touches anything.
Carved Carve(const Carving& carving, std::vector<verifier::Sweep> sweeps)
{
    verifier::Field field(cuts::MakeCube(), {{0, 0, 0}, {cuts::Side, cuts::Side, cuts::Side}}, Cell);
    std::vector<const verifier::Sweep*> all;
    for (std::uint32_t i = 0; i < sweeps.size(); ++i)
    {
        // The sweeps are a copy of the caller's and keep their number from here on, so these
        // pointers stay valid and the questions don't get into the next run.
        all.push_back(&sweeps[i]);
        if (i % 3 == 2)
            sweeps[i].question = i;
    }
    // A question is the index of its sweep, so there has to be a place for each sweep, although
    // only numbers 2, 5, 8 and so on ask.
    verifier::TileCarver::Answers answers(sweeps.size());
    verifier::TileCarver carver(field.GetLattice(), carving, answers);

    Carved carved;
    for (std::size_t number = 0; number < field.GetLattice().GetTileCount(); ++number)
    {
        const verifier::Index tile = field.GetLattice().GetTile(number);
        carver.Carve(field.Open(number), tile, all);
        const verifier::Field::Reader reader(field, tile);
        constexpr int last = Lattice::TileBlocks - 1;
        verifier::ForEachIndex({0, 0, 0},
                               {last, last, last},
                               [&](const verifier::Index& block) { reader.Read(block, carved.blocks.emplace_back()); });
    }
    // The tiles share these answers, which are therefore complete only after the last tile.
    carved.answers.assign(answers.begin(), answers.end());
    return carved;
}

void ExpectSameWithoutAvx2(const std::vector<verifier::Sweep>& sweeps)
{
    const Carved fast = Carve(verifier::GetCarving(), sweeps);
    const Carved plain = Carve(verifier::GetPlainCarving(), sweeps);
    std::size_t differing = 0;
    // Compares bits rather than numbers: 0 and -0 would count as different.
    for (std::size_t i = 0; i < fast.blocks.size(); ++i)
        differing += std::memcmp(&fast.blocks[i], &plain.blocks[i], sizeof(Block)) != 0;
    EXPECT_EQ(differing, 0U);
    EXPECT_EQ(fast.answers, plain.answers);
    // Without a single hit, equal answers would prove nothing.
    EXPECT_GT(std::ranges::count(fast.answers, true), 0);
}

TEST(Carving, GivesTheSameOnAllProcessors)
{
    const cuts::Bodies ball = cuts::MakeBodies(cadcam::vxSpherMill(MakeMillBody(6, 15, 30)), 0.002);
    const cuts::Bodies flat = cuts::MakeBodies(cadcam::vxEndMill(MakeMillBody(6, 15, 30)), 0.002);
    const cuts::Bodies bull = cuts::MakeBodies(cadcam::vxBullMill(MakeMillBody(6, 15, 30), 1), 0.002);
    const cuts::Bodies drill = cuts::MakeBodies(cadcam::vxDrill(MakeMillBody(5, 15, 30), 118), 0.002);
    struct Case
    {
        const char* name;
        const cuts::Bodies& bodies;
        double lean;
        double tilt; ///< by which it changes from one pose to the next
        // Scales the steps in height: with 1 the poses lie between 10 and 14, with 0 all of them
        // lie at 12.
        double rise;
    };
    const std::vector<Case> cases = {{"ball", ball, 0.2, 0, 1},
                                     {"tilting ball", ball, -0.3, 0.04, 1},
                                     {"level flat mill", flat, 0, 0, 0},
                                     {"flat mill", flat, 0, 0, 1},
                                     {"tilting flat mill", flat, -0.3, 0.04, 1},
                                     {"bull nose", bull, 0.1, 0, 1},
                                     {"tilting bull nose", bull, -0.3, 0.04, 1},
                                     {"drill", drill, 0.3, 0, 1}};
    for (const Case& test : cases)
    {
        SCOPED_TRACE(test.name);
        // The remainders scatter the poses over the cube: pose 3 lies at x = 21 % 19 + 0.3 = 2.3
        // and y = 15 % 17 + 0.7 = 15.7. No two of the 17 poses share a place.
        const auto getPose = [&](int i)
        {
            return MakePose(
                i * 7 % 19 + 0.3, i * 5 % 17 + 0.7, 12 + test.rise * (i % 5 - 2), test.lean + i * test.tilt, 1, 0.2);
        };
        std::vector<verifier::Sweep> sweeps;
        for (int i = 0; i < 16; ++i)
            verifier::AppendSweeps(
                sweeps, test.bodies, verifier::Motion(getPose(i), getPose(i + 1)), static_cast<std::uint32_t>(i + 1));
        ExpectSameWithoutAvx2(sweeps);
    }
}

/// An insert in a stock that turns.
TEST(Carving, GivesTheSameForTurnedStocks)
{
    cadcam::vx2dContour<double> disc;
    disc.PushBack(cadcam::vx2dArc<double>({0, 0}, 3, 0, 360));
    const cuts::Bodies shapes = {verifier::MakeConvexShapes(std::span(&disc, 1), {}, 0.01), {}};
    std::vector<verifier::Sweep> sweeps;
    // A deque leaves its elements where they are while it grows at its end, so references to them
    // outlast the later calls.
    std::deque<verifier::ConvexOutline> folded;
    // Each move begins where the one before ended. The path leads from x = 12 to the axis, which
    // the last move reaches at 11.4 - 0.6 * 19 = 0, while z rises from 4 to 14.
    for (int i = 0; i < 20; ++i)
        verifier::AppendTurnedSweeps(sweeps,
                                     shapes,
                                     MakePose(12 - 0.6 * i, 0, 4 + 0.5 * i),
                                     MakePose(11.4 - 0.6 * i, 0, 4.5 + 0.5 * i),
                                     verifier::TurningAxis::Z,
                                     static_cast<std::uint32_t>(i + 1),
                                     folded);
    ExpectSameWithoutAvx2(sweeps);
}

} // namespace
