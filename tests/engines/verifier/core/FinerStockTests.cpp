/*
 * Checks the stock with smaller cells that is made for a part of a coarse one. The coarse stock
 * first executes its cuts, then FinerStock::Make builds the part anew, and the result must agree
 * vertex by vertex with a stock that had the small cells from the start. A second test makes the
 * surface in the part so large that Make has to choose larger cells than asked for. Make may also
 * return nothing, so its result is checked before use.
 */
#include "../cuts.h"

#include <engines/verifier/core/FinerStock.h>

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/tools/revolved/vxSpherMill.h>

#include <gtest/gtest.h>

#include <random>

namespace
{

using verifier::Field;
using verifier::FinerStock;
using verifier::Index;
using verifier::Lattice;
using verifier::Vector;

/// The same moves in a stock that has had small cells from the beginning.
TEST(FinerStock, IsWhatSmallCellsWouldHaveKept)
{
    constexpr double cell = 0.25;
    const auto bodies = cuts::MakeBodies(cadcam::vxSpherMill(MakeMillBody(3, 10, 30)), 0.001);
    std::mt19937 random(1);
    std::uniform_real_distribution<double> place(-2, 22);
    cuts::Poses poses;
    // Tips between 9.5 and 15.5 high, partly beside the cube, leaning by 0 to 0.12. So the moves
    // cross the part, miss it or touch its border.
    for (int i = 0; i < 60; ++i)
        poses.push_back(MakePose(place(random), place(random), 10 + place(random) / 4, 0.02 * (i % 7)));
    std::vector<verifier::Cut> all = cuts::MakeCuts(poses, bodies);
    cadcam::vx2dContour<double> disc;
    disc.PushBack(cadcam::vx2dArc<double>({0, 0}, 2, 0, 360));
    const cuts::Bodies insert = {verifier::MakeConvexShapes(std::span(&disc, 1), {}, 0.01), {}};
    // Puts a cut on the turning stock and one that adds material among the ordinary moves. Making
    // the part anew has to keep their order, since adding after cutting gives another result than
    // cutting after adding.
    all[20] = {{MakePose(19, 0, 12), MakePose(15, 0, 8), &insert, verifier::TurningAxis::Z}, {}};
    all[40].move.isAdding = true;

    verifier::Stock coarse = cuts::MakeStock(1, 2);
    coarse.Execute(all);
    const cadcam::BoundingBox<Vector> part = {{9, 8, 7}, {15, 15, 15}};
    const auto finer = FinerStock::Make(coarse, part, cell);
    ASSERT_TRUE(finer);

    // The finer stock keeps some room around the part: a tile before it, and a tile and the
    // largest piece behind it. The expected one gets the same box, so that both lattices have
    // their vertices at the same places and tiles can be compared by number.
    const double before = Lattice::TileSize * cell;
    const double behind = (Lattice::TileSize + FinerStock::LargestPiece) * cell;
    verifier::Stock expected(
        cuts::MakeCube(), {part.min - before * Vector{1, 1, 1}, part.max + behind * Vector{1, 1, 1}}, cell, 2);
    expected.Execute(all);
    const Lattice& lattice = expected.GetField().GetLattice();
    ASSERT_EQ(finer->stock->GetField().GetLattice().GetTileCounts(), lattice.GetTileCounts());
    std::size_t surfaces = 0;
    for (std::size_t number = 0; number < lattice.GetTileCount(); ++number)
    {
        const Field::Reader made(finer->stock->GetField(), lattice.GetTile(number));
        const Field::Reader wanted(expected.GetField(), lattice.GetTile(number));
        const auto compare = [&](const Index& at)
        {
            verifier::Block block;
            verifier::Block expectedBlock;
            made.Read(at, block);
            wanted.Read(at, expectedBlock);
            ASSERT_EQ(block.depths, expectedBlock.depths);
            // Counts blocks whose first and last vertices lie on different sides of the surface.
            // Without enough of them the comparison could pass on blocks that are wholly full or
            // empty.
            surfaces += block.depths.front() * block.depths.back() < 0 ? 1 : 0;
        };
        verifier::ForEachIndex({0, 0, 0}, {7, 7, 7}, compare);
    }
    EXPECT_GT(surfaces, 1000U);
}

/// A part full of thin holes has so much surface that there would be no memory for its picture.
TEST(FinerStock, GetsLargerCellsWhereSmallOnesWouldTakeTooMuch)
{
    // The holes are 0.15 wide and 0.3 apart, much finer than the cells of 0.5 in the coarse stock.
    const auto bodies = cuts::MakeBodies(cadcam::vxSpherMill(MakeMillBody(0.15, 30, 40)), 0.001);
    const auto getCell = [&](int holeCount) -> double
    {
        std::vector<verifier::Cut> holes;
        // Twenty holes make one row along x from 7 to 12.7; 400 make twenty rows and fill the
        // part. Each goes right through the cube.
        for (int i = 0; i < holeCount; ++i)
        {
            const double x = 7 + 0.3 * (i % 20);
            const double y = 7 + 0.3 * (i / 20);
            holes.push_back({{MakePose(x, y, 25), MakePose(x, y, -1), &bodies}, {}});
        }
        verifier::Stock coarse = cuts::MakeStock(0.5, 2);
        coarse.Execute(holes);
        const auto finer = FinerStock::Make(coarse, {{7, 7, 14}, {13, 13, 20}}, 0.5 / 16);
        return finer ? finer->stock->GetField().GetLattice().GetCell() : 0;
    };
    EXPECT_EQ(getCell(20), 0.5 / 16);
    // With 400 holes the cells are twice as large as asked for, 0.0625 instead of 0.03125. One row
    // alone still gets what was asked.
    EXPECT_EQ(getCell(400), 0.5 / 8);
}

}
