#include "CheckedMachine.h"

#include <rovan/machine/model/mkdHeldTool.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using misc::vxColor;
using misc::vxstring;
using rovan::mkdFixture;
using rovan::mkdWorkPiece;
using Parameters = vxRovanCollisionDetectionParameters;

/// Of the mark in the current move.
std::uint32_t GetMarks(const CheckedMachine& machine)
{
    return machine.core.GetCurrentMove()->GetAdditionalInfo();
}

struct LogCounter final : vxRovanPluginNotificationHandler
{
    void OnLog(const vxstring& /*text*/) override { ++count; }

    int count = 0;
};

TEST(Contacts, WarnOfATailstockThatSupportsItsPart)
{
    CheckedMachine machine(InMode(Parameters::Discrete));
    const auto log = misc::MakeAutoPointer<LogCounter>();
    machine.core.dispatcher.AddHandler(log);
    const auto spindle = machine.Add(NewRotaryAxis(u"C", {1, 0, 0}));
    // The part lies around the spindle's axis, from X 0 to 10. The centre has the same
    // cross-section, so it is on that axis as long as Y is 0.
    machine.Add(NewPart<mkdWorkPiece>(u"part", {0, -1, -1}, {10, 2, 2}), spindle);
    const auto z = machine.Add(NewLinearAxis(u"Z"));
    const auto y = machine.Add(NewLinearAxis(u"Y", {0, 1, 0}), z);
    machine.Add(NewPart<rovan::mkdTailStock>(u"centre", {0, -1, -1}, {5, 2, 2}), y);
    machine.Separate({u"centre"}, {u"part"});
    machine.Start();

    const CheckedMachine::Names axes = {u"Z", u"Y"};
    EXPECT_EQ(machine.Move(axes, {20, 0}), "");
    EXPECT_EQ(GetMarks(machine), 0U);
    // The centre begins at X 9.5 and so reaches 0.5 into the part, which ends at 10. At 20 it was
    // 10 away.
    EXPECT_EQ(machine.Move(axes, {9.5F, 0}), "warning 1400");
    EXPECT_EQ(GetMarks(machine), 4U);
    EXPECT_EQ(machine.Check(), "") << "it stays there";
    EXPECT_EQ(machine.Move(axes, {9, 1}), "collision centre/part") << "off the axis";
    // Y is 0 again, which alone would give a warning, but a collision outlasts the pose until the
    // next move.
    EXPECT_EQ(machine.Pose(axes, {8, 0}), "collision centre/part") << "it has collided in the same move";
    EXPECT_EQ(machine.Move(axes, {7, 0}), "warning 1400");

    // A fresh move, in which nothing has been reported.
    machine.GoTo(0, 10);
    machine.core.position.completion = 0.5;
    EXPECT_EQ(machine.Pose(axes, {6, 0}), "warning 1400");
    machine.core.position.completion = 1;
    // The other way round from above: a warning earlier in the move doesn't keep back a collision.
    EXPECT_EQ(machine.Pose(axes, {5, 1}), "collision centre/part") << "off the axis, further on in the same move";
    EXPECT_EQ(log->count, 0) << "it is normal";
}

TEST(Contacts, ColourWhatCollides)
{
    for (const bool isColoured : {false, true})
    {
        Parameters parameters = InMode(Parameters::Discrete);
        parameters.EnableCollisionColoring(isColoured);
        CheckedMachine machine(parameters);
        const auto x = machine.Add(NewLinearAxis(u"X"));
        const auto tool =
            machine.Add(misc::MakeAutoPointer<rovan::mkdHeldTool>(u"tool",
                                                                  misc::MakeAutoPointer<cadcam::vxEndMill>(),
                                                                  0.1,
                                                                  vxstring(),
                                                                  rovan::mkdHeldTool::Appearances(),
                                                                  Metric,
                                                                  true),
                        x);
        // The clamp begins at X 50, so the tool is clear of it at 0 and touches it at 50.
        const auto clamp = machine.Add(NewPart<mkdFixture>(u"clamp", {50, -5, 0}, {10, 10, 10}));
        machine.Separate({u"tool"}, {u"clamp"});
        machine.Start();
        const vxColor before = clamp->GetAppearance().GetColor();
        const vxColor red(1, 0, 0);
        EXPECT_EQ(machine.Move({u"X"}, {50}), "collision tool/clamp");
        EXPECT_EQ(clamp->GetAppearance().GetColor(), isColoured ? red : before);
        // Asks only whether the holder has lost its grey, not which colour it has taken.
        EXPECT_EQ(tool->GetHolderPartAppearance().GetColor() == vxColor(0.8F, 0.8F, 0.8F), !isColoured);
        EXPECT_EQ(machine.Move({u"X"}, {0}), "");
        EXPECT_EQ(clamp->GetAppearance().GetColor(), before);
        EXPECT_EQ(tool->GetHolderPartAppearance().GetColor(), vxColor(0.8F, 0.8F, 0.8F));

        // They collide again, so that there is a colour to take back when colouring is switched
        // off.
        EXPECT_EQ(machine.Move({u"X"}, {50}), "collision tool/clamp");
        if (isColoured)
        {
            parameters.EnableCollisionColoring(false);
            machine.control.SetCollisionDetectionParameters(parameters);
        }
        // No pose has come in between, so setting the parameters must itself restore the colour.
        EXPECT_EQ(clamp->GetAppearance().GetColor(), before) << "not wanted any more";
        parameters.EnableCollisionColoring(true);
        machine.control.SetCollisionDetectionParameters(parameters);
        // Still within the clamp, but in a new move, so the collision is told and coloured afresh.
        EXPECT_EQ(machine.Move({u"X"}, {51}), "collision tool/clamp");
        EXPECT_EQ(clamp->GetAppearance().GetColor(), red);
        machine.control.SetCollisionControlEnabled(false);
        EXPECT_EQ(clamp->GetAppearance().GetColor(), before) << "nobody looks any more";
    }
}

/// Some objects show parts of others.
TEST(Contacts, AreToldForStandIns)
{
    CheckedMachine machine;
    machine.Add(NewPart<mkdFixture>(u"a", {}, {1, 1, 1}));
    machine.Add(NewPart<mkdFixture>(u"b", {}, {1, 1, 1}));
    machine.Separate({u"a"}, {u"b"});
    machine.Start();
    machine.control.SetStandIns({{u"b", {u"b1", u"b2"}}, {u"c", {u"c1"}}});
    EXPECT_EQ(machine.Check(), "collision a/b, collision a/b1, collision a/b2");
}

/// Writes down which part it was.
struct VerifierListener final : vxRovanPluginNotificationHandler
{
    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator /*operation*/, MoveIterator /*move*/,
                          const double& fraction) override
    {
        // std::to_string writes 0.5 as 0.500000, of which the first three characters are kept.
        heard += event.GetFirstObjectCollidingComponentId().ToAscii() + " at " + std::to_string(fraction).substr(0, 3) +
                 ", ";
    }
    void OnProximityEvent(const vxRovProximityEvent& event, OperationIterator /*operation*/, MoveIterator /*move*/,
                          const double& /*fraction*/) override
    {
        heard += "near " + event.GetFirstObjectCollidingComponentId().ToAscii() + " " +
                 std::to_string(event.GetThreshold()).substr(0, 3) + ", ";
    }
    void OnVerificationFailed(OperationIterator /*operation*/, MoveIterator /*move*/, const vxstring& /*problem*/,
                              const vxstring& /*details*/, const double& /*fraction*/, unsigned int flags) override
    {
        // Flags are written in decimal, so 0x22 ends the text as 34. They come after the events of
        // the same report.
        heard += std::to_string(flags);
    }

    std::string heard;
};

TEST(Contacts, OfToolsAndTheStockComeFromTheVerifier)
{
    const struct
    {
        // A part that collides has a low bit, and being near has the bit four places higher: 0x2
        // and 0x20 for the shaft, 0x8 and 0x80 for the holder. 0x10 brings no event.
        std::uint32_t flags;
        // 0x8 goes with a collision and 0x40 with nearness. The latter is set even where the near
        // event is held back, so 0x22 gives 0x48.
        std::uint32_t marks;
        const char* heard;
    } cases[] = {{0x1, 0x8, "T1 (Flute Part) at 0.5, 1"},
                 {0x22, 0x48, "T1 (Shaft Part) at 0.5, 34"}, // it collides, so it isn't only near
                 {0x60, 0x40, "near T1 (Shaft Part) 0.2, near T1 (Arbor Part) 0.5, 96"},
                 {0x88, 0x48, "T1 (Holder Part) at 0.5, 136"},
                 {0x80, 0x40, "near T1 (Holder Part) 2.0, 128"},
                 {0x10, 0, "16"}};
    CheckedMachine machine;
    VerifierListener listener;
    machine.core.dispatcher.AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
    // The machine is empty: T1 and the stock are only names that the reports pass on.
    machine.Start();
    for (const auto& [flags, marks, heard] : cases)
    {
        // All cases share one move, so the marks of the last one would otherwise still be there.
        machine.core.GetCurrentMove()->SetAdditionalInfo(0);
        machine.control.ReportVerifierToolCollision(machine.core.position, u"T1", u"stock", 0.5, flags);
        EXPECT_EQ(std::exchange(listener.heard, {}), heard);
        EXPECT_EQ(GetMarks(machine), marks) << heard;
    }
    machine.control.ReportVerifierToolCollision(machine.core.position, u"T1", u"stock", 0.6, 0x8);
    listener.heard.clear();
    // 0x9 is 0x1 and 0x8 together. The holder was told at 0.6 in this move, so only the flute is
    // new, yet the flags are passed on whole.
    machine.control.ReportVerifierToolCollision(machine.core.position, u"T1", u"stock", 0.7, 0x9);
    EXPECT_EQ(listener.heard, "T1 (Flute Part) at 0.7, 9") << "the holder is known";
}

} // namespace
