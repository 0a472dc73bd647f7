/*
 * Supplies the machines that the tests run through, each with a name for failure messages.
 * MakeMachines combines plain or awkward basics with rotary axes in head and table, then adds
 * slides that ride on rotary axes and saws with three of them. Each call builds new clones, so a
 * test may change limits without affecting another.
 */
#pragma once

#include <post/machines/machinekinds.h>

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace tests
{

struct NamedMachine
{
    std::string name;
    misc::vxAutoPointer<post::vxMachDef> machine;
};

/// With a holder, centres beside the origin, linear axes that aren't square, and a spindle that isn't upright.
inline post::vxMachDef::Basics GetAwkwardBasics(post::vxMachDef::MachineMode mode = post::vxMachDef::Milling)
{
    const post::vxMachDef::Point holder = {3, -7, -40};
    // With these axes a Y value of 100 moves the tool by (10, 100, 0), so values can't be mistaken
    // for coordinates. The spindle direction keeps length one, which PlaceTool needs to apply the
    // tool length.
    return {.spindleDirection = {0, 0.6, 0.8},
            .linearAxes = {.x = {1, 0, 0}, .y = {0.1, 1, 0}, .z = {0, -0.2, 1}},
            .transforms = {.tool = misc::MakeAutoPointer<post::vxMachDef::Matrix>(
                               post::vxMachDef::Matrix::CreateTranslation(holder))},
            .mode = mode};
}

/// One for each way in which rotary axes can sit in head and table.
inline std::vector<NamedMachine> MakeMachines()
{
    using namespace post;
    using enum RotaryAxis::Position;
    const RotaryAxis a = {.direction = {1, 0, 0}, .point = {0, 30, -120}};
    const RotaryAxis b = {.direction = {0, 1, 0}, .point = {-15, 0, 80}};
    const RotaryAxis c = {.direction = {0, 0, 1}, .point = {310, 250, 0}};
    // This lies halfway between Y and Z. Half a turn about it lays an upright tool along Y, so a
    // tilt of 90 degrees takes 180 on this axis.
    const RotaryAxis oblique = {.direction = {0, 0.7071067811865476, 0.7071067811865476}, .point = {20, -10, 60}};
    const vxMachDef::Basics plain;
    const vxMachDef::Basics awkward = GetAwkwardBasics();
    const vxMachDef::Basics saw = {.mode = vxMachDef::Contour};
    const vxMachDef::Basics awkwardSaw = GetAwkwardBasics(vxMachDef::Contour);

    std::vector<NamedMachine> machines;
    // Cloning lets the calls below pass temporary machines.
    const auto add = [&](const char* name, const vxMachDef& machine) { machines.push_back({name, machine.Clone()}); };
    add("three axes", vx3axMachDef(awkward));
    add("A in the table", vx4axMachDef(Table, a));
    add("C in the table, awkward", vx4axMachDef(Table, c, awkward));
    add("B in the head", vx4axMachDef(Head, b));
    add("C in the head, awkward", vx4axMachDef(Head, c, awkward));
    add("trunnion", vx5axMachDef(vx5axMachDef::TableTable, {c, a}));
    add("nutating table, awkward", vx5axMachDef(vx5axMachDef::TableTable, {c, oblique}, awkward));
    add("fork head", vx5axMachDef(vx5axMachDef::HeadHead, {c, a}));
    add("nutating head, awkward", vx5axMachDef(vx5axMachDef::HeadHead, {c, oblique}, awkward));
    add("swivel head", vx5axMachDef(vx5axMachDef::TableHead, {c, b}));
    add("nutating swivel head, awkward", vx5axMachDef(vx5axMachDef::TableHead, {a, oblique}, awkward));
    // For this kind PlaceTool leaves out holder and tool length and starts from the origin.
    add("trunnion without tool", vx5axMachDef(vx5axMachDef::TableTableWithoutTool, {c, a}));
    const auto carry = [](vxMachDef::Basics basics, const std::array<LinearAxes::Carriers, 3>& carriers)
    {
        // There is one entry each for X, Y and Z, and bit n stands for rotary axis n in the order
        // of the machine's list. The basics come in by value, so plain and awkward stay without
        // carriers for the other machines.
        basics.linearAxes.carriers = carriers;
        return basics;
    };
    add("X on a C table", vx4axMachDef(Table, c, carry(awkward, {0b1, 0, 0})));
    add("X on a C table, B in the head", vx5axMachDef(vx5axMachDef::TableHead, {c, b}, carry(plain, {0b1, 0, 0})));
    // Only A carries Y here, which puts the slide between the two axes: it tilts with A but
    // doesn't turn with C.
    add("Y within a trunnion", vx5axMachDef(vx5axMachDef::TableTable, {c, a}, carry(awkward, {0, 0b10, 0})));
    add("X on a nutating table", vx5axMachDef(vx5axMachDef::TableTable, {c, oblique}, carry(plain, {0b11, 0, 0})));
    add("quill in a fork head", vx5axMachDef(vx5axMachDef::HeadHead, {c, a}, carry(awkward, {0, 0b1, 0b11})));
    // The 6 is 0b110: both head axes carry Z, while X rides on the table axis.
    add("saw on a quill, under a table",
        vx6axCSMachDef({Table, Head, Head}, {1, 0, 0}, {a, c, b}, carry(saw, {1, 0, 6})));
    // With A at 0 both C axes fall into one line, and only the sum of their angles matters.
    add("saw in a head of three", vx6axCSMachDef({Head, Head, Head}, {1, 0, 0}, {c, a, c}, saw));
    add("saw over a table", vx6axCSMachDef({Table, Head, Head}, {1, 0, 0}, {c, b, c}, saw));
    // The saw points along Y here and along X in the others, so a fixed side can't pass unnoticed.
    add("saw over a trunnion", vx6axCSMachDef({Table, Table, Head}, {0, 1, 0}, {c, a, c}, saw));
    add("saw over a cradle", vx6axCSMachDef({Table, Table, Head}, {1, 0, 0}, {a, b, c}, saw));
    add("saw under a table of three", vx6axCSMachDef({Table, Table, Table}, {1, 0, 0}, {c, a, b}, saw));
    add("saw, awkward", vx6axCSMachDef({Table, Head, Head}, {1, 0, 0}, {a, c, oblique}, awkwardSaw));
    return machines;
}

} // namespace tests
