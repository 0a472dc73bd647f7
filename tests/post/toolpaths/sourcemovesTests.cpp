/*
 * Checks how moves and arcs of a toolpath are taken over for posting: what DescribeArc tells of an
 * arc, how posted steps refer to it, how CollectSourceMoves numbers and places moves, and how
 * GetPlaced treats their directions. MakeArc puts its moves on a circle of radius 5 about the Z
 * axis, so that the expected values follow from its arguments. Toolpaths nest passes, slices and
 * sections, and a section holds arcs beside plain moves.
 */
#include <post/toolpaths/sourcemoves.h>

#include <post/machines/vx3axMachDef.h>
#include <post/toolpaths/arcs.h>
#include <post/toolpaths/posttoolpath.h>
#include <post/vxPostException.h>

#include <cadcam/toolpath/vx3axMove.h>
#include <cadcam/toolpath/vx6axMove.h>
#include <cadcam/toolpath/vxTPContour.h>
#include <cadcam/toolpath/vxTPHelixFit.h>
#include <cadcam/toolpath/vxTPLink.h>
#include <cadcam/toolpath/vxTPPolyLineFit.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/vxTijkCoordSystem3d.h>

#include <tests/support/Exceptions.h>

#include <cmath>
#include <numbers>

namespace
{

using namespace post;
using Point = vxMachDef::Point;
using Moves = cadcam::vxTPSectionFit::Moves;
constexpr double Pi = std::numbers::pi;

misc::vxAutoPointer<cadcam::vxCNCMove> MakeMove(const Point& point, const Point& orientation = {0, 0, 1})
{
    return misc::MakeAutoPointer<cadcam::vx3axMove>(point, orientation);
}

/// About the z axis, from (5, 0, 0) on.
misc::vxAutoPointer<cadcam::vxTPHelixFit> MakeArc(double sweep, const std::vector<double>& parts, double rise = 0,
                                                  const Point& orientation = {0, 0, 1}, double error = 0)
{
    // The parts are fractions of the sweep, which is in radians: for Pi / 2, the part 0.5 lies at
    // 45 degrees, and it alone is shifted by the error. The sweep must not be 0, because the rise
    // is divided by it.
    const geoDef::vxTijkCoordSystem3d<double> system({0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
    const cadcam::vxTPHelixFit::Helix helix({5, rise / sweep, sweep}, system);
    Moves moves;
    for (const double part : parts)
    {
        const double radius = 5 + (part == 0.5 ? error : 0);
        moves.push_back(
            MakeMove({radius * std::cos(part * sweep), radius * std::sin(part * sweep), part * rise}, orientation));
    }
    return misc::MakeAutoPointer<cadcam::vxTPHelixFit>(
        MakeMove({5, 0, 0}), helix, cadcam::vxTPHelixFit::Tolerances(), std::move(moves));
}

TEST(arcsTest, TellHowTheyTurn)
{
    using enum vxHelixFitInfo::Direction;
    const std::vector<double> fine = {0, 0.25, 0.5, 0.75, 1};
    const Point up{0, 0, 1};
    const Point side{1, 0, 0};
    // The axis follows the right-hand rule, so a sweep backwards turns it to -Z. The direction is
    // told as the tool sees it: a hanging tool makes the same turn clockwise, while the axis
    // stays. For tools that lie, it is counterclockwise about the axis. Beyond half a circle the
    // radius is negative, at exactly half still positive. A half in two moves has its ends and
    // centre on one line, so these points alone can't tell the turn.
    const struct
    {
        const char* name;
        misc::vxAutoPointer<cadcam::vxTPHelixFit> arc;
        vxHelixFitInfo::Direction direction;
        double radius;
        Point axis;
    } cases[] = {{"a quarter", MakeArc(Pi / 2, fine), CounterClockwise, 5, up},
                 {"a quarter backwards", MakeArc(-Pi / 2, fine), Clockwise, 5, -up},
                 {"three quarters", MakeArc(1.5 * Pi, fine), CounterClockwise, -5, up},
                 {"a half in two moves", MakeArc(Pi, {0, 1}), CounterClockwise, 5, up},
                 {"a half backwards in two moves", MakeArc(-Pi, {0, 1}), Clockwise, 5, -up},
                 {"three moves at the start", MakeArc(-Pi / 2, {0, 0, 0, 1}), Clockwise, 5, -up},
                 {"a tiny first move", MakeArc(Pi / 2, {0, 1e-8, 0.5, 1}), CounterClockwise, 5, up},
                 {"tools that hang", MakeArc(Pi / 2, fine, 0, -up), Clockwise, 5, up},
                 {"tools that lie", MakeArc(-Pi / 2, fine, 0, side), CounterClockwise, 5, -up},
                 {"a helix", MakeArc(Pi / 2, fine, 3), CounterClockwise, 5, up}};
    for (const auto& each : cases)
    {
        const vxHelixFitInfo info = DescribeArc(*each.arc, {});
        EXPECT_EQ(info.direction, each.direction) << each.name;
        EXPECT_NEAR(info.signedRadius, each.radius, 1e-12) << each.name;
        EXPECT_LT(GetLength(info.axis - each.axis), 1e-12) << each.name;
        EXPECT_EQ(info.centre, Point()) << each.name;
        const bool isHelix = std::string(each.name) == "a helix";
        EXPECT_EQ(info.kind, isHelix ? vxHelixFitInfo::Helix : vxHelixFitInfo::PlanarArc) << each.name;
        EXPECT_NEAR(info.rise, isHelix ? 3 : 0, 1e-12) << each.name;
    }
}

TEST(arcsTest, RefuseMovesThatLieBeside)
{
    // Here the moves all lie on the start, so there is no second place on the arc.
    EXPECT_THAT([] { return DescribeArc(*MakeArc(1, {0}), {}); },
                tests::Raises<vxPostException>(codes::TooFewArcPoints));
    EXPECT_THAT([] { return DescribeArc(*MakeArc(1, {0, 0}), {}); },
                tests::Raises<vxPostException>(codes::TooFewArcPoints));
    // The whole message counts here. The shifted point is 5 + 0.002 from the centre, far over the
    // tolerance, and the four numbers passed in come back as the place in the toolpath.
    try
    {
        static_cast<void>(DescribeArc(*MakeArc(1, {0, 0.5, 1}, 0, {0, 0, 1}, 0.002), {1, 2, 3, 4}));
        FAIL();
    }
    catch (const vxPostException& error)
    {
        EXPECT_EQ(error.GetErrorCode(), codes::InvalidArc);
        EXPECT_EQ(error.GetMessage(),
                  u"Invalid Arc/Helix detected.(pass number = 1 , slice number = 2 , section number = 3 , section Fit "
                  u"number = 4 ).\ndistance from 2nd move to center = 5.00200, radius = 5.00000, tolerance = 1.0e-06");
    }
}

/// Also where posting has put steps between its moves.
TEST(arcsTest, BelongToTheirSteps)
{
    cadcam::vxToolPath toolpath;
    toolpath.AddMove(MakeMove({5, 0, 0}));
    const auto arc = MakeArc(1, {0.2, 0.6, 1});
    toolpath.GetParts().back()->GetParts().back()->GetParts().back()->AppendChild(arc);
    toolpath.AddMove(MakeMove({9, 0, 0}));
    const vx3axMachDef machine;
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .offset = {1, 0, 0}, .toolLength = 10};
    // The arc's later moves are about 2 apart and get steps between them; its first, about 1 from
    // the start, gets none.
    setup.parameters.interpolationDist = 1.5;
    for (const bool isReversed : {false, true})
    {
        std::string places;
        for (const PostedStep& step :
             PostToolpath(toolpath, *MakePoseSolver(machine, setup), {.isReversed = isReversed}))
        {
            const auto& info = step.GetHelixFitInfo();
            places += info ? std::to_string(info->place) : "-";
            // The arc's centre at zero is moved by the offset of 1 in X and lifted by the tool
            // length of 10.
            EXPECT_TRUE(!info || info->machineCentre == (Point{1, 0, 10}));
        }
        // 0 is the first step of an arc, 2 its last, and 1 each one between, added steps included.
        // Reversing mirrors the string: places keep the toolpath's own order, so the arc then
        // begins with 2.
        EXPECT_EQ(places, isReversed ? "-------2111110-" : "-0111112-------");
    }
}

TEST(sourcemovesTest, KnowTheirPlaceInTheToolpath)
{
    const auto addSection = [](cadcam::vxToolPath& toolpath, const misc::vxAutoPointer<cadcam::vxTPSection>& section)
    {
        const auto pass = misc::MakeAutoPointer<cadcam::vxTPPass>();
        const auto slice = misc::MakeAutoPointer<cadcam::vxTPSlice>();
        slice->AppendChild(section);
        pass->AppendChild(slice);
        toolpath.AppendChild(pass);
    };
    cadcam::vxToolPath toolpath;
    const auto link = misc::MakeAutoPointer<cadcam::vxTPLink>();
    link->SetCode(3);
    link->Set<19>(2);
    link->AddMove(MakeMove({0, 0, 0}));
    link->AddMove(MakeMove({1, 0, 0}));
    addSection(toolpath, link);
    const auto contour = misc::MakeAutoPointer<cadcam::vxTPContour>();
    contour->Set<19>(1);
    contour->AppendChild(MakeArc(1, {0, 0.5, 1}));
    contour->AddMove(MakeMove({9, 0, 0}));
    addSection(toolpath, contour);

    const auto place = vxMachDef::Matrix::CreateTranslation({100, 0, 0});
    const SourceMoves sources = CollectSourceMoves(toolpath, place, true);
    ASSERT_EQ(sources.moves.size(), 6);
    // The arc's three moves share the number 2, and the next move gets 3. In contrast, first and
    // last below count within sources.moves, with last included.
    const std::array<std::uint64_t, 6> numbers = {0, 1, 2, 2, 2, 3};
    for (std::size_t index = 0; index < 6; ++index)
    {
        const MoveNotes& notes = sources.moves[index].notes;
        EXPECT_EQ(notes.index, numbers[index]);
        EXPECT_EQ(notes.type, index < 2 ? vxPostedMove::ConnectionInClearanceArea : vxPostedMove::Contour);
        EXPECT_EQ(notes.flag1, index < 2);
    }
    EXPECT_EQ(sources.moves[1].move->GetPosition(), (Point{101, 0, 0}));
    ASSERT_EQ(sources.arcs.size(), 1);
    EXPECT_EQ(sources.arcs[0].first, 2);
    EXPECT_EQ(sources.arcs[0].last, 4);
    EXPECT_EQ(sources.arcs[0].info.centre, (Point{100, 0, 0}));

    // The toolpath holds this same link, so changing its code now still reaches the moves
    // collected below.
    link->SetCode(9);
    EXPECT_THAT([&] { return CollectSourceMoves(toolpath, {}, true); },
                tests::Raises<vxPostException>(codes::UnknownMoveType));
}

/// Such digits don't tilt the tool of a part that stands upright.
TEST(sourcemovesTest, KeepDirectionsOnPartsThatAreNotTurned)
{
    // The third column would turn (0, 0, 1) into (0.00001, 0, 1). The direction has to stay
    // exactly as it was, while the shift by 50 still applies.
    const vxMachDef::Matrix place{{1, 0, 0.00001, 50, 0, 0.99999, 0, 0, -0.00001, 0, 1, 0, 0, 0, 0, 1}};
    const auto placed = GetPlaced(cadcam::vx3axMove({0, 0, 0}, {0, 0, 1}), place);
    EXPECT_EQ(placed->GetOrientation(), (Point{0, 0, 1}));
    EXPECT_EQ(placed->GetPosition(), (Point{50, 0, 0}));
}

/// Machine files give few digits of a part that stands turned.
TEST(sourcemovesTest, KeepSidesOnTurnedParts)
{
    const cadcam::vx6axMove source(cadcam::vx5axMove(cadcam::vxCNCMove({1, 2, 3}, {0, 0.6, 0.8})), Point{1, 0, 0});
    // With six digits the turned side isn't quite of length one: (0.707107, 0.707107, 0) has
    // 1.0000003. The tolerance of 1e-5 leaves room for that.
    for (const auto& [cosine, sine] : {std::pair{0.984808, 0.173648}, {0.866025, 0.5}, {0.707107, 0.707107}})
    {
        const vxMachDef::Matrix turn{{cosine, -sine, 0, 0, sine, cosine, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
        const auto side = GetSawDirection(*GetPlaced(source, turn));
        ASSERT_TRUE(side);
        EXPECT_LT(GetLength(*side - Point{cosine, sine, 0}), 1e-5);
    }
}

} // namespace
