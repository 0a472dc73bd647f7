/*
 * Posts helices and a straight pass, then checks that the PartExtent made from the posted steps
 * ends where the cuts do. Winding supplies the points, MakeToolpath and MakeArc turn them into
 * many short moves or one fitted section, and the tests pass these through CollectSourceMoves and
 * PostInOrder. One solver serves both posting and the extent, which is then probed with IsOutside
 * and HasLeft.
 */
#include <post/toolpaths/PartExtent.h>

#include <post/machines/vx5axMachDef.h>
#include <post/toolpaths/sequence.h>

#include <cadcam/toolpath/vx5axMove.h>
#include <cadcam/toolpath/vxTPContour.h>
#include <cadcam/toolpath/vxTPHelixFit.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/vxTijkCoordSystem3d.h>

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace
{

using namespace post;
using Point = vxMachDef::Point;
constexpr double Pi = std::numbers::pi;

misc::vxAutoPointer<cadcam::vxCNCMove> MakeMove(const Point& point, bool isRapid = false)
{
    return misc::MakeAutoPointer<cadcam::vx5axMove>(cadcam::vxCNCMove(point, {0, 0, 1}, 800, isRapid));
}

/// A helix about the z axis.
struct Winding
{
    double radius;
    double height;
    double turns;

    [[nodiscard]] Point GetPoint(double part) const
    {
        const double angle = 2 * Pi * turns * part;
        return {radius * std::cos(angle), radius * std::sin(angle), height * part};
    }
};

cadcam::vxToolPath MakeToolpath(const Winding& winding, int count)
{
    cadcam::vxToolPath toolpath;
    for (int index = 0; index <= count; ++index)
        toolpath.AddMove(MakeMove(winding.GetPoint(static_cast<double>(index) / count)));
    return toolpath;
}

/// The same as one arc that few moves tell.
cadcam::vxToolPath MakeArc(const Winding& winding)
{
    const geoDef::vxTijkCoordSystem3d<double> system({0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
    const double sweep = 2 * Pi * winding.turns;
    // The second value is the rise per radian: 2.2 turns are about 13.82 radians, so a height of
    // 20 gives about 1.447.
    const cadcam::vxTPHelixFit::Helix helix({winding.radius, winding.height / sweep, sweep}, system);
    cadcam::vxTPSectionFit::Moves moves;
    // An extent drawn straight through these points would be too small: on the half circle of
    // radius 50, the chord from 0.5 to 1.0 spans 90 degrees and runs up to 14.6 inside the arc.
    for (const double part : {0.3, 0.5, 1.0})
        moves.push_back(MakeMove(winding.GetPoint(part)));
    cadcam::vxToolPath toolpath;
    toolpath.AddMove(MakeMove(winding.GetPoint(0)));
    // The first move has to be added before this, as the fit goes into the innermost of the nested
    // parts that hold it.
    toolpath.GetParts().back()->GetParts().back()->GetParts().back()->AppendChild(
        misc::MakeAutoPointer<cadcam::vxTPHelixFit>(
            MakeMove(winding.GetPoint(0)), helix, cadcam::vxTPHelixFit::Tolerances(), std::move(moves)));
    return toolpath;
}

/// In each direction, the outline ends where the outermost cut does.
TEST(PartExtentTest, HoldsCutsTightly)
{
    const Winding thin{2, 120, 40};
    const Winding wide{400, 30, 5};
    const Winding half{50, 0, 0.5};
    const Winding ramp{30, 20, 2.2};
    const struct
    {
        const char* name;
        cadcam::vxToolPath toolpath;
        Winding winding;
    } cases[] = {{"thin", MakeToolpath(thin, 3000), thin},
                 {"wide", MakeToolpath(wide, 3000), wide},
                 {"half a circle", MakeArc(half), half},
                 {"turns of a helix", MakeArc(ramp), ramp}};
    const vx5axMachDef machine;
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    setup.parameters.interpolationDistEnable = setup.parameters.interpolationStepEnable = false;
    const auto solver = MakePoseSolver(machine, setup);
    for (const auto& [name, toolpath, winding] : cases)
    {
        SCOPED_TRACE(name);
        const PartExtent part(PostInOrder(CollectSourceMoves(toolpath, {}, false), *solver), *solver);
        for (int index = 0; index < 300; ++index)
        {
            const double height = std::sin(index);
            // Completes a vector of length 1, so that multiples of it are distances.
            const double across = std::sqrt(1 - height * height);
            const Point direction = {across * std::cos(2.4 * index), across * std::sin(2.4 * index), height};
            Point outermost;
            for (int place = 0; place <= 3000; ++place)
                if (const Point cut = winding.GetPoint(place / 3000.0);
                    place == 0 || Dot(cut, direction) > Dot(outermost, direction))
                    outermost = cut;
            constexpr double Distance = 20;
            constexpr double Slack = 0.15; // what tips may leave their path by, and chords
            // The probe starts beyond the outermost cut and leads 9 further away, so its start is
            // its nearest point. HasLeft gets that start alone, with the direction, and must agree
            // with IsOutside.
            const auto isClear = [&](double way)
            {
                const Point start = outermost + way * direction;
                const bool isOutside = part.IsOutside({start, start + 9 * direction}, Distance);
                EXPECT_EQ(part.HasLeft({start, start}, direction, Distance), isOutside) << index;
                return isOutside;
            };
            // No cut reaches further in this direction than the outermost one, so its distance
            // decides: 19.99 is too near, 20.15 is clear.
            EXPECT_FALSE(isClear(Distance - 0.01)) << index;
            EXPECT_TRUE(isClear(Distance + Slack)) << index;
        }
    }
}

/// The cut starts where a rapid move has left the tool, beside the part.
TEST(PartExtentTest, HoldsWholePasses)
{
    const vx5axMachDef machine;
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    setup.parameters.interpolationDistEnable = false;
    const auto solver = MakePoseSolver(machine, setup);
    cadcam::vxToolPath toolpath;
    toolpath.AddMove(MakeMove({-100, 0, 0}, true));
    toolpath.AddMove(MakeMove({100, 0, 0}));
    const PartExtent part(PostInOrder(CollectSourceMoves(toolpath, {}, false), *solver), *solver);
    // The line passes 5 beside the cut but 198 from its end at x = 100, so it is found too near
    // only if the extent reaches back to where the rapid move ended.
    EXPECT_FALSE(part.IsOutside({Point{-98, 5, 0}, Point{-98, 5, 50}}, 10));
    // Here the start of the cut is 11 away, just more than the 10 asked for.
    EXPECT_TRUE(part.IsOutside({Point{-111, 0, 0}, Point{-111, 0, 50}}, 10));
}

} // namespace
