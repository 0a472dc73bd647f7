/*
 * Exercises edits of a machine's object tree, starting from the sample machine "mill3". A test
 * reads or makes a Node record, changes it and hands it to AddNode, SetNodeData or RemoveNode. It
 * then looks at places that have to agree: the tree written as text, records read anew, the
 * kinematics processor, the listener's messages and the loaded job. Refused edits are entries of a
 * table run by one parameterised test, and edits beside a job are a table run in a loop, each
 * entry on a fresh EditedTree. The listener gathers messages until Take, so it is emptied first
 * where earlier steps may have spoken.
 */
#include "EditedTree.h"

#include <rovan/machine/model/mkdAxis.h>

#include <cadcam/errors/codes.h>
#include <cadcam/values/matrices.h>

#include <misc/messages/codes.h>

#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

namespace
{

using namespace tests;
using misc::vxstring;
using testing::ElementsAre;
using Node = vxRovanMDefNode;

/// The tree below a record: "axis(part part)".
std::string WriteTree(EditedTree& edited, const Node& node)
{
    // Goes down recursively and writes the children, not the node itself, so an empty record gives
    // the whole machine from its top.
    std::string text;
    for (const Node& child : edited.GetChildren(node))
    {
        const std::string below = WriteTree(edited, child);
        // A nameless child is written as "-", as the group around the two magazines is:
        // "-:11(...)". The number is the value of the node type, so renumbering the types changes
        // the expected texts.
        text += (text.empty() ? "" : " ") + (child.Name.empty() ? "-" : child.Name.ToAscii()) + ":" +
                std::to_string(child.Type) + (below.empty() ? "" : "(" + below + ")");
    }
    return text;
}

TEST(vxRovanMDef, ShowsTheMachineAsATree)
{
    EditedTree edited("mill3");
    EXPECT_EQ(WriteTree(edited, {}),
              "bed:3 mh_column:3 "
              "Y:1(saddle:3 X:1(table:3 workpiece_transform:5(vice:13 workpiece:6 stock:7 initialstock:9))) "
              "Z:1(head:3 spindle:3 tool_transform:5(tool:4) tool_mount:14) "
              "spindle and work:10 tool and machine:10 "
              "-:11(angle_head:12(angle_body:3 angle_transform:5(angle_tool:4)) probe:12(probe_body:3))");
    // A record made from type and name is enough to ask for children. front() needs at least one,
    // and the tree above shows probe_body there.
    const Node probe = edited.GetChildren(MakeNode(Node::SubDefinition, u"probe")).front();
    EXPECT_EQ(probe.OwnerName, u"probe");
    EXPECT_FALSE(probe.Visible);
    // "before" would sort behind "bed", so its first place in the result shows that names are
    // appended to what the list held, with just the new ones in alphabetical order. Parts of the
    // magazines, such as probe_body, are not among them.
    vxRovanMDef::Names names = {u"before"};
    edited.tree.GetGeometries(names);
    EXPECT_THAT(names,
                ElementsAre(u"before",
                            u"bed",
                            u"head",
                            u"initialstock",
                            u"mh_column",
                            u"saddle",
                            u"spindle",
                            u"stock",
                            u"table",
                            u"tool",
                            u"vice",
                            u"workpiece"));
}

TEST(vxRovanMDef, HasNothingToShowWithoutAMachine)
{
    EditedTree edited("mill3");
    // The failed load comes after a good one, so the empty tree below shows that the former
    // machine is gone too.
    EXPECT_ANY_THROW(edited.Load({}));
    EXPECT_EQ(WriteTree(edited, {}), "");
    // The record of the machine itself can still be read and carries a default name, whereas
    // reading an object by name raises.
    EXPECT_EQ(edited.Read({}, Node::Machine).MachineName, u"New machine");
    vxRovanMDef::Names names;
    edited.tree.GetTools(names);
    edited.tree.GetMachineHousing(names);
    EXPECT_TRUE(names.empty());
    EXPECT_THAT([&] { static_cast<void>(edited.Read(u"bed")); }, Raises(0, u"Accessing VX_NULL pointer"));
    EXPECT_FALSE(edited.tree.GetCoreMachDef(true));
}

/// What can't be done leaves all as it was.
struct RefusedEdit
{
    // GoogleTest prints a parameter with this operator; without it a failure would show the bytes
    // of the struct.
    friend std::ostream& operator<<(std::ostream& out, const RefusedEdit& edit) { return out << edit.name; }

    // Becomes the end of the test's name, so it must be unique in the table and made of letters,
    // digits or underscores.
    const char* name;
    std::uint32_t code; ///< of the error
    std::function<void(EditedTree&)> edit;
};

class RefusedEdits : public testing::TestWithParam<RefusedEdit>
{
};

// The closure copies its captures, as it runs long after this call has returned. Of the object's
// name it copies the pointer alone, which is fine for string literals.
std::function<void(EditedTree&)> Set(const char16_t* object, const std::function<void(Node&)>& change)
{
    return [=](EditedTree& edited)
    {
        Node node = edited.Read(object);
        change(node);
        // These further changes travel with the refused one. If SetNodeData applied fields one
        // after another and stopped at the bad one, the name, colour or value set here could
        // remain and the test would notice.
        node.NewName = u"renamed";
        node.Color = 0x123456;
        // Set after the case's own change, so in "AxisAtNoPlace" it is MaxValue that is still not
        // a number when the record is handed over.
        node.InitialValue = 1;
        edited.tree.SetNodeData(node);
    };
}

std::function<void(EditedTree&)> Add(Node::NodeType type, const char16_t* name,
                                     const std::function<void(Node&)>& change)
{
    return [=](EditedTree& edited)
    {
        Node node = MakeNode(type, name);
        change(node);
        // An empty parent puts the node at the top of the tree.
        edited.tree.AddNode({}, node);
    };
}

constexpr auto Nothing = [](Node&) {};
// Doubles one entry of the rotation part, so the matrix is no longer a pure turn and shift.
constexpr auto Stretch = [](Node& node) { node.Transform[0] = 2; };
// Element 3 is a shift, so the rotation part stays good here: a check that looked at the rotation
// alone would let this pass.
constexpr auto Spoil = [](Node& node) { node.Transform[3] = std::numeric_limits<float>::quiet_NaN(); };

INSTANTIATE_TEST_SUITE_P(
    Cases, RefusedEdits,
    testing::Values(
        RefusedEdit{"TooTransparent", 0, Set(u"bed", [](Node& node) { node.Transparency = 150; })},
        RefusedEdit{"NegativeGlossOfATool", 0, Set(u"tool", [](Node& node) { node.Reflectivity = -10; })},
        RefusedEdit{
            "AxisWithoutDirection", cadcam::codes::NullVector, Set(u"X", [](Node& node) { node.AxisDirection = {}; })},
        RefusedEdit{"AxisAtNoPlace", 0, Set(u"X", [](Node& node) { node.InitialValue = node.MaxValue = NAN; })},
        RefusedEdit{"ListedValueThatIsNone",
                    misc::codes::NoNumberInText,
                    Set(u"X",
                        [](Node& node)
                        {
                            // The first entry of the list is a number and the second is not, so
                            // the error arises when part of the text has been read already.
                            node.DiscreteKind = 2;
                            node.DiscreteValues = u"0,red";
                        })},
        RefusedEdit{"TransformThatStretches", codes::MatrixChangesShape, Set(u"tool_transform", Stretch)},
        RefusedEdit{"TransformThatIsNone", codes::MatrixChangesShape, Set(u"tool_transform", Spoil)},
        RefusedEdit{"RecordOfAnotherKind",
                    codes::UnexpectedObjectKind,
                    Set(u"X", [](Node& node) { node.Type = Node::Geometry; })},
        RefusedEdit{"PartOfWhatIsNoTool",
                    codes::UnexpectedObjectKind,
                    Set(u"bed", [](Node& node) { node.Type = Node::ToolHolder; })},
        RefusedEdit{"TakenName", codes::NameIsTaken, Add(Node::Fixture, u"vice", Nothing)},
        RefusedEdit{"NoName", codes::NameIsTaken, Add(Node::Fixture, u"", Nothing)},
        RefusedEdit{"TakenMagazine", codes::NameIsTaken, Add(Node::SubDefinition, u"probe", Nothing)},
        RefusedEdit{
            "NewPartThatIsTooTransparent", 0, Add(Node::Fixture, u"new", [](Node& node) { node.Transparency = 150; })},
        RefusedEdit{"NewTransformThatStretches", codes::MatrixChangesShape, Add(Node::MountAdapter, u"new", Stretch)},
        RefusedEdit{"UnknownParent",
                    codes::UnknownObject,
                    [](EditedTree& edited)
                    {
                        // The new node is fine in itself; the refusal comes from the parent, which
                        // names no object.
                        Node node = MakeNode(Node::Fixture, u"new");
                        edited.tree.AddNode(MakeNode(Node::Geometry, u"ghost"), node);
                    }},
        RefusedEdit{"RemovalOfWhatIsntThere",
                    codes::UnknownObject,
                    [](EditedTree& edited) { edited.tree.RemoveNode(MakeNode(Node::Fixture, u"ghost")); }}),
    [](const auto& test) { return std::string(test.param.name); });

TEST_P(RefusedEdits, LeaveTheMachineAsItWas)
{
    EditedTree edited("mill3");
    // With a job loaded, the last check can tell whether a refused edit took it off.
    edited.simulation.Load(sampleJobs[0]);
    const std::string tree = WriteTree(edited, {});
    // The text of the tree holds just names and types, so other fields are compared through
    // records. These four are the objects that the Set cases touch; a case for another object
    // needs its record here too.
    const std::vector<Node> before = {
        edited.Read(u"bed"), edited.Read(u"tool"), edited.Read(u"X"), edited.Read(u"tool_transform")};
    EXPECT_THAT([&] { GetParam().edit(edited); }, Raises(GetParam().code));
    EXPECT_EQ(WriteTree(edited, {}), tree);
    for (const Node& node : before)
        EXPECT_TRUE(edited.Read(node.Name) == node) << node.Name.ToAscii();
    EXPECT_TRUE(edited.simulation.shell.IsOperationsLoaded());
}

/// Raises once, when it hears of an object of this name.
struct Objector final : rovan::vxMachineKinematicsProcessorPlugin
{
    explicit Objector(vxstring objectName) : name(std::move(objectName)) {}

    void OnObjectAdded(rovan::mkdKinematicObject* object, rovan::mkdKinematicObject* /*parent*/) override
    {
        Object(*object);
    }
    void OnObjectRemoved(rovan::mkdKinematicObject* object) override { Object(*object); }

    void Object(const rovan::mkdKinematicObject& object)
    {
        if (object.GetName() == name)
        {
            // Cleared before the throw, because undoing the edit may add or remove the same object
            // again, and a second exception would then hit the undoing itself.
            name = {};
            throw misc::vxException(0, u"no");
        }
    }

    // The object still waited for; empty once the objection has been raised.
    vxstring name;
};

TEST(vxRovanMDef, StaysWholeWhenSomebodyObjects)
{
    EditedTree edited("mill3");
    auto& processor = edited.simulation.shell.GetKinematicsProcessor();
    const std::string tree = WriteTree(edited, {});
    const auto names = processor.GetObjectNames();
    const auto place = processor.GetObjectTransform(u"vice");
    // Runs an edit that the plugin breaks off half way, then compares the tree and the processor's
    // names with those from before, as both have to be restored.
    const auto object = [&](const char16_t* name, const std::function<void()>& edit)
    {
        Objector objector(name);
        processor.AddPlugin(misc::Borrow<rovan::vxMachineKinematicsProcessorPlugin>(&objector));
        // The macro catches the exception and goes on, so the plugin is removed before the
        // objector, a local object, is destroyed.
        EXPECT_ANY_THROW(edit());
        processor.RemovePlugin(misc::Borrow<rovan::vxMachineKinematicsProcessorPlugin>(&objector));
        EXPECT_EQ(WriteTree(edited, {}), tree);
        EXPECT_EQ(processor.GetObjectNames(), names);
    };
    Node node = MakeNode(Node::Fixture, u"new");
    object(u"new", [&] { edited.tree.AddNode(edited.Read(u"X"), node); });
    object(u"X", [&] { edited.tree.RemoveNode(edited.Read(u"Y")); }); // when the parts on X have gone already
    // Equal names don't prove that the restored objects hang together. The vice stands below Y by
    // way of X and workpiece_transform, so it moves with Y just if that chain is whole again, and
    // returns to its old place at 0.
    edited.simulation.shell.ApplyAxisValue(u"Y", 10);
    EXPECT_NE(processor.GetObjectTransform(u"vice"), place);
    edited.simulation.shell.ApplyAxisValue(u"Y", 0);
    EXPECT_EQ(processor.GetObjectTransform(u"vice"), place);
}

/// Which edits a loaded job outlives.
struct EditBesideJob
{
    const char* name;
    std::function<void(EditedTree&)> edit;
    // Decides three things: whether the job is still loaded, whether "no job" stays unheard, and
    // whether the job is run after the edit.
    bool keepsJob;
};

TEST(vxRovanMDef, TakesTheJobOffWhenThatCantGoOn)
{
    // Unlike Set above, this changes nothing beyond the case's own change. The new name that Set
    // adds would take the job off by itself, as the case "name" shows.
    const auto set = [](const char16_t* name, const std::function<void(Node&)>& change)
    {
        return [=](EditedTree& edited)
        {
            Node node = edited.Read(name);
            change(node);
            edited.tree.SetNodeData(node);
        };
    };
    const auto remove = [](const char16_t* name)
    { return [=](EditedTree& edited) { edited.tree.RemoveNode(edited.Read(name)); }; };
    // Looks and places can change under a job, such as a colour or a shift of workpiece_transform.
    // A changed axis limit, a new name, or the removal of a tool, a transform or a magazine ends
    // it.
    const EditBesideJob cases[] = {
        {"nothing", set(u"X", Nothing), true},
        {"slider", set(u"X", [](Node& node) { node.ShowSlider = false; }), true},
        {"limit", set(u"X", [](Node& node) { node.MaxValue = 10; }), false},
        {"colour", set(u"bed", [](Node& node) { node.Color = 1; }), true},
        {"place", set(u"workpiece_transform", [](Node& node) { node.Transform[3] = 5; }), true},
        {"name", set(u"vice", [](Node& node) { node.NewName = u"chuck"; }), false},
        {"new part", Add(Node::Fixture, u"new", Nothing), true},
        {"removed fixture", remove(u"vice"), true},
        {"removed tool", remove(u"tool"), false},
        {"removed transform", remove(u"workpiece_transform"), false},
        {"removed magazine",
         [](EditedTree& edited) { edited.tree.RemoveNode(MakeNode(Node::SubDefinition, u"probe")); },
         false},
    };
    for (const auto& [name, edit, keepsJob] : cases)
    {
        EditedTree edited("mill3");
        edited.simulation.Load(sampleJobs[0]);
        // Drops what loading reported, so that "no job" below can come from the edit alone.
        edited.simulation.listener.Take();
        edit(edited);
        EXPECT_EQ(edited.simulation.shell.IsOperationsLoaded(), keepsJob) << name;
        EXPECT_EQ(edited.simulation.listener.Take().find("no job") == std::string::npos, keepsJob) << name;
        // Being loaded is not enough: the job must also run on the edited machine.
        if (keepsJob)
            edited.simulation.Run();
    }
}

vxRovanStartUpParams WithChecks()
{
    vxRovanStartUpParams params;
    params.SetCollControlEnabled(true);
    return params;
}

/// A copy of the vice that stands in the column of the mill.
void AddPartInTheWay(EditedTree& edited)
{
    Node place = MakeNode(Node::CoordinateTransform, u"place");
    // This place includes the moves of the parents, and the new transform hangs at the top of the
    // tree, so it can be taken over as it is.
    place.Transform = edited.simulation.shell.GetKinematicsProcessor().GetObjectTransform(u"head");
    edited.tree.AddNode({}, place);
    Node part = MakeNode(Node::Fixture, u"in the way");
    // The shape is the head's own file, set where the head stands now, so the two overlap.
    part.FileName = misc::vxFileName(DataFile("../samples/machines/mill3/head.stl").string(), false).GetFullPath();
    edited.tree.AddNode(place, part);
}

TEST(vxRovanMDef, ChecksWhatWasEdited)
{
    EditedTree edited("mill3", WithChecks());
    // Moves Z to -10 and sums up what was heard: "" for nothing, "contact" if the word collision
    // occurs once and "contacts" if more often, then the part's name in short. Later calls ask for
    // the same -10, so a contact must be reported again without a new position.
    const auto hearMove = [&]
    {
        edited.simulation.listener.Take();
        edited.simulation.shell.ApplyAxisValue(u"Z", -10);
        const std::string heard = edited.simulation.listener.Take();
        if (heard.empty())
            return heard;
        return std::string(heard.find("collision") == heard.rfind("collision") ? "contact with " : "contacts with ") +
               (heard.find("obstacle") != std::string::npos ? "obstacle" : "part");
    };
    AddPartInTheWay(edited);
    // The parts overlap already, but no check names them as a pair yet.
    EXPECT_EQ(hearMove(), "");
    constexpr char Contact[] = "contact with part";

    const auto makeCheck = [&](const char16_t* name)
    {
        Node check = MakeNode(Node::CollisionCheck, name);
        check.CollisionGroup1 = {u"head"};
        check.CollisionGroup2 = {u"in the way"};
        return check;
    };
    // Both checks name the same pair, so dropping the pair along with the first check would
    // silence the second.
    Node first = makeCheck(u"first");
    Node second = makeCheck(u"second");
    edited.tree.AddNode({}, first);
    EXPECT_EQ(hearMove(), Contact);
    edited.tree.AddNode({}, second);
    edited.tree.RemoveNode(first); // the other one still wants the same pair
    EXPECT_EQ(hearMove(), Contact);

    edited.tree.RemoveNode(edited.Read(u"in the way"));
    EXPECT_EQ(hearMove(), "");
    // The second check outlives the part it names. A new part of the same name, with the head's
    // file again, is checked without touching the check.
    Node part = MakeNode(Node::Fixture, u"in the way");
    part.FileName = edited.Read(u"head").FileName;
    edited.tree.AddNode(MakeNode(Node::CoordinateTransform, u"place"), part);
    EXPECT_EQ(hearMove(), Contact);

    // The check has to follow the part to its new name, or nothing would be heard.
    Node renamed = edited.Read(u"in the way");
    renamed.NewName = u"obstacle";
    edited.tree.SetNodeData(renamed);
    EXPECT_EQ(hearMove(), "contact with obstacle");
    // This record still says "in the way" from before the renaming, which doesn't matter as both
    // groups are emptied. A check without parts reports nothing.
    second.CollisionGroup1 = second.CollisionGroup2 = {};
    edited.tree.SetNodeData(second);
    EXPECT_EQ(hearMove(), "");
}

/// It comes back when the job goes.
TEST(vxRovanMDef, KeepsTheNameOfAPartThatAJobReplaces)
{
    EditedTree edited("mill3");
    auto operations = MakeOperations(sampleJobs[0]);
    // Mounting the magazine "probe" on workpiece_transform in each operation makes the vice give
    // way while the job is loaded.
    for (vxRovanCADCAMInputOperation& operation : operations)
        operation.SetMountings({{u"workpiece_transform", u"probe", false}});
    edited.simulation.Load(operations);
    Node vice = MakeNode(Node::Fixture, u"vice");
    // The vice is absent from the machine in use, as the next check shows, yet its name stays
    // taken. Otherwise two parts would share it once the vice returned.
    EXPECT_THAT([&] { edited.tree.AddNode({}, vice); }, Raises(48));
    EXPECT_FALSE(edited.GetMachine().ContainsObjectInTree(u"vice", {}));

    Node clamp = MakeNode(Node::Fixture, u"clamp");
    edited.tree.AddNode({}, clamp);
    // The definition without the job's changes holds both the part that the job replaced and the
    // one added while the job was loaded.
    for (const auto& part : {u"vice", u"clamp"})
        EXPECT_TRUE(edited.tree.GetCoreMachDef(false)->ContainsObjectInTree(part, {}));
}

TEST(vxRovanMDef, KeepsTheMachineAsItStoodWhenItWasEdited)
{
    EditedTree edited("mill3");
    Node clamp = MakeNode(Node::Fixture, u"clamp");
    edited.tree.AddNode({}, clamp);
    const auto getPlace = [](const rovan::vxRovanMachDef& machine)
    { return rovan::vxRovanMachDef::GetObject<rovan::mkdAxis>(u"Z", machine.GetNameMap())->GetValue(); };
    // The axis moves after the edit. The machine in use then stands at before + 10, while the kept
    // definition still says before, so a mere move doesn't reach it.
    const double before = getPlace(edited.GetMachine());
    edited.simulation.shell.ApplyAxisValue(u"Z", before + 10, true);
    EXPECT_EQ(getPlace(edited.GetMachine()), before + 10);
    EXPECT_EQ(getPlace(*edited.tree.GetCoreMachDef(false)), before);
}

TEST(vxRovanMDef, WarnsOfPartsThatCantCollideAnyMore)
{
    EditedTree edited("mill3");
    Node head = edited.Read(u"head");
    // A part whose shape can't be had is no reason to refuse the edit: it goes through with a
    // warning, for a changed part as for a new one.
    head.FileName = u"nowhere.stl";
    edited.tree.SetNodeData(head);
    EXPECT_EQ(edited.simulation.listener.Take(), "warning 2");
    Node fixture = MakeNode(Node::Fixture, u"clamp");
    fixture.FileName = u"nowhere.stl";
    edited.tree.AddNode({}, fixture);
    EXPECT_EQ(edited.simulation.listener.Take(), "warning 2");
}

/// A programme in inches turns the machine to inches, but not its file.
TEST(vxRovanMDef, HasTheUnitsOfTheProgramme)
{
    EditedTree edited("mill3");
    edited.simulation.shell.LoadOperations(MakeOperations(sampleJobs[0]), measures::vxUnitsFactory::Inch, {}, nullptr);
    Node axis = edited.Read(u"Y");
    // The limit of 200 mm reads as 200 / 25.4, about 7.874 inches.
    EXPECT_NEAR(axis.MaxValue, 200 / 25.4, 1e-9);
    // Records are taken in the units of the programme: these 10 inches must come back as 254 mm
    // after saving and loading, and the shift of 1 below as 25.4.
    axis.MaxValue = 10;
    edited.tree.SetNodeData(axis);
    Node place = MakeNode(Node::CoordinateTransform, u"place");
    place.Transform[3] = 1;
    edited.tree.AddNode({}, place);
    Node tool = MakeNode(Node::Tool, u"second tool");
    edited.tree.AddNode(place, tool);
    // Measures that the test never set follow the units too: 3.5 mm reads as about 0.138 inches.
    EXPECT_NEAR(tool.ToolDiameter, 3.5 / 25.4, 1e-9);

    const MachineFolder target;
    edited.simulation.shell.SaveMachineDefinition(target.GetPath());
    edited.Load(target.GetPath());
    EXPECT_NEAR(edited.Read(u"Y").MaxValue, 254, 1e-6);
    EXPECT_FLOAT_EQ(edited.Read(u"place").Transform[3], 25.4F);
}

TEST(vxRovanMDef, MovesTheMachineByProgramTransforms)
{
    EditedTree edited("mill3");
    // Element 3 is the shift along the first axis. The vice hangs below workpiece_transform, so it
    // shows how that transform acts.
    const auto getPlace = [&]
    { return edited.simulation.shell.GetKinematicsProcessor().GetObjectTransform(u"vice")[3]; };
    Node node = edited.Read(u"workpiece_transform");
    node.ProgramTransform[3] = 7;
    node.UseProgramTransform = true;
    edited.tree.SetNodeData(node);
    EXPECT_EQ(getPlace(), 7);
    // The programme's transform acts in place of the machine's own, which keeps its 0.
    EXPECT_EQ(edited.Read(u"workpiece_transform").Transform[3], 0);
    // The 7 is still in the record; turning off the flag is enough to bring the vice back to 0.
    node.UseProgramTransform = false;
    edited.tree.SetNodeData(node);
    EXPECT_EQ(getPlace(), 0);
}

TEST(vxRovanMDef, PutsBesideAPartWhatIsPutIntoIt)
{
    EditedTree edited("mill3");
    Node node = MakeNode(Node::Fixture, u"new");
    // The parent is a part, not a transform or an axis, so the new node becomes the last child of
    // the vice's own parent.
    edited.tree.AddNode(edited.Read(u"vice"), node);
    EXPECT_THAT(WriteTree(edited, edited.Read(u"workpiece_transform")), testing::EndsWith("initialstock:9 new:13"));
}

/// Colours and transparency of a part whose file carries a half transparent red.
TEST(vxRovanMDef, TakesColoursFromFilesWhenTheHostWantsThat)
{
    const MachineFolder folder;
    // The length is given because the text holds zero bytes, at which a plain literal would end: 6
    // characters and 4 colour bytes make 10.
    folder.WriteTriangle("red.stl", 10, std::string_view("COLOR=\xFF\0\0\x80", 10));
    EditedTree edited("mill3");
    for (const bool uses : {false, true})
    {
        // Set before AddNode, which is where the colour of the file enters the record.
        const_cast<vxRovanMachineDefinitionHolder&>(edited.simulation.shell.GetMachineDefinitionHolder())
            .SetUseStlColor(uses);
        Node node = MakeNode(Node::Fixture, uses ? u"red" : u"blue");
        node.Color = 0xFF0000;
        node.FileName = folder.GetPath("red.stl");
        edited.tree.AddNode({}, node);
        EXPECT_TRUE(node.HasStlColor);
        // Red is the lowest byte of a record's colour: FF 00 00 in the file becomes 0x0000FF,
        // while 0xFF0000 is the blue set above. HasStlColor is true in both rounds, whether or not
        // the colour is used.
        EXPECT_EQ(node.Color, uses ? 0x0000FFU : 0xFF0000U);
        // The fourth byte is opacity and the record holds transparency in percent: 0x80 is 128, so
        // 100 - 100 * 128 / 255 is about 49.8.
        EXPECT_NEAR(node.Transparency, uses ? 100 - 100 * 128 / 255.0 : 0, 1e-4);
    }
}

/// Also where the file itself is kept as it is otherwise.
TEST(vxRovanMDef, ChangesTheColoursInFiles)
{
    const MachineFolder folder;
    const MachineFolder saved;
    folder.WriteTriangle("red.stl", 10, std::string_view("COLOR=\xFF\0\0\xFF", 10));
    for (const auto type : {Node::Geometry, Node::Fixture, Node::Stock, Node::InitialStock, Node::Workpiece})
    {
        EditedTree edited("mill3");
        const_cast<vxRovanMachineDefinitionHolder&>(edited.simulation.shell.GetMachineDefinitionHolder())
            .SetUseStlColor(true);
        Node node = MakeNode(type, u"new");
        node.FileName = folder.GetPath("red.stl");
        // The file's red replaces the record's colour here, so the green has to be set afterwards
        // through SetNodeData.
        edited.tree.AddNode({}, node);
        node.Color = 0x00FF00;
        edited.tree.SetNodeData(node);
        // Saved to a second folder and loaded from there, so the colour read back comes from what
        // was saved.
        edited.simulation.shell.SaveMachineDefinition(saved.GetPath());
        edited.Load(saved.GetPath());
        EXPECT_EQ(edited.Read(u"new").Color, node.Color) << type;
    }
}

/// A job has colours of its own for its tools.
TEST(vxRovanMDef, KeepsWhatTheMachineSaysOfToolsUnderAJob)
{
    vxRovanToolParams green;
    green.SetHolderColor({0, 1, 0});
    vxRovanOperationsProgramme::Operations operations = MakeOperations(sampleJobs[0]);
    for (vxRovanCADCAMInputOperation& operation : operations)
        operation.SetToolParams({green});
    EditedTree edited("mill3");
    // Read before the job is loaded, since afterwards the record shows the job's green holder.
    const Node before = edited.Read(u"tool");
    edited.simulation.Load(operations);
    Node tool = edited.Read(u"tool");
    EXPECT_EQ(tool.HolderColor, 0x00FF00);
    tool.CuttingColor = 0x0000FF;
    // The record handed back holds the job's green beside the new cutting colour. Only the cutting
    // colour, which differs from what was read, may reach the machine; the green must not become
    // its own.
    edited.tree.SetNodeData(tool);

    const MachineFolder saved;
    // Saved while the job is still loaded, so that its colours could slip into the file if they
    // were not kept apart.
    edited.simulation.shell.SaveMachineDefinition(saved.GetPath());
    // Checked twice: on the machine once the job has gone, and on the one loaded from the saved
    // files.
    const auto expectOwnColours = [&]
    {
        EXPECT_EQ(edited.Read(u"tool").HolderColor, before.HolderColor);
        EXPECT_EQ(edited.Read(u"tool").ArborColor, before.ArborColor);
        EXPECT_EQ(edited.Read(u"tool").CuttingColor, tool.CuttingColor);
    };
    edited.simulation.shell.UnloadSimulation();
    expectOwnColours();
    edited.Load(saved.GetPath());
    expectOwnColours();
}

} // namespace
