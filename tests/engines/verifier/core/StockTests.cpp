/*
 * Cuts a cube with mills, inserts and solids, in a stock that stands still or turns about a line,
 * and checks the depths that remain and the contacts that are reported. Depths are compared with
 * Judge or with short formulas, and the same moves in other batches or on other numbers of threads
 * must give identical vertices. The contacts of a cut have one bit for each checked part, in the
 * order of the parts. Many tests execute a cut twice: the first time a holder touches material,
 * the second time the insert has already made room. Cuts point to their bodies, so the bodies have
 * to live until the stock is done with them.
 */
#include "../cuts.h"

#include <engines/verifier/core/VerifierException.h>

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/solidmeshes/revolvedmesh.h>
#include <cadcam/tools/revolved/vxBullMill.h>
#include <cadcam/tools/revolved/vxDrill.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxRadMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>
#include <cadcam/tools/revolved/vxTaperMill.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

#include <functional>
#include <future>
#include <numbers>
#include <random>

namespace
{

using cuts::GetDepthInCube;
using cuts::Poses;
using cuts::ReadVertices;
using cuts::Side;
using cuts::Vertex;
using verifier::Vector;

// The tolerances below follow from it: 0.002 for chords of hollow arcs, 0.0012 for depths and
// 0.008 for solids. A change of the cell moves them all, but not the poses, which are in
// millimetres.
constexpr double Cell = 0.4;
constexpr double ChordTolerance = 0.005 * Cell; ///< of hollow arcs
constexpr double Tolerance = 0.003 * Cell;
constexpr double SolidTolerance = 0.02 * Cell;

// Holds the tool by reference, so the tool has to outlive the case. That is why MakeCases keeps
// its tools static.
struct Case
{
    const char* name;
    const cadcam::vxRevolvedTool& tool;
    Poses poses;
    double chordTolerance = 0; ///< of the mesh that takes the place of its outlines

    // Chooses between two ways of cutting with the same tool: a mesh if there is a chord
    // tolerance, and otherwise outlines. The result must be kept in a variable while cuts refer to
    // it.
    [[nodiscard]] cuts::Bodies MakeBodies() const
    {
        return chordTolerance > 0 ? cuts::MakeSolids(tool, chordTolerance) : cuts::MakeBodies(tool, ChordTolerance);
    }
};

// Stands outside MakeCases because a test recognizes it by its address and then allows for the
// chords of its arc.
const cadcam::vxRadMill Hollow(MakeMillBody(4, 10, 30), 3);

std::vector<Case> MakeCases()
{
    static const cadcam::vxSpherMill ball(MakeMillBody(6, 15, 30));
    static const cadcam::vxSpherMill shortBall(MakeMillBody(6, 1, 30));
    static const cadcam::vxEndMill flat(MakeMillBody(6, 15, 30));
    static const cadcam::vxBullMill bull(MakeMillBody(6, 15, 30), 1);
    static const cadcam::vxTaperMill taper(MakeMillBody(3, 12, 30), {}, 8);
    static const cadcam::vxDrill drill(MakeMillBody(5, 15, 30), 118);

    static const cadcam::vxEndMill longFlat(MakeMillBody(6, 60, 80));
    static const cadcam::vxBullMill longBull(MakeMillBody(6, 60, 80), 1);
    static const cadcam::vxDrill longDrill(MakeMillBody(5, 60, 80), 118);

    // Neighbouring poses make one move, so these four give three. The names tell what changes on
    // the way: the height, the lean, or the lean and its axis together.
    const Poses level = {MakePose(3, 4, 14), MakePose(15, 6, 14), MakePose(15, 15, 14), MakePose(4, 15, 12)};
    const Poses sloped = {MakePose(3, 4, 16), MakePose(15, 6, 12), MakePose(15, 6, 15), MakePose(9, 17, 8)};
    const Poses steep = {MakePose(4, 5, 25), MakePose(8, 7, -5), MakePose(16, 15, 22), MakePose(16, 5, 4)};
    const Poses leaning = {MakePose(3, 4, 14, 0.4), MakePose(15, 6, 12, 0.4), MakePose(12, 15, 15, 0.4)};
    const Poses tilting = {MakePose(4, 5, 14, 0.4), MakePose(14, 8, 12, -0.3), MakePose(10, 15, 13, 0.5, 0.3, 1)};
    const Poses swinging = {MakePose(4, 10, 12, 0.4), MakePose(16, 10, 12, -0.4)};
    const Poses plunging = {MakePose(9, 11, 140, 0.015), MakePose(10, 12, 4, -0.01), MakePose(12, 9, 90, 0.02, 0, 1)};
    const Poses passing = {MakePose(50, 10, 11), MakePose(11, 10, 50), MakePose(10, 10, 18)};
    // The tool turns by about 0.02 over 160 mm, so little that a calculation in single precision
    // or one that takes it for straight can easily go wrong.
    const Poses slight = {MakePose(-70, 2, 13, 0.01), MakePose(90, 9, 12, -0.008), MakePose(-60, 17, 14, 0.012, 0, 1)};
    return {{"ball, level", ball, level},
            {"ball, sloped", ball, sloped},
            {"ball, leaning", ball, leaning},
            {"ball, tilting", ball, tilting},
            {"ball with short flutes, passing far away", shortBall, passing},
            {"flat, level", flat, level},
            {"flat, sloped", flat, sloped},
            {"flat, leaning", flat, leaning},
            {"flat, tilting", flat, tilting},
            {"bull, level", bull, level},
            {"bull, sloped", bull, sloped},
            {"bull, tilting", bull, tilting},
            {"taper, level", taper, level},
            {"taper, sloped", taper, sloped},
            {"taper, tilting", taper, tilting},
            {"drill, sloped", drill, sloped},
            {"flat, steep", longFlat, steep},
            {"bull, steep", longBull, steep},
            {"taper, steep", taper, steep},
            {"long drill, sloped", longDrill, sloped},
            {"ball, tilting a little", ball, slight},
            {"flat, tilting a little", flat, slight},
            {"bull, tilting a little", bull, slight},
            {"flat, tilting at one height", flat, swinging},
            {"flat, plunging and tilting", flat, plunging},
            {"bull, plunging and tilting", bull, plunging},
            {"hollow, level", Hollow, level},
            {"hollow, sloped", Hollow, sloped},
            {"flat solid, level", flat, level, SolidTolerance},
            {"taper solid, sloped", taper, sloped, SolidTolerance},
            {"flat solid, tilting", flat, tilting, SolidTolerance}};
}

TEST(Stock, KnowsHowDeepVerticesLie)
{
    for (const Case& test : MakeCases())
    {
        SCOPED_TRACE(test.name);
        const auto bodies = test.MakeBodies();
        verifier::Stock stock = cuts::MakeStock(Cell, 2);
        EXPECT_TRUE(stock.Execute(cuts::MakeCuts(test.poses, bodies)).hasChanged);

        const Judge judge(test.tool);
        std::mt19937 random(1);
        double worst = 0;
        int wrongSides = 0;
        int looked = 0;
        for (const Vertex& vertex : ReadVertices(stock))
        {
            const bool isNear = std::abs(vertex.depth) < stock.GetField().GetBand();
            // Judge is slow, so a fixed random choice is taken: one in 60 vertices near the
            // surface, where depths say something, and one in 1000 of those whose depth has
            // reached the band.
            if (random() % (isNear ? 60 : 1000) != 0)
                continue;
            // Material is what lies in the cube and outside all the sweeps, so the least of these
            // distances counts. A vertex 5 deep in the cube and 0.3 from a sweep is expected at
            // 0.3.
            double expected = GetDepthInCube(vertex.place);
            for (std::size_t i = 1; i < test.poses.size(); ++i)
                expected = std::min(expected, judge.GetSweptDistance(vertex.place, test.poses[i - 1], test.poses[i]));
            ++looked;
            // Closer to the surface than the tolerance, either side is right, so signs are
            // compared only beyond it.
            if (std::abs(expected) > Tolerance + test.chordTolerance)
                wrongSides += (expected > 0) != (vertex.depth > 0);
            // Depths are compared only where material is left, and no further than the band, at
            // which the stock stops counting. Where it has been removed, the sign alone is
            // checked.
            if (expected > 0)
                worst =
                    std::max(worst, std::abs(vertex.depth - std::min<double>(expected, stock.GetField().GetBand())));
        }
        // Makes sure that the random choice has left enough vertices for the checks below to mean
        // something.
        EXPECT_GT(looked, 200);
        EXPECT_EQ(wrongSides, 0);
        // Outlines get 0.0012, the hollow mill 0.002 more for its chords, and solids 0.012 more,
        // which makes 0.0132.
        EXPECT_LT(worst, Tolerance + (&test.tool == &Hollow ? ChordTolerance : 0) + 1.5 * test.chordTolerance);
    }
}

/// The same moves one by one, some at a time and all together, on one thread and on several.
TEST(Stock, DependsOnNothingButTheMoves)
{
    for (const Case& test : MakeCases())
    {
        SCOPED_TRACE(test.name);
        const auto bodies = test.MakeBodies();
        Poses poses = test.poses;
        const int shortMoveCount = test.chordTolerance > 0 ? 5 : 30; // solids take long
        // Ten moves on each level, at 12, 11.2 and 10.4, since i / 10 is a whole number. They
        // cross what earlier ones have cut, so the order and the grouping of the work could show.
        for (int i = 0; i < shortMoveCount; ++i)                     // levels that repeat each other
            poses.push_back(MakePose(5 + i % 5 * 2, 6 + i % 3, 12 - i / 10 * 0.8));
        const std::vector<verifier::Cut> moves = cuts::MakeCuts(poses, bodies);

        verifier::Stock atOnce = cuts::MakeStock(Cell, 1);
        atOnce.Execute(moves);
        const std::vector<Vertex> expected = ReadVertices(atOnce);
        for (const std::size_t count : {1, 7})
        {
            verifier::Stock stock = cuts::MakeStock(Cell, 3);
            // The last group may be shorter than the count, so its length is cut to what remains.
            for (std::size_t i = 0; i < moves.size(); i += count)
                stock.Execute(std::span(moves).subspan(i, std::min(count, moves.size() - i)));
            const std::vector<Vertex> found = ReadVertices(stock);
            std::size_t differing = 0;
            // Compares for equality and not within a tolerance: even the last bit mustn't depend
            // on batches or threads.
            for (std::size_t i = 0; i < found.size(); ++i)
                differing += found[i] != expected[i];
            EXPECT_EQ(differing, 0U) << count;
        }
    }
}

/// Enough moves for threads to share out among themselves, each with a shank that asks whether it touches anything. The
/// last ones repeat the first.
TEST(Stock, AnswersAndRemembersTheSameOnSeveralThreads)
{
    const auto tip = cuts::MakeBodies(cadcam::vxSpherMill(MakeMillBody(2, 3, 30)), ChordTolerance);
    const auto shank = cuts::MakeBodies(cadcam::vxEndMill(MakeMillBody(1.8, 30, 40)), ChordTolerance);
    const std::array<verifier::CheckedPart, 2> parts = {{{&tip, 0, true}, {&shank, 0.1F, false}}};
    Poses poses;
    // Rows of 40 poses across the cube, with tips between 14.5 and 19.5. From 2000 on, the
    // remainders start again at 0, so the last 200 poses are those of the beginning.
    for (int i = 0; i < 2200; ++i)
        poses.push_back(MakePose(i % 40 * 0.5, i % 2000 / 40 * 0.4, 17 + 2.5 * std::sin(i % 2000 * 0.01)));
    std::vector<verifier::Cut> moves = cuts::MakeCuts(poses, tip);
    for (std::size_t i = 0; i < moves.size(); ++i)
        moves[i].checkedParts = std::span(parts).last(i % 3); // so that their numbers don't follow from the cuts'

    verifier::Stock alone = cuts::MakeStock(Cell / 2, 1);
    verifier::Stock late = cuts::MakeStock(Cell / 2, 4);
    std::vector<std::uint32_t> contacts;
    std::vector<bool> changes;
    for (std::size_t i = 0; i < moves.size(); i += 50)
    {
        const auto cuts = std::span(moves).subspan(i, std::min<std::size_t>(50, moves.size() - i));
        const auto some = alone.Execute(cuts);
        contacts.insert(contacts.end(), some.contacts.begin(), some.contacts.end());
        changes.push_back(some.hasChanged);
        // Its cutting may wait, but the answers must be the same as from the stock that does all
        // at once. So what waits has to be taken into account when later cuts ask what they touch.
        const auto same = late.ExecuteForNow(cuts);
        EXPECT_EQ(same.contacts, some.contacts) << i;
        EXPECT_EQ(same.hasChanged, some.hasChanged) << i;
        // Finishes once in the middle, so that both going on after a Finish and going on with much
        // waiting are covered.
        if (i == 700)
            late.Finish();
    }
    late.Finish();
    verifier::Stock together = cuts::MakeStock(Cell / 2, 4);
    EXPECT_EQ(together.Execute(moves).contacts, contacts);
    EXPECT_GT(std::ranges::count(contacts, 0U), 100);
    // At least some 300 of about 2200 moves have to touch something, or equal answers would say
    // little.
    EXPECT_LT(std::ranges::count(contacts, 0U), 1900);
    EXPECT_GT(std::ranges::count(changes, true), 10);
    // The batches from 2000 on repeat moves whose material is gone, and must report that nothing
    // has changed.
    EXPECT_GT(std::ranges::count(changes, false), 1);
    EXPECT_TRUE(ReadVertices(together) == ReadVertices(alone));
    EXPECT_TRUE(ReadVertices(late) == ReadVertices(alone));
}

/// Whoever looks at the stock has to wait for all that waits, and solids take long. So others cut it in good time.
TEST(Stock, LetsNoTilesWaitTooLong)
{
    cuts::Bodies cube;
    cube.solids.push_back(std::make_shared<const verifier::Solid>(cuts::MakeCube()));
    verifier::Stock stock = cuts::MakeStock(Cell / 4, 1);
    // Lowers the cube by 0.1, from a little above to the height z, and doesn't finish the stock.
    const auto cut = [&](double x, double z)
    { stock.ExecuteForNow(cuts::MakeCuts({MakePose(x, 0, z + 0.1), MakePose(x, 0, z)}, cube)); };
    const auto countChangedTiles = [&]
    {
        std::size_t count = 0;
        for (std::size_t tile = 0; tile < stock.GetField().GetLattice().GetTileCount(); ++tile)
            count += stock.GetField().GetLastChange(tile) == 0 ? 0 : 1;
        return count;
    };
    // The cube reaches from -19 to 1 in x and over the whole width in y. Only one tile has been
    // changed after it; the others that it reaches still wait.
    cut(-19, 10);
    EXPECT_EQ(countChangedTiles(), 1);
    // Each cut goes 0.03 deeper than the one before, down to 18.5, over the same tiles. The work
    // that waits for them grows until the stock does it unasked; Finish is never called here.
    for (int i = 1; i <= 50; ++i)
        cut(15, 20 - 0.03 * i);
    EXPECT_GT(countChangedTiles(), 10);
}

/// A line in the stock about which it turns, and a tool that lies in one plane with it.
struct Spindle
{
    const char* name;
    verifier::TurningLine line;
    std::function<vxRigidFrame(double, double)> place; ///< of the tool, so far from the line and along it
    std::function<Vector(const Vector&)> see;          ///< how far from the line a place is and along it
};

class TurnedStock : public testing::TestWithParam<Spindle>
{
};

// The tests of holders take the spindle at index 2 by number, so the order counts. In that one the
// tool stands upright on the line: its x runs along the line and its height leads away from it.
// The two numbers beside an axis are x and y for Z, y and z for X, and z and x for Y.
const std::vector<Spindle> Spindles = {
    {"Z",
     verifier::TurningAxis::Z,
     [](double distance, double along) { return MakePose(distance, 0, along); },
     [](const Vector& place) { return Vector{std::hypot(place.x, place.y), place.z, 0}; }},
    {"BesideZ",
     {verifier::TurningAxis::Z, {9, 7.5F}},
     [](double distance, double along) { return MakePose(9 + distance, 7.5, along); },
     [](const Vector& place) { return Vector{std::hypot(place.x - 9, place.y - 7.5), place.z, 0}; }},
    {"BesideX",
     {verifier::TurningAxis::X, {12, 7.5F}},
     [](double distance, double along) { return MakePose(along, 12, 7.5 + distance); },
     [](const Vector& place) { return Vector{std::hypot(place.y - 12, place.z - 7.5), place.x, 0}; }},
    {"BesideY",
     {verifier::TurningAxis::Y, {-2, 11.5F}},
     [](double distance, double along) { return MakePose(11.5 + distance, along, -2, std::numbers::pi / 2); },
     [](const Vector& place) { return Vector{std::hypot(place.z + 2, place.x - 11.5), place.y, 0}; }}};

// The names become parts of test names, for which GoogleTest takes only letters and digits.
INSTANTIATE_TEST_SUITE_P(, TurnedStock, testing::ValuesIn(Spindles), [](const auto& info) { return info.param.name; });

/// Seen in the plane through the line, a round insert sweeps what is near its way.
TEST_P(TurnedStock, LosesWhatAnInsertPasses)
{
    const Spindle& spindle = GetParam();
    constexpr double radius = 3;
    cadcam::vx2dContour<double> disc;
    disc.PushBack(cadcam::vx2dArc<double>({0, 0}, radius, 0, 360));
    const cuts::Bodies shapes = {verifier::MakeConvexShapes(std::span(&disc, 1), {}, 0.01), {}};
    std::vector<verifier::Cut> moves;
    // Twenty moves that join end to end, each 0.6 nearer to the line and 0.5 further along it.
    // Together they lead from (12, 4) to (0, 14).
    for (int i = 0; i < 20; ++i)
        moves.push_back({{spindle.place(12 - 0.6 * i, 4 + 0.5 * i),
                          spindle.place(11.4 - 0.6 * i, 4.5 + 0.5 * i),
                          &shapes,
                          spindle.line},
                         {}});
    verifier::Stock atOnce = cuts::MakeStock(Cell, 1);
    atOnce.Execute(moves);
    verifier::Stock oneByOne = cuts::MakeStock(Cell, 3);
    for (const verifier::Cut& move : moves)
        oneByOne.Execute(std::span(&move, 1));

    const std::vector<Vertex> expected = ReadVertices(atOnce);
    const std::vector<Vertex> found = ReadVertices(oneByOne);
    int differing = 0;
    int wrong = 0;
    for (std::size_t i = 0; i < found.size(); ++i)
    {
        differing += found[i] != expected[i];
        const Vector seen = spindle.see(found[i].place);
        const Vector start = {12, 4, 0};
        const Vector way = {-12, 10, 0};
        // Finds the nearest point of the whole way: the projection onto it, kept between its ends.
        // The disc removes what is closer than its radius to that point. The way ends on the line,
        // so the half of the disc beyond it reaches nothing that the near half misses.
        const double part = std::clamp(Dot(seen - start, way) / Dot(way, way), 0.0, 1.0);
        const double depth = std::min(GetDepthInCube(found[i].place), GetLength(seen - start - part * way) - radius);
        const double band = atOnce.GetField().GetBand();
        // Where material is left, depths must agree up to the band. Where it is gone, the vertex
        // only has to be on the right side.
        wrong += depth > Tolerance ? std::abs(std::min(depth, band) - found[i].depth) > Tolerance
                                   : depth < -Tolerance && found[i].depth > 0;
    }
    EXPECT_EQ(differing, 0);
    EXPECT_EQ(wrong, 0);
}

/// Each side of a square bends a little in its middle. What lies straight behind the bend is cut like all else.
TEST_P(TurnedStock, LosesWhatABluntCornerPasses)
{
    const Spindle& spindle = GetParam();
    constexpr double half = 3;
    // The bend is only 0.0003, far less than the chord tolerance of 0.01, so the corner is almost
    // straight and the two edges beside it have nearly the same direction.
    constexpr double bent = half + 0.0003;
    const cadcam::vx2dContour<double> square(std::vector<cadcam::vxTPoint2d<double>>{{half, -half},
                                                                                     {bent, 0},
                                                                                     {half, half},
                                                                                     {0, bent},
                                                                                     {-half, half},
                                                                                     {-bent, 0},
                                                                                     {-half, -half},
                                                                                     {0, -bent},
                                                                                     {half, -half}});
    const cuts::Bodies shapes = {verifier::MakeConvexShapes(std::span(&square, 1), {}, 0.01), {}};
    verifier::Stock stock = cuts::MakeStock(Cell, 1);
    const std::vector<Vertex> places = ReadVertices(stock);
    // Takes the position along the line from a real vertex, so that a whole row of vertices lies
    // exactly level with the bend.
    const double middle = spindle.see(places[places.size() / 2].place).y; // so that vertices lie behind the bend
    constexpr double end = 4.81;
    const verifier::Cut cut = {{spindle.place(30, middle), spindle.place(end, middle), &shapes, spindle.line}, {}};
    stock.Execute(std::span(&cut, 1));

    int left = 0;
    for (const Vertex& vertex : ReadVertices(stock))
    {
        const Vector seen = spindle.see(vertex.place);
        // Below 0 where the square has been: within 3 of the middle along the line, and further
        // from the line than 4.81 - 3 = 1.81. A vertex level with the bend at a distance of 2 gets
        // -0.19 and must be gone.
        const double depth = std::max(std::abs(seen.y - middle), end - seen.x) - half;
        left += depth < -Tolerance && vertex.depth > 0;
    }
    EXPECT_EQ(left, 0);
}

// Left and right are measured along the tool's x, bottom and top along its axis from the tip. The
// first corner is repeated to close the contour. The result has outlines and no solids.
cuts::Bodies MakeFlatBox(double left, double right, double bottom, double top)
{
    const cadcam::vx2dContour<double> box(std::vector<cadcam::vxTPoint2d<double>>{
        {left, bottom}, {right, bottom}, {right, top}, {left, top}, {left, bottom}});
    return {verifier::MakeConvexShapes(std::span(&box, 1), {}, 0.01), {}};
}

/// A round solid, 1 mm wide.
cuts::Bodies MakePin(double bottom, double top)
{
    // Half of the profile, with the radius first. It starts and ends on the axis, so the mesh that
    // it gives when turned is closed.
    const std::vector<cadcam::vxTPoint2d<double>> half = {{0, bottom}, {0.5, bottom}, {0.5, top}, {0, top}};
    return {{},
            {std::make_shared<const verifier::Solid>(cadcam::CreateRevolvedMesh<float>(
                cadcam::vx2dPolyLine<double>(half), ChordTolerance, measures::vxUnitsFactory::Metric))}};
}

/// A holder may be the first to get where the insert soon removes all that it has touched.
TEST(Stock, IsTouchedByHoldersAheadOfTheirInserts)
{
    // The insert covers 0 to 6 above the tip and the holder 3.5 to 5, so the insert removes what
    // the holder touches. Which comes first depends on the direction, since the holder reaches 4
    // to the left and the insert only 1.
    const cuts::Bodies insert = MakeFlatBox(-1, 1, 0, 6);
    const cuts::Bodies holder = MakeFlatBox(-4, 0, 3.5, 5);
    const cuts::Bodies pin = MakePin(1, 4); // never leaves the room of the insert
    const std::array<verifier::CheckedPart, 2> parts = {{{&holder, 0, false}, {&pin, 0, false}}};
    const Spindle& spindle = Spindles[2]; // to which the tool is upright
    const struct
    {
        const char* name;
        vxRigidFrame from;
        vxRigidFrame to;
        unsigned contacts;
    } ways[] = {{"back and aside", spindle.place(1, 24.5), spindle.place(19, 6.5), 1},
                {"along, holder first", spindle.place(1, 24.5), spindle.place(1, -5), 1},
                {"along, insert first", spindle.place(1, -5), spindle.place(1, 24.5), 0},
                {"along, holder first, over the line", spindle.place(-4.5, 24.5), spindle.place(-4.5, -5), 1}};
    for (const auto& [name, from, to, contacts] : ways)
    {
        const verifier::Cut cut = {{from, to, &insert, spindle.line}, parts};
        verifier::Stock stock = cuts::MakeStock(Cell, 1);
        // Only bit 0 may be set. The pin is bit 1, and it stays within the insert on all these
        // ways.
        EXPECT_EQ(stock.Execute(std::span(&cut, 1)).contacts, std::vector{contacts}) << name;
        EXPECT_EQ(stock.Execute(std::span(&cut, 1)).contacts, std::vector{0U}) << name; // now there is room
    }
}

/// A tool for narrow grooves is drawn back through material, and may turn a little meanwhile. What its holder touches
/// is gone soon after.
TEST(Stock, IsTouchedByHoldersInTheWakeOfWhichInsertsFollow)
{
    const std::pair<const char*, cuts::Bodies> inserts[] = {
        {"flat", MakeFlatBox(-1, 1, 0, 2)},
        {"solid", {{}, {std::make_shared<const verifier::Solid>(*tests::Block({2, 0.5F, 2}, {-1, -0.25F, 0}))}}}};
    const cuts::Bodies holder = MakeFlatBox(-0.8, 0.8, 1, 5);
    const cuts::Bodies shortOne = MakeFlatBox(-0.8, 0.8, 1, 2.2); // half a cell longer than the insert
    cuts::Bodies thickOne = MakeFlatBox(-0.8, 0.8, 1, 2.3);
    // Gives this holder another extent across its plane than the flat ones have, so that it is
    // touched beside the plane of the insert too.
    thickOne.outlines.front().thickness = {-4, 0, 0.01};
    const cuts::Bodies pin = MakePin(1, 5);
    const std::array<verifier::CheckedPart, 4> parts = {
        {{&holder, 0, false}, {&shortOne, 0, false}, {&thickOne, 0, false}, {&pin, 0, false}}};
    const Spindle& spindle = Spindles[2]; // to which the tool is upright
    for (const auto& [name, insert] : inserts)
        for (const double start : {1, 14}) // the last of the material is 17.3 mm from the line
            for (const double aside : {0.0, 0.2, -0.9})
                for (const auto& [rise, lean] : {std::pair(0.0, 0.0), std::pair(0.5, 0.0), std::pair(0.0, 0.04)})
                {
                    // The pose is written out and not taken from the spindle, since it may leave
                    // the plane through the line: 12 and 7.5 are where the line lies, rise lifts
                    // the tool beside it and lean turns it.
                    vxRigidFrame end = MakePose(10 + aside, 12 + rise, 7.5 + 30, lean, 0, 1);
                    const verifier::Cut cut = {{spindle.place(start, 10), end, &insert, spindle.line}, parts};
                    verifier::Stock stock = cuts::MakeStock(Cell, 1);
                    // All four parts have to be touched, 1 + 2 + 4 + 8 = 15, because they lead the
                    // way outwards and the insert comes after them.
                    EXPECT_EQ(stock.Execute(std::span(&cut, 1)).contacts, std::vector{15U})
                        << name << ", " << start << ", " << aside << ", " << rise << ", " << lean;
                    EXPECT_EQ(stock.Execute(std::span(&cut, 1)).contacts, std::vector{0U}) // now there is room
                        << name << ", " << start << ", " << aside << ", " << rise << ", " << lean;
                }
}

/// It stands in material that the tooth behind it removes. The one before it hasn't been there.
TEST(Stock, IsTouchedByHoldersBetweenTheTeethOfTheirInserts)
{
    cuts::Bodies insert = MakeFlatBox(-3, -1, 0, 6);
    // The teeth stand at -3 to -1 and 1 to 3, and the holder between them. At the start the holder
    // is at 3.2 to 4.8 along the line and the front tooth begins at 5, so only the tooth behind it
    // ever passes there.
    insert.outlines.push_back(MakeFlatBox(1, 3, 0, 6).outlines.front());
    const cuts::Bodies holder = MakeFlatBox(-0.8, 0.8, 2, 4);
    const verifier::CheckedPart part = {&holder, 0, false};
    const Spindle& spindle = Spindles[2];
    const verifier::Cut cut = {{spindle.place(1, 4), spindle.place(1, 30), &insert, spindle.line}, std::span(&part, 1)};
    verifier::Stock stock = cuts::MakeStock(Cell, 1);
    EXPECT_EQ(stock.Execute(std::span(&cut, 1)).contacts, std::vector{1U});
    EXPECT_EQ(stock.Execute(std::span(&cut, 1)).contacts, std::vector{0U}); // now there is room
}

/// Two overlapping pieces of a holder leave a notch, in which the rim of the end stays until the insert comes.
TEST(Stock, IsNotTouchedByNotchesOfHolders)
{
    const cuts::Bodies insert = MakeFlatBox(-1, 1, 0, 18);
    // With the tip 6 from the line and at 14 along it, the first piece begins at 18.5 along and
    // 17.5 away, and the second at 20.5 along and 15.5 away. The cube ends at 20 along and 17.3
    // away, so its rim lies in the notch and neither piece touches it. A box around both pieces
    // would.
    cuts::Bodies holder = MakeFlatBox(4.5, 10.5, 11.5, 17.5);
    holder.outlines.push_back(MakeFlatBox(6.5, 12.5, 9.5, 15.5).outlines.front());
    const verifier::CheckedPart part = {&holder, 0, false};
    const Spindle& spindle = Spindles[2];
    // The first cut only brings the insert down to 6 from the line, without a holder. The second
    // then moves along the line with the holder ahead.
    const verifier::Cut cuts[] = {{{spindle.place(20, 14), spindle.place(6, 14), &insert, spindle.line}, {}},
                                  {{spindle.place(6, 14), spindle.place(6, 30), &insert, spindle.line}, {&part, 1}}};
    verifier::Stock stock = cuts::MakeStock(Cell, 1);
    EXPECT_EQ(stock.Execute(cuts).contacts, (std::vector{0U, 0U}));
}

/// A part below the insert is further from the line than it seems. When the tool moves away from there, that part is
/// ahead at first, and then the insert overtakes it.
TEST(Stock, IsTouchedByHoldersThatInsertsOvertake)
{
    const cuts::Bodies insert = MakeFlatBox(-1, 1, 0, 2);
    cuts::Bodies holder = MakeFlatBox(-0.8, 0.8, 1.2, 1.9);
    // Puts the holder 6 to 8 beside the plane. With the tip at 1 it seems to be 2.2 from the line,
    // but is at least hypot(2.2, 6) = 6.4 away, while the insert ends at 3. Further out the
    // sideways part counts less and less, and the insert catches up.
    holder.outlines.front().thickness = {-8, -6, 0.01};
    const verifier::CheckedPart part = {&holder, 0, false};
    const Spindle& spindle = Spindles[2];
    // The longer way leaves the stock behind after a small part of the motion, and the answer must
    // be the same.
    for (const double end : {30, 600})
    {
        const verifier::Cut cut = {{spindle.place(1, 10), spindle.place(end, 10), &insert, spindle.line},
                                   std::span(&part, 1)};
        verifier::Stock stock = cuts::MakeStock(Cell, 1);
        EXPECT_EQ(stock.Execute(std::span(&cut, 1)).contacts, std::vector{1U}) << end;
        EXPECT_EQ(stock.Execute(std::span(&cut, 1)).contacts, std::vector{0U}) << end; // now there is room
    }
}

/// Far below the insert, a thin collar of one holder and the middle of a round one are ahead.
TEST(Stock, IsTouchedByHoldersThatAreWiderBelowTheirInserts)
{
    const auto make = [](const cadcam::vxTPoint3d<float>& size, const cadcam::vxTPoint3d<float>& corner)
    { return std::make_shared<const verifier::Solid>(*tests::Block(size, corner)); };
    const cuts::Bodies insert = MakeFlatBox(-1, 1, 0, 6);
    // A stem from -0.9 to 0.5 and a collar that reaches to 3, where the insert ends at 1. The
    // collar lies about 5 below, and its far corner is hypot(8, 5.1) = 9.5 from the line, still
    // within the 4 to 10 that the insert removes.
    const cuts::Bodies holder = {{}, {make({1.4F, 6, 2.5F}, {-0.9F, -6, 1}), make({3.9F, 0.5F, 3}, {-0.9F, -5.1F, 1})}};
    const std::vector<cadcam::vxTPoint2d<double>> half = {{0, 1}, {2, 1}, {2, 3}, {0, 3}};
    const auto disc = cadcam::CreateRevolvedMesh<float>(
        cadcam::vx2dPolyLine<double>(half), ChordTolerance, measures::vxUnitsFactory::Metric);
    std::vector<cadcam::vxTPoint3d<float>> points = disc.GetPoints();
    // Moves the disc 5 below the insert. Its radius of 2 puts it ahead of the insert's 1 in both
    // directions.
    for (cadcam::vxTPoint3d<float>& point : points)
        point.y -= 5;
    const cuts::Bodies roundOne = {{},
                                   {std::make_shared<const verifier::Solid>(cadcam::vxTMesh<float>(
                                       points, disc.GetTriangles(), measures::vxUnitsFactory::Metric))}};
    const std::array<verifier::CheckedPart, 2> parts = {{{&holder, 0, false}, {&roundOne, 0, false}}};
    const Spindle& spindle = Spindles[2];
    const vxRigidFrame ends[] = {spindle.place(4, -5), spindle.place(4, 30)};
    for (const bool isAhead : {true, false}) // the collar. The round one is so both ways
    {
        const verifier::Cut cut = {{ends[isAhead ? 0 : 1], ends[isAhead ? 1 : 0], &insert, spindle.line}, parts};
        verifier::Stock stock = cuts::MakeStock(Cell, 1);
        // Going up the line the collar leads, and both bits are set, 3. Going back it trails, and
        // only the round one is left, 2.
        EXPECT_EQ(stock.Execute(std::span(&cut, 1)).contacts, std::vector{isAhead ? 3U : 2U});
    }
}

/// Nobody knows what is inside a holder that has a gap or crosses itself.
TEST(Stock, IsTouchedByFaultyHoldersAheadOfTheirInserts)
{
    const auto block = tests::Block({1.6F, 0.5F, 4}, {-0.8F, -0.25F, 1});
    std::vector<cadcam::MeshTriangle<float>> gap = block->GetTriangles();
    // Without one triangle the mesh has an open border, so it no longer separates an inside from
    // an outside.
    gap.pop_back();
    std::vector<cadcam::vxTPoint3d<float>> crossing = block->GetPoints();
    // Mirrors the upper end only, so the side walls pass through each other halfway up while the
    // mesh stays closed.
    for (cadcam::vxTPoint3d<float>& point : crossing)
        if (point.z > 3)
            point.x = -point.x;
    const cuts::Bodies insert = MakeFlatBox(-1, 1, 0, 2);
    const std::pair<const char*, cadcam::vxTMesh<float>> holders[] = {
        {"gap", {block->GetPoints(), gap, block->GetUnits()}},
        {"crossing itself", {crossing, block->GetTriangles(), block->GetUnits()}}};
    for (const auto& [name, mesh] : holders)
    {
        const cuts::Bodies holder = {{}, {std::make_shared<const verifier::Solid>(mesh)}};
        const verifier::CheckedPart part = {&holder, 0, false};
        const Spindle& spindle = Spindles[2];
        const verifier::Cut cut = {{spindle.place(1, 10), spindle.place(30, 10), &insert, spindle.line},
                                   std::span(&part, 1)};
        verifier::Stock stock = cuts::MakeStock(Cell, 1);
        // The touch must be reported although the inside is in doubt, and the second time there
        // must be none, so a holder isn't simply taken to touch always.
        EXPECT_EQ(stock.Execute(std::span(&cut, 1)).contacts, std::vector{1U}) << name;
        EXPECT_EQ(stock.Execute(std::span(&cut, 1)).contacts, std::vector{0U}) << name; // now there is room
    }
}

TEST(Stock, IsTouchedByFlatHoldersOfSolidInserts)
{
    const cuts::Bodies insert = MakePin(0, 6);
    // The holder is a flat outline and the insert a mesh. It reaches 4 along the line to the pin's
    // 0.5, so it comes first on the way from 25 to 10.
    const cuts::Bodies holder = MakeFlatBox(-4, 4, 3, 9);
    const verifier::CheckedPart part = {&holder, 0, false};
    const Spindle& spindle = Spindles[2];
    const verifier::Cut cut = {{spindle.place(1, 25), spindle.place(1, 10), &insert, spindle.line},
                               std::span(&part, 1)};
    EXPECT_EQ(cuts::MakeStock(Cell, 1).Execute(std::span(&cut, 1)).contacts, std::vector{1U});
}

/// The least distance at any angle of a stock that turns about a line along z.
double GetTurnedDistance(const Judge& judge, const Vector& centre, const Vector& place, const vxRigidFrame& from,
                         const vxRigidFrame& to)
{
    const double radius = std::hypot(place.x - centre.x, place.y - centre.y);
    // Turning the stock is the same as moving the place on a circle about the line, so the mill's
    // own sweep can be asked at each angle.
    const auto getDistance = [&](double angle)
    {
        return judge.GetSweptDistance(
            {centre.x + radius * std::cos(angle), centre.y + radius * std::sin(angle), place.z}, from, to);
    };
    // Looks at angles 6 degrees apart first, since the distance can have more than one low point
    // on the way round. A narrower one between two of these angles would be missed.
    constexpr int steps = 60;
    constexpr double step = 2 * std::numbers::pi / steps;
    int best = 0;
    double least = getDistance(0);
    for (int i = 1; i < steps; ++i)
        if (const double distance = getDistance(i * step); distance < least)
        {
            least = distance;
            best = i;
        }
    // The least lies between the neighbours of the best angle. For the first angle the lower bound
    // is negative, which sine and cosine don't mind.
    double low = (best - 1) * step;
    double high = (best + 1) * step;
    // Each step drops a third of the range, on the side with the greater distance. Twenty steps
    // shrink 12 degrees to 12 * (2/3)^20, about 0.004 degrees. It needs a single low point within
    // the range.
    for (int i = 0; i < 20; ++i)
    {
        const double third = (high - low) / 3;
        if (getDistance(low + third) < getDistance(high - third))
            high -= third;
        else
            low += third;
    }
    return getDistance((low + high) / 2);
}

/// Mills that stand beside the axis of the turning stock, or lean over it.
TEST(Stock, TurnsUnderMills)
{
    const cadcam::vxEndMill flat(MakeMillBody(6, 15, 30));
    const cadcam::vxSpherMill ball(MakeMillBody(6, 15, 30));
    const cadcam::vxTaperMill taper(MakeMillBody(3, 12, 30), {}, 8);
    const cadcam::vxDrill drill(MakeMillBody(6, 15, 30), 130);
    constexpr double across = std::numbers::pi / 2;
    // Adds the line about which the stock turns; cases that name none turn about the z axis
    // itself, a corner edge of the cube.
    struct TurnedCase : Case
    {
        Vector centre = {};
    };
    const std::vector<TurnedCase> cases = {
        {{"flat, along the axis", flat, {MakePose(9, 3, 25), MakePose(9, 3, 12)}}},
        {{"flat, over the axis", flat, {MakePose(1, 2, 25), MakePose(1, 2, 15)}}},
        {{"flat, across the axis", flat, {MakePose(2, -9, 10, across), MakePose(2, -9, 4, across)}}},
        {{"ball, sloped", ball, {MakePose(2, -12, 16, across), MakePose(3, -8, 4, across)}}},
        {{"taper, leaning", taper, {MakePose(7, 1, 14, 0.7), MakePose(9, 2, 9, 0.7)}}},
        {{"flat, tilting", flat, {MakePose(8, 3, 14, 0.4), MakePose(11, 4, 10, -0.3)}}},
        {{"hollow", Hollow, {MakePose(9, 3, 12), MakePose(12, 4, 10)}}},
        {{"flat, beside another line", flat, {MakePose(15, 13, 25), MakePose(15, 13, 12)}}, {9, 12, 0}},
        {{"drill, nearly on a line", drill, {MakePose(10.2, 10, 25), MakePose(10.2, 10, 12)}}, {10, 10, 0}}};
    for (const TurnedCase& test : cases)
    {
        SCOPED_TRACE(test.name);
        // Solids are made for all these cases, so the chord tolerance that is allowed for below is
        // the same throughout.
        const auto bodies = cuts::MakeSolids(test.tool, SolidTolerance);
        verifier::Stock stock = cuts::MakeStock(Cell, 2);
        const vxRigidFrame& from = test.poses.front();
        const vxRigidFrame& to = test.poses.back();
        const verifier::TurningLine line = {verifier::TurningAxis::Z,
                                            {static_cast<float>(test.centre.x), static_cast<float>(test.centre.y)}};
        const verifier::Cut cut = {{from, to, &bodies, line}, {}};
        EXPECT_TRUE(stock.Execute(std::span(&cut, 1)).hasChanged);
        const verifier::CheckedPart edge = {&bodies, 0, true};
        // Goes the same way back with the cutting bodies themselves as the checked part. Whatever
        // they touched now, the first cut would have left standing inside its own sweep.
        const verifier::Cut back = {{to, from, &bodies, line}, std::span(&edge, 1)};
        EXPECT_EQ(stock.Execute(std::span(&back, 1)).contacts, std::vector{0U}); // it has made room

        const Judge judge(test.tool);
        std::mt19937 random(1);
        double worst = 0;
        int wrongSides = 0;
        for (const Vertex& vertex : ReadVertices(stock))
        {
            const bool isNear = std::abs(vertex.depth) < stock.GetField().GetBand();
            // Fewer vertices than for the stock that stands still, since each one asks Judge for
            // 60 angles, 40 more while narrowing down and a last one.
            if (random() % (isNear ? 700 : 20000) != 0)
                continue;
            const double expected =
                std::min(GetDepthInCube(vertex.place), GetTurnedDistance(judge, test.centre, vertex.place, from, to));
            // Signs are compared only further than 0.012 from the surface, more than the 0.008 by
            // which the mesh may differ from the true mill.
            if (std::abs(expected) > 1.5 * SolidTolerance)
                wrongSides += (expected > 0) != (vertex.depth > 0);
            if (expected > 0)
                worst =
                    std::max(worst, std::abs(vertex.depth - std::min<double>(expected, stock.GetField().GetBand())));
        }
        EXPECT_EQ(wrongSides, 0);
        EXPECT_LT(worst, 2 * SolidTolerance);
    }
}

/// The flat shapes that stand for mills have many edges, of which each block looks at a few.
TEST(Stock, TurnsUnderMillsInAnyBatches)
{
    const auto bodies = cuts::MakeSolids(cadcam::vxSpherMill(MakeMillBody(6, 15, 30)), SolidTolerance);
    std::vector<verifier::Cut> moves;
    // The moves overlap and their heights jump between 16 and 12, so later ones often pass through
    // room that earlier ones have made. One stock gets them together on one thread, the other
    // singly on three.
    for (int i = 0; i < 12; ++i)
        moves.push_back({{MakePose(9 + 0.1 * i, 3, 16 - i % 5),
                          MakePose(9.3 + 0.1 * i, 3, 15.5 - i % 5),
                          &bodies,
                          verifier::TurningAxis::Z},
                         {}});
    verifier::Stock atOnce = cuts::MakeStock(Cell, 1);
    atOnce.Execute(moves);
    verifier::Stock oneByOne = cuts::MakeStock(Cell, 3);
    for (const verifier::Cut& move : moves)
        oneByOne.Execute(std::span(&move, 1));
    EXPECT_TRUE(ReadVertices(atOnce) == ReadVertices(oneByOne));
}

TEST(Stock, RefusesAnOpenMesh)
{
    const cadcam::vxTMesh<float> cube = cuts::MakeCube();
    std::vector<cadcam::MeshTriangle<float>> triangles = cube.GetTriangles();
    // One triangle less leaves a hole, and then it can't be told what is inside. The constructor
    // has to refuse such a mesh with its own code, and no stock comes into being.
    triangles.pop_back();
    const cadcam::vxTMesh<float> open(cube.GetPoints(), triangles, cube.GetUnits());
    EXPECT_THAT([&] { verifier::Stock(open, {{0, 0, 0}, {Side, Side, Side}}, Cell, 1); },
                tests::Raises(verifier::codes::OpenStock));
}

} // namespace
