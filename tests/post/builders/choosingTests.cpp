/*
 * Checks which of two equivalent solutions for the rotary axes is chosen. A table gives the
 * settings and both candidates, and ChooseSolution compares them, seen from a default move, with
 * the limits of one machine. The result tells the chosen solution and which of the two are within
 * limits. A second test covers the start of a toolpath on three axes.
 */
#include <post/builders/choosing.h>

#include <post/machines/vx5axMachDef.h>
#include <post/moves/vxPosted3axMove.h>
#include <post/moves/vxPosted5axMove.h>

#include <gtest/gtest.h>

namespace
{

using namespace post;
using Angles = vxPosted5axMove::Angles;

TEST(choosingTest, TakeTheSolutionThatFitsBest)
{
    const vx5axMachDef machine(vx5axMachDef::TableHead,
                               {{{.direction = {0, 0, 1}, .minimum = 0, .maximum = 360},
                                 {.direction = {0, 1, 0}, .minimum = -10, .maximum = 100}}},
                               {.linearAxes = {.maximum = {100, 100, 100}}});

    // Makes a setter for one parameter, so that a case can list just the settings in which it
    // differs from the defaults.
    const auto is = [](auto vxQDLParam::* member, auto value)
    { return [=](vxQDLParam& parameters) { parameters.*member = value; }; };
    const auto all = is(&vxQDLParam::machineLimits, vxQDLParam::AllLimits);
    const auto byHand = is(&vxQDLParam::autoAnglePair, false);
    const auto other = is(&vxQDLParam::angleSelectOtherPair, true);
    const auto useSecond = is(&vxQDLParam::solutionForStartAngleType, vxQDLParam::UseSecondSolution);
    using Settings = std::vector<std::function<void(vxQDLParam&)>>;

    // The largest turn of an axis decides, then the other one: 30 and 10 beat 30 and 20. Angles
    // count around the circle, so 359 is 1 away from 0. With limits on, -170 fits as 190, while
    // -30 is below the minimum of -10 and loses although it is nearer. An X of 101 exceeds the
    // linear limit of 100 in the same way.
    const struct
    {
        const char* name;
        Settings settings;
        Angles first;
        double firstX;
        Angles second;
        SolutionChoice choice;
    } cases[] = {
        {"the nearer", {}, {170, 30}, 0, {-10, -30}, {Solution::Second, {true, true}}},
        {"the nearer, across 0", {}, {359, 0}, 0, {10, 0}, {Solution::First, {true, true}}},
        {"equal largest turns", {}, {30, 10}, 0, {30, 20}, {Solution::First, {true, true}}},
        {"equally near", {useSecond}, {30, 0}, 0, {0, 30}, {Solution::Second, {true, true}}},
        {"inside by whole turns", {all}, {-170, 30}, 0, {10, -30}, {Solution::First, {true, false}, true}},
        {"inside the linear limits", {all}, {10, 30}, 101, {-170, 30}, {Solution::Second, {false, true}, true}},
        {"both outside", {all, byHand, other}, {10, -30}, 0, {10, -40}, {Solution::Second, {false, false}, true}},
        {"always the first", {byHand}, {170, 30}, 0, {-10, -30}, {Solution::First, {true, true}, true}},
    };
    for (const auto& [name, settings, first, firstX, second, choice] : cases)
    {
        vxQDLParam parameters(measures::vxUnitsFactory::Metric);
        for (const auto& set : settings)
            set(parameters);
        const vxPosted5axMove firstMove({.point = {firstX, 0, 0}}, first);
        const vxPosted5axMove secondMove({}, second);
        EXPECT_EQ(ChooseSolution(vxPosted5axMove(), firstMove, secondMove, machine, parameters), choice) << name;
    }
}

TEST(choosingTest, PreferNoAngleWhereThereIsNone)
{
    vxQDLParam parameters(measures::vxUnitsFactory::Metric);
    // Even with a start angle type set, moves that have no angles must still lead to a choice.
    parameters.startAngleType = vxQDLParam::FirstSolution;
    const vxPosted3axMove move;
    EXPECT_EQ(ChooseStartSolution(move, move, parameters), Solution::First);
}

} // namespace
