/*
 * Checks how parts look to the user while they are hidden, made transparent or highlighted, and
 * that none of this leaks into the machine's own data. The tests change looks through the tree or
 * a highlighter and read them back in two ways: as records, which tell what a host sees, and as
 * appearances of the kinematic objects, which tell what is drawn. Highlights are mixed with edits,
 * collisions, job colours and the loading of another machine, since each of these may change a
 * colour while it is covered.
 */
#include "EditedTree.h"

#include <rovan/machine/editing/axisarrows.h>
#include <rovan/machine/editing/vxRovanMDefNodeHighlighter.h>
#include <rovan/machine/model/mkdHeldTool.h>

#include <gmock/gmock.h>

namespace
{

using namespace tests;
using misc::vxColor;
using misc::vxstring;
using testing::ElementsAre;
using Node = vxRovanMDefNode;

constexpr vxColor Red(1, 0, 0);
constexpr vxColor Green(0, 1, 0);

TEST(EditedLooks, ShowPartsAsTheUserWants)
{
    EditedTree edited("mill3");
    Node bed = edited.Read(u"bed");
    const auto look = [&](const vxstring& name, Node::NodeType type = Node::Geometry)
    {
        // Reads a new record each time, so the result is what the tree knows and not what a call
        // has left in the caller's record.
        const Node node = edited.Read(name, type);
        return std::tuple(node.Visible, static_cast<int>(node.VisibilityState), node.Transparency);
    };
    EXPECT_EQ(look(u"bed"), std::tuple(true, Node::Undefined, 0));
    edited.tree.ToggleTransparency(bed);
    EXPECT_EQ(look(u"bed"), std::tuple(true, Node::Transparent, 50));
    // The second toggle doesn't lead back to Undefined: once the user has chosen, the state says
    // Opaque.
    edited.tree.ToggleTransparency(bed);
    EXPECT_EQ(look(u"bed"), std::tuple(true, Node::Opaque, 0));
    edited.tree.ToggleVisibility(bed);
    EXPECT_EQ(look(u"bed"), std::tuple(false, Node::Hidden, 0));
    for (const float transparency : {25.0F, 0.0F})
    {
        // The value to go back to is taken from the record that is passed. In the first round the
        // bed is still hidden, so the reset must also bring it back into view; with 25 it then
        // reads as visible, Undefined and 25.
        bed.InitialTransparency = transparency;
        edited.tree.ResetTransparency(bed);
        EXPECT_EQ(look(u"bed"), std::tuple(true, Node::Undefined, transparency));
    }

    Node stock = edited.Read(u"stock"); // without a verifier
    // The record that is passed says hidden, but a new reading shows the stock unchanged.
    edited.tree.SetVisibility(stock, false);
    EXPECT_FALSE(stock.Visible);
    EXPECT_EQ(look(u"stock"), std::tuple(true, Node::Undefined, 0));

    // A tool goes with its last part.
    for (const auto type : {Node::ToolHolder, Node::ToolArbor, Node::ToolCutting})
    {
        // A single hidden part reads as fully transparent, with the state still Undefined. The
        // tool as a whole turns to Hidden only when the non-cutting part has gone as well.
        Node part = edited.Read(u"tool", type);
        edited.tree.SetVisibility(part, false);
        EXPECT_EQ(look(u"tool", type), std::tuple(false, Node::Undefined, 100));
    }
    Node shaft = edited.Read(u"tool", Node::ToolNonCutting);
    edited.tree.SetVisibility(shaft, false);
    EXPECT_EQ(look(u"tool"), std::tuple(false, Node::Hidden, 0));
    Node tool = edited.Read(u"tool");
    // Showing the whole tool brings back the parts that were hidden one by one.
    edited.tree.SetVisibility(tool, true);
    EXPECT_EQ(look(u"tool", Node::ToolHolder), std::tuple(true, Node::Undefined, 0));
}

/// How something is shown for a while doesn't get into the machine with an edit.
TEST(EditedLooks, AreNoPartOfTheMachine)
{
    EditedTree edited("mill3");
    Node bed = edited.Read(u"bed");
    edited.tree.SetTransparency(bed, true);
    bed = edited.Read(u"bed");
    bed.Color = 0x0000FF;
    // The record was read while the bed was shown at 50, and it is written back with that value in
    // it. Only the colour may get into the machine: the initial transparency stays 0 and the
    // display stays at 50.
    edited.tree.SetNodeData(bed);
    EXPECT_EQ(edited.Read(u"bed").InitialTransparency, 0);
    EXPECT_EQ(edited.Read(u"bed").Transparency, 50);
}

TEST(EditedLooks, TellHowTheHousingIsShown)
{
    EditedTree edited("trunnion5");
    vxRovanMDef::Names names;
    edited.tree.GetMachineHousing(names);
    ASSERT_EQ(names.size(), 2);
    Node door = edited.Read(names[0]);
    Node walls = edited.Read(names[1]);
    const auto getState = [&]
    { return edited.simulation.shell.GetView().GetObjectGroupVisualState(ObjectGroupType::MachineHousing); };

    // One part set to opaque isn't enough for the group to be Opaque, as the walls are still
    // undefined.
    edited.tree.SetTransparency(door, false);
    EXPECT_EQ(getState(), ObjectGroupVisualState::Visible);
    edited.tree.SetTransparency(walls, false);
    EXPECT_EQ(getState(), ObjectGroupVisualState::Opaque);
    edited.tree.SetTransparency(door, true);
    EXPECT_FALSE(edited.tree.CheckIfMachineHousingIsCompletelyTransparent());
    // Hidden parts are left out of the sum. With the walls gone, the transparent door alone
    // decides, and the housing turns from mixed to Transparent.
    edited.tree.SetVisibility(walls, false);
    EXPECT_EQ(getState(), ObjectGroupVisualState::Transparent);
    EXPECT_TRUE(edited.tree.CheckIfMachineHousingIsCompletelyTransparent());
    edited.tree.SetVisibility(door, false);
    EXPECT_EQ(getState(), ObjectGroupVisualState::Hidden);
    EXPECT_FALSE(edited.tree.CheckIfMachineHousingIsPartiallyVisible());

    // What can't be seen at all doesn't count.
    Node transform = MakeNode(Node::CoordinateTransform, u"mh_place");
    // If the transform counted as a visible part, the housing would now be partially visible
    // again.
    edited.tree.AddNode({}, transform);
    EXPECT_FALSE(edited.tree.CheckIfMachineHousingIsPartiallyVisible());
}

mmedia::vxAppearance GetLook(EditedTree& edited, const vxstring& name)
{
    // The appearance is returned by value, so a test can keep it as a snapshot while the object
    // changes. For an object that is no geometry the cast throws.
    return dynamic_cast<const rovan::mkdGeometry&>(*edited.GetMachine().GetKinematicObject(name)).GetAppearance();
}

TEST(Highlights, GiveBackTheColoursFromBefore)
{
    EditedTree edited("mill3");
    const mmedia::vxAppearance before = GetLook(edited, u"bed");
    const Node bed = edited.Read(u"bed");
    edited.tree.Highlight(bed, true, Red);
    // The second highlight covers the first. What comes back later must be the look from before
    // both, so Red may not be remembered as the bed's own colour.
    edited.tree.Highlight(bed, false, Green);
    EXPECT_EQ(GetLook(edited, u"bed").GetColor(), Green);
    // The record keeps telling the bed's own colour while another one is drawn.
    EXPECT_EQ(edited.Read(u"bed").Color, bed.Color);
    edited.tree.Unhighlight(bed, true);
    EXPECT_EQ(GetLook(edited, u"bed"), before);

    // A tool with all its parts, whichever of them stood out.
    const auto& tool = dynamic_cast<const rovan::mkdHeldTool&>(*edited.GetMachine().GetKinematicObject(u"tool"));
    const vxColor holder = tool.GetHolderPartAppearance().GetColor();
    const vxColor arbor = tool.GetArborPartAppearance().GetColor();
    edited.tree.Highlight(edited.Read(u"tool", Node::ToolHolder), false, Red);
    EXPECT_EQ(tool.GetHolderPartAppearance().GetColor(), Red);
    EXPECT_EQ(tool.GetArborPartAppearance().GetColor(), arbor);
    // The holder was highlighted, but the arbor is named here: ending the highlight of one part
    // ends it for the whole tool.
    edited.tree.Unhighlight(edited.Read(u"tool", Node::ToolArbor), true);
    EXPECT_EQ(tool.GetHolderPartAppearance().GetColor(), holder);
}

TEST(Highlights, FollowEdits)
{
    EditedTree edited("mill3");
    Node bed = edited.Read(u"bed");
    edited.tree.Highlight(bed, false, Red);
    // In a record the high byte is blue, so 0xFF0000 comes out as (0, 0, 1). The edit is made
    // under the highlight, and its colour must appear when the highlight ends, not the one from
    // before.
    bed.Color = 0xFF0000;
    edited.tree.SetNodeData(bed);
    edited.tree.UnhighlightAll(true);
    EXPECT_EQ(GetLook(edited, u"bed").GetColor(), vxColor(0, 0, 1));

    bed.NewName = u"base";
    edited.tree.SetNodeData(bed);
    EXPECT_EQ(GetLook(edited, u"base").GetColor(), Green);
    edited.tree.Unhighlight(bed, true);
    EXPECT_EQ(GetLook(edited, u"base").GetColor(), vxColor(0, 0, 1));

    // Another machine has parts of the same names.
    edited.tree.Highlight(edited.Read(u"head"), false, Red);
    const MachineFolder folder;
    // The head is still highlighted when the machine is saved, so this also shows that Red isn't
    // written to the file.
    edited.simulation.shell.SaveMachineDefinition(folder.GetPath());
    edited.Load(folder.GetPath());
    const mmedia::vxAppearance fresh = GetLook(edited, u"head");
    EXPECT_NE(fresh.GetColor(), Red);
    // The highlight belonged to the machine before. Ending it must not put old colours on the new
    // head of the same name.
    edited.tree.UnhighlightAll(true);
    EXPECT_EQ(GetLook(edited, u"head"), fresh);
}

/// A part may begin to stand out while it collides, and end that there or elsewhere.
TEST(Highlights, AreNotMixedUpWithCollisions)
{
    vxRovanStartUpParams params;
    params.SetCollControlEnabled(true);
    EditedTree edited("mill3", params);
    EditedSimulation& simulation = edited.simulation.shell.GetEditedSimulation();
    const auto getColor = [&] { return GetLook(edited, u"spindle").GetColor(); };
    const Node spindle = edited.Read(u"spindle");
    const vxColor own = getColor();
    // Lowers the spindle into the workpiece, so that it already has the collision colour when the
    // highlight begins.
    simulation.ApplyAxisValue(u"Z", -340);
    ASSERT_EQ(getColor(), Red) << "in the workpiece";
    edited.tree.Highlight(spindle, false, Green);
    EXPECT_EQ(getColor(), Green);
    // The collision still lasts, so its colour has to come back and not the spindle's own.
    edited.tree.Unhighlight(spindle, true);
    EXPECT_EQ(getColor(), Red);
    edited.tree.Highlight(spindle, false, Green);
    // The collision ends under the highlight. Going back to what was drawn when the highlight
    // began would leave the spindle red.
    simulation.ApplyAxisValue(u"Z", 0);
    edited.tree.Unhighlight(spindle, true);
    EXPECT_EQ(getColor(), own);
}

TEST(Highlights, GiveAToolTheColoursOfItsPresentJob)
{
    EditedTree edited("mill3");
    auto& tool = dynamic_cast<rovan::mkdHeldTool&>(*edited.GetMachine().GetKinematicObject(u"tool"));
    edited.tree.Highlight(edited.Read(u"tool"), false, Red);
    mmedia::vxAppearance look = tool.GetHolderPartAppearance();
    look.SetColor(Green);
    // The job gives the holder a new look while Red covers it, and the end of the highlight must
    // reveal that look.
    tool.GetPart(rovan::ToolPartDisplays::Holder).ShowForJob(look);
    edited.tree.UnhighlightAll(true);
    EXPECT_EQ(tool.GetHolderPartAppearance().GetColor(), Green);
}

TEST(Highlights, ShowTheGroupsOfACheck)
{
    EditedTree edited("mill3");
    Node check = edited.Read(u"spindle and work", Node::CollisionCheck);
    // A name without an object must be passed over without stopping the rest of the highlight.
    check.CollisionGroup2.push_back(u"gone");
    edited.tree.Highlight(check, false, Red);
    EXPECT_EQ(GetLook(edited, u"bed").GetColor(), vxColor(0.78F, 0.78F, 0.78F));
    // The groups get colours of their own, not the Red that was asked for.
    EXPECT_EQ(GetLook(edited, u"spindle").GetColor(), vxColor(0, 0, 1));
    EXPECT_EQ(GetLook(edited, u"workpiece").GetColor(), vxColor(0.53F, 0.12F, 0.25F));
    const Node bed = edited.Read(u"bed");
    edited.tree.UnhighlightAll(true);
    EXPECT_EQ(GetLook(edited, u"bed").GetColor(), vxColor(0.45F, 0.48F, 0.52F));
    edited.tree.RemoveNode(check);
    EXPECT_EQ(edited.GetMachine().GetCollisionGroups().size(), 1);
}

TEST(Highlights, MarkAxesByArrowsThatMoveWithThem)
{
    EditedTree edited("trunnion5");
    vxRovanMDefNodeHighlighter highlighter(edited.simulation.shell.GetEditedSimulation());
    for (const char16_t* const name : {u"A", u"C", u"X"})
        highlighter.Highlight(edited.Read(name), false, Red);
    // The machine has no such axis, so no arrow comes of it. With X taken back as well, two of the
    // four requests remain.
    highlighter.Highlight(MakeNode(Node::RotationalAxis, u"ghost"), false, Red);
    highlighter.Unhighlight(edited.Read(u"X"));
    // The arrows are fetched after the turn and must show the axes as they now stand. A quarter
    // turn leaves the second arrow along y; which way it points doesn't matter, hence the absolute
    // value.
    edited.simulation.shell.ApplyAxisValue(u"A", -90);
    const std::vector<rovan::AxisArrow> arrows = highlighter.GetAxisArrows();
    ASSERT_EQ(arrows.size(), 2);
    EXPECT_EQ(arrows[0].color, Red);
    EXPECT_EQ(arrows[1].color, vxColor(0, 0, 1));
    EXPECT_TRUE(arrows[1].isRotational);
    EXPECT_NEAR(std::abs(arrows[1].direction.y), 1, 1e-6);
}

} // namespace
