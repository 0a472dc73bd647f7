/*
 * Edits a machine in the middle of a move and checks that the collision of that move is still
 * reported. Each case starts with a fresh simulation, puts an obstacle where the head stands, adds
 * a check between the two and runs a job that drives the head through it. The listener makes the
 * edit at the first "move" it hears and collects all words, among which a collision must turn up.
 */
#include "EditedTree.h"

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using Node = vxRovanMDefNode;

vxRovanStartUpParams WithDynamicChecks()
{
    vxRovanStartUpParams params;
    params.SetCollControlEnabled(true);
    vxRovanCollisionDetectionParameters parameters;
    parameters.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
    params.SetCollisionDetectionParameters(parameters);
    return params;
}

misc::vxstring GetHeadFile()
{
    return misc::vxFileName(DataFile("../samples/machines/mill3/head.stl").string(), false).GetFullPath();
}

/// In the second move the head goes through a part that stands where the head is at the zero of all axes.
const SampleJob passing = {"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 3000}, {0, 0, -3000}, {0, 0, -3000}}}};

Node MakeFixture(const misc::vxstring& name)
{
    Node part = MakeNode(Node::Fixture, name);
    part.FileName = GetHeadFile();
    return part;
}

void AddObstacle(EditedTree& edited)
{
    Node place = MakeNode(Node::CoordinateTransform, u"place");
    // The obstacle has the shape of the head and gets its present transform, so the two coincide.
    // This has to be called while the axes are still at zero.
    place.Transform = edited.simulation.shell.GetKinematicsProcessor().GetObjectTransform(u"head");
    edited.tree.AddNode({}, place);
    Node part = MakeFixture(u"obstacle");
    // The place must be in the tree before anything can hang on it.
    edited.tree.AddNode(place, part);
}

void AddCheck(EditedTree& edited, const misc::vxstring& name, const misc::vxstring& other)
{
    Node check = MakeNode(Node::CollisionCheck, name);
    check.CollisionGroup1 = {u"head"};
    check.CollisionGroup2 = {other};
    edited.tree.AddNode({}, check);
}

/// A host may edit the machine whenever it hears something, also in the middle of a move.
TEST(EditsWhileRunning, HideNoContactOfTheMove)
{
    const struct
    {
        const char* name;
        std::function<void(EditedTree&)> edit;
    } cases[] = {
        {"check", [](EditedTree& edited) { AddCheck(edited, u"other", u"bed"); }},
        {"part",
         [](EditedTree& edited)
         {
             Node part = MakeFixture(u"new");
             edited.tree.AddNode({}, part);
         }},
        {"transform",
         [](EditedTree& edited)
         {
             Node node = edited.Read(u"far");
             node.Transform.SetTranslation(Node::Point{1, 2, 3});
             edited.tree.SetNodeData(node);
         }},
        {"mode of the checks",
         [](EditedTree& edited)
         {
             // The mode goes to Discrete and straight back to Dynamic, so the setting ends as it
             // began and only the switching itself can disturb the move.
             auto& control = edited.simulation.shell.GetCollisionControl();
             vxRovanCollisionDetectionParameters parameters;
             parameters.SetMode(vxRovanCollisionDetectionParameters::Discrete);
             control.SetCollisionDetectionParameters(parameters);
             parameters.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
             control.SetCollisionDetectionParameters(parameters);
         }},
    };
    for (const auto& [name, edit] : cases)
    {
        EditedTree edited("mill3", WithDynamicChecks());
        // The obstacle comes before the check that names it, and "far" is there for the case that
        // shifts a transform.
        AddObstacle(edited);
        Node far = MakeNode(Node::CoordinateTransform, u"far");
        edited.tree.AddNode({}, far);
        AddCheck(edited, u"check", u"obstacle");
        // Z goes from 3000 to -3000 in one move, and the obstacle is met halfway, at 0. Looking at
        // the ends of the move alone would miss it.
        edited.simulation.Load(passing);
        edited.simulation.shell.SetSimulationMetrics(rovan::SimulationMetrics::vxSimulationMetrics::TimeBased);
        edited.simulation.shell.SetSimulationSpeed(8);
        std::string heard;
        bool isEdited = false;
        edited.simulation.listener.react = [&](const std::string& words)
        {
            heard += words + ", ";
            // The flag is set before the edit runs, so a "move" heard during the edit doesn't
            // start another one.
            if (words == "move" && !std::exchange(isEdited, true))
                edit(edited);
        };
        edited.simulation.Run();
        EXPECT_NE(heard.find("collision"), std::string::npos) << name << ": " << heard;
        // The listener refers to locals that are destroyed before the simulation is, so it must be
        // taken away first.
        edited.simulation.listener.react = {};
    }
}

} // namespace
